/*
 * Opens offline pool matches on a headless host and checks the rules, the result screens and the
 * HUD against what a player should see. openMatch gives the host `h`, the game `ixo` and its
 * `screen`; a test then plays on to the end, or writes the state it needs into the logic and
 * switches straight to the screen in question. Game time passes in calls such as h.tick, at 60
 * ticks a second, so a change usually needs some ticks before the HUD is read.
 */
import { describe, expect, it } from 'vitest'
import type { Headless } from '#host/headless.ts'
import type { ItemPicture } from '#host/hud/types.ts'
import type { Ball } from '#pool/ixo/Pool/game/rules/types.ts'
import type { StartVO } from '#pool/ixo/Pool/game/screen.ts'
import type { StageOverVO } from '#pool/ixo/Pool/ui/match/result.ts'
import { show147Summary } from '#pool/ixo/Pool/ui/result/summary147.ts'
import { shootVOOf } from '../table/shotRun.ts'
import { openMatch, playToResult } from './fixture.ts'

describe('a match on this device', () => {
  // Each row gives the mode, the strength of the computer and the seed. Strength 0 means two
  // people sharing the device, which changes the shooters, the result code and the closing text
  // expected below.
  it.each([
    ['8Ball', 2, 1],
    ['9Ball', 2, 2],
    ['8Ball', 0, 3],
    ['9Ball', 0, 4],
  ])('of %s against strength %i runs to its result', async (kind, ai, seed) => {
    const startVO: StartVO = { rule: { aimAid: 2, ai, dizzy: 0.01, codeName: 'difnormal' } }
    const { h, ixo, screen } = await openMatch(kind, startVO, seed)
    const shooters = playToResult(h, ixo)
    const { initVO } = ixo.stOverXS as { initVO: StageOverVO }
    // playToResult is expected to report one distinct shooter against the computer, and both
    // players when `ai` is 0.
    expect(new Set(shooters).size).toBe(ai ? 1 : 2)
    // Against the computer the result is 1 for a win and -1 for a defeat. Between two people it is
    // 0, so the winner's name has to come from the logic instead.
    expect(ai ? [1, -1] : [0]).toContain(initVO.gameResult)
    expect(screen.gameResult).toBe(initVO.gameResult)
    const winner = ixo.gameLogic.players.find(({ userId }) => userId === ixo.gameLogic.newRndVO.winner)
    const outcome = ai ? (initVO.gameResult > 0 ? 'YOU WIN' : 'YOU LOSE') : `${winner?.userName} wins`
    expect(ixo.stOverXS.uiBox.txtStage.getText()).toBe(outcome)
    expect(h.traps).toEqual([])
    // Home: the menus have their table back, and nothing of the game is left.
    h.tick(60)
    // The ticks after the click give the screen time to close; then the game is marked dead and no
    // UI is left on top.
    ixo.stOverXS.OnHomeClick()
    h.tick(120)
    expect([ixo.deadOut, h.page.appEnv.getTopAppUI()]).toEqual([1, null])
    expect(h.traps).toEqual([])
  })
})

describe('what a match shows', () => {
  const offline = () => openMatch('8Ball', { rule: { aimAid: 2, ai: 2 } })

  it('lets each notice stay long enough to be read', async () => {
    const { h, screen } = await offline()
    const frame = screen.hud.infoFrm
    const text = frame.requireObj('InfoTxt')
    // A run-length record: one entry for each text in a row, with the number of ticks it stayed.
    const seen: [text: string, ticks: number][] = []
    // All three are handed over before the first tick, so they have to queue up and not replace
    // one another.
    for (const word of ['one', 'two', 'three']) screen.showInfo(word)
    while (frame.getDisplay()) {
      const last = seen.at(-1)
      // On the first pass `seen` is empty, so `last` is undefined and the text opens a new entry.
      if (last?.[0] === text.getText()) last[1]++
      else seen.push([text.getText(), 1])
      h.tick()
    }
    // Half a second up, half a second down, and between them a second, or three for the last one.
    const seconds = seen.map(([word, ticks]) => [word, Math.round(ticks / 30) / 2])
    // Rounding to half seconds forgives a few ticks: 120 ticks give round(4) / 2 = 2, and so does
    // anything from 105 to 134. The last notice has 240 ticks, hence 4.
    expect(seconds).toEqual([
      ['one', 2],
      ['two', 2],
      ['three', 4],
    ])
  })

  it('keeps the foul that ended the game over the result, though its banner had gone', async () => {
    const { h, screen } = await offline()
    const frame = screen.hud.infoFrm
    screen.showInfo('foul')
    // The banner must have run out by itself first; otherwise the final check could pass on the
    // old display.
    h.until(() => !frame.getDisplay(), 10_000)
    screen.showOverState({ winner: 'AIPlayer' })
    // Far longer than the 4 seconds of a last notice, so a banner with the usual timing would be
    // gone by now.
    h.advance(20_000)
    expect([frame.getDisplay(), frame.requireObj('InfoTxt').getText()]).toEqual([1, 'foul'])
  })

  it("opens no player's card offline, and takes no stroke through one", async () => {
    const { h, screen, ixo } = await offline()
    const { appEnv } = h.page
    h.tick(100)
    screen.openUserInfo(0)
    h.tick(60)
    expect(screen.isUIOnTop()).toBe(1)
    // Puts a card up directly, since openUserInfo has just been shown to open none offline.
    appEnv.showUserCard(appEnv.data.users.getUserInfo('1001'), 1)
    h.tick(60)
    // A pull from y 800 down to 1000, with the end point repeated. With the card on top it must
    // not become a stroke, so the state stays stAim.
    h.drag([375, 800], [375, 850], [375, 1000], [375, 1000], [375, 1000])
    h.tick(5)
    expect([screen.isUIOnTop(), ixo.curState?.name]).toEqual([0, 'stAim'])
  })

  it('keeps the balls of both players apart, and shows the 8 for a player who has cleared his group', async () => {
    const { h, screen, ixo } = await offline()
    const { gameLogic: logic } = ixo
    // The 8 is absent while neither player has cleared a group, which leaves 14 balls.
    expect(ballsShown(h)).toBe('1 2 3 4 5 6 7 9 10 11 12 13 14 15')
    // The flag in the logic and the call to the screen are both set by hand, as no shot is played
    // here.
    logic.balls[3]!.dropped = 1
    screen.ballDroped(3)
    expect(ballsShown(h)).toBe('1 2 (3) 4 5 6 7 9 10 11 12 13 14 15')
    logic.players[0].setBallType(0)
    logic.players[1].setBallType(1)
    logic.setPlayer(0)
    screen.roundStart()
    expect(ballsShown(h)).toBe('1 2 (3) 4 5 6 7 9 10 11 12 13 14 15')
    // Type 2 stands for the 8. It takes the place of the whole left row, the bracketed 3 included,
    // while the other player's row stays as it was.
    logic.players[0].setBallType(2)
    screen.roundStart()
    expect(ballsShown(h)).toBe('8 9 10 11 12 13 14 15')
  })

  it('shows no bar for all balls after a soft shot that has given out the groups', async () => {
    const { h, ixo } = await offline()
    const { gameLogic: logic, gameEnv } = ixo
    // Leaves the break behind, so that the next hit can decide the groups. Cue ball and ball 3 are
    // then set 1.2 apart on one line, near enough for a shot of power 0.01.
    logic.curState = 2
    logic.breakShot = 0
    logic.cueBall.placeAt([30, 50, 0.55])
    const near = logic.balls[3] as Ball
    near.placeAt([31.2, 50, 0.55])
    Object.assign(gameEnv, { hintHitBall: 3, hintCamHole: 0 })
    // Entering the shot state directly skips aiming; the loop below waits until the shot has run
    // out and another state has taken over.
    ixo.switchState(ixo.stShootRun, 1, shootVOOf(ixo, { angle: 0, power: 0.01 }))
    h.until(() => ixo.curState !== ixo.stShootRun, 10_000)
    h.tick(60)
    // Player 0 gets the low group although ball 3 is not in brackets, that is, was not potted.
    // Balls drawn by a further bar would show up as extra numbers in the string.
    expect([logic.players[0].hitBallType, ballsShown(h)]).toEqual([0, '1 2 3 4 5 6 7 9 10 11 12 13 14 15'])
  })

  /** From left to right, those in a pocket in brackets. */
  function ballsShown(h: Headless) {
    const found: [x: number, ball: string][] = []
    // Walks the item tree depth first and notes the horizontal position, matrix[4], of each ball
    // image. A ball whose first tint value is below 1 is drawn darkened and counts as potted.
    const visit = ({ matrix, drawables, children }: ItemPicture) => {
      for (const drawn of drawables) {
        // Yields the digits of the sprite name, or something falsy for other drawables; the unary
        // plus below drops leading zeros.
        const ball = drawn.kind === 'image' && /^img_ball_(\d+)$/.exec(drawn.source.sprite ?? '')?.[1]
        if (ball) found.push([matrix[4], drawn.tint[0] < 1 ? `(${+ball})` : `${+ball}`])
      }
      children.forEach(visit)
    }
    // Lets the HUD take over what the test has just changed in the logic.
    h.tick(2)
    for (const { items } of h.hud.picture().layers) items.forEach(visit)
    return found
      .sort(([a], [b]) => a - b)
      .map(([, ball]) => ball)
      .join(' ')
  }
})

describe('the result of a stage', () => {
  /** A game of a campaign with three stages that cost 100 each. */
  async function end(stageIdx: number, cash: number, gameResult: number, wins = 0) {
    const { h, ixo, screen } = await openMatch('8Ball', { rule: { aimAid: 2, ai: 2 } })
    const { appEnv } = h.page
    const since = h.tqz.now()
    const wallet = {
      cash,
      updateCashByTime() {
        return this.cash + Math.floor((h.tqz.now() - since) / 2000)
      },
      updateCash(amount: number) {
        this.cash += amount
      },
    }
    Object.assign(appEnv.data, { offlineGame: wallet })
    Object.assign(appEnv.data.main, { maxAppVersion: '99' })
    h.page.setCookie('QEVStory', 'WinGameCount', String(wins), 0)
    const did: string[] = []
    // Records which way the result screen would go, without opening another game.
    Object.assign(screen, { nextGame: () => did.push('next'), resetGame: () => did.push('retry') })
    const subGame = { stageIdx, codeName: 's', story: { def: { playCash: 100 }, subGames: [{}, {}, {}] } }
    const vo: StageOverVO = { gameResult, starVO: [1, 0], stageVO: { subGame } as StartVO }
    ixo.switchState(ixo.stOverXS, 1, vo)
    h.tick(60)
    const { btnNext, btnVideo } = ixo.stOverXS.uiBox
    // `keys` is a function so that a test can read the buttons again after time has passed.
    return { h, ixo, did, wallet, keys: () => [btnNext.getDisplay(), btnVideo.getDisplay()] }
  }

  it('opens the next stage to a player who can pay, or has saved enough meanwhile', async () => {
    // Exactly the price is enough: 100 in hand for a stage that costs 100.
    const rich = await end(0, 100, 1)
    expect(rich.keys()).toEqual([1, 0])
    rich.ixo.stOverXS.OnNextClick()
    expect(rich.did).toEqual(['next'])
    const poor = await end(0, 98, 1)
    expect(poor.keys()).toEqual([0, 1])
    // 20 seconds add floor(20000 / 2000) = 10, so 98 becomes 108 and the button changes while the
    // screen stays open.
    poor.h.advance(20_000)
    expect(poor.keys()).toEqual([1, 0])
    // Index 2 is the last of three stages, so "next" closes the game and asks for no other.
    const last = await end(2, 100, 1)
    last.ixo.stOverXS.OnNextClick()
    last.h.tick(120)
    expect([last.did, last.ixo.deadOut]).toEqual([[], 1])
    // After a defeat neither button shows, however much cash there is.
    expect((await end(0, 500, -1)).keys()).toEqual([0, 0])
  })

  it('asks for a rating now and then, and no more after a yes', async () => {
    const asks = async (wins: number) => {
      const { h, ixo, did, wallet } = await end(0, 200, 1, wins)
      const { appEnv } = h.page
      ixo.stOverXS.OnNextClick()
      // Without a question the click has gone straight on, and the record holds a single "next".
      if (appEnv.curPmt !== appEnv.dlgAsk) return did.join()
      appEnv.dlgAsk.closeDlg(1)
      h.tick(30)
      ixo.stOverXS.OnNextClick()
      return `asked, ${did.join()}, ${wallet.cash}`
    }
    // Of these win counts 20 and 30 bring the question. The yes is worth 500 (200 + 500 = 700),
    // and the second "next" comes from the later click, which passes without asking.
    expect(await Promise.all([10, 15, 20, 30].map(asks))).toEqual([
      'next',
      'next',
      'asked, next,next, 700',
      'asked, next,next, 700',
    ])
  })
})

describe('a mode brings its own', () => {
  const offline = () => openMatch('8Ball', { rule: { aimAid: 2, ai: 2 } })

  it('ball bars', async () => {
    const { ixo, screen } = await openMatch('Snk', { rule: { aimAid: 2, ai: 2 } })
    // The scores are written into the logic; roundStart makes the bars take them over.
    ixo.lgcSnk.playerScores = [24, 7]
    screen.roundStart()
    const { hudScore, txtScore1, txtScore2 } = screen.hud.topBox
    expect([hudScore.getDisplay(), txtScore1.getText(), txtScore2.getText()]).toEqual([1, '24', '7'])
  })

  it('summary under the stars', async () => {
    const { h, ixo } = await offline()
    const info = { score: 96, leftBalls: 9, rate: 80, nextRate: 85 }
    const vo: StageOverVO = {
      gameResult: -1,
      starVO: [0, 0],
      stageVO: {},
      // The callback may refer to `vo` inside its own literal, because it runs later, when the
      // result screen fills its box.
      fillSummary: (box, delay) => show147Summary(ixo, box, delay, vo, info),
    }
    ixo.switchState(ixo.stOverXS, 1, vo)
    h.tick(60)
    const box = ixo.stOverXS.uiBox.boxDefeat
    expect([box.getDisplay(), box.requireItem('ObjDefeatScore').getText(), h.traps]).toEqual([1, '96', []])
  })
})
