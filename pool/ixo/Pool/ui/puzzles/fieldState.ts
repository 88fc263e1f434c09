import type { GameState, Ixo } from '../../game/ixo.ts'
import type { FieldListener, FieldLogic } from '../../game/puzzles/fieldLogic.ts'
import { FIELD_VIEW } from '../../game/puzzles/fieldScene.ts'
import { miniGameOf, type PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { showAwards } from './awards.ts'
import { MapEditor } from './mapEditor.ts'

export const Touch = { press: 0, move: 1, release: 2 } as const

/** Base of the play states on the ball field: camera, clock, pop-ups, and the map editor in place of the game. */
export abstract class FieldState implements GameState<PlayEnterVO>, FieldListener {
  abstract readonly name: string
  /** Only in a stage that is being edited. */
  editor: MapEditor | null = null

  constructor(readonly ixo: Ixo) {}

  protected abstract get logic(): FieldLogic
  /** A touch of the table in the game. */
  abstract OnGndTouch(msg: number, x: number, y: number): void

  init() {
    if (miniGameOf(this.ixo).startVO.isEdit) this.editor = new MapEditor(this.ixo)
  }
  enter() {
    const { stage, game } = this.ixo.gameEnv
    stage.getTouchBox().setOnGndEvent(this.#touched, this)
    this.editor?.uiBox.setDisplay(1)
    game.setUpdateTime(1)
    this.ixo.uiGameUI.startClock()
    this.resetCam()
  }
  leave() {
    this.ixo.gameEnv.stage.getTouchBox().setOnGndEvent(null)
    this.editor?.uiBox.setDisplay(0)
    this.ixo.uiGameUI.pauseClock()
  }
  /** Takes every touch, so that none moves an AR camera. */
  #touched(msg: number, x: number, y: number) {
    if (!this.editor) this.OnGndTouch(msg, x, y)
    else if (msg === Touch.press) this.editor.OnEditTouch(x, y)
    return 1
  }

  resetCam() {
    const { stage } = this.ixo.gameEnv
    stage.setTgtCamPos(FIELD_VIEW.pos)
    stage.setTgtCamTgt(FIELD_VIEW.at)
  }

  OnBallPutInMap() {
    const { curCombo, shootScore, shootCoin } = this.logic
    showAwards(this.ixo, curCombo, shootScore, shootCoin)
  }
}
