import type { Placed } from '#host/scene/types.ts'
import { lgc8Ball } from '../eightBall/lgc_8ball.ts'
import type { Ixo } from '../ixo.ts'

/** Where the ring lies to which the player carries the cue ball in a lesson. */
export const CUE_SPOT = [45, 45] as const
/** The group of a player who has only the 8 left. */
const BLACK = 2

/** 8-ball on the tables of the tutorials. */
class lgcDemo extends lgc8Ball {
  override readonly name = 'lgcDemo'
  cueMark: Placed | null = null

  /** Lays out the first table: the cue ball, the 8, and a ring on the cloth. */
  override initDemo() {
    const { ballSet, ballRadius, gameEnv } = this
    ballSet.putBall(0, [50, 50, ballRadius], false)
    ballSet.putBall(8, [40, 45, ballRadius])
    this.cueMark = this.stage.addLargeObj(gameEnv.defBallMark, [...CUE_SPOT, 0.15], 0)
    this.cueMark.setColor([1, 1, 1, 0.75])
    return super.initDemo()
  }
  /** Makes the 8 the ball to play at, since every lesson asks for a shot at it. */
  playAtBlack() {
    this.curState = this.st_hitBall
    for (const player of this.players) player.setBallType(BLACK)
    this.curHitType = BLACK
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcDemo: lgcDemo
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcDemo', new lgcDemo(ixo))
