import type { Color, Item, ItemDesc } from '#host/hud/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { GMXS } from '#pool/ui/css/style.ts'
import type { TopBox } from '../box.ts'

/** Shows which balls are still on the table, under the players' pictures. */
export interface BallBars {
  /** At the start of each round. */
  show(): void
  /** Dims a ball at once, while the others still run. */
  ballDroped(ball: number): void
  /** After the last shot of the game. */
  showFinal(): void
  /** The icon of a ball by its number, also for the list of rounds. */
  cssBall(pos: readonly number[], ball: number): ItemDesc
}
/** The items that ball bars fill. */
export interface BarItems {
  boxAllBall: Item
  boxLBalls: Item
  boxRBalls: Item
  topBox: Pick<TopBox, 'hudScore' | 'txtScore1' | 'txtScore2' | 'txtSubScore1' | 'txtSubScore2'>
}

declare module '#pool/ixo/Pool/game/ixo.ts' {
  interface Ixo {
    /** Set by modes whose bars are not those of pool. */
    createBallBars?(items: BarItems): BallBars
  }
}

const BRIGHT: Color = [1, 1, 1, 1]
/** In a pocket, or not due yet. */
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
