import type { Item, ItemDesc, Key } from '#host/hud/types.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { SHOT_CLOCK } from '#protocol/shotClock.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { isRunningLive, type Match } from '../../game/match.ts'
import type { PlayedMove } from '../../game/moves.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { AwayWatch } from './awayWatch.ts'
import { Playback, type PlayVO } from './playback.ts'

/** Time between two moves in fast-forward, ms. */
const FAST_GAP = 10
/** Steps of the simulation for each tick in fast-forward. */
const FAST = 4
const PXGM = 'ixo/Pool/images/pxgm.spl'

/**
 * The state that shows another player's turn: live moves of the opponent, a turn of the computer, or a finished round.
 */
export class stAimRP extends Playback {
  readonly name: string = 'stAimRP'
  /** Whether a live turn shows the shooter's clock. */
  protected readonly hasShotClock: boolean = true
  /** Whether text and buttons stay inside of the safe area. */
  protected readonly keepsSafeArea: boolean = true
  /** 1: moves are shown without pauses. This setting is kept for the next round. */
  playSpeed: 0 | 1 = 0

  /**
   * In turn-based matches, moves and the stroke can come ahead of the round's list. They must not be shown again then.
   */
  #isShowedFXMove = false
  #isFXShoot = false
  readonly #away = new AwayWatch(this.ixo)

  #infoBox!: Item
  #speedBox!: Item

  get #live() {
    return isRunningLive(this.dataGame)
  }

  protected get showsLiveMoves() {
    return !!this.stActive
  }

  override init() {
    super.init()
    const { ixo } = this
    this.dataGame?.addHubView('Game', this, this.OnGameMsg)
    const gaps = this.keepsSafeArea ? ixo.cssLib : { uiTopGap: 0, uiBottomGap: 0 }
    this.#infoBox = ixo.gameUIBox.appendNewChild(infoLook(ixo.cssLib, gaps, () => this.OnNextClk()))
    this.#speedBox = ixo.gameUIBox.appendNewChild(speedLook(ixo.cssLib, () => this.OnSpeedClk()))
  }

  // -------------------------------------------------------------------------------------------- start and end

  override enter(before: GameState | null, vo: PlayVO, fmDlg: 0 | 1 = 0) {
    if (!fmDlg) {
      this.#isShowedFXMove = this.#isFXShoot = false
      this.#showKind()
    }
    super.enter(before, vo, fmDlg)
    if (!fmDlg && this.#live && this.hasShotClock) this.screen.startTimer(SHOT_CLOCK, this.OnTimer, this)
  }
  /** Shows whose turn it is, and the buttons for a replay. */
  #showKind() {
    const { dataGame, ixo } = this
    const { 对手回合, 回放回合 } = ixo.txtLib
    const replay = !!dataGame && !this.#live && !dataGame.isSyncGame
    if (dataGame && !replay) this.#setSpeed(0)
    // After a reload, this state also shows the player's own stroke.
    this.#infoBox.setDisplay(dataGame && !dataGame.isHostUser ? 1 : 0)
    this.#infoBox.requireItem('TxtInfo').setText(replay ? 回放回合 : 对手回合)
    this.#infoBox.requireItem('BtnNext').setDisplay(replay && this.screen.hasNextRound)
    this.#speedBox.setDisplay(replay ? 1 : 0)
    if (this.screen.hasReplaySpeed) this.#speedBox.requireItem('BtnSpeed').setDisplay(1)
  }
  protected override beginMoves() {
    if (!this.initVO.waitStart) {
      super.beginMoves()
      return
    }
    this.waitStart = 1
    this.screen.showStartRPBtn()
  }
  startRP() {
    super.beginMoves()
  }

  override leave(next: GameState | null, toDlg: 0 | 1 = 0) {
    super.leave(next, toDlg)
    const { screen } = this
    screen.hideStartRPBtn()
    if (toDlg) return
    screen.hideTimer()
    this.#away.stop()
    this.#infoBox.setDisplay(0)
    // The state of the running shot decides whether the button stays.
    this.#speedBox.setDisplay(next ? 1 : 0)
  }

  // ---------------------------------------------------------------------------------------------------- moves

  protected override get pace() {
    return this.#isShowedFXMove || this.playSpeed ? FAST_GAP : 0
  }
  protected override moveFetched(found: boolean) {
    if (found) this.#away.stop()
    else this.#away.start()
  }
  /** Does nothing, since the shooter's own device passes the turn when his time is up. */
  OnTimer() {
    this.page.tqz.DBOut('Time out!!')
  }

  /** When moves were shown ahead of the list, the list is only needed for the final aim. */
  protected override show(move: PlayedMove) {
    if (!this.#isShowedFXMove || (move.op === 'cueAim' && move.type !== 'fx')) super.show(move)
  }
  protected override shoot(move: PlayedMove) {
    if (!this.#isFXShoot) super.shoot(move)
  }

  OnGameMsg(...[event, record]: HubNotice<Match, 'Game'>) {
    if (event === 'GameMove') {
      if (!this.#live) this.screen.hideOfflineInfo()
      if (this.stActive && this.waitMove) this.nextMove()
    } else if (event === 'GameMoveFX' && this.showsLiveMoves && this.dataGame?.isSyncGame) {
      this.#isShowedFXMove = true
      this.execFXMove(record)
    }
  }
  /** Shows a move that comes ahead of the round's list. */
  execFXMove(move: PlayedMove) {
    if (this.ixo.deadOut) return
    if (move.op === 'shootCue') {
      this.shoot(move)
      this.#isFXShoot = true
    } else if (move.op === 'cueAim') {
      this.putCueBall(move.cuePos)
      this.lookAtCue()
      super.show(move)
    } else if (move.op === 'cuePos') {
      this.putCueBall(move.pos)
      this.lookAtPlaced()
    } else if (move.op === 'hitPow') this.showPull(move.pow ?? 0)
  }

  // ---------------------------------------------------------------------------------------------------- buttons

  OnSpeedClk() {
    this.#setSpeed(this.playSpeed ? 0 : 1)
  }
  #setSpeed(speed: 0 | 1) {
    this.playSpeed = speed
    const key = this.#speedBox.requireItem<Key>('BtnSpeed')
    key.setSplImage(PXGM, `img_speed_${speed + 1}`)
    this.gameEnv.game.setUpdateTime(speed ? FAST : 1)
  }
  /** For a power bar that sends its events to this state. The present one sends them to the aiming state. Uncalled. */
  OnPowerDragStart() {
    this.dataGame?.NT_SubmitMove({ op: 'hitPowBegin', type: 'key', pow: 0 }, 0)
  }
  /** Uncalled. */
  OnPowerDraging(pow: number) {
    this.dataGame?.NT_SubmitMove({ op: 'hitPow', type: 'fx', pow }, 0)
  }
  showSpeedBtn(on: 0 | 1) {
    this.#speedBox.setDisplay(on)
  }
  OnNextClk() {
    this.screen.gotoNextRound()
  }
}

const icon = (id: string, image: string, pos: ItemDesc['pos'], tapped: () => void): ItemDesc => ({
  type: 'key',
  id,
  pos,
  w: 64,
  h: 64,
  down_scale: 0.9,
  audio_down: 'audio/button2.wav',
  state_up: { type: 'image', spl: PXGM, image },
  ...onTap(tapped),
})
const infoLook = (
  css: GameCss,
  gaps: Pick<GameCss, 'uiTopGap' | 'uiBottomGap'>,
  next: () => void,
): ItemDesc => ({
  w: 'FW',
  h: 'FH',
  display: 0,
  children: [
    {
      w: 'FW',
      h: 'FH',
      ui_event: 0,
      anis: [{ type: 'flash', color: [1, 1, 1, 0.1], speed: 0.5, play: 1 }],
      children: [css.txtHuge([0, 200 + gaps.uiTopGap], 'TxtInfo', '', 'FW', 1, [1, 1, 1, 0.5], 0, 0)],
    },
    icon('BtnNext', 'img_next', ['FW-116', `FH-${240 + gaps.uiBottomGap}`], next),
  ],
})
const speedLook = (css: GameCss, tapped: () => void): ItemDesc => ({
  w: 'FW',
  h: 'FH',
  display: 0,
  children: [{ ...icon('BtnSpeed', 'img_speed_1', [16, `FH-${80 + css.uiBottomGap}`], tapped), display: 0 }],
})

declare module '../../game/ixo.ts' {
  interface Ixo {
    stAimRP: stAimRP
  }
}
export default (ixo: Ixo) => ixo.addState('stAimRP', new stAimRP(ixo))
