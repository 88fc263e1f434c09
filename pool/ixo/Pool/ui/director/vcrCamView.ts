import type { Item } from '#host/hud/types.ts'
import type { V3, View } from '#host/scene/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { CamVO, PinRot, PocketCam, PullCue, ShowTable } from '../../game/replay/videoScript.ts'
import { fade } from '../aim/buttons.ts'
import { aimDirection, moveCamera, orbit, TABLE_CENTRE } from '../aim/camera.ts'
import { UPRIGHT } from '../match/layout.ts'
import { sideOfCamera } from '../shot/stShootRun.ts'
import { FrameTimers } from './frameTimers.ts'
import { aimCue } from './roundPlayer.ts'

const DEGREE = Math.PI / 180
const FOV = 40
/** Largest number of rendered pixels for each unit of the picture. */
const RESOLUTION = 2
/** Distance from its target at which a pull counts as finished. */
const PULL_DONE = 0.005
/** `back`: distance of the camera behind a corner pocket. `more`: what a middle pocket adds to it. */
const POCKET_CAMS = {
  PocketIn: { back: 2, more: 0.7, eyeZ: 1, atZ: 1, fov: 60 },
  PocketUp: { back: 3, more: 0.7, eyeZ: 2, atZ: 2, fov: 90 },
  PocketTop: { back: -4, more: -0.7, eyeZ: 15, atZ: 0, fov: 60 },
}

/** The same angle as the shortest possible turn, between -π and π. */
const shortTurn = (angle: number) => angle - 2 * Math.PI * Math.round(angle / (2 * Math.PI))
/** How far to move in one tick when `left` remains: with a spring a fraction of it, otherwise no more than `step`. */
const approach = (left: number, spring: number, step: number) =>
  spring > 0 ? left * spring : Math.sign(left) * Math.min(Math.abs(left), Math.abs(step))

/** One of the director's cameras, with its picture. Clips borrow it, and each starts from its last position. */
export class VCRCamView {
  camTgt: V3 = TABLE_CENTRE
  camPos: V3 = [40, 50, 20]
  /** Direction from the target to the camera, radians. */
  camAngleZ = 0
  camAngleY = 0
  camDist = 20
  readonly hudBox: Item
  readonly #timers: FrameTimers

  constructor(
    readonly ixo: Ixo,
    readonly camView: View,
    readonly boxView: Item,
  ) {
    this.#timers = new FrameTimers(ixo.ixoForm)
    this.hudBox = boxView.appendNewChild({
      type: 'icon',
      h: 'FH',
      display: 0,
      obj: { type: 'image', ...UPRIGHT },
      anis: [fade(20, 0, 0)],
    })
    camView.bind2GraphicImg(this.hudBox.requireObj())
    camView.setActive(0)
  }

  /** Puts the picture into one of several equal columns. */
  setColumn(column: number, columns: number) {
    const { boxView, hudBox } = this
    const w = boxView.getW() / columns
    hudBox.setPos([column * w, 0])
    hudBox.setW(w)
    this.camView.setRenderSize(RESOLUTION * w, RESOLUTION * boxView.getH())
  }
  /** Places the camera and shows its picture above the others. With `old`, it starts from that camera's position. */
  resetCam(item: CamVO, old?: VCRCamView) {
    const { camView, hudBox } = this
    camView.getCamera().setViewAngle(FOV * DEGREE)
    if (old) {
      const { camTgt, camPos, camAngleZ, camAngleY, camDist } = old
      Object.assign(this, { camTgt, camPos, camAngleZ, camAngleY, camDist })
      this.updateCam(true)
    }
    if (this.#place(item)) this.updateCam(!!item.sharpIn)
    hudBox.toFront()
    hudBox.setDisplay(1)
    camView.setActive(1)
    if (item.fadeIn && item.fadeIn > 0) hudBox.fadeIn(item.fadeIn)
  }
  /** Lets the camera glide to its position, or jump there. */
  updateCam(now = false) {
    moveCamera(this.camView, this.camPos, this.camTgt, now)
  }
  /** Stops the camera. Its picture keeps the last frame. */
  freezeCam() {
    this.#timers.cancel()
    this.camView.setActive(0)
  }
  closeCamView() {
    this.freezeCam()
    this.hudBox.requireAni(0).stop()
    this.hudBox.setDisplay(0)
  }

  // ---------------------------------------------------------------------------------------------- camera types

  /** Places the camera by its type. Returns false for types that leave it where it is. */
  #place(item: CamVO): boolean {
    switch (item.type) {
      case 'PinPos':
        this.#orbit(item.pos, item.dist, item.angZ * DEGREE, item.angY * DEGREE)
        return true
      case 'PinRot':
        this.#pinRot(item)
        return true
      case 'OverRun':
        if (this.camPos[0] > this.camTgt[0]) this.#orbit([55, 50, 0], 35, 0, 60 * DEGREE)
        else this.#orbit([45, 50, 0], 35, Math.PI, 60 * DEGREE)
        return true
      case 'ShowTable':
        this.#showTable(item, item.useOldCam ? this.camAngleZ : sideOfCamera(this.ixo.stage))
        return true
      case 'PocketIn':
      case 'PocketUp':
      case 'PocketTop':
        this.#atPocket(item)
        return true
      case 'PullCue':
        this.#pullCue(item)
        return false
      default:
        return false
    }
  }
  #orbit(camTgt: V3, camDist: number, camAngleZ: number, camAngleY: number) {
    Object.assign(this, { camTgt, camDist, camAngleZ, camAngleY })
    this.camPos = orbit(camTgt, camDist, camAngleZ, camAngleY)
  }
  /** Turns the camera around its target by `angle` at each tick. */
  #keepTurning(angle: () => number, then?: () => void) {
    this.#timers.eachTick(() => {
      this.#orbit(this.camTgt, this.camDist, this.camAngleZ + angle(), this.camAngleY)
      this.updateCam()
      then?.()
      return true
    })
  }

  #pinRot({ pos, dist, angZ1, angZ2, angY, time = 0, angZSpring = 0, adjustAim }: PinRot) {
    const left = () => shortTurn(angZ2 * DEGREE - this.camAngleZ)
    const aim = () => {
      if (adjustAim) aimCue(this.ixo, aimDirection(this.camAngleZ))
    }
    this.#orbit(pos, dist, angZ1 * DEGREE, angY * DEGREE)
    aim()
    const step = time > 0 ? left() / time : 0
    this.#keepTurning(() => approach(left(), angZSpring, step), aim)
  }
  #showTable({ rotSpeed = 0.01, angY = 20 }: ShowTable, heading: number) {
    this.#orbit(TABLE_CENTRE, 20, heading, angY * DEGREE)
    this.#keepTurning(() => rotSpeed)
  }
  #pullCue({ pullPos, time = 0, pullSpring = 0 }: PullCue) {
    const { aimObj } = this.ixo.gameEnv
    let pull = aimObj.getCuePullPos()
    const step = time > 0 ? (pullPos - pull) / time : Number.POSITIVE_INFINITY
    this.#timers.eachTick(() => {
      const isMoving = Math.abs(pullPos - pull) > PULL_DONE
      pull = isMoving ? pull + approach(pullPos - pull, pullSpring, step) : pullPos
      aimObj.setCuePullPos(pull, 1)
      return isMoving
    })
  }
  #atPocket({ type, pocket, fov }: PocketCam) {
    const { holePos, holeNms } = this.ixo.gameEnv
    const cam = POCKET_CAMS[type]
    const [x, y] = holePos[pocket]
    const [nx, ny] = holeNms[pocket]
    const back = cam.back + (pocket === 2 || pocket === 3 ? cam.more : 0)
    this.camPos = [x - nx * back, y - ny * back, cam.eyeZ]
    this.camTgt = [x + nx, y + ny, cam.atZ]
    this.camAngleZ = Math.atan2(ny, nx)
    this.camAngleY = 0
    this.camDist = back
    this.camView.getCamera().setViewAngle((fov ?? cam.fov) * DEGREE)
  }
}
