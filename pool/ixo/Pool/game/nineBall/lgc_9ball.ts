/*
 * Supplies the rules of 9-ball to the shared pool logic: the rack, the balls to play at, fouls and
 * the end of a game. `curHitBall` links them: it is looked up when a turn begins and again after
 * each shot. Judgements compare a shot's first contact with this stored number, not with the balls
 * still lying there.
 */
import type { TQZRandom } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import { PoolLogic, type Shot, type SoloBadge } from '../rules/pool.ts'
import { rack9Ball } from '../rules/racks.ts'
import type { Points } from '../rules/score.ts'
import { type HitType, onTable, type RndVO } from '../rules/types.ts'

const ALL = [1, 2, 3, 4, 5, 6, 7, 8, 9]

/** 9-ball: the lowest ball must be met first, any ball may fall, and who pots the 9 wins. */
export class lgc9Ball extends PoolLogic {
  readonly name: string = 'lgc9Ball'
  /**
   * The cue ball, number 0, counts too.
   */
  readonly ballNum = 10
  protected readonly fullTypes = [8, 0, 1]
  protected override readonly randomSteps = 65536
  protected override readonly markHeight = 0.08
  protected override readonly breakPlace: Partial<RndVO> = { tabMaxX: 42, showLine: 1 }
  protected readonly lastBall = 9
  protected readonly wrongPocket = '9球错袋'
  protected readonly soloBadge: SoloBadge = 'winSolo9Ball'
  protected readonly points: Points = { bank: 20, pass: 20, fast: () => 1, stop: 1 }

  /**
   * The first entry is a start value; `rack` overwrites it with the drawn apex.
   */
  readonly ballsPos = [58, 50, 1]
  /** The lowest ball when the shot began: it must be met first. */
  curHitBall = 1

  readonly st_break = 0
  readonly st_hitBall = 1

  protected override newBages() {
    const [own, other] = super.newBages()
    return [{ ...own, winSolo9Ball: 0, shortCut: 0 }, other]
  }

  protected rack(random: TQZRandom) {
    const { balls, apex } = rack9Ball(random, this.randomSteps)
    this.ballsPos[0] = apex
    this.page.tqz.DBOut(`Rnd-Pos: ${apex}`)
    for (const { ball, x, y } of balls) this.ballSet.putBall(ball, [x, y, this.ballRadius], ball > 0)
    this.curState = this.st_break
    for (const player of this.players) player.setBallType(-1)
  }
  protected beginStage() {
    this.curState = this.st_hitBall
  }
  protected override begin(more?: Partial<RndVO>) {
    this.#findHitBall()
    return super.begin(more)
  }

  // -------------------------------------------------------------------------------------------- balls to play at

  #onTable() {
    return ALL.filter(ball => onTable(this.balls[ball]))
  }
  /**
   * With 3, 5 and 9 left this gives 3. An empty table gives 0, which `isLegalHitBall` refuses.
   */
  #findHitBall() {
    this.curHitBall = this.#onTable()[0] ?? 0
  }

  isLegalHitBall(_type: HitType, ball: number) {
    return ball > 0 && ball === this.curHitBall ? 1 : 0
  }
  isLegalDropBall(_type: HitType, ball: number) {
    return ball > 0 ? 1 : 0
  }

  /**
   * Falls back to a copy of the full set, so a caller cannot change `ALL`.
   */
  getTgtBalls(_type: HitType) {
    const lowest = this.getTgtHitBalls()
    return lowest.length ? lowest : [...ALL]
  }
  getTgtHitBalls() {
    return this.#onTable().slice(0, 1)
  }
  /**
   * Highest first: 2, 5 and 9 left give 9, 5, 2. Reversing in place is harmless, as the filter
   * made a new array.
   */
  getTgtDropBalls() {
    return this.#onTable().reverse()
  }
  protected override markedBalls() {
    return this.curState === this.st_hitBall ? this.getTgtHitBalls() : []
  }

  protected override typeOf(ball: number) {
    return ball === this.lastBall ? 2 : 0
  }
  /** When only the 9 is left, both players play at it. */
  protected playsAt() {
    return true
  }

  // -------------------------------------------------------------------------------------------------- judgement

  /** A 9 that jumps off the table returns. */
  override comesBack(ball: number, potted: boolean) {
    return ball === this.lastBall && !potted
  }

  protected lossBy({ firstHit }: Shot) {
    return firstHit === this.curHitBall ? null : '白球撞错'
  }
  /**
   * 1 if the 9 was won by way of a lower ball, 0 if it was met directly.
   */
  protected override userWon({ firstHit }: Shot) {
    this.playerBages[0].shortCut = firstHit === this.lastBall ? 0 : 1
  }

  /**
   * A miss also fulfils the second test, so its own reason stands first. The result tells whether
   * a ball fell, whatever the fouls.
   */
  protected judge(shot: Shot): boolean {
    const { firstHit, firstDrop, cushions } = shot
    this.checkFouls(
      shot,
      [firstHit < 0, '白球打空'],
      [firstHit !== this.curHitBall, '白球撞错'],
      [firstDrop < 0 && !cushions, '力度太轻2'],
    )
    this.curState = this.st_hitBall
    return firstDrop >= 0
  }

  /**
   * The lookup comes last, so the inherited steps still see the ball this shot had to meet.
   */
  protected override afterShot(shot: Shot) {
    super.afterShot(shot)
    this.#findHitBall()
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgc9Ball: lgc9Ball
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgc9Ball', new lgc9Ball(ixo))
