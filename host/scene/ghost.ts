import { copy, dot, take, triple } from './space.ts'
import type { Thing } from './thing.ts'
import type { V3 } from './types.ts'

/** What the aim line showed of the next stroke, drawn until it is played. */
export interface Ghost {
  shown: boolean
  /** Struck object, if any. */
  target: Thing | null
  readonly centre: number[]
  /** Ways after the contact, as long as they are drawn. */
  readonly cueWay: number[]
  readonly ballWay: number[]
}

export const makeGhost = (): Ghost => ({
  shown: false,
  target: null,
  centre: triple(),
  cueWay: triple(),
  ballWay: triple(),
})

export function showGhost(
  ghost: Ghost,
  target: Thing | null,
  centre: V3,
  cueWay: V3,
  ballWay: V3,
  normal: V3,
) {
  const side = take([], normal, 'setGost: normal')
  take(ghost.centre, centre, 'setGost: centre')
  take(ghost.cueWay, cueWay, 'setGost: way of the cue ball')
  take(ghost.ballWay, ballWay, 'setGost: way of the ball')
  ghost.target = target
  ghost.shown = true
  if (!target || !isBall(target)) return
  // A cue ball without spin leaves a ball at a right angle to the line of centres.
  const along = dot(ghost.cueWay, side)
  const way = copy([], ghost.cueWay)
  for (let i = 0; i < 3; i++) ghost.cueWay[i] = way[i] - along * side[i]
}

export const isBall = (thing: Thing) => thing.def.type === 'pool_ball' || thing.def.type === 'pool_cue'
