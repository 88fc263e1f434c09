import type { CampaignCode, StoryDef, StoryReceiver } from '../../story/defs.ts'

/**
 * The default export of a campaign's script, whose file is named after its code with "_xs". Only the code and the list
 * of stages are needed, and `layouts` with their `subGameInfoClass` or `scripts` for what the list names.
 */
export const campaign =
  (def: { codeName: CampaignCode } & Pick<StoryDef, 'games'> & Partial<StoryDef>) =>
  (receiver: StoryReceiver) => {
    receiver.curStoryDef = {
      uiName: def.codeName,
      playCash: 100,
      sound: { win: 'Game_win', fail: 'Game_fail' },
      ...def,
    }
  }

/** Splits a text into its words. Long lists of stage codes are written as one text. */
export const codes = (text: string) => text.trim().split(/\s+/)
