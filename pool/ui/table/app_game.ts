import type { Drawable, Flag, Item, ItemDesc, TextureBox } from '#host/hud/types.ts'
import type { Game, Placed, Stage, V3, View } from '#host/scene/types.ts'
import type { Handle, Page } from '#host/types.ts'
import { backgroundScene } from '../../ixo/Pool/game/scenes/backgroundScene.ts'
import { fastDevice, usesCubeMap } from '../../ixo/Pool/game/scenes/device.ts'
import { cloths } from '../../ixo/Pool/game/scenes/parts.ts'
import { sessionOf, tabDecalOf } from '../../ixo/Pool/game/screen.ts'
import type { AppEnv } from '../app/app_env.ts'
import { EASE } from '../css/style.ts'
import { Layout, type ShowVO } from './layout.ts'
import { Orbit } from './orbit.ts'

/** The menu that owns the background. After a game it may choose what is shown next. */
interface OwnerUI {
  /** Called when a game has ended. Returns true when it has called `showGame` itself. */
  OnAppGameFrameBack?(): unknown
  /** Opens a group of stages, in a campaign's map. */
  showGroupById?(group: string, start: 1): void
}

/** Tables that the menus can ask for. Any other name shows the empty table. */
const MODES: Record<string, { snooker?: true; lay(layout: Layout, vo: ShowVO): void }> = {
  '8Ball': { lay: (layout, vo) => layout.rack8(vo) },
  '9Ball': { lay: (layout, vo) => layout.rack9(vo) },
  Vov: { lay: (layout, vo) => layout.coinTable(vo) },
  Snk: { snooker: true, lay: layout => layout.rackSnooker() },
  147: { snooker: true, lay: (layout, vo) => layout.snooker(vo) },
}

/** Share of the lamps' light behind lists. */
const DIM = 0.33
/** Ticks in which the lamps are dimmed. */
const DIM_TICKS = 20

/** Ticks in which a new table fades in. */
const SHOW_TICKS = 50
/** Ticks in which the picture of a game fades in. */
const GAME_TICKS = 10
/** Ticks in which the picture of the old balls is taken. */
const KEEP_TICKS = 2
/** Address of the picture of the menus' table. */
const VIEW = 'ShowView://PoolCam'
/** Address of the picture with the balls before the change. */
const BEFORE = 'snap://table_before'

interface Scenery {
  pool: Placed[]
  snooker: Placed[]
  /** The player's own decal, on the cloth. */
  mark: Placed
}

/**
 * The live table behind the menus. It owns the 3D game for the life of the page and lends it to the tables of games;
 * while a scene loads, the last picture of the one before it stays.
 */
export class AppGameFrm {
  readonly page: Page
  /** The 3D game, which is made with the first table that is shown. */
  game: Game | null = null
  ownerUI: OwnerUI | null = null
  readonly fastDevice: 0 | 1
  readonly useCubeMap: boolean
  showGameMode = '8Ball'
  showGameVO: ShowVO = {}
  /** Where the next scene's camera begins. Menus and games hand their view over to each other this way. */
  initCamPos: V3 = [40, 50, 30]
  initCamAt: V3 = [50, 50, 0]
  isDimmed = false
  /** Shows the main view of the menu or game that has the 3D game. */
  readonly gameImg: Drawable

  readonly #renderTarget: TextureBox
  /** The last picture of a table, under the new one that fades in. */
  readonly #lastFrame: Item
  /** Keeps a picture of the balls that are about to be replaced. */
  readonly #before: TextureBox
  readonly gameHud: Item
  readonly #mask: Item
  /** True while a running game has borrowed the 3D game. */
  #lent = false
  #layout: Layout | null = null
  #scenery: Scenery | null = null
  #view: View | null = null
  #orbit: Orbit | null = null
  /** True once the camera circles the table, or has been turned by hand. */
  #orbiting = false
  #fading = false
  /** Runs until the snapshot of the old balls has been taken. */
  #snapshotTimer: Handle = 0
  /** Runs until the lights are fully dimmed. */
  #dimTimer: Handle = 0
  #watchesDecal = false

  /** 1 once the page has ended. */
  deadOut: 0 | 1 = 0

  constructor(readonly appEnv: AppEnv) {
    const { page, baseLayer } = appEnv
    this.page = page
    const isPC = page.tqz.System.getProperty('DeviceType') === 'PC'
    this.fastDevice = isPC ? 0 : fastDevice(page.tqz)
    this.useCubeMap = usesCubeMap(page.tqz)

    const fade = (OnFadeDone?: (show: 0 | 1) => void) => ({
      type: 'std',
      play_mode: 1,
      ani_time: 10,
      fade_alpha: 0,
      ...(OnFadeDone && { OnFadeDone }),
    })
    this.#before = baseLayer.addHud<TextureBox>({
      ...fullPage,
      type: 'r2tex',
      snap_url: BEFORE,
      children: [{ ...fullPage, display: 1, obj: view(VIEW) }],
    })
    this.#renderTarget = baseLayer.addHud<TextureBox>({
      ...fullPage,
      type: 'r2tex',
      id: 'GameFrame',
      display: 1,
      snap_url: 'snap://dock_video',
    })
    this.#lastFrame = this.#renderTarget.appendNewChild({ ...fullPage, obj: view('') })
    this.gameHud = this.#renderTarget.appendNewChild({
      ...fullPage,
      id: 'GameBox',
      obj: view(''),
      anis: [fade(show => this.#faded(show))],
    })
    this.gameImg = this.gameHud.requireObj()
    this.#mask = baseLayer.addHud({
      ...fullPage,
      obj: { type: 'box', color: [0, 0, 0, 0.5] },
      anis: [fade()],
    })
  }

  // --------------------------------------------------------------------------------------------- showing

  /** Shows the table that belongs to a menu. While a game has the 3D game, the table is only remembered. */
  showGame(mode: string, vo: ShowVO = {}) {
    this.showGameMode = mode
    this.showGameVO = vo
    if (this.#lent) return
    if (!this.game) {
      this.game = this.appEnv.form.createGame('vek')
      this.#build(this.game)
    } else if (this.#scenery && !this.#snapshotTimer) {
      this.#before.setFreezed(0)
      this.#showLastFrame(BEFORE)
      this.#snapshotTimer = this.appEnv.form.setFrameout(KEEP_TICKS, this.#replaceBalls, this)
    }
  }
  /** Replaces the balls; the new ones fade in over the picture of the old ones. */
  #replaceBalls() {
    this.#snapshotTimer = 0
    if (!this.#scenery) return
    this.#before.setFreezed(1)
    this.gameHud.setDisplay(0)
    this.#placeBalls()
  }

  #build(game: Game) {
    const { page, appEnv } = this
    const [w, h] = appEnv.scrSize
    game.applyFrom(
      backgroundScene({
        url: path => page.genPageURL(path),
        w,
        h,
        fastDevice: this.fastDevice,
        useCubeMap: this.useCubeMap,
        initCamPos: this.initCamPos,
        initCamAt: this.initCamAt,
        OnResLoaded: () => this.#loaded(game),
      }),
    )
    appEnv.form.getLayer('3DScene').getSunLight().setEnable(1)
  }

  #loaded(game: Game) {
    const stage = game.getStage()
    this.page.tqz.DBOut('Game loaded...')
    this.appEnv.form.getLayer('3DScene').setDisplay(1)
    stage.getTouchBox().setOnPenEvent(this.#touch, this)
    this.#scenery = this.#placeScenery(game, stage)
    this.#layout = new Layout(this.page, stage, game.getEffects())
    this.#view = stage.getMajorView()
    this.#orbit = new Orbit(this.#view)
    this.#orbiting = false
    this.#view.setActive(1)
    this.#view.bind2GraphicImg(this.gameImg)
    if (!this.#watchesDecal) sessionOf(this.appEnv)?.addHubView('UserMark', this, this.#markChanged)
    this.#watchesDecal = true
    this.#placeBalls()
  }

  #placeScenery(game: Game, stage: Stage): Scenery {
    const place = (def: number, x: number, y: number, z: number) => stage.addLargeObj(def, [x, y, z], 0)
    const line = (def: number, x: number) => {
      const mark = place(def, x, 49.9, 0.08)
      mark.setColor([1, 1, 1, 0.5])
      return mark
    }
    place(22, 50, 50, -9)
    const picture = this.#userMark()
    game.addMarkJSDef(picture)
    const mark = place(game.addObjJSDef({ type: 'mark', mark: picture.name }), 50, 50, 0.08)
    mark.setColor([1, 1, 1, 0.1])
    return {
      pool: [place(0, 50, 50, 0), line(33, 42)],
      snooker: [place(34, 50, 50, -0.15), line(31, 40.4)],
      mark,
    }
  }

  /** Places the balls of the mode that was asked for last, and fades the picture in. */
  #placeBalls() {
    const { page, showGameMode } = this
    const layout = this.#layout
    if (!this.#scenery || !layout) return
    const { pool, snooker } = this.#scenery
    const mode = Object.hasOwn(MODES, showGameMode) ? MODES[showGameMode] : null
    if (!mode && showGameMode !== 'None') page.tqz.DBOut(`Game mode ${showGameMode} function not found!!`)
    const isSnooker = mode ? !!mode.snooker : !!page.isSnkMode
    for (const part of pool) part.setDisplay(!isSnooker)
    for (const part of snooker) part.setDisplay(isSnooker)
    layout.clear()
    mode?.lay(layout, this.showGameVO)
    this.#fadeIn(SHOW_TICKS)
  }

  #fadeIn(ticks: number) {
    this.#fading = true
    this.gameHud.fadeIn(ticks)
    this.#updateFreeze()
  }
  #faded(show: 0 | 1) {
    if (!show) return
    this.#fading = false
    this.#lastFrame.setDisplay(0)
    this.#updateFreeze()
    if (!this.#orbit || this.#orbiting) return
    this.#orbiting = true
    const [fromX = 0, fromY = 0] = this.initCamPos
    const [atX = 0, atY = 0] = this.initCamAt
    this.#orbit.circle(Math.atan2(fromY - atY, fromX - atX))
  }

  /** Renders the table at this multiple of the page's size; below 1 it blurs. Uncalled. */
  setBlurZoom(zoom: number) {
    const [w, h] = this.appEnv.scrSize
    this.#view?.setRenderSize(Math.floor(w * zoom), Math.floor(h * zoom))
  }

  // --------------------------------------------------------------------------------------------- dimming

  /** Dims the table and freezes it, or lights it again. */
  setDimmed(on: Flag) {
    if (!!on === this.isDimmed) return
    this.isDimmed = !!on
    const { form } = this.appEnv
    form
      .getLayer('3DScene')
      .getSunLight()
      .setPower(on ? DIM : 1)
    if (on) this.#mask.fadeIn(0, EASE.inOut)
    else this.#mask.fadeOut(0, EASE.inOut)
    form.clearTimeout(this.#dimTimer)
    this.#dimTimer = on ? form.setFrameout(DIM_TICKS, this.#dimmed, this) : 0
    this.#updateFreeze()
  }
  #dimmed() {
    this.#dimTimer = 0
    this.#updateFreeze()
  }

  /** Stops rendering a dimmed table once it has faded in. */
  #updateFreeze() {
    const frozen = this.isDimmed && !this.#fading && !this.#dimTimer
    this.#renderTarget.setFreezed(frozen)
    this.#view?.setActive(!frozen)
  }

  // --------------------------------------------------------------------------------------------- lending

  /** Lends the 3D game to a table that is about to apply its own scene. */
  leaveToGame() {
    if (this.#view) {
      this.initCamPos = this.#view.getCurCamPos()
      this.initCamAt = [50, 50, 0]
    }
    this.#lent = true
    this.#scenery = null
    this.#layout = null
    this.#view = null
    this.#orbit = null
    this.#showLastFrame(VIEW)
    this.gameHud.setDisplay(0)
  }

  /** Called when the game has bound its view to `gameImg`. */
  gameReady2Show() {
    this.#fadeIn(GAME_TICKS)
  }

  /** Takes the 3D game back and shows the table of the menu again. */
  backFromGame() {
    this.#lent = false
    this.#showLastFrame('PoolView://PoolCam')
    this.gameHud.setDisplay(0)
    if (this.game) this.#build(this.game)
    if (!this.ownerUI?.OnAppGameFrameBack?.()) this.showGame(this.showGameMode, this.showGameVO)
  }

  /** Keeps a view's last frame on screen until the next view has faded in. */
  #showLastFrame(address: string) {
    this.#lastFrame.setTexURL(address)
    this.#lastFrame.setDisplay(1)
  }

  /** Called when the page ends. */
  closeGame() {
    this.deadOut = 1
    if (this.game) this.appEnv.form.freeGame(this.game)
    this.game = null
    this.#scenery = null
    this.#view = null
  }

  // --------------------------------------------------------------------------------------------- player

  #touch(msg: number, x: number, y: number) {
    const orbit = this.#orbit
    if (!orbit) return 0
    if (msg === 0) {
      if (this.isDimmed) return 0
      orbit.press(x, y)
    } else if (msg === 1) orbit.move(x, y)
    else orbit.lift()
    return 1
  }

  #userMark() {
    return cloths.user(path => this.page.genPageURL(path), tabDecalOf(this.appEnv))
  }
  #markChanged(event: 'Changed') {
    if (event === 'Changed') this.#scenery?.mark.setMark(this.#userMark())
  }
}

const fullPage: ItemDesc = { type: 'icon', pos: [0, 0, 0], w: 'FW', h: 'FH', display: 0 }
/** Rows of a view's picture run from the bottom up. */
const view = (tex_url: string) => ({
  type: 'image' as const,
  tex_url,
  tex_u: 0,
  tex_v: 1,
  tex_uw: 1,
  tex_vh: -1,
})
