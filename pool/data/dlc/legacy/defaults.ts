import type { LegacyCampaign, Prices } from './types.ts'

export const FLAT_PRICES: Prices = { cash: 100, cash2: 100, bonus1: 0, bonus2: 0, bonus3: 0 }

/** The texts that all legacy campaigns share. `adviser` is the campaign's word for an adviser. */
export const legacyTexts = (adviser: string): LegacyCampaign['txt'] => ({
  ...Object.fromEntries(
    ['无胜绩', '可解锁', '未解锁', '休假中', '已解锁', '解锁失败'].map(text => [text, text]),
  ),
  失败Info1: '请先登录！',
  失败Info2: '网络错误，请检查网络后重试。',
  Gem提示: '钻石不足',
  Gem提示Info: '您当前的钻石不足。',
  提示HireBot: name => `您当前还没有${adviser}，是否指派${name}作为您的${adviser}？`,
})
