import { notify } from '../calls.ts'
import type { CameraRig } from '../cameraRig.ts'
import type { ARObj, ARRecord, V3, ViewDef } from '../types.ts'
import { copy, finiteNumber, readVec3, set } from '../vectors.ts'
import type { SceneContext } from '../world.ts'
import { DevicePose } from './devicePose.ts'
import type { ARReading, ARTracker } from './tracker.ts'
import { WalkControls } from './walkControls.ts'

/** Longest wait for a permission or a surface, in ticks. */
const SEARCH_TICKS = 20 * 60
const DRAWN: ARReading = { way: 'drawn' }

/** The AR side of a main view: it follows the device, places the view's camera and reports the surface. */
export class ARView {
  /** The object that scripts get. */
  readonly object: ARObj
  readonly pose: DevicePose
  /** What the view shows. 1: searching, no scene. 2: room and scene. 3: a white veil between them. */
  cover: 1 | 2 | 3 = 2
  readonly #controls: WalkControls
  readonly #record: ARRecord
  readonly #def: ViewDef
  readonly #rig: CameraRig
  readonly #context: SceneContext
  readonly #tracker: ARTracker | null
  /** The view's own field of view, used while the device gives none. */
  readonly #angle: number
  #running = false
  #reading: ARReading = DRAWN
  /** Ticks since the last start. */
  #waited = 0
  #searching = false
  #reported = false

  constructor(record: ARRecord, def: ViewDef, rig: CameraRig, context: SceneContext) {
    this.#record = record
    this.#def = def
    this.#rig = rig
    this.#context = context
    this.#angle = rig.angle
    // A view that keeps its own camera has no use for the device's.
    this.#tracker = (def.ar_bind && context.ports.createARTracker?.()) || null
    const pose = new DevicePose(def.ar_scale ?? 1, record.surface_z ?? 0)
    this.pose = pose
    this.#controls = new WalkControls(pose)
    this.object = {
      start: () => this.#start(),
      stop: () => this.stop(),
      getCameraVTM: out => copy(out, pose.matrix),
      setCameraOffsetTM: matrix => pose.setOffset(matrix.values),
      fakeMove: way => {
        const [down, right, back] = readVec3([], way, 'fakeMove')
        if (this.#running) pose.walk(down, right, back)
      },
      fakeRotUp: angle => {
        if (this.#running) pose.tiltUp(finiteNumber(angle, 'fakeRotUp'))
      },
      fakeRotRight: angle => {
        if (this.#running) pose.turnRight(finiteNumber(angle, 'fakeRotRight'))
      },
    }
  }

  /** Moves the camera by touches and mouse; null while AR is stopped. */
  get controls(): WalkControls | null {
    return this.#running ? this.#controls : null
  }
  /** Whether the real room is seen behind the page. */
  get isSeeThrough() {
    return this.#reading.way === 'camera' || this.#reading.way === 'tracked'
  }
  get backdrop() {
    return this.#searching ? 1 : this.cover
  }

  #start() {
    if (this.#running) return
    this.#running = this.#searching = true
    this.#waited = 0
    this.pose.reset()
    this.#tracker?.start()
  }
  stop() {
    if (!this.#running) return
    this.#running = this.#searching = false
    this.#reading = DRAWN
    this.#controls.liftAll()
    this.#tracker?.stop()
  }

  tick() {
    if (this.#running) this.#follow()
    if (this.#def.ar_bind) this.#placeCamera(this.#def.ar_pos ?? [0, 0, 0])
  }

  #follow() {
    const reading = this.#tracker?.read() ?? DRAWN
    this.#reading = reading
    const overdue = ++this.#waited > SEARCH_TICKS
    this.pose.follow(reading, overdue)
    const pending = reading.way === 'starting' || (reading.way === 'tracked' && !this.pose.isAnchored)
    if (pending && !overdue) return
    this.#searching = false
    if (this.#reported) return
    this.#reported = true
    notify(this.#context, 'onARReady', this.#record.onARReady, this.#record)
  }

  /** AR's -z, -x and y are the table's x, y and z. */
  #placeCamera([cx, cy, cz]: V3) {
    const { matrix: m, scale } = this.pose
    const rig = this.#rig
    const [x, y, z] = set(rig.eye, cx - scale * m[14], cy - scale * m[12], cz + scale * m[13])
    set(rig.at, x + m[10], y + m[8], z - m[9])
    set(rig.up, -m[6], -m[4], m[5])
    const reading = this.#reading
    const halfHeight = reading.way === 'tracked' ? reading.halfHeight : 0
    rig.angle = halfHeight > 0 ? 2 * Math.atan(halfHeight * rig.aspect) : this.#angle
  }
}
