import type { Gift, Reward } from '#protocol/records.ts'
import { DAY } from './days.ts'
import type { Hall } from './hall.ts'
import { randomName } from './secrets.ts'
import type { User } from './store/users.ts'

/** Titles are keys of the game's texts. */
export const GIFT = {
  friend: '好友赠送的礼包',
  daily: '每日礼包',
  firstFriend: '开心交友',
  registered: '安全帐户',
} as const

/** Puts a gift into a player's box. */
export function give(
  hall: Hall,
  to: string,
  gift: { title: string; rewards: Reward[]; days: number; infoEx?: Gift['infoEx']; from?: Readonly<User> },
) {
  const { title, rewards, days, infoEx, from } = gift
  hall.store.gifts.add(to, hall.store.tick(), {
    _id: randomName(16),
    type: from ? 1 : 0,
    title,
    userId: from?.id ?? 0,
    userName: from?.name ?? '',
    headUrl: from?.photo ?? '',
    endtime: hall.now() + days * DAY,
    flag: 0,
    rewards,
    ...(infoEx && { infoEx }),
  })
  hall.push(to, { unit: 'Gift', msg: 'Update' })
}

/** A gift that a player gets once in his life. */
export function giveOnce(hall: Hall, to: string, title: string) {
  const { daily, users } = hall.store
  if (users.sure(to).bot || daily.get(to, 'once', title) > 0) return
  daily.count(to, 'once', title)
  give(hall, to, { title, rewards: [{ type: 'gem', num: 5, code: title }], days: 30 })
}

/** Pays chips and gems and lets the player's screen know. */
export function pay(hall: Hall, to: string, amount: { chip?: number; gem?: number }) {
  hall.store.users.pay(to, amount)
  hall.push(to, { unit: 'IXOPool', msg: 'Update' })
}
