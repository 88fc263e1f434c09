import { ImageSource, Texture } from 'pixi.js'
import type { DrawablePicture } from '../../hud/types'

export type FilmPicture = Extract<DrawablePicture, { kind: 'video' }>

interface Film {
  element: HTMLVideoElement
  source: ImageSource | null
  texture: Texture | null
  loop: boolean
  playing: boolean
  runs: number
  /** A frame has come that is not drawn yet. */
  fresh: boolean
}

/** Longest wait for a film's first frame, ms. */
const PATIENCE = 20_000
const FPS = 30

/** Clips by the key of their drawable. */
export class Films {
  readonly #films = new Map<number, Film>()
  /** A clip has come to its end by itself. */
  onEnded: (key: number) => void = () => {}
  onFrame: () => void = () => {}

  open(key: number, address: string, done: (ok: boolean, frames: number) => void): void {
    this.close(key)
    const element = document.createElement('video')
    element.playsInline = true
    element.preload = 'auto'
    element.crossOrigin = 'anonymous'
    const film: Film = {
      element,
      source: null,
      texture: null,
      loop: false,
      playing: false,
      runs: 0,
      fresh: false,
    }
    this.#films.set(key, film)
    let told = false
    const tell = (ok: boolean) => {
      if (told) return
      told = true
      clearTimeout(wait)
      if (this.#films.get(key) !== film) return
      if (ok) {
        film.source = new ImageSource({
          resource: element,
          width: element.videoWidth,
          height: element.videoHeight,
          alphaMode: 'no-premultiply-alpha',
        })
        film.texture = new Texture({ source: film.source })
        this.#watch(film)
      } else this.close(key)
      done(ok, ok ? Math.round(element.duration * FPS) : 0)
    }
    const wait = setTimeout(() => tell(false), PATIENCE)
    element.addEventListener('loadeddata', () => tell(true))
    element.addEventListener('error', () => tell(false))
    element.addEventListener('ended', () => {
      if (!film.loop) this.onEnded(key)
    })
    element.src = address
    element.load()
  }

  #watch(film: Film): void {
    const next = () => {
      if (!film.source) return
      film.fresh = true
      this.onFrame()
      film.element.requestVideoFrameCallback(next)
    }
    film.element.requestVideoFrameCallback(next)
    film.fresh = true
  }

  /** The present frame, none until there is one; the clip runs or stands as its picture says. */
  show({ key, loop, playing, runs }: FilmPicture): Texture | null {
    const film = this.#films.get(key)
    if (!film) return null
    const { element } = film
    film.loop = element.loop = element.muted = loop
    if (runs !== film.runs) {
      film.runs = runs
      element.currentTime = 0
    }
    if (playing !== film.playing) {
      film.playing = playing
      if (playing) element.play().catch(() => !film.loop && this.onEnded(key))
      else element.pause()
    }
    return film.texture
  }

  /** Hands new frames to their textures. */
  update(): void {
    for (const film of this.#films.values()) {
      if (!film.fresh || !film.source) continue
      film.fresh = false
      film.source.update()
    }
  }

  close(key: number): void {
    const film = this.#films.get(key)
    if (!film) return
    this.#films.delete(key)
    film.element.pause()
    film.element.removeAttribute('src')
    film.source = null
    film.texture?.destroy(true)
  }

  free(): void {
    for (const key of [...this.#films.keys()]) this.close(key)
  }
}
