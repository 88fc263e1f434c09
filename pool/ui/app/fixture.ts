import { createHeadless, type HeadlessOptions } from '#host/headless.ts'
import type { Page, Script, ScriptTable } from '#host/types.ts'
import type { DataField } from '../../data/dataObject.ts'
import { dataViewHub } from '../../data/hub/data_viewhub.ts'
import type { SessionTopics } from '../../data/session/dataMain.ts'
import { scripts } from '../../scripts.ts'
import type { FrameClass } from '../frames/uiPadFrm.ts'
import type { uiPadUI } from '../frames/uiPadUI.ts'
import { uiPadUIStd } from '../frames/uiPadUIStd.ts'
import type { AppEnv } from './app_env.ts'
import type { DialogState } from './prompt/prompt.ts'

/** A screen for tests that records its lifecycle calls. */
export class TestScreen extends uiPadUIStd<{ name: string }> {
  readonly told: string[] = []
  protected _createUI() {
    return this.newBox({ id: 'TestScreen', obj: { type: 'box', color: [0.2, 0.2, 0.2, 1] } })
  }
  override _OnFrmShowed() {
    this.told.push('showed')
  }
  override _OnFrmHide() {
    this.told.push('hide')
  }
  override _OnFrmUnhide() {
    this.told.push('unhide')
  }
  override _OnFrmClosed() {
    this.told.push('closed')
    super._OnFrmClosed()
  }
}

/** A dialog for tests that records its lifecycle calls. */
export const dialog = (name: string, told: string[] = []): DialogState & { told: string[] } => ({
  name,
  told,
  init: () => told.push(`${name} init`),
  postInit: () => told.push(`${name} postInit`),
  enter: previous => told.push(`${name} enter after ${previous?.name}`),
  leave: next => told.push(`${name} leave for ${next?.name}`),
})

/** A fake session without a server: tests raise its events. */
export class FakeSession extends dataViewHub<SessionTopics> {
  userId = null
  readonly log: [key: string, record: object][] = []
  readonly units: Record<string, (record: object) => void> = {}
  readonly did: string[] = []
  NTSendLog(key: string, record: object) {
    this.log.push([key, record])
  }
  setMsgUnit(unit: string, func: (record: object) => void, obj: object) {
    this.units[unit] = record => func.call(obj, record)
  }
  startHotSvn() {
    this.did.push('update')
  }
  closeLinks() {
    this.did.push('closeLinks')
  }
  logout(func: () => void, obj: object) {
    this.did.push('logout')
    func.call(obj)
  }
}

const entry = (await scripts.qev_kestrom!()) as Script<Page>

/** Replaces the real session with the fake one. */
export const useFakeSession = (page: Page) => {
  replaceData(page, 'main', () => new FakeSession(page))
}

/** Makes the start create a test double in place of a data object. */
export function replaceData({ appEnv: { dataRecipes } }: Page, field: DataField, create: () => object) {
  dataRecipes.set(field, { ...dataRecipes.get(field), create })
}

/** Starts the app, with scripts of a test beside its own. `before` runs after the imports. */
export async function startTestApp(
  own: ScriptTable = {},
  before: (page: Page) => void = () => {},
  options: Partial<HeadlessOptions> = {},
) {
  const page: Script<Page> = {
    imports: page => [...entry.imports!(page), before],
    default: entry.default!,
  }
  const dock = { default: (page: Page) => Object.assign(page, { uiMainDock: TestScreen }) }
  const h = await createHeadless({
    scripts: { ...scripts, qev_kestrom: async () => page, 'ui/dlc/uiMainDock': async () => dock, ...own },
    ...options,
  })
  const appEnv: AppEnv = h.page.appEnv
  return { h, appEnv }
}

/** Shows a screen that has no script. */
export const openScreen = (appEnv: AppEnv, screen: uiPadUI, frame: FrameClass, vo: object) =>
  appEnv.screens.show(
    () => screen,
    frame,
    vo,
    () => {},
  )
