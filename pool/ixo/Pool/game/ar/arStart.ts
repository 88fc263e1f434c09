import type { Item } from '#host/hud/types.ts'
import type { ARObj, Placed, V3, ViewDef } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { Screens } from '#pool/ui/app/screens.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { Match } from '../match.ts'
import type { GameEnv } from '../table/gameEnv.ts'

/** Table units to a metre. */
export const AR_SCALE = 30

/** Cover modes of the view. */
const SEARCHING = 1
const CLEAR = 2
const VEILED = 3
/** Number of changes of the cover once the surface is found, `BLINK_TICKS` apart. */
const BLINKS = 8
const BLINK_TICKS = 20

interface ARPlan {
  /** From the device's start to the table's centre: metres right, up and back. */
  offset: V3
  /** Scene object that marks the surface until the table stands on it. */
  marker?: number
  /** Height at which the scene rests on the real surface, in table units. */
  surfaceZ?: number
}

/**
 * The start of a game on a real surface: prompt, tracking, a blink, then the table. An environment adds `viewFields` to
 * its main view, calls `prompt` in place of its usual `OnGameLoaded`, and `stop` in `leaveTable`.
 */
export class ARStart {
  /** The surface has been found: a later report places no second table. */
  surfaceInited = false
  #arSurface: Placed | null = null
  #searchBox: Item | null = null
  #timers: Handle[] = []

  constructor(
    readonly env: GameEnv,
    readonly plan: ARPlan,
  ) {}

  get #view() {
    return this.env.stage.getMajorView()
  }
  get arObj(): ARObj | null {
    return this.#view.getARObj()
  }

  /** Fields for the main view. With `bind` 0 it keeps the stage's own camera. */
  viewFields(bind: 0 | 1 = 1): Pick<ViewDef, 'ar_obj' | 'ar_bind' | 'ar_scale' | 'ar_pos'> {
    return {
      ar_obj: { type: 'ar', surface_z: this.plan.surfaceZ ?? 0, onARReady: () => this.startSurface() },
      ar_bind: bind,
      ar_scale: AR_SCALE,
      ar_pos: [50, 50, 0],
    }
  }

  /** Called when the scene has loaded. A player who cancels leaves the game. */
  prompt() {
    const { appEnv, ixo } = this.env
    const match = ixo.data.game
    appEnv.closePmt()
    this.#showPrompt({
      func: () => this.startAR(),
      cancel: () => (match ? this.#askToLeave(match) : ixo.uiGameUI.closeGame()),
    })
  }
  /** An online match is running already, so a player who leaves gives it up. */
  #askToLeave(match: Match) {
    const { appEnv, ixo } = this.env
    const { uiGameUI: screen, txtLib } = ixo
    const leave = () => {
      appEnv.busy(txtLib.正在退出)
      match.enterGame(({ code }) => {
        if (code === 0) match.NT_ForceEnd('SURRENDER', screen.closeGame, screen)
        else screen.closeGame()
      }, screen)
    }
    appEnv.ask(txtLib.Ask退出, leave, () => this.prompt())
  }
  /** Lets the player place the table anew. The game stays as it is. */
  realign() {
    const func = () => this.resetAR()
    this.#showPrompt({ func, cancel: func, resetAR: 1, ARObj: this.arObj })
  }
  #showPrompt(vo: Screens['uiARStart'] & { cancel(): void }) {
    const { appEnv, ixo } = this.env
    appEnv.screens.open('ui', 'uiARStart', uiPadFrmStack, { ...vo, gameId: ixo.data.game?.gameId }, vo.cancel)
  }

  startAR() {
    const { env } = this
    if (!env.game) return
    if (!this.arObj) {
      this.startARError()
      return
    }
    env.openScene()
    this.setOffset(this.plan.offset)
    this.#track()
    // The player must see the room while a surface is sought.
    env.ixo.uiGameUI.startAR()
    this.#showSearch()
  }
  /** Says that a surface is being sought. That may take long, so the player can leave. */
  #showSearch() {
    const { appEnv, ixo } = this.env
    const css = appEnv.cssLib
    this.#searchBox = ixo.uiGameUI.uiBox.appendNewChild({
      w: 'FW',
      h: 'FH',
      children: [
        css.txtLarge(['FW/2', 'FH-160'], 'TxtSearch', ixo.txtLib.检测平面, 'FW', 1, WHITE, 1, 1),
        {
          css: css.btnImgUITitle([0, css.uiTopGap], 'BtnLeaveSearch', 0, 'back'),
          ...onTap(() => ixo.uiGameUI.closeGame()),
        },
      ],
    })
  }
  resetAR() {
    if (!this.env.game) return
    this.env.page.tqz.DBOut('Reset AR...')
    this.#track()
    this.#after(BLINK_TICKS, () => this.#view.setARCover(CLEAR))
  }
  #track() {
    this.env.appEnv.gameARObj = this.arObj
    this.arObj?.start()
    this.#view.setARCover(SEARCHING)
  }
  startARError() {
    const { appEnv, ixo } = this.env
    const { error } = appEnv.cssLib.txt
    appEnv.tell(error.AR启动失败, error.AR启动失败Info, () => ixo.uiGameUI.closeGame())
  }

  /** Places the table. `turned`: the player stands at its far end. */
  setOffset([x, y, z]: V3, turned = false) {
    const matrix = new this.env.page.tqz.TQZ3DMatrix()
    if (turned) matrix.makeRot(Math.PI, 0, 1, 0)
    this.arObj?.setCameraOffsetTM(matrix.transR(x, y, z).makeInv())
  }

  startSurface() {
    if (this.surfaceInited) return
    this.surfaceInited = true
    const { marker } = this.plan
    if (marker !== undefined) this.#arSurface = this.env.stage.addLargeObj(marker, [50, 50, -12], 0)
    for (let i = 1; i <= BLINKS + 1; i++)
      this.#after(i * BLINK_TICKS, () => this.#view.setARCover(i % 2 ? CLEAR : VEILED))
    this.#after(BLINKS * BLINK_TICKS, () => {
      this.#arSurface?.setDisplay(0)
      this.#searchBox?.setDisplay(0)
      this.env.startPlay()
    })
  }
  #after(ticks: number, step: () => void) {
    this.#timers.push(this.env.form.setFrameout(ticks, step, this))
  }

  /** Frees the camera when the game ends. */
  stop() {
    for (const timer of this.#timers) this.env.form.clearTimeout(timer)
    this.arObj?.stop()
    this.env.appEnv.gameARObj = null
  }
}
