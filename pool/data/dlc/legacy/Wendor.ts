/*
 * Expands two compact tables into two editions of one campaign: a chain of stages, and the
 * opponents of those stages as advisers for hire. Rows point at people by their place in `CAST`
 * and at other stages by their place in `STAGES`, so the order of both lists carries meaning. The
 * rows become stages and advisers once, when the module loads, and land in one shared object that
 * both exports spread. The first export adds the functions that describe advisers, while the
 * second rebuilds the stages with flat prices and a different card.
 */
import { DAY } from '../../time.ts'
import { botInfoFunc, botTalkFunc, curBotFunc } from './adviserCards.ts'
import { fullCard, GREY_DESCRIPTION, getGameCost, shortCard, winBonus } from './challengeCard.ts'
import { FLAT_PRICES, legacyTexts } from './defaults.ts'
import { SHEET } from './runs.ts'
import type { AdviserDef, LegacyCampaign, LegacyStage, Power } from './types.ts'
import { CAST } from './wendorCast.ts'

/** Characters and stages count from 1. */
type StageRow = readonly [
  character: number,
  row: number,
  pos: number,
  openedBy: number,
  lockWinNum: number,
  passWinNum: number,
  cash: number,
  cash2: number,
  bonus1: number,
  bonus2: number,
  bonus3: number,
]
/**
 * Inserting or moving a row shifts the stage numbers, so `openedBy` and the literal stage numbers
 * 10, 13 and 20 in the functions below must move with it. Stages that share a `row` have to stay
 * next to each other, because the end of a line is found by looking at the next entry only.
 * `openedBy` is 0 for the first stage alone. `lockWinNum` is independent of the other stage's
 * `passWinNum`: stage 7 opens after one win at stage 5, which itself has a `passWinNum` of 2.
 */
const STAGES: readonly StageRow[] = [
  [1, 1, 1, 0, 0, 1, 0, 0, 200, 200, 200],
  [2, 2, 0, 1, 1, 1, 0, 0, 200, 200, 200],
  [3, 2, 2, 1, 1, 1, 0, 0, 300, 300, 200],
  [4, 3, 1, 2, 1, 1, 100, 100, 500, 500, 200],
  [5, 4, 0, 4, 1, 2, 200, 100, 500, 500, 200],
  [6, 4, 2, 4, 2, 3, 200, 100, 500, 500, 200],
  [7, 5, 1, 5, 1, 2, 500, 200, 1000, 500, 200],
  [8, 6, 1, 7, 1, 2, 800, 300, 1000, 500, 500],
  [9, 7, 0, 8, 1, 1, 1000, 500, 2000, 1000, 500],
  [10, 7, 2, 9, 1, 1, 1500, 500, 2000, 1000, 500],
  [11, 8, 1, 10, 1, 1, 2000, 500, 2000, 2000, 1000],
  [12, 9, 0, 11, 1, 2, 2000, 1000, 2000, 2000, 1000],
  [7, 9, 2, 11, 1, 1, 5000, 2000, 2000, 1500, 1000],
  [13, 10, 1, 12, 2, 1, 5000, 2000, 2000, 1500, 1000],
  [2, 11, 0, 14, 1, 1, 10000, 2000, 5000, 2000, 1500],
  [6, 11, 2, 14, 2, 1, 10000, 2000, 5000, 2000, 1500],
  [4, 12, 0, 16, 1, 1, 10000, 2000, 5000, 2000, 1500],
  [3, 12, 2, 15, 1, 1, 10000, 2000, 5000, 2000, 1500],
  [5, 13, 1, 18, 1, 1, 10000, 2000, 5000, 2000, 1500],
  [14, 14, 0, 19, 2, 1, 15000, 5000, 5000, 3000, 2000],
  [15, 14, 2, 19, 1, 1, 15000, 5000, 5000, 3000, 2000],
  [16, 15, 0, 20, 2, 1, 20000, 5000, 20000, 15000, 5000],
  [17, 15, 2, 21, 1, 2, 20000, 10000, 10000, 6000, 3000],
  [18, 16, 1, 23, 2, 2, 50000, 20000, 15000, 10000, 5000],
  [19, 17, 1, 24, 2, 3, 100000, 50000, 50000, 20000, 10000],
  [20, 18, 1, 25, 3, 5050, 100000, 100000, 50000, 30000, 20000],
]

/**
 * A `Power` is either one number for all levels or a list whose entry at index 0 belongs to level
 * 1.
 */
type AdviserRow = readonly [
  character: number,
  quality: number,
  unlockWinNum: number,
  unlockCost: number,
  aimNum: Power,
  dizzy: Power,
  idrt: Power,
  rct: Power,
  restDays: 1 | 3,
]
/**
 * A list of powers needs as many entries as the adviser's `fullStar`: six for a character who has
 * two stages, three for the others. Giving someone a second stage therefore means lengthening his
 * lists too. The order here is the order of `bots`, and it departs from the character numbers, as
 * 11 comes after 13.
 */
const ADVISERS: readonly AdviserRow[] = [
  [1, 0, 1, 1000, [1, 3, 5], 3, 0, 0, 3],
  [4, 1, 2, 10000, [1, 1, 2, 3, 3, 3], 1, 0, 1, 1],
  [3, 0, 1, 2000, 2, 2, 0, 1, 3],
  [2, 1, 2, 10000, 2, [2, 2, 1, 1, 1, 0], 1, 0, 3],
  [7, 2, 2, 100000, [2, 2, 3, 3, 4, 4], [1, 1, 1, 0, 0, 0], 1, 1, 3],
  [6, 0, 1, 2000, 1, [1, 1, 1, 1, 0, 0], 1, 0, 3],
  [5, 0, 1, 2000, [1, 2, 2, 3, 3, 5], 1, [0, 0, 1, 1, 1, 1], [0, 0, 0, 1, 1, 1], 3],
  [8, 0, 1, 2000, [3, 5, 5], 3, [0, 0, 1], [0, 1, 1], 3],
  [9, 0, 2, 2000, 5, 2, 0, 0, 3],
  [10, 1, 2, 20000, 5, 1, 1, 0, 1],
  [12, 0, 3, 10000, 10, 3, 0, 0, 3],
  [13, 1, 3, 20000, 2, 0, 1, 0, 1],
  [11, 2, 5, 150000, [2, 3, 4], [1, 1, 0], [0, 0, 1], 1, 3],
  [14, 0, 3, 10000, [2, 5, 10], [3, 2, 1], 0, 1, 3],
  [16, 0, 3, 100000, [3, 5, 8], [3, 2, 2], 0, 1, 3],
  [15, 0, 3, 10000, [1, 2, 3], [2, 2, 1], 1, 1, 3],
  [17, 1, 3, 20000, [1, 3, 5], [2, 1, 0], 1, 1, 1],
  [18, 2, 5, 200000, [1, 2, 3], [1, 0, 0], 1, 1, 3],
  [19, 1, 5, 50000, [3, 5, 8], [1, 0, 0], 1, 1, 1],
  [20, 2, 5, 300000, [3, 5, 8], [1, 0, 0], 1, 1, 3],
]

/**
 * Both lookups subtract 1, since stage and character numbers count from 1 and the arrays from 0.
 */
const characterOf = (stage: number) => CAST[STAGES[stage - 1][0] - 1]
/**
 * True when the same character already has an earlier row. Stage 13 has character 7, who is first
 * found at index 6, and 6 < 12; for stage 7 the test is 6 < 6, which fails.
 */
const isRematch = (stage: number) => STAGES.findIndex(([who]) => who === STAGES[stage - 1][0]) < stage - 1
/**
 * The suffix keeps the two stages of one character apart, because `lockGame` refers to a stage by
 * this code.
 */
const codeOf = (stage: number) => characterOf(stage)[0] + (isRematch(stage) ? '2' : '')

/** The fields that lock a stage until another one was won, and the line that says so. */
function lockOf(stage: number) {
  // Must not be called for a stage whose `openedBy` is 0: there would be no row to destructure on
  // the next line, and loading the module would throw.
  const [, row, pos, openedBy, lockWinNum] = STAGES[stage - 1]
  const [, fromRow, fromPos] = STAGES[openedBy - 1]
  const [, name] = characterOf(openedBy)
  const wins = lockWinNum > 1 ? `累计战胜${name}${lockWinNum}次` : `战胜${name}`
  // `mark` describes the link from the opening stage: `h` within a row or `v` between rows, then
  // the `pos` of the opener and of this stage. Stage 10 is opened by stage 9 in the same row, from
  // 0 to 2, which gives `h02`; stage 4 is opened from the row above and gets `v01`.
  return {
    fields: {
      lockGame: codeOf(openedBy),
      lockWinNum,
      mark: `${fromRow === row ? 'h' : 'v'}${fromPos}${pos}`,
    },
    condition: `解锁条件：${wins}${stage < 20 ? '。' : ''}`,
  }
}

/** At his second meeting the caravan's leader does not ask for one more game. */
const asksAgain = (stage: number) => stage !== 13

/**
 * Used directly as a `map` callback, so `i` counts from 0 while the helpers expect the stage
 * number, `i + 1`.
 */
function stageOf(entry: StageRow, i: number): LegacyStage {
  const [, row, pos, openedBy, , passWinNum, cash, cash2, bonus1, bonus2, bonus3] = entry
  const stage = i + 1
  const [code, name, A, B, refusal, D, E] = characterOf(stage)
  const lock = openedBy ? lockOf(stage) : null
  // The refusal line carries the unlock condition beneath it, so a stage without a lock gets an
  // empty `C`. `E` is left out altogether when the character has none.
  const lines = {
    A,
    B,
    C: lock ? `${refusal}\n${lock.condition}` : '',
    D,
    ...(E && asksAgain(stage) && { E }),
  }
  // A locked first meeting gets no `pic`, whereas the opening stage and the rematches do.
  // `codeName` may end in `2`, but `botCodeName` and `pic` keep the plain code, so both meetings
  // share one character. `lineEnd` is 0 while the next entry has the same row; after the last
  // entry the lookup gives undefined, which counts as a line end.
  return {
    name,
    codeName: codeOf(stage),
    ...((!lock || isRematch(stage)) && { pic: code }),
    ...(lock ? { locked: 1, ...lock.fields } : { locked: 0, mode: '8Ball' }),
    pos,
    lineEnd: STAGES[i + 1]?.[1] === row ? 0 : 1,
    passWinNum,
    getCost: getGameCost,
    botCodeName: code,
    winBonus,
    info: { cash, cash2, bonus1, bonus2, bonus3, infoEx: fullCard, ...lines },
  }
}

function adviserOf(entry: AdviserRow): AdviserDef {
  const [character, quality, unlockWinNum, unlockCost, aimNum, dizzy, idrt, rct, restDays] = entry
  const [codeName, name] = CAST[character - 1]
  // Three stars for each stage the character appears in: 3 for character 1, 6 for character 7.
  const fullStar = 3 * STAGES.filter(([who]) => who === character).length
  // The wording covers just the two values that `restDays` allows; a third needs its own text
  // here.
  const restTimeTxt = restDays === 1 ? '一日' : '三日'
  const times = { workTime: DAY, restTime: restDays * DAY, workTimeTxt: '一日', restTimeTxt }
  const powerInfo = { aimNum, dizzy, idrt, rct, ...times }
  return { name, codeName, pic: codeName, quality, unlockWinNum, unlockCost, fullStar, powerInfo }
}

/**
 * `satisfies` checks the object while keeping its inferred type, so `common.games` can be mapped
 * further down.
 */
const common = {
  codeName: 'Wendor',
  name: '古城争锋',
  locked: 0,
  cashColor: [0.1, 0.1, 0.1, 1],
  freeCashGuide: codeOf(10),
  winBonusFunc: winBonus,
  music: 'Wendor_ui.mp3',
  sound: { win: 'Wendor_win', fail: 'Wendor_fail' },
  games: STAGES.map(stageOf),
  bots: ADVISERS.map(adviserOf),
  botTalk: {
    AimHole: '将军，此球可直取袋口，机不可失。',
    AimIdrt: '将军，正面难攻，不妨借球传力。',
    AimTouch: '将军，眼下无球可进，先求稳妥吧。',
    AimReflect: '将军，去路已断，只好绕库一试了。',
    AimRnd: '将军，属下也无计可施，听天由命吧。',
  },
  txt: {
    ...legacyTexts('军师'),
    AD提示: '免费支援',
    AD提示Info: '您当前的资金不足，是否免费获得额外的机会？',
  },
} satisfies LegacyCampaign

/** 26 matches against the people of an old town, who become advisers once they are beaten. */
export const Wendor: LegacyCampaign = {
  ...common,
  botCallName: '军师',
  botInfoFunc,
  curBotFunc,
  botTalkFunc,
  noAibotTalk: '现在还没有军师随您出战，战胜游戏角色后可以在军师界面解锁并指定您的出战军师。',
}

/**
 * One card function serves all stages of the second edition. There it is written after the spread
 * of `info`, so it replaces `fullCard`, and the stages are copied, which leaves those of the first
 * edition as they are.
 */
const infoEx = shortCard({
  costLabel: '挑戰花費: ',
  scoreLabel: '高分記錄: ',
  sheet: SHEET,
  description: GREY_DESCRIPTION,
  alwaysScore: true,
})

/** For the traditional-Chinese edition: one price, no bonuses, and no cards for the advisers. */
export const Wendor_tw: LegacyCampaign = {
  ...common,
  hideFreeCashMenu: 1,
  games: common.games.map(stage => ({
    ...stage,
    pic: stage.botCodeName,
    info: { ...stage.info, ...FLAT_PRICES, infoEx },
  })),
}
