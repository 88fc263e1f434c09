/*
 * Works the layout editor as a user does, with clicks, drags, typed fields and files, and checks
 * the result through `editor.files.record()`, the layout as it would be saved. The fixture queues
 * the answer to a file dialog before it clicks the button that asks for it. `testPlay` opens a
 * second page on the same storage, so a layout must be saved before it can be played there. The
 * two editors, for coin tables and for snooker, share these helpers but differ in ball keys and in
 * what a save adds.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import { puzzles } from '#pool/data/dlc/coinTables/puzzles.ts'
import { rookieTables } from '#pool/data/dlc/coinTables/rookieTables.ts'
import ZellAdvance from '#pool/data/dlc/coinTables/ZellAdvance_xs.ts'
import { FAMOUS } from '#pool/data/dlc/snooker/famous.ts'
import { TRAINING } from '#pool/data/dlc/snooker/training.ts'
import type { StoryReceiver } from '#pool/data/story/defs.ts'
import { formatLayout, parseLayout } from '#pool/ixo/Pool/game/editor/layoutFile.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import type { Aiming } from '#pool/ixo/Pool/ui/aim/aiming.ts'
import { scripts } from '#pool/scripts.ts'
import { shoot } from '../match/fixture.ts'
import { openEditor, stateOf } from './fixture.ts'

/**
 * The story script fills this object in, and its layouts are then found under `curStoryDef`.
 */
const advance: StoryReceiver = {}
ZellAdvance(advance)

// The third column holds what a save adds to a layout that lacks it. A value of the layout's own
// wins, because it is spread last.
test.each([
  ['BtnEdit', { ...rookieTables, ...puzzles, ...advance.curStoryDef?.layouts }, {}],
  ['BtnEditSnk', { ...TRAINING, ...FAMOUS }, { coins: [], limitGemNum: 100 }],
] as const)(
  '%s: every shipped layout passes through load and save unchanged',
  async (id, layouts, added) => {
    // One editor takes all the layouts in turn, so anything left over from the one before would
    // show up as a difference.
    const { h, editor, lastAlert } = await openEditor(id)
    for (const [code, layout] of Object.entries(layouts)) {
      editor.files.loadText(formatLayout({ ...layout }))
      h.tick(3)
      expect(lastAlert(), code).toBeUndefined()
      const saved = parseLayout(h.tqz, formatLayout(editor.files.record()))
      // The shipped layout goes through JSON as well, so that both sides hold just what a file can
      // carry.
      expect(saved, code).toEqual(JSON.parse(JSON.stringify({ ...added, ...layout })))
    }
    expect(h.traps).toEqual([])
  },
  60_000,
)

test('a stage with a moving coin is built, saved, loaded and played', async () => {
  const { h, editor, click, drag, type, save, load, item, testPlay } = await openEditor('BtnEdit')
  click('BtnBall3')
  // Too close to the cue ball at [42, 50], so no ball is set.
  drag([42.2, 50.7])
  expect(editor.logic.ballAt(3)).toBeNull()
  // This drag ends on the cue ball. Ball 3 stays at the last place that was free, and 55.2 and
  // 50.2 are recorded as 55 and 50.
  drag([45.37, 50.92], [55.2, 50.2], [42.2, 50.2])
  click('BtnType2', 'BtnCoin0')
  drag([50.04, 45.04])
  click('bomb', 'path', 'circle')
  // `type` returns what the field shows afterwards: text that is no number falls back to the old
  // 2, and 3 is taken.
  expect([type('radius', 'wide'), type('radius', '3')]).toEqual(['2', '3'])
  click('rotate', 'duplicate', 'coin', '2pos', 'multiple')
  // The press lies beside the table, so the drag counts from its first point on it.
  drag([70, 50], [60.05, 50.05], [61.05, 48.05], [70, 50])
  // The copy was switched to `2pos` while the first coin kept its circle, so the two do not share
  // a mover.
  expect(editor.logic.editCoins.all().map(coin => coin.getMoverByIdx(0)?.type)).toEqual(['circle', '2pos'])
  // The answer must be waiting before the click that opens the prompt. It names the new attribute,
  // which the record then holds with the typed value 1.
  h.answers.prompt.push('noRuler')
  click('Att_', 'Att_')
  type('Att_', '1')

  const record = editor.files.record()
  expect(record).toMatchObject({
    aimAid: 3,
    noRuler: 1,
    balls: [
      { ballId: 0, pos: [42, 50, 0.55] },
      { ballId: 3, pos: [55, 50, 0.55] },
    ],
    coins: [
      {
        coinId: 0,
        pos: [48, 56, 0.55],
        bomb: 1,
        mover: { radius: 3, init_ang: Math.PI / 2, max_ang: Math.PI },
      },
      { coinId: 1, pos: [48, 56, 0.55], mover: { pos1: [48, 55.5, 0.55] } },
    ],
  })
  save('mine')
  expect(item('FilenameObj').getText()).toBe('mine')
  // Emptying the table first makes sure that the record compared below comes from the file.
  click('BtnReset')
  expect(editor.files.record()).toMatchObject({ balls: [{ ballId: 0 }], coins: [] })
  load('mine.js')
  expect(editor.files.record()).toEqual(record)

  const second = await testPlay()
  expect(stateOf(second)?.uiGameUI.startVO.rule).toEqual(record)
  expect([stateOf(second)?.curState?.name, h.traps, second.traps]).toEqual([
    expect.stringMatching(/^stAim/),
    [],
    [],
  ])
})

test('the computer places, aims and pots; a save then holds the table from before the shot', async () => {
  const { h, editor, click, drag, item } = await openEditor('BtnEdit')
  click('BtnBall1')
  drag([63.2, 55.2])
  click('BtnAIPlace')
  h.tick(200)
  const before = editor.files.record()
  click('BtnAIAim')
  h.until(() => item('BtnShoot').getDisplay(), 5000)
  click('BtnShoot')
  // The controls are hidden while the shot runs, and their return is the sign that it is over.
  expect(editor.hud.uiBox.getDisplay()).toBe(0)
  h.until(() => editor.hud.uiBox.getDisplay())
  // A ball on the table has a height of 0.55; a potted one lies below 0.
  expect(editor.logic.ballAt(1)?.getPos()[2]).toBeLessThan(0)
  // Ball 1 is down by now, yet the record still has it in its old place. The aim is the one thing
  // added.
  expect(editor.files.record()).toEqual({ ...before, aimDit: [expect.any(Number), expect.any(Number), 0] })
  drag([50.2, 50.2])
  h.tick(30)
  expect(editor.logic.ballAt(1)?.getPos()).toEqual([50, 50, 0.55])
  // 46 is the Delete key. It removes the ball that was just dragged back, and the record no longer
  // has an aim either.
  h.key(46)
  h.tick(2)
  expect([editor.logic.ballAt(1), editor.files.record().aimDit, h.traps]).toEqual([null, undefined, []])
})

test('a bad file or setting gets a message that says what is wrong, and changes nothing', async () => {
  const { h, editor, click, load, save, type, lastAlert } = await openEditor('BtnEdit')
  const before = editor.files.record()
  // Stores the untouched table, which is loaded again further down to show that a good file still
  // works after all the bad ones.
  save('mine.js')
  const cue = '{"ballId": 0, "pos": [40, 50, 0.55]}'
  // Each text carries a valid cue ball or a whole layout where it can, so that the named fault is
  // what stops it. The 9000 nested brackets come to 18,000 characters, far shorter than the
  // 400,000 of the text that is too large, so they are turned down for their number and not for
  // their length.
  for (const [text, why] of [
    [`__SubGame.rule = {"balls": [${cue}], "shield": steal()};`, 'a call'],
    [`__SubGame.rule = {"balls": [${cue}, {"ball`, 'cut short'],
    [`{"balls": [${cue}], "note": "${'x'.repeat(400_000)}"}`, 'too large'],
    [`{"balls": [${cue}], "note": ${'['.repeat(9000)}${']'.repeat(9000)}}`, 'too many'],
    [formatLayout({ ...Object.values(TRAINING)[0] }), 'snooker editor'],
    [`{"balls": [${cue}, {"ballId": 1, "pos": [50, "a", 0.55]}]}`, 'balls[1].pos[1]: a number'],
    [`{"balls": [${cue}], "coins": [{"pos": [50, 50], "mover": {"type": "circle"}}]}`, 'mover.radius'],
    [`{"balls": [${cue}, ${cue}]}`, 'twice'],
    ['{"aimAid": 3}', 'balls: a list'],
  ]) {
    load('mine.js', text)
    expect(lastAlert()).toMatch(/^Tab load failed!/)
    expect(lastAlert()).toContain(why)
    expect(editor.files.record()).toEqual(before)
  }
  const alerts = () => h.dialogs.filter(({ name }) => name === 'alert').length
  // `lastAlert` would still return an old message, so silence is proved by counting.
  const told = alerts()
  click('BtnReset')
  load('mine.js')
  expect([editor.files.record(), alerts()]).toEqual([before, told])
  // The field takes the text as it is; the complaint comes with the save.
  type('Att_aimAid', 'three')
  save('broken')
  expect(lastAlert()).toContain('aimAid: a JSON value')
  load('called.js', `{"balls": [${cue}]}; steal()`)
  expect(lastAlert()).toContain('a call')
  // The name of the last file is kept even though its load failed.
  expect([h.page.getCookie('QEVPoolPath', 'TAB'), h.traps]).toEqual(['called.js', []])
})

test('a snooker position is built, saved and played from a score of 0, with one shot to take back', async () => {
  const { h, editor, click, drag, type, save, lastAlert, testPlay } = await openEditor('BtnEditSnk')
  save('bare')
  expect(lastAlert()).toContain('a red is on, but none is left')
  click('BtnType0', 'BtnBall0', 'BtnBall0')
  drag([60.04, 52.04])
  click('BtnBall21')
  drag([58, 45])
  // `resetPos` undoes the drag of ball 21: the last entry of the record is back near [63.08, 50],
  // not at [58, 45].
  click('resetPos', 'BtnBall1')
  drag([63.02, 55.02])
  expect(editor.files.record()).toMatchObject({
    lgcState: 1,
    playerScores: [0, 0],
    balls: [
      { pos: [60, 52, 0.39] },
      { idx: 1, pos: [63, 55, 0.39] },
      {},
      {},
      {},
      {},
      {},
      { pos: [expect.closeTo(63.08, 1), 50, 0.39] },
    ],
  })
  type('Att_aimBall', '7')
  save('one.red')

  const second = await testPlay()
  const ixo = stateOf(second)
  if (!ixo) throw new Error(`no stage: ${second.dialogs[0].args}`)
  const { lgc147Edit: logic, uiGameUI: screen } = ixo
  // Nothing has been played yet, so this must neither change the score nor use up one of the 3
  // undos.
  screen.undoGame?.(1)
  expect([logic.playerScores[0], logic.undoCount]).toEqual([0, 3])
  const aim = ixo.stAim as Aiming
  const firstAim = aim.camAngleZ
  shoot(second, ixo, 200)
  screen.speedUpOn()
  expect(screen.uiBox.requireItem('BtnSpeed').getDisplay()).toBe(1)
  // There is something to take back once the shot has been settled, so the score is read after
  // that.
  second.until(() => logic.undoVO)
  expect([logic.playerScores[0], onTable(logic.balls[1])]).toEqual([1, false])
  screen.undoGame?.(1)
  expect([logic.playerScores[0], onTable(logic.balls[1]), logic.undoCount]).toEqual([0, true, 2])
  second.tick(60)
  // The undo brings back the aim from before the shot along with the balls.
  expect([ixo.curState?.name, aim.camAngleZ]).toEqual(['stAim', firstAim])
  expect(second.page.getCookie('QEVSaved', 'one.red')).toBe('')

  // With no ball on the table, both buttons of the computer have nothing to work with and must
  // leave it empty without a trap.
  click('BtnReset', 'BtnAIPlace', 'BtnAIAim')
  expect([editor.files.record().balls, h.traps, second.traps]).toEqual([[], [], []])
})

const coinRow = (length: number) =>
  Array.from({ length }, (_, coinId) => ({ coinId, pos: [38 + coinId, 45] }))
// The 18 coins are 2 more than the 16 that can be played, and in snooker a single coin is already
// one too many.
test.each([
  ['BtnEdit', 'ballId', 1, { shield: 0, coins: coinRow(18) }, 'only its first 16 coins: it leaves out the 2'],
  ['BtnEditSnk', 'idx', 21, { lgcState: 3, coins: coinRow(1) }, 'no coins: it leaves out the 1'],
] as const)(
  '%s: a save tells of coins that are not played; the test play is won, and closed',
  async (id, key, last, rest, told) => {
    const { h, load, save, lastAlert, testPlay } = await openEditor(id)
    load(
      'win.js',
      formatLayout({
        ...rest,
        balls: [
          { [key]: 0, pos: [60, 52] },
          { [key]: last, pos: [63, 55] },
        ],
      }),
    )
    save('win.js')
    expect(lastAlert()).toContain(told)

    const second = await testPlay()
    const ixo = stateOf(second)
    if (!ixo) throw new Error(`no stage: ${second.dialogs[0].args}`)
    // Goes straight to the shot without aiming. The way from [60, 52] to [63, 55] is [3, 3], so
    // equal speeds in x and y send the cue ball right at the other one.
    ixo.switchState(ixo.stShootRun, 1, { speed: [6, 6, 0], trq: [0, 0, 0] })
    second.until(() => ixo.curState === ixo.stOverXS, 5000)
    second.tick(400)
    expect(ixo.uiGameUI).toMatchObject({ gameResult: 1 })
    const [x, y] = ixo.stOverXS.uiBox.requireItem('BtnNext').local2Scr([0, 0])
    second.tap(x, y)
    second.until(() => ixo.deadOut, 2000)
    expect([h.traps, second.traps]).toEqual([[], []])
  },
)

test('a snooker table without colours is test-played with the balls that it has', async () => {
  const { load, save, testPlay } = await openEditor('BtnEditSnk')
  const balls = [
    { idx: 0, pos: [60, 52] },
    { idx: 1, pos: [63, 55] },
  ]
  load('red.js', formatLayout({ balls }))
  save('red.js')
  const second = await testPlay()
  const ixo = stateOf(second)
  if (!ixo) throw new Error(`no stage: ${second.dialogs[0].args}`)
  ixo.switchState(ixo.stShootRun, 1, { speed: [6, 6, 0], trq: [0, 0, 0] })
  // The game has to go on after the potted red, although there is no colour to play next.
  second.until(() => ixo.curState === ixo.stAim, 10_000)
  expect([ixo.lgc147Edit.playerScores[0], second.traps]).toEqual([1, []])
})

test('Escape asks before it throws the table away, and Quit leads back to the menu', async () => {
  const { h, editor, click } = await openEditor('BtnEdit')
  // 27 is the Escape key. The question has been asked, but the editor must still be alive
  // afterwards.
  h.key(27)
  h.tick(60)
  expect([h.dialogs.at(-1)?.name, editor.ixo.deadOut]).toEqual(['confirm', 0])
  click('BtnAIAim', 'BtnExit')
  h.until(() => editor.ixo.deadOut, 5000)
  // Delete is pressed once more after the editor has closed, to show that its key handling is gone
  // too.
  h.key(46)
  h.tick(60)
  expect([stateOf(h), h.traps]).toEqual([null, []])
})

test('the stage page without a file says so', async () => {
  const h = await createHeadless({ scripts, page: 'qev_stage' })
  h.until(() => h.dialogs.length, 10_000)
  expect(h.dialogs[0].args[0]).toContain('save a layout')
})

test('the screen keeps its match HUD hidden, and its bars and clock work all the same', async () => {
  const { h, editor } = await openEditor('BtnEdit')
  const screen = editor.ixo.uiGameUI
  const item = (id: string) => screen.uiBox.requireItem(id)
  let expired = 0
  screen.roundStart()
  // The clock must call back exactly once during the 60 ticks below, whatever is hidden.
  screen.startTimer(500, () => expired++, screen)
  const shown = ['BGBox', 'TopBox', 'ReplayBox', 'BoxAllBall', 'TimeBox1'].map(id => item(id).getDisplay())
  item('TopBox').setDisplay(1)
  h.tick(60)
  expect([shown, expired, h.traps]).toEqual([[0, 0, 0, 1, 1], 1, []])
})
