/*
 * Turns the ranked entries of a contest into rows of a scroll box, with places numbered from 1 and
 * an optional header on top. `show` replaces the rows and then fades in the bands of the first
 * three; the lazy list gets the items of a row from `#build`. The row objects double as keys:
 * `rowOf(row)` looks up the item of a row, so the same objects must go to the list and to the
 * lookup.
 */
import type { ScrollBox } from '#host/hud/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { LazyList } from '#pool/ui/lists/lazyList.ts'
import type { RankEntry } from '#protocol/records.ts'
import type { EntryCss } from '../../ui/entry/cssPoolEntry.ts'
import { boxDPARank, boxDPARankEmpty, lastContestHeader, ROW_H } from './roomLayout.ts'

/** A shorter list is filled up with empty rows. */
const LEAST_ROWS = 10
/** Ticks from the fade-in of one coloured band to the next, behind the first three places. */
const MEDAL_GAP = 10

type Row =
  { kind: 'header' } | { kind: 'empty'; rank: number } | { kind: 'filled'; rank: number; entry: RankEntry }

/** The top list of a contest room. */
export class RankList {
  readonly #rows: LazyList<Row>

  constructor(
    readonly appEnv: AppEnv,
    readonly css: EntryCss,
    readonly box: ScrollBox,
    readonly view: (gameId: string) => void,
  ) {
    this.#rows = new LazyList(box, { height: ({ kind }) => ROW_H[kind], row: row => this.#build(row) })
  }

  clear() {
    this.#rows.setEntries([])
  }
  show(list: readonly RankEntry[], isLastContest: boolean) {
    // With 3 entries, ranks 1 to 3 are filled and 4 to 10 are empty; a list of 50 gets no empty
    // row.
    const places = Array.from({ length: Math.max(list.length, LEAST_ROWS) }, (_, i): Row => {
      const entry = list.at(i)
      return entry ? { kind: 'filled', rank: i + 1, entry } : { kind: 'empty', rank: i + 1 }
    })
    this.box.setShowPos(0, 1)
    this.#rows.setEntries(isLastContest ? [{ kind: 'header' }, ...places] : places)
    // The header is not part of `places`, so the index fits with or without it: the delays are 0,
    // 10 and 20 ticks. An empty row has no HudBG and is passed over.
    for (const [i, row] of places.slice(0, 3).entries()) {
      const band = this.#rows.rowOf(row)?.findItemById('HudBG')
      band?.setDisplay(0)
      band?.requireAni(0).setPause(i * MEDAL_GAP)
      band?.fadeIn(20)
    }
  }

  #build(row: Row) {
    const { appEnv, css } = this
    if (row.kind === 'header') return lastContestHeader(css)
    if (row.kind === 'empty') return boxDPARankEmpty(css, row.rank)
    const { userId, score, loc, gameId } = row.entry
    const user = appEnv.data.users.getUserInfo(userId)
    const isOwn = userId === appEnv.data.main.userId
    // A stranger's name comes later. The subscription ends with the row.
    const view = {}
    user.addHubView('Item', view, () => this.#rows.rowOf(row)?.requireItem('UserName').setText(user.userName))
    const actions = { user: () => appEnv.showUserCard(user), view: () => this.view(gameId) }
    return {
      ...boxDPARank(appEnv.cssLib, css, { rank: row.rank, score, loc, user, isOwn }, actions),
      // This must be the same `view` object as in `addHubView`, since it is the key of the
      // subscription.
      OnFree: () => user.removeHubView('Item', view),
    }
  }
}
