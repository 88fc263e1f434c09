/** Whole matches while links are cut, pages loaded anew and the server killed. `MATCHES=100` is the long run. */
import { type ChildProcess, fork } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { TQZRandom } from '#host/services/random.ts'
import type { RoundStateVO } from '#pool/ixo/Pool/game/rules/types.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import { OnlineGames, type Player } from './fixture.ts'

const MATCHES = Number(process.env.MATCHES ?? 2)
const SEED = Number(process.env.SEED ?? 1)
const KINDS = ['live', 'turns9', 'live', 'bot', 'live', 'turns8'] as const
/** Mean time between two faults of a kind, in steps of a tenth of a second. */
const EVERY = { drop: 400, outage: 2000, reload: 1200, kill: 4000 }
const STAKE = 100

/**
 * Games whose server is a child process that can die and come back. The folder and the port
 * outlive each process, so a new one continues with the same data at the same address.
 */
class KilledGames extends OnlineGames {
  readonly #folder = mkdtempSync(join(tmpdir(), 'soak-'))
  #process: ChildProcess | null = null
  /**
   * With 0 the system picks the port at the first run; `run` then keeps the number that the child
   * reports.
   */
  #port = '0'

  override server = {
    addr: (role: string) => `localhost:${this.#port}${role === 'web' ? '' : `/${role}`}`,
    close: async () => {
      await this.kill()
      rmSync(this.#folder, { recursive: true })
    },
  }
  get isUp() {
    return !!this.#process
  }
  async run() {
    const args = [this.#folder, this.#port, String(this.now)]
    const child = fork('test/online/serverProcess.ts', args, { execArgv: ['--import', 'tsx'] })
    const [address] = await once(child, 'message')
    this.#port = address.split(':')[1]
    // Set after the child has sent its address, so `isUp` stays false while it is starting.
    this.#process = child
  }
  async kill() {
    const child = this.#process
    // Cleared before the exit is awaited, so that `isUp` is false at once and `step` sends nothing
    // to a dying process.
    this.#process = null
    if (child?.kill('SIGKILL')) await once(child, 'exit')
  }
  override step() {
    // The server's clock is set before each step, so its time limits follow game time and not real
    // time.
    this.#process?.send(this.now)
    return super.step()
  }
}

const games = new KilledGames()
const random = new TQZRandom(SEED)
const below = (n: number) => (random.getValue() >> 4) % n
const counts = { rounds: 0, drop: 0, outage: 0, reload: 0, kill: 0 }
/**
 * One chance in `EVERY[fault]` per call. The counter goes up only when the fault strikes, and its
 * new value is at least 1, hence true.
 */
const happens = (fault: keyof typeof EVERY) => below(EVERY[fault]) === 0 && ++counts[fault]

/** Somebody who wants to play a match to its end, whatever happens to his page. */
class Visitor {
  #isOpening = false
  #upAt = 0
  #idleRound = -1

  constructor(
    readonly player: Player,
    readonly mode: string,
    readonly gameId: string,
  ) {}

  suffer() {
    const { net } = this.player.h
    // The link stays down for 500 to 3499 ms of game time. An outage that strikes during another
    // just sets a new end.
    if (happens('outage')) this.#upAt = games.now + 500 + below(3000)
    const wasDown = net.down
    net.down = games.now < this.#upAt ? 1 : 0
    // The open connection is cut when an outage begins, not again at each step while it lasts.
    if (happens('drop') || net.down > wasDown) net.drop()
    if (happens('reload')) this.#reload()
  }
  #reload() {
    this.player.reload()
    // Lets `act` open the match again as soon as the new page has logged in.
    this.#isOpening = false
  }

  act() {
    const { player } = this
    const { appEnv, state } = player
    // The game could not be entered, or a round not be handed in.
    if (this.#isOpening && appEnv.curPmt === appEnv.dlgInfo) this.#reload()
    else if (!this.#isOpening) {
      // Until the login is through there is nothing to open; the next step tries again.
      if (!player.lobby.isIXOLogined) return
      this.#isOpening = true
      player.open(this.mode, this.gameId, player.lobby.getGamePrg(this.gameId))
    } else if (state === 'stAimRP' && player.screen.hud.btnStartRP.getDisplay())
      player.screen.OnStartRPClick()
    else if (state === 'stChooseHole') player.callPocket(below(6))
    else if (state === 'stAim' && player.match.curRound !== this.#idleRound && below(10) === 0) this.#aim()
  }
  #aim() {
    const { player } = this
    const { match, h } = player
    const aim = player.ixo.stAim as stAimX
    // Of 40 choices, 0 to 7 move the cue ball if it is in hand. If it is not, they join 8 to 11 in
    // setting the cue position. Choice 12 sits out the round in a fast game and shoots in others,
    // as do 13 to 39. Moving the ball or the cue position does not end the turn, so a later call
    // can still shoot.
    const choice = below(40)
    if (choice < 8 && aim.initVO.placeCue) {
      aim.ballInHand.startDrag()
      aim.ballInHand.drag(below(200) - 100, below(200) - 100)
      aim.ballInHand.endDrag()
    } else if (choice < 12) {
      aim.showCuePosDlg()
      h.tick(30)
      aim.setCuePos([below(60) / 100, below(60) / 100, 0], 1)
      aim.ixo.dlgCuePos.close()
      aim.OnCuePosDone()
    } else if (choice === 12 && match.gameInfo?.fastGame) this.#idleRound = match.curRound
    else player.shoot(match.curRound ? 150 + below(150) : 380)
  }
}

async function playMatch(kind: (typeof KINDS)[number]) {
  // `splice(0)` empties the list and hands over the old players, so each match begins with new
  // ones alone.
  for (const { h } of games.players.splice(0)) h.running.close()
  const players = [await games.addPlayer({ seed: below(1e7) })]
  if (kind !== 'bot') players.push(await games.addPlayer({ seed: below(1e7) }))
  // Read before the match is made, since the end compares the chips with this amount.
  const chips = players.map(({ lobby }) => lobby.chip)
  const [game, lastBall] = kind === 'turns9' ? (['9Ball', 9] as const) : (['8Ball', 8] as const)
  const isLive = kind === 'live' || kind === 'bot'
  const gameId = isLive
    ? (await games.seek(...players)).gameId
    : await games.invite(players[0], players[1], game)
  const visitors = players.map(
    one => new Visitor(one, `${game}_${kind === 'bot' ? 'Bot' : 'Online'}`, gameId),
  )

  let upAt = 0
  for (let steps = 0; !players.every(({ state }) => state === 'stOverXSPvP'); steps++) {
    // 40,000 steps of a tenth of a second are 4000 seconds of game time.
    if (steps > 40_000) throw new Error(`the match has no end\n${games.lastLines}`)
    if (!games.isUp && games.now >= upAt) await games.run()
    else if (games.isUp && happens('kill')) {
      await games.kill()
      // The server stays away for up to four seconds, while the visitors go on playing and
      // suffering.
      upAt = games.now + below(4000)
    }
    for (const visitor of visitors) {
      visitor.suffer()
      visitor.act()
    }
    await games.step()
    const [trap] = players.flatMap(({ h }) => h.traps)
    if (trap) throw new Error(`${kind}: ${trap}\n${games.lastLines}`)
  }

  // Taken now, because the reload below replaces the pages that show them.
  const results = players.map(({ screen }) => screen.gameResult)
  for (const { match } of players) {
    // Its last shot has ended it, not a time limit.
    const { balls = [] } = (match.rounds.at(-1)?.initState ?? {}) as Partial<RoundStateVO>
    // The state after the last shot must list balls, but not the deciding one: 9 in 9-ball, else
    // 8. The first check keeps an absent state from passing as a potted ball.
    expect(
      [balls.length > 0, balls.some(({ idx }) => idx === lastBall)],
      `${kind}\n${games.lastLines}`,
    ).toEqual([true, false])
  }
  // The last entry holds the state that the final shot left, so it is not counted as a round
  // played.
  counts.rounds += players[0].match.rounds.length - 1
  // The match may end while the server or a link is down, and the login below needs both.
  if (!games.isUp) await games.run()
  for (const player of players) {
    player.h.net.down = 0
    player.reload()
  }
  await games.until(() => players.every(({ lobby }) => lobby.isIXOLogined))
  for (const [i, { lobby, id }] of players.entries()) {
    const [{ winner }] = lobby.overGames
    // A live or bot match moves the chips by 100, up for the winner and down for the loser; a
    // turn-based one leaves them as they were. The result on the screen must agree with the winner
    // in the lobby's record.
    expect([results[i], lobby.chip - chips[i]]).toEqual([
      winner === id ? 1 : -1,
      isLive ? results[i] * STAKE : 0,
    ])
  }
}

test('no table gets out of step, no turn stuck and no chip astray', {
  timeout: MATCHES * 60_000,
}, async () => {
  await games.run()
  try {
    // The kinds are taken in turn, so the default of two matches plays one live and one 9-ball by
    // turns.
    for (let n = 0; n < MATCHES; n++) await playMatch(KINDS[n % KINDS.length])
  } finally {
    if (process.env.MATCHES) console.log(counts)
    await games.close()
  }
})
