import type { WindowWay } from '../kinds.ts'
import type { Look } from '../look.ts'
import { Ani, between } from './ani.ts'

/** The window of a picture moves. */
class WindowMove extends Ani {
  readonly #look: Look
  #way: WindowWay | null = null
  #from: readonly number[] = [0, 0, 1, 1]

  constructor(look: Look) {
    super(look.world, { type: 'window' })
    this.#look = look
  }
  moves(look: Look) {
    return this.#look === look
  }
  slide(way: WindowWay) {
    this.#way = way
    this.startRun(way.time, way.curve)
    this.setRepeat(way.count, way.every)
  }

  protected override begins() {
    this.#from = this.#way?.from ?? this.#look.getTexUVWH()
  }
  protected override show(share: number): undefined {
    const { to } = this.#way!
    const [u, v, w, h] = this.#from.map((from, i) => between(from, to[i], share))
    this.#look.setTexUVWH(u, v, w, h)
  }
}

/** Each picture has one, so that a new run replaces the running one. It hangs on the picture's item. */
export function slideWindow(look: Look, way: WindowWay) {
  const isOurs = (motion: unknown): motion is WindowMove => motion instanceof WindowMove && motion.moves(look)
  let move = look.item?.motions.find(isOurs)
  if (!move) {
    move = new WindowMove(look)
    look.item?.addMotion(move)
  }
  move.slide(way)
  return move
}
