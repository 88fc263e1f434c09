/*
 * Scales picked images down into JPEG files, and makes smaller copies of them without decoding
 * again. `take` draws onto a canvas, adds its bytes to `#files` and keeps the canvas under the
 * record's filename; `shrink` looks it up by that name, so it gives null for pictures never taken
 * here or already dropped.
 */
import type { Files, NewFile } from './files.ts'
import type { StoredFile } from './store.ts'
import type { FileRecord } from './types.ts'

/** Number of pictures whose pixels stay in memory, for copies that must be ready at once. */
const MAX_CACHED = 20

/** Pictures that the player has picked or taken. */
export class PickedPictures {
  #files: Files
  #pixels = new Map<string, HTMLCanvasElement>()

  constructor(files: Files) {
    this.#files = files
  }

  /** Keeps a picture, upright and small enough; null when the file is no picture. */
  async take(picked: Blob, maxW: number, maxH: number): Promise<FileRecord | null> {
    let bitmap: ImageBitmap
    try {
      bitmap = await createImageBitmap(picked, { imageOrientation: 'from-image' })
    } catch {
      return null
    }
    const canvas = shrunk(bitmap, bitmap.width, bitmap.height, maxW, maxH)
    bitmap.close()
    const record = this.#files.add(fileOf(canvas))
    this.#pixels.set(record.filename, canvas)
    // A `Map` iterates in insertion order, so the first key is the picture added longest ago,
    // however recently `shrink` used it.
    const oldest = this.#pixels.keys().next().value
    if (this.#pixels.size > MAX_CACHED && oldest) this.#pixels.delete(oldest)
    return record
  }

  readonly shrink = (file: StoredFile, w: number, h: number): NewFile | null => {
    const pixels = this.#pixels.get(file.name)
    return pixels ? fileOf(shrunk(pixels, pixels.width, pixels.height, w, h)) : null
  }
}

function shrunk(source: CanvasImageSource, w: number, h: number, maxW: number, maxH: number) {
  // The 1 prevents enlarging: 4000 by 3000 into 1000 by 1000 gives min(1, 0.25, 0.33), so 1000 by
  // 750.
  const share = Math.min(1, maxW / w, maxH / h)
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(w * share))
  canvas.height = Math.max(1, Math.round(h * share))
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  return canvas
}

function fileOf(canvas: HTMLCanvasElement): NewFile {
  // `toDataURL` answers at once, unlike `toBlob`, which lets `shrink` return a file without a
  // promise.
  const base64 = canvas.toDataURL('image/jpeg', 0.85).split(',')[1] ?? ''
  const bytes = Uint8Array.from(atob(base64), char => char.charCodeAt(0))
  return { kind: 'pic', ending: 'jpg', type: 'image/jpeg', bytes, w: canvas.width, h: canvas.height }
}
