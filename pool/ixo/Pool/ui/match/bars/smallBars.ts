import { ballIcon, ballImage } from './ballBars.ts'
import { PoolBars } from './poolBars.ts'

const BALL = 24

/** The ball bars of pool with smaller icons. */
export class SmallBars extends PoolBars {
  protected override readonly step = BALL
  override cssBall(pos: readonly number[], ball: number) {
    return ballIcon(BALL, pos, ballImage(ball), 'ixo/Pool/images/gm.spl')
  }
}
