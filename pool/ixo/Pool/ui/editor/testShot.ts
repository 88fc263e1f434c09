/*
 * Runs a trial shot inside the editor: a search places the cue ball, another finds an aim, and the
 * shot then plays in the simulation. The aim that was found is kept until a shot, a new search or
 * an edit drops it, and the shoot button is shown only while it exists. A shot first stores the
 * table, then hides the HUD until the balls rest.
 */
import type { Placed, V3 } from '#host/scene/types.ts'
import type { aiAimCue } from '../../game/ai/aiAimCue.ts'
import type { PlaceSearch } from '../../game/ai/placing.ts'
import type { AimVO, CuePosVO } from '../../game/ai/types.ts'
import type { LayoutRecord } from '../../game/editor/layoutFile.ts'
import { hasFallen } from '../../game/editor/lgc_edit.ts'
import type { Ball } from '../../game/rules/types.ts'
import { dot, LINE_COLOR, markIllegal } from '../aim/aimLine.ts'
import { isBall, isKind } from '../shot/bodies.ts'
import { dropBall } from '../shot/contacts.ts'
import type { stEditTab } from './stEditTab.ts'

const LINE_LENGTH = 50
const MAX_POWER = 25
const CUE_SOUND = 0

/** Lets the computer place the cue ball, aim and shoot, without rules. */
export class TestShot {
  /** The table before the last shot, with the shot's `aimDit`. Until the next edit, this is what a save writes. */
  preSaveVO: LayoutRecord | null = null
  /**
   * Both searches are created at first use and then started again for later requests.
   */
  #aiPlace: PlaceSearch | null = null
  #aiAim: aiAimCue | null = null
  #shootVO: AimVO | null = null

  constructor(private readonly editor: stEditTab) {}

  get hitBallType() {
    return this.editor.hitBallType
  }
  get #env() {
    return this.editor.ixo.gameEnv
  }
  /** The cue ball; null while it is not on the table. */
  get #cueBall() {
    const ball = this.editor.logic.ballAt(0)
    return ball && !hasFallen(ball) ? ball : null
  }

  /** Called after an edit, which makes the results of earlier searches invalid. */
  reset() {
    this.preSaveVO = null
    this.#dropAim()
  }
  /**
   * Leaves preSaveVO alone, because this also runs when a shot has ended, and a save must then
   * still write the table from before it.
   */
  #dropAim() {
    this.#aiPlace?.stop()
    this.#aiAim?.stop()
    this.#shootVO = null
    this.#env.aimObj.setColideCallback(null)
    this.#env.aimObj.setDisplay(0)
    this.#cueBall?.gostOff()
    this.editor.hud.uiBox.requireItem('BtnShoot').setDisplay(0)
  }

  // ------------------------------------------------------------------------------------------------- searches

  startAIPlace() {
    const { ixo, logic } = this.editor
    // A fallen cue ball is accepted here, unlike in startAIAim, since the search gives it a new
    // position.
    if (!logic.ballAt(0)) return
    this.#dropAim()
    this.#aiPlace ??= new ixo.aiPlaceCue(logic, this)
    this.#aiPlace.startAI()
  }
  setAIPlace([{ cuePos }]: CuePosVO[]) {
    const { logic } = this.editor
    logic.moveBall(logic.cueBall, cuePos)
    this.editor.refresh()
  }

  startAIAim() {
    const { ixo, logic } = this.editor
    if (!this.#cueBall) return
    this.#dropAim()
    this.#aiAim ??= new ixo.aiAimCue(logic, this)
    this.#aiAim.startAI()
  }
  /**
   * Uses only the first result, so the list must not be empty.
   */
  setAIAim([best]: AimVO[]) {
    this.#shootVO = best
    this.showAim(best.aimDit)
    this.editor.hud.uiBox.requireItem('BtnShoot').setDisplay(1)
  }

  /**
   * Also called after a layout with an aim was loaded. That shows the line but stores no shot, so
   * the shoot button stays hidden. A zero direction draws nothing.
   */
  showAim([x, y]: V3) {
    const { aimObj } = this.#env
    const cueBall = this.#cueBall
    if (!cueBall || !(x || y)) return
    aimObj.setDisplay(1)
    aimObj.setShowAimLine(1)
    aimObj.setAimMode(0)
    aimObj.setColideCallback(hit => {
      aimObj.setSegColor(LINE_COLOR)
      if (isBall(hit)) this.#showContact(cueBall, hit)
    })
    aimObj.setAim(cueBall.getPos(), [x, y, 0], LINE_LENGTH, 0, 1)
  }
  /** Draws the paths of both balls after the contact. */
  #showContact(cueBall: Ball, ball: Ball) {
    const { aimObj } = this.#env
    if (!this.editor.logic.isLegalHitBall(this.hitBallType, ball.ballIdx)) return markIllegal(aimObj)
    const [contact, way, centre] = [aimObj.getColidePos(), aimObj.getTestDit(), ball.getPos()]
    // With a way of unit length, fullness is the cosine of the cut angle. For way [1, 0] and run
    // [0.8, 0.6] it is 0.8, and less(1) gives [0.36, -0.48], the part of the way at right angles
    // to run. The lines are then 2.6 and 1.4 long.
    const run = scaled([centre[0] - contact[0], centre[1] - contact[1]], 1)
    const fullness = dot(way, run)
    const less = (share: number) => [way[0] - share * fullness * run[0], way[1] - share * fullness * run[1]]
    aimObj.addSeg(centre, run, 2 * fullness + 1, 0, 2)
    // After a full hit, the cue ball stops.
    if (fullness < 0.9999) aimObj.addSeg(contact, scaled(less(1), 1), 2 * (1 - fullness) + 1, 0, 3)
    // The lower limit keeps the base positive, since a negative one with this exponent would give
    // NaN.
    const share = Math.max(fullness, 0.001) ** 0.8
    cueBall.setGost(ball, contact, scaled(less(1.5), 1 - share), scaled(run, share), scaled(run, -1))
  }

  // ----------------------------------------------------------------------------------------------------- shot

  shootBall() {
    const { ixo, logic, hud } = this.editor
    const { simFeild, game, aimObj } = this.#env
    const cueBall = this.#cueBall
    if (!cueBall || !this.#shootVO) return
    const { aimDit, powRng } = this.#shootVO
    // If random() gives 0.5, the factor is 14.5: a powRng of 32 yields 14.5, while 64 would yield
    // 29 and is cut to 25.
    const power = Math.min((powRng / 32) * (12 + 5 * ixo.page.tqz.random()), MAX_POWER)
    const [speed, noSpin] = [scaled(aimDit, power), [0, 0, 0]]
    // The table must be stored before cueShoot sets the balls in motion. The added aimDit lets a
    // later load show the aim again.
    const before = {}
    logic.saveStateToVO(before)
    this.preSaveVO = { ...before, aimDit: [aimDit[0], aimDit[1], 0] }
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    simFeild.setObjColideCallback(this.OnObjColide, this)
    aimObj.setColideCallback(null)
    aimObj.setDisplay(0)
    cueBall.cueShoot(speed, noSpin)
    logic.logCueShoot(speed, noSpin)
    game.playAudio(CUE_SOUND, 256)
    hud.uiBox.setDisplay(0)
  }
  OnObjColide(a: Placed, b: Placed) {
    // The pair can come in either order, so the ball is put first. Contacts between two balls need
    // nothing here.
    const [ball, other] = isBall(a) ? [a, b] : [b, a]
    if (!isBall(ball)) return
    if (isKind(other, 'hole')) dropBall(this.editor.ixo, ball)
    else if (isKind(other, 'floor')) {
      ball.setVSpeed([0, 0, 0])
      ball.stopHoleDrop([0, 0, 0], 0)
    }
  }
  /**
   * Acts only once everything rests. The used aim is dropped, so another shot needs a new search.
   */
  OnSimMotion(moving: 0 | 1) {
    if (moving) return
    this.#env.simFeild.setObjMotionOverallCallback(null)
    this.#env.simFeild.setObjColideCallback(null)
    this.#dropAim()
    this.editor.hud.uiBox.setDisplay(1)
    this.editor.refresh()
  }
}

/** A vector of this length in the same direction, in the plane of the table. */
function scaled([x, y]: V3, length: number): V3 {
  // For a zero vector the divisor is 1, so the result is zero instead of NaN. [3, 4] with length
  // 10 gives [6, 8, 0].
  const factor = length / (Math.hypot(x, y) || 1)
  return [x * factor, y * factor, 0]
}
