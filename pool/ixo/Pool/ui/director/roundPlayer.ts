import type { V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { dataVCR, RecordedRound } from '../../game/replay/dataVCR.ts'
import { type ClipVO, PHASES, type Phase } from '../../game/replay/videoScript.ts'
import { aimDirection, azimuthTo, TABLE_CENTRE } from '../aim/camera.ts'
import { logContact } from '../shot/contacts.ts'
import { strikeCueBall, swingCue } from '../shot/strike.ts'
import { FrameTimers } from './frameTimers.ts'

/** Physics steps for each tick while the beginning of a run is skipped. */
const SKIP_SPEED = 8
const REST_PULL = 2.5

interface Listener {
  /** Called before the table is laid out again. */
  beforeLayout(): void
  phaseEnded(): void
}

/** Points the cue at the cue ball, along a direction. */
export const aimCue = ({ gameEnv, gameLogic }: Ixo, direction: V3) =>
  gameEnv.aimObj.setAim(gameLogic.cueBall.getPos(), direction, 50, 0, 1)

/** Brings the table to any phase of a recorded round. To go back within a round, it starts the round again. */
export class RoundPlayer {
  curRound = -1
  curRoundPhase: Phase = 'Init'
  /** Time of the game's timer when the cue ball was struck. */
  runPhaseStartFrame = 0
  /** The phase has ended: the cue has hit the ball, or the balls rest. */
  isPhaseOver = false
  /** The swing of the cue whose end is awaited. */
  #swing: object | null = null
  readonly #timers: FrameTimers

  constructor(
    readonly ixo: Ixo,
    readonly dataVCR: dataVCR,
    readonly listener: Listener,
  ) {
    this.#timers = new FrameTimers(ixo.ixoForm)
  }

  get #runFrame() {
    return this.ixo.gameEnv.game.getTimer() - this.runPhaseStartFrame
  }

  /** Calls `ready` when the table shows the beginning of the clip, at the next tick or later. */
  enterRound({ round, phase, startFrame: frame = -1 }: ClipVO, ready: () => void) {
    const log = this.dataVCR.rounds[round]
    const ahead = round === this.curRound ? PHASES.indexOf(phase) - PHASES.indexOf(this.curRoundPhase) : -1
    const isPast = frame >= 0 && (phase === 'Shoot' || (phase === 'Run' && frame < this.#runFrame))
    this.ixo.page.tqz.DBOut(`Enter round: ${round}, phase: ${phase}, frame: ${frame}`)
    if (ahead > 0) this.#startPhase(log, phase, frame, ready)
    else if (ahead === 0 && !isPast)
      this.#timers.after(phase === 'Run' ? Math.max(frame - this.#runFrame, 0) : 0, ready)
    else {
      this.#layOut(round, log)
      this.#timers.after(0, () => this.#startPhase(log, phase, frame, ready))
    }
  }

  /** Stops the round. Nothing that was started is reported any more. */
  stop() {
    const { simFeild, game } = this.ixo.gameEnv
    this.#timers.cancel()
    this.#swing = null
    game.setUpdateTime(1)
    simFeild.setObjColideCallback(null)
    simFeild.setObjMotionOverallCallback(null)
  }

  #layOut(round: number, { initState }: RecordedRound) {
    this.listener.beforeLayout()
    this.stop()
    this.dataVCR.enterRound(round)
    this.ixo.gameLogic.initRound({ round, initState: { ...initState, placeCue: 0, pickUpCue: 0 } }, true)
    this.curRound = round
  }

  #startPhase({ shoot, cueDragPos }: RecordedRound, phase: Phase, frame: number, ready: () => void) {
    const { gameEnv, gameLogic } = this.ixo
    const { cueBall } = gameLogic
    this.stop()
    this.curRoundPhase = phase
    this.isPhaseOver = false
    gameEnv.aimObj.setDisplay(phase === 'Aim' || phase === 'Shoot' ? 1 : 0)
    // A cue ball in hand was placed after the beginning of the round.
    if (phase !== 'Init' && shoot?.pos) cueBall.resetPose(shoot.pos)

    if (phase === 'Aim') {
      cueBall.gostOff()
      this.#showCue(aimDirection(azimuthTo(cueBall.getPos(), TABLE_CENTRE)), 0.2, REST_PULL)
    } else if (phase === 'Shoot' && shoot) {
      this.#showCue(shoot.speed, 0.3, cueDragPos > 0 ? cueDragPos : REST_PULL)
      this.#swingCue()
    } else if (phase === 'Run' && shoot) this.#strike(shoot)

    if (phase === 'Run' && frame > 0) this.#skipTo(frame, ready)
    else this.#timers.after(0, ready)
  }

  #showCue(direction: V3, elevation: number, pull: number) {
    const { aimObj } = this.ixo.gameEnv
    aimObj.setAimMode(0)
    aimCue(this.ixo, direction)
    aimObj.setCuePullAng(elevation, 1)
    aimObj.setCuePullPos(pull, 1)
    aimObj.setShowAimLine(0)
  }
  #swingCue() {
    const { aimObj } = this.ixo.gameEnv
    const swing = {}
    this.#swing = swing
    swingCue(aimObj, () => {
      if (this.#swing !== swing) return
      aimObj.cueFadeOut(0.1)
      this.#endPhase()
    })
  }
  /** Plays the stroke. The rules get the contacts, so that coins and balls disappear, but they judge nothing. */
  #strike({ pos, speed, trq, gostVO }: NonNullable<RecordedRound['shoot']>) {
    const { ixo } = this
    const { simFeild, game } = ixo.gameEnv
    strikeCueBall(ixo, { speed, trq, gostVO, ...(pos && { cuePos: pos }) })
    this.runPhaseStartFrame = game.getTimer()
    simFeild.setObjColideCallback((a, b) => void logContact(ixo, a, b), this)
    simFeild.setObjMotionOverallCallback(moving => void (moving || this.#endPhase()), this)
  }
  #skipTo(frame: number, ready: () => void) {
    const setSpeed = () => {
      const left = frame - this.#runFrame
      this.ixo.gameEnv.game.setUpdateTime(left >= SKIP_SPEED ? SKIP_SPEED : 1)
      if (left <= 0) ready()
      return left > 0
    }
    this.#timers.eachTick(setSpeed)
  }
  #endPhase() {
    this.isPhaseOver = true
    this.listener.phaseEnded()
  }
}
