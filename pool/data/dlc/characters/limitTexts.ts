/*
 * Builds the rule text by testing each limit in turn and numbering those that apply.
 */
import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import { type Say, s } from '#pool/txt/language.ts'

/** The rule text of a stage: `head`, then each limit that its rule sets the player, and those in `more`. */
export function withLimits(t: Say, head: string, rule: AimRule, ...more: string[]) {
  const { aimAid, breakHitState, limitGemNum: views, maxHitPow } = rule
  // Limits that don't apply leave a falsy entry, which the filter drops. For views, 0 forbids the
  // master view, while undefined fails both tests and adds nothing.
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
    ...more,
  ].filter(limit => !!limit)
  // CoinTableStage relies on getting head back unchanged here.
  if (!limits.length) return head
  const numbered = limits.map((limit, i) => `\n${i + 1}${t('）', ') ')}${limit}`)
  // A single limit follows the colon directly; two or more each start a new line, as "1) …" and
  // "2) …" in English.
  return `${head}\n${t('附加条件', 'Additional', '附加條件')}: ${limits.length > 1 ? numbered.join('') : limits[0]}`
}
