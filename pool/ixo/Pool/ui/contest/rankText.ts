import { practiceBest, setPracticeBest } from '../../game/contest/start.ts'
import type { Ixo } from '../../game/ixo.ts'

/** Number of places in the ranking. Places beyond that are estimates. */
const LISTED = 50

/** The line below the score of a contest game. After practice, it also stores a new best score. */
export function rankText({ txtLib: txt, page, data, lgcDpa }: Ixo, isReplay?: boolean) {
  if (isReplay) return txt.录像播完
  if (data.game) {
    const { dpaRank = 0 } = data.game
    if (dpaRank > 0) return dpaRank > LISTED ? txt.榜单成绩约(dpaRank) : txt.榜单成绩第(dpaRank)
    return [txt.排名错1, txt.没排名1, txt.没排名2, txt.没排名3][-dpaRank] ?? txt.排名错1
  }
  const best = practiceBest(page)
  if (lgcDpa.curScore <= best) return txt.本机最高(best)
  setPracticeBest(page, lgcDpa.curScore)
  return txt.创造记录
}
