import type { DragBox, Drawable, Item } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { Callback } from '#host/types.ts'
import type { GameState, ModulePart } from '../../game/ixo.ts'
import type { GostVO } from '../../game/rules/types.ts'

/** How a turn begins. With an empty record, the cue ball is played from where it lies. */
export interface AimEnterVO {
  /** The player has the cue ball in hand. */
  placeCue?: 0 | 1
  /** The cue ball is off the table, and comes back on a random free spot. */
  pickUp?: 0 | 1
  /** Limits for placing the cue ball in this turn. 0 keeps the usual one. */
  tabMinX?: number
  tabMaxX?: number
  tabMinY?: number
  tabMaxY?: number
  showLine?: 0 | 1
}

/** A stroke that the player or the computer has decided on. */
export interface ShootVO {
  /** Launch speed of the cue ball. In a jump shot it points upwards. */
  speed: V3
  /** Spin of the cue ball. */
  trq: V3
  /** Position of the cue ball; without it, the ball is struck from where it lies. */
  cuePos?: V3 | null
  /** What the aim line has shown for this stroke. */
  gostVO?: GostVO | null
  /** The cue strikes almost at once. */
  fastShoot?: 0 | 1
}

/** The controls of the aiming state. While another player shoots, they show his aim. */
export interface TurnBox extends Item {
  btnBox: Item
  boxCue: Item
  btnJump: Item
  btnBack: Item
  btnCuePos: Item
  /** The hit point and the raised cue on the spin button. */
  cueMark: Item
  jumpMark: Item
  /** The power gauge around the spin button. Its value goes from 0 to 200. */
  boxPow: Item
  barPow: Drawable

  /** The control on the cue ball for pulling the cue back, in the variant without a power bar. */
  boxCueV?: Item
  /** The power bar, and the cue that moves on it, in the variant that has one. */
  dragBox?: DragBox
  dragBar?: Item
  /** Button of the master view. */
  btnMaster?: Item
}
/** The controls of aiming by touch. */
export interface AimBox extends TurnBox {
  boxRuler: Item
}

// ------------------------------------------------------------------------------- the states' public interfaces

/** The state in which the player at this device aims and strikes. */
export interface AimingState extends GameState<AimEnterVO> {
  readonly uiBox: TurnBox
  /** Height of the buttons in the lower left corner. */
  readonly leftButtonsH: number
  /** Called when the same game starts again. */
  resetGame(): void
  /** Called before the next game in a series, and before `resetGame`. */
  nextGame(): void
  /** Called when the last stroke is taken back. The aim line stays hidden until the next `enter`. */
  undoGame(): void
}

/** The state in which a stroke runs, until the rules have judged it. */
export interface ShotRunState extends GameState<ShootVO> {
  /** Drops the running stroke without letting the rules judge it. */
  resetGame(): void
}

/** The state in which the player calls a pocket. A call of the other player is shown with the same parts. */
export interface PocketCallState extends GameState<ShootVO> {
  /** Shows the box with the player whose turn it is. */
  showCaller(): void
  hideCall(): void
  startTimer<T extends object>(ms: number, func: Callback<T>, obj: T): void
  /** Marks a pocket, and tells the rules about it. */
  showPocket(pocket: number): void
}

export interface CuePosVO {
  /** 1: the dialog only shows what another player chooses. */
  replay: 0 | 1
  /** Called with the hit point. `report` is 1 when the player has just chosen it. */
  callback?: ((pos: V3, report?: 0 | 1) => void) | null
  /** Its `OnCuePosDone` is called when the dialog has closed. */
  callObj?: { OnCuePosDone?(): void } | null
  /** The point that the player must choose, for the dialog that teaches spin. */
  cuePosGuide?: readonly number[] | null
}
/** The dialog in which the player chooses the hit point on the cue ball. */
export interface CuePosDialog extends ModulePart {
  /** Opens the dialog in the prompt slot. */
  show(vo: CuePosVO): void
  /** Closes the dialog if it is open. */
  close(): void
  /** Moves the hit point back to the middle. With `report` 1 it calls the callback. */
  resetCuePos(report: 0 | 1): void
  /** Shows another player's hit point. */
  OnNTCuePos(pos: V3): void
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stAim: AimingState
    stShootRun: ShotRunState
    stChooseHole: PocketCallState
    dlgCuePos: CuePosDialog
    /** Only in modes with stages that teach spin. */
    dlgGuideCuePos?: CuePosDialog
  }
}
