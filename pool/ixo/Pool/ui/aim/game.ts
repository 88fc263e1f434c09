import type { Flag, Item } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Ball, ContactKind, RuleLogic, StageRule } from '../../game/rules/types.ts'
import { type GameUI, type StartVO, sessionOf } from '../../game/screen.ts'
import type { ShootVO } from './types.ts'

/** What a stage asks of the aiming state. */
export interface AimRule extends StageRule {
  /** How much of the ways after the contact the aim line shows: 0 and 1 nothing, 2 some, 3 all. */
  aimAid?: number
  /** Ball at which the first aim points, by its place in the layout; else its azimuth. */
  aimBall?: number
  aimAng?: number
  /** The last stroke stays in sight. */
  isOST?: Flag
  forbidAim?: Flag
  noRuler?: Flag
  lockMaster?: Flag
  lockJump?: Flag
  lockSpin?: Flag
  lockTopView?: Flag
  /** Tips; 2 also darkens all but the key. */
  masterTip?: number
  spinTip?: number
  jumpTip?: number
  accTip?: number
  dragTip?: number
  /** Its sign is the way of the hand. */
  aimTip?: number
  dragPowerTip?: number
  /** Share of the full strength that every stroke has. */
  powerGuide?: number
  /** Longest pull after the break. */
  maxHitPow?: number
  /** How often the master view may be used; -1 always. */
  limitGemNum?: number
  /** The hit point that the player is led to. */
  cuePosGuide?: object | null
}

/** A screen with what only those of stages and contests have. */
interface ShotScreen extends GameUI {
  startVO: StartVO & { saved?: unknown; OnUseMaster?(): void }
  uiBox?: Item & { hudPlayTip?: Item | null }
  playTipShowed?: unknown
  isTimeAttack?: Flag
  isDPAGame?: Flag
  /** Clock of a timed stage. */
  startClock?(): void
  pauseClock?(): void
  showUndoTip?(): void
  hideUndoTip?(): void
}
export const screenOf = (ixo: Ixo) => ixo.uiGameUI as ShotScreen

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
