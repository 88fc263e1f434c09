import { build } from './build.ts'
import { Clock } from './clock.ts'
import { Fonts } from './fonts.ts'
import type { HudItem } from './item.ts'
import type { Kinds, Motion } from './kinds.ts'
import type { Look } from './look.ts'
import type { VideoLook } from './looks/video.ts'
import { Pictures } from './pictures.ts'
import { readSize, type SizeRule } from './size.ts'
import type { AnimationDesc, DrawableDesc, HudPorts, ItemDesc } from './types.ts'

/** What the tree tells the touches. */
export interface TouchEnds {
  /** Hidden, disabled, switched off, taken off or freed: presses on it and below it end with message 2. */
  lost(item: HudItem): void
  /** The finger that is down now drags on with this drag box. */
  dragOn?(box: HudItem): void
}

/** What all items of one interface share. */
export class World {
  readonly clock: Clock
  readonly #reported = new Set<string>()
  readonly #sizes = new Map<string, SizeRule>()
  #keys = 0
  readonly fonts: Fonts
  readonly pictures: Pictures
  /** Boxes whose size or content may have to follow, settled in the last third of the tick. */
  readonly unsettled = new Set<HudItem>()
  /** Open clips by the key that the machine around knows. */
  readonly clips = new Map<number, VideoLook>()
  /** Boxes that publish their pictures under a name. */
  readonly published = new Set<HudItem>()
  /** Joined by `index.ts`. */
  touches: TouchEnds = { lost: () => {} }
  /** The edit box that has the keyboard, and the units that a screen keyboard covers. */
  readonly typing: { box: HudItem | null; covered: number } = { box: null, covered: 0 }

  constructor(
    readonly ports: HudPorts,
    readonly pageW: number,
    readonly pageH: number,
    readonly kinds: Kinds,
  ) {
    this.clock = new Clock((error, where) => this.trap(error, where))
    this.fonts = new Fonts(this)
    this.pictures = new Pictures(this)
  }

  /** Texts, boxes that follow their content and lists, from the inside out, until nothing changes any more. */
  layout() {
    for (let round = 0; round < 4 && this.unsettled.size > 0; round++) {
      const boxes = [...this.unsettled]
      this.unsettled.clear()
      for (const box of boxes) {
        try {
          box.settle()
        } catch (error) {
          this.trap(error, `layout of ${box.id || box.type}`)
        }
      }
      for (const box of boxes) if (!box.freed) box.settled()
    }
    this.pictures.ask()
  }

  /** A mistake in a description or a call: told once, then the game goes on. */
  fault(message: string, where: string) {
    this.trap(new Error(message), where)
  }
  /** Tells an error once for its place: one that comes every tick would bury all others. */
  trap(error: unknown, where: string) {
    const key = `${where}: ${error instanceof Error ? error.message : error}`
    if (this.#reported.has(key)) return
    if (this.#reported.size > 1000) this.#reported.clear()
    this.#reported.add(key)
    this.ports.report(error, where)
  }

  nextKey() {
    return ++this.#keys
  }

  /** Builds an item with all below it and hangs it into its parent. */
  build(desc: ItemDesc, parent: HudItem, at?: number): HudItem {
    return build(this, desc, parent, at)
  }
  look(desc: DrawableDesc): Look | null {
    const Kind = this.kinds.looks[desc.type]
    if (Kind) return new Kind(this, desc)
    this.fault(`unknown drawable "${desc.type}"`, desc.id || 'drawable')
    return null
  }
  motion(desc: AnimationDesc): Motion | null {
    const make = this.kinds.motions[desc.type]
    if (make) return make(this, desc)
    this.fault(`unknown animation "${desc.type}"`, desc.id || 'animation')
    return null
  }
  /** The item's first fade; one without any gets a plain one. */
  fadeOf(item: HudItem): Motion {
    const fade = item.motions.find(motion => motion.fades) ?? this.motion({ type: 'std', play_mode: 1 })
    if (!fade) throw new Error('no fades here')
    if (!fade.carrier) item.addMotion(fade)
    return fade
  }

  sizeRule(text: string, where: string): SizeRule {
    let rule = this.#sizes.get(text)
    if (!rule) {
      const read = readSize(text)
      // Scripts also write sizes with numbers that they have worked out.
      if (this.#sizes.size > 2000) this.#sizes.clear()
      if (!read) this.fault(`size "${text}" cannot be read`, where)
      rule = read ?? (() => 0)
      this.#sizes.set(text, rule)
    }
    return rule
  }

  /** The page is at its end: scripts hear only of the life of their items. */
  silent = false

  /** Runs a hook of a script at once, its owner as `this`. False when there is none. */
  call(item: { readonly id?: string; readonly type: string }, hook: string, ...args: unknown[]): boolean {
    if (this.silent && hook !== 'OnCreate' && hook !== 'OnFree') return false
    const own = item as unknown as Record<string, unknown>
    const run = own[hook] ?? own[otherSpelling(hook)]
    if (typeof run !== 'function') return false
    try {
      run.apply(item, args)
    } catch (error) {
      this.trap(error, `${hook} of ${item.id || item.type}`)
    }
    return true
  }
}

/** "OnFree" and "onFree" are the same hook. */
export const otherSpelling = (hook: string) => (hook[0] === 'O' ? 'o' : 'O') + hook.slice(1)
