import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import type { EntryCss } from '../ui/entry/cssPoolEntry.ts'
import type { uiPoolStart } from '../ui/entry/uiPoolStart.ts'

export interface MenuVO {
  /** Side from which the menu slides in: 1 right, -1 left, 0 none. */
  fadeDir?: number
}
/** How far a menu slides as it fades, page units. */
const SLIDE = 50
/** ms between a menu's return from a match and the next search, when the player wants to play again. */
export const AGAIN_DELAY = 100

/**
 * A menu of the entry screen. Its box is attached only while the menu is current or fading out, and lives as
 * long as the entry screen.
 */
export abstract class Menu<V extends MenuVO = MenuVO> implements entryModUI<V> {
  abstract readonly name: string
  abstract readonly modIdx: number
  readonly appEnv
  readonly page
  readonly cssLib: EntryCss
  uiBox!: Item

  constructor(readonly ixoEntry: uiPoolStart) {
    this.appEnv = ixoEntry.appEnv
    this.page = ixoEntry.page
    this.cssLib = ixoEntry.cssLib
  }

  /** Everything between the top bar and the dock's. */
  protected abstract layout(): readonly ItemDesc[]

  init() {
    const { muUIBox } = this.ixoEntry
    this.uiBox = muUIBox.appendNewChild({
      id: this.name,
      w: 'FW',
      h: 'FH',
      display: 0,
      children: this.layout(),
      anis: [{ type: 'std', id: 'AdFade', play_mode: 1, OnFadeDone: show => show || this.#detach() }],
    })
    this.uiBox.hold()
    muUIBox.appendNewChild({ display: 0, OnFree: () => this.uiBox.release() })
  }
  #detach() {
    this.uiBox.getFather()?.removeChild(this.uiBox)
  }

  enter(_previous: entryModUI | null, { fadeDir = 0 }: V) {
    if (!this.uiBox.getFather()) this.ixoEntry.muUIBox.appendChild(this.uiBox)
    this.#fade(fadeDir).fadeIn(this.#ticks(20))
  }
  leave(_next: string | null, fadeDir = 0) {
    this.#fade(-fadeDir).fadeOut(this.#ticks(10))
  }
  #fade(side: number) {
    const fade = this.uiBox.requireAni(0)
    fade.setFadePos([side * SLIDE, 0, 0])
    return fade
  }
  /** Animations are half as long on a slow device. */
  #ticks(ticks: number) {
    return this.appEnv.gameFrame.fastDevice ? ticks : ticks / 2
  }
}
