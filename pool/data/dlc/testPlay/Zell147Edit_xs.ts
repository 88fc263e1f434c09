import { snookerStageInfo } from '../campaign/snookerStageInfo.ts'
import { testCampaign } from './testCampaign.ts'

export default testCampaign('Zell147Edit', snookerStageInfo(4, '147Edit'))
