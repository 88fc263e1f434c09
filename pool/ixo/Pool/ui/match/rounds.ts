import type { Item } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match, MatchRound } from '../../game/match.ts'
import type { RoundLineVO } from '../css/cssPoolGame.ts'
import type { BallBars } from './bars/ballBars.ts'
import type { RndListBG } from './box.ts'
import { ROUND_GAP, ROUNDS_FRAME } from './layout.ts'

const ballsOf = ({ initState }: MatchRound) => (initState && 'balls' in initState ? initState.balls : null)

/**
 * The finished rounds, with the balls that were potted in each: those that are missing at the start of the next round.
 * `count`: number of balls in the game, with the cue ball.
 */
function genRndVos(
  rounds: Match['rounds'],
  count: number,
  userOf: (userId: string) => RoundLineVO['user'],
): RoundLineVO[] {
  const lines: RoundLineVO[] = []
  let present: ReadonlySet<number> | null = new Set(Array(count).keys())
  for (const [i, round] of rounds.entries()) {
    if (!round?.moves) continue
    const next = rounds[i + 1]
    let dropBalls: number[] = []
    if (next?.initState) {
      const balls = ballsOf(next)
      const left: ReadonlySet<number> | null = present && balls ? new Set(balls.map(({ idx }) => idx)) : null
      if (present && left) dropBalls = [...present].filter(ball => !left.has(ball))
      present = left
    }
    lines.push({ round: i + 1, user: userOf(round.user), dropBalls })
  }
  return lines
}

/** What happens when the player taps the button of a round in the list. */
interface RoundChoice {
  /** The box that is hidden while the list is open. */
  preBox: Item
  btnTxt: string
  func(rndVO: RoundLineVO): void
  /** Title of the list. By default it asks the player to choose a round. */
  dlgTxt?: string
}

/** The list of finished rounds, above the menu. */
export class RoundList {
  #preBox: Item | null = null

  constructor(
    readonly ixo: Ixo,
    readonly box: RndListBG,
    readonly match: Match | null,
    readonly bars: BallBars,
  ) {}

  show(choice: RoundChoice) {
    const { box, match } = this
    if (match && !box.getDisplay()) this.#fetchMissing(match, () => this.#show(match, choice))
  }
  /** Loads the first rounds of a match, since it opens at the first one that the player has not watched. */
  #fetchMissing(match: Match, then: () => void) {
    const { appEnv, txtLib } = this.ixo
    const { rounds } = match
    const first = rounds.findIndex(round => !round)
    if (first < 0) {
      then()
      return
    }
    const next = rounds.findIndex((round, i) => i > first && round)
    appEnv.busy(txtLib.加载回合)
    match.NT_GetRounds(
      first,
      next - first,
      ({ info }) => {
        appEnv.endBusy()
        // One reply may not contain all rounds.
        if (rounds[first]) this.#fetchMissing(match, then)
        else appEnv.inform(info || appEnv.cssLib.txt.error.网络错误)
      },
      this,
    )
  }
  #show(match: Match, { preBox, btnTxt, func, dlgTxt }: RoundChoice) {
    const { ixo, box } = this
    const { cssLib, txtLib, appEnv, gameLogic } = ixo
    box.listInfo.setText(dlgTxt ?? txtLib.选择回合)
    this.#preBox = preBox
    preBox.fadeOut()
    box.rndList.clearItems()
    const ball = (_css: object, pos: readonly number[], number: number) => this.bars.cssBall(pos, number)
    const lines = genRndVos(match.rounds, gameLogic.balls.length, id => appEnv.data.users.getUserInfo(id))
    const rows = lines.map(line => cssLib.rndLine([0, 0], btnTxt, line, ball, func, this))
    const rowsH = rows.reduce((sum, { h }) => sum + Number(h) + ROUND_GAP, -ROUND_GAP)
    box.rndPanel.setH(Math.min(ROUNDS_FRAME + rowsH, 0.75 * cssLib.scrH))
    box.rndList.addItems(rows)
    box.toFront()
    box.fadeIn()
  }
  /** Closes the list. `uiBack`: the box behind it is shown again. */
  hide(uiBack?: unknown) {
    const { box } = this
    if (!box.getDisplay()) return
    box.fadeOut()
    if (uiBack) this.#preBox?.fadeIn()
  }
}
