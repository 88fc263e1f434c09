/** The game with news tabs in the places of chats and players: going from one to the other shows the bar slide. */
import { uiMainIntel } from '#pool/ui/dlc/news/uiMainIntel.ts'
import { gameWith } from '../gameWith.ts'

export { imports } from '#pool/qev_kestrom.ts'

export default gameWith(appEnv => {
  for (const index of [1, 2]) appEnv.mainUIDock?.setTabUI(index, new uiMainIntel(appEnv))
  appEnv.mainUIDock?.setCurTab(1)
})
