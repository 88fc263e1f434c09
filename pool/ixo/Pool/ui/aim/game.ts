import type { Flag } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball, ContactKind, RuleLogic } from '../../game/rules/types.ts'
import { sessionOf } from '../../game/screen.ts'
import type { ShootVO } from './types.ts'

export const screenOf = (ixo: Ixo) => ixo.uiGameUI

/** What only some rules have. */
export interface ShotLogic extends RuleLogic {
  /** Spots of the colours in snooker; 4 is the brown one's. */
  readonly ballsPos?: readonly V3[]
  readonly shields?: readonly (Placed & { deadOut?: Flag })[]
  hideCoin?(): void
  unhideCoin?(): void
  aimCldLog?(kind: ContactKind, ball: Placed, coin: Placed): void
  /** Of the 147 challenge: its last stroke here, and what is on. */
  readonly shootVO?: { camAngleZ?: number } | null
  saveShootVO?(vo: ShootVO & { camAngleZ: number }): void
  readonly st_hitRedBall?: number
  readonly st_hitColorBall?: number
  readonly st_finColorBall?: number
  readonly curColorBall?: number
  getRedBallNum?(): number
  getOneRedBall?(): Ball | null
}
export const logicOf = (ixo: Ixo) => ixo.gameLogic as ShotLogic
export const radiusOf = ({ ballRadius }: RuleLogic) => (ballRadius && ballRadius > 0 ? ballRadius : 0.55)

/** Tells how people find their way at first. */
export function logFirstUse(ixo: Ixo, fields: object) {
  const { appEnv } = ixo
  if (appEnv.isNewDevice || sessionOf(appEnv)?.isFirstDay) appEnv.createUserFBLogVO('AimAct', { ...fields })
}
