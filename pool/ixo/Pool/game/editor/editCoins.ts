import type { Ani3D, MoverRecord, V3 } from '#host/scene/types.ts'
import type { Coin } from '../rules/types.ts'
import { CoinProps, coinDefOf } from '../scenes/coinProps.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import type { LayoutRecord } from './layoutFile.ts'
import { type MoverType, transformMover } from './movers.ts'

export type CoinType = 'coin' | 'bomb' | 'block'

/** What the designer has set for a coin. It is replaced, never changed, so copies may share its parts. */
export interface CoinDesign {
  readonly coinType: CoinType
  /** Where it was put; its motion does not change that. */
  readonly savePos: V3
  /** Motions that are not in use keep their settings. */
  readonly movers: Readonly<Partial<Record<MoverType, MoverRecord>>>
  readonly curMover: MoverType | ''
  /** Its entry in the file that it came from. */
  readonly source?: LayoutRecord
}

export interface EditCoin extends Coin {
  design: CoinDesign
  /** Its spin while it is selected. */
  ani?: Ani3D
  endTrail?: () => void
}

export const UPRIGHT = [0, 0, 0, 1]

export const moverOf = ({ movers, curMover }: CoinDesign) => (curMover ? movers[curMover] : undefined)
export const withMover = (design: CoinDesign, mover: MoverRecord | undefined): CoinDesign =>
  mover
    ? { ...design, curMover: mover.type, movers: { ...design.movers, [mover.type]: mover } }
    : { ...design, curMover: '' }

/** The design with its place and its motion in use mapped; `turn` is the angle by which `map` turns. */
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

  /** Stops its motion, and stands it on the place of this design. */
  hold(coin: EditCoin, design: CoinDesign) {
    const running = coin.getMoverByIdx(0)
    if (running) coin.removeMover(running)
    coin.endTrail?.()
    coin.endTrail = undefined
    coin.design = design
    coin.setSimPoseState(design.savePos, UPRIGHT)
  }
  /** Starts its motion, unless that runs. */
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
  /** The same with new objects. Uncalled. */
  rebornCoins(coins = this.all()) {
    for (const { coinIdx, design } of coins) this.put(coinIdx, design)
  }
}
