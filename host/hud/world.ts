import { build } from './build.ts'
import { Clock } from './clock.ts'
import type { HudDrawable } from './drawable.ts'
import type { VideoDrawable } from './drawables/video.ts'
import { Fonts } from './fonts.ts'
import type { HudItem } from './item.ts'
import { Pictures } from './pictures.ts'
import type { ItemAnimation, TypeRegistry } from './registry.ts'
import { readSize, type SizeRule } from './size.ts'
import type { AnimationDesc, DrawableDesc, HudPorts, ItemDesc } from './types.ts'

/** How the item tree notifies the touch router. */
export interface TouchEnds {
  /** Ends all presses on the item and below it with message 2, because it was hidden, disabled, removed or freed. */
  lost(item: HudItem): void
  /** Lets the finger that is down now go on as a drag of this drag box. */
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
  /** Boxes whose layout is out of date; updated in the last phase of the tick. */
  readonly layoutQueue = new Set<HudItem>()
  /** Open videos by the key that the painter knows. */
  readonly clips = new Map<number, VideoDrawable>()
  /** Boxes that publish their pictures under a name. */
  readonly published = new Set<HudItem>()
  /** Set by `index.ts` once the touch router exists. */
  touches: TouchEnds = { lost: () => {} }
  /** The edit box that has the keyboard, and the units that a screen keyboard covers. */
  readonly typing: { box: HudItem | null; covered: number } = { box: null, covered: 0 }

  constructor(
    readonly ports: HudPorts,
    readonly pageW: number,
    readonly pageH: number,
    readonly kinds: TypeRegistry,
  ) {
    this.clock = new Clock((error, where) => this.reportOnce(error, where))
    this.fonts = new Fonts(this)
    this.pictures = new Pictures(this)
  }

  /** Lays out texts, auto-size boxes and lists, from the inside out, until nothing changes. */
  layout() {
    for (let round = 0; round < 4 && this.layoutQueue.size > 0; round++) {
      const boxes = [...this.layoutQueue]
      this.layoutQueue.clear()
      for (const box of boxes) {
        try {
          box.updateLayout()
        } catch (error) {
          this.reportOnce(error, `layout of ${box.id || box.type}`)
        }
      }
      for (const box of boxes) if (!box.freed) box.afterLayout()
    }
    this.pictures.ask()
  }

  /** Reports a mistake in a description or a call, once; the game goes on. */
  reportMisuse(message: string, where: string) {
    this.reportOnce(new Error(message), where)
  }
  /** Reports an error once for each place: one that comes every tick would flood the log. */
  reportOnce(error: unknown, where: string) {
    const key = `${where}: ${error instanceof Error ? error.message : error}`
    if (this.#reported.has(key)) return
    if (this.#reported.size > 1000) this.#reported.clear()
    this.#reported.add(key)
    this.ports.report(error, where)
  }

  nextKey() {
    return ++this.#keys
  }

  /** Builds an item with all below it and adds it to its parent. */
  build(desc: ItemDesc, parent: HudItem, at?: number): HudItem {
    return build(this, desc, parent, at)
  }
  createDrawable(desc: DrawableDesc): HudDrawable | null {
    const Kind = this.kinds.drawables[desc.type]
    if (Kind) return new Kind(this, desc)
    this.reportMisuse(`unknown drawable "${desc.type}"`, desc.id || 'drawable')
    return null
  }
  createAnimation(desc: AnimationDesc): ItemAnimation | null {
    const make = this.kinds.animations[desc.type]
    if (make) return make(this, desc)
    this.reportMisuse(`unknown animation "${desc.type}"`, desc.id || 'animation')
    return null
  }
  /** The item's first fade. An item without one gets a standard fade. */
  fadeOf(item: HudItem): ItemAnimation {
    const fade =
      item.animations.find(animation => animation.fades) ??
      this.createAnimation({ type: 'std', play_mode: 1 })
    if (!fade) throw new Error('no fades here')
    if (!fade.attachedItem) item.addAnimation(fade)
    return fade
  }

  sizeRule(text: string, where: string): SizeRule {
    let rule = this.#sizes.get(text)
    if (!rule) {
      const read = readSize(text)
      // Scripts also write sizes with numbers that they have worked out, so the cache could grow without end.
      if (this.#sizes.size > 2000) this.#sizes.clear()
      if (!read) this.reportMisuse(`size "${text}" cannot be read`, where)
      rule = read ?? (() => 0)
      this.#sizes.set(text, rule)
    }
    return rule
  }

  /** True once the page is closing: only `OnCreate` and `OnFree` are still called. */
  silent = false

  /** Calls a hook that a script has set on this object, at once. False when there is none. */
  call(item: { readonly id?: string; readonly type: string }, hook: string, ...args: unknown[]): boolean {
    if (this.silent && hook !== 'OnCreate' && hook !== 'OnFree') return false
    const own = item as unknown as Record<string, unknown>
    const run = own[hook] ?? own[otherSpelling(hook)]
    if (typeof run !== 'function') return false
    try {
      run.apply(item, args)
    } catch (error) {
      this.reportOnce(error, `${hook} of ${item.id || item.type}`)
    }
    return true
  }
}

/** "OnFree" and "onFree" are the same hook. */
export const otherSpelling = (hook: string) => (hook[0] === 'O' ? 'o' : 'O') + hook.slice(1)
