/*
 * Makes a campaign from the stage code and layout that the page holds when the returned function
 * runs, not when it is created.
 */
import type { Page } from '#host/types.ts'
import type { CampaignCode, StageInfoClass, StoryReceiver } from '../../story/defs.ts'
import { campaign } from '../campaign/campaign.ts'

/** A campaign whose only stage is the layout under test. */
export const testCampaign =
  (codeName: CampaignCode, subGameInfoClass: StageInfoClass) => (receiver: StoryReceiver, page: Page) => {
    const { startDemoStageCodeName: stage, demoStageLayout } = page
    // Without a stage code the campaign is still made, with no games.
    const content = stage ? { games: [stage], layouts: { [stage]: demoStageLayout } } : { games: [] }
    campaign({ codeName, subGameInfoClass, ...content })(receiver)
  }
