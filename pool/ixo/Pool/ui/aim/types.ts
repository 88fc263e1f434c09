import type { DragBox, Drawable, Item } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { Callback } from '#host/types.ts'
import type { GameState, ModulePart } from '../../game/ixo.ts'
import type { GostVO } from '../../game/rules/types.ts'

/** How a turn begins. An empty record: the cue ball is played from where it lies. */
export interface AimEnterVO {
  /** The player has the cue ball in hand. */
  placeCue?: 0 | 1
  /** It is off the table, and first comes to a random free spot. */
  pickUp?: 0 | 1
  /** Where it may be placed in this turn; 0 keeps the usual limit. */
  tabMinX?: number
  tabMaxX?: number
  tabMinY?: number
  tabMaxY?: number
  showLine?: 0 | 1
}

/** A stroke that has been decided. */
export interface ShootVO {
  /** Launch speed of the cue ball; it rises in a jump shot. */
  speed: V3
  /** Spin */
  trq: V3
  /** Where the cue ball is struck; none: where it lies. */
  cuePos?: V3 | null
  /** What the aim line showed. */
  gostVO?: GostVO | null
  /** The cue strikes almost at once. */
  fastShoot?: 0 | 1
}

/** The controls of the aiming state. While another player shoots, the playback states show his aim on them. */
export interface TurnBox extends Item {
  btnBox: Item
  boxCue: Item
  btnJump: Item
  btnBack: Item
  btnCuePos: Item
  /** Hit point, and the raised cue, on the spin button. */
  cueMark: Item
  jumpMark: Item
  /** Power gauge around the spin button, 0 to 200. */
  boxPow: Item
  barPow: Drawable

  /** Where the cue is pulled back from the cue ball itself. */
  boxCueV?: Item
  /** Where the cue lies on a bar of its own: the bar, and the cue that moves on it. */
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

/** The player at this device aims and strikes. */
export interface AimingState extends GameState<AimEnterVO> {
  readonly uiBox: TurnBox
  /** Height that its buttons take in the lower left corner. */
  readonly leftButtonsH: number
  /** The same game begins again. */
  resetGame(): void
  /** Before the next game of a series, and its `resetGame`. */
  nextGame(): void
  /** The last stroke is taken back: no aim line until the next `enter`. */
  undoGame(): void
}

/** A stroke runs, until the rules have judged it. */
export interface ShotRunState extends GameState<ShootVO> {
  /** Drops the running stroke without a judgement. */
  resetGame(): void
}

/** The player calls a pocket for the stroke. The other player's call is shown with the same parts. */
export interface PocketCallState extends GameState<ShootVO> {
  /** The box with the player whose turn it is. */
  showCaller(): void
  hideCall(): void
  startTimer<T extends object>(ms: number, func: Callback<T>, obj: T): void
  /** Puts the mark on a pocket and tells the rules. */
  showPocket(pocket: number): void
}

export interface CuePosVO {
  /** 1: only shows what another player chooses. */
  replay: 0 | 1
  /** Gets the hit point; `report` 1: the player has just chosen it. */
  callback?: ((pos: V3, report?: 0 | 1) => void) | null
  /** `OnCuePosDone` runs when the dialog has closed. */
  callObj?: { OnCuePosDone?(): void } | null
  /** For the dialog that leads the player to a point. */
  cuePosGuide?: readonly number[] | null
}
/** The player chooses the hit point on the cue ball, in the prompt slot. */
export interface CuePosDialog extends ModulePart {
  /** Puts it into the prompt slot. */
  show(vo: CuePosVO): void
  /** Takes it out again, if it is there. */
  close(): void
  /** Back to the middle; `report` 1 tells the callback. */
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
    /** In modes whose stages teach. */
    dlgGuideCuePos?: CuePosDialog
  }
}
