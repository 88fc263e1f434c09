/** Longest wait for the list of the game's fonts, ms. */
const LOAD_TIMEOUT = 10_000

/** Tells the browser of the game's fonts. It fetches each file when a text needs it. */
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

/** Fetches the files that hold a language's most common letters, before the first menu needs them. */
export async function preloadFonts(fontsReady: Promise<void>, language: string): Promise<void> {
  await fontsReady
  const letters = language === 'EN' ? '0a' : '0台'
  const tail = language === 'TW' ? '-tw' : ''
  for (const face of ['700 1px "plain', '800 1px "round'])
    document.fonts.load(`${face}${tail}"`, letters).catch(() => [])
}
