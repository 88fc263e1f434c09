import type { Color } from '#host/hud/types.ts'
import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ball } from '../../game/rules/types.ts'
import type { TablePart } from '../../game/table/gameEnv.ts'
import { MOD_STD } from '../aim/camera.ts'
import { shareOf } from '../aim/ray.ts'
import type { AimView } from '../aim/view.ts'

const LINE: Color = [0.5, 1, 1, 0.5]
const FORBIDDEN: Color = [1, 0, 0, 1]
/** The cue ball keeps some of the closing speed on the line of centres. */
const REBOUND = 1.5

/** Shows who watches where the aimed stroke leads; aids of the player who aims play no part. */
export function showPlayedLine(view: AimView, met: Placed) {
  const { gameEnv, logic, cueBall, page } = view
  const { aimObj } = gameEnv
  const { wall, ball, ballIdx } = met as Partial<TablePart & Ball>
  view.runBallObj = null
  aimObj.setSegColor(LINE)
  if (wall) return
  if (!ball || !logic.isLegalHitBall(logic.curHitType, ballIdx!)) {
    if (ball) {
      aimObj.setSegAddBlend(0)
      aimObj.setSegColor(FORBIDDEN)
      aimObj.setSegEndColor(FORBIDDEN)
    }
    if (view.camMode === MOD_STD) view.tgtBall = null
    return
  }
  const contact = aimObj.getColidePos()
  const way = aimObj.getTestDit()
  const struck = met as Ball
  const pos = struck.getPos()
  const apart = Math.hypot(pos[0] - contact[0], pos[1] - contact[1]) || 1
  const run: V3 = [(pos[0] - contact[0]) / apart, (pos[1] - contact[1]) / apart, 0]
  const dot = (a: V3) => a[0] * run[0] + a[1] * run[1]
  view.runBallObj = view.tgtBall = struck
  view.runBallPos = pos
  view.tgtBallDit = run
  if (!page.isMatchMode) {
    aimObj.addSeg(pos, run, 2 * dot(view.aimDit) + 1, 0, 0)
    aimObj.setSegColor(LINE)
  }
  const share = shareOf(Math.max(dot(way), 0.001))
  const on = [0, 1].map(i => way[i] - REBOUND * dot(way) * run[i]) as [number, number]
  const speed = Math.hypot(...on) || 1
  const dit = [...on.map(n => (n / speed) * (1 - share)), 0]
  const ballDit = run.map(n => n * share)
  const nm = run.map(n => -n)
  cueBall.setGost(struck, contact, dit, ballDit, nm)
  view.gostVO = { ball: struck.ballIdx, pos: [contact[0], contact[1], 0], dit, ballDit, nm }
}
