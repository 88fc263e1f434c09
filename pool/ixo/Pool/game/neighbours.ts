import type { TextureBox } from '../../../../host/hud/types.ts'
import type { Placed, SceneVO } from '../../../../host/scene/types.ts'
import type { HubView } from '../../../data/data_viewhub.ts'
import type { AppEnv } from '../../../ui/app_env.ts'
import type { AppGameFrm } from '../../../ui/app_game.ts'
import type { GameEnv } from './gameEnv.ts'
import type { ModulePart } from './ixo.ts'

/** What the runtime needs of a rule logic. */
export interface GameLogic extends ModulePart {
  /** By ball number; records without a place stand for balls off the table. */
  readonly balls: readonly (Partial<Placed> | null | undefined)[]
  clearBalls?(): void
}

/** What the runtime needs of a game screen. */
export interface GameUI {
  startVO: StartVO
  uiFrm?: { r2tBox: TextureBox | null } | null
  vcrBox?: TextureBox | null
  startGame(): void
}

/** What a menu starts a game with: the part that concerns the table. */
export interface StartVO {
  rule?: object | null
  /** May add to the scene before it is applied. */
  OnGameEnvVOInit?(env: GameEnv, vo: SceneVO): void
  /** The table's fixed parts stand. */
  OnGameEnvLoaded?(env: GameEnv): void
}

/** What the tables need of the app. */
export type TableApp = AppEnv & {
  gameFrame: AppGameFrm
  lastMusic: string | null
  switchMusic(name: string): void
  enterMultiTouch(): void
  leaveMultiTouch(): void
  data: {
    main: {
      /** Code of the player's mark on the cloth. */
      tabDecal?: string
      userInfo?: { tabDecal?: string } | null
      addHubView<T extends HubView>(topic: string, view: T, func: (this: T, event: string) => void): void
    }
  }
}
