import type { Color, Item } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { POPUP_GAP, ScorePopups } from '../match/popups.ts'

/** A pop-up, and what it adds to the top bar as it floats away. */
export interface Award {
  text: string
  points?: number
  seconds?: number
  coins?: number
  /** A penalty. */
  red?: boolean
  color?: Color
  /** How long it stands, ms; later ones wait for it. */
  stay?: number
}

interface Chain {
  slots: number
  /** Slots that have not finished. */
  waitFX: number
  /** Sum of the stays so far. */
  waitStay: number
  done?: () => void
}
const newChain = (): Chain => ({ slots: 0, waitFX: 0, waitStay: 0 })

interface QueueOptions {
  /** How far under the middle of the page the first one stands. */
  below?: number
  /** They come faster while the table is sped up. */
  followsSpeed?: boolean
}

/** The pop-ups of a shot, one after the other. */
export class ScoreQueue {
  readonly #popups: ScorePopups
  #chain = newChain()
  /** Counts `abandon`s. */
  #attempt = 0

  constructor(
    readonly ixo: Ixo,
    uiBox: Item,
    readonly apply: (award: Award) => void,
    readonly options: QueueOptions = {},
  ) {
    this.#popups = new ScorePopups(ixo, uiBox)
  }

  /** What is queued next comes first again; running pop-ups go on. */
  begin() {
    this.#chain = newChain()
  }
  /** Pop-ups on the page float away without effect; the others never come. */
  abandon() {
    this.#attempt++
    this.begin()
  }
  /** `done` runs when all that was queued since `begin` has finished; at once if there is nothing. */
  whenDone(done: () => void) {
    if (this.#chain.waitFX) this.#chain.done = done
    else done()
  }

  add(award: Award) {
    const { text, red, color, stay = 0 } = award
    const leaving = this.#unlessAbandoned(() => this.apply(award))
    this.#queue((slot, gone) =>
      this.#popups.pop(text, slot, { red, color, stay, below: this.options.below, leaving, gone }),
    )
    this.#chain.waitStay += stay
  }
  /** A slot in which something happens on the table. */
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
