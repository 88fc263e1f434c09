import type { Install, Page } from '#host/types.ts'
import { atStart } from './generated/atStart.ts'
import { textSuffix } from './txt/suffix.ts'
import app_env from './ui/app/app_env.ts'
import type { AppData } from './ui/app/data.ts'
import { backKey } from './ui/app/keyboard/back.ts'
import app_css from './ui/css/app_css.ts'
import { dialogs } from './ui/dialogs.ts'

declare module '#host/types.ts' {
  interface Page {
    /** 1 when the player aims by pulling the cue back. */
    isAimModeV: 0 | 1
    /** 1 in the snooker edition. */
    isSnkMode: 0 | 1
    /** 1 when matches have no aiming aid. */
    isMatchMode: 0 | 1
    /** 1 when the page starts with a stage under test in place of the menus. */
    isDemoStageMode: 0 | 1
    /** File and name of the stage under test, and its layout once the file has been read. */
    startDemoStagePath?: string
    startDemoStageCodeName?: string
    demoStageLayout?: object
  }
}

type MadeField = Extract<(typeof atStart)[number], { field: string }>['field']
type Complete<Data extends AppData> = Data
/** Fails to compile when `AppData` declares a field that no file makes. */
export type MadeData = Complete<Pick<AppData, MadeField | 'page' | 'appEnv'>>

/**
 * Lists what runs before the first tick, in order. `atStart` has every export of that name in `pool/`: the data
 * objects, and whatever else adds itself to `appEnv`.
 */
const importsWith =
  (edition: Install<Page>) =>
  (page: Page): readonly (string | Install<Page>)[] => {
    const texts = `txt/txt_${textSuffix(page)}`
    return [app_env, edition, app_css, texts, ...dialogs, ...atStart]
  }

/**
 * Makes an entry page from the settings of an edition. With `alwaysPulls` the player aims by pulling the cue back;
 * otherwise that depends on `RandomVersion`.
 */
export function entryPage(edition: Install<Page>, alwaysPulls = false) {
  return {
    imports: importsWith(edition),
    default: (page: Page) => {
      page.OnPageLoadError = (address, message) => page.tqz.DBOut(`Page: ${address}, Error: ${message}`)
      page.isDemoStageMode = 0
      page.init = () => start(page, alwaysPulls)
    },
  }
}

function start(page: Page, alwaysPulls: boolean) {
  const { appEnv, tqz } = page
  const { System, App } = tqz
  App.setUpdateSpeed('h')
  App.setUIBgColor([0, 0, 0, 1])
  page.initCSSLib()
  page.cssLib.photoPrefix = appEnv.photoPrefix
  page.cssLib.soundPrefix = appEnv.soundPrefix
  const isSet = (name: 'SnkMode' | 'Match') => (System.getProperty(name) && !alwaysPulls ? 1 : 0)
  page.isAimModeV = alwaysPulls || appEnv.RandomVersion <= 2 ? 1 : 0
  page.isSnkMode = isSet('SnkMode')
  page.isMatchMode = isSet('Match')
  appEnv.init()
  page.addEvent('key', appEnv.onKey, appEnv)
  page.addEvent('key', backKey, appEnv)
}
