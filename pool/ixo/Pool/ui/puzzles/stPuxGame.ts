import type { Ixo } from '../../game/ixo.ts'
import { FieldState, Touch } from './fieldState.ts'

/** The state of the pop-grid game. Each press on a ball starts or continues a chain. */
class stPuxGame extends FieldState {
  readonly name = 'stPuxGame'
  /** Balls are popping, or the grid is being filled up again. */
  #isPopping = false

  protected get logic() {
    return this.ixo.lgcPux
  }

  override enter() {
    super.enter()
    this.logic.puxUI = this
    this.logic.puzMap.setOnGndEvent(this.OnPuzEvent, this)
    this.#isPopping = false
  }
  /** Called before the grid handles a touch. 0 lets it do so. */
  OnPuzEvent(msg: number, x: number, y: number) {
    if (msg === Touch.press) this.ixo.page.tqz.DBOut(`Grid touched at ${x.toFixed(1)}, ${y.toFixed(1)}`)
    return 0
  }
  OnGndTouch(msg: number, x: number, y: number) {
    if (this.#isPopping || msg !== Touch.press) return
    const ball = this.logic.puzMap.getBallAtPos(x, y)
    if (ball) this.#isPopping = !!this.logic.popBall(ball)
  }
  OnGridFill() {
    this.#isPopping = false
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stPuxGame: stPuxGame
  }
}
export default (ixo: Ixo) => ixo.addState('stPuxGame', new stPuxGame(ixo))
