/*
 * Runs the menu page with a small game page beside it and follows one 3D table between the two.
 * The menu's frame draws the table until a game starts, and takes it back when that game closes.
 * Each test opens its own headless page and drives it by ticks; the game page's log shows how far
 * a start has come, and the published view tells who draws the table. The later tests cover the
 * menu's own table: its choice of balls, turning by finger, dimming, and the inset views and
 * pockets of a running game.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import game_envsnk from '#pool/ixo/Pool/game/table/game_envsnk.ts'
import lending from '../pages/lending.ts'

const open = async () => {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({ default: lending }) } })
  h.tick(120)
  const { lending: game } = h.page
  return { h, game, frame: game.app.gameFrame, log: game.log }
}
/** Views of the 3D game that are rendered now. */
const drawn = (h: Awaited<ReturnType<typeof open>>['h']) => h.scenes.views().map(view => view.publish)

test('the menu lends its table to a game, whose last view it takes back', async () => {
  const { h, game, frame, log } = await open()
  expect(drawn(h)).toEqual(['ShowView://PoolCam'])
  const eye = frame.game!.getStage().getCurCamPos()

  const { gameEnv } = game.open()
  h.until(() => log.includes('game starts'), 1000)
  expect(log).toEqual(['hears of marks', 'table stands', 'game starts'])
  const start = gameEnv.stage.getCurCamPos()
  // The game's camera begins within 3 units of where the menu's stood, so the change of owner
  // shows no jump.
  expect(Math.hypot(...start.map((n, i) => n - eye[i]!))).toBeLessThan(3)
  expect(gameEnv.staticSenceObjs).toHaveLength(5)
  // Menus that wake up meanwhile leave the game its table.
  frame.showGame('Snk')
  h.until(() => game.app.sound.curMusic === 'game.mp3')
  expect(drawn(h)).toEqual(['PoolView://PoolCam'])

  const last = gameEnv.stage.getCurCamPos()
  game.close()
  // The second close must do nothing: the log gains a single "balls cleared".
  game.close()
  expect(log.slice(3)).toEqual(['balls cleared'])
  h.until(() => game.app.sound.curMusic === 'menu.mp3')
  // The menu goes on from the position that the game's camera had just before it closed.
  expect(frame.initCamPos).toEqual(last)
  h.tick(2)
  expect(drawn(h)).toEqual(['ShowView://PoolCam'])
  expect(h.traps).toEqual([])
})

test('a game that closes at once never takes the table', async () => {
  const { h, game, log } = await open()
  game.open()
  h.advance(100)
  game.close()
  h.tick(60)
  // "table stands" is missing from the log, so the close came before the game had touched the
  // table.
  expect(log).toEqual(['hears of marks'])
  expect(drawn(h)).toEqual(['ShowView://PoolCam'])
  // One that closes while its scene loads never starts.
  game.open().gameEnv.initGame()
  game.close()
  h.tick(60)
  expect(log).not.toContain('game starts')
  expect(drawn(h)).toEqual(['ShowView://PoolCam'])
})

test('of several table requests by a menu, the last one wins', async () => {
  const { h, frame } = await open()
  // Counts meshes by file name, the cue ball included: 9 + 1, 15 + 1, and 21 + 1 for snooker.
  const balls = () => h.scenes.views()[0]!.meshes.filter(({ file }) => /ball_(cue|\d\d)\./.test(file)).length
  for (const [modes, count] of [
    [['9Ball'], 10],
    [['Snk', '9Ball', '8Ball'], 16],
    [['8Ball', 'Snk'], 22],
  ] as const) {
    // No tick passes between the requests, so each one replaces its forerunner before a table can
    // be built.
    for (const mode of modes) frame.showGame(mode)
    h.tick(60)
    expect(balls()).toBe(count)
  }
})

test('a finger turns the table, unless it is dimmed', async () => {
  const { h, frame } = await open()
  // The camera's direction as seen from the table's centre, which is at (50, 50).
  const side = () => {
    const [x, y] = frame.game!.getStage().getCurCamPos() as [number, number]
    return Math.atan2(y - 50, x - 50)
  }
  const turn = () => {
    const before = side()
    const path = Array.from({ length: 40 }, (_, i) => [300 + 5 * i, 900] as const)
    h.drag(...path)
    // The difference of two angles can be negative, so a full turn is added before the remainder
    // is taken. A small turn the wrong way thus comes out near 6.28 and fails both checks.
    return (side() - before + 2 * Math.PI) % (2 * Math.PI)
  }
  // 195 units to the right are 1.7 radians; the camera follows with a short delay.
  expect(turn()).toBeCloseTo(1.5, 0)
  // Lets the camera come to rest; what is left of the first turn would otherwise count towards the
  // second.
  h.tick(600)
  frame.setDimmed(1)
  h.tick(20)
  expect(turn()).toBeLessThan(0.1)
  // A dimmed table is not drawn.
  expect(drawn(h)).toEqual([])
  frame.setDimmed(0)
  expect(drawn(h)).toEqual(['ShowView://PoolCam'])
})

test('the lights dim behind lists and results in 20 ticks, then a list freezes the table', async () => {
  const { h, frame } = await open()
  h.tick(100)
  const sun = frame.appEnv.form.getLayer('3DScene').getSunLight()
  const levels = (ticks: number) =>
    Array.from({ length: ticks }, () => {
      h.tick()
      return h.scenes.views()[0]?.lamps
    })
  sun.setEnable(0)
  // The second name takes the tenth level. Half of the way from 1 to 0.45 is 0.725.
  const [first, , , , , , , , , middle] = levels(20)
  expect(first).toBeGreaterThan(0.95)
  expect(middle).toBeCloseTo(0.725)
  expect(levels(1)).toEqual([0.45])
  frame.setDimmed(1)
  // One tick before the end of the second fade: 0.45 less 19/20 of 0.12 is 0.336.
  expect(levels(19).at(-1)).toBeCloseTo(0.336)
  levels(2)
  expect(drawn(h)).toEqual([])
  sun.setEnable(1)
  frame.setDimmed(0)
  expect(levels(21).at(-1)).toBe(1)
})

test.each([
  ['pool', game_env, [50, 39.3, 1]],
  ['snooker', game_envsnk, [50, 39.12, 1]],
] as const)('%s table: inset views, pockets', async (_, env, behind) => {
  const { h, game, log } = await open()
  const table = game.open(env).gameEnv
  h.until(() => log.includes('game starts'), 1000)
  const eye = () => table.stage.getExView(0)!.getCamera().getPos()

  table.sideCamInHole(0, 2)
  expect(eye().map(n => +n.toFixed(4))).toEqual(behind)
  const ball = (x: number, y: number) => ({ getPos: () => [x, y, 0.55] })
  Object.assign(table.gameLogic, { balls: [ball(40, 50), ball(50, 50), ball(40, 50)] })
  table.hitCamOnBall(0, 1)
  // The eye is on the line from ball 0 through ball 1, 5 units beyond ball 1.
  expect(eye()).toEqual([55, 50, 2.5])
  // Two balls in one place, and a ball that is gone, leave the camera where it is.
  table.hitCamOnBall(0, 2)
  table.hitCamOnBall(0, 7)
  expect(eye()).toEqual([55, 50, 2.5])

  const pocket = (x: number, y: number) => table.pos2Pocket([x, y, 0])
  // A pocket answers only close by: (35, 43) is 1.41 units from the first point and already gives
  // -1, as the table's centre does.
  expect([pocket(34, 42), pocket(35, 43), pocket(50, 57), pocket(50, 50)]).toEqual([0, -1, 3, -1])
  for (let i = 0; i < 6; i++) table.aniPocket(i)
  h.tick(60)
})
