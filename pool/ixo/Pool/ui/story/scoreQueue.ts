import type { Color, Item } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { POPUP_GAP, ScorePopups } from '../match/popups.ts'

/** A pop-up, and what it adds to the numbers in the top bar when it disappears. */
export interface Award {
  text: string
  points?: number
  seconds?: number
  coins?: number
  /** The pop-up shows a penalty. */
  red?: boolean
  color?: Color
  /** Time for which the pop-up stays, ms. Later ones wait for it. */
  stay?: number
}

interface Chain {
  slots: number
  /** Number of pop-ups and events that have not finished. */
  waitFX: number
  /** Sum of the `stay` times so far, ms. */
  waitStay: number
  done?: () => void
}
const newChain = (): Chain => ({ slots: 0, waitFX: 0, waitStay: 0 })

interface QueueOptions {
  /** Distance of the first pop-up below the middle of the page. */
  below?: number
  /** Ticks in which a pop-up floats away. */
  fade?: number
  /** Whether pop-ups are faster while the table is sped up. */
  followsSpeed?: boolean
}

/** Shows the pop-ups of a shot one after the other. */
export class ScoreQueue {
  readonly #popups: ScorePopups
  #chain = newChain()
  /** How often `abandon` was called. Pop-ups from before the last call have no effect. */
  #attempt = 0

  constructor(
    readonly ixo: Ixo,
    uiBox: Item,
    readonly apply: (award: Award) => void,
    readonly options: QueueOptions = {},
  ) {
    this.#popups = new ScorePopups(ixo, uiBox)
  }

  /** Starts a new series of pop-ups at once. Those that are visible go on. */
  begin() {
    this.#chain = newChain()
  }
  /** Cancels all pop-ups. Visible ones disappear without an effect, and the others are never shown. */
  abandon() {
    this.#attempt++
    this.begin()
  }
  /** Calls `done` when everything since `begin` has finished, or at once if there was nothing. */
  whenDone(done: () => void) {
    if (this.#chain.waitFX) this.#chain.done = done
    else done()
  }

  add(award: Award) {
    const { text, red, color, stay = 0 } = award
    const { below, fade } = this.options
    const leaving = this.#unlessAbandoned(() => this.apply(award))
    this.#queue((slot, gone) =>
      this.#popups.pop(text, slot, { red, color, stay, below, fade, leaving, gone }),
    )
    this.#chain.waitStay += stay
  }
  /** Adds an event on the table to the queue, between the pop-ups. */
  addEvent(act: () => void) {
    const { appEnv, ixoForm } = this.ixo
    this.#queue((_, finish) => {
      appEnv.sfxFlash.show(null, null, [1, 1, 1, 0.3])
      act()
      ixoForm.setTimeout(this.#paced(POPUP_GAP), finish, this)
    })
  }

  #queue(start: (slot: number, finish: () => void) => void) {
    const chain = this.#chain
    const slot = chain.slots++
    chain.waitFX++
    const finish = this.#unlessAbandoned(() => {
      if (!--chain.waitFX) chain.done?.()
    })
    const delay = this.#paced(slot * POPUP_GAP + chain.waitStay)
    this.ixo.ixoForm.setTimeout(
      delay,
      this.#unlessAbandoned(() => start(slot, finish)),
      this,
    )
  }
  #unlessAbandoned(func: () => void) {
    const attempt = this.#attempt
    return () => {
      if (attempt === this.#attempt) func()
    }
  }
  #paced(ms: number) {
    const speed = this.options.followsSpeed ? this.ixo.gameEnv.game.getUpdateTime() : 1
    return Math.floor(ms / (speed || 1))
  }
}
