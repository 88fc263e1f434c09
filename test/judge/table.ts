import type { Headless } from '#host/headless.ts'
import type { ContactReport, Placed, V3 } from '#host/scene/types.ts'
import type { Install } from '#host/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { PoolLogic } from '#pool/ixo/Pool/game/rules/pool.ts'
import type { Referee } from '#pool/ixo/Pool/game/rules/referee.ts'
import { type Ball, type LogicListener, onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import type { TablePart } from '#pool/ixo/Pool/game/table/gameEnv.ts'
import { openBareIxo } from '../table/bareIxo.ts'

/** A game module with its real table and rules, driven by the test: without a screen, states and pauses. */
export interface Played<Rules extends Referee = PoolLogic> {
  h: Headless
  ixo: Ixo
  logic: Rules
  /** Banners of fouls and of frames that end early, by their key. */
  told: string[]
  /** Balls reported to the screen as potted. */
  down: number[]
  /** Starts a game; without a stage it is racked from the seed. */
  start(seed: number, stage?: LogicListener | null): void
  /** Strikes, waits until all balls rest, and has the shot judged. */
  shoot(speed: V3, spin?: V3): void
  /** Puts the cue ball down where there is room, as the next shooter would. */
  place(x: number, y: number): boolean
}

/** Steps after which a shot must have ended: two minutes. */
const MAX_STEPS = 7200

export async function openGame<Rules extends Referee = PoolLogic>(
  rules: Install<Ixo>,
  table = game_env,
): Promise<Played<Rules>> {
  const { h, ixo } = await openBareIxo()
  const told: string[] = []
  const down: number[] = []
  const text = new Proxy({}, { get: (_, key) => key })
  let ready = false
  Object.assign(ixo, {
    isOfflineGame: 1,
    txtLib: { Logic: text, snooker: new Proxy({}, { get: (_, key) => () => key }) },
    uiGameUI: {
      startVO: {},
      startGame: () => {
        ready = true
      },
      showInfo: (info: string) => told.push(info),
      ballDroped: (ball: number) => down.push(ball),
    },
  })
  ixo.data.gameUsers = ['Ann', 'Bo'].map(userId => ({ userId, userName: userId, tabDecal: 'Standard' }))
  table(ixo)
  rules(ixo, h.page)
  ixo.init()
  ixo.initStates()
  ixo.gameEnv.init()
  h.until(() => ready)
  const logic = ixo.gameLogic as Rules
  return {
    h,
    ixo,
    logic,
    told,
    down,
    start(seed, stage = null) {
      logic.listener = stage
      logic.initGame()
      logic.initRound({ round: 0, initState: { seed } })
    },
    shoot(speed, spin = [0, 0, 0]) {
      told.length = down.length = 0
      logic.logAimStart()
      runShot(h, logic, speed, spin)
      logic.logSimStoped()
      logic.settleTable()
    },
    place(x, y) {
      const { cueBall, balls, ballRadius } = logic
      const inWay = balls.some(
        ball => ball !== cueBall && onTable(ball) && distance(ball, x, y) < 2 * ballRadius,
      )
      if (inWay) return false
      cueBall.startPlace()
      cueBall.placeAt([x, y, ballRadius])
      cueBall.endPlace()
      return true
    },
  }
}

const distance = (ball: Placed, x: number, y: number) => {
  const [bx, by] = ball.getPos()
  return Math.hypot(bx! - x, by! - y)
}

type Thing = TablePart & Partial<Ball>

/** What a shot does to balls and log, from the stroke until all balls rest. */
function runShot(h: Headless, logic: Referee, speed: V3, spin: V3) {
  const { gameEnv, cueBall } = logic
  const { simFeild: sim, holePos, holeCPos, cldGrp, cldMsk } = gameEnv
  const falling: (() => void)[] = []
  const contact = (...[a, b]: ContactReport) => {
    const [one, two] = [a as Thing, b as Thing | null]
    const ball = (one.ball ? one : two) as Ball
    if (!two || one.wall || two.wall) logic.cldLog(3, ball, null)
    else if (one.hole || two.hole) {
      const [x, y] = ball.getPos()
      const ways = holePos.map(([px, py]) => Math.abs(px! - x!) + Math.abs(py! - y!))
      const pocket = ways.indexOf(Math.min(...ways))
      logic.cldLog(5, ball)
      falling.push(() => {
        ball.setVSpeed([0, 0, 0])
        ball.setCldGrpMsk(cldGrp.FallBall, cldMsk.FallBall)
        ball.startHoleDrop(holeCPos[pocket]!, 0.3)
      })
    } else if (one.floor || two.floor) {
      ball.setVSpeed([0, 0, 0])
      ball.stopHoleDrop([0, 0, 0], 0)
      logic.cldLog(6, ball)
    } else if (one.ballIdx === 0 || two.ballIdx === 0) logic.cldLog(4, one, two)
  }
  let rests = false
  sim.setObjColideCallback(contact, null)
  sim.setObjMotionOverallCallback(moving => {
    rests = !moving
  }, null)
  sim.resetSim()
  sim.setSimTimer(0)
  cueBall.cueShoot(speed, spin)
  logic.logCueShoot(speed, spin, cueBall.getPos())
  for (let step = 0; !rests; step++) {
    if (step > MAX_STEPS) throw new Error('the balls never rest')
    for (const fall of falling.splice(0)) fall()
    h.scenes.tick()
  }
  sim.setObjColideCallback(null)
  sim.setObjMotionOverallCallback(null)
}
