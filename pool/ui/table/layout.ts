import type { Effects, MoverRecord, Placed, Stage, V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import { rack8Ball, rack9Ball, rackSnooker, type Spot } from '../../ixo/Pool/game/rules/racks.ts'
import { CoinProps } from '../../ixo/Pool/game/scenes/coinProps.ts'

/** What a menu says about the table that it wants to see. Other fields of a layout have no meaning here. */
export interface ShowVO {
  /** Seed of the rack. Above 0, the rack is always the same. */
  seed?: number
  balls?: readonly (BallVO | null | undefined)[]
  initBalls?: ShowVO['balls']
  coins?: readonly CoinVO[]
  initCoins?: ShowVO['coins']
  eWalls?: readonly WallVO[]
}
/** A ball. Coin tables number their balls by `ballId`, snooker positions by `idx`. */
interface BallVO {
  ballId?: number
  idx?: number
  pos?: V3
}
interface CoinVO {
  coinId?: number
  pos: V3
  bomb?: unknown
  block?: unknown
  mover?: MoverRecord | null
}
interface WallVO {
  pos1: V3
  pos2: V3
  bombed?: unknown
}

/** Positions of the cue balls in the scene's `objs`. The other balls follow them. */
const POOL_BALLS = 6
const SNOOKER_BALLS = 35
const POOL_Z = 0.55
const SNOOKER_Z = 0.395

/** Balls, coins and laser walls on the menu's table. Nothing is ever struck there. */
export class Layout {
  readonly #page: Page
  readonly #stage: Stage
  readonly #effects: Effects
  #objects: Placed[] = []
  readonly #props: CoinProps

  constructor(page: Page, stage: Stage, effects: Effects) {
    this.#page = page
    this.#stage = stage
    this.#effects = effects
    this.#props = new CoinProps(stage, effects)
  }

  clear() {
    this.#effects.clearEffects()
    for (const object of this.#objects) object.signAsDead()
    this.#objects = []
  }

  #random(seed = 0) {
    const { tqz } = this.#page
    return new tqz.TQZRandom(Math.floor(seed > 0 ? seed : tqz.random() * 30000))
  }
  rack8(vo: ShowVO) {
    this.#pool(rack8Ball(this.#random(vo.seed)).balls)
  }
  rack9(vo: ShowVO) {
    this.#pool(rack9Ball(this.#random(vo.seed)).balls)
  }
  #pool(spots: Spot[]) {
    for (const { ball, x, y } of spots) this.#add(POOL_BALLS + ball, [x, y, POOL_Z])
  }
  rackSnooker() {
    for (const { ball, x, y } of rackSnooker()) this.#add(SNOOKER_BALLS + ball, [x, y, SNOOKER_Z])
  }

  /** Lays out a position of the 147 challenge: 0 is the cue ball, 1 to 15 are the reds, and 16 to 21 the colours. */
  snooker(vo: ShowVO) {
    for (const { idx = -1, pos } of present(vo.balls ?? vo.initBalls)) {
      const ball = idx > 15 ? idx - 14 : Math.min(idx, 1)
      if (pos && idx >= 0 && idx <= 21) this.#add(SNOOKER_BALLS + ball, pos)
    }
  }

  coinTable(vo: ShowVO) {
    for (const { ballId = -1, pos } of present(vo.balls ?? vo.initBalls))
      if (pos && ballId >= 0 && ballId <= 15) this.#add(POOL_BALLS + ballId, pos)
    for (const coin of present(vo.coins ?? vo.initCoins))
      this.#objects.push(this.#props.addCoin(coin, coin.pos))
    for (const { pos1, pos2, bombed } of present(vo.eWalls)) this.#props.addBeam(pos1, pos2, bombed)
  }

  #add(def: number, pos: V3): Placed {
    const object = this.#stage.addActiveObj(def, pos, 0)
    this.#objects.push(object)
    return object
  }
}

const present = <T>(list: readonly (T | null | undefined)[] = []) => list.filter(one => one != null)
