/** Longest wait for the list of the game's fonts, ms. */
const PATIENCE = 10_000

/** Tells the browser of the game's fonts. It fetches each file when a text needs it. */
export function openTypefaces(address: string): Promise<void> {
  return new Promise(done => {
    const link = document.createElement('link')
    link.rel = 'stylesheet'
    link.href = address
    // Without them texts are drawn in the browser's own fonts.
    link.onload = link.onerror = () => done()
    setTimeout(done, PATIENCE)
    document.head.append(link)
  })
}
