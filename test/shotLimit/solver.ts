import { ShotLimitStage } from '#pool/data/dlc/miniGames/shotLimitStages.ts'
import type { StageInfo } from '#pool/data/story/defs.ts'
import lgc_shk from '#pool/ixo/Pool/game/shotLimit/lgc_shk.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { targetAzimuth } from '#pool/ixo/Pool/ui/shotLimit/stAimShk.ts'
import type { Stroke } from '../coins/fixture.ts'
import { seedScripts } from '../puzzles/fixture.ts'
import type { Line, Solver } from '../stages/stages.ts'
import { isAllowed } from '../table/locks.ts'
import { openShotRun } from '../table/shotRun.ts'

/** Shares of the full speed that are tried, and how many neighbours must succeed: a hand needs some room. */
const POWERS = Array.from({ length: 100 }, (_, i) => (i + 1) / 100)
const ROOM = 2
/** Deals that a search tries for each unit of effort. */
const DEALS = 10

/** A line is the seed that places the new balls, and the strength of every stroke. */
export async function openShotLimitSolver(): Promise<Solver> {
  const { h, ixo, strike } = await openShotRun([lgc_shk, game_env], {})
  const logic = ixo.lgcShk

  function shoot(power: number): Stroke | null {
    const stroke = { angle: targetAzimuth(logic) - Math.PI, power }
    if (!isAllowed(logic, {}, stroke, true)) return null
    strike(stroke)
    return stroke
  }
  /** Plays strokes of these powers. Returns them if each has scored and won a coin. */
  function play(stage: ShotLimitStage, seed: number, powers: readonly number[]) {
    const isReset = logic.players.length
    if (isReset) logic.resetGame()
    stage.resetGame()
    logic.listener = stage
    stage.logic = logic
    logic.initGame(isReset)
    logic.initRound({ round: 0, initState: { seed } })
    seedScripts(h, seed)
    const strokes: Stroke[] = []
    for (const power of powers) {
      const stroke = shoot(power)
      if (!stroke) return null
      strokes.push(stroke)
      if ((logic.newRndVO.shotScore ?? 0) <= 0 || logic.curCoin < strokes.length) return null
    }
    return strokes
  }
  function searchDeal(stage: ShotLimitStage, seed: number): Line | null {
    const powers: number[] = []
    while (powers.length < stage.maxShot) {
      const good = POWERS.filter(power => play(stage, seed, [...powers, power]))
      if (good.length < ROOM) return null
      powers.push(good[good.length >> 1])
    }
    return { strokes: play(stage, seed, powers) ?? [], seed }
  }

  return {
    wins(info, { strokes, seed = 1 }) {
      const stage = asShotLimit(info)
      const powers = strokes.map(({ power }) => power)
      return !!play(stage, seed, powers) && !!logic.newRndVO.gameEnd && !stage.getWinStar().includes(0)
    },
    search(info, effort) {
      for (let seed = 1; seed <= DEALS * effort; seed++) {
        const line = searchDeal(asShotLimit(info), seed)
        if (line) return line
      }
      return null
    },
  }
}

function asShotLimit(info: StageInfo) {
  if (info instanceof ShotLimitStage) return info
  throw new Error(`${info.codeName} is no shot-limit stage`)
}
