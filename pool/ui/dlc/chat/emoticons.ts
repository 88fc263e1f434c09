import type { TextRun } from '#host/hud/types.ts'

const SIZE = 40

/**
 * Splits a text into runs, with a picture for each "[name]" that the map knows. No edition has a map or a sheet so far.
 * Uncalled.
 */
export function filterText(text: string, emoMap: ReadonlyMap<string, number>, spl: string): TextRun[] {
  const runs: TextRun[] = []
  for (let rest = text; rest; ) {
    const open = rest.indexOf('[')
    const end = (open >= 0 && rest.indexOf(']') + 1) || rest.length
    const number = open >= 0 && rest[end - 1] === ']' ? emoMap.get(rest.slice(open + 1, end - 1)) : undefined
    if (number === undefined) runs.push({ t: rest.slice(0, end) })
    else {
      const obj = { type: 'image', spl, image: `emo_${number}` } as const
      runs.push({ t: rest.slice(0, open) }, { obj, ow: SIZE, oh: SIZE })
    }
    rest = rest.slice(end)
  }
  return runs
}
