import type { Ani3D, EffectDef, Effects, MoverRecord, Placed, Stage, V3 } from '#host/scene/types.ts'
import { blueBeam, coinLive, coinMoveLong, coinMoveMiddle, coinMoveShort, redBeam } from './coinEffects.ts'

/** Positions in the scene's `objs`. */
const COIN = 26
const BOMB = 27
const BLOCK = 28
const HEIGHT = 0.55
const ORIGIN: V3 = [0, 0, 0]

interface CoinKind {
  bomb?: unknown
  block?: unknown
  mover?: MoverRecord | null
}

export const coinDefOf = ({ bomb, block }: CoinKind) => (block ? BLOCK : bomb ? BOMB : COIN)

/** Lets a scale animation swell and shrink without end. */
export function startPulse(pulse: Ani3D | undefined) {
  pulse?.setMaxLimit(0, [1.3, 1.3, 1.3])
  pulse?.setMinLimit(0, [1, 1, 1])
  pulse?.setFilter(1)
  pulse?.startAni(2, [0.075, 0.075, 0.075], 0)
}

/**
 * How coins, bombs, blocks and beams look and move, in a game and behind the menus. It is made anew for each loaded
 * scene.
 */
export class CoinProps {
  readonly #ids = new Map<EffectDef, number>()

  constructor(
    private readonly stage: Stage,
    private readonly effects: Effects,
  ) {}

  #idOf(def: EffectDef) {
    const id = this.#ids.get(def) ?? this.effects.addEffectDef(def)
    this.#ids.set(def, id)
    return id
  }
  /** Starts an effect at a point, or between two. Returns a function that ends it. */
  play(def: EffectDef, from: V3, to = from): () => void {
    return this.#ending(this.effects.addEffect(this.#idOf(def), from, to))
  }
  /** Starts an effect that follows an object. Returns a function that ends it. */
  playOn(def: EffectDef, target: Placed): () => void {
    return this.#ending(this.effects.addEffectOn(this.#idOf(def), target, ORIGIN, ORIGIN))
  }
  #ending(run: number) {
    const tag = this.effects.getEffectTag(run)
    return () => this.effects.endEffect(run, tag)
  }
  addBeam(from: V3, to: V3, red: unknown, blue = blueBeam) {
    return this.play(red ? redBeam : blue, from, to)
  }

  /** Sets a coin in motion. Returns a function that ends its trail. */
  addMover(coin: Placed, mover: MoverRecord): () => void {
    coin.addNewMover(mover)
    const trail = mover.track === 1 ? coinMoveShort : mover.track === 2 ? coinMoveMiddle : coinMoveLong
    return this.#ending(this.effects.addEffectOn(this.#idOf(trail), coin, [0, 0, -0.18], ORIGIN))
  }

  addCoin<T extends Placed>({ bomb, block, mover }: CoinKind, [x, y]: V3): T {
    const coin = this.stage.addActiveObj<T>(coinDefOf({ bomb, block }), [x, y, HEIGHT], 0)
    const body = coin.getBodyNode()
    body?.newAni({ type: 'tmfx', mode: 'rotate' }).startAni(2, [0, 0, mover ? 0.1 : 0.05], 0)
    if (mover) this.addMover(coin, mover)
    if (block) return coin
    if (bomb) startPulse(body?.findBone(1)?.newAni({ type: 'tmfx', mode: 'scale' }))
    else this.effects.addEffectOn(this.#idOf(coinLive), coin, ORIGIN, ORIGIN)
    return coin
  }
}
