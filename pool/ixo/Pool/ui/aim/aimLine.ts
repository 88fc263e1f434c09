import type { Color } from '#host/hud/types.ts'
import type { AimTool, Placed, V3 } from '#host/scene/types.ts'
import type { Ball } from '../../game/rules/types.ts'
import { isBall, isCushion } from '../shot/bodies.ts'
import type { AimView } from './aimView.ts'
import { MOD_JUMP, MOD_STD } from './camera.ts'

export const LINE_COLOR: Color = [0.5, 1, 1, 0.5]
/** For the path of a ball that would soon run into something. */
const BLOCKED_COLOR: Color = [0, 1, 0, 0.3]
const ILLEGAL_COLOR: Color = [1, 0, 0, 1]

const RAY_LENGTH = 50
/** Free length of a path below which it counts as blocked, in table units. */
const BLOCKED = 2
/** How strongly the contact pushes the cue ball back, as a factor on the speed along the line between both centres. */
const REBOUND = 1.5

const aimAidOf = ({ gameEnv }: AimView) => gameEnv.gameRule?.aimAid ?? 0
/** Dot product in the plane of the table. */
export const dot = (a: V3, b: V3) => a[0] * b[0] + a[1] * b[1]

/** Draws what happens after the first contact on the aim line. Returns the ball that is hit there, if it may be hit. */
export function showContact(view: AimView, hit: Placed): Ball | null {
  view.gameEnv.aimObj.setSegColor(LINE_COLOR)
  if (isCushion(hit)) showCushion(view)
  const ball = legalTarget(view, hit)
  if (ball) showBall(view, ball)
  else if (view.camMode === MOD_STD) view.tgtBall = null
  return ball
}

/** The hit object, if it is a ball that may be hit first. Any other ball turns the line red. */
export function legalTarget({ logic, gameEnv: { aimObj } }: AimView, hit: Placed): Ball | null {
  if (!isBall(hit)) return null
  if (logic.isLegalHitBall(logic.curHitType, hit.ballIdx)) return hit
  markIllegal(aimObj)
  return null
}
export function markIllegal(aimObj: AimTool) {
  aimObj.setSegColor(ILLEGAL_COLOR)
  aimObj.setSegEndColor(ILLEGAL_COLOR)
  aimObj.setSegAddBlend(0)
}

/** Makes the ball the view's target, and returns the direction in which it will run. */
export function takeTarget(view: AimView, ball: Ball): V3 {
  const contact = view.gameEnv.aimObj.getColidePos()
  const pos = ball.getPos()
  const apart = Math.hypot(pos[0] - contact[0], pos[1] - contact[1]) || 1
  view.runBallObj = view.tgtBall = ball
  view.runBallPos = pos
  view.tgtBallDit = [(pos[0] - contact[0]) / apart, (pos[1] - contact[1]) / apart, 0]
  return view.tgtBallDit
}

/** Shows a ghost of the cue ball where it hits the target ball, and the directions in which both run on. */
export function showGhostBall(view: AimView, ball: Ball, contact: V3, direction: V3) {
  const run = view.tgtBallDit
  const fullness = dot(direction, run)
  const share = view.speedShare(Math.max(fullness, 0.001))
  const closing = REBOUND * fullness
  const after: V3 = [direction[0] - closing * run[0], direction[1] - closing * run[1], 0]
  const speed = Math.hypot(after[0], after[1]) || 1
  const dit = after.map(n => (n / speed) * (1 - share))
  const ballDit = run.map(n => n * share)
  const nm = run.map(n => -n)
  view.cueBall.setGost(ball, contact, dit, ballDit, nm)
  view.gostVO = { ball: ball.ballIdx, pos: [contact[0], contact[1], 0], dit, ballDit, nm }
}

function showCushion(view: AimView) {
  const { aimObj } = view.gameEnv
  const { cueBall } = view
  const [x, y, z] = aimObj.getColidePos()
  const normal = aimObj.getColideNormal()
  const direction = aimObj.getTestDit()
  const into = dot(direction, normal)
  const rebound: V3 = [direction[0] - 2 * into * normal[0], direction[1] - 2 * into * normal[1], 0]
  cueBall.setGost(null, [x, y, z], rebound, [0, 0, 0], normal)
  view.gostVO = { ball: 0, pos: [x, y, 0], dit: rebound, ballDit: [0, 0, 0], nm: normal }
  if (view.camMode === MOD_JUMP || aimAidOf(view) <= 1) return
  drawPath(view, [x, y, z], rebound, freeLength(view, cueBall, [x, y, z], rebound), 5)
}

function showBall(view: AimView, ball: Ball) {
  const { aimObj } = view.gameEnv
  // Read before another segment is added.
  const contact = aimObj.getColidePos()
  const direction = aimObj.getTestDit()
  const run = takeTarget(view, ball)
  const aid = aimAidOf(view)
  if ((view.camMode !== MOD_JUMP || view.showsJumpPath) && (aid > 1 || view.usedMaster)) {
    const pos = view.runBallPos
    const free = freeLength(view, ball, pos, run)
    const whole = aid > 2 || view.usedMaster
    const length = whole ? Math.max(free, 3) : 2 * dot(view.aimDit, run) + 3
    if (free < BLOCKED) view.runBallPos = [pos[0], pos[1], 1.15]
    drawPath(view, view.runBallPos, run, free, length)
    if (free < BLOCKED) aimObj.setSegStartMark(1)
  }
  showGhostBall(view, ball, contact, direction)
}

/** How far the ball can run before it touches anything, in table units. */
function freeLength(view: AimView, ball: Ball, from: V3, direction: V3) {
  const { DynamicObj, Static, Hole } = view.gameEnv.cldGrp
  const to = [from[0] + RAY_LENGTH * direction[0], from[1] + RAY_LENGTH * direction[1], from[2]]
  ball.startTest()
  const share = ball.rayTest(from, to, DynamicObj, DynamicObj | Static | Hole)
  ball.endTest()
  return share * RAY_LENGTH
}

/** Draws the path of a ball with this `length`. A blocked path ends a little behind the obstacle instead. */
function drawPath({ gameEnv: { aimObj } }: AimView, from: V3, direction: V3, free: number, length: number) {
  const blocked = free < BLOCKED
  aimObj.addSeg(from, direction, blocked ? free + 1.55 : length, 0, 0)
  aimObj.setSegColor(blocked ? BLOCKED_COLOR : LINE_COLOR)
  aimObj.setSegFade(1)
}
