import type { Reward } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { GIFT, give } from '../rewards.ts'
import { ACTIVITY } from '../store/playerData.ts'
import { DAY, dayOf } from '../time.ts'

/** Gems for friends who were online yesterday, as pairs: at least so many friends, so many gems. */
const friendSteps = [
  [31, 20],
  [16, 15],
  [6, 10],
  [1, 5],
]

/** Gives the daily gift at the first login of a day. Its rewards depend on what the player did yesterday. */
export function giveDaily(context: ServerContext, id: string) {
  const { daily, users, relations } = context.store
  const today = context.today()
  if (daily.get(id, today, ACTIVITY.login) > 0) return
  daily.count(id, today, ACTIVITY.login)

  const user = users.getOrThrow(id)
  const yesterday = dayOf(new Date(context.now()).setHours(0, 0, 0, 0) - 1)
  const did = (kind: string, who = id) => daily.get(who, yesterday, kind)
  const friends = relations.friendsOf(id).filter(friend => did(ACTIVITY.login, friend) > 0).length
  const forFriends = friendSteps.find(([from]) => friends >= from)
  const rewards: Reward[] = [{ type: 'gem', num: 1, code: '翠柠报到' }]
  const add = (earned: boolean, code: string, num: number) => {
    if (earned) rewards.push({ type: 'gem', num, code })
  }
  if (forFriends) rewards.push({ type: 'gem', num: forFriends[1], code: '每日活跃好友', ex: friends })
  add(did(ACTIVITY.game) > 0, '天天游戏', 1)
  add(did(ACTIVITY.win) >= 3, '对战达人', 2)
  add(did(ACTIVITY.chat) >= 5, '社交达人', 1)
  add(user.lat !== null && user.posTime > context.now() - DAY, '共享位置', 1)
  add(user.opts.Chat === 0, '实时信息', 1)
  add(user.album.length >= 6, '相册满满', 1)
  give(context, id, { title: GIFT.daily, rewards, days: 3 })
}
