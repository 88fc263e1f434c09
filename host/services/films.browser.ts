import type { Recording, VideoRecorder } from './films.ts'

/** Formats of films. The first one that the browser can write is used. */
const FORMATS = ['video/mp4;codecs=avc1,mp4a.40.2', 'video/mp4;codecs=avc1,opus', 'video/webm', 'video/mp4']

export interface FilmSources {
  /** Hands over each new picture of the box until the returned function is called. */
  pictures(box: object, onPicture: (picture: ImageData) => void): () => void
  /** All sounds that the game plays; null while the browser keeps it silent. */
  sound(): { track: MediaStreamTrack; stop(): void } | null
}

/** Records films with the browser's `MediaRecorder`; undefined where there is none. */
export function browserVideoRecorder(sources: FilmSources): VideoRecorder | undefined {
  if (typeof MediaRecorder === 'undefined') return undefined
  return (box, { fps, kbit, sound }): Recording => {
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d', { alpha: false })
    const audio = sound ? sources.sound() : null
    const chunks: Blob[] = []
    let recorder: MediaRecorder | null = null
    let closed: Promise<unknown> = Promise.resolve()
    let isPaused = false

    /** Begins with the first picture, which gives the film its size. */
    function begin({ width, height }: ImageData) {
      // Encoders want even sides.
      Object.assign(canvas, { width: width & ~1, height: height & ~1 })
      const stream = canvas.captureStream(fps)
      if (audio) stream.addTrack(audio.track)
      const mimeType = FORMATS.find(format => MediaRecorder.isTypeSupported(format))
      const started = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: kbit * 1000 })
      started.ondataavailable = ({ data }) => chunks.push(data)
      closed = new Promise(done => started.addEventListener('stop', done))
      started.start()
      return started
    }
    const stopPictures = sources.pictures(box, picture => {
      if (isPaused) return
      recorder ??= begin(picture)
      context?.putImageData(picture, 0, 0)
    })

    return {
      pause() {
        isPaused = true
        if (recorder?.state === 'recording') recorder.pause()
      },
      resume() {
        isPaused = false
        if (recorder?.state === 'paused') recorder.resume()
      },
      async finish() {
        stopPictures()
        if (recorder?.state !== 'inactive') recorder?.stop()
        await closed
        audio?.stop()
        const bytes = new Uint8Array(await new Blob(chunks).arrayBuffer())
        return bytes.length ? { bytes, type: chunks[0].type.split(';')[0] } : null
      },
    }
  }
}
