import type { dataViewHub } from '../../../../data/data_viewhub.ts'
import type { AppEnv } from '../../../../ui/app_env.ts'

type Hub = Pick<dataViewHub, 'addHubView'>

/** What the menus read of the online lobby. */
interface LobbyData extends Hub {
  chip?: number
  gem?: number
}
/** What the top bar counts of the gifts. */
interface GiftsData extends Hub {
  /** A diamond for a video can be claimed. */
  videoGemGift: 0 | 1
  userGifts: readonly { type: number; endtime?: number }[]
  dataQuest?: { curQuest?: { canClaemRewards?: unknown } | null } | null
}

/** Data objects that the menus show; an edition may lack some. */
export const entryDataOf = ({ data }: AppEnv) => {
  const { gifts, offlineGame, ixos } = data as Partial<{
    gifts: GiftsData
    offlineGame: Hub
    ixos: { Pool?: LobbyData }
  }>
  return { gifts, offlineGame, lobby: ixos?.Pool }
}

/** A gift of the daily sign-in never runs out. */
const SIGN_IN = 7

/** Whether something waits to be taken. */
export function hasGifts({ videoGemGift, userGifts, dataQuest }: GiftsData, now: number): boolean {
  const lasts = ({ type, endtime }: GiftsData['userGifts'][number]) =>
    type === SIGN_IN || !endtime || endtime >= now
  return !!videoGemGift || userGifts.some(lasts) || !!dataQuest?.curQuest?.canClaemRewards
}
