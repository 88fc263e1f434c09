import { type Say, s } from '#pool/txt/language.ts'
import type { Match } from './characterMatch.ts'

const LEVELS = {
  easy: ['简单', 'Easy', '簡單'],
  normal: ['标准', 'Normal', '標準'],
  advanced: ['高级', 'Hard', '高級'],
  hard: ['困难', 'Hard', '困難'],
  expert: ['专家', 'Expert', '專家'],
} as const
export type Level = keyof typeof LEVELS

/** Of a challenge: the game, the computer's level and that of the aiming aids. */
export function challengeRules(t: Say, { balls }: Match, levels: readonly [computer: Level, aim: Level]) {
  const [computer, aim] = levels.map(level => t(LEVELS[level][0], LEVELS[level][1], LEVELS[level][2]))
  return t(
    `规则：标准${balls}球。\n电脑: ${computer}。\n瞄准: ${aim}。`,
    `Rule: Standard ${balls} Ball. \nAI: ${computer}. \nAim: ${aim}`,
    `規則：標準${balls}球。\nAI: ${computer}。\n瞄準: ${aim}。`,
  )
}

/** Of the other matches: the game, the opponent's strength, and whatever holds the player back. */
export function matchRules(t: Say, { balls, rule }: Match) {
  const { dizzy, aimAid, breakHitState, limitGemNum: views, maxHitPow } = rule
  const game =
    balls === 8 ? t('美式八球规则', '8 Ball', '美式八球規則') : t('花式九球规则', '9 Ball', '花式九球規則')
  const level =
    dizzy >= 0.03
      ? t('初级', 'Easy', '初級')
      : dizzy
        ? t('中级', 'Normal', '中級')
        : t('高级', 'Hard', '高級')
  const head = t(`${game}，${level}AI。`, `Rule: ${game}. Difficulty: ${level}.`)
  const limits = [
    aimAid === 1 && t('玩家没有预测瞄准线。', 'No guide aim line.', '玩家沒有預測瞄準線。'),
    breakHitState &&
      t(
        '开球后玩家只能选择击打全色球。',
        'After the break you play the solids.',
        '開球後玩家只能選擇擊打全色球。',
      ),
    views === 0 && t('玩家不能使用大师模式。', 'No master aim.', '玩家不能使用大師模式。'),
    views &&
      t(
        `玩家只能使用${views}次大师模式。`,
        `Only ${views} master aim${s(views)} available.`,
        `玩家只能使用${views}次大師模式。`,
      ),
    maxHitPow &&
      t(
        '除开球外，玩家最多只能使用40%的击球力度。',
        'Only 40% power after the break.',
        '除開球外，玩家最多只能使用40%的擊球力度。',
      ),
  ].filter(limit => !!limit)
  if (!limits.length) return head
  const numbered = limits.map((limit, i) => `\n${i + 1}${t('）', ') ')}${limit}`)
  return `${head}\n${t('附加条件', 'Additional', '附加條件')}: ${limits.length > 1 ? numbered.join('') : limits[0]}`
}
