import type { Ani3D, V3 } from '#host/scene/types.ts'
import type { CoinItem } from '#pool/data/dlc/coinLayout.ts'
import type { Ball, Coin, CoinVO } from '../rules/types.ts'
import type { CoinProps } from '../scenes/coinProps.ts'
import { bombBlast, coinSpark } from './hitEffects.ts'

/** Ticks that a coin takes to shrink away. `RISE` are those to rise from the cloth. */
const VANISH = 20
const RISE = 30
/** Speed that a blast gives a ball for each unit of its distance from the bomb. */
const BLAST = 10
/** Physics steps without contact after which a moving coin turns back at a ball again. */
const SAME_CONTACT = 10

export type CoinKind = Omit<CoinItem, 'pos'>

/** A coin, bomb or block on the table. */
export interface TableCoin extends Coin {
  /** 1 for a block, which counts as a cushion. */
  wall?: 1
  kind: CoinKind
  /** Where the object was put. */
  home: V3
  hideAni?: Ani3D
  /** When the coin last met a ball. */
  cldTime: number
}

export const isTableCoin = (obj: object | null | undefined): obj is TableCoin => !!obj && 'home' in obj
export const liveCoins = (slots: readonly (Coin | null | undefined)[]) =>
  slots.filter(isTableCoin).filter(coin => !coin.deadOut)

export function placeCoin(props: CoinProps, coinIdx: number, pos: V3, kind: CoinKind): TableCoin {
  const coin = props.addCoin<TableCoin>(kind, pos)
  const marks = kind.block ? { wall: 1 } : { coin: 1, isBomb: kind.bomb ?? 0 }
  Object.assign(coin, marks, { coinIdx, kind, home: pos, cldTime: 0, wallCldTime: 0 })
  const body = coin.getBodyNode()
  if (kind.hover) body?.findBone(2)?.setDisplay(0)
  if (body?.findBone(1)) coin.hideAni = body.newAni({ type: 'flash' })
  return coin
}

export function riseCoin(coin: TableCoin) {
  const rise = coin.getBodyNode()?.newAni({ type: 'tmfx', mode: 'pos' })
  rise?.setCurValue([0, 0, -2])
  rise?.startAni(3, [0, 0, 0], RISE)
}

export const fadeCoin = (coin: TableCoin, alpha: number) => coin.hideAni?.startAni(1, [1, 1, 1, alpha], 0.05)

export function removeCoin(coin: TableCoin) {
  if (coin.deadOut) return
  coin.deadOut = 1
  coin.signAsDead()
}

export function collectCoin(props: CoinProps, coin: TableCoin) {
  coin.coin = 0
  props.play(coinSpark, coin.getPos())
  const shrink = coin
    .getBodyNode()
    ?.newAni({ type: 'tmfx', mode: 'scale', OnAniDone: () => removeCoin(coin) })
  if (shrink) shrink.startAni(3, [0, 0, 1], VANISH)
  else removeCoin(coin)
}

/** Sets off a bomb, which throws the ball away from it. */
export function explodeBomb(props: CoinProps, bomb: TableCoin, ball: Ball) {
  const [from, to] = [bomb.getPos(), ball.getPos()]
  const [vx, vy, vz] = ball.getVSpeed()
  bomb.coin = 0
  removeCoin(bomb)
  props.play(bombBlast, from)
  ball.setVSpeed([vx + BLAST * (to[0] - from[0]), vy + BLAST * (to[1] - from[1]), vz])
}

/** Lets a moving coin turn back at a ball, but only once however long they touch. */
export function bounceCoin(coin: TableCoin, time: number) {
  if (time - coin.cldTime > SAME_CONTACT) coin.getMoverByIdx(0)?.colideBack()
  coin.cldTime = time
}

/** The records with which `addCoin` puts the coins back. Coins that are still shrinking are left out. */
export const coinStates = (slots: readonly (Coin | null | undefined)[]): CoinVO[] =>
  liveCoins(slots)
    .filter(coin => coin.coin !== 0)
    .map(coin => {
      const { bomb, block, mover, hover } = coin.kind
      const [pos, rot]: number[][] = [[], []]
      coin.getSimPoseState(pos, rot)
      // A circling coin is placed by its centre.
      return {
        idx: coin.coinIdx,
        pos: mover?.type === 'circle' ? [...coin.home] : pos,
        rot,
        bomb,
        block,
        mover,
        hover,
      }
    })
