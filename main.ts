import { startBrowser } from './host/browser.ts'
import { first, isFirstScript, isNextScript, last, next } from './pool/ahead.ts'
import { scripts } from './pool/scripts.ts'

const splash = document.querySelector<HTMLElement>('#splash')!
const canvas = document.querySelector<HTMLCanvasElement>('#game')!

declare global {
  interface Window {
    /** Set by the script in index.html: the files of the first code have come. */
    firstCode?: Promise<void>
  }
}

const paths = Object.keys(scripts)

startBrowser({
  scripts,
  canvas,
  splash,
  codeFiles: JSON.parse(document.querySelector('#code-files')?.textContent ?? '{}'),
  firstCode: window.firstCode,
  notify: (notice, isShown) => {
    document.getElementById(notice)!.hidden = !isShown
  },
  first: { ...first, scripts: paths.filter(isFirstScript) },
  next: { ...next, scripts: paths.filter(isNextScript) },
  last,
}).then(
  ({ running }) => {
    // The game's name in the player's language.
    document.title = running.page.cssLib.txt.翠柠台球
  },
  error => {
    // Nothing can be drawn, so the reason is shown as plain text on the splash screen.
    const fault = document.createElement('p')
    fault.textContent = error instanceof Error ? error.message : String(error)
    splash.append(fault)
    throw error
  },
)
