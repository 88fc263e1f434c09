import type { Medals } from '#protocol/records.ts'
import { decals } from '#protocol/rewards.ts'
import type { ServerContext } from './context.ts'
import type { User } from './store/users.ts'
import { DAY } from './time.ts'

export function hasDecal(user: Readonly<User>, decal: string): boolean {
  if (decal === 'Standard') return true
  if (!Object.hasOwn(decals, decal)) return false
  const [medal, num] = decals[decal]
  return (user.medals[medal] ?? 0) >= num
}

/** Adds to a player's medals. If this unlocks a decal, it is announced once. */
export function award(context: ServerContext, id: string, won: Record<string, number>) {
  const user = context.store.users.getOrThrow(id)
  const added = Object.entries(won).filter(([, num]) => num > 0)
  if (user.bot || added.length === 0) return
  const medals = { ...user.medals }
  for (const [code, num] of added) medals[code] = (medals[code] ?? 0) + num
  const opened = Object.entries(decals)
    .filter(([, [medal, num]]) => (user.medals[medal] ?? 0) < num && (medals[medal] ?? 0) >= num)
    .map(([decal]) => decal)
  context.store.users.change(id, { medals, marks: [...user.marks, ...opened] })
  if (opened.length > 0) context.push(id, { unit: 'UserDetail', msg: 'Update' })
}

/** Awards the highest medal that `value` reaches, in a family of medals that are numbered from 1 by rising steps. */
export function awardHighestStep(
  context: ServerContext,
  id: string,
  family: string,
  steps: number[],
  value: number,
) {
  const step = steps.filter(least => value >= least).length
  if (step > 0) award(context, id, { [`${family}${step}`]: 1 })
}

/** Awards medals that a player can have only once. */
export function awardOnce(context: ServerContext, id: string, codes: string[]) {
  const { medals } = context.store.users.getOrThrow(id)
  award(context, id, Object.fromEntries(codes.filter(code => !medals[code]).map(code => [code, 1])))
}

/** A player's medals: those that he has won, and those that he has only while their condition is met. */
export function medalsOf(context: ServerContext, user: Readonly<User>): Medals {
  const held = {
    ...user.medals,
    GeoPos: user.lat !== null && user.posTime > context.now() - DAY ? 1 : 0,
    PushMsg: user.opts.Chat === 0 ? 1 : 0,
    Friend: !user.bot && context.store.relations.hasFriend(user.id) ? 1 : 0,
  }
  const entries = Object.entries(held).filter(([, num]) => num > 0)
  return Object.fromEntries(entries.map(([codeName, num]) => [codeName, { codeName, num }]))
}
