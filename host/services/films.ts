import type { Files } from './files.ts'
import type { StoredFile } from './store.ts'

interface FilmSettings {
  fps: number
  /** Thousand bits a second. */
  kbit: number
  sound: boolean
}

/** A film that is being recorded. While it is paused no time passes in it. */
export interface Recording {
  pause(): void
  resume(): void
  /** Ends the film; null when nothing could be written. */
  finish(): Promise<Pick<StoredFile, 'bytes' | 'type'> | null>
}
/** Records the picture of a render-to-texture item. */
export type VideoRecorder = (box: object, settings: FilmSettings) => Recording

/** Films of this page. Each becomes the file "temp://" + its name. */
export class Films {
  readonly #closing = new Map<string, Promise<unknown>>()

  constructor(
    readonly files: Files,
    readonly recorder: VideoRecorder | undefined,
  ) {}

  /** Starts to film a box; null without a recorder. */
  start(box: object, name: string, settings: FilmSettings) {
    const recording = this.recorder?.(box, settings)
    if (!recording) return null
    const end = async () => {
      const film = await recording.finish()
      if (film) this.files.keep(name, film.bytes, film.type)
      this.#closing.delete(`temp://${name}`)
    }
    return {
      pause: () => recording.pause(),
      resume: () => recording.resume(),
      end: () => void this.#closing.set(`temp://${name}`, end()),
      drop: () => void recording.finish(),
    }
  }

  /** The film's file, once it is closed. */
  async complete(path: string) {
    await this.#closing.get(path)
    return this.files.find(path)
  }
}
