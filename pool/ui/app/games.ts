import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import { uiPadFrmIxo } from '../frames/uiPadFrmIxo.ts'
import type { AppEnv } from './app_env.ts'
import type { IxoRecord } from './modules.ts'

/** The start record of each mode that `openGame` opens, by name. A mode's file adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface Modes {}

/** The screen to show for a mode: the game, the tutorial or the table editor. */
export type GameScreen = 'uiGameUIClass' | 'uiDemoUIClass' | 'uiEditUIClass'

/**
 * Loads a mode and shows its screen with the start record. The busy dialog stays until the screen closes it. When the
 * load fails, a message says so and nothing changes; `failed` runs then, and otherwise `shown`.
 */
export function openGame(
  appEnv: AppEnv,
  entryFile: string,
  startVO: object,
  screen: GameScreen,
  failed?: () => unknown,
  shown?: () => unknown,
) {
  appEnv.busy(appEnv.cssLib.txt.tips.正在进入游戏)
  appEnv.loadIxo('Pool', (ixo, error) => show(ixo, error), appEnv, entryFile)

  function show(ixo: IxoRecord, error: string | null) {
    const Screen = ixo[screen]
    const giveUp = () => {
      appEnv.unloadIxo(ixo)
      appEnv.endBusy()
      appEnv.tellLoadError()
      failed?.()
    }
    if (error || !Screen) giveUp()
    else {
      appEnv.screens.show(() => new Screen(ixo as never, appEnv, startVO as never), uiPadFrmIxo, {}, giveUp)
      shown?.()
    }
  }
}

/** The table editors' test play: starts the layout in the editor's current file, which is read as data. */
export function startDemoStage(appEnv: AppEnv, name?: string) {
  const { page } = appEnv
  const { startDemoStagePath: path, startDemoStageCodeName: codeName } = page
  const refuse = (why: string | null) => page.tqz.Dialogs.alert(`No stage to test: ${why}`)
  if (!path || !codeName) return refuse('save a layout in the editor first')
  const load = page.loadFileText(path)
  load.onError = () => refuse(`"${path}" is missing`)
  load.onLoad = () => {
    page.demoStageLayout = page.tqz.fromSource(load.getText())
    if (!page.demoStageLayout) return refuse(`"${path}" holds no layout`)
    appEnv.data.offlineGame.readDef(
      name || page.getCookie('QEVPool', 'DemoName') || 'DemoStory',
      (story, error) => (story ? story.subGames[0].loadGameInfo(start, appEnv) : refuse(error)),
      appEnv,
    )
  }

  function start(stage: dataSubGame, error: string | null) {
    const { gameInfo } = stage
    if (!gameInfo) return refuse(error)
    const startVO = Object.assign(gameInfo, { subGame: stage, isAR: 0 })
    openGame(appEnv, `${gameInfo.mode}_Story`, startVO, 'uiGameUIClass')
  }
}
