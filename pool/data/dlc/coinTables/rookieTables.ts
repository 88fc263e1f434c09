import { manyBalls } from './manyBalls.ts'
import { obstacles } from './obstacles.ts'
import { oneBall } from './oneBall.ts'
import { spin } from './spin.ts'
import type { Tables } from './table.ts'
import { threeBalls } from './threeBalls.ts'
import { twoBalls } from './twoBalls.ts'

/** All families but the trick shots. A few of their tables serve only as the source of an advanced copy. */
export const rookieTables: Tables = {
  ...oneBall,
  ...twoBalls,
  ...threeBalls,
  ...manyBalls,
  ...spin,
  ...obstacles,
}
