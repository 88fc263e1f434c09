import { expect, test } from 'vitest'
import { isWon, listStages } from './stages.ts'

const stages = (await listStages()).filter(({ solver }) => solver)
/** Their layouts are fixed, and nothing better is known. */
const FLAWED = { s_1_003: 'aim', CTDaiJueYe_0_1: 'coins' }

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
