import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'

/** Numbers of the pictures that the stages of a family show in turn, by the first character of their codes. */
const FAMILIES: Readonly<Partial<Record<string, readonly number[]>>> = {
  1: [2, 3, 4],
  2: [5, 6, 7],
  3: [8, 9],
  s: [3, 2, 4],
  j: [6, 5, 7],
  b: [9, 8],
  m: [4, 3, 2],
  a: [7, 5, 6],
  o: [9, 8],
  f: [10, 1],
}
const SNOOKER = [11, 12, 13, 14, 15, 16, 17, 18]
const DEFAULT = [1]

export const stagePicture = (name: string) => `images/stages/${name}.png`

export function cardPicture({ codeName, stageIdx, def }: dataSubGame) {
  if (def.isClassic) return stagePicture('icon_stage_vs')
  if (def.picture) return stagePicture(def.picture)
  const numbers = codeName.includes('snooker_147') ? SNOOKER : (FAMILIES[codeName[0]] ?? DEFAULT)
  return stagePicture(`icon_stage${String(numbers[stageIdx % numbers.length]).padStart(2, '0')}`)
}
