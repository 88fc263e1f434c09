import type { DragBox, Item, ItemDesc } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { PromptDialog } from '#pool/ui/app/prompt/prompt.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { EASE, GMXS } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { roundButton } from '../aim/buttons.ts'
import type { CuePosDialog, CuePosVO } from '../aim/types.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

/** Largest distance of the handle from the middle of the ball, in HUD units. */
export const EDGE = 90
/** Half the size of the ball's picture, in HUD units. */
const HALF = 105
/** Size of the large ball, compared with the small one. */
export const BIG = 2
/** Ticks in which the dialog slides in or out. */
const SLIDE = 20

/** The dialog in which the player chooses where the cue hits the ball, on a picture of the cue ball. */
export class dlgCuePos implements CuePosDialog {
  readonly name: string = 'dlgCuePos'
  ixo!: Ixo
  dlgVO: CuePosVO = { replay: 0 }
  uiBox!: Item
  protected posBox!: DragBox
  protected bigBall!: Item
  protected bigPosBox!: Item
  /** How often the dialog was opened. It keeps the end of an old animation from closing the dialog again. */
  #shown = 0
  #closing = false

  init(ixo: Ixo) {
    this.ixo = ixo
    this.uiBox = ixo.appEnv.pmtLayer.addHud(this.layout(ixo.cssLib))
    this.posBox = this.uiBox.requireItem<DragBox>('PosBox')
    this.posBox.setDragObj(this.posBox)
    this.bigBall = this.uiBox.requireItem('BigBall')
    this.bigPosBox = this.uiBox.requireItem('BigPosBox')
  }
  free() {
    if (this.uiBox) this.ixo.appEnv.pmtLayer.removeHudItem(this.uiBox)
  }

  protected layout(css: GameCss): ItemDesc {
    const { scrW, scrH, uiBottomGap } = css
    const { System } = this.ixo.page.tqz
    const tall = System.getProperty('DeviceType') === 'ANDROID' && scrH / scrW >= 1.85
    const middle = { anchor_h: 1, anchor_v: 1 } as const
    const key = (id: string, image: string, x: number, tapped: () => void) =>
      roundButton(id, image, tapped, { pos: [scrW / 2 + x, scrH - 60 - uiBottomGap], down_scale: 0.95 })
    const close = () => this.closeDlg()
    return {
      id: 'CntBox',
      w: scrW,
      h: scrH,
      display: 0,
      anis: [{ type: 'std', play_mode: 1, ani_time: SLIDE, fade_pos: [0, scrH], fade_alpha: 0 }],
      children: [
        {
          type: 'key',
          w: scrW,
          h: scrH,
          ...onTap(close),
        },
        {
          type: 'icon',
          id: 'BigBall',
          pos: [scrW / 2, scrH / 2 - 200],
          w: 420,
          h: 420,
          ...middle,
          display: 0,
          ui_event: 0,
          obj: { type: 'image', spl: GMXS, image: 'img_cue_big2' },
          anis: [{ type: 'std', play_mode: 1, ani_time: 15, fade_scale: 0.5, fade_alpha: 0 }],
          children: [pointLook('BigPosBox', 'icon')],
        },
        {
          type: 'icon',
          id: 'HudBall',
          pos: [scrW / 2, scrH - (tall ? 250 : 150) - uiBottomGap],
          w: 2 * HALF,
          h: 2 * HALF,
          ...middle,
          obj: { type: 'image', spl: GMXS, image: 'img_cue_big' },
          OnTouchDown: (x, y) => this.OnBallTouch(x - HALF, y - HALF),
          children: [
            {
              ...pointLook('PosBox', 'dragbox'),
              OnDragMoved: () => this.#showBig(),
              OnDraging: () => this.OnCuePos(),
              OnDragEnd: () => this.OnPosEnd(),
            },
          ],
        },
        key('BtnReset', 'btn_reset', -220, () => this.resetCuePos(1)),
        key('BtnOK', 'btn_close', 220, close),
      ],
    }
  }

  // ---------------------------------------------------------------------------------------- in the prompt slot

  show(vo: CuePosVO) {
    this.ixo.appEnv.showPmt(this, vo)
  }
  close() {
    this.ixo.appEnv.closePmt(this)
  }

  enter(_previous: PromptDialog | null, vo: CuePosVO) {
    this.dlgVO = vo
    this.#shown++
    this.#closing = false
    const { uiBox } = this
    uiBox.setUIEvent(!vo.replay)
    for (const id of ['BtnOK', 'BtnReset']) uiBox.requireItem(id).setDisplay(!vo.replay)
    this.bigBall.setDisplay(0)
    uiBox.fadeIn(SLIDE)
    this.ixo.stVoice?.giveWay(true)
  }
  leave() {
    const { callObj } = this.dlgVO
    this.#shown++
    this.uiBox.setDisplay(0)
    this.ixo.stVoice?.giveWay(false)
    this.dlgVO = { replay: 0 }
    callObj?.OnCuePosDone?.()
  }
  /** Closes the dialog, after it has slid out. */
  closeDlg() {
    if (this.#closing) return
    this.#closing = true
    const shown = this.#shown
    this.uiBox.setUIEvent(0)
    this.uiBox.fadeOut(SLIDE)
    const end = () => {
      if (shown !== this.#shown) return
      this.notify(0)
      this.close()
    }
    this.ixo.ixoForm.setFrameout(SLIDE, end, this)
  }
  goBack() {
    if (!this.dlgVO.replay) this.closeDlg()
  }

  // ------------------------------------------------------------------------------------------------ hit point

  /** The chosen point, in ball radii from the centre. */
  protected get point(): V3 {
    const [x, y] = this.posBox.getPos()
    return [x / EDGE, y / EDGE, 0]
  }
  /** Passes the hit point on. `report`: the player has just chosen it. */
  protected notify(report: 0 | 1) {
    this.dlgVO.callback?.(this.point, report)
  }
  #place(x: number, y: number) {
    const far = Math.max(Math.hypot(x, y) / EDGE, 1)
    this.posBox.setPos([x / far, y / far])
    this.bigPosBox.setPos([(x / far) * BIG, (y / far) * BIG])
  }
  #showBig() {
    if (!this.bigBall.getDisplay()) this.bigBall.fadeIn(10, EASE.inOut)
  }

  /** Moves the handle to the finger, and lets it follow. */
  OnBallTouch(x: number, y: number) {
    this.#showBig()
    this.#place(x, y)
    this.posBox.startDrag()
  }
  OnCuePos() {
    const [x, y] = this.posBox.getPos()
    this.#place(x, y)
  }
  /** Called when the finger lifts. The point is chosen, and the dialog closes. */
  OnPosEnd() {
    if (this.bigBall.getDisplay()) this.bigBall.fadeOut(10, EASE.inOut)
    this.notify(1)
    this.closeDlg()
  }
  resetCuePos(report: 0 | 1) {
    this.#place(0, 0)
    if (report) this.notify(1)
  }
  OnNTCuePos([x, y]: V3) {
    this.#place(x * EDGE, y * EDGE)
  }
}

const pointLook = (id: string, type: string): ItemDesc => ({
  type,
  id,
  w: 30,
  h: 30,
  anchor_h: 1,
  anchor_v: 1,
  children: [
    {
      type: 'icon',
      w: 32,
      h: 32,
      anchor_h: 1,
      anchor_v: 1,
      ui_event: 0,
      obj: { type: 'image', spl: GMXS, image: 'img_hitpos_2' },
    },
  ],
})

export default (ixo: Ixo) => ixo.addState('dlgCuePos', new dlgCuePos())
