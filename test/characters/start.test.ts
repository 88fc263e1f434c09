/*
 * Starts each stage of the listed groups from the map in three languages and searches its names,
 * talks, star texts and rules for characters foreign to that language. Each stage is closed before
 * the next one starts, on one shared page.
 */
import { expect, test } from 'vitest'
import { openStories } from './fixture.ts'

const GROUPS = ['Game', 'XiaoLi', 'XiaoYing', 'AJian', 'AiMa', 'MaLi', 'DaiJueYe', 'Match', 'Mini']
/** A sample of the characters that each language must not have. */
const FOREIGN = { EN: /\p{Script=Han}/u, CN: /[進規獲續個沒]|[a-z]{3}/, TW: /[进规获续个没]|[a-z]{3}/ }

test.each(Object.entries(FOREIGN))(
  'every stage with a character starts from the map, and speaks %s',
  async (language, foreign) => {
    const { h, appEnv, showGroup, start } = await openStories(language)
    let started = 0
    for (const group of GROUPS.map(name => `Zell${name}`))
      for (const { codeName } of showGroup(group)) {
        const { screen, untilClosed } = start(group, codeName)
        const { talks, aiUser, rule } = screen.startVO
        const stars = screen.startVO.getStarInfo?.([1, 1])?.map(run => run.t) ?? []
        const texts = [aiUser?.userName, Object.values(talks ?? {}), stars, 'info' in rule ? rule.info : '']
        // Talks are lists within a list, so two levels are flattened; absent texts join as empty
        // strings.
        expect(texts.flat(2).join(), codeName).not.toMatch(foreign)
        // Without this button, the limit on master views would have no effect.
        if (rule.limitGemNum !== undefined) expect(rule.masterButton, codeName).toBe(1)
        appEnv.closePmt()
        screen.closeGame()
        untilClosed()
        started++
      }
    expect(h.traps).toEqual([])
    // A group without stages would skip the inner loop silently, so the total must exceed 111.
    expect(started).toBeGreaterThan(72 + 39)
  },
  120_000,
)
