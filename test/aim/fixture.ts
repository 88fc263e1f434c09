import { createHeadless } from '#host/headless.ts'
import type { Install } from '#host/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { Match } from '#pool/ixo/Pool/game/match.ts'
import type { Ball } from '#pool/ixo/Pool/game/rules/types.ts'
import stAimX, { PULL, type stAimX as PullAiming } from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import { FULL_POWER } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import type { AimEnterVO, ShootVO } from '#pool/ixo/Pool/ui/aim/types.ts'
import type { stShootRun } from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import { scripts } from '#pool/scripts.ts'
import * as aimPage from '../pages/aim.ts'

interface AimOptions {
  rule?: object
  turn?: AimEnterVO
  /** Online, with a clock for each shot; what the match answers may be given. */
  online?: boolean | object
  aiming?: Install<Ixo>
}
export type Point = readonly [x: number, y: number]
const H = 1334
type Step = Record<string, unknown>

/** Opens the page "aim" headless, with simulated touches. */
export async function openAim({ rule, turn, online, aiming: way = stAimX }: AimOptions = {}) {
  const page = { ...aimPage, default: aimPage.aimWith(way) }
  const h = await createHeadless({ scripts: { ...scripts, qev_kestrom: async () => page }, height: H })
  h.tick()
  const { aiming } = h.page
  const { ixo, log } = aiming
  Object.assign(aiming.rule, rule)
  if (turn) aiming.turn = turn
  const moves: Step[] = []
  const match = {
    gameInfo: { fastGame: 1 },
    isHostUser: 1,
    roundStartTime: h.tqz.now(),
    curRoundInfo: {},
    NT_SubmitMove: (move: object, _gem: number, noMerge?: number) => moves.push({ ...move, noMerge }),
    NT_EndRound: (end: object) => moves.push({ op: 'end', ...end }),
    ...(typeof online === 'object' && online),
  }
  if (online) ixo.data.game = match as object as Match
  h.until(() => log.includes('start'), 3000)
  h.tick(200)
  const aim = ixo.stAim as PullAiming
  const run = ixo.stShootRun as stShootRun

  /** Moves a finger from point to point in even steps, then waits before it lifts. */
  const finger = (points: readonly Point[], { steps = 8, hold = 10 } = {}) => {
    const [first] = points
    h.input({ kind: 'press', pen: 0, x: first[0], y: first[1] })
    h.tick()
    points.slice(1).forEach(([x, y], i) => {
      const [fx, fy] = points[i]
      for (let n = 1; n <= steps; n++) {
        h.input({ kind: 'move', pen: 0, x: fx + ((x - fx) * n) / steps, y: fy + ((y - fy) * n) / steps })
        h.tick()
      }
    })
    h.tick(hold)
  }
  const lift = ([x, y]: Point, kind: 'lift' | 'cancel' = 'lift') => {
    h.input({ kind, pen: 0, x, y })
    h.tick(2)
  }
  /** Position of the finger when a pull begins, or with `power`, when it has drawn the cue to that power. */
  const grip = (power?: number): Point => {
    const [x, y] = aim.uiBox.boxCueV.getPos()
    const way = power === undefined ? 0 : H * (PULL.dead + (PULL.reach * power) / FULL_POWER)
    return [x, y + 60 + way]
  }
  /** Draws the cue to this power and lets go. */
  const pull = (power: number, aside = 0, times = {}) => {
    const [x, y] = grip(power)
    const end: Point = [x + aside, y]
    finger([grip(), grip(0), end], times)
    lift(end)
  }
  const ball = (n: number) => ixo.gameLogic.balls[n] as Ball
  const struck = (): ShootVO | null => (ixo.curState === run ? run.shootVO : null)
  const pointOf = (thing: Ball): Point => {
    const point = thing.getPos()
    aim.viewCam.space2Screen(point)
    return [point[0] * 750, point[1] * H]
  }
  return { h, ixo, log, aim, moves, finger, lift, grip, pull, ball, struck, pointOf }
}
