interface Size {
  width: number
  height: number
}
export type PictureKind = 'avt' | 'wal' | 'cht' | 'nte'
/** Of a stored picture and of its copies, pixels. */
export const MAX_SIDE = 2048

const square = (side: number) => ({ width: side, height: side, fit: 'cover' }) as const
/** A length for the shorter side; the longer one follows up to `MAX_SIDE`, both rounded down. */
const shorter =
  (length: number, share = 1) =>
  ({ width, height }: Size) => {
    const scale = Math.min(length / Math.min(width, height), MAX_SIDE / Math.max(width, height))
    const side = (pixels: number) => Math.max(1, Math.floor(Math.floor(pixels * scale + 1e-9) * share))
    return { width: side(width), height: side(height), fit: 'fill' } as const
  }

const heads = [512, 256, 128, 64].map(side => [`_${side}`, () => square(side)] as const)
/** What is stored beside the picture itself: the ending of its name, and its size. */
export const copies = {
  avt: heads,
  wal: heads,
  cht: [['_128', shorter(256)]],
  nte: [
    ['_640', shorter(640)],
    ['_80', shorter(640, 1 / 8)],
  ],
} as const satisfies Record<PictureKind, unknown>

/** Endings of the files in which an upload is stored. */
export const endingsOf = (kind: PictureKind | 'wav'): string[] =>
  kind === 'wav' ? ['.wav'] : ['.jpg', ...copies[kind].map(([tag]) => `${tag}.jpg`)]
