/*
 * Ties a search to the panel's life: `init` loads the sounds that the search view later plays by
 * name, `enter` creates a search, and `leave` closes and drops it.
 */
import type { entryModUI } from '#pool/ui/frames/uiIxoEntryUI.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { OpponentSearch, type SearchVO } from './opponentSearch.ts'

/** The panel that finds the opponent of a live match. Each visit is a search of its own. */
export class suGameScanXS implements entryModUI<SearchVO> {
  readonly name = 'suGameScanXS'
  search: OpponentSearch | null = null

  constructor(readonly ixoEntry: uiPoolStart) {}

  init() {
    const { appEnv } = this.ixoEntry
    appEnv.loadAudio('MatchLoop', 'audio/matching.wav')
    appEnv.loadAudio('MatchEnd', 'audio/matched.wav')
  }
  enter(_previous: entryModUI | null, vo: SearchVO) {
    this.search = new OpponentSearch(this.ixoEntry, vo)
  }
  leave() {
    this.search?.close()
    this.search = null
  }
  goBack() {
    // The field keeps its search here; `leave` is what clears it. Without a search nothing
    // happens.
    this.search?.doCancel()
  }
}

declare module '../../ui/entry/uiPoolStart.ts' {
  interface Panels {
    suGameScanXS: SearchVO
  }
}
export default (entry: uiPoolStart) => {
  entry.addPanel(new suGameScanXS(entry))
}
