import type { Gift, Reward } from '#protocol/records.ts'
import type { ServerContext } from './context.ts'
import { limits } from './limits.ts'
import { randomName } from './secrets.ts'
import type { User } from './store/users.ts'
import { DAY } from './time.ts'

/** Titles of gifts. They are keys of the game's texts. */
export const GIFT = {
  friend: '好友赠送的礼包',
  daily: '每日礼包',
  firstFriend: '开心交友',
  registered: '安全帐户',
} as const

/** Puts a gift into a player's box. */
export function give(
  context: ServerContext,
  to: string,
  gift: { title: string; rewards: Reward[]; days: number; infoEx?: Gift['infoEx']; from?: Readonly<User> },
) {
  const { title, rewards, days, infoEx, from } = gift
  context.store.gifts.add(to, context.store.uniqueTime(), {
    _id: randomName(16),
    type: from ? 1 : 0,
    title,
    userId: from?.id ?? 0,
    userName: from?.name ?? '',
    headUrl: from?.photo ?? '',
    endtime: context.now() + days * DAY,
    flag: 0,
    rewards,
    ...(infoEx && { infoEx }),
  })
  context.push(to, { unit: 'Gift', msg: 'Update' })
}

/** Gives a gift that each player gets only once. */
export function giveOnce(context: ServerContext, to: string, title: string) {
  const { daily, users } = context.store
  if (users.getOrThrow(to).bot || daily.get(to, 'once', title) > 0) return
  daily.count(to, 'once', title)
  give(context, to, { title, rewards: [{ type: 'gem', num: 5, code: title }], days: 30 })
}

/** Counts gems from other players, up to the daily limit, and returns how many of them the receiver may have. */
export function countGemsFromPlayers(context: ServerContext, to: string, gems: number): number {
  const { daily } = context.store
  const kind = 'gems from players'
  const counted = Math.min(gems, limits.gemsFromPlayers - daily.get(to, context.today(), kind))
  if (counted > 0) daily.count(to, context.today(), kind, counted)
  return counted
}

/** Pays chips and gems and lets the player's screen know. */
export function pay(context: ServerContext, to: string, amount: { chip?: number; gem?: number }) {
  context.store.users.pay(to, amount)
  context.push(to, { unit: 'IXOPool', msg: 'Update' })
}
