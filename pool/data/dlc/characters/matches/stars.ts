import { Log } from '#pool/ixo/Pool/game/rules/log.ts'
import type { RuleLogic, ShotLog } from '#pool/ixo/Pool/game/rules/types.ts'
import type { Say } from '#pool/txt/language.ts'
import type { StarCondition } from '../starInfo.ts'

/** What has happened in a match, as far as the conditions of its stars need it. */
export const newFacts = () => ({
  userFoul: false,
  useMaster: false,
  aiPotBall: false,
  multiPocket: false,
  passedPocket: false,
  /** Current and longest run of the player's potting shots. */
  comboNum: 0,
  maxComboNum: 0,
})
type MatchFacts = ReturnType<typeof newFacts>

/** `run` counts the balls of one visit, `shots` its potting shots without the one that wins. */
export type MatchGoal =
  | readonly ['noFoul' | 'noMasterView' | 'shutOut' | 'multiPot' | 'combination']
  | readonly ['run' | 'shots' | 'scoreAtLeast' | 'scoreAtMost', number]

export function matchStar(
  t: Say,
  [kind, n = 0]: MatchGoal,
  opponent: string,
  facts: MatchFacts,
): StarCondition<RuleLogic> {
  const inARow = t(
    `玩家连续进球${n}个以上。`,
    `Pot ${n} or more valid balls in a row.`,
    `玩家連續進球${n}個以上。`,
  )
  const stars: Record<typeof kind, StarCondition<RuleLogic>> = {
    noFoul: { text: t('玩家没有犯规。', 'No fouls made.', '玩家沒有犯規。'), isMet: () => !facts.userFoul },
    noMasterView: {
      text: t('玩家没有使用大师模式。', 'No master aim used.', '玩家沒有使用大師模式。'),
      isMet: () => !facts.useMaster,
    },
    shutOut: {
      text: t(`${opponent}没有进球。`, `No balls potted by ${opponent}.`, `${opponent}沒有進球。`),
      isMet: () => !facts.aiPotBall,
    },
    multiPot: {
      text: t(
        '玩家至少有一次一杆打进多个有效球。',
        'Pot more than one valid ball in a single shot.',
        '玩家至少有一次一杆打進多個有效球。',
      ),
      isMet: () => facts.multiPocket,
    },
    combination: {
      text: t(
        '玩家至少有一个有效球是通过组合球（传球）进袋。',
        'Make a combination-pot.',
        '玩家至少有一個有效球是通過組合球（傳球）進袋。',
      ),
      isMet: () => facts.passedPocket,
    },
    run: { text: inARow, isMet: logic => logic.playerBages[0].maxCombo >= n },
    shots: { text: inARow, isMet: () => facts.maxComboNum >= n },
    scoreAtLeast: {
      text: t(`玩家得分不少于${n}分。`, `Score ${n} or more.`, `玩家得分不少於${n}分。`),
      isMet: ({ curScore = 0 }) => curScore >= n,
    },
    scoreAtMost: {
      text: t(`玩家得分不超过${n}分。`, `Score ${n} or less.`, `玩家得分不超過${n}分。`),
      isMet: ({ curScore = 0 }) => curScore <= n,
    },
  }
  return stars[kind]
}

/**
 * For each ball that a shot has potted for its shooter, whether by a combination: neither its first nor its last contact
 * was the cue ball. A wrong first ball earns nothing; other fouls do no harm.
 */
export function potsOf(logic: RuleLogic, logs: readonly ShotLog[]): { isCombination: boolean }[] {
  const type = logic.curPlayer.hitBallType
  const contacts = logs.flatMap(log => (log.log === Log.ball ? [[log.ball1, log.ball2]] : []))
  if (!contacts.length || !logic.isLegalHitBall(type, Math.max(...contacts[0]))) return []
  return logs.flatMap(log => {
    if (log.log !== Log.pocket || !log.ball || !logic.isLegalDropBall(type, log.ball)) return []
    const own = contacts.filter(pair => pair.includes(log.ball))
    return [{ isCombination: !own.at(0)?.includes(0) && !own.at(-1)?.includes(0) }]
  })
}
