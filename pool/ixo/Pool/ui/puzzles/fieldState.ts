import type { GameState, Ixo } from '../../game/ixo.ts'
import type { FieldListener, FieldLogic } from '../../game/puzzles/fieldLogic.ts'
import { FIELD_VIEW } from '../../game/puzzles/fieldScene.ts'
import { miniGameOf, type PlayEnterVO } from '../miniGame/miniGameScreen.ts'
import { showAwards } from './awards.ts'
import { MapEditor } from './mapEditor.ts'

export const Touch = { press: 0, move: 1, release: 2 } as const

/** Base of the states on the ball field, with camera, clock and pop-ups. The map editor can take the game's place. */
export abstract class FieldState implements GameState<PlayEnterVO>, FieldListener {
  abstract readonly name: string
  /** Only set while a stage is being edited. */
  editor: MapEditor | null = null

  constructor(readonly ixo: Ixo) {}

  protected abstract get logic(): FieldLogic
  /** Handles a touch of the table during the game. */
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
  /** Handles all touches, so that none moves the AR camera. */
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
