/*
 * Replays the stored line of each stage that has a solver, grouped by campaign, and holds the list
 * of flawed lines to the known ones. The last test adds one aiming lock at a time to show that a
 * line which breaks it no longer wins.
 */
import { expect, test } from 'vitest'
import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import { isWon, listStages } from './stages.ts'

const stages = (await listStages()).filter(({ solver }) => solver)
/** Stages with a known flaw. Their layout is fixed, and no better line is known. */
const FLAWED = { s_1_003: 'aim' }

test.each([...new Set(stages.map(({ campaign }) => campaign))])(
  'the stored lines win every stage of %s (else: npm run solve)',
  name => {
    const lost = stages.filter(stage => stage.campaign === name && !isWon(stage))
    expect(lost.map(({ code }) => code)).toEqual([])
  },
  120_000,
)

test('lines take all coins and leave room for a hand', () => {
  const flaws = stages.flatMap(({ code, line }) => (line?.flaw ? [[code, line.flaw]] : []))
  expect(Object.fromEntries(flaws)).toEqual(FLAWED)
})

test.each<[string, AimRule]>([
  ['s_1_004_a', { lockSpin: 1 }],
  ['j_1_001', { lockJump: 1 }],
  ['CTXiaoYing', { maxHitPow: 5 }],
  ['s_1_002', { powerGuide: 0.5 }],
  ['s_1_002', { cuePosGuide: [0, 1] }],
  ['s_1_002', { forbidAim: 1 }],
])('the line of %s would break the lock %j', (code, lock) => {
  const stage = stages.find(stage => stage.code === code)
  if (!stage) throw new Error(`${code} is not listed`)
  const { info } = stage
  const { rule } = info
  info.rule = { ...rule, ...lock }
  const wonLocked = isWon(stage)
  // The rule goes back before the check, because later cases share the same stage object. The
  // second `isWon` shows that the lock alone made the line fail.
  info.rule = rule
  expect([wonLocked, isWon(stage)]).toEqual([false, true])
})
