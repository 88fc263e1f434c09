import { readdirSync, readFileSync } from 'node:fs'

/** Stories load late and have many rare characters: they use the range files, which keeps the first download small. */
const LATE = /^data[\\/]dlc[\\/]/

/** Every character beyond the alphabets in the game's text tables and layouts. */
export function usedCharacters(): Set<string> {
  const scripts = readdirSync('pool', { recursive: true, encoding: 'utf8' }).filter(
    file => file.endsWith('.ts') && !file.endsWith('.test.ts') && !LATE.test(file),
  )
  return new Set(
    scripts.flatMap(file => readFileSync(`pool/${file}`, 'utf8').match(/[\u2000-\u{10ffff}]/gu) ?? []),
  )
}
