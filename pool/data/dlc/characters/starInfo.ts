import type { TextRun } from '#host/hud/types.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import type { Say } from '#pool/txt/language.ts'

export interface StarCondition<Rules = unknown> {
  text: string
  /** `time`: the stage's clock, ms. */
  isMet(logic: Rules, time: number): boolean
}

export const scoreStar = (t: Say, least: number): StarCondition<{ curScore: number }> => ({
  text: t(`玩家得分不少于${least}分。`, `Get a ${least} or even higher score.`, `玩家得分不少於${least}分。`),
  isMet: logic => logic.curScore >= least,
})
/** The clock shows whole seconds, and the condition holds for as long as it shows `seconds`. */
export const timeStar = (t: Say, seconds: number): StarCondition => ({
  text: t(
    `总计用时不超过${seconds}秒。`,
    `Finish the game in ${seconds} seconds.`,
    `總計用時不超過${seconds}秒。`,
  ),
  isMet: (_, time) => time < (seconds + 1) * 1000,
})

/** Balls that the player pots in consecutive shots. */
export const runStar = (t: Say, balls: number): StarCondition<RuleLogic> => ({
  text: t(`玩家连续进球${balls}个。`, `Gain a "${balls}xCombo".`, `玩家連續進球${balls}個。`),
  isMet: logic => logic.playerBages[0].maxCombo >= balls,
})

const grey = (level: number) => [level, level, level, 1]

export interface StarListStyle {
  heading?: string
  /** Sprite sheet with the picture of the star. */
  spl?: string
  /** Shown between two rows of the list. */
  between?: TextRun
}

/** A heading and the conditions of the three stars; the second and third are grey unless their flag is set. */
export const starInfo = (
  t: Say,
  conditions: readonly string[],
  flags: readonly unknown[],
  {
    heading = t('完成度: ', 'Completion: '),
    spl = 'ixo/Pool/images/ZellLife.spl',
    between,
  }: StarListStyle = {},
): TextRun[] => [
  { t: heading, av: 1, l_end: 1, font: 'c2' },
  ...conditions.flatMap((condition, i): TextRun[] => {
    const lit = i === 0 || flags[i - 1]
    const obj = { type: 'image', spl, image: 'star_on', color: grey(lit ? 1 : 0.3) } as const
    return [
      ...(i && between ? [between] : []),
      { obj, ow: 32, oh: 48, dw: 48, ox: -8 },
      { t: `:${condition}`, av: 1, color: grey(lit ? 1 : 0.5), l_end: 1, font: 'c1' },
    ]
  }),
]
