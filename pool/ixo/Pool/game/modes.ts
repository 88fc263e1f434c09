import type { Page, Script, ScriptTable } from '#host/types.ts'
import ixoEnv, { type Ixo } from './ixo.ts'

/** What a mode is made of. Names without a folder lie in "ui". */
interface Mode {
  env: 'game_env' | 'game_envsnk'
  logic: string
  screen: string
  /** The rest, in the order in which it is initialised. */
  parts: readonly string[]
  flags?: Partial<Pick<Ixo, 'isOfflineGame' | 'needChooseHole'>>
}

/** The script `AIMING` stands for the way of aiming that the page has chosen. */
const AIMING = 'stAim*'
const shot = ['utBages', AIMING, 'stAimRP', 'stShootRun', 'dlgCuePos']
const calledPocket = ['stChooseHole', 'stChooseHoleRP']
const computer = ['game/ai/aiBase', 'game/ai/aiAimCue', 'game/ai/aiPlaceCue', 'game/lgcPlayerAI']

const MODES: Record<string, Mode> = {
  '8Ball_Offline': {
    env: 'game_env',
    logic: 'lgc_8ball',
    screen: 'uiPoolGame',
    parts: [...shot, ...calledPocket, 'stOverXS', ...computer],
    flags: { isOfflineGame: 1, needChooseHole: 1 },
  },
  '9Ball_Offline': {
    env: 'game_env',
    logic: 'lgc_9ball',
    screen: 'uiPoolGame',
    parts: [...shot, 'stOverXS', ...computer],
    flags: { isOfflineGame: 1 },
  },
}

const LANGUAGES: Record<string, string> = { EN: 'en', TW: 'tw' }

function scriptsOf(mode: Mode, page: Page): string[] {
  const language = LANGUAGES[page.tqz.System.getProperty('Language')] ?? 'chs'
  const aiming = page.isAimModeV ? 'stAimX' : 'stAim'
  const parts = mode.parts.map(part => (part === AIMING ? aiming : part))
  return [
    `txt/txt_pool_game_${language}`,
    'ui/cssPoolGame',
    `game/${mode.env}`,
    `game/${mode.logic}`,
    'game/lgc_player8ball',
    `ui/${mode.screen}`,
    ...parts.map(part => (part.includes('/') ? part : `ui/${part}`)),
  ].map(path => `ixo/Pool/${path}`)
}

const scriptOf = (mode: Mode): Script<Ixo> => ({
  imports: page => [ixoEnv, ...scriptsOf(mode, page)],
  default: ixo => {
    Object.assign(ixo, mode.flags)
  },
})

/** Entry script of each mode, by its path. */
export const modes: ScriptTable = Object.fromEntries(
  Object.entries(MODES).map(([name, mode]) => [`ixo/Pool/game/${name}`, async () => scriptOf(mode)]),
)
