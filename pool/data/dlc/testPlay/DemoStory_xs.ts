import type { StageScreen } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import { storyGameTips } from '#pool/txt/app/menus.ts'
import { en } from '#pool/txt/language.ts'
import { coinStageInfo } from '../campaign/coinStageInfo.ts'
import { testCampaign } from './testCampaign.ts'

/** A coin table under test. Its texts are English on every device. */
class TestStageInfo extends coinStageInfo(1, storyGameTips(en)) {
  override getPlayTip({ ixo }: StageScreen) {
    return this.rule.isOST ? ixo.txtLib.ZUVOziv.残影关提示 : ''
  }
}

export default testCampaign('DemoStory', TestStageInfo)
