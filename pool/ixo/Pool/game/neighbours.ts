import type { TextureBox } from '../../../../host/hud/types.ts'
import type { SceneVO } from '../../../../host/scene/types.ts'
import type { HubView } from '../../../data/data_viewhub.ts'
import type { AppEnv } from '../../../ui/app_env.ts'
import type { GameEnv } from './gameEnv.ts'

/**
 * What the runtime needs of a game screen. The screens say beside their code what else all of them offer:
 *
 * ```ts
 * declare module '../game/neighbours.ts' {
 *   interface GameUI { showInfo(text: string): void }
 * }
 * ```
 */
export interface GameUI {
  startVO: StartVO
  uiFrm?: { r2tBox: TextureBox | null } | null
  vcrBox?: TextureBox | null
  startGame(): void
}

/** What a menu starts a game with: the part that concerns the table. Others add theirs. */
export interface StartVO {
  rule?: object | null
  /** May add to the scene before it is applied. */
  OnGameEnvVOInit?(env: GameEnv, vo: SceneVO): void
  /** The table's fixed parts stand. */
  OnGameEnvLoaded?(env: GameEnv): void
}

interface Session {
  tabDecal?: string
  userInfo?: { tabDecal?: string } | null
  addHubView<T extends HubView>(topic: string, view: T, func: (this: T, event: string) => void): void
}
/** The player's session; tables do without one. */
export const sessionOf = ({ data }: AppEnv) => (data as { main?: object }).main as Session | undefined

/** Code of the player's mark on the cloth. */
export function tabDecalOf(appEnv: AppEnv): string {
  const session = sessionOf(appEnv)
  return session?.userInfo?.tabDecal || session?.tabDecal || 'Standard'
}
