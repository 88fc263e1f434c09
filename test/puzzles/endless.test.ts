/*
 * Plays puzzle stages by taps and button presses and compares grid, chain or score with values
 * worked out beforehand. The two pop grid tests build their stage from a text of coloured cells,
 * the odd ball test takes a finished one. Each test ends by checking that `h.traps` is empty.
 */
import { expect, test } from 'vitest'
import { puzzleStages } from '#pool/data/dlc/puzzles/stages.ts'
import { tap } from '../ar/fixture.ts'
import { openMatchPage } from '../match/fixture.ts'
import { carryTo, pickFigure } from './endlessPlayers.ts'
import { Puzzle, testStage } from './fixture.ts'

test('pop grid: a chain pops when it can grow no further, and the grid settles and refills', async () => {
  const h = await openMatchPage()
  h.tick(60)
  const game = Puzzle.open(h, testStage(h, 'Pux', '4545455 2161617 1216767', { newColorNum: 1 }))
  const colours = () =>
    [0, 1, 2].map(line =>
      [0, 1, 2, 3, 4, 5, 6].map(col => game.field.getBallAt(col, line)?.puz_color ?? '.').join(''),
    )
  /** Taps cells, written as column and line, and gives the length of the chain after that. */
  const chain = (cells: string) => {
    for (const [col, line] of cells.split(' '))
      game.tap([46.4 + 1.2 * Number(line), 46.4 + 1.2 * Number(col)])
    return game.ixo.lgcPux.hotBalls.length
  }
  expect(chain('01 12'), 'a pair is dropped').toBe(0)
  expect(chain('02 11 11'), 'a second tap changes nothing').toBe(2)
  expect(chain('31'), 'not beside the last ball').toBe(0)
  expect(chain('02 11 22'), 'it can still grow').toBe(3)
  expect(chain('31 00'), 'no touch counts while it pops').toBe(0)
  h.tick(36)
  expect(colours()).toEqual(['1111455', '4545617', '2266767'])
  expect([chain('40'), h.traps]).toEqual([1, []])
})

test('odd ball: a run of right picks scores more each time, one pick a round; the watch ends with the game', async () => {
  const h = await openMatchPage()
  h.tick(60)
  const game = Puzzle.open(h, puzzleStages.CTDif_1(h.page))
  const { lgcDif } = game.ixo
  const hidden = () => h.scenes.views()[0].meshes.map(mesh => mesh.bones.filter(bone => bone.hidden).length)
  expect(hidden()).toEqual(lgcDif.figures.map(figure => (figure.isDiff ? 7 : 8)))
  const scores = [true, true, true, false, true].map(isDiff => {
    pickFigure(game, isDiff)
    return lgcDif.curScore
  })
  // Right picks in a row add 10, 15 and 20; the wrong one adds nothing and ends the run, so the
  // fifth adds 10 again.
  expect(scores).toEqual([10, 25, 45, 45, 55])
  // False sorts before true, so the odd figure is visited last.
  for (const figure of lgcDif.figures.toSorted((a, b) => Number(a.isDiff) - Number(b.isDiff))) {
    carryTo(game, figure.getPos())
    const from = figure.getPos()
    const distance = Math.hypot(...game.ixo.stage.getCurCamPos().map((v, i) => v - from[i]))
    expect(distance, 'the camera stops at a figure').toBeGreaterThan(1.9)
  }
  h.tick(100)
  expect([lgcDif.curScore, game.screen.showScore]).toEqual([55, 55])
  expect(h.device.filter(({ name }) => name === 'vibra').length).toBeGreaterThan(4)
  game.leave()
  h.tick(60)
  expect([game.screen.gameResult, h.page.appEnv.gameARObj, h.traps]).toEqual([-2, null, []])
})

test("the pop grid's editor puts a piece under the finger, and no chain starts", async () => {
  const h = await openMatchPage()
  h.tick(60)
  const game = Puzzle.open(h, Object.assign(testStage(h, 'Pux', '1'), { isEdit: 1 }))
  const codes = () => [game.field.getBallAt(4, 0)?.colorType, game.field.getBallAt(2, 5)?.colorType]
  const press = (id: string) => {
    tap(h, game.screen.uiBox.requireItem(id))
    h.tick(3)
  }
  press('BtnColor3')
  game.tap([52.4, 48.8])
  // The answer has to be queued before the press that asks for it.
  h.answers.saveToFile.push('grid')
  press('BtnSave')
  press('BtnDel')
  game.tap([52.4, 48.8])
  expect([codes(), game.ixo.lgcPux.hotBalls]).toEqual([[12, undefined], []])
  h.answers.openFile.push({ name: h.page.getCookie('QEVPoolPath', 'TAB') })
  press('BtnLoad')
  expect([codes(), h.traps]).toEqual([[12, 3], []])
})
