import { mirrored, oneShot, row, type Tables } from './table.ts'

// biome-ignore format: one stage a line
export const puzzles: Tables = {
  m_1_002: oneShot([42.5, 50], [[58.166187, 49.951424], [58.95, 49.16]], [], { bombs: [...row([50, 44], [50, 48], 3), ...row([50, 52.5], [50, 56.5], 3)] }),
  m_1_007: oneShot([49, 50], mirrored([55, 50.56], [55.93, 51.17]), []),
}
