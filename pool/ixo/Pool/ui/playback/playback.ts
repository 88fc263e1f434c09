import type { Placed, V3 } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { GameState } from '../../game/ixo.ts'
import { isRunningLive } from '../../game/match.ts'
import type { PlayedMove } from '../../game/moves.ts'
import { AimView } from '../aim/aimView.ts'
import {
  type CamMode,
  distanceAt,
  MOD_JUMP,
  MOD_MASTER,
  MOD_STD,
  START_DISTANCE,
  START_ELEVATION,
  TURN_GLIDE,
} from '../aim/camera.ts'
import { aimInsetView, CENTRE_HIT, CUE_ANGLE, cueOffset, gaugeOf } from '../aim/stroke.ts'
import type { AimEnterVO, ShootVO, TurnBox } from '../aim/types.ts'
import { endPassedTurn } from '../shot/passTurn.ts'
import { showPlayedLine } from './line.ts'

/** Delays at the start of a turn, ms: before the sound, and before the computer begins to think. */
const TURN_SOUND = 1000
const THINKING = 2000
/** Longest pause between two moves, in a live match and in a turn-based one; ms. Longer pauses of the shooter are cut. */
const LIVE_PAUSE = 1000
const TURN_PAUSE = 300
/** Least distance between a cue ball that can be placed anywhere and the other balls, squared. */
const SPACE = 1.1 ** 2

/** How a turn begins that the player only watches. */
export interface PlayVO extends AimEnterVO {
  /** 1: the replay waits until the player starts it. */
  waitStart?: 0 | 1
}

/**
 * Base of the states that show a turn of somebody else. Each move is shown at its time, and the stroke is passed on to
 * the shot run. Subclasses add buttons, clocks and waiting.
 */
export abstract class Playback extends AimView implements GameState<PlayVO> {
  abstract readonly name: string
  /** The controls of the aiming state. They show those of the shooter. */
  uiBox!: TurnBox
  initVO: PlayVO = {}
  /** Hit point on the cue ball. */
  cuePos: V3 = CENTRE_HIT

  /** Whether a computer player starts to think when his turn is shown. */
  protected readonly startsComputer: boolean = true

  stActive: 0 | 1 = 0
  isPaused: 0 | 1 = 0
  /** The replay waits for the player to start it. */
  waitStart: 0 | 1 = 0
  /** The next move has not come yet. */
  waitMove: 0 | 1 = 0
  roundStartTime = 0
  #waitSimStop = false
  /** The next move, which waits for its time or for the end of a pause. */
  #next: PlayedMove | null = null
  #execTimer: Handle = 0
  /** The hit-point dialog is open. */
  #inDialog = false

  /** Limits within which the computer looks for a place for the cue ball. */
  get tabMinX() {
    return this.placing.minX
  }
  get tabMaxX() {
    return this.placing.maxX
  }
  get tabMinY() {
    return this.placing.minY
  }
  get tabMaxY() {
    return this.placing.maxY
  }
  get testBallR2() {
    return Math.max((2 * this.ballRadius) ** 2, SPACE)
  }

  init() {
    this.uiBox = this.ixo.stAim.uiBox
  }

  // -------------------------------------------------------------------------------------------- start and end

  enter(_before: GameState | null, vo: PlayVO, fmDlg: 0 | 1 = 0) {
    const { gameEnv, uiBox, page } = this
    const { aimObj, simFeild, stage, placeCueObj } = gameEnv
    const touches = stage.getTouchBox()
    this.stActive = 1
    this.isPaused = 0
    touches.setOnPenEvent(null)
    touches.setOnGndEvent(null)
    touches.setOnRayEvent(null)
    uiBox.setDisplay(1)
    uiBox.setUIEvent(0)
    for (const item of [uiBox.boxCue, uiBox.btnBox, uiBox.jumpMark, uiBox.boxPow, uiBox.boxCueV])
      item?.setDisplay(0)
    uiBox.cueMark.setDisplay(1)
    aimObj.setColideCallback(hit => this.OnTestRayEvent(hit))
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    if (!fmDlg) this.#startTurn(vo)
    if (vo.placeCue) {
      placeCueObj.setPos(this.cueBall.getPos())
      placeCueObj.setDisplay(1)
    }
    this.waitMove = 0
    if (fmDlg) return
    this.roundStartTime = this.dataGame?.roundStartTime ?? page.tqz.now()
    this.beginMoves()
  }

  #startTurn(vo: PlayVO) {
    const { ixo, logic, gameEnv } = this
    const { aimObj, simFeild } = gameEnv
    this.initVO = vo
    gameEnv.stage.setCamSpring(TURN_GLIDE)
    this.#dropNextMove()
    this.startPlacing(vo)
    this.resetCam()
    this.#waitSimStop = simFeild.getMoveObjNum() > 0
    aimObj.setDisplay(this.#waitSimStop ? 0 : 1)
    aimObj.setCuePullAng(CUE_ANGLE, 1)
    aimObj.setCuePullPos(cueOffset(0), 1)
    this.setCuePos(CENTRE_HIT)
    ixo.dlgCuePos.resetCuePos(0)
    ixo.ixoForm.setTimeout(TURN_SOUND, logic.commitSwitch, logic)
    if (this.startsComputer) this.#think(vo.placeCue ? 'OnAIPlaceCue' : 'OnAIAimCue')
  }
  /** Starts with the first move. A subclass can wait for the player instead. */
  protected beginMoves() {
    this.waitStart = 0
    this.nextMove()
  }
  /** Lets the computer think, if it is the shooter and plays on this device. */
  #think(task: 'OnAIPlaceCue' | 'OnAIAimCue') {
    const { ixo, logic, initVO: turn } = this
    const player = logic.curPlayer
    const match = this.dataGame
    // The computer does not play a finished round again, nor what it did before the page was reloaded.
    const isDone = match?.holdsMove('shootCue') || (task === 'OnAIPlaceCue' && match?.holdsMove('cuePosDone'))
    if (!player[task] || isDone || (match && !match.isSyncGame)) return
    const begin = () => {
      if (this.stActive && this.initVO === turn) player[task]?.(this)
    }
    ixo.ixoForm.setTimeout(THINKING, begin, this)
  }

  /** `toDlg`: only the hit-point dialog opens, and the turn goes on. */
  leave(_next: GameState | null, toDlg: 0 | 1 = 0) {
    const { gameEnv } = this
    gameEnv.aimObj.setColideCallback(null)
    gameEnv.simFeild.setObjMotionOverallCallback(null)
    const fromDialog = this.#inDialog
    this.#inDialog = !!toDlg
    if (toDlg) return
    if (fromDialog) this.ixo.dlgCuePos.close()
    this.stActive = 0
    this.#dropNextMove()
    if (this.uiBox.boxCue.getDisplay()) this.uiBox.boxCue.fadeOut(20)
    gameEnv.placeLineObj.setDisplay(0)
    gameEnv.placeCueObj.setDisplay(0)
  }

  OnSimMotion(moving: 0 | 1) {
    const { aimObj } = this.gameEnv
    if (!this.#waitSimStop || moving) return
    this.#waitSimStop = false
    this.resetAim()
    aimObj.setDisplay(1)
    aimObj.setCuePullPos(cueOffset(0), 1)
  }

  // ---------------------------------------------------------------------------------------------------- moves

  /** Fixed time between two moves, ms. 0 keeps the shooter's own pace. */
  protected get pace() {
    return 0
  }

  /** Takes the next move, and shows it at its time. */
  nextMove() {
    const { dataGame, page, ixo } = this
    if (!dataGame || this.isPaused || this.#next) return
    const move = dataGame.getNextMove()
    this.waitMove = move ? 0 : 1
    this.moveFetched(!!move)
    if (!move) return
    const longest = dataGame.gameInfo?.fastGame ? LIVE_PAUSE : TURN_PAUSE
    const due = (move.time ?? 0) - (page.tqz.now() - this.roundStartTime)
    const wait = this.pace || Math.min(Math.max(due, 0), longest)
    // A finished round keeps the shooter's pace after every pause. In a running live match, who is late catches up.
    if (dataGame.curRoundInfo.moves && (due > 0 || !isRunningLive(dataGame)))
      this.roundStartTime += wait - due
    this.#next = move
    this.#execTimer = ixo.ixoForm.setTimeout(wait, this.#play, this)
  }
  /** Called after each try to get the next move. */
  protected moveFetched(_found: boolean) {}
  #play() {
    const move = this.#next
    this.#next = null
    this.#execTimer = 0
    if (move) this.execMove(move)
  }
  #dropNextMove() {
    this.ixo.ixoForm.clearTimeout(this.#execTimer)
    this.#execTimer = 0
    this.#next = null
  }
  pause() {
    this.isPaused = 1
    // The next move is kept, and `resume` will play it.
    this.ixo.ixoForm.clearTimeout(this.#execTimer)
    this.#execTimer = 0
  }
  resume() {
    this.isPaused = 0
    if (this.waitStart) return
    if (this.#next) this.#play()
    else this.nextMove()
  }

  /** Plays a move at once. The computer player also calls this for its own moves. */
  execMove(move: PlayedMove) {
    const { ixo, page } = this
    if (ixo.deadOut) return
    if (this.isPaused) {
      this.#next = move
      return
    }
    page.tqz.DBOut(`Replay OP: ${move.op}`)
    if (move.op === 'shootCue') this.shoot(move)
    else if (move.op === 'giveUpTurn') this.giveUpTurn()
    else {
      this.show(move)
      this.nextMove()
    }
  }
  /** Shows a move that does not end the turn. Unknown moves are ignored. */
  protected show(move: PlayedMove) {
    const { ixo, uiBox } = this
    const { pow = 0, pos = CENTRE_HIT } = move
    switch (move.op) {
      case 'cueAim':
        this.#aim(move)
        break
      case 'hitPowBegin':
        uiBox.boxCue.fadeIn(10)
        uiBox.boxPow.fadeIn(10)
        uiBox.barPow.setValue(0)
        break
      case 'hitPow':
        uiBox.barPow.setValue(gaugeOf(pow))
        this.placeDragBar(pow < 10 ? 0 : pow)
        this.showPull(pow)
        break
      case 'hitPowEnd':
        uiBox.boxCue.fadeOut(10)
        uiBox.boxPow.fadeOut(10)
        break
      case 'hitPosBegin':
        this.showCuePosDlg()
        break
      case 'hitPos':
        ixo.dlgCuePos.OnNTCuePos(pos)
        break
      case 'hitPosEnd':
        ixo.dlgCuePos.OnNTCuePos(pos)
        this.closeCuePosDlg()
        break
      case 'aimMode':
        this.setCamMode(MODES[move.mode ?? ''] ?? this.camMode)
        break
      case 'cuePos':
        this.#place(move)
        break
      case 'cuePosDone':
        this.#think('OnAIAimCue')
    }
  }

  #aim({ angZ = this.camAngleZ, angY = this.camAngleY, dist = this.camDist }: PlayedMove) {
    this.camAngleZ = angZ
    this.camAngleY = angY
    this.camDist = dist
    this.followAim()
    this.resetAim()
    this.updateCam()
  }
  protected placeDragBar(power: number) {
    this.uiBox.dragBar?.setPos([2 + power, 60])
  }
  protected showPull(power: number) {
    this.gameEnv.aimObj.setCuePullPos(cueOffset(power), 0)
  }
  /** Puts the cue ball where it is on the shooter's device. */
  protected putCueBall(pos: V3 | null | undefined) {
    const { cueBall, gameEnv } = this
    if (!pos || !(pos[0] >= 0)) return
    cueBall.startPlace()
    cueBall.placeAt(pos)
    cueBall.endPlace()
    gameEnv.placeCueObj.setPos(cueBall.getPos())
  }
  #place({ pos, pickUp, placeEnd }: PlayedMove) {
    const { gameEnv } = this
    this.putCueBall(pos)
    if (pickUp) {
      this.resetCam()
      return
    }
    if (placeEnd) this.lookAtPlaced()
    else {
      this.lookAtPlacing()
      gameEnv.aimObj.setDisplay(0)
      this.hideContact()
    }
  }
  /** Moves the camera back behind the cue ball, when that has been placed. */
  protected lookAtPlaced() {
    this.camDist = distanceAt(this.camAngleY)
    this.lookAtCue()
    this.gameEnv.aimObj.setDisplay(1)
    this.resetAim()
    this.updateCam()
  }

  /** Plays the stroke exactly as on the shooter's device, from his position of the cue ball and with his aim line. */
  protected shoot(move: PlayedMove) {
    const { ixo, logic, screen } = this
    aimInsetView(this)
    screen.hideTimer()
    const shot = this.shotOf(move)
    const match = this.dataGame
    // If the player reloaded the page after his own stroke, he may still have to call the pocket.
    const isOwnCall =
      match?.isHostUser && !match.holdsMove('chooseHoleDone') && !match.holdsMove('giveUpTurn')
    const call = isOwnCall ? ixo.stChooseHole : ixo.stChooseHoleRP
    ixo.switchState(logic.newRndVO.chooseHole && call ? call : ixo.stShootRun, 0, shot)
  }
  protected shotOf({ speed = [0, 0, 0], trq = [0, 0, 0], cuePos, gostVO }: PlayedMove): ShootVO {
    this.page.tqz.DBOut(`Will shoot! Shoot dit: ${speed}, spin: ${trq}`)
    return { speed, trq, ...(cuePos && { cuePos }), ...(gostVO && { gostVO }) }
  }
  giveUpTurn() {
    this.logic.giveUpTurn()
    this.appEnv.closePmt()
    endPassedTurn(this.ixo)
  }

  // ---------------------------------------------------------------------------------------- hit point and views

  showCuePosDlg() {
    this.leave(null, 1)
    // The opponent's dialog must not replace a question to the player, or cover another screen.
    if (this.appEnv.curPmt || !this.screen.isUIOnTop()) return
    this.ixo.dlgCuePos.show({ replay: 1, callback: (pos: V3) => this.setCuePos(pos) })
  }
  closeCuePosDlg() {
    this.ixo.dlgCuePos.close()
    if (this.#inDialog) {
      this.#inDialog = false
      this.enter(null, this.initVO, 1)
    }
  }
  setCuePos(pos: V3) {
    this.cuePos = pos
  }

  resetCam() {
    const [x, y] = this.cueBall.getPos()
    this.camMode = MOD_STD
    this.usedMaster = 0
    this.tgtBall = null
    this.camAngleZ = Math.atan2(y - 50, x - 50)
    this.camAngleY = START_ELEVATION
    this.camDist = START_DISTANCE
    this.lookAtCue()
    this.updateCam()
    this.resetAim()
  }
  setCamMode(mode: CamMode) {
    if (mode === this.camMode || (mode === MOD_MASTER && !this.tgtBall)) return
    const fromJump = this.camMode === MOD_JUMP
    this.camMode = mode
    if (mode === MOD_JUMP || fromJump) this.setCuePos(CENTRE_HIT)
    if (mode === MOD_MASTER) {
      this.ixo.playAudio('Master')
      this.lookAlongTarget()
    } else {
      this.resetAim()
      if (mode === MOD_STD) this.lookAtCue()
    }
    this.updateCam()
  }
  override OnTestRayEvent(hit: Placed) {
    showPlayedLine(this, hit)
  }
  protected override pointAim(direction: V3, jump: boolean) {
    super.pointAim(direction, jump)
    if (!jump) return
    this.gameEnv.aimObj.setSegMarkSize1(0.5)
    this.gameEnv.aimObj.setSegMarkSize2(1.2)
  }
  protected override fullHitShare(fullness: number) {
    return fullness ** 0.8
  }
}
const MODES: Readonly<Record<string, CamMode>> = { Std: MOD_STD, Master: MOD_MASTER, Jump: MOD_JUMP }
