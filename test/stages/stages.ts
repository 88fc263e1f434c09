import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { createHeadless } from '#host/headless.ts'
import { createStageInfo, type StageInfo } from '#pool/data/story/defs.ts'
import lgc_8ballstory from '#pool/ixo/Pool/game/storyMatch/lgc_8ballstory.ts'
import lgc_9ballstory from '#pool/ixo/Pool/game/storyMatch/lgc_9ballstory.ts'
import { scripts } from '#pool/scripts.ts'
import type { Stroke } from '../coins/fixture.ts'
import { openGravitySolver, openTapSolver } from '../push/solver.ts'
import { openOddBallSolver, openPopGridSolver, openShooterSolver } from '../puzzles/solver.ts'
import { openShotLimitSolver } from '../shotLimit/solver.ts'
import { openCoinSolver } from './coinSolver.ts'
import { openMatchSolver } from './matchSolver.ts'

/** Strokes that win a stage. */
export interface Line {
  strokes: Stroke[]
  /** The seed of a match's rack, or of the deal in a game of chance that a scripted player plays. */
  seed?: number
  /** The best that was found leaves coins behind, or needs a more exact aim than a hand has. */
  flaw?: 'coins' | 'aim'
}

export interface Solver {
  /** Plays the line through the real rules. */
  wins(stage: StageInfo, line: Line): boolean
  /** `effort` multiplies the number of strokes that are tried. */
  search(stage: StageInfo, effort: number): Line | null
}
/** By the `mode` of a stage. A new kind of stage adds its solver here; command, test and bench then cover it. */
const SOLVERS: Readonly<Partial<Record<string, () => Promise<Solver>>>> = {
  Vov: openCoinSolver,
  Shk: openShotLimitSolver,
  Tap: openTapSolver,
  Grv: openGravitySolver,
  '8Ball': () => openMatchSolver(lgc_8ballstory),
  '9Ball': () => openMatchSolver(lgc_9ballstory),
  Puz: openShooterSolver,
  Pux: openPopGridSolver,
  Dif: openOddBallSolver,
}

interface ListedStage {
  campaign: string
  code: string
  info: StageInfo
  isEndless: boolean
  /** None for a kind of stage that has no stored lines. */
  solver: Solver | undefined
  line: Line | undefined
}

const fileOf = (campaign: string) => new URL(`lines/${campaign}.json`, import.meta.url)
export const readLines = (campaign: string): Partial<Record<string, Line>> =>
  existsSync(fileOf(campaign)) ? JSON.parse(readFileSync(fileOf(campaign), 'utf8')) : {}

/** One stage a line, in the order of their codes. */
export function storeLine(campaign: string, code: string, line: Line) {
  const rows = Object.entries({ ...readLines(campaign), [code]: line })
    .map(([code, line]) => `  "${code}": ${JSON.stringify(line)}`)
    .sort()
  writeFileSync(fileOf(campaign), `{\n${rows.join(',\n')}\n}\n`)
}

/** Every stage of every campaign that the map offers, loaded as the game loads it. */
export async function listStages(): Promise<ListedStage[]> {
  const h = await createHeadless({ scripts })
  h.until(() => h.page.appEnv.data?.offlineGame)
  const { offlineGame } = h.page.appEnv.data
  const solvers = new Map<string, Solver | undefined>()
  const stages: ListedStage[] = []
  for (const { codeName: campaign } of offlineGame.storyDefs) {
    let isRead = false
    offlineGame.readDef(campaign, () => (isRead = true), h)
    h.until(() => isRead)
    const story = offlineGame.curStory
    if (story?.codeName !== campaign) continue
    const lines = readLines(campaign)
    for (const { codeName: code, def } of story.subGames) {
      const info = createStageInfo(story.def, code, h.page)
      if (!solvers.has(info.mode)) solvers.set(info.mode, await SOLVERS[info.mode]?.())
      const isEndless = !!def.isEndless
      stages.push({ campaign, code, info, isEndless, solver: solvers.get(info.mode), line: lines[code] })
    }
  }
  return stages
}

export const isWon = ({ solver, info, line }: ListedStage) => !!line && !!solver?.wins(info, line)
