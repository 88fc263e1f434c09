import { grouped } from '#pool/ui/app/format/grouped.ts'
import type { RankEntry } from '#protocol/records.ts'
import type { EntryTexts } from '../../txt/entry.ts'

export type Period = 'day' | 'week' | 'month'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
/** Entries of a full list. */
const LISTED = 50

/** No game may start in a contest's last hour. */
export const endsSoon = (timeLeft: number) => timeLeft < HOUR

export function timeText({ DPAGame: txt }: EntryTexts, timeLeft: number) {
  const hours = Math.floor(timeLeft / HOUR)
  const [d, h, m] = [Math.floor(hours / 24), hours % 24, Math.floor((timeLeft % HOUR) / MINUTE)]
  if (endsSoon(timeLeft)) return txt.即将结束
  if (d > 0) return h > 0 ? txt.剩余时间1(d, h) : txt.剩余时间2(d)
  return m > 0 ? txt.剩余时间3(h, m) : txt.剩余时间4(h)
}

/** The player's score and his place in `list`; beyond a full list the place is an estimate. */
export function standingText(
  { DPAGame: txt }: EntryTexts,
  own: { userId: string | null; score: number },
  list: readonly Pick<RankEntry, 'userId' | 'score'>[],
  playerNum: number,
) {
  if (own.score <= 0) return txt.未参与比赛
  const index = list.findIndex(({ userId }) => userId === own.userId)
  const least = list.at(-1)?.score ?? 0
  const beyond = least > 0 ? Math.sqrt(((playerNum - LISTED) * (least - own.score)) / least) || 0 : 0
  const unlisted = list.length < LISTED ? txt.未入榜 : txt.排名约(Math.floor(LISTED + 1 + beyond))
  return `${txt.得分}${grouped(own.score)} / ${index >= 0 ? txt.排名第(index + 1) : unlisted}`
}

/** Why the server has not started a game. */
export function refusalText(txt: EntryTexts, code: number, userId: string) {
  const { addLikeError: account, dpaGameError: contest } = txt
  const reasons = [
    account.用户ID错误x(userId),
    account.用户Token错误(''),
    contest.游戏代码错误,
    contest.没用户信息,
    contest.游戏不存在,
    contest.游戏已结束,
    contest.游戏类型错误,
    contest.钻石不足,
  ]
  return reasons[-code - 1] ?? txt.未知原因
}
