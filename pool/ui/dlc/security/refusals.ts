import type { AppTexts } from '#pool/txt/app.ts'
import { CODE } from '#protocol/message.ts'

type Reason = keyof AppTexts['bindphoneError']
/** Reasons of the gate's refusals. The first one belongs to the code -3, the next to -4, and so on. */
const REASONS = {
  password: ['未绑定手机号', '验证码错误', '验证码过期', '旧密码不正确'],
  phone: ['帐号已绑定手机号', '验证码错误', '验证码过期', '没有验证码信息', '手机号已绑定', '频繁发送验证码'],
  social: ['帐号已绑定Facebook号', 'Facebook号已绑定', '验证码错误'],
} as const satisfies Record<string, readonly Reason[]>

export function refusalText(
  { error, bindphoneError }: AppTexts,
  request: keyof typeof REASONS,
  code: number,
) {
  if (code === -1) return error.用户不存在
  if (code === -2) return error.登陆信息错误
  if (code === CODE.rateLimited) return error.不能频繁操作
  const reason = REASONS[request][-3 - code]
  return reason ? bindphoneError[reason] : error.操作失败请重试
}
