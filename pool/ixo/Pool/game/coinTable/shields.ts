import type { Placed, Stage } from '#host/scene/types.ts'

/** Position of the shield in the scene's `objs`. */
const SHIELD = 34
/** Places of the shields, a little beyond the middle of each pocket. */
export const SHIELD_PLACES = [
  [33.8, 41.8],
  [33.8, 58.2],
  [50, 41],
  [50, 59],
  [66.2, 41.8],
  [66.2, 58.2],
]

/** Six shields that keep the cue ball out of the pockets; other balls pass them. */
export const placeShields = (stage: Stage): Placed[] =>
  SHIELD_PLACES.map(([x, y]) => {
    const shield = Object.assign(stage.addActiveObj(SHIELD, [x, y, 0.55], 0), { shield: 1 })
    stage.commitActiveObjCldInfo(shield)
    return shield
  })
