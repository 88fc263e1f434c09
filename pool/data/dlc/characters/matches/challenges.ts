/*
 * Expands short rows into full matches. challenge derives the computer's aim error and the rule
 * text from the levels, and worded lays other English texts over the result. The order of the keys
 * matters, because the campaign built from them locks each game behind the one before.
 */
import type { Host } from '../cast.ts'
import type { Match, MatchTexts } from './characterMatch.ts'
import { challengeRules, type Level } from './ruleTexts.ts'

interface Challenge extends Match {
  against: Host
  /** The levels that the rule text names. */
  levels: readonly [computer: Level, aim: Level]
}

/** The computer's aim error by its level. */
const DIZZY: Partial<Record<Level, number>> = { easy: 0.03, normal: 0.01 }

/**
 * For example, levels ['easy', 'easy'] with [3] give dizzy 0.03, aimAid 3 and no limit on master
 * views. Levels missing from DIZZY, such as 'advanced', give 0. The aim level reaches only the
 * text; the aids themselves come from the next argument, so the two have to be kept in step.
 */
const challenge = (
  against: Host,
  balls: 8 | 9,
  levels: Challenge['levels'],
  [aimAid, limitGemNum]: readonly [aimAid: number, masterViews?: number],
  ...goals: Match['goals']
): Challenge => ({
  against,
  balls,
  levels,
  goals,
  rule: { dizzy: DIZZY[levels[0]] ?? 0, aimAid, limitGemNum },
  keep8Ball: 1,
  hiScore: 1,
  texts: (t, match) => ({ rules: challengeRules(t, match, levels) }),
})

/** A challenge whose English texts differ from the usual ones. */
const worded = (english: MatchTexts, plain: Challenge): Challenge => ({
  ...plain,
  // The later spread wins, but only for the keys that it has: with just `win` given, the generated
  // rules stay. In the other two languages it spreads an empty object and changes nothing.
  texts: (t, match) => ({ ...plain.texts?.(t, match), ...t({}, english, {}) }),
})
const win = 'Win the game.'

/** Two matches against each of the six characters, in the order in which they open. */
export const challenges = {
  CGXiaoLi_1: worded(
    { win, rules: 'Rule: 8 Ball. Difficulty: Easy.' },
    challenge('XiaoLi', 8, ['easy', 'easy'], [3], ['noFoul'], ['run', 2]),
  ),
  CGXiaoYing_1: worded(
    {
      win,
      rules: 'Rule: Standard 8 Ball.\nDifficulty: Easy.\nAim: Easy.',
      third: 'No ball potted by Mandy.',
    },
    challenge('XiaoYing', 8, ['easy', 'easy'], [3], ['noFoul'], ['shutOut']),
  ),
  CGAJian_1: worded({ win }, challenge('AJian', 9, ['easy', 'easy'], [3], ['noFoul'], ['run', 3])),
  CGDuke_1: worded(
    { winInRules: win },
    challenge('DaiJueYe', 8, ['normal', 'normal'], [3, 3], ['run', 3], ['scoreAtLeast', 100]),
  ),
  CGXiaoLi_2: worded({ win }, challenge('XiaoLi', 9, ['normal', 'normal'], [2, 3], ['noFoul'], ['run', 4])),
  CGAiMa_1: challenge('AiMa', 8, ['advanced', 'easy'], [3], ['run', 7], ['scoreAtLeast', 150]),
  CGMaLi_1: challenge('MaLi', 9, ['easy', 'hard'], [1, 1], ['run', 3], ['shutOut']),
  CGAJian_2: challenge('AJian', 8, ['expert', 'normal'], [2, 3], ['run', 5], ['scoreAtLeast', 200]),
  CGAiMa_2: challenge('AiMa', 9, ['expert', 'normal'], [2, 3], ['run', 7], ['shutOut']),
  CGMaLi_2: challenge('MaLi', 8, ['expert', 'hard'], [1, 1], ['scoreAtLeast', 220], ['shutOut']),
  CGXiaoYing_2: challenge('XiaoYing', 9, ['expert', 'hard'], [1, 1], ['run', 7], ['scoreAtMost', 80]),
  CGDuke_2: challenge('DaiJueYe', 9, ['expert', 'expert'], [1, 0], ['run', 8], ['shutOut']),
}
