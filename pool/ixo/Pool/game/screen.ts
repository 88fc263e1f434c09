import type { Flag, TextureBox } from '#host/hud/types.ts'
import type { SceneVO } from '#host/scene/types.ts'
import type { Callback } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import type { AimRule } from '../ui/aim/game.ts'
import type { LogicListener } from './rules/types.ts'
import type { GameEnv } from './table/gameEnv.ts'

/**
 * A running game screen, as states, rules and tables drive it. Which screen it is the mode decides; not every one has
 * all of it.
 */
export interface GameUI {
  startVO: StartVO
  uiFrm?: { r2tBox: TextureBox | null } | null
  vcrBox?: TextureBox | null
  /** -2 while open; 1 the player has won, -1 lost, 0 nobody has. For the log of the game's end. */
  gameResult?: number
  /** 0 keeps the banner of a chat line away. */
  checkChatDlgShow?(line: ChatLine): 0 | 1

  // The table tells how far it is.
  /** The device looks for a surface. */
  startAR?(): void
  /** The table stands. */
  startGame(): void

  // Shots.
  /** A round begins. */
  roundStart(): void
  /** A ball has left the table. */
  ballDroped(ball: number): void
  /** The shot has been judged: on to the next state, or to the result. */
  chooseNewRoundState(): void
  showOverState(rndVO: object): void
  /** Online: waits until both tables agree. */
  enterWaitSyncState?(): void

  // What the page shows.
  showInfo(text: string): void
  /** While a finger aims, the top of the page stays clear. */
  showTopbox?(): void
  hideTopbox?(): void
  showUserPic?(): void
  hideUserPic?(): void
  /** Chat and menu, while no shot runs. In their place comes the key that speeds one up. */
  showButtons(): void
  hideButtons(): void
  /** `overUI`: for good. */
  hideOfflineInfo?(overUI?: Flag): void
  /** Key that starts a waiting replay. */
  showStartRPBtn?(): void
  hideStartRPBtn?(): void
  showUserVoice?(userId: string): void
  hideUserVoice?(userId: string): void

  // Clocks.
  /** Clock of the player at the table, ms. */
  startTimer<T extends object>(ms: number, func: Callback<T>, obj: T): void
  hideTimer(): void
  /** Online: the other player is away. */
  startKickTimer?(): void
  cancelKickTimer?(): void

  // Rounds of a match, by their index.
  gotoRound?(round: number, waitStart?: Flag, isVCR?: Flag): void
  /** 0 when there is no further finished round. */
  gotoNextRound?(): 0 | 1
  hideRndList?(uiBack?: Flag): void
  hideMenu?(): void
  hideChat?(): void
  showShareMenu?(): void
  endVCR?(): void

  // Stages. `type` 2: asked for on the result.
  resetGame?(type: number): void
  undoGame?(type: number): void
  nextGame?(): void

  closeGame(): void
}
export interface ChatLine {
  type: string
  gameId?: string
}

/** What a menu starts a game with. A stage record of a campaign can serve as one. */
export interface StartVO extends LogicListener {
  /** The match to enter, and the first round to show; without an id the game is played here. */
  gameId?: string
  round?: number
  isAR?: Flag
  rule?: AimRule | null
  /** The running screen, from the first undo on. */
  ui?: GameUI
  /** May add to the scene before it is applied. */
  OnGameEnvVOInit?(env: GameEnv, vo: SceneVO): void
  /** The table's fixed parts stand. */
  OnGameEnvLoaded?(env: GameEnv): void
}

/** The player's session; tables do without one. */
export const sessionOf = ({ data }: { data: Partial<AppData> }) => data.main

/** Code of the player's mark on the cloth. */
export function tabDecalOf(appEnv: AppEnv): string {
  const session = sessionOf(appEnv)
  return session?.userInfo?.tabDecal || session?.tabDecal || 'Standard'
}
