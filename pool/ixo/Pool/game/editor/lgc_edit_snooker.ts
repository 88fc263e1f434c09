import type { Quat, V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import { rackReds } from '../rules/racks.ts'
import { errorOf } from '../rules/roundCheck.ts'
import { checkPosition } from '../snooker/position.ts'
import { BALL_SIZE, BLACK, COLOURS, D, isColour, On, PINK, snookerDefOf, spotOf } from '../snooker/table.ts'
import type { LayoutRecord } from './layoutFile.ts'
import { lgcEdit } from './lgc_edit.ts'

/** The rules of the snooker editor. The computer's groups stay those of pool, so it aims at reds only. */
export class lgcEditSnooker extends lgcEdit {
  override readonly ballNum = BLACK + 1
  override readonly coinNum = 16
  override readonly playedCoins = 0
  override readonly ballSize = BALL_SIZE
  override readonly ballRadius = 0.39
  override readonly ballKey = 'idx'
  override readonly rotKey = 'rot'
  protected override readonly needsRot = true
  /** Where each colour was put on the table. */
  readonly initPos = new Map<number, V3>()

  override defOf(ball: number) {
    return snookerDefOf(ball)
  }
  override addEditBall(n: number, x: number, y: number, rot?: Quat | null) {
    if (isColour(n)) this.initPos.set(n, [x, y, this.ballRadius])
    return super.addEditBall(n, x, y, rot)
  }

  override initGame() {
    super.initGame()
    this.initColorBall()
  }
  /** Puts the colours on their spots, and the cue ball into the D. */
  initColorBall() {
    this.#initBalls(COLOURS)
  }
  /** Like `initColorBall`, with the first six reds in place of the colours. Uncalled. */
  initRedBall() {
    this.#initBalls(COLOURS.map((_, i) => i + 1))
  }
  #initBalls(numbers: readonly number[]) {
    this.#spotBalls(numbers, new this.page.tqz.TQZRandom(0))
    this.addEditBall(0, D.brown[0] - 0.2 - this.random(), 48.2)
  }
  /** Places no ball: a reset leaves the table empty. */
  override initEdit() {
    return this.beginFreely()
  }
  protected override rack(random: TQZRandom) {
    for (const { ball, x, y } of this.#spotBalls(COLOURS, random)) this.addEditBall(ball, x, y)
    this.beginStage({})
  }
  /** Puts six balls on the colours' spots. The pink's lies at the apex of a rack, whose balls are returned. */
  #spotBalls(numbers: readonly number[], random: TQZRandom) {
    const { balls, apex } = rackReds(random, spotOf(PINK)[0])
    for (const [i, colour] of COLOURS.entries()) {
      const [x, y] = spotOf(colour)
      this.addEditBall(numbers[i], colour === PINK ? apex - BALL_SIZE : x, y)
    }
    return balls
  }

  override fillDefaults(record: LayoutRecord) {
    record.hitBallType ||= [-1, -1]
    record.playerScores ||= [0, 0]
    record.maxCueScore ||= [0, 0]
    record.lgcState ||= On.red
    record.limitGemNum ||= 100
  }
  override faultOfStage(record: LayoutRecord) {
    return errorOf(checkPosition, record)
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcEditSnooker: lgcEditSnooker
  }
}
export default (ixo: Ixo) => {
  ixo.addLogic('lgcEditSnooker', new lgcEditSnooker(ixo))
}
