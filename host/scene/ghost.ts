import type { Entity } from './entity.ts'
import type { V3 } from './types.ts'
import { copy, dot, readVec3, vec3 } from './vectors.ts'

/** The ghost ball: the aim line's prediction, drawn until the stroke is played. */
export interface Ghost {
  shown: boolean
  /** Struck object, if any. */
  target: Entity | null
  readonly centre: number[]
  /** Paths after the contact, at their drawn length. */
  readonly cuePath: number[]
  readonly ballPath: number[]
}

export const makeGhost = (): Ghost => ({
  shown: false,
  target: null,
  centre: vec3(),
  cuePath: vec3(),
  ballPath: vec3(),
})

export function showGhost(
  ghost: Ghost,
  target: Entity | null,
  centre: V3,
  cuePath: V3,
  ballPath: V3,
  normal: V3,
) {
  const side = readVec3([], normal, 'setGost: normal')
  readVec3(ghost.centre, centre, 'setGost: centre')
  readVec3(ghost.cuePath, cuePath, 'setGost: way of the cue ball')
  readVec3(ghost.ballPath, ballPath, 'setGost: way of the ball')
  ghost.target = target
  ghost.shown = true
  if (!target || !isBall(target)) return
  // A cue ball without spin leaves a ball at a right angle to the line of centres.
  const along = dot(ghost.cuePath, side)
  const way = copy([], ghost.cuePath)
  for (let i = 0; i < 3; i++) ghost.cuePath[i] = way[i] - along * side[i]
}

export const isBall = (entity: Entity) => entity.def.type === 'pool_ball' || entity.def.type === 'pool_cue'
