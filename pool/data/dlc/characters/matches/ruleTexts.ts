import type { Say } from '#pool/txt/language.ts'
import { withLimits } from '../limitTexts.ts'
import type { Match } from './characterMatch.ts'

const LEVELS = {
  easy: ['简单', 'Easy', '簡單'],
  normal: ['标准', 'Normal', '標準'],
  advanced: ['高级', 'Hard', '高級'],
  hard: ['困难', 'Hard', '困難'],
  expert: ['专家', 'Expert', '專家'],
} as const
export type Level = keyof typeof LEVELS

/** Rule text of a challenge: the game, the computer's level and that of the aiming aids. */
export function challengeRules(t: Say, { balls }: Match, levels: readonly [computer: Level, aim: Level]) {
  const [computer, aim] = levels.map(level => t(LEVELS[level][0], LEVELS[level][1], LEVELS[level][2]))
  return t(
    `规则：标准${balls}球。\n电脑: ${computer}。\n瞄准: ${aim}。`,
    `Rule: Standard ${balls} Ball. \nAI: ${computer}. \nAim: ${aim}`,
    `規則：標準${balls}球。\nAI: ${computer}。\n瞄準: ${aim}。`,
  )
}

/** Rule text of a match that is no challenge: the game, the opponent's strength and the player's limits. */
export function matchRules(t: Say, { balls, rule }: Match) {
  const { dizzy } = rule
  const game =
    balls === 8 ? t('美式八球规则', '8 Ball', '美式八球規則') : t('花式九球规则', '9 Ball', '花式九球規則')
  const level =
    dizzy >= 0.03
      ? t('初级', 'Easy', '初級')
      : dizzy
        ? t('中级', 'Normal', '中級')
        : t('高级', 'Hard', '高級')
  const head = t(`${game}，${level}AI。`, `Rule: ${game}. Difficulty: ${level}.`)
  return withLimits(t, head, rule)
}
