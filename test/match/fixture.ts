/*
 * Opens the match page without a screen and plays on it through the same aiming controls a player
 * uses. openMatch waits until the game has a state, shoot lets the computer's search find an aim
 * and then pulls the cue, and playToResult repeats that until the result state is reached.
 */
import { createHeadless, type Headless } from '#host/headless.ts'
import type { Page } from '#host/types.ts'
import type { aiAimCue } from '#pool/ixo/Pool/game/ai/aiAimCue.ts'
import type { AimVO } from '#pool/ixo/Pool/game/ai/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { StartVO } from '#pool/ixo/Pool/game/screen.ts'
import type { stAimX } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import type { stChooseHole } from '#pool/ixo/Pool/ui/pocketCall/stChooseHole.ts'
import { scripts } from '#pool/scripts.ts'
import * as matchPage from '../pages/match.ts'

export const openMatchPage = (seed = 1) =>
  createHeadless({
    scripts: { ...scripts, qev_kestrom: async () => matchPage },
    properties: { Language: 'EN' },
    height: 1334,
    seed,
  })
/** Opens a match headless, and waits until somebody may play. */
export async function openMatch(kind: string, start: StartVO | ((page: Page) => StartVO), seed?: number) {
  const h = await openMatchPage(seed)
  const { match } = h.page
  // A function gets the page before the match starts, which fakeMatchVO needs to install its class
  // there.
  match.start(kind, typeof start === 'function' ? start(h.page) : start)
  h.until(() => match.screen()?.ixo.curState, 10_000)
  return { h, screen: match.screen(), ixo: match.ixo() }
}

/** Plays as the computer would, through the player's aiming controls. */
export function shoot(h: Headless, ixo: Ixo, power: number) {
  const { gameLogic: logic } = ixo
  const aim = ixo.stAim as stAimX
  const found: AimVO[] = []
  // Poses as the player that the search reports to. The aims arrive while the page ticks, hence
  // the wait before the first one is used.
  const seeker = { hitBallType: logic.curHitType, setAIAim: (aims: AimVO[]) => void found.push(...aims) }
  const search: aiAimCue = new ixo.aiAimCue(logic, seeker)
  search.startAI()
  h.until(() => found.length, 20_000)
  aim.camAngleZ = found[0].aimAng
  aim.resetAim()
  aim.pull.OnPowerDragStart()
  h.tick(20)
  aim.pull.OnPowerDraging(power)
  h.tick(20)
  aim.pull.OnPowerDragEnd(power)
  h.tick(2)
  // When a pocket must be called, the release leads to this state and the stroke still has to be
  // started. The call goes to the pocket the search found, or to pocket 0 if it named none.
  if (ixo.curState !== ixo.stChooseHole) return
  const call = ixo.stChooseHole as stChooseHole
  const [x, y] = ixo.gameEnv.holePos[found[0].hole ?? 0]
  call.OnGndTouch(0, x, y, 0, 1)
  call.startShoot()
  h.tick(2)
}

/** From the break to the result. */
export function playToResult(h: Headless, ixo: Ixo) {
  const shooters: number[] = []
  while (ixo.curState !== ixo.stOverXS) {
    h.until(() => ixo.curState === ixo.stAim || ixo.curState === ixo.stOverXS, 120_000)
    if (ixo.curState !== ixo.stAim) break
    h.tick(30)
    shooters.push(ixo.gameLogic.curPlayerIdx)
    // The shooter has already been pushed, so the length is 1 at the break: power 380 there, 220
    // afterwards.
    shoot(h, ixo, shooters.length > 1 ? 220 : 380)
    if (shooters.length > 150) throw new Error('the match has no end')
  }
  return shooters
}
