/*
 * Plays whole matches between simulated players on a server that runs in the same process, and
 * checks what the pages of both sides show afterwards. Every test first fills the shared `games`
 * through `twoPlayers`, `liveMatch` or `botMatch`, then brings players to a table with
 * `games.enter` and drives them by strokes, taps and passing time. Links are cut and pages
 * reloaded in the middle of this, so many checks ask whether a stroke was counted exactly once.
 * After each test the hook closes `games` and fails if any page has logged an error, so a test
 * that provokes errors has to empty the log itself.
 */
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import type { RoundStateVO } from '#pool/ixo/Pool/game/rules/types.ts'
import type { stOverXSPvP } from '#pool/ixo/Pool/ui/matchResult/stOverXSPvP.ts'
import type { stChooseHole } from '#pool/ixo/Pool/ui/pocketCall/stChooseHole.ts'
import type { JsonRecord } from '#protocol/check.ts'
import type { Move } from '#protocol/records.ts'
import { Rooms } from '#server/room/rooms.ts'
import { faultsOf } from '../walk/faults.ts'
import { OnlineGames, type Player } from './fixture.ts'

/**
 * Replaced by each test through one of the helpers below. A test that started no games would make
 * the hook close those of the test before it.
 */
let games: OnlineGames
afterEach(async () => {
  await games.close()
  // Makes every logged error a failure, even where all checks of the test itself have held. Tests
  // without a comparison of tables rely on this, since a table that differs is logged here.
  expect(games.players.flatMap(({ h }) => h.traps)).toEqual([])
})

async function twoPlayers() {
  games = await OnlineGames.start()
  return [await games.addPlayer(), await games.addPlayer()]
}
/** The first of the two breaks. */
async function liveMatch() {
  const players = await twoPlayers()
  const { gameId, seats } = await games.seek(...players)
  await games.enter('8Ball_Online', gameId, ...seats)
  // The names follow the seats, not the order in which the players were added. Ada breaks, and ben
  // is index 1 in results such as `winnerIdx`.
  return { gameId, ada: seats[0], ben: seats[1] }
}
async function botMatch() {
  games = await OnlineGames.start()
  const ada = await games.addPlayer()
  const { gameId } = await games.seek(ada)
  await games.enter('8Ball_Bot', gameId, ada)
  return { gameId, ada }
}
async function reopen(player: Player, gameId: string, mode = '8Ball_Online') {
  player.reload()
  // The reload throws the login away, so the match is entered again only when the lobby has logged
  // in anew.
  await games.until(() => player.lobby.isIXOLogined)
  await games.enter(mode, gameId, player)
}
const strokesOf = ({ match }: Player, round: number) =>
  match.rounds[round]?.curMoves.filter(({ op }) => op === 'shootCue').length
const resultOf = ({ ixo }: Player) => ixo.stOverXSPvP as stOverXSPvP
/**
 * Counts from the start of the page and compares just the end of the address, so the folder does
 * not matter.
 */
const heard = ({ h }: Player, file: string) => h.sounds.filter(({ address }) => address.endsWith(file)).length

async function expectStrokeToStandAfterReload(gameId: string, ada: Player, ben: Player) {
  ada.shoot(380)
  // Once ben sees the balls run, the stroke has left ada's page but round 0 has not ended. The
  // reload falls into that gap.
  await games.until(() => ben.state === 'stShootRun')
  await reopen(ada, gameId)
  // Being back in the aiming state would let her shoot a second time in round 0.
  expect(ada.state).not.toBe('stAim')
  await games.until(() => ada.match.curRound === 1 && ben.match.curRound === 1)
  expect(strokesOf(ben, 0)).toBe(1)
}

describe('a live match', () => {
  it('ends by surrender with the stake at the winner, and can be watched again', async () => {
    const { ada, ben } = await liveMatch()
    // Read when the match is already running, so the 200 below is what ben gains from here to the
    // end.
    const chips = ben.lobby.chip
    await games.playShot(380)
    await games.playShot()
    // In a live match the menu puts up the question whether to give up, and closing it with 1
    // answers yes.
    ada.screen.showMenu()
    ada.appEnv.dlgAsk.closeDlg(1)
    await games.until(() => [ada, ben].every(player => player.state === 'stOverXSPvP'))
    await games.advance(5000)
    expect([ada.screen.gameResult, ben.screen.gameResult, resultOf(ada).winnerIdx]).toEqual([-1, 1, 1])
    expect([ben.lobby.chip - chips, ben.lobby.curWinCombo, heard(ben, 'cash.wav') > 0]).toEqual([
      200,
      1,
      true,
    ])

    ben.h.tap(700, 50)
    await games.advance(1000)
    ben.screen.showRndList()
    const { rndListBG, menuBG } = ben.screen.hud
    await games.advance(1000)
    ben.screen.goBack()
    await games.advance(1000)
    expect([rndListBG.getDisplay(), menuBG.getDisplay()]).toEqual([0, 1])
    ben.screen.showRndList()
    // Two shots were played, so there are two entries, although the match ended in round 2, which
    // has no shot.
    expect(rndListBG.rndList.getItemNum()).toBe(2)
    const skipKey = ben.screen.hud.requireItem('BtnNext')
    // The last round comes first, so the key has to vanish and then return: 2 - 2 = 0 hides it
    // where no later round follows, and 2 - 1 = 1 shows it in round 1.
    for (const round of [2, 1]) {
      ben.screen._OnGotoRnd({ round, user: null })
      await games.advance(1000)
      expect(skipKey.getDisplay()).toBe(2 - round)
    }
    ben.screen.OnStartRPClick()
    await games.until(() => ben.state === 'stOverXSPvP')
    // The replay runs from round 1 to the end in round 2. The winning streak stays at 1, so
    // watching a won match does not count as another win.
    expect([ben.match.curRound, ben.lobby.curWinCombo]).toEqual([2, 1])
  })

  it('takes no gems for fine aiming on the ruler', async () => {
    const { gameId, ada } = await liveMatch()
    await games.advance(1000)
    const { curGemNum } = ada.match.gameInfo ?? {}
    for (let i = 0; i < 4; i++)
      for (const kind of ['press', 'lift'] as const) {
        ada.h.input({ kind, pen: 0, x: 375, y: 1250 })
        await games.advance(300)
      }
    // Four sounds for four touches prove that the taps did hit the ruler. Without this the test
    // would also pass if they had landed beside it.
    expect(heard(ada, 'master.wav')).toBe(4)
    // After the reload `gameInfo` has to come from the server, so the gems are compared with what
    // is stored there and not with the old page's own count.
    await reopen(ada, gameId)
    expect(ada.match.gameInfo).toMatchObject({ curGemNum, useMasterNum: [0, 0] })
  })

  it('leaves a question open while the other player chooses his spin', async () => {
    const { ada, ben } = await liveMatch()
    await games.advance(1000)
    ben.screen.showMenu()
    ada.h.tap(640, 1254)
    await games.advance(2000)
    expect(ada.appEnv.curPmt).toBe(ada.ixo.dlgCuePos)
    expect(ben.appEnv.curPmt).toBe(ben.appEnv.dlgAsk)
    // Ben's question is still unanswered at this point. Ada's stroke must reach round 0 on his
    // page all the same.
    ada.ixo.dlgCuePos.close()
    await games.playShot(380)
    expect(strokesOf(ben, 0)).toBe(1)
  })

  it('passes the turn after 30 seconds, and is won by who stays', async () => {
    const { ada, ben } = await liveMatch()
    // Stops 2 s short of the limit: ada may still aim, and the clock has sounded four times. The
    // next wait of at most 5 s then spans the 30 s mark.
    await games.advance(28_000)
    expect([ada.state, heard(ada, 'clock.wav')]).toEqual(['stAim', 4])
    await games.until(() => ben.state === 'stAim', 5000)
    // Ben goes away in his own turn and does not enter the match again, so ada first sees the box
    // for waiting and then wins.
    ben.reload()
    await games.until(() => ada.screen.hud.waitBox.getDisplay(), 20_000)
    await games.until(() => ada.state === 'stOverXSPvP', 40_000)
    expect([ada.screen.gameResult, ada.screen.hud.waitBox.getDisplay()]).toEqual([1, 0])
  })

  it('loses nothing of a long turn whose end is made while the link is down', async () => {
    const { ada, ben } = await liveMatch()
    // Makes the record of round 0 long with 120 extra moves. They go out during the next second,
    // before the link is cut, so just the end of the turn is left to send.
    for (let pow = 0; pow < 120; pow++) ada.match.NT_SubmitMove({ op: 'hitPow', type: 'fx', pow }, 0, 1)
    await games.advance(1000)
    ada.h.net.down = 1
    ada.h.net.drop()
    ada.shoot(100)
    ada.h.net.down = 0
    // Runs ada's page alone, unlike `games.until`, which also lets the others go on. She has thus
    // finished her stroke before the match continues for both.
    ada.h.until(() => ada.state === 'stWaitSync')
    await games.until(() => ada.match.curRound === 1 && ben.match.curRound === 1)
    expect(strokesOf(ben, 0)).toBe(1)
  })

  it('tells a player that his own link is lost, and a touch brings it back at once', async () => {
    const { ada, ben } = await liveMatch()
    const { waitBox } = ada.screen.hud
    ada.h.net.down = 1
    ada.h.net.drop()
    ada.shoot(100)
    await games.until(() => waitBox.getDisplay(), 30_000)
    expect(waitBox.requireItem('InfoText').getText()).toBe('Connection lost')
    ada.h.net.down = 0
    // The network is back, but late retries are 30 s apart, so the box still stands after 3 s. The
    // tap below asks for a new try without that wait.
    await games.advance(3000)
    expect(waitBox.getDisplay()).toBe(1)
    ada.h.tap(375, 300)
    await games.until(() => ada.match.curRound === 1 && ben.match.curRound === 1, 20_000)
    expect([waitBox.getDisplay(), strokesOf(ben, 0)]).toEqual([0, 1])
  })

  it('gives no second stroke to a player who loads the page anew', async () => {
    const { gameId, ada, ben } = await liveMatch()
    await expectStrokeToStandAfterReload(gameId, ada, ben)
  })

  it("goes on with the shooter's clock on a page that is loaded anew, and knows his name", async () => {
    const { gameId, ada, ben } = await liveMatch()
    await games.advance(10_000)
    for (const player of [ben, ada]) {
      await reopen(player, gameId)
      const left = player.screen.hud.objTxtTime.getTime()
      // Of the 30 s for a turn, 10 have passed, which leaves 20 less the time that the reloads
      // take. A clock that started anew would show nearly 30 and fail the upper bound.
      expect(left > 15_000 && left < 21_000, `${left}`).toBe(true)
    }
    // Set on both pages because each keeps its own rules state. Ada must now call a pocket, and
    // ben sees her choosing under the name that his reloaded page had to learn again.
    for (const { ixo } of [ada, ben]) ixo.gameLogic.newRndVO.chooseHole = 1
    ada.shoot()
    await games.until(() => ben.state === 'stChooseHoleRP')
    const { uiBox } = ben.ixo.stChooseHole as stChooseHole
    expect(uiBox.requireItem('UserName').getText()).toBe(ada.appEnv.data.main.userInfo?.userName)
  })

  it('can be watched by others, who play no bot and win nothing', async () => {
    const { gameId, ada } = await botMatch()
    const eve = await games.addPlayer()
    await games.enter('8Ball_Online', gameId, eve)
    await games.playShot(60, [ada])
    await games.until(() => eve.match.curRound === ada.match.curRound)
    // Round 1 belongs to the bot. A second stroke here would mean that eve's page had played the
    // bot as well.
    expect(strokesOf(eve, 1)).toBe(1)
    ada.match.NT_ForceEnd('SURRENDER')
    await games.until(() => eve.state === 'stOverXSPvP')
    expect(eve.lobby.curWinCombo).toBe(0)
  })

  it("takes the shooter's table when its own differs", async () => {
    const { ada, ben } = await liveMatch()
    // Gives ben a rack from another seed, so his table cannot match ada's when her stroke ends.
    ben.ixo.gameLogic.initRound({ round: 0, initState: { seed: 70_000 } })
    await games.playShot(380)
    await games.until(() => ben.match.curRound === 1)
    // The difference must be logged exactly once. `splice(0)` also empties the log, without which
    // the hook after the test would fail.
    expect(ben.h.log.traps.splice(0)).toHaveLength(1)
    // The server draws the rack. After a scratch the cue ball is in Ben's hand, and no longer where it fell.
    const { balls, placeCue } = ada.ixo.gameLogic.getRoundState()
    const lying = (all: typeof balls) => all.filter(({ idx }) => idx > 0 || !placeCue)
    expect(lying(ben.ixo.gameLogic.getRoundState().balls)).toEqual(lying(balls))
  })
})

describe('the room link', () => {
  it('tries again at once, then every 2 s, then every 30 s, and never after the match has closed', async () => {
    const { ada } = await botMatch()
    const link = ada.match.gameDLink
    ada.h.net.down = 1
    ada.h.net.drop()
    const drops: number[] = []
    for (const ms of [500, 2000, 4000, 25_000, 5000]) {
      // Moves ada's page alone and reads the count after 0.5, 2.5, 6.5, 31.5 and 36.5 s. It is 2
      // soon after the drop, grows to 5 in steps of 2 s, stands still at 31.5 s and reaches 6 once
      // the first pause of 30 s is over.
      ada.h.advance(ms)
      drops.push(link.ntRetry)
    }
    ada.match.ixoClose()
    // Twice the longest pause goes by, so a timer that outlived the close would raise the count
    // above 6.
    ada.h.advance(60_000)
    expect([...drops, link.ntRetry]).toEqual([2, 3, 5, 5, 6, 6])
  })

  it('starts no clock for a screen that was closed while its rounds loaded', async () => {
    const [ada, ben] = await twoPlayers()
    const { gameId, seats } = await games.seek(ada, ben)
    const [first] = seats
    first.open('8Ball_Online', gameId)
    // Waits just until the players are known and closes at once, while the opening is still under
    // way. `ixo` is optional here because the module may not be there yet.
    await games.until(() => first.ixo?.gameLogic.players.length)
    first.screen.closeGame()
    await games.advance(500)
    expect([first.state, first.screen.hud.hudTxtTime.getDisplay(), first.appEnv.curPmt]).toEqual([
      '',
      0,
      null,
    ])
  })
})

describe('voice', () => {
  it('reaches the other player, unless it is too short, cancelled, from a guest or muted', async () => {
    const { ada, ben } = await liveMatch()
    const { h } = ben
    // Presses at one place, then moves and lifts at `endY`. With the default the finger stays
    // where it was, while 900 drags it far up, which cancels the recording.
    const hold = async (ms: number, endY = 1274) => {
      h.input({ kind: 'press', pen: 0, x: 400, y: 1274 })
      await games.advance(ms)
      for (const kind of ['move', 'lift'] as const) h.input({ kind, pen: 0, x: 400, y: endY })
      await games.advance(500)
    }
    const clips: number[] = []
    ada.match.addHubView('Voice', ada, (event, clip) => event === 'GotVoice' && clips.push(clip.time))
    // Ben is still a guest, so this hold sends nothing although it is long enough. The next two
    // fail as a member: 800 ms is too short, and the other is dragged away.
    await hold(1500)
    ben.appEnv.data.main.isGuest = 0
    await hold(800)
    await hold(1500, 900)
    await hold(2500)
    h.tap(196, 1274)
    await games.until(() => clips.length)
    await hold(1500)
    // The 2.5 s hold alone arrives, with a time of 2. The last hold came after voice was switched
    // off by the tap.
    expect(clips).toEqual([2])
    expect(ben.ixo.stVoice?.uiBox.requireItem('TxtCaption').getText()).toBe('Voice is off')
    expect(ada.h.sounds.filter(({ address }) => address.includes('/sound/wav/'))).toHaveLength(1)
  })
})

describe('a match against a bot', () => {
  it('goes on from the moves that the bot made before a reload, and is only shown in a replay', async () => {
    const { gameId, ada } = await botMatch()
    // Ada does not shoot, so round 0 ends without her. The reload must come when the bot's stroke
    // is already recorded and its round still runs.
    await games.until(() => ada.match.curRound === 1 && ada.match.holdsMove('shootCue'))
    await games.advance(1000)
    await reopen(ada, gameId, '8Ball_Bot')
    await games.until(() => ada.match.curRound === 2)
    expect(strokesOf(ada, 1)).toBe(1)

    ada.match.NT_ForceEnd('SURRENDER')
    await games.until(() => ada.state === 'stOverXSPvP')
    await reopen(ada, gameId)
    // Copies the array but keeps the same entry objects. The comparison by identity below then
    // fails if the replay puts a new entry in place of a recorded one, as a bot playing again
    // would.
    const entries = [...ada.match.rounds]
    ada.screen.OnStartRPClick()
    await games.until(() => ada.state === 'stOverXSPvP')
    expect(ada.match.rounds.every((entry, i) => entry === entries[i])).toBe(true)
  })
})

describe('a turn-based match', () => {
  it('shows the shot to who is there, and later to who was not, bit for bit', async () => {
    const [ada, ben] = await twoPlayers()
    const gameId = await games.invite(ada, ben, '9Ball')
    await games.enter('9Ball_Online', gameId, ada)
    // Ada keeps the turn as long as her shots allow it, so the number of rounds is not fixed. The
    // inner wait lets the balls come to rest before the loop looks at her state again.
    while (ada.state === 'stAim') {
      const round = ada.match.curRound
      ada.shoot(120)
      await games.until(() => ada.match.curRound > round && ada.state !== 'stShootRun')
    }
    expect(ada.screen.hud.boxOfflineInfo.getDisplay()).toBe(1)
    await games.enter('9Ball_Online', gameId, ben)
    expect([ben.state, ben.screen.hud.btnStartRP.getDisplay()]).toEqual(['stAimRP', 1])
    ben.screen.OnStartRPClick()
    await games.until(() => ben.state === 'stAim')
    ben.shoot()
    // Ada is at the table, so she must see the shot within a second. No check here compares the
    // tables: a difference would be logged and fail the hook.
    await games.until(() => ada.state === 'stShootRun', 1000)
    await games.until(() => ada.match.curRound === ben.match.curRound && ada.match.curRoundInfo.initState)
    await games.playShot()
  })

  it('lists all rounds, also those that were watched before it was opened', async () => {
    const [ada, ben] = await twoPlayers()
    const gameId = await games.invite(ada, ben)
    await games.enter('8Ball_Online', gameId, ada, ben)
    for (let i = 0; i < 3; i++) await games.playShot(100)
    ada.reload()
    await games.until(() => ada.lobby.isIXOLogined)
    // Opens at round 2, as for one who has seen rounds 0 and 1 before. All three must still be
    // listed.
    ada.open('8Ball_Online', gameId, 2)
    await games.until(() => ada.state)
    ada.screen.showRndList()
    const { rndListBG } = ada.screen.hud
    await games.until(() => rndListBG.getDisplay(), 5000)
    expect(rndListBG.rndList.getItemNum()).toBe(3)
  })

  it('gives no second stroke to a player who loads the page anew', async () => {
    const [ada, ben] = await twoPlayers()
    const gameId = await games.invite(ada, ben)
    await games.enter('8Ball_Online', gameId, ada, ben)
    await expectStrokeToStandAfterReload(gameId, ada, ben)
    expect(ben.h.log.lines).not.toContain('Game is out of sync!!')
  })

  it('shows the stroke that counts when the shooter has begun anew unseen, on another device', async () => {
    const [ada, ben] = await twoPlayers()
    const gameId = await games.invite(ada, ben)
    await games.enter('8Ball_Online', gameId, ada, ben)
    ada.shoot(380)
    await games.until(() => ben.state === 'stShootRun')
    ben.h.net.down = 1
    ben.h.net.drop()
    // The page remembers a stroke already made in this cookie. Emptying it makes the reloaded page
    // act like another device, which lets ada shoot again.
    ada.h.page.setCookie(`${ada.id}Stroke`, gameId, '', 0)
    await reopen(ada, gameId)
    await games.advance(1000)
    ada.shoot(100)
    await games.until(() => ada.match.curRound === 1)
    ben.h.net.down = 0
    // Ben has been shown the stroke of 380 and must now follow the one of 100. The wait is the
    // check: it ends only if he gets to round 1.
    await games.until(() => ben.match.curRound === 1)
  })

  it('is won by a player whose stroke waits for the network when his opponent gives up', async () => {
    const [ada, ben] = await twoPlayers()
    await games.enter('8Ball_Online', await games.invite(ada, ben), ada, ben)
    ada.h.net.down = 1
    ada.h.net.drop()
    ada.shoot(100)
    // Her finished round is now held back on her page, and ben gives up before the server hears of
    // it.
    await games.until(() => ada.match.pendRoundEndVO)
    ben.match.NT_ForceEnd('SURRENDER')
    await games.until(() => ben.state === 'stOverXSPvP')
    ada.h.net.down = 0
    await games.until(() => ada.state === 'stOverXSPvP')
    await games.advance(1000)
    expect([ada.screen.gameResult, ada.appEnv.curPmt]).toEqual([1, null])
  })

  it('offers one who only watches neither to give up nor to wait for his opponent', async () => {
    const [ada, ben] = await twoPlayers()
    const eve = await games.addPlayer()
    await games.enter('8Ball_Online', await games.invite(ada, ben), ben, eve)
    const offers = [ben, eve].map(({ screen }) => {
      const { boxOfflineInfo, menuBG } = screen.hud
      // The spy has to be in place before the menu opens, since opening it is what sets the
      // button. If it were not set at all, the value would be undefined and match neither 0 nor 1.
      const giveUp = vi.spyOn(menuBG.btnGG, 'setEnable')
      screen.showMenu()
      return [boxOfflineInfo.getDisplay(), giveUp.mock.lastCall?.[0]]
    })
    expect(offers).toEqual([
      [1, 1],
      [0, 0],
    ])
  })

  it('that is longer than a reply comes in parts to who enters it, and to who comes back', async () => {
    const [ada, ben] = await twoPlayers()
    const gameId = await games.invite(ada, ben)
    await games.enter('8Ball_Online', gameId, ada, ben)
    ada.shoot(100)
    await games.until(() => [ada, ben].every(({ match }) => match.curRound === 1))
    const [shooter, other] = ada.match.isHostUser ? [ada, ben] : [ben, ada]
    other.h.net.down = 1
    other.h.net.drop()
    const { initState } = shooter.match.curRoundInfo
    const nextState = initState as object as JsonRecord
    // Seven rounds with 120,000 characters each come to 840,000, too much for one reply.
    const moves: Move[] = [{ op: 'giveUpTurn', type: 'key', time: 1, padding: 'x'.repeat(120_000) }]
    const end = {
      time: 1,
      moveId: 1,
      nextState,
      nextUser: shooter.id,
      gameEnd: 0 as const,
      winner: '',
      moves,
    }
    const codes: (number | undefined)[] = []
    for (let round = 1; round < 8; round++)
      shooter.match.gameDLink.ask('IXOGameEndRound', { ...end, round }, 10, reply => codes.push(reply?.code))
    await games.until(() => codes.length === 7)
    expect(codes).toEqual(Array(7).fill(0))

    other.h.net.down = 0
    await games.until(() => other.match.gameDLink.isOnline)
    // Round 0, the seven rounds sent here and the open round 8 make nine.
    expect(other.match.rounds).toHaveLength(9)
    await reopen(shooter, gameId)
    expect(shooter.match.rounds).toHaveLength(9)
    // The states that the test has sent do not follow from its moves, so clients log errors.
    for (const { h } of games.players) h.log.traps.length = 0
  })

  it('that is over and that the server has lost ends each request for its rounds', async () => {
    const [ada, ben] = await twoPlayers()
    await games.enter('8Ball_Online', await games.invite(ada, ben), ada, ben)
    ben.match.NT_ForceEnd('SURRENDER')
    await games.until(() => ada.state === 'stOverXSPvP')
    // Acts on the running server because it shares this process. It changes the prototype for all
    // rooms, so it must be undone before the next test.
    const opened = vi.spyOn(Rooms.prototype, 'open').mockReturnValue(undefined)
    onTestFinished(() => opened.mockRestore())
    ada.h.net.drop()
    await games.advance(3000)
    const codes: number[] = []
    ada.match.NT_GetRounds(0, 1, ({ code }) => codes.push(code), ada)
    await games.until(() => codes.length, 15_000)
    // The request has to end with an error code and not hang. No message may cover the result, as
    // the match was already over.
    expect([codes, ada.appEnv.curPmt]).toEqual([[-1], null])
  })

  it.each(['the server does not know it', 'the server has lost it', 'a round is malformed'])(
    'is left with a message when %s',
    async why => {
      const [ada, ben] = await twoPlayers()
      const gameId = await games.invite(ada, ben)
      if (why.includes('malformed')) {
        await games.enter('8Ball_Online', gameId, ada)
        ada.shoot(100)
        await games.until(() => ada.match.curRound === 1)
        const state = ada.match.curRoundInfo.initState as RoundStateVO
        // The balls of this game go up to 15, so 16 names none of them. Going to round 1 makes the
        // page set up a table from this state.
        state.balls[3].idx = 16
        ada.screen.gotoRound(1)
      } else if (why.includes('lost')) {
        await games.enter('8Ball_Online', gameId, ada)
        const opened = vi.spyOn(Rooms.prototype, 'open').mockReturnValue(undefined)
        onTestFinished(() => opened.mockRestore())
        ada.h.net.drop()
      } else ada.open('8Ball_Online', 'A'.repeat(16))
      await games.until(() => ada.appEnv.curPmt === ada.appEnv.dlgInfo, 10_000)
      // The message has to be up before it is tapped away. After that the page must leave the
      // match by itself.
      await games.advance(500)
      ada.h.tap(375, 667)
      await games.until(() => ada.ixo.deadOut, 5000)
    },
  )
})

it('lists a snooker round with the colours that fell in it', async () => {
  const [ada, ben] = await twoPlayers()
  await games.enter('Snk_Online', await games.invite(ada, ben, 'Snk'), ada, ben)
  await games.playShot()
  const next = ada.match.rounds[1]?.initState as RoundStateVO
  // Takes ball 21 from the start of round 1 on ada's page, which looks as if it had fallen in
  // round 0. The list then has to draw it.
  next.balls = next.balls.filter(({ idx }) => idx !== 21)
  ada.screen.showRndList()
  await games.advance(500)
  expect(faultsOf(ada.h, true)).toEqual([])
})
