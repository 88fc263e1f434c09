/** Timeout for the font style sheet, ms. */
const LOAD_TIMEOUT = 10_000

/** Loads the @font-face rules. The browser fetches each font file when a text needs it. */
export function loadFontCss(address: string): Promise<void> {
  return new Promise(done => {
    const link = document.createElement('link')
    link.rel = 'stylesheet'
    link.href = address
    // Without them texts are drawn in the browser's own fonts.
    link.onload = link.onerror = () => done()
    setTimeout(done, LOAD_TIMEOUT)
    document.head.append(link)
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
