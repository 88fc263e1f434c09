/*
 * Plays the ball shooter with a finger on an opened page and checks the logic, the screen and the
 * stored best score. `open` makes a small stage from a map and a deal, and the returned game has
 * its rule talk closed already. From there the tests touch points of the cloth, let ticks pass and
 * read `lgcPuz` and the field. Several also demand that `h.traps` stays empty, even after the game
 * has been left.
 */
import { expect, test } from 'vitest'
import { puzzleStages } from '#pool/data/dlc/puzzles/stages.ts'
import type { PuzzleStage } from '#pool/ixo/Pool/game/puzzles/puzzleStage.ts'
import { openMatchPage } from '../match/fixture.ts'
import { dealing, Puzzle, testStage } from './fixture.ts'

/**
 * A dealt 0 matches the digit 1 of a map: BLUE and a `11` on the field make a group of three.
 */
const [BLUE, RED, BOMB, LASER] = [0, 1, 16, 17]
const AHEAD = [45, 50]

async function open(map: string, deal: number[], more: Partial<PuzzleStage> = {}) {
  const h = await openMatchPage()
  h.tick(60)
  // `more` is laid over the stage itself, not over its rule, and has to be there before the stage
  // is opened.
  const stage = Object.assign(testStage(h, 'Puz', map, { ballSets: dealing(...deal) }), more)
  const game = Puzzle.open(h, stage)
  return { h, game, logic: game.ixo.lgcPuz, appEnv: h.page.appEnv }
}

// Straight ahead lies place 4 of the even rows; places 4 and 5 of the odd ones lie on either side of it.
test.each([
  ['a group of three', '3333*3333 ....33 ...11', [BLUE], { curScore: 3, curCombo: 1 }, -0.5],
  ['a pair', '3333*3333 ....33 ....1', [BLUE], { curScore: 0, curCombo: 0 }, 0.5],
  ['a group that held three more', '3333*3333 ....33 ..111 ..22 ..2', [BLUE], { curScore: 6 + 3 }, -1],
  [
    'a bomb, which spares the star and wastes a coin',
    '3...*...3 ....3 ...$',
    [BOMB],
    { curScore: 3, curCoin: 0, gameEnd: 0 },
    -0.5,
  ],
  [
    'a laser through a coin',
    '33333333* ....33 ....$',
    [LASER],
    { curScore: 23, curCoin: 1, curCombo: 0 },
    -0.5,
  ],
])('%s', async (_, map, deal, counts, moved) => {
  const { h, game, logic } = await open(map, deal)
  // Current and target position start equal, so the difference read at the end comes from the
  // shot: a miss adds 0.5, a group of three takes 0.5 away.
  game.field.setCurPos(4)
  game.field.setTgtPos(4)
  game.shootAt(AHEAD)
  // `shootAt` returns three ticks after the next ball is ready; the shown score gets more time
  // before it is compared with the counted one.
  h.tick(120)
  // In the third case the ball and three 1s form a group of four, worth 4 * 3 / 2 = 6. The three
  // balls that lose their hold add 3 * 2 / 2 = 3.
  expect(logic).toMatchObject(counts)
  expect([game.field.getTgtPos() - 4, game.screen.showScore, h.traps]).toEqual([moved, logic.curScore, []])
})

test.each([
  ['a shot that pops nothing', (game: Puzzle) => game.shootAt(AHEAD)],
  ['a ball that leaves the table', ({ ixo }: Puzzle) => ixo.lgcPuz.OnShootBallDrop()],
])('%s ends the combo', async (_, miss) => {
  // The first shot has to pop a group, or there would be no combo for the miss to end.
  const { game, logic } = await open('3333*3333 ....33 ...11', [BLUE, RED])
  game.shootAt(AHEAD)
  expect(logic.curCombo).toBe(1)
  miss(game)
  expect(logic.curCombo).toBe(0)
})

test('a press behind the lose line, and a touch that is cancelled, shoot nothing; a drag keeps its last aim', async () => {
  const { game, logic } = await open('3333*3333', [BLUE])
  game.touch('press', [57, 50])
  game.touch('move', AHEAD)
  game.touch('lift', AHEAD)
  game.touch('press', AHEAD)
  game.touch('cancel', AHEAD)
  expect(logic.runBall).toBeNull()
  // The drag ends at x = 60, even further back than the refused press at 57, so the shot still
  // follows the aim of [52, 56].
  game.touch('press', [52, 56])
  game.touch('move', [60, 45])
  game.touch('lift', [60, 45])
  expect(logic.runBall?.getVSpeed().map(v => Math.round(v))).toEqual([-14, 14, 0])
  // Within these ticks the ball meets the side of the table, which turns its y speed round and
  // keeps its x speed.
  game.h.tick(8)
  expect(logic.runBall?.getVSpeed().map(v => Math.round(v))).toEqual([-14, -14, 0])
})

test('the star wins, with one result and a best score; the clock and later ends change nothing', async () => {
  const { h, game, appEnv } = await open('3333*3333', [RED], { timeLimit: 4000 })
  game.shootAt(AHEAD)
  // The time is read right after the win. A second end is then reported by hand and the clock gets
  // 400 ticks, yet result, time and stored score must stay those of the first end.
  const time = game.screen.getTime()
  game.screen.showOverState({}, 1, 1)
  h.tick(400)
  expect([game.screen.gameResult, game.screen.getTime(), h.page.getCookie('ZUVOziv', 'test')]).toEqual([
    1,
    time,
    '50',
  ])
  expect(appEnv.curPmt).toBe(appEnv.dlgTalk)
  appEnv.dlgTalk.closeDlg(1)
  h.until(() => game.ixo.deadOut)
  expect([h.scenes.current(), h.traps]).toEqual([appEnv.gameFrame.game, []])
})

test.each([
  ['the field passes the line', {}],
  ['the time is up', { timeLimit: 1500 }],
])('the stage is lost when %s', async (_, more) => {
  // The first seven balls differ in colour, so they form no group among themselves; after them 7
  // is dealt for ever.
  const { h, game } = await open('3333*3333 .333333333', [BLUE, RED, 3, 4, 5, 6, 7], more)
  for (let shot = 0; shot < 40 && !game.screen.gameOver; shot++) game.shootAt(AHEAD)
  expect([game.screen.gameResult, h.page.getCookie('ZUVOziv', 'test'), h.traps]).toEqual([-1, '', []])
})

test.each([1, 12, 25, 40])('leaving %i ticks after a winning shot leaves nothing behind', async ticks => {
  const { h, game, appEnv } = await open('3333*3333 ..1', [BLUE], { timeLimit: 9000 })
  // `tap` does not wait as `shootAt` does, so the game can be left while the shot is still going
  // on.
  game.tap(AHEAD)
  h.tick(ticks)
  game.leave()
  const sounds = h.sounds.length
  h.tick(900)
  expect([appEnv.curPmt, h.sounds.length, h.traps]).toEqual([null, sounds, []])
  // Whether the win came before the leaving depends on `ticks`; the stored score must agree with
  // the result either way.
  expect(h.page.getCookie('ZUVOziv', 'test')).toBe(game.screen.gameResult === 1 ? '50' : '')
})

test('a second game of one stage deals its first sets again', async () => {
  const h = await openMatchPage()
  h.tick(60)
  // Both games share this one stage object, so sets used up by the first would be missing in the
  // second.
  const stage = puzzleStages.CTPuz_16(h.page)
  for (const _ of [1, 2]) {
    const game = Puzzle.open(h, stage)
    const { lgcPuz } = game.ixo
    expect([lgcPuz.aimBall?.laser, lgcPuz.waitBall?.bomb, game.field.getTgtPos()]).toEqual([
      1,
      1,
      expect.closeTo(-27.6),
    ])
    game.shootAt(AHEAD)
    expect(lgcPuz.waitBall?.puz_color).toBeLessThan(7)
    game.leave()
  }
})

test('the editor saves a map and loads it back; an unreadable file changes nothing and says so', async () => {
  const { h, game } = await open('1', [BLUE], { isEdit: 1 })
  const press = (id: string) => {
    const [x, y] = game.screen.uiBox.requireItem(id).local2Scr([0, 0])
    h.tap(x, y)
    h.tick(3)
  }
  // The answer is queued before the button asks for it. A load that opens no dialog returns the
  // text of an earlier one, so the result counts just where a message is due.
  const load = (name: string, text?: string) => {
    h.answers.openFile.push({ name, text })
    press('BtnLoad')
    return h.dialogs.at(-1)?.args[0]
  }
  const codes = () => [game.field.getBallAt(4, 0)?.colorType, game.field.getBallAt(4, 6)?.colorType]
  press('BtnColor9')
  game.tap([41.8, 50])
  h.answers.saveToFile.push('mine')
  press('BtnSave')
  press('BtnDel')
  game.tap([41.8, 50])
  expect([codes(), game.ixo.lgcPuz.runBall]).toEqual([[12, undefined], null])
  for (const text of ['{', '{"map": [1]}', '[]']) expect(load('mine.tab', text)).toBe('Tab load failed!')
  expect(load('gone.tab')).toBe('Tab load failed!')
  // No text is given here: the path that saving left in the cookie has to lead to the file, while
  // `gone.tab` leads to none.
  load(h.page.getCookie('QEVPoolPath', 'TAB'))
  expect(codes()).toEqual([12, 11])
  expect(load('bomb.tab', '{"map": [[null, 7, null, null, {"color": 16}]]}')).toBe('Bombs left out: 1')
  expect([codes(), h.traps]).toEqual([[undefined, 11], []])
})
