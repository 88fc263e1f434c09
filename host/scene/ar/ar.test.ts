/*
 * Feeds made-up device readings to an AR view and checks where its camera ends up and when
 * onARReady is called. openAR binds a view to an AR object, sets the table's offset, starts AR and
 * runs one tick. The camera is placed only during a tick, so pose swaps the reading, runs one and
 * then returns eye and direction. The last table of cases sends touches and mouse through Input
 * instead of changing the reading.
 */
import { expect, test } from 'vitest'
import { Events } from '../../events.ts'
import { createHeadless } from '../../headless.ts'
import { Input, type InputEvent } from '../../input.ts'
import { openScene } from '../fixture.ts'
import { TQZ3DMatrix } from './matrix.ts'
import type { ARReading } from './tracker.ts'

const near = (...values: number[]) => values.map(value => expect.closeTo(value, 2))

/** A started AR scene whose device reports what the test says. */
function openAR(reading: ARReading, turned = false) {
  const device = { reading, running: false, reports: 0 }
  const ar_obj = { type: 'ar', surface_z: -3, onARReady: () => void device.reports++ } as const
  const view = { active: 1, ar_obj, ar_bind: 1, ar_scale: 30, ar_pos: [50, 50, 0] } as const
  const scene = openScene({ stage: { view } }, 'there', () => ({
    start: () => Object.assign(device, { running: true }),
    stop: () => Object.assign(device, { running: false }),
    read: () => device.reading,
  }))
  const camera = scene.stage.getMajorView().getCamera()
  const ar = scene.stage.getMajorView().getARObj()!
  // The matrix before makeInv puts the table 0.5 m below and 1 m ahead of the device; the inverse
  // leads from the device to the table. At scale 30 the eye starts 30 units short of the centre at
  // 50 and 15 above it, so at [20, 50, 15]; half a turn puts it at x 80.
  ar.setCameraOffsetTM(
    new TQZ3DMatrix()
      .makeRot(turned ? Math.PI : 0, 0, 1, 0)
      .transR(0, -0.5, -1)
      .makeInv(),
  )
  ar.start()
  scene.run(1)
  /** Eye and direction of the camera, after the device has reported `next`. */
  const pose = (next = device.reading) => {
    device.reading = next
    scene.run(1)
    return [...camera.getPos(), ...camera.getDit()]
  }
  return { ...scene, ar, device, pose }
}
const tracked = (x: number, y: number, z: number, surface: number[] | null = null): ARReading => ({
  way: 'tracked',
  // The device looks along the session's -x.
  pose: new TQZ3DMatrix().makeRot(Math.PI / 2, 0, 1, 0).transR(x, y, z).values,
  surface,
  halfHeight: 0.6,
})
const held = (alpha: number, beta: number): ARReading => ({
  way: 'camera',
  alpha,
  beta,
  gamma: 0,
  screenAngle: 0,
})

test.each([
  ['first', false, [20, 50, 15, 0.85, 0, -0.52]],
  ['second', true, [80, 50, 15, -0.85, 0, -0.52]],
])('the %s player looks at the table from his end', (_, turned, pose) => {
  const scene = openAR({ way: 'drawn' }, turned)
  expect([scene.pose(), scene.device.reports]).toEqual([near(...pose), 1])
})

test('a tracked table stands on the first surface, and keeps its place through bad poses and the end of the session', () => {
  const { pose, device, scenes, ar, game } = openAR(tracked(5, 1.5, 2))
  expect([device.reports, scenes.views()[0].backdrop]).toEqual([0, 1])
  // The device is 2 m from the surface point and 1 m above it. That gives x = 50 - 60 = -10, and z
  // = 30 - 3 = 27 because surface_z lies 3 below the table's zero.
  expect(pose(tracked(5, 1.5, 2, [3, 0.5, 2]))).toEqual(near(-10, 50, 27, 1, 0, 0))
  const walked = near(20, 35, 27, 1, 0, 0)
  // The new surface is ignored, because the first one has anchored the table.
  expect(pose(tracked(4, 1.5, 1.5, [0, 0, 0]))).toEqual(walked)
  // Has no effect: while tracking, only the device moves the eye.
  ar.fakeMove([1, 1, 1])
  const broken = { ...tracked(0, 0, 0), pose: Array(16).fill(Number.NaN) }
  const later: ARReading[] = [
    broken,
    { way: 'starting' },
    held(2, Math.PI / 2),
    held(Number.NaN, 0),
    { way: 'drawn' },
  ]
  for (const reading of later) expect(pose(reading)).toEqual(walked)
  expect([device.reports, scenes.views()[0].seeThrough]).toEqual([1, false])
  scenes.freeGame(game)
  expect(device.running).toBe(false)
})

test.each([
  ['no surface', tracked(5, 1.5, 2), 12],
  ['no answer to the permission', { way: 'starting' } as const, 15],
])('with %s the game goes on after 20 s', (_, reading, height) => {
  const { run, device, pose } = openAR(reading)
  // With the tick in openAR this makes 1191, still within the 1200 of the search; the next 20 pass
  // it. Without a surface the table is guessed 0.5 m below the device and surface_z lowers the eye
  // from 15 to 12, while a pending permission leaves the start pose alone.
  run(1190)
  expect(device.reports).toBe(0)
  run(20)
  expect([device.reports, pose().slice(0, 3)]).toEqual([1, near(20, 50, height)])
})

test('on the camera’s picture the device turns and tilts the view, from whatever heading it had', () => {
  const { pose } = openAR(held(2, Math.PI / 2))
  // The first reading only fixes which alpha counts as straight ahead. A quarter turn to the left
  // then faces the table's y, and a beta of 60 degrees looks 30 below level: cos 0.866, sin 0.5.
  expect(pose(held(2 + Math.PI / 2, Math.PI / 3))).toEqual(near(20, 50, 15, 0, 0.866, -0.5))
})

const finger = (kind: 'press' | 'move', pen: number, x: number, y: number): InputEvent => ({
  kind,
  pen,
  x,
  y,
})
const twoFingers = [finger('press', 0, 300, 500), finger('press', 1, 400, 500)]
const wheel = (notches: number, shift = false): InputEvent => ({
  kind: 'wheel',
  x: 0,
  y: 0,
  notches,
  sideways: false,
  shift,
})
// Expected values follow from the factors in WalkControls. Two fingers dragged 100 down each walk
// half of that, together 100 * 0.002 = 0.2 m or 6 units, so x goes from 20 to 26.
test.each<[string, InputEvent[], number[]]>([
  ['a drag looks around', [twoFingers[0], finger('move', 0, 400, 500)], [20, 50, 15, 0.814, 0.252]],
  [
    'two fingers walk',
    [...twoFingers, finger('move', 0, 300, 600), finger('move', 1, 400, 600)],
    [26, 50, 15],
  ],
  [
    'spreading them sinks',
    [...twoFingers, finger('move', 0, 250, 500), finger('move', 1, 450, 500)],
    [20, 50, 9],
  ],
  ['the right button walks', [{ kind: 'walk', dx: 100, dy: 0 }], [20, 56, 15]],
  ['the wheel walks, no further than the room', [wheel(1000)], [-50, 50, 15]],
  ['with Shift it sinks, not below the cloth', [wheel(100, true)], [20, 50, 0.3]],
])('%s', async (_, events, expected) => {
  const { hud, calls } = (await createHeadless({ scripts: { qev_kestrom: async () => ({}) } })).running
  const { scenes, pose } = openAR({ way: 'drawn' })
  const input = new Input(hud, scenes, new Events(calls))
  for (const event of events) input.push(event)
  input.deliver()
  // Rows with three numbers check the eye alone.
  expect(pose().slice(0, expected.length)).toEqual(near(...expected))
})
