import type { HudItem } from './item.ts'
import type { World } from './world.ts'

/** A drawable that waits for a picture. */
export interface PictureWaiter {
  readonly item: HudItem | null
  /** Whether the drawable shows this picture or waits for it. */
  uses(address: string): boolean
  /** Called when a picture has loaded or failed. The drawable may no longer want it. */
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
/** Pictures of players. Ever new ones come, so they are freed when nothing shows them. */
const WEB_PICTURE = /^https?:\/\//
/**
 * Ticks between two searches for web pictures that nothing shows. One that is found in two searches in a row is freed.
 */
const SWEEP_TICKS = 120

/** Knows which pictures have loaded. Each one is requested once, when the first item near the view wants it. */
export class Pictures {
  readonly #world: World
  readonly #known = new Map<string, Known>()
  /** Who has asked for each web picture. */
  readonly #users = new Map<string, Set<PictureWaiter>>()
  #sweptAt = 0
  #wanted: { address: string; who: PictureWaiter }[] = []

  constructor(world: World) {
    this.#world = world
  }

  /** Asks for a picture. After "coming", `arrived` is called later. */
  want(address: string, who: PictureWaiter): 'there' | 'absent' | 'coming' {
    if (HOST_TEXTURE.test(address)) return 'there'
    if (WEB_PICTURE.test(address)) this.#users.set(address, (this.#users.get(address) ?? new Set()).add(who))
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

  /** Requests the pictures that were asked for, except for rows that are far from their list's view. */
  ask() {
    if (this.#world.clock.tick - this.#sweptAt >= SWEEP_TICKS) this.#sweep()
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

  /** Whether one of the items for which `isSeen` is true waits for a picture. */
  areMissed(isSeen: (item: HudItem) => boolean): boolean {
    return [...this.#known].some(([address, { waiting }]) =>
      [...waiting].some(who => who.item && who.uses(address) && isSeen(who.item)),
    )
  }

  /** Frees unused web pictures. One that has failed is forgotten too, so that its next use tries again. */
  #sweep() {
    this.#sweptAt = this.#world.clock.tick
    for (const [address, users] of this.#users) {
      if (users.size === 0 && this.#known.get(address)?.state !== 'asked') {
        this.#users.delete(address)
        if (this.#known.delete(address)) this.#world.ports.unload?.(address)
      }
      for (const who of users) if (!who.uses(address)) users.delete(who)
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
