/**
 * Shows a page of `test/pages/` through the real host: `/test.html?page=NAME`. Names that are not there open an entry
 * page of the game. The clock stands still until a test calls `host.tick(n)`; `host.draw()` paints. With `&run` it runs
 * by itself, to look at.
 */
import { type BrowserHost, startBrowser } from '#host/browser.ts'
import type { ScriptTable } from '#host/types.ts'
import { scripts } from '#pool/scripts.ts'

declare global {
  interface Window {
    /** Set once the page has started. */
    host?: BrowserHost
  }
}

const pages = Object.entries(import.meta.glob('./pages/*.ts')).map(([file, get]) => [
  file.slice('./pages/'.length, -'.ts'.length),
  get,
])
const own: ScriptTable = Object.fromEntries(pages)
const query = new URLSearchParams(location.search)
const name = query.get('page') ?? ''

window.host = await startBrowser({
  scripts: { ...scripts, ...own },
  canvas: document.querySelector<HTMLCanvasElement>('#game')!,
  page: Object.hasOwn(own, name) ? name : undefined,
  driven: !query.has('run'),
  seed: Number(query.get('seed')) || 1,
})
