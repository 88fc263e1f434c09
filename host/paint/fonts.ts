/** The game's fonts. The browser fetches each font file when a text needs it. */
export class Fonts {
  /** Resolves when texts can use the fonts. */
  readonly ready: Promise<void>
  readonly #download: (url: string) => Promise<Response>
  /** Font files that the network has lost, while they are downloaded again. */
  readonly #lost = new Set<Promise<void>>()

  /** `folder`: URL of the folder with the font files and their style sheet. */
  constructor(folder: string, download: (url: string) => Promise<Response>) {
    this.#download = download
    this.ready = download(`${folder}fonts.css`)
      .then(answer => answer.text())
      .then(css => this.#add(css.replaceAll('url(', `url(${folder}`)))
  }

  #add(css: string) {
    const sheet = new CSSStyleSheet()
    sheet.replaceSync(css)
    for (const rule of sheet.cssRules) {
      const { style } = rule as CSSFontFaceRule
      const of = (name: string) => style.getPropertyValue(name)
      const make = () =>
        new FontFace(of('font-family').replaceAll('"', ''), of('src'), {
          weight: of('font-weight'),
          unicodeRange: of('unicode-range'),
        })
      const face = make()
      document.fonts.add(face)
      face.loaded.catch(() => {
        const url = /url\("?([^")]+)/.exec(of('src'))![1]!
        this.#lost.add(this.#replace(face, make, url).catch(() => {}))
      })
    }
  }

  /**
   * A face asks for its file only once. So the file is downloaded, and a new face finds it in the browser's cache. If
   * that fails too, the browser allows no such fonts, and texts are drawn in its own.
   */
  async #replace(lost: FontFace, make: () => FontFace, url: string) {
    await this.#download(url)
    const face = make()
    document.fonts.add(face)
    document.fonts.delete(lost)
    await face.load()
  }

  /** Loads the font files for some letters, unless the browser allows no such fonts. */
  async load(font: string, letters: string): Promise<void> {
    const load = () => document.fonts.load(font, letters)
    await this.ready
      .then(load)
      .catch(() => Promise.all(this.#lost).then(load))
      .catch(() => {})
  }

  /** Preloads the font files with a language's most common characters, for the first menu. */
  preload(language: string): void {
    const letters = language === 'EN' ? '0a' : '0台'
    const tail = language === 'TW' ? '-tw' : ''
    for (const face of ['700 1px "plain', '800 1px "round']) void this.load(`${face}${tail}"`, letters)
  }
}
