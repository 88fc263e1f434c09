/*
 * Finds and checks winning lines for character matches by playing them through the game's own
 * rules. An attempt builds a line stroke by stroke, trying many invented strokes from one position
 * and keeping the best; the search repeats attempts with new seeds until a full replay accepts
 * one. All of this shares a single `ixo` and its logic, so the balls and the round must be set up
 * again before each try.
 */
import { seededRandom } from '#host/physics/fixture/strokes.ts'
import { CharacterMatch } from '#pool/data/dlc/characters/matches/characterMatch.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { LogicListener, RndVO } from '#pool/ixo/Pool/game/rules/types.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { longestPull } from '#pool/ixo/Pool/ui/aim/locks.ts'
import { FULL_POWER, speedOfPull } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import { isAllowed } from '../table/locks.ts'
import { type CueStroke, openShotRun } from '../table/shotRun.ts'
import { pointOf } from './bareTable.ts'
import type { Line, Solver } from './stages.ts'
import { Strokes } from './strokes.ts'

/** Strokes that are tried for the best one, in one attempt after the other; with 0 the first pot will do. */
const CHOICES = [0, 0, 200, 200, 600, 600, 1500, 1500, 1500]
/**
 * Bounds the tries for one stroke, so a position without a usable stroke ends the attempt.
 */
const MOST_TRIES = 2000

/** Tricks earn the stars for points, for several balls and for a combination. */
const worth = ({ shotScore = 0, passScore, multiBall }: RndVO) =>
  shotScore + (passScore ? 5 : 0) + (multiBall ? 10 : 0)

/** A match's line wins it with all stars in one visit, so that the character never gets to shoot. */
export async function openMatchSolver(rules: (ixo: Ixo) => void): Promise<Solver> {
  const { h, ixo, strike } = await openShotRun([game_env, rules], {})
  const logic = ixo.gameLogic
  Object.assign(ixo, { txtLib: { Logic: {} } })
  // A second player gives the turn somewhere to go; a `curPlayerIdx` other than 0 is then read as
  // a failed line.
  ixo.data.gameUsers.push({ userId: 'Ch5', userName: 'Lisa' })

  function start(listener: LogicListener, seed: number) {
    // An endgame is laid out by the page's chance.
    h.tqz.random = seededRandom(seed)
    logic.listener = listener
    listener.logic = logic
    logic.initGame()
    logic.initRound({ round: 0, initState: { seed } })
  }
  function shoot(stroke: CueStroke) {
    logic.logAimStart()
    return strike(stroke)
  }
  const hasWon = ({ gameEnd, winner }: RndVO) => !!gameEnd && winner === logic.players[0].userId
  const pointsOf = (balls: readonly number[]) =>
    balls.map(n => pointOf(logic.balls[n])).filter(point => !!point)

  function wins(stage: CharacterMatch, { strokes, seed = 0 }: Line) {
    stage.resetGame()
    start(stage, seed)
    for (const [n, stroke] of strokes.entries()) {
      // Checked before each stroke, so a line with strokes left over after the end of the game is
      // refused too.
      if (logic.curPlayerIdx || logic.newRndVO.gameEnd) return false
      if (!isAllowed(logic, stage.rule, stroke, n > 0)) return false
      shoot(stroke)
    }
    return hasWon(logic.newRndVO) && !stage.getWinStar().includes(0)
  }

  /** The best stroke that keeps the table. `restore` lays the balls out for each try. */
  function nextStroke(strokes: Strokes, restore: () => void, choices: number, mostPower: number) {
    const [cue] = pointsOf([0])
    const targets = pointsOf(logic.getTgtHitBalls(logic.curHitType))
    const isLast = logic.curHitType === 2
    let best: { stroke: CueStroke; value: number } | null = null
    // With `choices` 0 the first usable stroke ends the loop; with 200 at least 200 are tried.
    // When only a win counts, the first win is enough.
    for (let n = 0; n < MOST_TRIES && !(best && (isLast || n >= choices)); n++) {
      const idea = strokes.invent(cue, targets)
      // Rounded down, so that rounding cannot exceed the longest pull: full power at a limit of
      // 0.4567 becomes 0.456.
      const stroke = { ...idea, power: Math.floor(1000 * idea.power * mostPower) / 1000 }
      restore()
      const vo = shoot(stroke)
      const goesOn = isLast ? hasWon(vo) : !vo.gameEnd && !logic.curPlayerIdx
      if (goesOn && (!best || worth(vo) > best.value)) best = { stroke, value: worth(vo) }
    }
    return best?.stroke
  }

  function attempt({ rule, keep8Ball }: CharacterMatch, seed: number, choices: number): Line | null {
    const inventor = new Strokes(rule, seededRandom(seed), false)
    const strokes: CueStroke[] = []
    // Begins as a fresh start of the match, and after each stroke becomes a return to the round
    // state saved then. The listener is a plain object, so tries leave the stage's stars alone.
    let restore = () => start({ rule, keep8Ball }, seed)
    restore()
    while (!logic.newRndVO.gameEnd) {
      const mostPower = speedOfPull(longestPull({ rule, logic })) / speedOfPull(FULL_POWER)
      const stroke = nextStroke(inventor, restore, logic.breakShot ? 0 : choices, mostPower)
      if (!stroke) return null
      strokes.push(stroke)
      // The table still shows the last try, which need not be the best one, so the chosen stroke
      // is played again from the same position.
      restore()
      shoot(stroke)
      const state = logic.getRoundState()
      restore = () => logic.initRoundX(state)
    }
    return { seed, strokes }
  }

  return {
    wins: (stage, line) => stage instanceof CharacterMatch && wins(stage, line),
    search(stage, effort) {
      if (!(stage instanceof CharacterMatch)) return null
      // Code `s_1` at effort 1 gives 7 * (115 + 95 + 49) + 100 = 1913, and the nine attempts use
      // seeds 1913 to 1921. One more effort moves them by 100, to fresh seeds.
      const first = [...stage.codeName].reduce((sum, letter) => sum + 7 * letter.charCodeAt(0), effort * 100)
      for (const [n, choices] of CHOICES.entries()) {
        const line = attempt(stage, first + n, choices * effort)
        // An attempt only knows that the match was won; the replay also demands every star.
        if (line && wins(stage, line)) return line
      }
      return null
    },
  }
}
