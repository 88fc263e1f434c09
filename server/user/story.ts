/*
 * Keeps scores and story stars that a player has won offline, perhaps on several devices. Stored
 * progress only grows: a score is replaced only by a higher one, and star lists are combined bit
 * by bit. Medals are worked out from the difference between the stored and the new state, so the
 * old state is read before each write.
 */
import type { story } from '#protocol/story.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { award, awardOnce } from '../medals.ts'
import { invalidField } from '../refusal.ts'
import type { Handlers } from '../requests.ts'

/** Combines the bits of two lists. The shorter list counts as padded with 0. */
function union(a: number[], b: number[]): number[] {
  return Array.from({ length: Math.max(a.length, b.length) }, (_, i) => (a[i] ?? 0) | (b[i] ?? 0))
}

/**
 * True when whole has every bit of part. Missing entries count as 0: [0xfc] holds [0x0c, 0], but
 * not [0x0c, 8].
 */
const holds = (whole: number[], part: number[]) => part.every((bits, i) => ((whole[i] ?? 0) & bits) === bits)

/** Number of stages with all three stars. Each stage has four bits: 8 for won; 4, 2 and 1 for the stars. */
const threeStars = (stars: number[]) =>
  stars.reduce((sum, bits) => sum + [0, 4, 8, 12].filter(at => ((bits >> at) & 7) === 7).length, 0)

export function storyProgress(context: ServerContext): Handlers<typeof story> {
  const { stories } = context.store

  return {
    SetOfflineScore({ game, score, scores }, { player }) {
      // A map of scores takes precedence over a single game and score. With neither complete, the
      // request is refused.
      const all: Record<string, number> =
        scores ?? (game !== undefined && score !== undefined ? { [game]: score } : invalidField())
      // The sum counts stages that are already stored a second time, so going over the limit is
      // refused only if a code is new. This comes before the first write, so a refused request
      // stores nothing.
      if (stories.stageCount(player) + Object.keys(all).length > limits.story.stages) {
        for (const code of Object.keys(all)) if (stories.score(player, code) === undefined) invalidField()
      }
      for (const [code, reached] of Object.entries(all)) {
        const before = stories.score(player, code)
        if (before !== undefined && reached <= before) continue
        stories.setScore(player, code, reached)
        // Only a single score that beats an earlier one earns the medal, not a first score and not
        // a map of scores.
        if (!scores && before !== undefined) award(context, player, { newRecord: 1 })
      }
    },

    GetOfflineScore({ game, users }) {
      // The Set drops repeated ids, and flatMap leaves out players without a score.
      const scores = [...new Set(users)].flatMap(userId => {
        const score = stories.score(userId, game)
        return score === undefined ? [] : [{ userId, score }]
      })
      return { game, scores: scores.sort((a, b) => b.score - a.score) }
    },

    UpdateOfflineStars({ story, stars, exinfos, totalStars }, { player }) {
      const before = stories.get(player, story)
      if (!before && stories.totals(player).stories >= limits.story.stories) invalidField()
      const now = {
        stars: union(before?.stars ?? [], stars),
        exinfos: union(before?.exinfos ?? [], exinfos),
        totalStars: Math.max(before?.totalStars ?? 0, totalStars),
        finished: before?.finished ?? 0,
      }
      stories.set(player, story, now)
      // Only newly completed stages count. The union never loses a bit, so the difference can't be
      // negative, and a repeated request adds 0.
      award(context, player, { pveStar3: threeStars(now.stars) - threeStars(before?.stars ?? []) })
      // Read after the write, so that it includes this story. A sum of 160 reaches the marks 50
      // and 150.
      const sum = stories.totals(player).stars
      awardOnce(
        context,
        player,
        [50, 150, 300].filter(num => sum >= num).map(num => `pveStar${num}`),
      )
      if (holds(stars, now.stars) && holds(exinfos, now.exinfos)) return { code: 1 }
      // The client reads both lists by the same index, so they must have the same length.
      const length = Math.max(now.stars.length, now.exinfos.length)
      return {
        stars: union(now.stars, Array(length).fill(0)),
        exInfos: union(now.exinfos, Array(length).fill(0)),
      }
    },

    FinishStory({ story }, { player }) {
      const before = stories.get(player, story)
      if (!before && stories.totals(player).stories >= limits.story.stories) invalidField()
      // A story without stored progress is created with empty lists. Stars won before are kept.
      const { stars = [], exinfos = [], totalStars = 0 } = before ?? {}
      stories.set(player, story, { stars, exinfos, totalStars, finished: 1 })
      return { story }
    },
  }
}
