import type { Sizes, SpriteSize, Widths } from '#art/formats.ts'
import type { Measures } from './hud/types.ts'
import type { Bones } from './scene/types.ts'

/** The tables that the art build writes beside the pictures and fonts. */
export interface ArtTables {
  sizes: Sizes
  widths: Widths
  /** Bones of meshes, by file. */
  bones: Readonly<Record<string, Bones>>
}

/** Fallback for tables that have not been built yet. */
const NONE: ArtTables = {
  sizes: { sheets: {}, images: {} },
  widths: {
    regular: { chars: {} },
    bold: { chars: {} },
  },
  bones: {},
}

/** Gets the tables by their files' names; `read` gives nothing for a missing one. */
export async function readTables(read: (file: string) => Promise<unknown>): Promise<ArtTables> {
  const files = ['sheets.json', 'fonts/widths.json', 'bones.json']
  const [sizes, widths, bones] = await Promise.all(files.map(read))
  const found = { sizes, widths, bones } as { [name in keyof ArtTables]: ArtTables[name] | null }
  return {
    sizes: found.sizes ?? NONE.sizes,
    widths: found.widths ?? NONE.widths,
    bones: found.bones ?? NONE.bones,
  }
}

/** Image and glyph sizes, the same in a browser and headless. */
export function measuresOf({ sizes, widths }: Omit<ArtTables, 'bones'>): Measures {
  const sheets = new Map<string, Map<string, SpriteSize>>()
  const sheetOf = (path: string) => {
    let sheet = sheets.get(path)
    if (!sheet) {
      sheet = new Map((own(sizes.sheets, path) ?? []).map(sprite => [sprite[0], sprite]))
      sheets.set(path, sheet)
    }
    return sheet
  }
  return {
    sprite(sheet, name) {
      const found = sheetOf(plain(sheet)).get(name)
      return found ? { w: found[1], h: found[2], frames: found[3] ?? 1, speed: found[4] ?? 0 } : null
    },
    sprites: sheet => [...sheetOf(plain(sheet)).keys()],
    image(url) {
      const size = own(sizes.images, plain(url))
      return size ? { w: size[0], h: size[1] } : null
    },
    advance(face, bold, char) {
      const { chars } = face === 'round' || bold ? widths.bold : widths.regular
      const width = own(chars, char)
      if (width !== undefined) return width
      return char.codePointAt(0)! > 0x2e80 ? 1 : (own(chars, '0') ?? 0.55)
    },
  }
}

const plain = (path: string) => path.replace(/^pool(:\/)?\//, '')

export const bonesOf =
  ({ bones }: ArtTables) =>
  (mesh: string) =>
    own(bones, plain(mesh)) ?? null

function own<T>(record: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(record, key) ? record[key] : undefined
}
