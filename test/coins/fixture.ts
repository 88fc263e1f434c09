import { createHeadless, type Headless } from '#host/headless.ts'
import lgc_vov, { type lgcVov } from '#pool/ixo/Pool/game/coinTable/lgc_vov.ts'
import ixoEnv, { type Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { Log } from '#pool/ixo/Pool/game/rules/log.ts'
import type { RndVO } from '#pool/ixo/Pool/game/rules/types.ts'
import { stubScreen } from '#pool/ixo/Pool/game/screenFixture.ts'
import type { CoinStage } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { MOD_JUMP, MOD_STD } from '#pool/ixo/Pool/ui/aim/camera.ts'
import { strokeOf } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import { isBall } from '#pool/ixo/Pool/ui/shot/bodies.ts'
import stShootRun from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import { AppEnv } from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import { AppGameFrm } from '#pool/ui/table/app_game.ts'

export interface Stroke {
  /** Where the cue ball goes: radians from +x towards +y. */
  angle: number
  /** Share of the full speed. */
  power: number
  /** Hit point in radii: right, down. */
  spin?: readonly [number, number]
  /** Makes it a jump shot: the camera's elevation, radians. */
  elevation?: number
  /** Ticks of aiming before it, in which coins move. */
  wait?: number
  /** Where a cue ball in hand is put down first. */
  place?: readonly [number, number]
}

/** A coin table with the real rules, physics and shot run, but without a screen. One serves any number of stages. */
export interface CoinTable {
  h: Headless
  ixo: Ixo
  logic: lgcVov
  /** What the screen was told in the last shot: "coin", "bomb", "shield", "ball 3". */
  told: string[]
  start(stage: CoinStage, seed?: number): void
  /** Plays until the shot has been judged. */
  shoot(stroke: Stroke): RndVO
}

export async function openCoinTable(): Promise<CoinTable> {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({}) } })
  const appEnv = new AppEnv(h.page)
  appEnv.gameFrame = new AppGameFrm(appEnv)
  appEnv.gameFrame.showGame('8Ball')
  const ixo = ixoEnv(newRecord(appEnv, 'Pool', 'Test'))
  const told: string[] = []
  let ready = false
  ixo.data.gameUsers = [{ userId: 'Ann', userName: 'Ann', tabDecal: 'Standard' }]
  for (const install of [game_env, lgc_vov, stShootRun]) install(ixo)
  ixo.init()
  stubScreen(
    ixo,
    {},
    {
      startGame: () => {
        ready = true
      },
      shotJudged: () => ixo.switchState(null, 1),
      getCoin: () => told.push('coin'),
      getBomb: () => told.push('bomb'),
      getShield: () => told.push('shield'),
      ballDroped: ball => told.push(`ball ${ball}`),
    },
  )
  ixo.initStates()
  ixo.gameEnv.init()
  h.until(() => ready)
  const logic = ixo.lgcVov

  function aim(ticks: number) {
    ixo.gameEnv.simFeild.setObjColideCallback((a, b) => {
      if (a && b) logic.aimCldLog(Log.coin, ...((isBall(a) ? [a, b] : [b, a]) as [typeof a, typeof a]))
    }, null)
    if (ticks) h.tick(ticks)
  }
  return {
    h,
    ixo,
    logic,
    told,
    start(stage, seed = 1) {
      const isReset = logic.players.length
      if (isReset) logic.resetGame()
      stage.resetGame?.()
      logic.listener = stage
      stage.logic = logic
      logic.initGame(isReset)
      logic.initRound({ round: 0, initState: { seed } })
    },
    shoot({ angle, power, spin = [0, 0], elevation, wait = 0, place }) {
      const { cueBall, ballRadius } = logic
      told.length = 0
      if (place) {
        cueBall.startPlace()
        cueBall.placeAt([...place, ballRadius])
        cueBall.endPlace()
      } else if (logic.newRndVO.pickUpCue)
        throw new Error('the cue ball is in hand: the stroke needs a `place`')
      logic.logAimStart()
      aim(wait)
      const view = {
        camMode: elevation ? MOD_JUMP : MOD_STD,
        camAngleZ: angle + Math.PI,
        camAngleY: elevation ?? 0,
        ballRadius,
      } as const
      const stroke = strokeOf(view, 0, [...spin, 0], power)
      ixo.switchState(ixo.stShootRun, 1, { ...stroke, cuePos: cueBall.getPos(), fastShoot: 1 })
      h.until(() => !ixo.curState, 120_000)
      return logic.newRndVO
    },
  }
}
