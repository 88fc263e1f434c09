/*
 * Turns the reply for a stage into the rows of its ranking. scoreRows puts the player's own score
 * among the others and sorts them, boxBdyScore draws each one with its place as the rank, and
 * boxBdyScoreEmpty fills up a short list in grey. Both row builders take frame and badge from
 * photoFrame, so filled and empty rows line up.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { ScoreReply } from '#pool/data/lobby/requests.ts'
import { stageScore } from '#pool/data/story/scores.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { CssLib } from '../../css/app_css.ts'
import type { ShownUser } from '../../css/boxes.ts'
import { IXOUI, WHITE } from '../../css/style.ts'
import type { Place } from '../../css/texts.ts'

/** Least number of rows in the list. */
const ROWS = 5
/** Number of places that have a badge. */
const BADGES = 3

/**
 * The badge item exists for every rank, but past BADGES it is hidden and names no image: rank 3
 * gives 'img_rank3' and display 1, rank 4 gives display 0. `grey` tints only the frame.
 */
const photoFrame = (rank: number, grey: number): [frame: ItemDesc, badge: ItemDesc] => [
  {
    type: 'icon',
    pos: [50, 50],
    w: 100,
    h: 100,
    anchor_h: 1,
    anchor_v: 1,
    obj: { type: 'image', spl: IXOUI, image: 'icon_80_userdock', color: [grey, grey, grey, 1] },
  },
  {
    type: 'icon',
    pos: [50, 85],
    w: 60,
    h: 30,
    anchor_h: 1,
    anchor_v: 1,
    display: rank <= BADGES ? 1 : 0,
    obj: { type: 'image', spl: IXOUI, image: rank <= BADGES ? `img_rank${rank}` : '' },
  },
]

function boxBdyScore(css: CssLib, pos: Place, rank: number, score: number, user: ShownUser): ItemDesc {
  const [frame, badge] = photoFrame(rank, 1)
  return {
    pos,
    w: 'FW',
    h: 100,
    children: [
      frame,
      css.boxUserR([50, 50], 'Photo', 80, user, 1),
      badge,
      {
        css: css.txtBig([105, 15], 'Score', css.txt.RankStore(rank, score), 'FW-110', 0, 0, WHITE, 0, 0),
        fit_scale: 1,
      },
      {
        css: css.txtMid([105, 54], 'Name', user.userName ?? '', 'FW-110', 0, [0.8, 0.8, 0.8, 1], 0, 0),
        fit_scale: 1,
      },
    ],
  }
}
function boxBdyScoreEmpty(css: CssLib, pos: Place, rank: number): ItemDesc {
  const text = css.txt.RankNoStore(rank)
  return {
    pos,
    w: 'FW',
    h: 100,
    children: [
      ...photoFrame(rank, 0.8),
      { css: css.txtBig([105, 50], 'Score', text, 'FW-110', 0, 0, [0.6, 0.6, 0.6, 1], 0, 1), fit_scale: 1 },
    ],
  }
}

/** The friends' best scores on a stage with the player's own among them, highest first. */
export function scoreRows(appEnv: AppEnv, { game, scores }: ScoreReply): ItemDesc[] {
  const { main, users } = appEnv.data
  const css = appEnv.cssLib
  const own = stageScore(appEnv.page, game)
  // A player without an id, or without a score above 0 on this stage, gets no row.
  const mine = own > 0 && main.userId ? [{ userId: main.userId, score: own }] : []
  // The sort is stable and `mine` comes first, so on a tie the player stands above the others. The
  // spread makes a new array, which leaves the reply's own order alone.
  const all = [...mine, ...scores].sort((a, b) => b.score - a.score)
  const rows = all.map(({ userId, score }, i) =>
    boxBdyScore(css, [0, 0], i + 1, score, users.getUserInfo(userId) ?? { userName: userId }),
  )
  // Two scores are followed by empty places 3, 4 and 5. A list longer than ROWS is not cut.
  while (rows.length < ROWS) rows.push(boxBdyScoreEmpty(css, [0, 0], rows.length + 1))
  return rows
}
