/*
 * Builds the ZellGame campaign once for each of three languages from a single table of stages. A
 * row names the character, the meeting, the game and the levels, and its index drives the rest:
 * code, map column, lock and refusal all derive from the row's position or from the row before it.
 * Moving a row therefore changes what unlocks what, and also the lines on the map. The language
 * function passed in picks one of three texts wherever words are needed.
 */
import { chs, en, type Say, tw } from '#pool/txt/language.ts'
import { getGameCost, shortCard, winBonus } from './challengeCard.ts'
import { FLAT_PRICES, legacyTexts } from './defaults.ts'
import type { LegacyCampaign, LegacyStage } from './types.ts'

/**
 * The order matches the parameters of the language function, because these tuples are spread
 * straight into it.
 */
type Words = readonly [cn: string, en: string, tw: string]

/**
 * Each entry holds the portrait code, then the name in the same language order as Words. The keys
 * become part of the stage codes, so renaming one changes the code under which a best score is
 * looked up.
 */
const CAST = {
  XiaoLi: ['Ch5', '小莉', 'Lisa', '小莉'],
  XiaoYing: ['Ch7', '小莹', 'Mandy', '小瑩'],
  AJian: ['Ch14', '阿建', 'Jake', '阿建'],
  MaLi: ['Ch15', '玛丽', 'Mary', '瑪麗'],
  Duke: ['Ch16', '戴爵爷', 'Duke', '戴爵爺'],
  AiMa: ['Ch18', '艾玛', 'Emma', '艾瑪'],
} as const

const EASY: Words = ['简单', 'Easy', '簡單']
const NORMAL: Words = ['标准', 'Normal', '標準']
const STRONG: Words = ['高级', 'Hard', '高級']
/**
 * Reads the same as STRONG in English but not in Chinese. The table uses STRONG for the computer's
 * level and this one for the aiming help.
 */
const HARD: Words = ['困难', 'Hard', '困難']
const EXPERT: Words = ['专家', 'Expert', '專家']

/**
 * A character and a meeting number together must be unique in the table, as the stage code is made
 * of just these two.
 */
type Row = readonly [
  who: keyof typeof CAST,
  meeting: 1 | 2,
  game: 8 | 9,
  computer: Words,
  aim: Words,
  invitation: Words,
]
// biome-ignore format: one stage a line
const STAGES: readonly Row[] = [
  ['XiaoLi', 1, 8, EASY, EASY, ['来打一局热热身吧！', 'Let us warm up with a game!', '來打一局熱熱身吧！']],
  ['XiaoYing', 1, 8, EASY, EASY, ['听说你赢了小莉？', 'I hear that you beat Lisa?', '聽說你贏了小莉？']],
  ['AJian', 1, 9, EASY, EASY, ['9球才是我的强项。', '9 ball is my game.', '9球才是我的強項。']],
  ['Duke', 1, 8, NORMAL, NORMAL, ['年轻人，请赐教。', 'After you, my young friend.', '年輕人，請賜教。']],
  ['XiaoLi', 2, 9, NORMAL, NORMAL, ['这次我可不会让你了。', 'This time I will not go easy on you.', '這次我可不會讓你了。']],
  ['AiMa', 1, 8, STRONG, EASY, ['让我看看你的实力。', 'Show me what you can do.', '讓我看看你的實力。']],
  ['MaLi', 1, 9, EASY, HARD, ['少了辅助线，你还打得准吗？', 'Can you aim with less help?', '少了輔助線，你還打得準嗎？']],
  ['AJian', 2, 8, EXPERT, NORMAL, ['我苦练了很久，再比一场！', 'I have practised for this rematch!', '我苦練了很久，再比一場！']],
  ['AiMa', 2, 9, EXPERT, NORMAL, ['现在我要认真了。', 'Now I am serious.', '現在我要認真了。']],
  ['MaLi', 2, 8, EXPERT, HARD, ['一次失误就够我赢了。', 'One miss is all I need.', '一次失誤就夠我贏了。']],
  ['XiaoYing', 2, 9, EXPERT, HARD, ['我已经不是从前的我了。', 'I am not the player you once beat.', '我已經不是從前的我了。']],
  ['Duke', 2, 9, EXPERT, EXPERT, ['最后一局，争夺冠军吧。', 'One last game, for the title.', '最後一局，爭奪冠軍吧。']],
]
/** Indexes of the stages whose English refusal names no condition. */
const WITHOUT_CONDITION = [1, 10]

/**
 * The eighth row, AJian's second meeting, gives CGAJian_2.
 */
const codeOf = (i: number) => `CG${STAGES[i][0]}_${STAGES[i][1]}`
/** Column of a stage on the map. The first and the last stand in the middle, those between zigzag. */
const columnOf = (i: number) => (i === 0 || i === STAGES.length - 1 ? 1 : i % 2 ? 0 : 2)

function stagesOf(t: Say): LegacyStage[] {
  const nameOf = (i: number) => {
    const [, simplified, english, traditional] = CAST[STAGES[i][0]]
    return t(simplified, english, traditional)
  }
  // Needs an index of at least 1: it names the character of the row before, and row 0 has none.
  // The caller guards this by giving the first stage an empty text.
  const refusalOf = (i: number) => {
    const name = nameOf(i - 1)
    const unlock = WITHOUT_CONDITION.includes(i) ? '' : `\nUnlock: Defeat ${name}`
    return t(
      `还没轮到我呢。\n解锁条件: 战胜${name}`,
      `It is not my turn yet.${unlock}`,
      `還沒輪到我呢。\n解鎖條件: 戰勝${name}`,
    )
  }
  // One card function serves all stages of a language, since it reads the stage from its arguments
  // on each call.
  const infoEx = shortCard({
    costLabel: t('挑战花费: ', 'Challenge Cost: ', '挑戰花費: '),
    scoreLabel: t('高分记录: ', 'Hi-Score: ', '高分記錄: '),
    sheet: 'ixo/Pool/images/ZellLife.spl',
    description: { font: 'c1' },
  })
  return STAGES.map(([who, , game, computer, aim, invitation], i) => {
    const [name, level, help] = [nameOf(i), t(...computer), t(...aim)]
    const rules = t(
      `规则: 标准${game}球。\n电脑: ${level}。\n瞄准: ${help}。`,
      `Rule: Standard ${game} Ball.\nAI: ${level}.\nAim: ${help}.`,
      `規則: 標準${game}球。\nAI: ${level}。\n瞄準: ${help}。`,
    )
    // Each stage after the first is locked until the one before it has been won once. The mark
    // joins the two columns: stage 1 goes from column 1 to 0 and gets v10, stage 2 gets v02, and
    // the last one returns to the middle with v21. The flat prices keep the cost at 100 before and
    // after the first win, with a bonus of 0.
    return {
      name,
      codeName: codeOf(i),
      pic: CAST[who][0],
      locked: i ? 1 : 0,
      ...(i > 0 && { lockGame: codeOf(i - 1), lockWinNum: 1, mark: `v${columnOf(i - 1)}${columnOf(i)}` }),
      pos: columnOf(i),
      lineEnd: 1,
      passWinNum: 1,
      getCost: getGameCost,
      winBonus,
      info: {
        ...FLAT_PRICES,
        infoEx,
        showHighScore: 1,
        A: [`${name}: ${t('要再挑战一次吗？', 'Would you like to try it again?', '要再挑戰一次嗎？')}`],
        B: [t(...invitation)],
        C: [i ? refusalOf(i) : ''],
        D: [rules],
      },
    }
  })
}

/** The challengers in their older form, with prices and cards. It has no advisers. */
const challengers = (t: Say): LegacyCampaign => ({
  codeName: 'ZellGame',
  uiName: 'ZellGame',
  name: 'razad',
  botCallName: t('助理', 'Sidekick', '助理'),
  locked: 0,
  spl: 'ZellLife_en',
  cashColor: [0.9, 1, 1, 1],
  freeCashGuide: 'Ch7',
  winBonusFunc: winBonus,
  music: 'music.mp3',
  sound: { win: 'Game_win', fail: 'Game_fail' },
  // With no advisers in bots, the three views return empty values of their declared types.
  botInfoFunc: () => [],
  curBotFunc: () => [],
  botTalkFunc: () => '',
  noAibotTalk: t(
    '现在还没有助理陪您出场，战胜游戏角色后可以在助理界面解锁并指定。',
    'No sidekick.',
    '現在還沒有助理陪您出場，戰勝遊戲角色後可以在助理介面解鎖並指定。',
  ),
  adCashTalk: t(
    '看一段短视频，免费领取资金？',
    'Watch a short video for free cash?',
    '看一段短片，免費領取資金？',
  ),
  adCashTalkNoAd: t(
    '现在没有视频，请稍后再试。',
    'There is no video now. Try again later.',
    '現在沒有影片，請稍後再試。',
  ),
  games: stagesOf(t),
  bots: [],
  botTalk: {
    AimHole: '这个球可以直接打进。',
    AimIdrt: '试试用组合球吧。',
    AimTouch: '没有好机会，先碰到球再说。',
    AimReflect: '被挡住了，翻库试试看。',
    AimRnd: '我也没办法了，碰碰运气吧。',
  },
  txt: {
    ...legacyTexts('助理'),
    AD提示: 'Free Cash',
    AD提示Info: "You don't have enough cash. Watch a short video to get free support!",
  },
})

/**
 * The names on the left must stay in the order of the languages on the right, as they are matched
 * by position.
 */
export const [ZellGame_cn, ZellGame_en, ZellGame_tw] = [chs, en, tw].map(challengers)
