import { ImageSource, Texture } from 'pixi.js'
import type { DrawablePicture } from '../../hud/types.ts'

type FilmPicture = Extract<DrawablePicture, { kind: 'video' }>

interface Film {
  element: HTMLVideoElement
  texture: Texture | null
  playing: boolean
  runs: number
  /** A frame has come that is not drawn yet. */
  fresh: boolean
}

/** Longest wait for a film's first frame, ms. */
const PATIENCE = 20_000
/** A clip that no item has shown for this time gives its memory back, ms. */
const KEPT = 30_000
const FPS = 30

/** Clips by the key of their drawable. */
export class Films {
  readonly #films = new Map<number, Film>()
  /** Where each clip is, for one that is shown again after it was closed. */
  readonly #addresses = new Map<number, string>()
  /** Clips that nothing shows at present. */
  readonly #unseen = new Map<number, ReturnType<typeof setTimeout>>()
  /** A clip has come to its end by itself. */
  onEnded: (key: number) => void = () => {}
  onFrame: () => void = () => {}
  /** A clip is there again that some item waits for. */
  onBack: () => void = () => {}

  open(key: number, address: string, done: (ok: boolean, frames: number) => void): void {
    this.#close(key)
    this.#addresses.set(key, address)
    const element = document.createElement('video')
    element.playsInline = true
    element.preload = 'auto'
    element.crossOrigin = 'anonymous'
    const film: Film = { element, texture: null, playing: false, runs: 0, fresh: false }
    this.#films.set(key, film)
    let told = false
    const tell = (ok: boolean) => {
      if (told) return
      told = true
      clearTimeout(wait)
      if (this.#films.get(key) !== film) return
      if (ok) this.#show(film)
      else {
        this.#close(key)
        this.#addresses.delete(key)
      }
      done(ok, ok ? Math.round(element.duration * FPS) : 0)
    }
    const wait = setTimeout(() => tell(false), PATIENCE)
    element.addEventListener('loadeddata', () => tell(true))
    element.addEventListener('error', () => tell(false))
    element.addEventListener('ended', () => {
      if (!element.loop) this.onEnded(key)
    })
    element.src = address
    element.load()
  }

  #show(film: Film): void {
    const { element } = film
    const source = new ImageSource({
      resource: element,
      width: element.videoWidth,
      height: element.videoHeight,
      alphaMode: 'no-premultiply-alpha',
    })
    film.texture = new Texture({ source })
    const next = () => {
      if (!film.texture) return
      film.fresh = true
      this.onFrame()
      element.requestVideoFrameCallback(next)
    }
    next()
  }

  /** The present frame, none until there is one; the clip runs or stands as its picture says. */
  show({ key, loop, playing, runs }: FilmPicture): Texture | null {
    clearTimeout(this.#unseen.get(key))
    this.#unseen.delete(key)
    const film = this.#films.get(key)
    const address = this.#addresses.get(key)
    if (!film && address) this.open(key, address, ok => ok && this.onBack())
    if (!film?.texture) return null
    const { element } = film
    element.loop = element.muted = loop
    if (runs !== film.runs) {
      film.runs = runs
      element.currentTime = 0
    }
    if (playing !== film.playing) {
      film.playing = playing
      if (playing) this.#play(key, element)
      else element.pause()
    }
    return film.texture
  }

  /** Before the first touch of the page a browser plays only silent clips. */
  #play(key: number, element: HTMLVideoElement): void {
    const silent = () => {
      element.muted = true
      return element.play()
    }
    element
      .play()
      .catch(silent)
      .catch(() => !element.loop && this.onEnded(key))
  }

  /** Its item has gone or is hidden. */
  leave(key: number): void {
    if (!this.#films.has(key) || this.#unseen.has(key)) return
    this.#unseen.set(
      key,
      setTimeout(() => this.#close(key), KEPT),
    )
  }

  /** Hands new frames to their textures. */
  update(): void {
    for (const film of this.#films.values()) {
      if (!film.fresh || !film.texture) continue
      film.fresh = false
      film.texture.source.update()
    }
  }

  #close(key: number): void {
    clearTimeout(this.#unseen.get(key))
    this.#unseen.delete(key)
    const film = this.#films.get(key)
    if (!film) return
    this.#films.delete(key)
    film.element.pause()
    film.element.removeAttribute('src')
    film.texture?.destroy(true)
    film.texture = null
  }

  free(): void {
    for (const key of [...this.#films.keys()]) this.#close(key)
  }
}
