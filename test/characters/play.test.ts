/*
 * Plays stages with characters from the map through to their results, headlessly and on simulated
 * time. Each test opens a fresh map, starts a stage by group and code, and mostly closes the
 * opening dialog with confirm before it shoots. Shots come from the computer player, from a fixed
 * scratch or from the strokes listed for the stage. What is then checked is the state shared by
 * screen, stage record, wallet and cookies.
 */
import { expect, test } from 'vitest'
import type { ItemPicture } from '#host/hud/types.ts'
import { RunningEffects } from '#host/scene/effects.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import { shoot as shootAsComputer } from '../match/fixture.ts'
import { Puzzle } from '../puzzles/fixture.ts'
import { readLines } from '../stages/stages.ts'
import { openStories } from './fixture.ts'

/**
 * A stage without listed strokes gives an empty list, so forEach would shoot nothing and the wait
 * for a result would fail.
 */
const lineOf = (group: string, code: string) => readLines(group)[code]?.strokes ?? []
/** From the head spot straight into a corner pocket. */
const SCRATCH = { angle: Math.PI * 0.75, power: 0.3 }

test('a match is played to its end, with talk, stars, best score and the next one unlocked', async () => {
  const { h, appEnv, start, confirm, showGroup } = await openStories()
  const next = showGroup('ZellGame')[1]
  const results = new Set<number>()
  // The computer's shots may lose, so the match is started again until one is won, ten times at
  // most. Both endings go through the same checks.
  for (let game = 0; !results.has(1) && game < 10; game++) {
    const { screen, ixo, stage, said, untilClosed } = start('ZellGame', 'CGXiaoLi_1')
    // This also holds after a lost game, which must neither unlock the next stage nor count as a
    // win.
    expect([next.locked, stage.winNum]).toEqual([1, 0])
    confirm()
    expect(said()).toBe(screen.startVO.talks?.start?.[0])
    const lines = new Set<string>()
    // The result stays at -2 until the match is decided.
    for (let shot = 0; screen.gameResult === -2; shot++) {
      shootAsComputer(h, ixo, shot ? 220 : 380)
      // Set.add returns the set, which is truthy, so each check of the condition collects the
      // current line without affecting the outcome.
      h.until(() => lines.add(said()) && (ixo.curState === ixo.stAim || screen.gameResult !== -2), 600_000)
      h.tick(30)
    }
    expect(lines.size).toBeGreaterThan(3)
    expect(appEnv.dlgTalk.dlgVO.talk).toBe(
      screen.startVO.talks?.[screen.gameResult > 0 ? 'userWin' : 'aiWin']?.[0],
    )
    results.add(screen.gameResult)
    confirm()
    untilClosed()
  }
  expect([next.locked, h.traps]).toEqual([0, []])
  expect(Number(h.page.getCookie('ZUVOziv', 'CGXiaoLi_1'))).toBeGreaterThan(0)
}, 60_000)

test("a match that is left in the character's turn records nothing, and its foul is forgotten", async () => {
  const { h, appEnv, start, confirm } = await openStories()
  const { dataQuest } = appEnv.data.gifts
  const curQuest = { codeName: 'OfflineFun', curStage: 0, counter: 0 }
  // A running quest is loaded so that a wrongly recorded game would show in its counter.
  dataQuest.loadFmVO({ startTime: 1, questIdx: 1, curQuest })
  const { screen, ixo, stage, shoot, said, untilClosed } = start('ZellAiMa', 'CTAiMa_0')
  confirm()
  shoot(SCRATCH)
  h.tick(30)
  expect(screen.startVO.talks?.userFoul).toContain(said())
  // The foul has cost the first star, and the turn has passed to the character.
  expect([screen.startVO.getWinStar?.(), ixo.curState]).toEqual([[0, 1], ixo.stAimRP])
  screen.goBack()
  expect(appEnv.curPmt).toBe(appEnv.dlgAsk)
  appEnv.closePmt()
  // The question was closed without an answer, so the handler is called directly with the answer
  // that quits.
  screen.OnQuitPmt(1)
  untilClosed()
  // The character's turn was still pending; these ticks would bring out a leftover step as a trap
  // or a changed record.
  h.tick(600)
  expect([stage.winNum, dataQuest.curQuest?.counter, h.traps]).toEqual([0, 0, []])
  // A new start has both stars again, so the foul did not stay with the stage.
  expect(start('ZellAiMa', 'CTAiMa_0').screen.startVO.getWinStar?.()).toEqual([1, 1])
})

test('a foul that loses a match is named in the result', async () => {
  const { h, appEnv, start, confirm } = await openStories()
  const { screen, ixo } = start('ZellAiMa', 'CTAiMa_0')
  confirm()
  // Ends the match in the character's favour and returns whether the info box is displayed, with
  // its text.
  const lose = () => {
    screen.showOverState({ winner: screen.startVO.aiUser?.userId })
    h.tick(30)
    const { uiBox } = appEnv.dlgTalk
    // No video loads here, so its words are shown without it.
    expect(uiBox.requireItem('TxtOutcome').getText()).toBe(h.page.cssLib.txt.结果失败)
    const box = uiBox.requireItem('BoxInfo')
    return [box.getDisplay(), box.requireItem('TxtInfo').getText()]
  }
  ixo.lgc8Ball.markFoul('The 8 fell too early.')
  expect(lose()).toEqual([1, 'The 8 fell too early.'])
  // A new round clears the foul, so the same defeat now leaves the info box hidden.
  screen.roundStart()
  expect(lose()[0]).toBe(0)
})

test('a table that both groups left open stays so after a miss, and the next contact settles the groups', async () => {
  const { h, start, confirm } = await openStories()
  const { ixo, shoot } = start('ZellAiMa', 'CTAiMa_0')
  const logic = ixo.lgc8Ball
  confirm()
  // The state is set by hand instead of being played to. The scratch must leave it unchanged.
  logic.curState = logic.st_chooseBall2
  shoot(SCRATCH)
  expect(logic.curState).toBe(logic.st_chooseBall2)
  // A negative hitBallType means that the player has no group yet. The wait runs on into the
  // following turns until a contact assigns one.
  h.until(() => logic.players[0].hitBallType >= 0, 60_000)
  expect(logic.curState).toBe(logic.st_hitBall)
})

test("a lost cue ball loses Mary's table at once, as she says before, and the next attempt can win it", async () => {
  const { h, appEnv, start, confirm } = await openStories()
  const { screen, ixo, stage, shoot } = start('ZellMaLi', 'CTMaLi_1_2')
  // No state runs while the opening dialog is up, so the player cannot shoot before the warning is
  // read.
  expect([appEnv.dlgTalk.dlgVO.talk, ixo.curState]).toEqual([
    expect.stringContaining('Cue ball should not be potted.'),
    null,
  ])
  confirm()
  const result = () => {
    h.until(() => ixo.curState === ixo.stOverXS, 20_000)
    return [screen.gameResult, stage.winStar]
  }
  shoot(SCRATCH)
  expect(result()).toEqual([-1, [0, 0, 0]])
  screen.resetGame(2)
  // forEach also passes an index, which shoot ignores.
  lineOf('ZellMaLi', 'CTMaLi_1_2').forEach(shoot)
  expect(result()).toEqual([1, [1, 1, 1]])
})

test('the top bar makes room for the rules and the result, and comes back with the cue', async () => {
  const { h, appEnv, start, confirm } = await openStories()
  const { screen, ixo } = start('ZellAiMa', 'CTAiMa_0_2')
  // Looks for the bar by its score text through the whole picture tree. An item with alpha 0 hides
  // its children too, so its branch is not searched.
  const hasBar = ({ alpha, drawables, children }: ItemPicture): boolean =>
    alpha > 0 &&
    (drawables.some(one => one.kind === 'text' && one.lines[0]?.text === 'High Score: 0') ||
      children.some(hasBar))
  // Returns the bar's visibility and the cue's display. The ticks come first so that a change has
  // time to reach the picture.
  const shown = () => {
    h.tick(30)
    const bar = h.hud.picture().layers.some(({ items }) => items.some(hasBar))
    return [bar, ixo.gameEnv.aimObj.getDisplay()]
  }
  expect(shown()).toEqual([false, 0])
  confirm()
  h.until(() => ixo.curState === ixo.stAim)
  expect(shown()).toEqual([true, 1])
  screen.showChat()
  // The rules hide the bar but leave the cue, unlike the opening dialog and the result, which hide
  // both.
  expect(shown()).toEqual([false, 1])
  // Another dialog may take the place of the rules.
  appEnv.tell('', 'Somebody else has logged in')
  expect(shown()).toEqual([true, 1])
  screen.showOverState({})
  h.until(() => appEnv.curPmt === appEnv.dlgTalk && !appEnv.dlgTalk.needAddBages, 20_000)
  expect(shown()).toEqual([false, 0])
  appEnv.dlgTalk.closeDlg(0)
  h.until(() => ixo.curState === ixo.stAim)
  expect(shown()).toEqual([true, 1])
  // The rules may outlast the screen.
  screen.showChat()
  // The rules are still open here, and closing them after their screen has gone must leave no
  // dialog behind.
  screen.closeGame()
  h.until(() => ixo.deadOut)
  appEnv.closePmt()
  expect(appEnv.curPmt).toBeNull()
})

test("the flames in the lounge's four lamps burn on through a restart", async () => {
  const { h, start } = await openStories()
  const { screen, ixo } = start('ZellAiMa', 'CTAiMa_1')
  const { effects } = ixo.gameEnv
  screen.resetGame()
  h.tick(60)
  // With any other effects object the list is empty, and the count of four fails.
  const runs = effects instanceof RunningEffects ? RunningEffects.runs(effects) : []
  expect(runs.filter(({ def }) => def?.name === 'SGFire')).toHaveLength(4)
})

test('the result leads on to the next table with its own clock, and to the map when a match follows', async () => {
  const { h, wallet, map, start } = await openStories()
  const { screen, ixo, shoot, untilClosed } = start('ZellXiaoYing', 'CTXiaoYing_3_1')
  const { cash } = wallet
  for (const code of ['CTXiaoYing_3_1', 'CTXiaoYing_3_2', 'CTXiaoYing_3_3']) {
    h.until(() => screen.startVO.codeName === code && ixo.curState === ixo.stAim)
    h.tick(60)
    // A clock carried over from the table before would already stand higher.
    expect(screen.getTime(), code).toBeLessThan(1100)
    lineOf('ZellXiaoYing', code).forEach(shoot)
    h.until(() => ixo.curState === ixo.stOverXS, 20_000)
    expect(screen.startVO.subGame?.winStar, code).toEqual([1, 1, 1])
    screen.nextGame()
  }
  untilClosed()
  h.tick(120)
  // Cash was read after the first start, so the 200 were spent on what followed it.
  expect([cash - wallet.cash, map.curStage?.codeName, h.traps]).toEqual([200, 'CTXiaoYing', []])
})

test('a stage that speaks of the master view has a button for it, which alone costs a use and the star', async () => {
  const { h, start, confirm } = await openStories()
  const { screen, ixo } = start('ZellMaLi', 'CTMaLi_0')
  confirm()
  h.until(() => ixo.curState === ixo.stAim)
  const aim = ixo.stAim as stAimX
  const { btnMasterView: button, boxRuler } = aim.uiBox
  // Presses the button and tells whether the master view is open afterwards.
  const tap = () => {
    const [x, y] = button.local2Scr([0, 0])
    h.tap(x, y)
    h.tick(30)
    return aim.camMode === aim.MOD_MASTER
  }
  const stars = () => screen.startVO.getWinStar?.()
  h.tick(60)

  const azimuth = aim.camAngleZ
  const [x, y] = boxRuler.local2Scr([100, 50])
  h.drag([x, y], ...Array(5).fill([x + 50, y]))
  // The default tolerance is 0.005, so an azimuth that had not moved, 0.01 away, would fail.
  expect(aim.camAngleZ).toBeCloseTo(azimuth - 0.01)
  expect([aim.camMode, stars()]).toEqual([aim.MOD_STD, [1, 1]])

  // Three uses, however often it is opened in a turn.
  const turns = Array.from({ length: 4 }, () => {
    const first = tap()
    aim.setCamMode(aim.MOD_STD)
    h.tick(30)
    const opened = [first, tap()]
    // Leaving the aiming state and entering it again stands for a new turn.
    ixo.switchState(null, 1)
    ixo.switchState(aim, 1, {})
    h.tick(60)
    return opened
  })
  // The second opening within a turn is free: six openings in three turns use up three, and the
  // fourth turn gets none.
  expect(turns).toEqual([...Array(3).fill([true, true]), [false, false]])
  expect(stars()).toEqual([1, 0])
})

test.each([
  ['CTPux_1', 'Pux', ''],
  ['CTDif_1', 'Dif', '40'],
  ['CTTest_1', 'Grv', '40'],
])(
  '%s has no end: it costs nothing, has no stars, and keeps its best score when the player leaves',
  async (code, mode, best) => {
    const { h, wallet, start } = await openStories()
    // start adds 100 to the wallet, so an unchanged sum after that means the stage took nothing.
    const cash = wallet.cash + 100
    const { screen, ixo, stage, untilClosed } = start('ZellMini', code)
    expect([wallet.cash, screen.startVO.getStarInfo?.([1, 1])]).toEqual([cash, null])
    Puzzle.begin(h, mode)
    // The score is set by hand, since only its keeping is tested. The first row expects no cookie
    // despite the same 40.
    Object.assign(ixo.gameLogic, { curScore: 40 })
    screen.closeGame()
    untilClosed()
    expect([h.page.getCookie('ZUVOziv', screen.startVO.codeName ?? ''), stage.winNum]).toEqual([best, 0])
  },
)
