import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { pushLogicOf } from '../../game/push/pushLogic.ts'
import { LIVE_POINTS } from '../../game/story/miniGameStage.ts'
import { TURN_GLIDE } from '../aim/camera.ts'
import { placeLimits, randomCueSpot } from '../aim/placing.ts'
import { miniGameOf, type PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { logContact } from '../shot/contacts.ts'

const PRESS = 0
/** Height above the touched point at which the bolt starts, in table units. */
const BOLT_HEIGHT = 3

/** Base of the states in which a bolt pushes the cue ball. The same state stays current for the whole game. */
export abstract class PushState implements GameState<PlayEnterVO> {
  abstract readonly name: string
  /** Set by `init`. */
  uiBox!: Item

  constructor(readonly ixo: Ixo) {}

  protected get logic() {
    return pushLogicOf(this.ixo)
  }
  /** The items that this state adds to the HUD. */
  protected abstract items(): ItemDesc[]

  init() {
    const box = { id: 'UICntBox', w: 'FW', h: 'FH', display: 0, children: this.items() } as const
    this.uiBox = this.ixo.gameUIBox.appendNewChild(box)
  }
  enter(_before: GameState | null, vo: PlayEnterVO) {
    const { ixo } = this
    const { stage, simFeild, game } = ixo.gameEnv
    stage.getTouchBox().setOnGndEvent(this.OnGndTouch, this)
    simFeild.setObjColideCallback((a, b) => void logContact(ixo, a, b), this)
    this.uiBox.setDisplay(1)
    game.setUpdateTime(1)
    ixo.uiGameUI.startClock()
    if (vo.pickUp) this.logic.cueBall.resetPose(randomCueSpot(this.logic, placeLimits(vo)))
    this.resetCam()
  }
  leave() {
    const { gameEnv, uiGameUI } = this.ixo
    gameEnv.stage.getTouchBox().setOnGndEvent(null)
    gameEnv.simFeild.setObjColideCallback(null)
    this.uiBox.setDisplay(0)
    uiGameUI.pauseClock()
  }
  /** Lets the camera follow the cue ball. */
  resetCam() {
    const { stage } = this.ixo.gameEnv
    stage.setCamSpring(TURN_GLIDE)
    stage.setTraceObj(this.logic.cueBall)
  }

  OnGndTouch(msg: number, x: number, y: number): 0 | 1 {
    if (msg !== PRESS) return 0
    this.strike([x, y, BOLT_HEIGHT])
    return 1
  }
  protected strike(from: V3) {
    if (this.logic.pushCue(from)) miniGameOf(this.ixo).addScore(LIVE_POINTS.push)
  }
}
