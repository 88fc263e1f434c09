/*
 * Plays the coin stage in a real browser, from its prompt to the pot. openStage opens the page and
 * returns the actions of a player, together with `until`, which moves the game on and reads its
 * state until that matches. The tests differ in where the view comes from: a drawn room, the
 * camera, a refused camera, or a tracked session of an emulated device. Each must bring the player
 * to the same spot at the table's side before `pot` can shoot.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { openPage, PAGE_TIMEOUT } from './open.ts'
import { EMULATOR, installPhone } from './xrEmulator.ts'

/** Folder for the pictures, for those who want to look at them. */
const PICTURES = process.env.PICTURES
/**
 * No digits means a difference below 0.5, which still tells an eye height of 15 from one of 14.25.
 */
const near = (...values: number[]) => values.map(value => expect.closeTo(value, 0))

/** The coin table with one ball, at its prompt. The window has half the page's units. */
async function openStage(name: string, before?: string | (() => void)) {
  const { page, context, tick, shot } = await openPage(
    'ar',
    '&stage&lang=EN',
    { width: 375, height: 667 },
    before,
  )
  // Runs inside the page, where `page` is the game's own object and not the browser tab. The
  // defaults cover a moment without a view or a top screen; `screen` is then undefined, which
  // `close` waits for.
  const read = () =>
    page.evaluate(() => {
      const { page, scenes } = window.host!.running
      const top = page.appEnv.getTopAppUI() as Partial<GameUI> | null
      const [{ eye = [], seeThrough = false, backdrop = 0 } = {}] = scenes.views()
      const [screen, state] = [top?.constructor.name, top?.ixo?.curState?.name]
      return { screen, state, result: top?.gameResult, eye, seeThrough, backdrop }
    })
  // Each poll first moves the game 20 ticks on, so waiting also makes progress.
  const until = (wanted: object) =>
    expect.poll(() => tick(20).then(read), { timeout: PAGE_TIMEOUT, interval: 20 }).toMatchObject(wanted)
  const look = async (step: string) => {
    if (!PICTURES) return
    await shot()
    await page.waitForTimeout(500)
    await shot(`${PICTURES}/ar-${name}-${step}.png`)
  }
  // The ticks between press, move and lift let the game see each of them. A drag by (0, 0) is a
  // tap, as in `ready`.
  const drag = async (x: number, y: number, dx: number, dy: number) => {
    await page.mouse.move(x, y)
    await page.mouse.down()
    await tick(2)
    await page.mouse.move(x + dx, y + dy, { steps: 2 })
    await tick(20)
    await page.mouse.up()
    await tick(2)
  }
  await until({ screen: 'uiARStart' })
  await tick(40)
  return {
    page,
    context,
    until,
    look,
    drag,
    ready: () => drag(187, 617, 0, 0),
    /** From the table's right side. */
    async pot() {
      // The height is left open because it differs between the tracked and the other views.
      await until({ state: 'stAim', eye: [...near(50, 27.5), expect.any(Number)] })
      await tick(30)
      await look('aim')
      // The window has half the page's units, so 25 pixels are a pull of 50.
      await drag(187, 470, 0, 25)
      await until({ result: 1 })
    },
    async close() {
      await page.evaluate(() => (window.host!.running.page.appEnv.getTopAppUI() as GameUI).closeGame())
      await until({ screen: undefined })
    },
  }
}
type Stage = Awaited<ReturnType<typeof openStage>>

/** 30 units ahead and 22.5 to the right. */
async function walkToTheSide({ page }: Stage) {
  // The wheel acts at the mouse's place, so the mouse has to be over the view first. Fifteen key
  // presses give 22.5 units, 1.5 for each, and lead from (20, 50) to (50, 27.5).
  await page.mouse.move(187, 250)
  await page.mouse.wheel(0, -2000)
  for (let i = 0; i < 15; i++) await page.keyboard.press('d')
}
/**
 * Returns the function that turns the phone further. The camera test goes from 30 to 120 degrees,
 * a quarter turn towards the table.
 */
async function holdPhone({ page, context }: Stage) {
  const session = await context.newCDPSession(page)
  const turnTo = (alpha: number) =>
    session.send('DeviceOrientation.setDeviceOrientationOverride', { alpha, beta: 58, gamma: 0 })
  await turnTo(30)
  return turnTo
}

test('drawn room: mouse, wheel and keys walk round the table', async () => {
  const stage = await openStage('drawn')
  await stage.ready()
  await stage.until({ state: 'stAim', seeThrough: false, eye: near(20, 50, 15) })
  await walkToTheSide(stage)
  // At 0.006 radians a pixel, a quarter turn takes about 262 pixels, which fits into the window
  // when started at x = 50.
  await stage.drag(50, 250, Math.PI / 2 / 0.006, 0)
  await stage.pot()
})

test('camera: the device turns the view; the camera is freed while the page is hidden, and at the end', async () => {
  const stage = await openStage('camera')
  const { page } = stage
  const turnTo = await holdPhone(stage)
  // A handle keeps hold of this very track, so its state can still be read after the game has let
  // go of it.
  const track = () =>
    page.evaluateHandle(() => (document.querySelector('video')!.srcObject as MediaStream).getTracks()[0])
  const setHidden = (value: boolean) =>
    page.evaluate(value => {
      // The property has to be configurable, or the second call could not define it again.
      Object.defineProperty(document, 'hidden', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, value)
  await stage.ready()
  await stage.until({ state: 'stAim', seeThrough: true })
  await stage.look('start')
  const first = await track()
  await setHidden(true)
  expect(await first.evaluate(({ readyState }) => readyState)).toBe('ended')
  await setHidden(false)
  await stage.until({ seeThrough: true })
  await walkToTheSide(stage)
  await stage.until({ eye: near(50, 27.5, 15) })
  await turnTo(120)
  await page.waitForTimeout(200)
  await stage.pot()
  const second = await track()
  await stage.close()
  expect(await second.evaluate(({ readyState }) => readyState)).toBe('ended')
})

test('a refused camera leads to the drawn room', async () => {
  // The phone reports its orientation here, so only the refusal can be what leads to the drawn
  // room.
  const stage = await openStage('refused', () => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await holdPhone(stage)
  await stage.ready()
  await stage.until({ state: 'stAim', seeThrough: false })
})

test('tracked: the table stands on the surface that is found, and stays when the system ends the session', async () => {
  // The function is pasted in as text and called at once, so it cannot use anything from its own
  // module's scope.
  const stage = await openStage('tracked', `${readFileSync(EMULATOR, 'utf8')};(${installPhone})()`)
  /** Metres; the phone looks down by 0.54, at the table top a metre away. */
  const standAt = (x: number, z: number, heading: number) =>
    stage.page.evaluate(
      ([x, z, heading]) => {
        // Half angles of a turn by `heading` about the vertical axis and a pitch of -0.54. Their
        // product is set in the order x, y, z, w; for heading 0 it is the pitch alone.
        const [cy, sy, cx, sx] = [
          Math.cos(heading / 2),
          Math.sin(heading / 2),
          Math.cos(-0.27),
          Math.sin(-0.27),
        ]
        window.xrDevice.position.set(x, 1.2, z)
        window.xrDevice.quaternion.set(cy * sx, sy * cx, -sy * sx, cy * cx)
      },
      [x, z, heading],
    )
  await stage.ready()
  await stage.until({ seeThrough: true, backdrop: 1, screen: 'uiVovStory' })
  await stage.look('search')
  await standAt(0, 0, 0)
  await stage.until({ state: 'stAim', eye: near(20, 50, 14.25) })
  // One metre ahead and 0.75 to the right are 30 and 22.5 units, so 30 units make a metre and the
  // eye arrives at (50, 27.5).
  await standAt(0.75, -1, Math.PI / 2)
  await stage.pot()
  await stage.page.evaluate(() => window.xrDevice.activeSession?.end())
  await stage.until({ seeThrough: false, eye: near(50, 27.5, 14.25) })
})
