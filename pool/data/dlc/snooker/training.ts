/*
 * Describes practice positions as ball coordinates and hands each to `layout`, which puts unnamed
 * colours on their spots, numbers the balls and fills in the remaining settings. A stage states
 * only what differs from those defaults, such as another ball to aim at or a tip to show. The keys
 * double as stage codes, and their order here carries over to whatever lists them.
 */
import type { SnookerLayout } from '#pool/ixo/Pool/game/snooker/position.ts'
import { On } from '#pool/ixo/Pool/game/snooker/table.ts'
import { type Balls, layout } from './layout.ts'

/**
 * The options come last, so a stage can replace the 100 undos, and `layout` spreads the result
 * over its own defaults in the same way. A key that is present but undefined still overwrites:
 * `aimBall: undefined` in the fourth tutorial removes the default of 1, which leaving the key out
 * would keep.
 */
const stage = (balls: Balls, options?: Partial<SnookerLayout>) =>
  layout(balls, { undoCount: 100, ...options })
/**
 * An empty string makes `place` return no ball, while a colour left out would lie on its spot.
 * Here pink and black remain; the first two tutorials empty pink as well, so black is the only
 * ball besides the cue ball. Without reds, `layout` starts these stages with the colours in order.
 */
const FROM_PINK = { yellow: '', green: '', brown: '', blue: '' }
/**
 * Five reds 3.25 apart at x = 60, and a sixth at 53,50. Reds are numbered from 1 in the order
 * written, so the two that a stage appends become 7 and 8, and its `aimBall: 8` means the last
 * one. Adding or removing a point here would shift that aim.
 */
const COLUMN_AT_60 = '60,43.5 60,46.75 60,50 60,53.25 60,56.5 53,50'

/** The training positions in the order of play: four tutorials with a hint each, then more and more reds. */
export const TRAINING: Readonly<Record<string, SnookerLayout>> = {
  snooker_147_tutorial_001: stage({ cue: '62.54,51.5', ...FROM_PINK, pink: '' }, { dragPowerTip: 1 }),
  snooker_147_tutorial_002: stage(
    { cue: '54.5,46.5', ...FROM_PINK, pink: '', black: '60,50' },
    { aimTip: 1 },
  ),
  snooker_147_tutorial_003: stage({ cue: '49.5,49', ...FROM_PINK }, { accTip: 1 }),
  snooker_147_tutorial_004: stage(
    { cue: '44.25,50' },
    { aimBall: undefined, aimAng: 0.7812202598694489, spinTip: 1 },
  ),
  snooker_147_001: stage({ cue: '62,54.7', reds: '63,55.5' }),
  snooker_147_021: stage({ cue: '45,50', reds: '65.5,57 50,57' }, { aimBall: 2 }),
  snooker_147_002: stage({ cue: '52.5,50', reds: '63,55.5 63,45' }, { aimBall: 2 }),
  snooker_147_003: stage({ cue: '40.4,42.5', reds: '53,50 58.5,53 58.5,47' }, { aimBall: 3 }),
  snooker_147_022: stage({ cue: '56.3,48', reds: '59.5,46 59.5,48 59.5,52 59.5,54' }),
  snooker_147_004: stage({ cue: '40.4,52', reds: '51.2,55 51.2,45 61.5,55 61.5,45' }),
  snooker_147_023: stage({ cue: '60,50', reds: '56.3,44.5 56.3,48.1 56.3,51.8 56.3,55.5 53,50' }),
  snooker_147_005: stage({ cue: '43,50', reds: '56.5,53 56.5,47 53,50 59.6,50 65.5,50' }),
  snooker_147_006: stage({ cue: '40.4,56', reds: '53.3,50 58.5,48 58.5,52 60.5,54 60.5,46' }, { aimBall: 4 }),
  snooker_147_007: stage({ cue: '43.5,50', reds: '56.3,54 56.3,46 60,48 60,52 65.5,50' }),
  // A hexagon around the pink.
  snooker_147_009: stage({ cue: '34.5,50', reds: '57.8,52.6 54.8,52.6 53.3,50 54.8,47.4 57.8,47.4 59.3,50' }),
  snooker_147_010: stage({ cue: '53,50', reds: '59.5,53.5 57,55 54.5,52.5 54.5,47.5 57,45 59.5,46.5 59,50' }),
  snooker_147_011: stage({ cue: '60,50', reds: '61,52 59,52 57,52 55,52 61,48 59,48 57,48 55,48' }),
  // A V that opens towards the black.
  snooker_147_024: stage({
    cue: '60.5,50',
    reds: '60.5,54.5 58,53 55.5,51.5 53,50 55.5,48.5 58,47 60.5,45.5',
  }),
  snooker_147_012: stage({
    cue: '63.5,54',
    reds: '65.5,47.5 59.2,50 60,49.55 60,50.45 60.8,49.1 60.8,50 60.8,50.9',
  }),
  snooker_147_025: stage({ cue: '44,50', reds: `${COLUMN_AT_60} 50,43 50,57` }, { aimBall: 8 }),
  snooker_147_008: stage({ cue: '42.5,50', reds: '53.3,53 53.3,47 56.3,56 56.3,44' }),
  snooker_147_013: stage({
    cue: '59,50',
    reds: '61.5,51 60.5,52 59.5,53 58.5,54 61.5,49 60.5,48 59.5,47 58.5,46',
  }),
  snooker_147_014: stage({ cue: '44,50', reds: `${COLUMN_AT_60} 56.3,46.5 56.3,53.5` }, { aimBall: 8 }),
  // A ring around the cue ball.
  snooker_147_015: stage({
    cue: '59.5,50',
    reds: '61.7,50 61.2,48.5 59.7,48 58.2,48.5 57.7,50 58.2,51.5 59.7,52 61.2,51.5',
  }),
  snooker_147_016: stage(
    {
      cue: '59.5,47',
      reds: '57.5,50 61.5,50 58.5,50.5 58.5,49.5 60.5,50.5 60.5,49.5 59.5,50 59.5,51 59.5,49',
    },
    { lgcState: On.anyColour, aimBall: 15 },
  ),
  snooker_147_017: stage({
    cue: '62.5,53',
    reds: '64,56 53,50 60,50 59,50 61,50 59.5,49.1 60.5,49.1 59.5,50.9 60.5,50.9',
    black: '57.5,54',
  }),
  // Two crosses.
  snooker_147_018: stage({
    cue: '65,46.5',
    reds: '60,45.5 60,47 60,48.5 58.5,47 61.5,47 60,51.5 60,53 60,54.5 58.5,53 61.5,53',
  }),
  snooker_147_026: stage({
    cue: '53,50',
    reds: '56.8,48.5 57.3,47 57.8,45.5 56.8,51.5 57.3,53 57.8,54.5 45.5,50',
  }),
  snooker_147_019: stage({
    cue: '62,47.5',
    reds: '63.5,46 58,50 59,50 60,50 61,50 60,49 60,51 52.5,50 53.5,50 45,50 46,50',
  }),
  snooker_147_020: stage({
    cue: '60,46.4',
    reds: '61.5,50 60.25,50 59,50 57.75,50 55,50 53.75,50 52.5,50 51.25,50 48.7,50 47.6,50 46.5,50 64.5,50',
  }),
}
