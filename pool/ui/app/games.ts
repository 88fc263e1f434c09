import type { Callback } from '#host/types.ts'
import { uiPadFrmIxo } from '../frames/uiPadFrmIxo.ts'
import type { AppEnv } from './app_env.ts'
import type { IxoRecord } from './modules.ts'

/** The start record of each mode that `openGame` opens, by name. A mode's file adds its own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by declaration merging
export interface Modes {}

/** Which of a mode's screens: the game, the tutorial or the table editor. */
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

interface Stage {
  gameInfo?: { mode: string } | null
  loadGameInfo<T extends object>(func: Callback<T>, obj: T): void
}

/** Starts the first stage of a story straight away, for those who design it. */
export function startDemoStage(appEnv: AppEnv, name?: string) {
  const { page } = appEnv
  const start = (stage: Stage) => {
    const { gameInfo } = stage
    if (!gameInfo) return
    const startVO = Object.assign(gameInfo, { subGame: stage, isAR: 0 })
    openGame(appEnv, `${gameInfo.mode}_Story`, startVO, 'uiGameUIClass')
  }
  appEnv.data.offlineGame.readDef(
    name || page.getCookie('QEVPool', 'DemoName') || 'DemoStory',
    story => {
      const stage = story?.subGames[0]
      if (stage) stage.loadGameInfo(() => start(stage), appEnv)
      else page.tqz.DBOut('no subGame: ')
    },
    appEnv,
  )
}
