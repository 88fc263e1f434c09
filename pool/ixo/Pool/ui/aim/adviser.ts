/*
 * Puts an adviser's button into the aiming view and turns the aim to what the adviser finds. A
 * press runs `askAIAim`, which has the current player's logic search; the result comes back
 * through `setBotAim`, which moves the camera and refreshes the aim. Uses are counted per turn, so
 * `startTurn` has to run at each new turn, or later requests stay uncounted.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import type { Adviser } from '../../game/ai/types.ts'
import { type BotAim, lgcPlayer8Ball } from '../../game/rules/lgc_player8ball.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import type { AimView } from './aimView.ts'
import { countBadge, fade, roundButton } from './buttons.ts'

const GREEN = [0, 0.8, 0, 1]
const RED = [0.8, 0, 0, 1]

function keyLook(css: GameCss, { user }: Adviser, onClick: () => void): ItemDesc {
  const ring = { type: 'image', spl: PZGM, image: 'btn_aim_jumpx' } as const
  return roundButton('BtnBot', ring.image, onClick, {
    pos: [css.scrW - 55, css.scrH - 190 - css.uiBottomGap],
    display: 0,
    state_up: ring,
    state_disabled: ring,
    anis: [fade(20, 0, 0, 0.75)],
    children: [
      { ...css.boxUserR([0, 0], 'BotPic', 78, user), ui_event: 0 },
      { ...countBadge(css), display: 1 },
    ],
  })
}

/** The adviser's button: a computer player aims in the player's place, but only in a limited number of turns. */
export class AdviserKey {
  readonly btnBot: Item
  aiBotUseNum = 0
  /** The adviser's use in this turn has been counted. */
  isUsedBotAI = false

  /** `onAimed` is called when the adviser has turned the aim. */
  constructor(
    readonly view: AimView,
    readonly aiBot: Adviser,
    readonly onAimed?: () => void,
  ) {
    this.btnBot = view.uiBox.appendNewChild(keyLook(view.ixo.cssLib, aiBot, () => this.askAIAim()))
    this.#showCount()
  }
  get #usesLeft() {
    return Math.max(this.aiBot.def.useNum - this.aiBotUseNum, 0)
  }
  #showCount() {
    const { isResting } = this.aiBot
    const count = this.btnBot.requireItem('GemTxt')
    count.setText(isResting ? this.view.ixo.txtLib.休整 : String(this.#usesLeft))
    count.setColor(isResting || !this.#usesLeft ? RED : GREEN)
  }

  startTurn() {
    this.isUsedBotAI = false
  }
  show(on: boolean) {
    if (on) this.btnBot.fadeIn(10)
    else if (this.btnBot.getDisplay()) this.btnBot.fadeOut(10)
  }

  askAIAim() {
    const { appEnv, logic } = this.view
    const { isEmpty, isResting, storyUser, def } = this.aiBot
    if (isEmpty) {
      appEnv.showPmt(appEnv.dlgTalk, { codeName: storyUser?.pic ?? '', talk: storyUser?.talk, btn1: '确定' })
      return
    }
    // Once a turn is counted, further requests in it are free: with 2 of 2 uses spent, a press
    // still works in the turn of the second use, but not in the next.
    if (isResting || !(this.isUsedBotAI || this.#usesLeft)) return
    if (!(logic.curPlayer instanceof lgcPlayer8Ball)) return
    logic.curPlayer.botAimCue(this, def)
    if (this.isUsedBotAI) return
    this.isUsedBotAI = true
    this.aiBotUseNum++
    this.#showCount()
  }

  /** Takes the result of the adviser's search, which arrives some ticks after it was started. */
  setBotAim({ angZ, angY, dist }: BotAim) {
    const { view } = this
    // `dizzy` is the largest error of the angle, to either side, for a random number from 0 to 1.
    // With 0.02, a draw of 0.75 adds 0.01 and one of 0.5 adds nothing.
    view.camAngleZ = angZ + (2 * view.page.tqz.random() - 1) * (this.aiBot.def.dizzy ?? 0)
    view.camAngleY = angY
    view.camDist = dist
    view.camLow = 0
    view.followAim()
    view.resetAim()
    view.updateCam()
    this.onAimed?.()
  }
}
