import type { Color } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { AimRule } from '../../game/aimRule.ts'
import type { Ball } from '../../game/rules/types.ts'
import type { TablePart } from '../../game/table/gameEnv.ts'
import { MOD_JUMP, MOD_STD } from './camera.ts'
import type { AimView } from './view.ts'

const LINE: Color = [0.5, 1, 1, 0.5]
/** Something lies close behind the contact. */
const CLOSE: Color = [0, 1, 0, 0.3]
const FORBIDDEN: Color = [1, 0, 0, 1]

/** Length of the test rays, and free way below which a contact is close. */
const FAR = 50
const NEAR = 2
/** Part of the closing speed that the cue ball keeps on the line of centres, beyond 1. */
const BACK = 0.5

const aidOf = ({ gameEnv }: AimView) => (gameEnv.gameRule as AimRule | null)?.aimAid ?? 0
const dot = (a: V3, b: V3) => a[0] * b[0] + a[1] * b[1]

/** Shows what becomes of the first contact on the aim line, and gives the ball that may be struck there. */
export function showContact(view: AimView, met: Placed): Ball | null {
  const { aimObj } = view.gameEnv
  aimObj.setSegColor(LINE)
  const { wall, ball, ballIdx } = met as Partial<TablePart & Ball>
  if (wall) showCushion(view)
  else if (ball) {
    if (view.logic.isLegalHitBall(view.logic.curHitType, ballIdx!)) {
      showBall(view, met as Ball)
      return met as Ball
    }
    aimObj.setSegColor(FORBIDDEN)
    aimObj.setSegEndColor(FORBIDDEN)
    aimObj.setSegAddBlend(0)
  }
  if (view.camMode === MOD_STD) view.tgtBall = null
  return null
}

function showCushion(view: AimView) {
  const { aimObj } = view.gameEnv
  const { cueBall } = view
  const [x, y, z] = aimObj.getColidePos()
  const normal = aimObj.getColideNormal()
  const way = aimObj.getTestDit()
  const into = dot(way, normal)
  const off: V3 = [way[0] - 2 * into * normal[0], way[1] - 2 * into * normal[1], 0]
  cueBall.setGost(null, [x, y, z], off, [0, 0, 0], normal)
  view.gostVO = { ball: 0, pos: [x, y, 0], dit: off, ballDit: [0, 0, 0], nm: normal }
  if (view.camMode === MOD_JUMP || aidOf(view) <= 1) return
  const free = freeWay(view, cueBall, [x, y, z], off)
  drawWay(view, [x, y, z], off, free < NEAR ? free : null, 5)
}

function showBall(view: AimView, ball: Ball) {
  const { aimObj } = view.gameEnv
  const contact = aimObj.getColidePos()
  const way = aimObj.getTestDit()
  const pos = ball.getPos()
  const apart = Math.hypot(pos[0] - contact[0], pos[1] - contact[1])
  const run: V3 = [(pos[0] - contact[0]) / apart, (pos[1] - contact[1]) / apart, 0]
  view.runBallObj = view.tgtBall = ball
  view.tgtBallDit = run
  view.runBallPos = pos

  const fullness = Math.max(dot(way, run), 0.001)
  const aid = aidOf(view)
  if (view.camMode !== MOD_JUMP && (aid > 1 || view.usedMaster)) {
    const free = freeWay(view, ball, pos, run)
    const whole = aid > 2 || view.usedMaster
    const length = whole ? Math.max(free, 3) : 2 * dot(view.aimDit, run) + 3
    if (free < NEAR) view.runBallPos = [pos[0], pos[1], 1.15]
    drawWay(view, view.runBallPos, run, free < NEAR ? free : null, length)
    if (free < NEAR) aimObj.setSegStartMark(1)
  }

  const share = shareOf(fullness)
  const closing = (1 + BACK) * dot(way, run)
  const on: V3 = [way[0] - closing * run[0], way[1] - closing * run[1], 0]
  const speed = Math.hypot(on[0], on[1]) || 1
  const dit = on.map(n => (n / speed) * (1 - share))
  const ballDit = run.map(n => n * share)
  const nm = run.map(n => -n)
  view.cueBall.setGost(ball, contact, dit, ballDit, nm)
  view.gostVO = { ball: ball.ballIdx, pos: [contact[0], contact[1], 0], dit, ballDit, nm }
}

/** How much of the speed the struck ball seems to take, by how full it is hit. */
export const shareOf = (fullness: number) =>
  fullness >= 0.5 ? Math.sqrt(fullness) : fullness ** (0.8 + 0.4 * fullness)

function freeWay(view: AimView, ball: Ball, from: V3, way: V3) {
  const { DynamicObj, Static, Hole } = view.gameEnv.cldGrp
  const to = [from[0] + FAR * way[0], from[1] + FAR * way[1], from[2]]
  ball.startTest()
  const share = ball.rayTest(from, to, DynamicObj, DynamicObj | Static | Hole)
  ball.endTest()
  return share * FAR
}

/** A way that soon ends is drawn beyond its end. */
function drawWay({ gameEnv: { aimObj } }: AimView, from: V3, way: V3, close: number | null, length: number) {
  aimObj.addSeg(from, way, close === null ? length : close + 1.55, 0, 0)
  aimObj.setSegColor(close === null ? LINE : CLOSE)
  aimObj.setSegFade(1)
}
