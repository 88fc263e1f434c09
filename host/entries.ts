import type { Properties } from './services/base.ts'
import type { Store } from './services/store.ts'

/** Build number, which the game reads from the cookie "version". */
const BUILD = '9085'

const ENTRIES = ['qev_kestrom', 'qev', 'qev_test', 'qev_v', 'qev_stage']
/** The pages of the store edition. */
const STORE = ['qev_kestrom', 'qev_stage']

/** Name of the entry page for an address; the default entry for an unknown one. */
export function entryOf(address: string): string {
  const name = address.slice(address.lastIndexOf('/') + 1).replace(/\.\w+$/, '')
  return ENTRIES.includes(name) ? name : ENTRIES[0]!
}

/** Properties that are alike on all machines. */
export function propertiesOf(entry: string, language: string): Properties {
  return {
    Language: language,
    DeviceType: 'WEB',
    DeviceSpeed: '3',
    SUPPORT_CUBEMAP: '1',
    ARKit: '1',
    Kestrom: STORE.includes(entry) ? '1' : '',
    AppVersion: '35',
    AppName_CN: '逸杆台',
    ChannelID: '107100000000000000',
    DesktopType: 'WEB',
    DeviceModel: 'WEB',
    EntryURL: `pool://${entry}`,
  }
}

/** Writes the default cookies and device ids, and returns the ids. */
export function prepareStore(store: Store, entry: string, random: () => number) {
  const cookie = (key: string, text: string, always = false) => {
    if (always || !store.read('cookies', 'QEV', key)) store.write('cookies', 'QEV', key, text)
  }
  cookie('FreeTimeCash', 'NA')
  if (STORE.includes(entry)) cookie('RandomVersion', '1')
  cookie('version', BUILD, true)

  const numbers: Record<string, string> = {}
  for (const name of ['DeviceID', 'AppUDID', 'OpenUDID'] as const) {
    if (!store.read('device', '', name)) store.write('device', '', name, hex32(random))
    numbers[name] = String(store.read('device', '', name))
  }
  return numbers as Properties
}

function hex32(random: () => number) {
  return Array.from({ length: 32 }, () => Math.floor(random() * 16).toString(16)).join('')
}
