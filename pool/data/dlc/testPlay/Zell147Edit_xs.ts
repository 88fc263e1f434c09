import { storyGameTips } from '#pool/txt/app/menus.ts'
import { en } from '#pool/txt/language.ts'
import { snookerStageInfo } from '../campaign/snookerStageInfo.ts'
import { testCampaign } from './testCampaign.ts'

/** The conditions of its stars are English on every device. */
export default testCampaign('Zell147Edit', snookerStageInfo(4, '147Edit', storyGameTips(en)))
