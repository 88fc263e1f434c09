/** What the player is told when the server refuses a line, an invitation or a gift. */
import type { AppTexts } from '#pool/txt/app.ts'

interface Refused {
  code: number
  info: string
  userId?: unknown
}
type ByCode = Record<string, string | undefined>

/** Text for a line that was refused; empty where the line's error mark says enough. */
export function lineRefusal({ chatError, chat }: AppTexts, { code, info }: Refused) {
  if ([-2, -5, -7, -9, -11].includes(code)) return ''
  const texts: ByCode = {
    '-1': chatError.认证错误,
    '-4': chatError.自己消息,
    '-6': chatError.被屏蔽,
    '-8': chatError.非好友发此类信息,
    '-10': chatError.招呼用完,
    '-12': chat.陌生次数用完,
    '-13': chatError.只好友被加群聊,
    '-14': chatError.用户不在群聊,
  }
  return texts[code] ?? info
}

export function inviteRefusal({ error }: AppTexts, { code, info }: Refused) {
  const texts: ByCode = {
    '-2': error.发出邀请过多,
    '-4': error.筹码不足,
    '-5': error.对手用户Id不存在,
    '-6': error.有未接受请求,
    '-7': error.进行游戏超上限,
    '-8': error.进行同类型游戏,
    '-9': error.对方同类游戏邀请,
  }
  return texts[code] ?? info
}

export function giftRefusal({ addLikeError, postGiftError }: AppTexts, { code, info, userId }: Refused) {
  const texts: ByCode = {
    '-1': addLikeError.用户ID错误x(String(userId ?? '')),
    '-2': addLikeError.用户Token错误(),
    '-3': postGiftError.送自己物品,
    '-4': postGiftError.礼包上限,
    '-6': postGiftError.赠送错误,
    '-7': postGiftError.余额不足,
    '-8': postGiftError.礼包类型错误,
  }
  return texts[code] ?? info
}
