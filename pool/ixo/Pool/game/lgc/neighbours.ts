import type { Ixo } from '../ixo.ts'

/** What rules need of a user record. */
export interface UserVO {
  userId: string
  userName: string
  /** Code of his mark on the cloth. */
  tabDecal?: string
}

interface Match {
  isBotGame?: 0 | 1
  /** The bot aims a little worse. */
  isDizzyBot?: 0 | 1
}

export const matchOf = (ixo: Ixo) => ixo.data.game as Match | null
export const usersOf = (ixo: Ixo) => ixo.data.gameUsers as UserVO[]
