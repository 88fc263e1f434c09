import type { Item } from '#host/hud/types.ts'
import type { ContactReport } from '#host/scene/types.ts'
import type { Handle } from '#host/types.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { isRunningLive } from '../../game/match.ts'
import { orbit, TABLE_CENTRE } from '../aim/camera.ts'
import type { ShootVO, ShotRunState } from '../aim/types.ts'
import { logContact } from './contacts.ts'
import { detachTable } from './detach.ts'
import { submitRound } from './roundEnd.ts'
import { strikeCueBall, swingCue } from './strike.ts'

/** Delay before the cue moves, ms. */
const PAUSE = 1000
const SHORT_PAUSE = 100
/** Ticks between the moment when all balls rest and the judgement. */
const SETTLE = 10

/** Distance of the camera from the middle of the table. */
export const DISTANCE = 40

/** Ids of the items behind the inset view that are wider than it. */
const UNDER_INSET = [
  'PveStageNum',
  'P1Name',
  'P2Name',
  'BoxAllBall',
  'BoxLBalls',
  'BoxRBalls',
  'HudScore',
] as const

/** Numbers of the scene's sounds for a strong and a weak stroke. */
export const STRONG = 0
const WEAK = 1

/** Azimuth of the end of the table that is closer to the camera. */
export const sideOfCamera = (stage: Ixo['stage']) =>
  stage.getCurCamPos()[0] > stage.getCurCamTgt()[0] ? 0 : Math.PI

/** Looks at the middle of the table, from the end that is closer to the camera. */
export function lookAtTable({ gameEnv: { stage } }: { gameEnv: Pick<Ixo['gameEnv'], 'stage'> }) {
  stage.setTgtCamPos(orbit(TABLE_CENTRE, DISTANCE, sideOfCamera(stage), Math.PI / 3))
  stage.setTgtCamTgt(TABLE_CENTRE)
}

/**
 * The state that plays a stroke, and lets the rules judge it when all balls rest. In an online match, both devices
 * calculate the same stroke and must get the same result. So the simulation starts empty, and all objects are added in
 * a fixed order.
 */
export class stShootRun implements ShotRunState {
  readonly name: string = 'stShootRun'
  shootVO!: ShootVO
  /** Identifies the running shot. Events that come late from an earlier one are ignored. */
  #run: object | null = null
  /** Items that are hidden while the inset view is shown. */
  #covered: Item[] = []
  #insetTimer: Handle = 0
  readonly #speed: SpeedTest

  constructor(readonly ixo: Ixo) {
    this.#speed = new SpeedTest(ixo)
  }

  init() {
    this.#run = null
  }

  enter(_before: GameState | null, shootVO: ShootVO) {
    const { ixo } = this
    const { gameEnv, ixoForm } = ixo
    const { simFeild } = gameEnv
    const run = {}
    this.#run = run
    this.shootVO = shootVO
    ixo.uiGameUI.hideButtons()
    lookAtTable(ixo)
    detachTable(ixo)
    simFeild.setObjMotionOverallCallback(this.OnSimMotion, this)
    simFeild.setObjColideCallback(this.OnObjColide, this)
    const onHit = () => {
      if (this.#run === run) this.#shootCue()
    }
    const strike = () => {
      if (this.#run === run) this.moveCue(onHit)
    }
    ixoForm.setTimeout(shootVO.fastShoot ? SHORT_PAUSE : PAUSE, strike, this)
    this.#showInset()
    this.#markOnline()
  }
  leave(_next: GameState | null) {
    const { ixo } = this
    ixo.uiGameUI.showButtons()
    this.resetGame()
    this.#uncover()
    if (ixo.gameEnv.hintCamHole >= 0) ixo.gameEnv.stage.getExView(0)?.setActive(0)
  }
  resetGame() {
    const { aimObj, simFeild } = this.ixo.gameEnv
    this.#run = null
    aimObj.setColideCallback(null)
    simFeild.setObjColideCallback(null)
    simFeild.setObjMotionOverallCallback(null)
  }

  #markOnline() {
    const { ixo } = this
    const match = ixo.data.game
    const { stAimRP }: Partial<Ixo> = ixo
    const { ixos }: Partial<AppData> = ixo.appEnv.data
    if (match) ixos?.Pool.markGamePrg(match.gameId, match.curRound)
    const live = !match || isRunningLive(match) || match.isSyncGame
    stAimRP?.showSpeedBtn(live ? 0 : 1)
    if (match && live) ixo.gameEnv.game.setUpdateTime(1)
  }

  // -------------------------------------------------------------------------------------------- the stroke

  protected moveCue(onHit: () => void) {
    const { aimObj } = this.ixo.gameEnv
    this.ixo.page.tqz.System.jsGC()
    swingCue(aimObj, onHit)
  }

  #shootCue() {
    const { ixo, shootVO } = this
    const { speed, trq, cuePos, gostVO } = shootVO
    const { gameEnv } = ixo
    gameEnv.aimObj.cueFadeOut(0.1)
    strikeCueBall(ixo, shootVO)
    ixo.gameLogic.logCueShoot(speed, trq, cuePos, gostVO)
    gameEnv.game.playAudio(...this.strokeSound(Math.hypot(speed[0], speed[1])))
    this.#speed.start()
  }
  protected strokeSound(speed: number): [sound: number, volume: number] {
    if (speed > 10) return [STRONG, Math.floor(((speed - 10) * 128) / 15 + 256)]
    return [WEAK, Math.floor((128 * speed) / 10 + 256)]
  }

  // -------------------------------------------------------------------------------------------- inset view

  protected get inset(): Pick<Ixo, 'camBox' | 'camImg'> {
    return this.ixo
  }
  /** Shows the inset view, with the ball that will be hit or the pocket to which it runs. */
  #showInset() {
    const { hintHitBall, hintCamHole } = this.ixo.gameEnv
    if (hintHitBall > 0) this.ixo.gameEnv.hitCamOnBall(0, hintHitBall)
    else if (hintCamHole >= 0) this.ixo.gameEnv.sideCamInHole(0, hintCamHole)
    else return
    this.#bindInset(30)
  }
  #bindInset(ticks: number) {
    const { camBox, camImg } = this.inset
    const view = this.ixo.gameEnv.stage.getExView(0)
    if (!view || !camBox) return
    view.setActive(1)
    view.bind2GraphicImg(camImg ?? null)
    camBox.fadeIn(ticks)
    this.#cover()
  }
  #cover() {
    if (this.#covered.length) return
    const { gameUIBox } = this.ixo
    const found = UNDER_INSET.flatMap(id => gameUIBox.findItemById(id) ?? [])
    this.#covered = found.filter(item => item.getDisplay())
    for (const item of this.#covered) item.fadeOut(10)
  }
  #uncover() {
    for (const item of this.#covered) item.fadeIn(20)
    this.#covered = []
  }
  /** Called when the cue ball has hit a ball. The inset view switches to the pocket, or fades out. */
  #turnInset() {
    const { ixo } = this
    const { gameEnv } = ixo
    const { camBox } = this.inset
    if (gameEnv.hintHitBall <= 0 || !camBox) return
    const run = this.#run
    const pocket = gameEnv.hintCamHole
    gameEnv.hintHitBall = -1
    const later = () => {
      if (this.#run !== run) return
      if (pocket < 0) {
        camBox.fadeOut(30)
        this.#uncover()
      } else {
        gameEnv.sideCamInHole(0, pocket)
        this.#bindInset(5)
      }
    }
    if (pocket >= 0) camBox.fadeOut(15)
    this.#insetTimer = ixo.ixoForm.setFrameout(pocket < 0 ? 30 : 15, later, this)
  }

  // ------------------------------------------------------------------------------------------ simulation events

  OnObjColide(...[a, b]: ContactReport) {
    if (logContact(this.ixo, a, b)) this.#turnInset()
  }

  OnSimMotion(moving: 0 | 1) {
    const { ixo } = this
    const run = this.#run
    if (moving || !run) return
    this.#speed.end()
    ixo.gameEnv.stage.getExView(0)?.setActive(0)
    const { camBox } = this.inset
    // After a soft shot, the inset view has not turned yet.
    ixo.ixoForm.clearTimeout(this.#insetTimer)
    if (camBox?.getDisplay()) camBox.fadeOut(30)
    this.#uncover()
    ixo.page.tqz.DBOut('OnSimMotion')
    const judge = () => {
      if (this.#run !== run) return
      this.#run = null
      this.judge()
    }
    ixo.ixoForm.setFrameout(SETTLE, judge, this)
  }

  protected judge() {
    const { ixo } = this
    const { gameLogic } = ixo
    gameLogic.logSimStoped()
    gameLogic.settleTable()
    const match = ixo.data.game
    if (match) submitRound(ixo, match)
    else ixo.uiGameUI.shotJudged()
  }
}

/** Measures once how fast the game runs on this device. */
class SpeedTest {
  #strokes = 0
  #start: { time: number; timer: number } | null = null
  #done = false

  constructor(readonly ixo: Ixo) {}

  /** Starts a measurement. The first strokes are left out, since much is still being loaded then. */
  start() {
    if (++this.#strokes < 4 || this.#done) return
    this.#start = { time: this.ixo.page.tqz.now(), timer: this.ixo.gameEnv.game.getTimer() }
  }
  end() {
    const { page, gameEnv, appEnv } = this.ixo
    const cpu = page.tqz.System.getProperty('CPUInfo')
    if (!this.#start || !cpu) return
    const { time, timer } = this.#start
    const ms = page.tqz.now() - time
    this.#start = null
    if (ms <= 0) return
    this.#done = true
    const fps = Math.floor(((gameEnv.game.getTimer() - timer) * 1000) / ms)
    const [scrW, scrH] = appEnv.scrSize
    appEnv.createUserFBLogVO('GameSpeed', { cpu, fps, scrW, scrH })
  }
}

export default (ixo: Ixo) => ixo.addState('stShootRun', new stShootRun(ixo))
