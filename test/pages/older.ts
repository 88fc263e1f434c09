/** Game screens that no menu opens: `&mode=8Ball_OB` (the default), `Vov_TimeAttack` or `Dpa_OB`. */
import type { Page } from '#host/types.ts'
import { practiceRule } from '#pool/ixo/Pool/game/contest/start.ts'
import * as edition from '#pool/qev_kestrom.ts'

/**
 * The options of a timed game. The default of 60,000 milliseconds fits the one minute named in the
 * text below; a caller with another limit should pass a matching `ruleInfo`.
 */
export const timeAttack = (ruleInfo: string, timeLimit = 60_000) =>
  ({
    rule: { aimAid: 3, codeName: 'Quick' },
    timeLimit,
    hiScore: 1,
    showRules: 1,
    infoUser: 'Ch15',
    ruleInfo,
  }) as const

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  // Replaces the first screen that the edition would open. A missing or unknown mode falls through
  // to '8Ball_OB'.
  appEnv.showFirstUI = () => {
    const mode = new URLSearchParams(location.search).get('mode')
    if (mode === 'Dpa_OB') appEnv.openGame(mode, { rule: practiceRule(page, 1) })
    else if (mode === 'Vov_TimeAttack')
      appEnv.openGame('Vov_TimeAttack', timeAttack('Pot as many balls as you can in one minute.'))
    else appEnv.openGame('8Ball_OB', { rule: { aimAid: 2, ai: 2 } })
  }
}
