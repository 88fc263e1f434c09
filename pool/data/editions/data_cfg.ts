import type { Page } from '#host/types.ts'
import { type Language, languageOf } from '../language.ts'

interface UploadServer {
  /** "<i>" stands for a server's index, "<p>" for its port. */
  addr: string
  info: { start: number; num: number; port: number }
}

/** The settings of an edition. */
interface Config {
  /** Page that a restart opens. */
  entryURL: string
  /** Longest texts, in characters. */
  nickname_length: number
  intro_length: number
  hobby_length: number
  network: {
    gate: { addr: string }
    image: UploadServer
    sound: UploadServer
    hotSvn: { addr: string }
    showFreeCash: { addr: string }
    appStore: { addr: string }
    /** Folder of the bulletins. */
    bulletinBase: string
  }
}

/** This client, as logins describe it. */
export interface ClientInfo {
  gameId: string
  regionId: string
  appVsn: string
  jsVsn: number
  deviceModel: string
  deviceType: string
  /** The device's id: the servers know it by this name. */
  deviceOSVer: string
  deviceUDID: string
  imei: string
  openUDID: string
  adUDID: string
  /** Push notification token; the session sets it. */
  deviceId: string
  channelId: string
  desktopType: string
  resolution: string
  language: Language
  deviceDPI: number
  cpuInfo: string
}

interface Edition {
  entryURL: string
  /** Number of A/B test groups. A new installation draws one of them; without a number it is in the last group. */
  tags?: number
  /** Puts every installation into this A/B test group. */
  tag?: number
  isAdmin?: 1
  bTest?: 1
  bDevTest?: 1
}

declare module '../../ui/app/app_env.ts' {
  interface AppEnv {
    config: Config
    clientInfo: ClientInfo
    /** A/B test group of this installation, 1 to 4. */
    RandomVersion: number
    /** Shows what only those who write the bulletins need. */
    isAdmin: 0 | 1
    /** Shows the table editors. */
    bTest: 0 | 1
    /** The update key fetches everything anew at once. */
    bDevTest: 0 | 1
    /** Folders of the players' pictures and voice clips. */
    photoPrefix: string
    soundPrefix: string
  }
}

const LAST_TAG = 4

export function configure(page: Page, edition: Edition) {
  const { appEnv } = page
  const drawn = edition.tags && tagOf(page, edition.tags)
  const tag = edition.tag ?? drawn
  appEnv.RandomVersion = tag ?? LAST_TAG
  appEnv.isAdmin = edition.isAdmin ?? 0
  appEnv.bTest = edition.bTest ?? 0
  appEnv.bDevTest = edition.bDevTest ?? 0
  const property = (name: 'Server' | 'EntryURL') => page.tqz.System.getProperty(name)
  const server = property('Server')
  const scheme = property('EntryURL').startsWith('https:') ? 'https' : 'http'
  // If the address ends in "/", all roles share one port, and each has a path.
  const link = (role: string, port: number) => (server.endsWith('/') ? server + role : `${server}:${port}`)
  const web = `${scheme}://${server.endsWith('/') ? server : `${server}:10071/`}`
  appEnv.photoPrefix = `${web}images/`
  appEnv.soundPrefix = `${web}sound/`
  appEnv.config = {
    entryURL: edition.entryURL,
    nickname_length: 12,
    intro_length: 20,
    hobby_length: 20,
    network: {
      gate: { addr: link('gate', 6010) },
      image: { addr: link('picture', 6050), info: { start: 0, num: 1, port: 8000 } },
      sound: { addr: link('clip', 6051), info: { start: 0, num: 1, port: 8001 } },
      hotSvn: { addr: web.slice(0, -1) },
      showFreeCash: { addr: `${web}status` },
      appStore: { addr: '' },
      bulletinBase: `${web}news/`,
    },
  }
  appEnv.clientInfo = describeClient(page, tag)
}

/** The A/B test group, which is drawn at the first start and then kept. */
function tagOf(page: Page, tags: number) {
  const stored = Number.parseInt(page.getCookie('QEV', 'RandomVersion'), 10)
  if (stored > 0) return stored
  const tag = 1 + Math.floor(page.tqz.random() * tags)
  page.setCookie('QEV', 'RandomVersion', String(tag), 0)
  return tag
}

function describeClient(page: Page, tag: number | '' = ''): ClientInfo {
  const { System } = page.tqz
  const channelId = System.getProperty('ChannelID')
  return {
    gameId: channelId.slice(0, 3),
    regionId: channelId.charAt(4),
    appVsn: `${System.getProperty('AppVersion')}${tag}`,
    jsVsn: Number.parseInt(page.getCookie('QEV', 'version'), 10) || 0,
    deviceModel: System.getProperty('DeviceModel'),
    deviceType: System.getProperty('DeviceType'),
    deviceOSVer: System.getProperty('DeviceID'),
    deviceUDID: System.getProperty('AppUDID'),
    imei: System.getProperty('IMEI'),
    openUDID: System.getProperty('OpenUDID'),
    adUDID: System.getProperty('IDFA'),
    deviceId: '',
    channelId,
    desktopType: System.getProperty('DesktopType'),
    resolution: `${page.getW()}*${page.getH()}`,
    language: languageOf(page),
    deviceDPI: Number.parseInt(System.getProperty('DeviceDPI'), 10) || 0,
    cpuInfo: System.getProperty('CPUInfo'),
  }
}

/** The main edition. */
export default (page: Page) => configure(page, { entryURL: 'qev', tags: LAST_TAG })
