import { readdir, readFile } from 'node:fs/promises'

/** Every character beyond the alphabets that stands in the game's sources: text tables, layouts and stories. */
export async function usedCharacters(): Promise<Set<string>> {
  const used = new Set<string>()
  for (const file of await readdir('pool', { recursive: true }))
    if (file.endsWith('.ts') && !file.endsWith('.test.ts'))
      for (const char of await readFile(`pool/${file}`, 'utf8')) if (char >= '\u2000') used.add(char)
  return used
}
