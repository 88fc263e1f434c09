import type { Install, Page } from '#host/types.ts'
import type { ScriptName, ScriptPath } from '#pool/scripts.ts'
import { textSuffix } from '#pool/txt/suffix.ts'
import type { Ixo } from './ixo.ts'

type GameScript = ScriptName<'ixo/Pool/game/'>
type UIScript = ScriptName<'ixo/Pool/ui/'>

/** Stands for the script of the page's way of aiming, "stAim" or "stAimX". */
const AIMING = 'stAim*'

/** A script of a mode. Names without a folder are those of "ixo/Pool/ui"; "data/…" are the app's. */
type ModeScript = UIScript | `game/${GameScript}` | `data/${ScriptName<'data/'>}` | typeof AIMING

interface Mode {
  /** Text tables beside that of the game: "demo" stands for txt_pool_demo_chs and its translations. */
  texts?: readonly ScriptName<'ixo/Pool/txt/txt_pool_', '_chs'>[]
  env: Extract<GameScript, `game_env${string}`>
  logic: Extract<GameScript, `lgc_${string}`>
  /** The game screen. Its script says whether it is for games, tutorials or editors. */
  screen: Extract<UIScript, `${'' | 'demo/'}ui${string}`>
  /** The other scripts, in the order in which they are initialised. */
  parts: readonly ModeScript[]
  flags?: Partial<Pick<Ixo, 'isOfflineGame' | 'needChooseHole'>>
}

/** Scripts that every mode with a cue needs. A mode may name its own states for aiming and playback. */
export const base = (aiming: ModeScript = AIMING, playback: ModeScript = 'stAimRP'): ModeScript[] => [
  'utBages',
  aiming,
  playback,
  'stShootRun',
  'dlgCuePos',
]
/** Scripts for calling a pocket, which also needs the flag `needChooseHole`. */
export const POCKET: readonly ModeScript[] = ['stChooseHole', 'stChooseHoleRP']
/** Scripts that an online match of two players adds. */
export const ONLINE: readonly ModeScript[] = [
  'game/dataIXOGame',
  'stAimVCR',
  'stShootRunVCR',
  'stWaitSync',
  'stVoice',
  'stOverXSPvP',
]
/** Scripts of the further lessons, with the state that plays a lesson's stroke. */
export const LESSONS: readonly ModeScript[] = [
  'demo/stDemoAim2',
  'demo/stDemoNote',
  'demo/stDemoAim3',
  'demo/stDemoBot',
  'demo/stDemoRun',
]
/** Scripts for videos: the director, and the styles that write what he shows. */
export const VCR: readonly ModeScript[] = ['game/vcrStyle', 'stVCRMaker']
/** Scripts of the computer player. On a snooker table it places the cue ball with "game/ai/aiPlaceCueSnk". */
export const ai = (placing: ModeScript = 'game/ai/aiPlaceCue'): ModeScript[] => [
  'game/ai/aiBase',
  'game/ai/aiAimCue',
  placing,
  'game/lgcPlayerAI',
]

function pathOf(script: ModeScript, page: Page): string {
  if (script === AIMING) return pathOf(page.isAimModeV ? 'stAimX' : 'stAim', page)
  if (script.startsWith('data/')) return script
  return script.startsWith('game/') ? `ixo/Pool/${script}` : `ixo/Pool/ui/${script}`
}

/** The `imports` of a mode's file: its scripts in their order, then its flags. */
export const mode =
  ({ texts = [], env, logic, screen, parts, flags }: Mode) =>
  (page: Page): (string | Install<Ixo>)[] => {
    const language = textSuffix(page)
    const scripts: ModeScript[] = [
      'cssPoolGame',
      `game/${env}`,
      `game/${logic}`,
      'game/lgc_player8ball',
      screen,
    ]
    return [
      'ixo/Pool/game/ixo' satisfies ScriptPath,
      ...['game', ...texts].map(table => `ixo/Pool/txt/txt_pool_${table}_${language}`),
      ...[...scripts, ...parts].map(script => pathOf(script, page)),
      ixo => Object.assign(ixo, flags),
    ]
  }
