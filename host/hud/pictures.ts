import type { HudItem } from './item.ts'
import type { World } from './world.ts'

/** A drawable that waits for a picture. */
export interface PictureWaiter {
  readonly item: HudItem | null
  /** The answer for this address, which it may no longer want. */
  arrived(address: string, ok: boolean): void
}

interface Known {
  state: 'asked' | 'there' | 'absent'
  w: number
  h: number
  waiting: Set<PictureWaiter>
}

/** "pool://images/ui.spl", "pool/images/ui.spl" and "images/ui.spl" are one file. */
export const normalizePath = (address: string) => address.replace(/^pool:\/\/|^pool\//, '')

const HOST_TEXTURE = /^(snap|PoolView|ShowView):\/\//

/** Which pictures are there. Each address is asked for once, when the first item near the view wants it. */
export class Pictures {
  readonly #world: World
  readonly #known = new Map<string, Known>()
  #wanted: { address: string; who: PictureWaiter }[] = []

  constructor(world: World) {
    this.#world = world
  }

  /** Answers when it is known already; else `arrived` follows. */
  want(address: string, who: PictureWaiter): 'there' | 'absent' | 'coming' {
    if (HOST_TEXTURE.test(address)) return 'there'
    const known = this.#known.get(address)
    if (known && known.state !== 'asked') return known.state
    if (known) known.waiting.add(who)
    else this.#wanted.push({ address, who })
    return 'coming'
  }

  /** Natural size of a single picture. */
  size(address: string): readonly [number, number] {
    const known = this.#known.get(address)
    if (known && known.w > 0) return [known.w, known.h]
    const size = this.#world.ports.measures.image(address)
    return size ? [size.w, size.h] : [0, 0]
  }

  /** Sends the requests of this tick, but for rows that are far from their list's view. */
  ask() {
    if (this.#wanted.length === 0) return
    const all = this.#wanted
    this.#wanted = []
    for (const one of all) {
      if (one.who.item?.freed) continue
      if (isFar(one.who.item)) {
        this.#wanted.push(one)
        continue
      }
      const known = this.#known.get(one.address)
      if (known?.state === 'asked') known.waiting.add(one.who)
      else if (known) one.who.arrived(one.address, known.state === 'there')
      else {
        this.#known.set(one.address, { state: 'asked', w: 0, h: 0, waiting: new Set([one.who]) })
        this.#world.ports.load(one.address)
      }
    }
  }

  loaded(address: string, ok: boolean, w: number, h: number) {
    let known = this.#known.get(address)
    if (!known) {
      known = { state: 'asked', w, h, waiting: new Set() }
      this.#known.set(address, known)
    }
    known.state = ok ? 'there' : 'absent'
    known.w = w
    known.h = h
    const waiting = [...known.waiting]
    known.waiting.clear()
    for (const who of waiting) who.arrived(address, ok)
  }
}

function isFar(item: HudItem | null) {
  for (let one = item; one; one = one.parent) if (one.far) return true
  return false
}
