import type { Drawable, Item, ItemDesc } from '#host/hud/types.ts'
import type { Callback, Handle } from '#host/types.ts'
import type { ShownUser } from '#pool/ui/css/boxes.ts'
import { label, onTap, smart } from '#pool/ui/css/layers.ts'
import { IXOUI, PZGM, WHITE } from '#pool/ui/css/style.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { handLook } from '../aim/tipLayout.ts'
import type { PocketCallState, ShootVO } from '../aim/types.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { clockRing } from '../match/clockRing.ts'
import { timeLeft } from '../match/clocks.ts'
import { detachTable } from '../shot/detach.ts'
import { passTurn } from '../shot/passTurn.ts'
import { lookAtTable } from '../shot/stShootRun.ts'

/** Time for calling a pocket, ms. */
export const CALL_CLOCK = 20_000
/** Largest distance between a tap and a pocket, in table units. `AROUND` is the area in which taps count. */
const REACH = Math.sqrt(8)
const AROUND = { minX: 32, maxX: 68, minY: 40, maxY: 60 }
/** Index of the mark for the called pocket. The marks of the six pockets come before it. */
const CALLED = 6

const GREEN = [0, 0.8, 0, 1]
const YELLOW = [1, 1, 0, 1]
const RED = [0.9, 0, 0, 1]
/** Ticks until a hand shows what to do, and ticks that it stays at a pocket. */
const HAND_AFTER = 70
const HAND_STAYS = 90

interface UserPic extends Item {
  setUser(user: ShownUser): void
}

/** The state in which the player calls the pocket for his last ball, after he has decided on the stroke. */
export class stChooseHole implements PocketCallState {
  readonly name = 'stChooseHole'
  shootVO!: ShootVO
  uiBox!: Item
  holeChoosed = -1
  #timeHud!: Item
  #hand!: Item
  #handTimer: Handle = 0
  #clock!: Drawable
  #expires: (() => unknown) | null = null

  constructor(readonly ixo: Ixo) {}

  init(ixo: Ixo) {
    const box = ixo.gameUIBox.appendNewChild(this.#layout(ixo.cssLib))
    this.uiBox = box
    this.#timeHud = box.requireItem('TimeBox')
    this.#hand = box.requireItem('Hand')
    this.#clock = box.requireObj('Clock')
    this.#clock.OnValMark = index => this.OnTimerMark(index)
  }

  #layout(css: GameCss): ItemDesc {
    const middle = { anchor_h: 1, anchor_v: 1 } as const
    return {
      w: 'FW',
      h: 'FH',
      display: 0,
      children: [
        {
          type: 'icon',
          id: 'UserBox',
          // Above the ball bar, which stays visible.
          pos: [66, 78 + css.uiTopGap],
          w: 112,
          h: 112,
          ...middle,
          obj: { type: 'image', spl: PZGM, image: 'box_userpic' },
          children: [
            css.boxUserPic([-45, -46], 'UserPic', 90, { photo: '5' }),
            css.txtSmall([64, -46], 'UserName', '', 240, 0, WHITE, 0, 0),
            {
              type: 'icon',
              id: 'TimeBox',
              w: 110,
              h: 110,
              ...middle,
              mirror_x: 1,
              display: 0,
              obj: clockRing(PZGM, 'img_time_cover2'),
            },
          ],
        },
        {
          css: css.btnGameStd([css.scrW - 75, 96], 'BtnOK', 130, css.txt.完成),
          state_up: smart(
            { type: 'image', spl: IXOUI, image: 'btn_ok' },
            label(css, 'big', css.txt.完成, WHITE, { smtx: 12, smtw: 'FW-24', smth: 78 }),
          ),
          ...onTap(() => this.startShoot()),
        },
        { ...handLook({ hand: 'tap' }), id: 'Hand' },
      ],
    }
  }

  enter(_before: GameState | null, shootVO: ShootVO) {
    const { ixo } = this
    const { gameEnv } = ixo
    this.shootVO = shootVO
    this.holeChoosed = -1
    this.showCaller()
    lookAtTable(ixo)
    detachTable(ixo)
    gameEnv.stage.getTouchBox().setOnGndEvent(this.OnGndTouch, this)
    if (ixo.data.game?.gameInfo?.fastGame) this.startTimer(CALL_CLOCK, this.OnTimer, this)
    gameEnv.pickHoleObj.setDisplay(1)
    this.#handTimer = ixo.ixoForm.setFrameout(HAND_AFTER, () => this.#showHand(), this)
  }
  /** Shows a hand that taps the pocket to which the aimed ball runs, or all pockets in turn if it runs to none. */
  #showHand(turn = 0) {
    const { appEnv, gameEnv, ixoForm } = this.ixo
    const { hintCamHole: aimed, holePos } = gameEnv
    const point = [...holePos[aimed < 0 ? turn % holePos.length : aimed]]
    if (aimed < 0) this.#handTimer = ixoForm.setFrameout(HAND_STAYS, () => this.#showHand(turn + 1), this)
    gameEnv.stage.getMajorView().getCamera().space2Screen(point)
    const [w, h] = appEnv.scrSize
    this.#hand.setPos([point[0] * w, point[1] * h])
    this.#hand.setDisplay(1)
  }
  #hideHand() {
    this.ixo.ixoForm.clearTimeout(this.#handTimer)
    this.#hand.setDisplay(0)
  }
  leave(_next: GameState | null) {
    this.ixo.gameEnv.stage.getTouchBox().setOnGndEvent(null)
    this.hideCall()
  }

  /** Shows the box with the player whose turn it is. */
  showCaller() {
    const { ixo, uiBox } = this
    const screen = ixo.uiGameUI
    const name = uiBox.requireItem('UserName')
    const show = () => {
      const { userName, user } = ixo.gameLogic.curPlayer
      if (user) uiBox.requireItem<UserPic>('UserPic').setUser(user)
      name.setText(userName)
    }
    const caller: ShownUser | undefined = ixo.gameLogic.curPlayer.user
    caller?.removeHubView?.('Item', name)
    // After a reload, the player's name and picture may come later.
    caller?.addHubView?.('Item', name, show)
    show()
    screen.hideUserPic()
    screen.hideButtons()
    screen.hideSpeedButton()
    uiBox.requireItem('BtnOK').setDisplay(0)
    uiBox.setDisplay(1)
  }
  /** Hides everything that belongs to the call. */
  hideCall() {
    const { ixo } = this
    const { aimObj, simFeild, placeLineObj, pickHoleObj } = ixo.gameEnv
    const screen = ixo.uiGameUI
    screen.showUserPic()
    screen.showButtons()
    this.uiBox.setDisplay(0)
    this.#hideHand()
    aimObj.setColideCallback(null)
    simFeild.setObjMotionOverallCallback(null)
    placeLineObj.setDisplay(0)
    pickHoleObj.removeSeg(CALLED)
    pickHoleObj.setDisplay(0)
    this.hideTimer()
  }

  // -------------------------------------------------------------------------------------------------- pocket

  OnGndTouch(msg: number, x: number, y: number, _z: number, way: number): 0 {
    const { minX, maxX, minY, maxY } = AROUND
    if (msg !== 0 || way !== 1 || x < minX || x > maxX || y < minY || y > maxY) return 0
    const { holePos } = this.ixo.gameEnv
    const pocket = holePos.findIndex(pos => Math.hypot(pos[0] - x, pos[1] - y) < REACH)
    if (pocket < 0) return 0
    this.holeChoosed = pocket
    this.#hideHand()
    this.showPocket(pocket)
    this.uiBox.requireItem('BtnOK').setDisplay(1)
    this.ixo.data.game?.NT_SubmitMove({ op: 'chooseHole', type: 'key', hole: pocket }, 0)
    return 0
  }
  showPocket(pocket: number) {
    const { gameEnv, gameLogic } = this.ixo
    const { pickHoleObj } = gameEnv
    const [x, y] = gameEnv.holePos[pocket]
    const [nx, ny] = gameEnv.holeNms[pocket]
    pickHoleObj.removeSeg(CALLED)
    pickHoleObj.addSeg([x - 0.8 * nx, y - 0.8 * ny, 0.55], [-nx, -ny, 0], 0, 0, 2)
    pickHoleObj.setSegMarkSize2(1.4)
    gameLogic.setTgtHole(pocket)
  }
  /** Confirms the call, and plays the stroke as it was aimed. */
  startShoot() {
    const { ixo, holeChoosed: hole } = this
    if (hole < 0 || ixo.curState !== this) return
    ixo.data.game?.NT_SubmitMove({ op: 'chooseHoleDone', type: 'key', hole }, 0)
    ixo.switchState(ixo.stShootRun, 0, this.shootVO)
  }

  // --------------------------------------------------------------------------------------------------- clock

  /** Starts the clock. After a reload it has less time left, since it started with the stroke. */
  startTimer<T extends object>(whole: number, func: Callback<T>, obj: T) {
    const stroke = this.ixo.data.game?.curRoundInfo.curMoves?.findLast(({ op }) => op === 'shootCue')
    const ms = timeLeft(this.ixo, whole, stroke?.time)
    const clock = this.#clock
    clock.startTimer(ms, 1)
    this.#timeHud.setDisplay(1)
    clock.clearMarks()
    clock.setMark(0, ms - 1, 0)
    clock.setMark(1, Math.floor(ms - ms / 4), 0)
    clock.setMark(2, Math.floor(ms / 2), 0)
    clock.setCDColor(GREEN)
    this.#expires = () => func.call(obj)
  }
  hideTimer() {
    this.#timeHud.setDisplay(0)
    this.#clock.clearMarks()
    this.#expires = null
  }
  OnTimerMark(index: number) {
    const { ixo } = this
    if (index > 0) {
      this.#clock.setCDColor(index === 1 ? RED : YELLOW)
      ixo.playAudio('Clock')
      return
    }
    const expires = this.#expires
    this.#expires = null
    expires?.()
    ixo.playAudio('Timeout')
  }
  /** The player has not called a pocket in time, so the stroke is not played. */
  OnTimer() {
    passTurn(this.ixo)
  }
}

export default (ixo: Ixo) => ixo.addState('stChooseHole', new stChooseHole(ixo))
