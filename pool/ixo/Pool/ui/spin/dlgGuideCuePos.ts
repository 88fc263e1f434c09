/*
 * Turns the hit-point dialog into a lesson with a marked point. The dots, the mask and the hand
 * are built once and placed anew at each opening. Releasing the handle near the mark sets
 * `guideDone`, which blocks further touches and unlocks closing; a frame timer then starts the
 * inherited closing slide, at whose end the callback gets the point.
 */
import type { Item, ItemDesc, Vec } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { PromptDialog } from '#pool/ui/app/prompt/prompt.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, UIXS } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { handLook, maskLook, startSway } from '../aim/tipLayout.ts'
import type { CuePosVO } from '../aim/types.ts'
import { BIG, dlgCuePos, EDGE } from './dlgCuePos.ts'

/** Size of the square around the marked point in which the player must release the handle. */
const WINDOW = 100
/** Ticks for three animations: the handle moves to the marked point, the dialog closes, and the point pulses. */
const SNAP = 10
const CLOSE = 15
const PULSE = 30

const dotLook = (size: number): ItemDesc => ({
  type: 'icon',
  w: size,
  h: size,
  ...MID,
  ui_event: 0,
  obj: { type: 'image', spl: UIXS, image: 'img_redpoint', color: [1, 0.6, 0.6, 1] },
  anis: [{ type: 'std', ani_spring: 0.05 }],
})

function pulse(dot: Item, at: Vec) {
  dot.setPos(at)
  dot.setScale(0.5)
  dot.setCurShowAlpha(1)
  dot.requireAni(0).startAniEx(at, 2, 0, PULSE, EASE.in)
  dot.requireAni(0).setRepeat(-1, PULSE)
}

/** The hit-point dialog for stages that teach spin. It only closes when the player has chosen the marked point. */
class dlgGuideCuePos extends dlgCuePos {
  override readonly name = 'dlgGuideCuePos'
  guideDone = false
  /** The marked point, from the middle of the small ball. */
  #guide: Vec = [0, 0]
  #closeTimer: Handle = 0
  #parts!: Record<'dot' | 'bigDot' | 'mask' | 'hand', Item>

  override init(ixo: Ixo) {
    super.init(ixo)
    const { uiBox } = this
    // The handle's layout has no animation of its own, so this one has index 0, which `OnPosEnd`
    // uses for the snap.
    this.posBox.addNewAni({ type: 'std', id: 'AniMove' })
    this.#parts = {
      dot: uiBox.requireItem('HudBall').appendNewChild(dotLook(50)),
      bigDot: this.bigBall.appendNewChild(dotLook(100)),
      mask: uiBox.appendNewChild(maskLook(ixo.cssLib.scrW, ixo.cssLib.scrH)),
      hand: uiBox.appendNewChild({ ...handLook({ hand: 'tap', down: 1 }), display: 1 }),
    }
    startSway(this.#parts.hand, [30, -18], [0, 0])
  }

  override enter(previous: PromptDialog | null, vo: CuePosVO) {
    super.enter(previous, vo)
    const { dot, bigDot, mask, hand } = this.#parts
    // The guide comes in ball radii: 0.5 becomes 45 units here and 90 on the large ball. Without a
    // guide, the centre is marked.
    const [x, y] = (vo.cuePosGuide ?? [0, 0]).map(n => n * EDGE)
    const [ballX, ballY] = this.uiBox.requireItem('HudBall').getPos()
    this.#guide = [x, y]
    this.guideDone = false
    // Undoes the lock that `OnPosEnd` put on the handle at an earlier opening.
    this.posBox.setUIEvent(1)
    this.resetCuePos(0)
    pulse(dot, [x, y])
    pulse(bigDot, [x * BIG, y * BIG])
    hand.setPos([ballX + x + 20, ballY + y - 12])
    const window = mask.requireObj('MaskObj')
    window.setInnerPos([ballX + x, ballY + y])
    window.setInnerW(WINDOW)
    window.setInnerH(WINDOW)
    mask.fadeIn(20)
    mask.requireAni(0).setPause(10)
  }
  override leave() {
    const { dot, bigDot, mask } = this.#parts
    for (const item of [dot, bigDot]) item.requireAni(0).setRepeat(0, 0)
    mask.setDisplay(0)
    // `guideDone` is still true here, so a pending timer would start the closing slide on a hidden
    // dialog.
    this.ixo.ixoForm.clearTimeout(this.#closeTimer)
    super.leave()
  }
  /**
   * Taps beside the ball, the close button and going back all end up here, so none of them can
   * skip the lesson.
   */
  override closeDlg() {
    if (this.guideDone) super.closeDlg()
  }

  override OnBallTouch(x: number, y: number) {
    if (!this.guideDone) super.OnBallTouch(x, y)
  }
  override OnPosEnd() {
    if (this.guideDone) return
    if (this.bigBall.getDisplay()) this.bigBall.fadeOut(10, EASE.inOut)
    const [x, y] = this.posBox.getPos()
    if (!this.checkFocuse(x, y)) return
    this.guideDone = true
    this.posBox.setUIEvent(0)
    this.posBox.requireAni(0).startAniEx(this.#guide, 1, 1, SNAP)
    // CLOSE is longer than SNAP, so the handle has 5 ticks at the mark before the dialog slides
    // out.
    this.#closeTimer = this.ixo.ixoForm.setFrameout(CLOSE, this.closeDlg, this)
  }
  /**
   * Each axis is tested alone, and the border is outside: with the mark at x = 45, a release at -4
   * counts, but one at -5 does not.
   */
  checkFocuse(x: number, y: number) {
    return Math.max(Math.abs(x - this.#guide[0]), Math.abs(y - this.#guide[1])) < WINDOW / 2
  }
}

export default (ixo: Ixo) => ixo.addState('dlgGuideCuePos', new dlgGuideCuePos())
