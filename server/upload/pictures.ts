interface Size {
  width: number
  height: number
}
export type PictureKind = 'avt' | 'wal' | 'cht' | 'nte'
/** Largest width and height of a stored picture and its copies, pixels. */
export const MAX_SIDE = 2048

const square = (side: number) => ({ width: side, height: side, fit: 'cover' }) as const
/** Size of a copy whose shorter side has this length. The longer side is limited to `MAX_SIDE`. */
const shorter =
  (length: number, share = 1) =>
  ({ width, height }: Size) => {
    const scale = Math.min(length / Math.min(width, height), MAX_SIDE / Math.max(width, height))
    const side = (pixels: number) => Math.max(1, Math.floor(Math.floor(pixels * scale + 1e-9) * share))
    return { width: side(width), height: side(height), fit: 'fill' } as const
  }

const heads = [512, 256, 128, 64].map(side => [`_${side}`, () => square(side)] as const)
/** Copies that are stored beside a picture: the end of the file name, and the size. */
export const copies = {
  avt: heads,
  wal: heads,
  cht: [['_128', shorter(256)]],
  nte: [
    ['_640', shorter(640)],
    ['_80', shorter(640, 1 / 8)],
  ],
} as const satisfies Record<PictureKind, unknown>

/** Ends of the names of all files that are stored for an upload. */
export const endingsOf = (kind: PictureKind | 'wav'): string[] =>
  kind === 'wav' ? ['.wav'] : ['.jpg', ...copies[kind].map(([tag]) => `${tag}.jpg`)]
