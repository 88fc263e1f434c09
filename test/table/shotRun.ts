import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import type { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { stubScreen } from '#pool/ixo/Pool/game/screenFixture.ts'
import { MOD_JUMP, MOD_STD } from '#pool/ixo/Pool/ui/aim/camera.ts'
import { strokeOf } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import stShootRun from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import { openBareIxo } from './bareIxo.ts'

export interface CueStroke {
  /** Where the cue ball goes: radians from +x towards +y. */
  angle: number
  /** Share of the full speed. */
  power: number
  /** Hit point in radii: right, down. */
  spin?: readonly [number, number]
  /** Makes it a jump shot: the camera's elevation, radians. */
  elevation?: number
}

/** The aiming state's view of a stroke. */
export const viewOf = ({ ballRadius }: RuleLogic, { angle, elevation }: CueStroke) =>
  ({
    camMode: elevation ? MOD_JUMP : MOD_STD,
    camAngleZ: angle + Math.PI,
    camAngleY: elevation ?? 0,
    ballRadius,
  }) as const

/** What the aiming state hands to the shot run for a stroke. */
export function shootVOOf({ gameLogic }: Ixo, stroke: CueStroke) {
  const { power, spin = [0, 0] } = stroke
  const cuePos = gameLogic.cueBall.getPos()
  return { ...strokeOf(viewOf(gameLogic, stroke), 0, [...spin, 0], power), cuePos, fastShoot: 1 } as const
}

/** A table and its rules with the real physics and shot run. `screen` has what a screen would be told. */
export async function openShotRun(parts: readonly ((ixo: Ixo) => void)[], screen: Partial<GameUI>) {
  const { h, ixo } = await openBareIxo()
  let ready = false
  ixo.data.gameUsers = [{ userId: 'Ann', userName: 'Ann', tabDecal: 'Standard' }]
  for (const install of [...parts, stShootRun]) install(ixo)
  ixo.init()
  const startGame = () => {
    ready = true
  }
  stubScreen(ixo, {}, { startGame, shotJudged: () => ixo.switchState(null, 1), ...screen })
  ixo.initStates()
  ixo.gameEnv.init()
  h.until(() => ready)
  return {
    h,
    ixo,
    /** Plays until the shot has been judged. */
    strike(stroke: CueStroke) {
      ixo.switchState(ixo.stShootRun, 1, shootVOOf(ixo, stroke))
      h.until(() => !ixo.curState, 120_000)
      return ixo.gameLogic.newRndVO
    },
  }
}
