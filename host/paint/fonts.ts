/** Repeats an attempt until it succeeds, however long the network is away. */
export type Retry = <T>(attempt: () => Promise<T>) => Promise<T>

/** Adds the faces of a style sheet. The browser fetches each font file when a text needs it. */
export async function addFonts(folder: string, css: string, retry: Retry): Promise<void> {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css.replaceAll('url(', `url(${folder}`))
  for (const rule of sheet.cssRules) {
    const { style } = rule as CSSFontFaceRule
    const of = (name: string) => style.getPropertyValue(name)
    const make = () =>
      new FontFace(of('font-family').replaceAll('"', ''), of('src'), {
        weight: of('font-weight'),
        unicodeRange: of('unicode-range'),
      })
    void addFace(make, retry)
  }
}

/** Adds a font face. Each face asks for its file only once, so when the network has lost it, a new face takes over. */
function addFace(make: () => FontFace, retry: Retry) {
  let lost: FontFace | null = null
  return retry(async () => {
    const face = make()
    document.fonts.add(face)
    if (lost) {
      document.fonts.delete(lost)
      face.load().catch(() => {})
    }
    lost = face
    await face.loaded
  })
}

/** Preloads the font files with a language's most common characters, for the first menu. */
export async function preloadFonts(fontsReady: Promise<void>, language: string): Promise<void> {
  await fontsReady
  const letters = language === 'EN' ? '0a' : '0台'
  const tail = language === 'TW' ? '-tw' : ''
  for (const face of ['700 1px "plain', '800 1px "round'])
    document.fonts.load(`${face}${tail}"`, letters).catch(() => [])
}
