import type { Color } from '#host/hud/types.ts'
import type {
  AimTool,
  Ani3D,
  Camera,
  Effects,
  Game,
  LineTool,
  Placed,
  SceneVO,
  SimFeild,
  Stage,
  V3,
} from '#host/scene/types.ts'
import type { Form, Handle, Page, SceneLayer } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { AimRule } from '../aimRule.ts'
import type { Ixo } from '../ixo.ts'
import type { Ball, RuleLogic } from '../rules/types.ts'
import { fastDevice, usesCubeMap } from '../scenes/device.ts'
import {
  type Collisions,
  collisions,
  type Groups,
  type SoundGroups,
  type TableKind,
} from '../scenes/groups.ts'
import type { MeshPaths, Setting } from '../scenes/parts.ts'
import { type Pockets, poolPockets } from '../scenes/pockets.ts'

/** Meshes that replace the usual ones. Story screens pass 1, which replaces none. */
type InitVO = Partial<MeshPaths> | number | null

/** A fixed part of the table, as contacts report it. */
export interface TablePart extends Placed {
  wall?: 1
  hole?: 1
  floor?: 1
  /** 1 once the part's object has been removed. */
  deadOut?: 0 | 1
}
export interface SceneSetting extends Setting {
  OnResLoaded: SceneVO['OnResLoaded']
}
type PartKind = 'wall' | 'hole' | 'floor'

/** Bone of the rim of pocket 0; the others follow. */
const FIRST_RIM = 101
const UP: V3 = [0, 0, 1]

/**
 * The table of a running game. It borrows the 3D game of the menus, applies its own scene, places the fixed parts, and
 * gives the game back at the end. While the scene loads, nothing of it may be used: the screen waits for its
 * `startGame`.
 */
export abstract class GameEnv implements Collisions, Pockets {
  readonly page: Page
  readonly appEnv: AppEnv
  readonly fastDevice: 0 | 1
  readonly useCubeMap: boolean
  readonly cldGrp: Groups
  readonly cldMsk: Groups
  readonly sndGrp: SoundGroups
  readonly holePos: number[][]
  readonly holeCPos: number[][]
  readonly holeNms: number[][]

  /** Time for the screen to settle before the scene is loaded, ms. */
  startDelay = 200
  /** Whether the game reacts to more than one finger. */
  protected readonly multiTouch: boolean = true
  initVO: InitVO = null
  form!: Form
  sceneLayer!: SceneLayer
  gameLogic!: RuleLogic

  // Borrowed from `initGame` to `closeGame`, and null outside.
  game: Game = null!
  stage: Stage = null!
  simFeild: SimFeild = null!
  effects: Effects = null!
  gameVO: SceneVO = null!
  cam: Camera = null!

  // Fixed parts and tools. They exist when the screen's `startGame` is called.
  roomObj!: Placed
  tableObj!: TablePart
  aimObj!: AimTool
  /** Shows the aim of the last stroke. Only on pool tables, and with a `rule`. */
  preAimObj: AimTool | null = null
  placeLineObj!: LineTool
  pickHoleObj!: LineTool
  placeCueObj!: LineTool
  /** Position in the scene's `objs` of the mark under a ball to play at; 0 where the table has none. */
  defBallMark = 0

  // Written by rules, states and screen.
  cueBall!: Ball
  /** Balls that a cue ball in hand must keep clear of. */
  actTgtBalls: Ball[] = []
  /** Fixed bodies. A shot takes them out of the simulation, and puts them back. */
  staticSenceObjs: TablePart[] = []
  /** The ball for the inset camera of the coming shot; -1 for none. `hintCamHole` is the pocket. */
  hintHitBall = -1
  hintCamHole = -1
  gameRule: AimRule | null = null

  #start: Handle = 0
  /** Bounce animations of the pockets' rims. */
  readonly #rims: (Ani3D | undefined)[] = []

  constructor(
    readonly ixo: Ixo,
    kind: TableKind,
    pockets: Pockets = poolPockets(),
  ) {
    this.page = ixo.page
    this.appEnv = ixo.appEnv
    this.fastDevice = fastDevice(this.page.tqz)
    this.useCubeMap = usesCubeMap(this.page.tqz)
    const { cldGrp, cldMsk, sndGrp } = collisions(kind)
    this.cldGrp = cldGrp
    this.cldMsk = cldMsk
    this.sndGrp = sndGrp
    this.holePos = pockets.holePos
    this.holeCPos = pockets.holeCPos
    this.holeNms = pockets.holeNms
  }

  // -------------------------------------------------------------------------------------- start and end

  /** Called by the screen, whose `startGame` is called when everything has loaded. */
  init(initVO: InitVO = null) {
    const { ixo } = this
    this.initVO = initVO
    this.form = ixo.form
    this.sceneLayer = this.form.getLayer('3DScene')
    this.sceneLayer.setDisplay(0)
    this.gameLogic = ixo.gameLogic
    this.#start = this.form.setTimeout(this.startDelay, this.initGame, this)
  }

  initGame() {
    const { ixo, page, sceneLayer } = this
    page.tqz.DBOut('Init pool game...')
    page.tqz.System.setAutoLockScreen?.(0)
    const game = this.takeGame()
    this.buildGameVO(this.initVO)
    this.game = ixo.game = game
    game.applyFrom(this.gameVO)
    sceneLayer.getSunLight().setEnable(1)
    this.stage = ixo.stage = game.getStage()
    this.simFeild = game.getSimFeild()
    this.effects = game.getEffects()
  }

  /** Borrows the 3D game of the menus, and starts the game's music. */
  protected takeGame(): Game {
    const { appEnv } = this
    appEnv.gameFrame.leaveToGame()
    if (this.multiTouch) appEnv.enterMultiTouch()
    appEnv.switchMusic('game.mp3')
    return appEnv.gameFrame.game!
  }

  buildGameVO(initVO: InitVO) {
    const { ixo, appEnv, page } = this
    const [w, h] = appEnv.scrSize
    const { initCamPos, initCamAt } = appEnv.gameFrame
    const { startVO, uiFrm, vcrBox } = ixo.uiGameUI
    this.gameVO = this.scene({
      url: path => page.genPageURL(path),
      w,
      h,
      fastDevice: this.fastDevice,
      useCubeMap: this.useCubeMap,
      initVO,
      r2tBox: uiFrm?.r2tBox ?? null,
      vcrBox: vcrBox ?? null,
      initCamPos,
      initCamAt,
      cldGrp: this.cldGrp,
      cldMsk: this.cldMsk,
      sndGrp: this.sndGrp,
      OnResLoaded: () => this.OnGameLoaded(),
    })
    startVO?.OnGameEnvVOInit?.(this, this.gameVO)
  }

  protected abstract scene(setting: SceneSetting): SceneVO

  OnGameLoaded() {
    this.openScene()
    this.startPlay()
  }
  /** Begins to simulate the scene, and shows it. */
  openScene() {
    const { sceneLayer } = this
    this.simFeild.initSim()
    this.cam = sceneLayer.getCamera()
    this.page.tqz.DBOut('Game loaded...')
    sceneLayer.setDisplay(1)
  }
  /** Places the fixed parts, and hands over to the screen. */
  startPlay() {
    this.placeTable()
    const { uiGameUI } = this.ixo
    uiGameUI.startVO?.OnGameEnvLoaded?.(this)
    uiGameUI.startGame()
  }

  closeGame() {
    this.form?.clearTimeout(this.#start)
    if (!this.game) return
    this.page.tqz.System.setAutoLockScreen?.(1)
    this.leaveTable()
    this.releaseGame()
    this.game = this.stage = this.simFeild = this.effects = this.gameVO = this.cam = null!
  }

  /** For an owner that goes without closing the game. A borrowed 3D game is given back, never freed. Uncalled. */
  OnFree() {
    this.closeGame()
  }

  /** Gives the 3D game back to the menus, whose camera goes on from here. */
  protected releaseGame() {
    const { appEnv } = this
    const { gameFrame } = appEnv
    this.handOverCamera()
    if (this.multiTouch) appEnv.leaveMultiTouch()
    if (appEnv.lastMusic) appEnv.switchMusic(appEnv.lastMusic)
    gameFrame.backFromGame()
  }

  protected handOverCamera() {
    const { gameFrame } = this.appEnv
    gameFrame.initCamPos = this.stage.getCurCamPos()
    gameFrame.initCamAt = this.stage.getCurCamTgt()
  }

  /** Called before the scene is removed, for what only this kind of table has to end. */
  protected leaveTable() {}

  // -------------------------------------------------------------------------------------- fixed parts

  /** `tableZ`: height of the table's own mesh. */
  protected placeTable(tableZ = 0) {
    this.placeRoom()
    this.placePart(2, 0)
    this.tableObj = this.placePart(0, tableZ, 'wall')
    this.placePart(23, 0, 'wall')
    this.placePart(3, 0, 'hole')
    this.placePart(4, -5, 'floor')
    this.aimObj = this.placeTool<AimTool>(1)
    this.placeGuides()
  }

  protected placeRoom() {
    this.roomObj = this.stage.addLargeObj(22, [50, 50, -9], 0)
  }

  /** Adds a fixed part with a body. */
  protected placePart(def: number, z: number, kind?: PartKind): TablePart {
    const part = this.stage.addLargeObj<TablePart>(def, [50, 50, z], 0)
    if (kind) part[kind] = 1
    this.stage.commitActiveObjCldInfo(part)
    this.staticSenceObjs.push(part)
    return part
  }

  protected placeTool<T extends LineTool>(def: number, z = -5): T {
    const tool = this.stage.addLargeObj<T>(def, [50, 50, z], 0)
    tool.setDisplay(0)
    return tool
  }

  protected placeGuides() {
    const line = this.placeTool(24)
    line.addSeg([42, 49, 0.55], [0, 1, 0], 9, 0, 0)
    line.addSeg([42, 51, 0.55], [0, -1, 0], 9, 0, 0)
    this.placeLineObj = line

    const arrows = this.placeTool(24)
    this.holePos.forEach((pos, i) => {
      const [x, y] = this.holeNms[i]
      arrows.addSeg(pos, [-x, -y, 0], 0, 0, 1)
      arrows.setSegColor([1, 1, 1, 1])
      arrows.setSegMarkSize1(1.2)
    })
    this.pickHoleObj = arrows

    this.placeCueObj = this.placeCross(0.6)
  }
  /** Adds four turning arrows around a spot, hidden at first. */
  placeCross(arm: number, color?: Color): LineTool {
    const cross = this.placeTool(25, 0.55)
    for (const way of [UP_TABLE, DOWN_TABLE, AHEAD, BACK]) {
      cross.addSeg([0, 0, 0], way, arm, 0, 2)
      if (!color) continue
      cross.setSegColor(color)
      cross.setSegEndColor(color)
      cross.setSegAddBlend(0)
    }
    cross.setPosMode(1)
    cross.setRotate(0.01)
    return cross
  }

  /** Adds a picture on the cloth. */
  protected placeMark(def: number, x: number, y: number, alpha: number): Placed {
    const mark = this.stage.addLargeObj(def, [x, y, 0.08], 0)
    mark.setColor([1, 1, 1, alpha])
    return mark
  }

  // -------------------------------------------------------------------------------------- views and pockets

  /** Puts an extra view behind a pocket; it looks across it at the table. */
  sideCamInHole(view: number, pocket: number) {
    this.lookAcross(view, pocket, pocket === 2 || pocket === 3 ? 2.7 : 2, 1, 0.8)
  }
  protected lookAcross(view: number, pocket: number, back: number, eyeZ: number, atZ: number) {
    const [px, py] = this.holePos[pocket] as [number, number]
    const [nx, ny] = this.holeNms[pocket] as [number, number]
    const eye = [px - nx * back, py - ny * back, eyeZ]
    this.stage
      .getExView(view)
      ?.getCamera()
      .placeAtAndViewAt(eye, [px + nx, py + ny, atZ], UP)
  }

  /** Puts an extra view beyond a ball, facing the oncoming cue ball. */
  hitCamOnBall(view: number, ball: number) {
    const { balls } = this.gameLogic
    const from = balls[0]?.getPos?.()
    const to = balls[ball]?.getPos?.()
    if (!from || !to) return
    const [x, y] = to as [number, number]
    const [dx, dy] = [x - from[0], y - from[1]]
    const way = Math.hypot(dx, dy)
    // Balls in one place give no direction.
    if (!way) return
    const eye = [x + (5 * dx) / way, y + (5 * dy) / way, 2.5]
    this.stage.getExView(view)?.getCamera().placeAtAndViewAt(eye, [x, y, 0.8], UP)
  }

  /** Makes the rim of a pocket bounce. */
  aniPocket(pocket: number) {
    const record = { type: 'tmfx', mode: 'scale', bc_acc_speed: 0.012, bc_speed_lose: 0.8 } as const
    this.#rims[pocket] ??= this.tableObj
      .getBodyNode()
      ?.findBone(FIRST_RIM + pocket)
      ?.newAni(record)
    this.#rims[pocket]?.startAni(4, [0.9, 0.9, 2.2], 0)
  }

  /** The pocket at a position, 0 to 5; -1 for none. */
  pos2Pocket(pos: V3): number {
    return this.holePos.findIndex(([x, y]) => (x - pos[0]) ** 2 + (y - pos[1]) ** 2 < 2)
  }
}

const UP_TABLE: V3 = [0, 1, 0]
const DOWN_TABLE: V3 = [0, -1, 0]
const AHEAD: V3 = [1, 0, 0]
const BACK: V3 = [-1, 0, 0]
