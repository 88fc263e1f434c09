/*
 * Opens a game whose seats are taken by computer players and drives their searches tick by tick. A
 * turn asks the player for a place if the cue ball is in hand, then for a stroke, and plays both
 * on the real table; the answers come as moves through `state`. `play` repeats turns until the
 * rules end the game, while `lay` prepares a single position. One of them, or `seat` and a new
 * round, has to come before `playTurn`, which takes the current player for a computer.
 */
import type { Install } from '#host/types.ts'
import aiAimCue from '#pool/ixo/Pool/game/ai/aiAimCue.ts'
import aiPlaceCue from '#pool/ixo/Pool/game/ai/aiPlaceCue.ts'
import type { ComputerMove, TurnState } from '#pool/ixo/Pool/game/ai/moves.ts'
import type { AimPhase, PlaceBounds } from '#pool/ixo/Pool/game/ai/types.ts'
import { lgcPlayerAI } from '#pool/ixo/Pool/game/computer/lgcPlayerAI.ts'
import type { GameState, Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { StageRule } from '#pool/ixo/Pool/game/rules/types.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { openGame } from '../judge/table.ts'

/** The outcome of one turn of the computer. */
interface Turn {
  phase: AimPhase | 'None'
  placed: boolean
  foul: string
}
interface Result {
  /**
   * Index into the levels given to `play`, or -1 if the winner's id belongs to no seat.
   */
  winner: number
  turns: Turn[]
}
/** Places of balls by their number. */
export type Spots = Readonly<Record<number, readonly [x: number, y: number]>>
type Level = Pick<StageRule, 'ai' | 'dizzy'>

/** Limits that turn an endless game or search into an error. */
const MAX_TURNS = 500
const MAX_SEARCH_TICKS = 1000

/** Two computers play whole games by the real rules, without a screen and its pauses. */
export async function openComputerGames(rules: Install<Ixo>, table = game_env, placing = aiPlaceCue) {
  const game = await openGame(rules, table)
  const { h, ixo, logic, told } = game
  aiAimCue(ixo)
  placing(ixo)
  const moves: ComputerMove[] = []
  const state = {
    camAngleZ: 0,
    tabMinX: 34.6,
    tabMaxX: 65.4,
    tabMinY: 42.6,
    tabMaxY: 57.4,
    testBallR2: 1.21,
    isPaused: 0 as 0 | 1,
    execMove: (move: ComputerMove) => moves.push(move),
  } satisfies TurnState & PlaceBounds
  // The computers give moves only while the state they were asked with is the current one, so this
  // has to be set before the first question.
  ixo.curState = state as object as GameState

  /** The answer of a search. */
  function ask(question: (state: TurnState) => void, op: 'cuePosDone' | 'shootCue') {
    // An old "shootCue" left at the end would pass for the answer to the new question.
    moves.length = 0
    question(state)
    for (let ticks = 0; moves.at(-1)?.op !== op; ticks++) {
      if (ticks > MAX_SEARCH_TICKS) throw new Error(`the computer never answers with "${op}"`)
      h.tick()
      // Called through the object, so that a function which a test assigns to `onSearchTick` later
      // takes effect.
      computers.onSearchTick()
    }
    return moves.at(-1)!
  }

  function playTurn(): Turn {
    const player = logic.curPlayer as lgcPlayerAI
    const { newRndVO } = logic
    const isBreak = !!logic.breakShot
    // A break is played from where the cue ball lies, even if the round allows placing it.
    const placed = !isBreak && !!newRndVO.placeCue
    if (placed) {
      const move = ask(one => player.OnAIPlaceCue(one), 'cuePosDone')
      if (move.op !== 'cuePosDone') throw new Error('no place')
      if (!game.place(move.pos[0], move.pos[1])) throw new Error(`the cue ball has no room at ${move.pos}`)
    }
    const move = ask(one => player.OnAIAimCue(one), 'shootCue')
    if (move.op !== 'shootCue') throw new Error('no stroke')
    // The pocket has to be called before the stroke, which is judged by it.
    if (newRndVO.chooseHole) logic.setTgtHole(player.tgtHole)
    game.shoot(move.speed, move.trq)
    return { phase: player.aimAI!.phase, placed, foul: told.join() }
  }

  function seat(levels: readonly Level[]) {
    // `initGame` comes first, because each computer is built from the player that it leaves in the
    // same seat.
    logic.initGame()
    logic.players = levels.map(
      ({ ai, dizzy }, i) => new lgcPlayerAI(logic, logic.players[i] as object as lgcPlayerAI, ai, dizzy),
    )
  }

  const computers = {
    ...game,
    state,
    moves,
    /** After each tick in which a computer thinks. */
    onSearchTick() {},
    /** The first level breaks. */
    play(seed: number, levels: readonly [Level, Level], keep8Ball: 0 | 1 = 0): Result {
      logic.listener = { keep8Ball }
      seat(levels)
      logic.initRound({ round: 0, initState: { seed } })
      const turns: Turn[] = []
      while (!logic.newRndVO.gameEnd) {
        if (turns.length > MAX_TURNS) throw new Error(`game ${seed} never ends`)
        turns.push(playTurn())
      }
      const { winner } = logic.newRndVO
      return { winner: logic.players.findIndex(({ userId }) => userId === winner), turns }
    },
    /** Lays balls out for a computer that plays at the low ones. */
    lay(spots: Spots, placeCue: 0 | 1 = 0) {
      seat([{ ai: 2 }, { ai: 2 }])
      const balls = Object.entries(spots).map(([n, [x, y]]) => ({
        idx: Number(n),
        pos: [x, y, 0.55],
        rot: [0, 0, 0, 1],
      }))
      const { userId } = logic.players[0]
      const turn = { placeCue, pickUpCue: 0, userId, hitBallType: [0, 1], lgcState: 3 } as const
      // `as const` makes the list in `turn` readonly, so a fresh one that can be changed replaces
      // it.
      logic.initRound({ round: 1, initState: { ...turn, hitBallType: [0, 1], balls } })
    },
    seat,
    playTurn,
  }
  return computers
}
