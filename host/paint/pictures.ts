import type { Region, Sheet, Sprite } from '#art/formats.ts'

/** A decoded image or atlas page; each renderer makes its own texture of it on demand. */
export interface Page {
  bitmap: ImageBitmap
  w: number
  h: number
}

/** An atlas region: its page, its rectangle there, and its natural size in page units. */
export interface Art {
  page: Page
  cut: Region
  w: number
  h: number
  /** Pixels per page unit. */
  scale: number
}

interface OpenSheet {
  url: string
  scale: number
  files: readonly string[]
  /** Pages of the sheet, loaded on demand. Null while a page is loading. */
  pages: (Page | null | undefined)[]
  sprites: Map<string, SpriteEntry>
}
/** A sprite and the atlas pages that hold its frames. */
type SpriteEntry = readonly [sprite: Sprite, pages: readonly number[]]

/** Natural size of a loaded image, null when it failed. Sheets have no size. */
type Fetched = { w: number; h: number } | null

interface Ports {
  /** Downloads a file. Fails only when there is no such file, however long the network is away. */
  download(address: string): Promise<Response>
  /** Natural sizes of the game's pictures. All others are as many page units large as they have pixels. */
  measuring: Promise<{ image(address: string): { w: number; h: number } | null }>
  report(error: unknown, where: string): void
}

/** Cache of sprite sheets and images, by path. A file that does not exist is requested only once. */
export class Pictures {
  readonly #ports: Ports
  readonly #sheets = new Map<string, OpenSheet>()
  readonly #pictures = new Map<string, Art>()
  readonly #requests = new Map<string, Promise<Fetched>>()
  readonly #pages = new Map<string, Promise<Page>>()
  /** Pages that have arrived, by the same file names as `#pages`. */
  readonly #decoded = new Map<string, Page>()
  /** Number of loads in flight. */
  #pending = 0
  /** Called when an image has loaded. */
  onLoaded: () => void = () => {}

  constructor(ports: Ports) {
    this.#ports = ports
  }

  /** Loads a single image, or a sheet, whose pages load on demand. */
  load(url: string): Promise<Fetched> {
    let answer = this.#requests.get(url)
    if (!answer) {
      const work = url.endsWith('.spl') ? this.#openSheet(url) : this.#openPicture(url)
      answer = this.#count(work).catch(error => {
        this.#ports.report(error, url)
        return null
      })
      this.#requests.set(url, answer)
      void answer.then(() => this.onLoaded())
    }
    return answer
  }

  /** Whether anything is loading. */
  get busy(): boolean {
    return this.#pending > 0
  }
  #count<T>(work: Promise<T>): Promise<T> {
    this.#pending++
    return work.finally(() => this.#pending--)
  }

  /** Prefetches a sheet, an image or a sheet's page. */
  prefetch(url: string): void {
    if (url.endsWith('.spl')) void this.load(url)
    else this.#page(url).catch(() => {})
  }

  async bitmap(url: string, options: ImageBitmapOptions): Promise<ImageBitmap> {
    const blob = await (await this.#ports.download(url)).blob()
    return createImageBitmap(blob, { colorSpaceConversion: 'none', ...options })
  }

  #page(url: string): Promise<Page> {
    let page = this.#pages.get(url)
    if (!page) {
      page = this.bitmap(url, { premultiplyAlpha: 'premultiply' }).then(bitmap => {
        const decoded = { bitmap, w: bitmap.width, h: bitmap.height }
        if (this.#pages.get(url) === page) this.#decoded.set(url, decoded)
        return decoded
      })
      this.#pages.set(url, page)
    }
    return page
  }

  async #openSheet(url: string): Promise<Fetched> {
    const { scale, pages: files, sprites } = (await (await this.#ports.download(url)).json()) as Sheet
    const held = (sprite: Sprite): SpriteEntry => [
      sprite,
      [...new Set((sprite.frames ?? [sprite]).map(({ page }) => page))],
    ]
    const byName = new Map(sprites.map(sprite => [sprite.name, held(sprite)]))
    this.#sheets.set(url, { url, scale, files, pages: [], sprites: byName })
    return { w: 0, h: 0 }
  }

  #sheetPage({ url, files, pages }: OpenSheet, at: number): Page | null {
    if (pages[at] !== undefined) return pages[at]
    const file = url.replace(/[^/]*$/, files[at])
    // A prefetched page is drawn in the very frame that first needs it.
    pages[at] = this.#decoded.get(file) ?? null
    if (pages[at]) return pages[at]
    this.#count(this.#page(file)).then(
      page => {
        pages[at] = page
        this.onLoaded()
      },
      error => this.#ports.report(error, file),
    )
    return null
  }

  async #openPicture(url: string): Promise<Fetched> {
    const [page, measures] = await Promise.all([this.#page(url), this.#ports.measuring])
    const cut: Region = { page: 0, x: 0, y: 0, pw: page.w, ph: page.h, ox: 0, oy: 0 }
    const { w, h } = measures.image(url) ?? page
    const art: Art = { page, cut, w, h, scale: page.w / w }
    this.#pictures.set(url, art)
    return { w: art.w, h: art.h }
  }

  /** A single image. Null until it has loaded, which the first call starts. */
  picture(url: string): Art | null {
    const art = this.#pictures.get(url)
    if (!art) void this.load(url)
    return art ?? null
  }

  /** Drops a single image, or the failure to load it. Returns its page, which the caller closes. */
  forget(url: string): Page | undefined {
    const art = this.#pictures.get(url)
    for (const cache of [this.#pictures, this.#requests, this.#pages, this.#decoded]) cache.delete(url)
    return art?.page
  }

  /** A frame of an animated sprite; without `loop` it stays at the last one. */
  sprite(sheet: string, name: string, frame = 0, loop = true): Art | null {
    const open = this.#sheets.get(sheet)
    if (!open) {
      void this.load(sheet)
      return null
    }
    const held = open.sprites.get(name)
    if (!held) return null
    const [sprite, pages] = held
    // Requests all pages at once, so that the animation doesn't stall halfway.
    let whole = true
    for (const page of pages) if (!this.#sheetPage(open, page)) whole = false
    if (!whole) return null
    const cuts = sprite.frames
    const at = Math.max(0, Math.floor(frame))
    const cut = cuts?.length ? cuts[loop ? at % cuts.length : Math.min(at, cuts.length - 1)] : sprite
    const page = open.pages[cut.page]
    return page && cut.pw > 0 ? { page, cut, w: sprite.w, h: sprite.h, scale: open.scale } : null
  }

  free(): void {
    for (const sheet of this.#sheets.values()) for (const page of sheet.pages) page?.bitmap.close()
    for (const art of this.#pictures.values()) art.page.bitmap.close()
  }
}
