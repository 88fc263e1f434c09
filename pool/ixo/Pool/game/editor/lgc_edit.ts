import type { Quat, V3 } from '#host/scene/types.ts'
import { faultOfLayout, MAX_ITEMS } from '#pool/data/dlc/coinLayout.ts'
import { lgc8Ball } from '../eightBall/lgc_8ball.ts'
import type { Ixo } from '../ixo.ts'
import type { Shot } from '../rules/pool.ts'
import { type Ball, type HitType, onTable } from '../rules/types.ts'
import { type CoinDesign, EditCoins, moverOf, UPRIGHT, withMover } from './editCoins.ts'
import { checkLayout, type LayoutForm, type LayoutRecord } from './layoutFile.ts'

/** A ball that a test shot has potted stays a ball of the layout, below the table. */
export const hasFallen = (ball: Ball) => ball.getPos()[2] < 0

/** The rules of the pool editor: 8-ball, on a table that is built by hand and saved as a layout. */
export class lgcEdit extends lgc8Ball implements LayoutForm {
  readonly coinNum: number = 48
  /** A stage plays only this many coins, the first of its list; the file keeps them all. */
  readonly playedCoins: number = MAX_ITEMS
  readonly ballKey: LayoutForm['ballKey'] = 'ballId'
  readonly rotKey: LayoutForm['rotKey'] = 'rotq'
  /** Stages of this game need a rotation with every ball. */
  protected readonly needsRot: boolean = false
  readonly editCoins: EditCoins = new EditCoins(this)
  /** The file's entries for the loaded balls, by number. */
  readonly #sources = new Map<number, LayoutRecord>()

  ballAt(n: number) {
    const ball = this.balls[n]
    return onTable(ball) ? ball : null
  }
  unplayedCoins() {
    return this.editCoins.all().slice(this.playedCoins)
  }
  /** Moves a ball without checking whether there is room. */
  moveBall(ball: Ball, [x, y]: V3) {
    const pos = [x, y, this.ballRadius]
    if (!hasFallen(ball)) return ball.resetPose(pos)
    this.ballSet.delEditBall(ball.ballIdx)
    this.ballSet.putBall(ball.ballIdx, pos, false)
  }
  /** Whether the ball would be clear of the other balls and the cushions there. */
  fits(ball: Ball, [x, y]: V3) {
    const { CueBall, DynamicObj, Static } = this.gameEnv.cldGrp
    ball.startTest()
    const overlaps = ball.posTest([x, y, this.ballRadius], DynamicObj, CueBall | DynamicObj | Static)
    ball.endTest()
    return !overlaps
  }
  override delEditBall(n: number) {
    super.delEditBall(n)
    this.#sources.delete(n)
  }
  override clearBalls() {
    super.clearBalls()
    this.#sources.clear()
  }
  /** Adds a plain coin that stands still. */
  override addEditCoin(slot: number, x: number, y: number) {
    return this.editCoins.put(slot, this.#plainCoin([x, y]))
  }
  #plainCoin([x, y]: V3): CoinDesign {
    return { coinType: 'coin', savePos: [x, y, this.ballRadius], movers: {}, curMover: '' }
  }

  // -------------------------------------------------------------------------------------------------- layouts

  /** Adds `balls` and `coins` to the record. Loaded entries keep the fields that the editor does not know. */
  override saveStateToVO(vo: object) {
    const { ballKey, rotKey, ballRadius } = this
    const entry = (id: LayoutRecord, [x, y]: V3, rot: Quat, source?: LayoutRecord) => {
      const needsRot = this.needsRot || !source || rotKey in source || rot.some((n, i) => n !== UPRIGHT[i])
      return { ...id, ...source, pos: [x, y, ballRadius], ...(needsRot && { [rotKey]: rot }) }
    }
    const balls = this.balls.filter(onTable).map(ball => {
      const [pos, rot]: number[][] = [[], []]
      ball.getSimPoseState(pos, rot)
      return entry({ [ballKey]: ball.ballIdx }, pos, rot, this.#sources.get(ball.ballIdx))
    })
    const coins = this.editCoins.all().map(({ coinIdx, design }) => {
      const { coinType, savePos, source } = design
      const mover = moverOf(design)
      return {
        ...entry({ coinId: coinIdx }, savePos, UPRIGHT, source),
        ...(source?.[rotKey] !== undefined && { [rotKey]: source[rotKey] }),
        ...(coinType !== 'coin' && { [coinType]: 1 }),
        ...(mover && { mover }),
      }
    })
    Object.assign(vo, { balls, coins })
  }
  /** Adds the fields without which a stage of this game cannot be played. */
  fillDefaults(_record: LayoutRecord) {}
  /** Why a stage would refuse the record; "" when it can play it. */
  faultOfStage(record: LayoutRecord) {
    return faultOfLayout(record)
  }

  /** Throws a `CheckError` before it changes anything. */
  override loadStateFmVO(vo: object) {
    const { balls, coins } = checkLayout(vo, this)
    this.clearBalls()
    for (const { slot, pos, rot, source } of balls) {
      this.addEditBall(slot, pos[0], pos[1], rot)
      this.#sources.set(slot, source)
    }
    for (const { slot, pos, mover, source } of coins) {
      const { bomb, block, mover: _, ...rest } = source
      const coinType = bomb ? 'bomb' : block ? 'block' : 'coin'
      this.editCoins.put(slot, withMover({ ...this.#plainCoin(pos), coinType, source: rest }, mover))
    }
  }

  // ------------------------------------------------------------------------------------- searches and judging

  override getTgtHitBalls(type: HitType) {
    return this.getTgtBalls(type).filter(n => {
      const ball = this.ballAt(n)
      return ball && !hasFallen(ball)
    })
  }
  override getTgtDropBalls(type: HitType) {
    return this.getTgtHitBalls(type)
  }
  protected override forgetCushions() {}
  /** A shot that hits no ball ends the choice of groups, too. */
  protected override judgeOpen(shot: Shot) {
    if (shot.legal && shot.firstHit < 0) this.curState = this.st_hitBall
    return super.judgeOpen(shot)
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcEdit: lgcEdit
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcEdit', new lgcEdit(ixo))
