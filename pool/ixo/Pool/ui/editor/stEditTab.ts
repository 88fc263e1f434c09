import type { ScrollBox } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { EditCoin } from '../../game/editor/editCoins.ts'
import type { LayoutRecord } from '../../game/editor/layoutFile.ts'
import { hasFallen, type lgcEdit } from '../../game/editor/lgc_edit.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { type Ball, type HitType, onTable } from '../../game/rules/types.ts'
import { orbit } from '../aim/camera.ts'
import { ballImage } from '../match/bars/ballBars.ts'
import { AttributeList } from './attributeList.ts'
import { CoinTools } from './coinTools.ts'
import { placeRow, short } from './fields.ts'
import { EditorHud } from './hud.ts'
import { LayoutFiles } from './layoutFiles.ts'
import { ObjectPanel, type Row } from './objectPanel.ts'
import { TestShot } from './testShot.ts'
import { editorTexts } from './texts.ts'

const CAM_TARGET = [45.5, 50, 10.55]
/** Distance of the camera at which the whole table fits between the side panels. */
const CAM_DISTANCE = 59
/** Whether a click counts: on the cloth, or up to 2 table units outside of it. */
const isNearTable = (x: number, y: number) => x >= 32 && x <= 68 && y >= 40 && y <= 60
/** Number of grid lines for each table unit, by the target group. Other groups have no grid. */
const GRIDS: Partial<Record<HitType, number>> = { [-1]: 2, 2: 10 }
const [RELEASE, CANCEL] = [2, 3]
const DELETE_KEY = 46

/** The table editor. One slot for a ball or coin is selected, and the pointer places or drags what it contains. */
export class stEditTab implements GameState {
  readonly name = 'stEditTab'
  /** Code of the campaign for the test game; "" for coin tables. */
  readonly demoName: string = ''
  /** Decimal places of the positions in the panel. */
  readonly digits: number = 3

  curBallIdx = -1
  curCoinIdx = -1
  /** The group of balls that the computer aims at. It also selects the grid. */
  hitBallType: HitType = -1

  readonly files: LayoutFiles = new LayoutFiles(this)
  readonly testShot: TestShot = new TestShot(this)
  readonly coinTools: CoinTools = new CoinTools(this)
  hud!: EditorHud
  attributes!: AttributeList
  #objectPanel!: ObjectPanel
  #spinning: EditCoin | null = null

  constructor(
    readonly ixo: Ixo,
    readonly logic: lgcEdit,
  ) {}

  /** The settings of a new layout. */
  protected defaults(): LayoutRecord {
    return {
      aimBall: 1,
      aimAid: 3,
      aimAng: 0,
      shield: 1,
      isOST: 0,
      jumpTip: 0,
      spinTip: 0,
      limitGemNum: 0,
      masterTip: 0,
    }
  }
  ballImage(n: number) {
    return ballImage(n)
  }
  /** Name of a layout, from the name of its file. */
  nameOf(fileName: string) {
    return fileName.slice(0, -3)
  }

  init() {
    this.hud = new EditorHud(this)
    this.attributes = new AttributeList(this.ixo.page, this.hud.left.box.requireItem<ScrollBox>('AttList'))
    this.#objectPanel = new ObjectPanel(this.hud.right, () => this.refresh())
  }
  enter() {
    const { stage, page, gameEnv } = this.ixo
    const touches = stage.getTouchBox()
    touches.setOnPenEvent(null)
    touches.setOnRayEvent(null)
    touches.setOnGndEvent(this.OnGndTouch, this)
    gameEnv.simFeild.setObjMotionOverallCallback(null)
    page.addEvent('key', this.onKey, this)
    stage.setTgtCamPos(orbit(CAM_TARGET, CAM_DISTANCE, Math.PI, 1.2))
    stage.setTgtCamTgt(CAM_TARGET)
    this.hud.fadeIn()
    this.attributes.loadAttFmVO(this.defaults())
    this.files.setFilePath('')
    this.#select(0, -1)
  }
  leave() {
    this.hud.uiBox.setDisplay(0)
    this.testShot.reset()
    this.ixo.stage.getTouchBox().setOnGndEvent(null)
    this.free()
  }
  free() {
    this.ixo.page.removeEvent('key', this.onKey, this)
  }
  onKey(message: number, key: number) {
    if (message !== 0 || key !== DELETE_KEY || !this.hud.uiBox.getDisplay()) return 0
    this.delBall()
    return 1
  }

  // ------------------------------------------------------------------------------------------------ selection

  protected get ball() {
    return this.logic.ballAt(this.curBallIdx)
  }
  get #coin() {
    return this.logic.editCoins.at(this.curCoinIdx)
  }

  OnTypeClick(group: HitType) {
    this.hitBallType = group
    this.hud.showGroup(group)
  }
  /** A click on the selected slot deselects it. */
  OnBallClick(slot: number) {
    this.#select(slot === this.curBallIdx ? -1 : slot, -1)
  }
  OnCoinClick(slot: number) {
    this.#select(-1, slot === this.curCoinIdx ? -1 : slot)
  }
  resetUIState() {
    this.#select(-1, -1)
  }
  #select(ball: number, coin: number) {
    this.curBallIdx = ball
    this.curCoinIdx = coin
    this.testShot.reset()
    this.refresh()
  }

  /** Updates the buttons and the object panel. */
  refresh(pointer?: V3) {
    const [ball, coin] = [this.ball, this.#coin]
    if (!coin) this.coinTools.selectsAll = false
    this.highlight()
    this.hud.updateSlots()
    const [x, y] = pointer?.map(n => short(n, 2)) ?? ['-', '-']
    const rows = ball ? this.ballRows(ball) : coin ? this.coinTools.rows(coin) : []
    const pointerRow: Row = [
      { kind: 'text', id: 'pointer', title: `${editorTexts(this.ixo.page).鼠标}[X:${x},Y:${y}]` },
    ]
    this.#objectPanel.show(pointer || rows.length ? [pointerRow, ...rows] : [])
  }
  /** Lets the selected coin spin. */
  protected highlight() {
    if (this.#spinning === this.#coin) return
    if (!this.#spinning?.deadOut) this.#spinning?.ani?.stop()
    this.#spinning = this.#coin
    this.#spinning?.ani?.startAni(2, [0, 0, 0.05], 0)
  }
  protected ballRows(ball: Ball): Row[] {
    return [placeRow(ball.getPos(), this.digits, to => this.moveBall(ball, to))]
  }

  // -------------------------------------------------------------------------------------------------- editing

  OnGndTouch(msg: number, x: number, y: number) {
    this.testShot.reset()
    const grid = GRIDS[this.hitBallType]
    const point = [x, y].map(n => (grid ? Math.floor(n * grid + 1e-9) / grid : n))
    if (msg !== CANCEL && isNearTable(x, y)) {
      this.#touch(point)
      this.refresh(msg === RELEASE && this.ball ? undefined : point)
    }
    if (msg >= RELEASE) this.coinTools.endDrag()
    return 0
  }
  #touch(point: V3) {
    const { logic, ball, curBallIdx, curCoinIdx } = this
    const [x, y] = point
    const isInTheWay = (other: Ball) => {
      const [bx, by] = other.getPos()
      return !hasFallen(other) && Math.hypot(bx - x, by - y) < 2 * logic.ballRadius
    }
    if (ball) this.dragBall(ball, point)
    else if (this.#coin) this.coinTools.drag(this.#coin, point)
    else if (logic.balls.filter(onTable).some(isInTheWay)) return
    else if (curBallIdx >= 0) logic.addEditBall(curBallIdx, x, y)
    else if (curCoinIdx >= 0) logic.addEditCoin(curCoinIdx, x, y)
  }
  /** Drags a ball, unless it would overlap another ball or a cushion. */
  protected dragBall(ball: Ball, to: V3) {
    if (this.logic.fits(ball, to)) this.moveBall(ball, to)
  }
  protected moveBall(ball: Ball, to: V3) {
    this.testShot.reset()
    this.logic.moveBall(ball, to)
  }

  /** Deletes the selected object, but not the cue ball. The slot stays selected. */
  delBall() {
    const { logic, curBallIdx, curCoinIdx } = this
    if (curBallIdx > 0) logic.delEditBall(curBallIdx)
    else if (curCoinIdx >= 0) logic.delEditCoin(curCoinIdx)
    else return
    this.#select(curBallIdx, curCoinIdx)
  }
  /** Clears the table. The settings and the selection stay. */
  resetTab() {
    this.testShot.reset()
    this.logic.clearBalls()
    this.logic.initEdit()
    this.files.setFilePath('')
    this.refresh()
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stEditTab: stEditTab
  }
}
export default (ixo: Ixo) => ixo.addState('stEditTab', new stEditTab(ixo, ixo.lgcEdit))
