/*
 * Checks that the balls of each 147 layout do not overlap and that its stored line scores 147,
 * then that an unlisted position opens with nothing scored; one table serves all tests.
 */
import { expect, test } from 'vitest'
import { UNLISTED_POSITIONS } from '#pool/data/dlc/legacy/unlistedPosition.ts'
import { checkPosition } from '#pool/ixo/Pool/game/snooker/position.ts'
import { BALL_SIZE } from '#pool/ixo/Pool/game/snooker/table.ts'
import { open147Table } from './fixture.ts'
import { LAYOUTS, playLine } from './lines.ts'

const table = await open147Table()

// After a change to physics or layouts: `npm run solve:147`.
test.each(Object.keys(LAYOUTS))('%s can be cleared for 147', code => {
  const { balls } = checkPosition(LAYOUTS[code], code)
  // Each ball is paired only with those before it, so three balls give three distances and none is
  // measured against itself.
  const gaps = balls.flatMap(({ pos: [x, y] }, i) =>
    balls.slice(0, i).map(({ pos }) => Math.hypot(pos[0] - x, pos[1] - y)),
  )
  expect(Math.min(...gaps)).toBeGreaterThanOrEqual(BALL_SIZE)
  expect(playLine(table, code)).toBe(147)
})

test('the unlisted position opens with all points still to make', () => {
  const { logic } = table
  table.lay(checkPosition(UNLISTED_POSITIONS['147_15_001'], ''))
  expect([logic.playerScores[0], logic.getScoreLeft(), logic.undoCount]).toEqual([0, 147, 5])
})
