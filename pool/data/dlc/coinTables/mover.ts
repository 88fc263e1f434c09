import type { CoinLayout } from '../coinLayout.ts'
import { circling, coinItems, fence, swinging, walking } from './table.ts'

// biome-ignore format: one coin a line
const movers = [
  walking([[50, 42.5], [50, 57.5], [37, 50]], 0.1, [50, 50]),
  circling([47, 51.5], 2, Math.PI, -0.02, [0, Math.PI]),
  swinging([47, 57.5], [53, 57.5]),
].map(coin => ({ ...coin, mover: coin.mover && { ...coin.mover, track: 3 } }))

/** A sample of each kind of moving coin, and a laser fence. It has no cue ball, so it cannot be played. */
export const mover: CoinLayout = {
  limitGemNum: 0,
  balls: [],
  coins: coinItems([], { movers }),
  eWalls: fence([50, 48], [50, 52]),
}
