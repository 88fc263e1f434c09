/** Longest time that the picture of the start covers the game, ms. */
const LONGEST = 10_000
/** Longest wait for what the first picture of the game still lacks, ms. */
const PATIENCE = 1000
const FADING = 300

/** The picture of the start. It lies over the game until there is something to see. */
export class Cover {
  readonly #picture: HTMLElement
  #liftedAt = 0
  #isGone = false
  #tellGone!: () => void
  /** Settles with the first picture of the game. */
  readonly gone = new Promise<void>(done => {
    this.#tellGone = done
  })

  constructor(picture: HTMLElement) {
    this.#picture = picture
    setTimeout(() => this.lift(), LONGEST)
  }

  /** Nothing below it needs to be drawn. */
  get hides() {
    return !this.#liftedAt
  }

  /** It may go, and does with the first whole picture of the game. */
  lift() {
    this.#liftedAt ||= performance.now()
  }

  /** The game can be seen. */
  get isGone() {
    return this.#isGone
  }

  /** Whether the game's picture stands, with all that belongs to it. */
  look(whole: boolean) {
    if (this.hides || (!whole && performance.now() - this.#liftedAt < PATIENCE)) return
    this.#isGone = true
    const { style } = this.#picture
    performance.mark('first picture')
    style.transition = `opacity ${FADING}ms`
    // Who taps already means the game.
    style.pointerEvents = 'none'
    style.opacity = '0'
    setTimeout(() => this.#picture.remove(), FADING)
    this.#tellGone()
  }
}
