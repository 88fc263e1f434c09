import { ImageSource, Texture } from 'pixi.js'
import type { DrawablePicture } from '../../hud/types.ts'

type VideoPicture = Extract<DrawablePicture, { kind: 'video' }>

interface Video {
  element: HTMLVideoElement
  texture: Texture | null
  playing: boolean
  runs: number
  /** True when a new frame has come that is not drawn yet. */
  fresh: boolean
}

/**
 * Time after which a video whose file has not come counts as missing, ms: results wait for theirs. A looping one is shown
 * all the same when it comes later.
 */
const DOWNLOAD_TIMEOUT = 2000
/** Time that a device then has to open the file, ms. Weak ones need some seconds. */
const OPEN_TIMEOUT = 20_000
/** A video that no item has shown for this long is closed, ms. */
const IDLE_TIMEOUT = 30_000
const FPS = 30

/** Videos by the key of their drawable. */
export class Videos {
  readonly #download: (address: string) => Promise<Response>
  readonly #videos = new Map<number, Video>()
  /** URLs, for reopening a video that was closed. */
  readonly #addresses = new Map<number, string>()
  /** Close timers of the videos that nothing shows. */
  readonly #closeTimers = new Map<number, ReturnType<typeof setTimeout>>()
  /** Called when a video has played to its end. */
  onEnded: (key: number) => void = () => {}
  onFrame: () => void = () => {}
  /** Called when a closed video was opened again for an item. */
  onReopened: () => void = () => {}

  constructor(download: (address: string) => Promise<Response>) {
    this.#download = download
  }

  open(key: number, address: string, done: (ok: boolean, frames: number) => void): void {
    this.#close(key)
    this.#addresses.set(key, address)
    const element = document.createElement('video')
    element.playsInline = true
    element.preload = 'auto'
    const video: Video = { element, texture: null, playing: false, runs: 0, fresh: false }
    this.#videos.set(key, video)
    let late = setTimeout(done, DOWNLOAD_TIMEOUT, false, 0)
    const finish = (ok: boolean) => {
      clearTimeout(late)
      if (this.#videos.get(key) !== video) return
      if (ok) this.#show(video)
      else {
        this.#close(key)
        this.#addresses.delete(key)
      }
      done(ok, ok ? Math.round(element.duration * FPS) : 0)
    }
    element.addEventListener('loadeddata', () => finish(true), { once: true })
    element.addEventListener('error', () => finish(false))
    element.addEventListener('ended', () => {
      if (!element.loop) this.onEnded(key)
    })
    const play = (file: Blob) => {
      if (this.#videos.get(key) !== video) return
      clearTimeout(late)
      late = setTimeout(done, OPEN_TIMEOUT, false, 0)
      element.src = URL.createObjectURL(file)
    }
    this.#download(address)
      .then(answer => answer.blob())
      .then(play, () => finish(false))
  }

  #show(video: Video): void {
    const { element } = video
    const source = new ImageSource({
      resource: element,
      width: element.videoWidth,
      height: element.videoHeight,
      alphaMode: 'premultiplied-alpha',
    })
    video.texture = new Texture({ source })
    const next = () => {
      if (!video.texture) return
      video.fresh = true
      this.onFrame()
      element.requestVideoFrameCallback(next)
    }
    next()
  }

  /** The video's texture, null until the first frame; also applies its playback state. */
  show({ key, loop, playing, runs }: VideoPicture): Texture | null {
    clearTimeout(this.#closeTimers.get(key))
    this.#closeTimers.delete(key)
    const video = this.#videos.get(key)
    const address = this.#addresses.get(key)
    if (!video && address) this.open(key, address, ok => ok && this.onReopened())
    if (!video?.texture) return null
    const { element } = video
    element.loop = element.muted = loop
    if (runs !== video.runs) {
      video.runs = runs
      element.currentTime = 0
    }
    if (playing !== video.playing) {
      video.playing = playing
      if (playing) this.#play(key, element)
      else element.pause()
    }
    return video.texture
  }

  /** Autoplay policy: before the first user gesture only muted videos play. */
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

  /** Called when the video's item has gone or is hidden. */
  release(key: number): void {
    if (!this.#videos.has(key) || this.#closeTimers.has(key)) return
    this.#closeTimers.set(
      key,
      setTimeout(() => this.#close(key), IDLE_TIMEOUT),
    )
  }

  /** Uploads new frames to their textures. */
  update(): void {
    for (const video of this.#videos.values()) {
      if (!video.fresh || !video.texture) continue
      video.fresh = false
      video.texture.source.update()
    }
  }

  #close(key: number): void {
    clearTimeout(this.#closeTimers.get(key))
    this.#closeTimers.delete(key)
    const video = this.#videos.get(key)
    if (!video) return
    this.#videos.delete(key)
    video.element.pause()
    URL.revokeObjectURL(video.element.src)
    video.element.removeAttribute('src')
    video.texture?.destroy(true)
    video.texture = null
  }

  free(): void {
    for (const key of [...this.#videos.keys()]) this.#close(key)
  }
}
