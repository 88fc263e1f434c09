/*
 * Sets up the 147 rules on a snooker table without a screen; a test lays a position with `lay`,
 * plays it with `strike` and reads `logic`.
 */
import lgc_147 from '#pool/ixo/Pool/game/snooker/lgc_147.ts'
import type { Position } from '#pool/ixo/Pool/game/snooker/position.ts'
import game_envsnk from '#pool/ixo/Pool/game/table/game_envsnk.ts'
import { openShotRun } from '../table/shotRun.ts'

export type Table147 = Awaited<ReturnType<typeof open147Table>>

/** The 147 rules on their table, without a screen. */
export async function open147Table() {
  const { ixo, h, strike } = await openShotRun([game_envsnk, lgc_147], {})
  const logic = ixo.lgc147
  Object.assign(ixo, { txtLib: { Logic: {} } })
  // Both seats hold the same user object, so they cannot be told apart by user.
  ixo.data.gameUsers[1] = ixo.data.gameUsers[0]
  logic.initGame()
  return { h, ixo, logic, strike, lay: (initState: Position) => logic.initRound({ round: 0, initState }) }
}
