import type { AppEnv } from '../../app_env.ts'

/** What the player's page reads of notes and games. An edition may lack them. */
interface MineData {
  note: {
    /** The player has seen what his friends wrote. */
    openNoteList(): void
  }
  ixos: { Pool?: { isIXOLogined?: unknown } }
}
export const mineDataOf = ({ data }: AppEnv) => data as Partial<MineData>
