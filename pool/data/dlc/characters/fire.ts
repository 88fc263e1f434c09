import type { EffectDef } from '#host/scene/types.ts'
import { ALL_WAYS, burst } from '#pool/ixo/Pool/game/solo/hitEffects.ts'
import type { GameEnv } from '#pool/ixo/Pool/game/table/gameEnv.ts'

/** Bones of a room's lamps or fire bowls. */
const BOWLS = [201, 202, 203, 204]
const FLAME = { sprite: 'Flame', ticks: -1, count: 128, radius: [0, 0.5] } as const
const SCREEN = { ...ALL_WAYS, dit_mode: 0, rot_min: -0.5, rot_max: 0.5, blend_add: 9, rescale_frame: 1 }

type Sizes = readonly [min: number, max: number]

/** A burning fire. `core` and `dot` are the sizes at which its flames and its sparks begin. */
export const newFire = (core: Sizes = [2.5, 3.5], dot: Sizes = [1, 1.5]): EffectDef => ({
  name: 'SGFire',
  elements: [
    burst(
      { ...FLAME, life: [20, 30], speed: [0, 0.05], scale: [...core, 0.5] },
      { ...SCREEN, name: 'core', intertia: 0.96, gravity: [0, 0, 0.001] },
    ),
    burst(
      { ...FLAME, life: [50, 70], speed: [0, 0.02], scale: [...dot, 1] },
      { ...SCREEN, name: 'dot', intertia: 0.9, gravity: [0, 0, 0.005] },
    ),
  ],
})

/** Lights the fire in each lamp or bowl that the table's room has. */
export function lightFires(
  { effects, roomObj }: Pick<GameEnv, 'effects'> & Partial<GameEnv>,
  fire = newFire(),
) {
  const id = effects.addEffectDef(fire)
  for (const bowl of BOWLS) {
    const bone = roomObj?.getBodyNode()?.findBone(bowl)
    if (bone) effects.addEffectOn(id, bone, [0, 0, 1], [0, 0, 3])
  }
}
