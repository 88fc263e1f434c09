import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { ROUND_FONT } from '#pool/ui/css/style.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { Standpoint } from '../ar/standpoint.ts'
import type { PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { showAwards } from './awards.ts'

/** What the position of the camera is used for. While feedback is shown, it is ignored. */
type Mode = 'pick' | 'wait' | 'stepBack'

/** Values for the AR view: clear, and covered by a veil. */
const CLEAR = 2
const VEILED = 3
/** Time for the feedback after a pick, and after new figures have appeared; ms. */
const PICK_PAUSE = 500
const RESET_PAUSE = 100
/**
 * Least distance between the camera and the centre of a figure. Closer, the camera would be inside of it. Figures can
 * be picked from this distance.
 */
const STOP = 1.95

const hint = (id: string, y: string, text: string, font_size: number): ItemDesc => ({
  type: 'icon',
  id,
  pos: ['FW/2', y],
  w: 'FW-80',
  h: 120,
  ...MID,
  display: 0,
  obj: {
    type: 'text',
    text,
    font: ROUND_FONT,
    font_size,
    style: 'b',
    color: [1, 1, 1, 1],
    wrap: 1,
    align_h: 1,
    align_v: 1,
    // An outline, so that the text can be read in front of any room.
    edge_color: [0.08, 0.05, 0.04, 1],
    shader: 'shader://FontShdow2',
  },
  anis: [{ type: 'flash', color: [1, 1, 1, 0.7], speed: 1, play: 1 }],
})

/** Which part of its way the camera can go before a figure stops it, from 0 to 1. */
function freeShare(from: V3, to: V3, figure: V3) {
  const way = to.map((v, i) => v - from[i])
  const start = from.map((v, i) => v - figure[i])
  const dot = (a: V3, b: V3) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
  const [length, approach] = [dot(way, way), -dot(way, start)]
  const root = approach ** 2 - length * (dot(start, start) - STOP ** 2)
  if (approach <= 0 || root <= 0) return 1
  return Math.min(Math.max((approach - Math.sqrt(root)) / length, 0), 1)
}

/**
 * The state of the odd-ball game: the player moves the camera to a figure to pick it, then steps back for three new
 * ones.
 */
class stDifGame implements GameState<PlayEnterVO> {
  readonly name = 'stDifGame'
  camMode: Mode = 'pick'
  uiBox!: Item
  #arTimer: Handle = 0
  readonly #device: Standpoint

  constructor(readonly ixo: Ixo) {
    this.#device = new Standpoint(ixo.gameEnv)
  }

  get #view() {
    return this.ixo.gameEnv.stage.getMajorView()
  }

  init({ appEnv, lgcDif, gameUIBox, txtLib, cssLib }: Ixo) {
    const { big, mid } = cssLib.txtSize
    lgcDif.stDifGame = this
    this.uiBox = gameUIBox.appendNewChild({
      id: 'UICntBox',
      w: 'FW',
      h: 'FH',
      display: 0,
      ui_event: 0,
      children: [
        hint('HudPick', 'FH*2/3', txtLib.找不同, big),
        hint('HudReset', 'FH*2/5', txtLib.请后退, big),
        { ...hint('HudWalk', 'FH*2/3+120', appEnv.cssLib.txt.ARGame.走动说明, mid), w: 'FW-160', display: 1 },
      ],
    })
  }
  enter() {
    this.uiBox.setDisplay(1)
    this.ixo.uiGameUI.startClock()
    this.resetCam()
  }
  leave() {
    this.uiBox.setDisplay(0)
    this.ixo.uiGameUI.pauseClock()
    this.free()
  }
  free() {
    this.ixo.page.tqz.clearTimeout(this.#arTimer)
    this.#arTimer = 0
  }

  /** Puts the player half a metre away from the row of figures, and starts to follow the camera. */
  resetCam() {
    const { tqz } = this.ixo.page
    if (this.#arTimer) return
    const offset = new tqz.TQZ3DMatrix().makeRot(Math.PI / 2, 0, 1, 0).transR(0, -0.3, -0.5)
    this.#view.getARObj()?.setCameraOffsetTM(offset.makeInv())
    this.#device.update()
    this.#arTimer = tqz.setInterval(0, this.updateCam, this)
    this.#setMode('pick')
  }
  updateCam() {
    const { lgcDif } = this.ixo
    this.#stopAtFigures()
    const pos = this.#view.getCamera().getPos()
    if (this.camMode === 'pick') lgcDif.checkPick(pos)
    else if (this.camMode === 'stepBack') lgcDif.checkReset(pos)
  }

  #stopAtFigures() {
    const device = this.#device
    const from = device.camPos
    device.update()
    const to = device.camPos
    const ways = this.ixo.lgcDif.figures.map(figure => freeShare(from, to, figure.getPos()))
    const share = Math.min(...ways)
    if (share < 1) device.walkTo(from.map((v, i) => v + share * (to[i] - v)))
  }

  OnBallTap(legal: 0 | 1, points: number) {
    const { ixo } = this
    this.#view.setARCover(VEILED)
    ixo.appEnv.sfxFlash.show(null, null, legal ? [1, 1, 1, 0.3] : [1, 0, 0, 0.5])
    showAwards(ixo, ixo.lgcDif.curCombo, points)
    this.#pause(PICK_PAUSE, () => this.#setMode('stepBack'))
  }
  OnLgcReset() {
    this.ixo.appEnv.sfxFlash.show(null, null, [1, 1, 1, 0.3])
    this.#pause(RESET_PAUSE, () => {
      this.#view.setARCover(CLEAR)
      this.#setMode('pick')
    })
  }
  #pause(ms: number, then: () => void) {
    this.camMode = 'wait'
    this.ixo.ixoForm.setTimeout(ms, then, this)
  }
  #setMode(mode: Mode) {
    this.camMode = mode
    this.uiBox.requireItem('HudPick').setDisplay(mode === 'pick')
    this.uiBox.requireItem('HudReset').setDisplay(mode === 'stepBack')
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stDifGame: stDifGame
  }
}
export default (ixo: Ixo) => ixo.addState('stDifGame', new stDifGame(ixo))
