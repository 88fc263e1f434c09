import type { Headless } from '#host/headless.ts'
import lgc_vov, { type lgcVov } from '#pool/ixo/Pool/game/coinTable/lgc_vov.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { Log } from '#pool/ixo/Pool/game/rules/log.ts'
import type { RndVO } from '#pool/ixo/Pool/game/rules/types.ts'
import type { CoinStage } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { isBall } from '#pool/ixo/Pool/ui/shot/bodies.ts'
import { type CueStroke, openShotRun } from '../table/shotRun.ts'

export interface Stroke extends CueStroke {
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
  const told: string[] = []
  const { h, ixo, strike } = await openShotRun([game_env, lgc_vov], {
    getCoin: () => told.push('coin'),
    getBomb: () => told.push('bomb'),
    getShield: () => told.push('shield'),
    ballDroped: ball => told.push(`ball ${ball}`),
  })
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
    shoot({ wait = 0, place, ...stroke }) {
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
      return strike(stroke)
    },
  }
}
