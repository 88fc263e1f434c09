/*
 * Draws a watched turn's aim line for whatever it hits: cushions and balls without a legal target
 * stop early, others get a ghost ball and optionally a path.
 */
import type { Placed } from '#host/scene/types.ts'
import { dot, LINE_COLOR, legalTarget, showGhostBall, takeTarget } from '../aim/aimLine.ts'
import type { AimView } from '../aim/aimView.ts'
import { MOD_STD } from '../aim/camera.ts'
import { isCushion } from '../shot/bodies.ts'

/** Draws the aim line as a spectator sees it, without the shooter's aiming aids. */
export function showPlayedLine(view: AimView, hit: Placed, showsPath = !view.page.isMatchMode) {
  const { aimObj } = view.gameEnv
  // Cleared first, so the early returns keep no ball from an earlier hit.
  view.runBallObj = null
  aimObj.setSegColor(LINE_COLOR)
  if (isCushion(hit)) return
  const ball = legalTarget(view, hit)
  if (!ball) {
    if (view.camMode === MOD_STD) view.tgtBall = null
    return
  }
  const run = takeTarget(view, ball)
  showGhostBall(view, ball, aimObj.getColidePos(), aimObj.getTestDit())
  if (showsPath) {
    // A dot of 1 gives 3 here, a dot of 0 gives 1.
    aimObj.addSeg(view.runBallPos, run, 2 * dot(view.aimDit, run) + 1, 0, 0)
    aimObj.setSegColor(LINE_COLOR)
  }
}
