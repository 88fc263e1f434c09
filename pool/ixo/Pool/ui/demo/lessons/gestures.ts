import { distanceAt, MOD_JUMP, START_ELEVATION } from '../../aim/camera.ts'
import { LOWEST } from '../../aim/steering.ts'
import { MOVE, PRESS } from '../../aim/touch.ts'
import type { Lesson } from './lesson.ts'

/** What one touch does. `dx` and `dy` are measured from the press. */
interface Gesture {
  move?(dx: number, dy: number): void
  /** Returns true when the step of the lesson is done. */
  release(): boolean
}

/** Gives each touch on the table the gesture that `press` returns, until one of them completes the step. */
export function awaitGesture(lesson: Lesson, press: (x: number, y: number) => Gesture, next: () => void) {
  const touchBox = lesson.gameEnv.stage.getTouchBox()
  let touch: { gesture: Gesture; x: number; y: number } | null = null
  const OnPen = (msg: number, x: number, y: number, way: number) => {
    if (msg === PRESS) {
      if (way === 1) touch = { gesture: press(x, y), x, y }
      return way === 1 ? 1 : 0
    }
    if (!touch) return 0
    if (msg === MOVE) {
      touch.gesture.move?.(x - touch.x, y - touch.y)
      return 1
    }
    const done = touch.gesture.release()
    touch = null
    if (done) {
      touchBox.setOnPenEvent(null)
      next()
    } else lesson.hints.showHintBox()
    return 0
  }
  touchBox.setOnPenEvent(OnPen, lesson)
}

interface AimGoal {
  /** The azimuth to aim at. Within `range` of it, the aim jumps there; radians. */
  azimuth: number
  range: number
  /** HUD units of drag that turn the aim by one radian, for a press at this height. Null: only the camera tilts. */
  dragPerRadian(y: number): number | null
  /** Whether the hint stays visible during such a drag. By default it does when the drag does not turn the aim. */
  keepsHint?(y: number): boolean
}

const wrapAngle = (angle: number) => Math.atan2(Math.sin(angle), Math.cos(angle))

/** Waits until the player has turned the aim to the goal and lifted the finger. He can use several drags. */
export function awaitAim(lesson: Lesson, goal: AimGoal, next: () => void) {
  const press = (_x: number, y: number): Gesture => {
    const { camAngleZ, camAngleY } = lesson
    const perRadian = goal.dragPerRadian(y)
    let reached = false
    if (!(goal.keepsHint?.(y) ?? !perRadian)) lesson.hints.hideHintBox()
    const move = (dx: number, dy: number) => {
      if (perRadian && !reached) {
        const azimuth = wrapAngle(camAngleZ - dx / perRadian)
        reached = Math.abs(azimuth - goal.azimuth) < goal.range
        lesson.camAngleZ = reached ? goal.azimuth : azimuth
        if (reached) lesson.praise()
      }
      // In the jump view, the elevation would also raise the cue.
      if (lesson.camMode !== MOD_JUMP)
        lesson.camAngleY = Math.min(Math.max(camAngleY + dy / 800, LOWEST), START_ELEVATION)
      lesson.camDist = distanceAt(lesson.camAngleY)
      lesson.followAim()
      lesson.resetAim()
      lesson.updateCam()
    }
    return { move, release: () => reached }
  }
  awaitGesture(lesson, press, next)
}
