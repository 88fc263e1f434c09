import { entryOf, propertiesOf } from './entries.ts'
import { PAGE_W } from './page.ts'
import type { Properties } from './services/base.ts'
import type { Store } from './services/store.ts'

const LANGUAGES = ['CN', 'TW', 'EN']

/** Page height in page units, from the window's aspect ratio at startup. */
export function pageHeight(w: number, h: number) {
  return Math.round(Math.min(Math.max((PAGE_W * h) / Math.max(w, 1), 1334), 1624))
}

/** Properties from the URL and the browser. Unknown values count as absent. */
export function browserProperties(
  store: Store,
  page: Location,
  pageScale: number,
): Properties & { entry: string } {
  const query = new URLSearchParams(page.search)
  const entry = entryOf(query.get('page') ?? '')
  const one = (name: string) => (query.get(name) === '1' ? '1' : '')
  const inset = insets()
  const top = Math.round(inset.top / pageScale)
  const bottom = Math.round(inset.bottom / pageScale)
  return {
    ...propertiesOf(entry, languageOf(query.get('lang'), store)),
    ...(query.get('device') === 'PC' && { DeviceType: 'PC', AppPath: 'app', DocPath: 'doc' }),
    SnkMode: one('snk'),
    Match: one('match'),
    UITopGap: top >= 40 ? String(top) : '',
    UIBottomGap: bottom > 0 ? String(bottom) : '',
    // Phones and tablets.
    ScreenKeyboard: matchMedia('(pointer: coarse)').matches ? '1' : '',
    DeviceDPI: String(Math.round(96 * devicePixelRatio)),
    Server: serverOf(query.get('server'), page),
    EntryURL: `${page.origin}${page.pathname}?page=${entry}`,
    entry,
  }
}

/**
 * The server that served the page, as host, port and "/": it takes all roles on that port. A developer's own
 * machine may ask for another one; without a port that one has a port for each role.
 */
export function serverOf(requested: string | null, { hostname, host }: Pick<Location, 'hostname' | 'host'>) {
  const isLocalhost = hostname === 'localhost' || hostname === '127.0.0.1'
  if (isLocalhost && requested && /^[\w.-]+(:\d{1,5})?$/.test(requested))
    return requested.includes(':') ? `${requested}/` : requested
  return `${host}/`
}

function languageOf(requested: string | null, store: Store) {
  if (requested && LANGUAGES.includes(requested)) store.write('device', '', 'language', requested)
  const saved = String(store.read('device', '', 'language') ?? '')
  return LANGUAGES.includes(saved) ? saved : browserLanguage()
}

/** The game's language that fits the browser's settings best. */
export function browserLanguage() {
  for (const language of navigator.languages) {
    if (/^en\b/i.test(language)) return 'EN'
    if (/^zh\b/i.test(language)) return /hant|tw|hk|mo/i.test(language) ? 'TW' : 'CN'
  }
  return 'EN'
}

/** Safe-area insets, CSS pixels. */
function insets() {
  const probe = document.createElement('div')
  probe.style.cssText =
    'position:fixed;visibility:hidden;padding:env(safe-area-inset-top) 0 env(safe-area-inset-bottom)'
  document.body.append(probe)
  const { paddingTop, paddingBottom } = getComputedStyle(probe)
  probe.remove()
  return { top: Number.parseFloat(paddingTop) || 0, bottom: Number.parseFloat(paddingBottom) || 0 }
}
