import type { AppEnv } from '../../../../ui/app_env.ts'
import type { Ixo } from '../ixo.ts'
import type { Player, RuleLogic, StageRule } from './types.ts'

/** What rules need of a user record. */
export interface UserVO {
  userId: string
  userName: string
  /** Code of his mark on the cloth. */
  tabDecal?: string
}

/** Strength, how far it may miss its aim in radians, and the seat whose mark it shows. */
export type ComputerClass = new (
  logic: RuleLogic,
  user: UserVO,
  power?: number,
  dizzy?: number,
  idx?: number,
) => Player

export interface LogicScreen {
  /** A ball has left the table. */
  ballDroped?(ball: number): void
  /** Short banner. */
  showInfo?(text: string): void
  startVO?: { rule?: StageRule | null } | null
}

interface Match {
  isBotGame?: 0 | 1
  /** The bot aims a little worse. */
  isDizzyBot?: 0 | 1
}

export const screenOf = (ixo: Ixo) => ixo.uiGameUI as unknown as LogicScreen
export const matchOf = (ixo: Ixo) => ixo.data.game as Match | null
export const usersOf = (ixo: Ixo) => ixo.data.gameUsers as UserVO[]
export const computerOf = (ixo: Ixo) => (ixo as unknown as { lgcPlayerAI: ComputerClass }).lgcPlayerAI
export const ownIdOf = ({ data }: AppEnv) => (data as { main?: { userId?: string | null } }).main?.userId
