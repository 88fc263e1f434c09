import type { ScriptTable } from '../host/types.ts'
import { modes } from './ixo/Pool/game/modes.ts'

/** Everything that the game asks for by name while it runs. What a script always needs it imports like any module. */
export const scripts: ScriptTable = {
  qev: () => import('./qev.ts'),
  qev_kestrom: () => import('./qev_kestrom.ts'),
  qev_test: () => import('./qev_test.ts'),
  qev_v: () => import('./qev_v.ts'),

  'txt/txt_chs': () => import('./txt/txt_chs.ts'),
  'txt/txt_en': () => import('./txt/txt_en.ts'),
  'txt/txt_tw': () => import('./txt/txt_tw.ts'),
  'ixo/Pool/txt/txt_pool_chs': () => import('./ixo/Pool/txt/txt_pool_chs.ts'),
  'ixo/Pool/txt/txt_pool_en': () => import('./ixo/Pool/txt/txt_pool_en.ts'),
  'ixo/Pool/txt/txt_pool_tw': () => import('./ixo/Pool/txt/txt_pool_tw.ts'),
  'ixo/Pool/txt/txt_pool_game_chs': () => import('./ixo/Pool/txt/txt_pool_game_chs.ts'),
  'ixo/Pool/txt/txt_pool_game_en': () => import('./ixo/Pool/txt/txt_pool_game_en.ts'),
  'ixo/Pool/txt/txt_pool_game_tw': () => import('./ixo/Pool/txt/txt_pool_game_tw.ts'),
  'ixo/Pool/txt/txt_pool_demo_chs': () => import('./ixo/Pool/txt/txt_pool_demo_chs.ts'),
  'ixo/Pool/txt/txt_pool_demo_en': () => import('./ixo/Pool/txt/txt_pool_demo_en.ts'),
  'ixo/Pool/txt/txt_pool_demo_tw': () => import('./ixo/Pool/txt/txt_pool_demo_tw.ts'),

  'ui/dlc/uiPushOpts': () => import('./ui/dlc/uiPushOpts.ts'),

  ...modes,
  'ixo/Pool/game/game_env': () => import('./ixo/Pool/game/game_env.ts'),
  'ixo/Pool/game/game_envsnk': () => import('./ixo/Pool/game/game_envsnk.ts'),
  'ixo/Pool/game/lgc_8ball': () => import('./ixo/Pool/game/lgc_8ball.ts'),
  'ixo/Pool/game/lgc_9ball': () => import('./ixo/Pool/game/lgc_9ball.ts'),
  'ixo/Pool/game/lgc_player8ball': () => import('./ixo/Pool/game/lgc_player8ball.ts'),
  'ixo/Pool/game/lgcPlayerAI': () => import('./ixo/Pool/game/lgcPlayerAI.ts'),
  'ixo/Pool/game/ai/aiBase': () => import('./ixo/Pool/game/ai/aiBase.ts'),
  'ixo/Pool/game/ai/aiAimCue': () => import('./ixo/Pool/game/ai/aiAimCue.ts'),
  'ixo/Pool/game/ai/aiPlaceCue': () => import('./ixo/Pool/game/ai/aiPlaceCue.ts'),
  'ixo/Pool/game/ai/aiPlaceCueSnk': () => import('./ixo/Pool/game/ai/aiPlaceCueSnk.ts'),
  'ixo/Pool/ui/utBages': () => import('./ixo/Pool/ui/utBages.ts'),
  'ixo/Pool/ui/cssPoolGame': () => import('./ixo/Pool/ui/cssPoolGame.ts'),
  'ixo/Pool/ui/uiPoolGame': () => import('./ixo/Pool/ui/uiPoolGame.ts'),
  'ixo/Pool/ui/dlgCuePos': () => import('./ixo/Pool/ui/dlgCuePos.ts'),
  'ixo/Pool/ui/stAim': () => import('./ixo/Pool/ui/stAim.ts'),
  'ixo/Pool/ui/stAimX': () => import('./ixo/Pool/ui/stAimX.ts'),
  'ixo/Pool/ui/stChooseHole': () => import('./ixo/Pool/ui/stChooseHole.ts'),
  'ixo/Pool/ui/stChooseHoleRP': () => import('./ixo/Pool/ui/stChooseHoleRP.ts'),
  'ixo/Pool/ui/stShootRun': () => import('./ixo/Pool/ui/stShootRun.ts'),
  'ixo/Pool/ui/stAimRP': () => import('./ixo/Pool/ui/stAimRP.ts'),
  'ixo/Pool/ui/stOverXS': () => import('./ixo/Pool/ui/stOverXS.ts'),
}
