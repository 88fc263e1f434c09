/*
 * Declares the requests for gifts, quests and the daily sign-in, each with a checker for its
 * fields and one for its reply. They share -2 as the error code for a wrong user or token. Using
 * or posting a gift and claiming a reward also count as deduplicated, so a repeat gets the first
 * reply and does not run again.
 */
import { choice, integer, list, number, object, optional, orElse, text, userText } from './check.ts'
import { flag, message, time } from './message.ts'
import { gift } from './records.ts'

const authError = { authErrorCode: -2 }
/**
 * Without `as const` the 1 would widen to number, which the options of `message` do not accept.
 */
const deduplicated = { ...authError, deduplicate: 1 } as const

export const gifts = {
  GetGift: message({}, { gifts: list(gift, 1000) }, authError),
  UseGift: message({ giftId: text(40) }, {}, deduplicated),
  DelGift: message({ giftId: text(40) }, {}, authError),
  PostGift: message(
    {
      text: orElse(userText(200), ''),
      to: text(64),
      rewards: list(object({ type: text(20), num: number }), 20),
    },
    {},
    deduplicated,
  ),
  FakeBuyGem: message({}, {}, authError),
}

const questCode = text(40)
/**
 * Shared by a quest on offer, which is only this head, and a running one, which adds its stage and
 * counter.
 */
const questHead = { startTime: time, questIdx: number, codeName: questCode }
const questState = object({ ...questHead, curStage: integer(0, 3), counter: number })
export type QuestState = ReturnType<typeof questState>

export const quest = {
  GetQuest: message(
    { quest: optional(questState) },
    { newQuest: optional(object(questHead)), curQuest: optional(questState) },
    authError,
  ),
  GetQuestRewards: message(
    { questTime: time, questIdx: number, codeName: questCode, stage: number },
    {},
    deduplicated,
  ),
}

/**
 * `month` counts from 0, so December is 11, and `days` must have exactly 7 entries.
 */
export const signIn = {
  GetDailySignGift: message(
    {},
    {
      dailySignVO: object({
        year: number,
        month: integer(0, 11),
        monthDays: number,
        session: number,
        days: list(object({ codeName: text(10), status: flag }), 7, 7),
      }),
      svrTime: time,
      svrOffsetTime: number,
    },
    authError,
  ),
  /** Claims the reward of a day by `giftId`, or one of the month's by `isMonthGift` and `monthGiftIdx`. */
  ReceiveDailySignGift: message(
    { giftId: optional(text(10)), isMonthGift: optional(choice(0, 1)), monthGiftIdx: optional(number) },
    {},
    deduplicated,
  ),
}
