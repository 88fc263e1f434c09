import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { GMXS } from '#pool/ui/css/style.ts'
import type { TopBox } from '../box.ts'

/** Shows which balls are still on the table, under the players' pictures. */
export interface BallBars {
  /** Updates the bars at the start of each round. */
  show(): void
  /** Dims a ball as soon as it is potted, while others may still be moving. */
  ballDroped(ball: number): void
  /** Updates the bars after the last shot of the game. */
  showFinal(): void
  /** The icon of a ball. The list of rounds uses it, too. */
  cssBall(pos: readonly number[], ball: number): ItemDesc
}
/** The items that contain the ball bars. */
export interface BarItems {
  boxAllBall: Item
  boxLBalls: Item
  boxRBalls: Item
  topBox: Pick<TopBox, 'hudScore' | 'txtScore1' | 'txtScore2' | 'txtSubScore1' | 'txtSubScore2'>
}

declare module '#pool/ixo/Pool/game/ixo.ts' {
  interface Ixo {
    /** Only set by modes that do not have the ball bars of pool. */
    createBallBars?(items: BarItems): BallBars
  }
}

const BRIGHT: Color = [1, 1, 1, 1]
/** For a ball that has been potted, or that is not on yet. */
const DIM: Color = [0.3, 0.3, 0.3, 1]

export const isWide = ({ appEnv }: Ixo) => appEnv.scrSize[0] > 720

export const ballIcon = (size: number, pos: readonly number[], image: string, spl = GMXS): ItemDesc => ({
  type: 'icon',
  pos,
  w: size,
  h: size,
  anchor_h: 1,
  anchor_v: 1,
  ui_event: 0,
  obj: { type: 'image', spl, image },
})
export const dim = (ball: Item | undefined, on: unknown) => ball?.setColor(on ? DIM : BRIGHT)

export const ballImage = (ball: number) => `img_ball_${String(ball).padStart(2, '0')}`
