import type { Drawable, Flag, Item, ItemDesc, TextureBox } from '#host/hud/types.ts'
import type { Game, Placed, Stage, V3, View } from '#host/scene/types.ts'
import type { Handle, Page } from '#host/types.ts'
import { backgroundScene } from '../../ixo/Pool/game/scenes/backgroundScene.ts'
import { fastDevice, usesCubeMap } from '../../ixo/Pool/game/scenes/device.ts'
import { cloths } from '../../ixo/Pool/game/scenes/parts.ts'
import { sessionOf, tabDecalOf } from '../../ixo/Pool/game/screen.ts'
import type { AppEnv } from '../app/app_env.ts'
import { Layout, type ShowVO } from './layout.ts'
import { Orbit } from './orbit.ts'

/** Menu that owns the background. After a game it may choose what shows next. */
interface OwnerUI {
  /** True when it has called `showGame` itself. */
  OnAppGameFrameBack?(): unknown
}

/** What the menus can ask for; any other name shows the empty table. */
const MODES: Record<string, { snooker?: true; lay(layout: Layout, vo: ShowVO): void }> = {
  '8Ball': { lay: (layout, vo) => layout.rack8(vo) },
  '9Ball': { lay: (layout, vo) => layout.rack9(vo) },
  Vov: { lay: (layout, vo) => layout.coinTable(vo) },
  Snk: { snooker: true, lay: layout => layout.rackSnooker() },
  147: { snooker: true, lay: (layout, vo) => layout.snooker(vo) },
}

/** Share of the lamps' light behind lists, and the ticks after which it is reached. */
const DIM = 0.33
const DIM_TICKS = 20

/** Ticks in which a new table, and the picture of a game, comes in. */
const SHOW_TICKS = 50
const GAME_TICKS = 10
/** Ticks in which the picture of the old balls is taken. */
const KEEP_TICKS = 2
/** Pictures of the menus' table: as it is, and with the balls before. */
const VIEW = 'ShowView://PoolCam'
const BEFORE = 'snap://table_before'

interface Scenery {
  pool: Placed[]
  snooker: Placed[]
  /** The player's own mark on the cloth. */
  mark: Placed
}

/**
 * The live table behind the menus. It owns the 3D game for the life of the page and lends it to the tables of games;
 * while a scene loads, the last picture of the one before it stays.
 */
export class AppGameFrm {
  readonly page: Page
  /** Made with the first table that is shown. */
  game: Game | null = null
  ownerUI: OwnerUI | null = null
  readonly fastDevice: 0 | 1
  readonly useCubeMap: boolean
  showGameMode = '8Ball'
  showGameVO: ShowVO = {}
  /** Where the next scene's camera begins: menus and games hand their view over to each other. */
  initCamPos: V3 = [40, 50, 30]
  initCamAt: V3 = [50, 50, 0]
  isDimmed = false
  /** Shows the main view of whoever has the 3D game. */
  readonly gameImg: Drawable

  readonly #dock: TextureBox
  /** The last picture of a table, under the new one that comes in. */
  readonly #still: Item
  /** Takes the picture of balls that are about to go. */
  readonly #before: TextureBox
  readonly #box: Item
  readonly #mask: Item
  /** The game object is with a game. */
  #lent = false
  #layout: Layout | null = null
  #scenery: Scenery | null = null
  #view: View | null = null
  #orbit: Orbit | null = null
  /** The camera walks, or has been turned by hand. */
  #walks = false
  #fading = false
  /** Until the picture of the old balls has been taken. */
  #change: Handle = 0
  /** Until the lamps are as low as they shall be. */
  #dims: Handle = 0
  #hearsMarks = false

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
      ...whole,
      type: 'r2tex',
      snap_url: BEFORE,
      children: [{ ...whole, display: 1, obj: view(VIEW) }],
    })
    this.#dock = baseLayer.addHud<TextureBox>({
      ...whole,
      type: 'r2tex',
      id: 'GameFrame',
      display: 1,
      snap_url: 'snap://dock_video',
    })
    this.#still = this.#dock.appendNewChild({ ...whole, obj: view('') })
    this.#box = this.#dock.appendNewChild({
      ...whole,
      id: 'GameBox',
      obj: view(''),
      anis: [fade(show => this.#faded(show))],
    })
    this.gameImg = this.#box.getObj()!
    this.#mask = baseLayer.addHud({ ...whole, obj: { type: 'box', color: [0, 0, 0, 0.5] }, anis: [fade()] })
  }

  // --------------------------------------------------------------------------------------------- showing

  /** Shows the table that a menu is about. While a game has the 3D game, it is only remembered. */
  showGame(mode: string, vo: ShowVO = {}) {
    this.showGameMode = mode
    this.showGameVO = vo
    if (this.#lent) return
    if (!this.game) {
      this.game = this.appEnv.form.createGame('vek')
      this.#build()
    } else if (this.#scenery && !this.#change) {
      this.#before.setFreezed(0)
      this.#keepPicture(BEFORE)
      this.#change = this.appEnv.form.setFrameout(KEEP_TICKS, this.#relay, this)
    }
  }
  /** The new balls fade in over the old ones. */
  #relay() {
    this.#change = 0
    if (!this.#scenery) return
    this.#before.setFreezed(1)
    this.#box.setDisplay(0)
    this.#lay()
  }

  #build() {
    const { page, appEnv } = this
    const [w, h] = appEnv.scrSize
    const game = this.game!
    game.applyFrom(
      backgroundScene({
        url: path => page.genPageURL(path),
        w,
        h,
        fastDevice: this.fastDevice,
        useCubeMap: this.useCubeMap,
        initCamPos: this.initCamPos,
        initCamAt: this.initCamAt,
        OnResLoaded: () => this.#loaded(),
      }),
    )
    appEnv.form.getLayer('3DScene').getSunLight().setEnable(1)
  }

  #loaded() {
    const game = this.game!
    const stage = game.getStage()
    this.page.tqz.DBOut('Game loaded...')
    this.appEnv.form.getLayer('3DScene').setDisplay(1)
    stage.getTouchBox().setOnPenEvent(this.#touch, this)
    this.#scenery = this.#placeScenery(game, stage)
    this.#layout = new Layout(this.page, stage, game.getEffects())
    this.#view = stage.getMajorView()
    this.#orbit = new Orbit(this.#view)
    this.#walks = false
    this.#view.setActive(1)
    this.#view.bind2GraphicImg(this.gameImg)
    if (!this.#hearsMarks) sessionOf(this.appEnv)?.addHubView('UserMark', this, this.#markChanged)
    this.#hearsMarks = true
    this.#lay()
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

  /** Lays the balls of the mode that was asked for last, and fades the picture in. */
  #lay() {
    const { page, showGameMode } = this
    const { pool, snooker } = this.#scenery!
    const layout = this.#layout!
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
    this.#box.fadeIn(ticks, 1)
    this.#rest()
  }
  #faded(show: 0 | 1) {
    if (!show) return
    this.#fading = false
    this.#still.setDisplay(0)
    this.#rest()
    if (!this.#orbit || this.#walks) return
    this.#walks = true
    const [from, at] = [this.initCamPos, this.initCamAt]
    this.#orbit.walk(Math.atan2(from[1]! - at[1]!, from[0]! - at[0]!))
  }

  // --------------------------------------------------------------------------------------------- dimming

  /** Darkens the table and lets it stand still, or lights it again. */
  setDimmed(on: Flag) {
    if (!!on === this.isDimmed) return
    this.isDimmed = !!on
    const { form } = this.appEnv
    form
      .getLayer('3DScene')
      .getSunLight()
      .setPower(on ? DIM : 1)
    if (on) this.#mask.fadeIn(0, 7)
    else this.#mask.fadeOut(0, 7)
    form.clearTimeout(this.#dims)
    this.#dims = on ? form.setFrameout(DIM_TICKS, this.#dimmed, this) : 0
    this.#rest()
  }
  #dimmed() {
    this.#dims = 0
    this.#rest()
  }

  /** A dark table costs nothing, once its picture has come in. */
  #rest() {
    const rests = this.isDimmed && !this.#fading && !this.#dims
    this.#dock.setFreezed(rests)
    this.#view?.setActive(!rests)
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
    this.#keepPicture(VIEW)
    this.#box.setDisplay(0)
  }

  /** The game has bound its view to `gameImg`. */
  gameReady2Show() {
    this.#fadeIn(GAME_TICKS)
  }

  /** Takes the 3D game back and shows the table of the menu again. */
  backFromGame() {
    this.#lent = false
    this.#keepPicture('PoolView://PoolCam')
    this.#box.setDisplay(0)
    this.#build()
    if (!this.ownerUI?.OnAppGameFrameBack?.()) this.showGame(this.showGameMode, this.showGameVO)
  }

  /** Leaves the last picture of a view standing until the next one has come in. */
  #keepPicture(address: string) {
    this.#still.setTexURL(address)
    this.#still.setDisplay(1)
  }

  /** The page ends. */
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
  #markChanged(event: string) {
    if (event === 'Changed') this.#scenery?.mark.setMark(this.#userMark())
  }
}

const whole: ItemDesc = { type: 'icon', pos: [0, 0, 0], w: 'FW', h: 'FH', display: 0 }
/** Rows of a view's picture run from the bottom up. */
const view = (tex_url: string) => ({
  type: 'image' as const,
  tex_url,
  tex_u: 0,
  tex_v: 1,
  tex_uw: 1,
  tex_vh: -1,
})
