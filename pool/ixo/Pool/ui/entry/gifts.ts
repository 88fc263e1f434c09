import type { dataGifts } from '#pool/data/gifts/dataGifts.ts'

/** Type of the daily sign-in gift, which never expires. */
const SIGN_IN = 7

/** Whether a gift can be claimed. */
export function hasGifts({ videoGemGift, userGifts, dataQuest }: dataGifts, now: number): boolean {
  const lasts = ({ type, endtime }: dataGifts['userGifts'][number]) =>
    type === SIGN_IN || !endtime || endtime >= now
  return !!videoGemGift || userGifts.some(lasts) || !!dataQuest.curQuest?.canClaemRewards
}
