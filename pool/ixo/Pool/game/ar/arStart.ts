import type { Item } from '#host/hud/types.ts'
import type { ARObj, Placed, V3, ViewDef } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { Screens } from '#pool/ui/app/screens.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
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
  /** The start is over: the table stands, the match has ended, or the player has left. */
  #isDone = false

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
    appEnv.closePmt()
    // The player enters the match's room only at the table. Until then the lobby hears of the end.
    if (ixo.data.game && !this.#hasEnded)
      appEnv.data.ixos.Pool.addHubView('Login', ixo, () => this.#hasEnded && this.#showResult())
    this.#askReady()
  }
  #askReady() {
    this.#showPrompt({ func: () => this.startAR(), cancel: () => this.#leave(() => this.#askReady()) })
  }
  get #hasEnded() {
    const { appEnv, ixo } = this.env
    return appEnv.data.ixos.Pool.overGames.some(({ gameId }) => gameId === ixo.data.game?.gameId)
  }
  /** Leaves the game. An online match is running already, so the player is asked, and gives it up. */
  #leave(stay?: () => void) {
    const { appEnv, ixo } = this.env
    const { uiGameUI: screen, txtLib } = ixo
    const match = ixo.data.game
    if (this.#isDone) return
    if (!match || this.#hasEnded) {
      screen.closeGame()
      return
    }
    const giveUp = () => {
      if (this.#isDone) return
      this.#end()
      appEnv.busy(txtLib.正在退出)
      match.enterGame(({ code }) => {
        if (code === 0) match.NT_ForceEnd('SURRENDER', screen.closeGame, screen)
        else screen.closeGame()
      }, screen)
    }
    appEnv.ask(txtLib.Ask退出, giveUp, stay)
  }
  #end() {
    this.#isDone = true
    this.#searchBox?.setDisplay(0)
  }
  /** Shows the result of a match that has ended before its table stood. */
  #showResult() {
    const { env } = this
    const { appEnv, ixo } = env
    const { uiGameUI: screen } = ixo
    if (this.#isDone || !env.game) return
    const prompt = appEnv.getTopAppUI()
    if (!this.#searchBox) env.openScene()
    this.#end()
    if (prompt !== screen) prompt?.closeUI()
    appEnv.busy(ixo.txtLib.进入游戏)
    this.#view.setARCover(CLEAR)
    // Nothing is replayed: the match opens at its last round.
    screen.startVO.round = Number.MAX_SAFE_INTEGER
    env.startPlay()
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
    if (!env.game || this.#isDone) return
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
    const leave = () => this.#leave()
    ixo.uiGameUI.leaveSearch = leave
    this.#searchBox = ixo.uiGameUI.uiBox.appendNewChild({
      w: 'FW',
      h: 'FH',
      children: [
        css.txtLarge(['FW/2', 'FH-160'], 'TxtSearch', ixo.txtLib.检测平面, 'FW', 1, WHITE, 1, 1),
        {
          css: css.btnImgUITitle([0, css.uiTopGap], 'BtnLeaveSearch', 0, 'back'),
          ...onTap(leave),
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
    if (this.surfaceInited || this.#isDone) return
    this.surfaceInited = true
    const { marker } = this.plan
    if (marker !== undefined) this.#arSurface = this.env.stage.addLargeObj(marker, [50, 50, -12], 0)
    for (let i = 1; i <= BLINKS + 1; i++)
      this.#after(i * BLINK_TICKS, () => this.#view.setARCover(i % 2 ? CLEAR : VEILED))
    this.#after(BLINKS * BLINK_TICKS, () => {
      this.#arSurface?.setDisplay(0)
      if (this.#isDone) return
      this.#end()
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
