import type { Ani3D, MoverRecord, V3 } from '#host/scene/types.ts'
import type { Coin } from '../rules/types.ts'
import { CoinProps, coinDefOf } from '../scenes/coinProps.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import type { LayoutRecord } from './layoutFile.ts'
import { type MoverType, transformMover } from './movers.ts'

export type CoinType = 'coin' | 'bomb' | 'block'

/** What the designer has set for a coin. The record is never changed, only replaced, so copies may share its parts. */
export interface CoinDesign {
  readonly coinType: CoinType
  /** Where the coin was put. Its motion does not change that. */
  readonly savePos: V3
  /** Settings of each kind of motion. Those of a motion that is not in use are kept. */
  readonly movers: Readonly<Partial<Record<MoverType, MoverRecord>>>
  readonly curMover: MoverType | ''
  /** The coin's entry in the file from which it was loaded. */
  readonly source?: LayoutRecord
}

export interface EditCoin extends Coin {
  design: CoinDesign
  /** The spin of the coin while it is selected. */
  ani?: Ani3D
  endTrail?: () => void
}

export const UPRIGHT = [0, 0, 0, 1]

export const moverOf = ({ movers, curMover }: CoinDesign) => (curMover ? movers[curMover] : undefined)
export const withMover = (design: CoinDesign, mover: MoverRecord | undefined): CoinDesign =>
  mover
    ? { ...design, curMover: mover.type, movers: { ...design.movers, [mover.type]: mover } }
    : { ...design, curMover: '' }

/** The design with its place, and the motion in use, moved by `map`, which turns by the angle `turn`. */
export function transformed(design: CoinDesign, map: (point: V3) => V3, turn = 0): CoinDesign {
  const mover = moverOf(design)
  return withMover({ ...design, savePos: map(design.savePos) }, mover && transformMover(mover, map, turn))
}

const isEditCoin = (coin: Coin | null | undefined): coin is EditCoin => !!coin && 'design' in coin

/** The coins, bombs and blocks on an edited table, in the slots of its rules. */
export class EditCoins {
  #props: CoinProps | null = null

  constructor(
    private readonly rules: {
      readonly gameEnv: GameEnv
      readonly coins: (Coin | null | undefined)[]
      delEditCoin(slot: number): void
    },
  ) {}

  at(slot: number) {
    const coin = this.rules.coins[slot]
    return isEditCoin(coin) ? coin : null
  }
  all() {
    return this.rules.coins.filter(isEditCoin)
  }

  /** Builds the coin of a slot anew; its motion starts from the beginning. */
  put(slot: number, design: CoinDesign): EditCoin {
    const { stage } = this.rules.gameEnv
    this.rules.delEditCoin(slot)
    const coin = stage.addActiveObj<EditCoin>(coinDefOf({ [design.coinType]: 1 }), design.savePos, 0)
    stage.commitActiveObjCldInfo(coin)
    Object.assign(coin, { coin: 1, coinIdx: slot, wallCldTime: 0, design })
    coin.setSimStop(1)
    coin.ani = coin.getBodyNode()?.newAni({ type: 'tmfx', mode: 'rotate' })
    this.rules.coins[slot] = coin
    this.start(coin)
    return coin
  }

  /** Stops the coin's motion, and puts the coin on its place in this design. */
  hold(coin: EditCoin, design: CoinDesign) {
    const running = coin.getMoverByIdx(0)
    if (running) coin.removeMover(running)
    coin.endTrail?.()
    coin.endTrail = undefined
    coin.design = design
    coin.setSimPoseState(design.savePos, UPRIGHT)
  }
  /** Starts the coin's motion, unless it is running. */
  start(coin: EditCoin) {
    const { stage, effects } = this.rules.gameEnv
    const mover = moverOf(coin.design)
    if (!mover || coin.endTrail) return
    this.#props ??= new CoinProps(stage, effects)
    coin.endTrail = this.#props.addMover(coin, mover)
  }

  /** Puts coins, by default all, back on their places; their motions start from the beginning. Uncalled. */
  refreshCoins(coins = this.all()) {
    for (const coin of coins) {
      this.hold(coin, coin.design)
      this.start(coin)
    }
  }
  /** Replaces coins, by default all, with new objects; their motions start from the beginning. Uncalled. */
  rebornCoins(coins = this.all()) {
    for (const { coinIdx, design } of coins) this.put(coinIdx, design)
  }
}
