/** Longest time from the first tick until the splash screen is dismissed, ms. */
const MAX_DURATION = 10_000
/** How long a dismissed splash screen waits for missing assets, ms. */
const ASSET_TIMEOUT = 1000
const FADE_TIME = 300

/** The splash screen: covers the game until its first frame. */
export class SplashScreen {
  readonly #element: HTMLElement
  #dismissedAt = 0
  #isGone = false
  #resolveGone!: () => void
  /** Resolves with the game's first visible frame. */
  readonly gone = new Promise<void>(done => {
    this.#resolveGone = done
  })

  constructor(element: HTMLElement) {
    this.#element = element
  }

  /** Called when the game begins to run behind the splash screen. */
  begin() {
    setTimeout(() => this.dismiss(), MAX_DURATION)
  }

  /** True until the splash screen is dismissed. Nothing behind it needs to be drawn. */
  get hidesGame() {
    return !this.#dismissedAt
  }

  /** Lets the splash screen fade out with the next complete frame. */
  dismiss() {
    this.#dismissedAt ||= performance.now()
  }

  /** True once the game can be seen. */
  get isGone() {
    return this.#isGone
  }

  /**
   * Called for each frame. The splash screen fades out once it is dismissed and a complete frame is drawn, or when the
   * timeout has passed.
   */
  update(frameComplete: boolean) {
    if (this.hidesGame || (!frameComplete && performance.now() - this.#dismissedAt < ASSET_TIMEOUT)) return
    this.#isGone = true
    const { style } = this.#element
    performance.mark('first picture')
    style.transition = `opacity ${FADE_TIME}ms`
    // Taps during the fade go to the game.
    style.pointerEvents = 'none'
    style.opacity = '0'
    setTimeout(() => this.#element.remove(), FADE_TIME)
    this.#resolveGone()
  }
}
