/** Longest time that the picture of the start covers the game, ms. */
const MAX_DURATION = 10_000
/** Longest wait for what the first picture of the game still lacks, ms. */
const ASSET_TIMEOUT = 1000
const FADE_TIME = 300

/** The picture of the start. It lies over the game until there is something to see. */
export class SplashScreen {
  readonly #element: HTMLElement
  #dismissedAt = 0
  #isGone = false
  #resolveGone!: () => void
  /** Settles with the first picture of the game. */
  readonly gone = new Promise<void>(done => {
    this.#resolveGone = done
  })

  constructor(element: HTMLElement) {
    this.#element = element
    setTimeout(() => this.dismiss(), MAX_DURATION)
  }

  /** Nothing below it needs to be drawn. */
  get hidesGame() {
    return !this.#dismissedAt
  }

  /** It may go, and does with the first whole picture of the game. */
  dismiss() {
    this.#dismissedAt ||= performance.now()
  }

  /** The game can be seen. */
  get isGone() {
    return this.#isGone
  }

  /** Whether the game's picture stands, with all that belongs to it. */
  update(frameComplete: boolean) {
    if (this.hidesGame || (!frameComplete && performance.now() - this.#dismissedAt < ASSET_TIMEOUT)) return
    this.#isGone = true
    const { style } = this.#element
    performance.mark('first picture')
    style.transition = `opacity ${FADE_TIME}ms`
    // Who taps already means the game.
    style.pointerEvents = 'none'
    style.opacity = '0'
    setTimeout(() => this.#element.remove(), FADE_TIME)
    this.#resolveGone()
  }
}
