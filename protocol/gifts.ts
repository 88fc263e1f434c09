import { choice, integer, list, number, object, optional, orElse, text, words } from './check.ts'
import { flag, message, time } from './message.ts'
import { gift } from './records.ts'

const foreign = { foreign: -2 }
const once = { ...foreign, once: 1 } as const

export const gifts = {
  GetGift: message({}, { gifts: list(gift, 1000) }, foreign),
  UseGift: message({ giftId: text(40) }, {}, once),
  DelGift: message({ giftId: text(40) }, {}, foreign),
  PostGift: message(
    {
      text: orElse(words(200), ''),
      to: text(64),
      rewards: list(object({ type: text(20), num: number }), 20),
    },
    {},
    once,
  ),
  FakeBuyGem: message({}, {}, foreign),
}

const questCode = text(40)
const questHead = { startTime: time, questIdx: number, codeName: questCode }
const questState = object({ ...questHead, curStage: integer(0, 3), counter: number })
export type QuestState = ReturnType<typeof questState>

export const quest = {
  GetQuest: message(
    { quest: optional(questState) },
    { newQuest: optional(object(questHead)), curQuest: optional(questState) },
    foreign,
  ),
  GetQuestRewards: message(
    { questTime: time, questIdx: number, codeName: questCode, stage: number },
    {},
    once,
  ),
}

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
    foreign,
  ),
  /** A day by `giftId`, or a month's reward by `isMonthGift` and `monthGiftIdx`. */
  ReceiveDailySignGift: message(
    { giftId: optional(text(10)), isMonthGift: optional(choice(0, 1)), monthGiftIdx: optional(number) },
    {},
    once,
  ),
}
