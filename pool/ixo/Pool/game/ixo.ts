import type { Drawable, Flag, Item, Layer } from '#host/hud/types.ts'
import type { Game, Stage } from '#host/scene/types.ts'
import type { Form, Handle, Page, TQZAudioItem } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { IxoRecord } from '#pool/ui/app/modules.ts'
import type { uiPadUI } from '#pool/ui/frames/uiPadUI.ts'
import type { Match } from './match.ts'
import type { dataVCR } from './replay/dataVCR.ts'
import type { RuleLogic, UserVO } from './rules/types.ts'
import type { GameUI } from './screen.ts'
import type { GameEnv } from './table/gameEnv.ts'

/** A part of a mode: states, dialogs and the rule logic. */
export interface ModulePart {
  readonly name: string
  /** Called once, when the game screen sets the game up. */
  init?(ixo: Ixo): void
  /** Called once, after `init` of all parts. */
  postInit?(ixo: Ixo): void
  /** Called when the game has closed: removes what the part has registered with the app. */
  free?(): void
}

/** A state of the game's state machine. `P` is the record that it is entered with. */
export interface GameState<P = unknown> extends ModulePart {
  enter(before: GameState | null, param: P): void
  /** `next` is null when the game closes. */
  leave(next: GameState | null): void
  /** For states that play moves back: they wait while a menu or the chat covers them, or for the start button. */
  pause?(): void
  resume?(): void
  startRP?(): void
  /** Input that a screen passes on; a true result says that it was used. */
  onKey?(msg: number, key: number, pass?: Flag, extra?: unknown): unknown
  onTouch?(pen: number, msg: number, x: number, y: number, pass?: Flag): unknown
}

/** Each screen takes the start record that its modes declare. */
type GameUIClass = new (ixo: Ixo, appEnv: AppEnv, startVO: never) => uiPadUI

/** Data that a game's states and dialogs share. */
interface IxoData {
  /** The online match, or a replay that acts as one; null offline. */
  game: Match | null
  /** The two players. */
  gameUsers: UserVO[]
  /** Records the game for a replay, in modes that have one. */
  dataVCR?: dataVCR | null
}

/**
 * One loaded game mode: its states, rules, table and screen, and the state machine.
 *
 * A script installs its part with one of the `add` operations, which keep the first definition of a role, and
 * declares the member beside it:
 *
 * ```ts
 * declare module './ixo.ts' {
 *   interface Ixo { stShootRun: stShootRun }
 * }
 * export default (ixo: Ixo) => ixo.addState('stShootRun', new stShootRun(ixo))
 * ```
 *
 * So do `txtLib` and `cssLib`, which their scripts set.
 */
export class Ixo implements IxoRecord {
  // Set by the app's loader.
  codeName!: string
  markName!: string
  entryFile!: string
  page!: Page
  appEnv!: AppEnv
  loaded!: 0 | 1
  ixoUsage!: number
  /** 1 once the module has been freed: late callbacks for it are dropped. */
  deadOut: 0 | 1 = 0

  readonly dynaStates: ModulePart[] = []
  gameLogic!: RuleLogic
  gameEnv!: GameEnv
  uiGameUIClass?: GameUIClass
  uiEditUIClass?: GameUIClass
  uiDemoUIClass?: GameUIClass
  /** Played on this device alone: the second player is the computer, or sits beside the first. */
  isOfflineGame: Flag = 0
  /** The last ball must go into a called pocket. */
  needChooseHole: Flag = 0
  /** Makes `cssLib`, the styles of the game's interface. */
  initCSSLib?(): void

  /** Hidden form that owns the timers of the game. */
  ixoForm!: Form
  /** The app's own form. `baseLayer` and `hudLayer` are two of its layers. */
  form!: Form
  baseLayer!: Layer
  hudLayer!: Layer
  /** Page width and height. */
  scrSize!: readonly number[]
  readonly data: IxoData = { game: null, gameUsers: [] }
  readonly audios: Record<string, TQZAudioItem> = {}

  /** The running screen, and parts of it that states use. */
  uiGameUI!: GameUI
  gameUIBox!: Item
  camBox?: Item | null
  camImg?: Drawable | null
  boxMasterCam?: Item | null
  imgMasterCam?: Drawable | null
  hintCamBox?: Item | null
  hintCamImg?: Drawable | null
  /** Set once the table has borrowed the page's 3D game. */
  game!: Game
  stage!: Stage

  curState: GameState | null = null
  /** The state to switch to in the next tick; undefined when no switch is due. */
  nextState: GameState | null | undefined
  stateParam: unknown
  private switchTimer: Handle = 0

  constructor(record: IxoRecord) {
    Object.assign(this, record)
  }

  // ------------------------------------------------------------------------------------------ for scripts

  /** Adds a state or a dialog, unless the mode has one in that role. */
  addState<N extends keyof Ixo>(role: N, state: Ixo[N] & ModulePart) {
    if (this[role]) return
    Object.assign(this, { [role]: state })
    this.dynaStates.push(state)
  }

  /** Adds the rules of the game, unless the mode has some in that role. */
  addLogic<N extends keyof Ixo>(role: N, logic: Ixo[N] & RuleLogic) {
    if (this[role]) return
    this.addState(role, logic)
    this.gameLogic = logic
  }

  addEnv(env: GameEnv) {
    this.gameEnv ??= env
  }

  // ----------------------------------------------------------------------------------- for the app's loader

  /** Called once, when all scripts have run. */
  init() {
    const { page, appEnv } = this
    this.ixoForm = page.appendJSONChild({
      type: '3dform',
      id: 'ixo-form',
      top_form: 0,
      x: -100,
      y: -100,
      w: 10,
      h: 10,
      hud_size: [10, 10, 0],
    })
    this.form = page.form
    this.baseLayer = this.form.getLayer('base')
    this.hudLayer = this.form.getLayer('hud')
    this.scrSize = appEnv.scrSize
    this.initCSSLib?.()
  }

  /** Called when nothing uses the module any more. The game screen has left the current state by then. */
  free() {
    if (this.deadOut) return
    this.deadOut = 1
    // A dialog of the game that stayed in the slot would block every screen.
    const { appEnv } = this
    if (this.dynaStates.some(part => part === appEnv.curPmt)) appEnv.closePmt()
    this.data.game?.ixoClose?.()
    for (const part of this.dynaStates) part.free?.()
    this.page.removeChild(this.ixoForm)
  }

  // ------------------------------------------------------------------------------- for the game and its states

  /** Sets up all parts of the mode. No state is entered: the screen does that when the table has loaded. */
  initStates() {
    for (const part of this.dynaStates) part.init?.(this)
    for (const part of this.dynaStates) part.postInit?.(this)
  }

  /** Switches to a state, or to none; in the next tick unless `now` is set. */
  switchState<P>(state: GameState<P> | null, now?: Flag, param?: NoInfer<P>) {
    if (this.deadOut) return
    const { DBOut } = this.page.tqz
    if (state) {
      DBOut(`Will switch state: ${state.name}`)
      if (state === this.nextState) return
    }
    if (state === this.curState) return
    this.nextState = state as GameState | null
    this.stateParam = param
    this.ixoForm.clearTimeout(this.switchTimer)
    if (now) this._switchState()
    else this.switchTimer = this.ixoForm.setTimeout(0, this._switchState, this)
  }

  /** Makes the switch that is due. One that is requested meanwhile waits for the next tick. */
  _switchState() {
    if (this.nextState === undefined) return
    const { DBOut } = this.page.tqz
    const [before, next, param] = [this.curState, this.nextState, this.stateParam]
    this.nextState = undefined
    if (before) DBOut(`SwitchState curState: ${before.name}`)
    before?.leave(next)
    this.curState = next
    if (!next) DBOut('Warning: no state to switch.')
    else {
      DBOut(`SwitchState nextState: ${next.name}`)
      next.enter(before, param)
    }
  }

  /** Uncalled. */
  onKey(msg: number, key: number, pass?: Flag, extra?: unknown): 0 | 1 {
    return this.curState?.onKey?.(msg, key, pass, extra) ? 1 : 0
  }
  /** Uncalled. */
  onTouch(pen: number, msg: number, x: number, y: number, _size?: number, pass?: Flag) {
    return this.curState?.onTouch?.(pen, msg, x, y, pass) ?? 0
  }

  /** Returns the sound with that name, and loads it only once. */
  loadAudio(name: string, path: string): TQZAudioItem {
    const { page, audios } = this
    if (!audios[name]) {
      audios[name] = new page.tqz.TQZAudioItem()
      audios[name].load(page.genPageURL(path))
    }
    return audios[name]
  }

  playAudio(name: string) {
    this.page.tqz.Audio.playItem(this.audios[name])
  }
}

/** Runs first in every mode: the loader's record becomes a game module. */
export default (record: IxoRecord): Ixo =>
  Object.setPrototypeOf(Object.assign(record, new Ixo(record)), Ixo.prototype)
