/** The player's progress in a stage. */
export interface StageVO {
  winNum: number
  winStar: readonly number[]
  star3Unlock?: number
  winAR?: number
  winPerfect?: number
}
export function isStageVO(value: unknown): value is StageVO {
  if (typeof value !== 'object' || !value || !('winNum' in value) || !('winStar' in value)) return false
  const { winNum, winStar } = value
  return typeof winNum === 'number' && winNum >= 0 && Array.isArray(winStar)
}

/** Stages in each number that the server stores, the first in the lowest four bits. */
const STAGES = 4

const bitsOf = (flags: readonly unknown[]) =>
  flags.reduce<number>((bits, flag) => bits * 2 + (flag ? 1 : 0), 0)
const flagsOf = (bits: number) => [8, 4, 2, 1].map(bit => (bits & bit ? 1 : 0))

/** The progress in a campaign's stages, in the form that the server stores. */
export function packStars(stages: readonly StageVO[]) {
  const stars: number[] = Array(Math.ceil(stages.length / STAGES)).fill(0)
  const exinfos = [...stars]
  stages.forEach((stage, i) => {
    const shift = 16 ** (i % STAGES)
    const at = Math.floor(i / STAGES)
    const [one, two, three] = stage.winStar
    stars[at]! += bitsOf([stage.winNum > 0, one, two, three]) * shift
    exinfos[at]! += bitsOf([0, stage.star3Unlock, stage.winAR, stage.winPerfect]) * shift
  })
  return { stars, exinfos }
}

/** The reverse of `packStars`. `exinfos` is ignored unless it is complete. */
export function unpackStars(count: number, stars: readonly number[], exinfos: readonly number[]): StageVO[] {
  const flags = exinfos.length === stars.length ? exinfos : []
  const bits = (list: readonly number[], i: number) =>
    flagsOf(((list[Math.floor(i / STAGES)] ?? 0) >> (4 * (i % STAGES))) & 15)
  return Array.from({ length: count }, (_, i) => {
    const [winNum = 0, ...winStar] = bits(stars, i)
    const [, star3Unlock, winAR, winPerfect] = bits(flags, i)
    return { winNum, winStar, star3Unlock, winAR, winPerfect }
  })
}

/** Merges two records of a stage, and keeps the better value of each field. */
export function mergeStage(here: StageVO, there: StageVO): StageVO {
  const most = (name: 'winNum' | 'star3Unlock' | 'winAR' | 'winPerfect') =>
    Math.max(here[name] ?? 0, there[name] ?? 0)
  return {
    winNum: most('winNum'),
    winStar: there.winStar.map((star, i) => Math.max(star, here.winStar[i] ?? 0)),
    star3Unlock: most('star3Unlock'),
    winAR: most('winAR'),
    winPerfect: most('winPerfect'),
  }
}
