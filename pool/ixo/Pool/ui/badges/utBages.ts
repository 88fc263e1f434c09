import type { ItemDesc, ScrollBox, Vec } from '#host/hud/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import { type BageBag, bagOf, exactly } from './bag.ts'
import { boxBage, boxSlot, boxStreak, type StreakStyle } from './boxes.ts'
import { nineBallBadges } from './nineBall.ts'

export type { BageBag } from './bag.ts'

const ROW = 120
/** Counted values that are not shown as badges: a time, and wins in a row, which have a box of their own. */
const HIDDEN = new Set(['clientTime', 'winCombo3', 'winCombo5', 'winCombo10'])

/** Creates the badges of a game, and arranges them in a list. */
class utBages {
  readonly name = 'utBages'
  /** Number of wins in a row for the next list of badges. */
  winCombo = 0
  /** The online match whose badges have been logged. Its result can be shown again, but must not be logged twice. */
  #logged: Match | null = null

  constructor(readonly ixo: Ixo) {}

  private get screen() {
    return this.ixo.uiGameUI
  }
  private get data(): Partial<AppData> {
    return this.ixo.appEnv.data
  }

  /** Badges of the player in a seat. A spectator gets those of a winner. */
  genCommonBages(isWinner: 0 | 1, playerIdx = 0): BageBag {
    const { gameLogic } = this.ixo.gameEnv
    const { dataGame, startVO } = this.screen
    const bag = bagOf(gameLogic.playerBages[playerIdx] ?? {}, gameLogic.countsBreaks)
    const { rule, users } = dataGame?.gameInfo ?? {}
    if (isWinner && dataGame && users && rule?.mode === '9Ball')
      Object.assign(bag, nineBallBadges(dataGame, users[playerIdx]))
    this.winCombo = 0
    if (!isWinner || !dataGame?.gameInfo?.fastGame || startVO?.isAR) return bag
    this.winCombo = this.data.ixos?.Pool.curWinCombo ?? 0
    return { ...bag, ...exactly(this.winCombo, { winCombo3: 3, winCombo5: 5, winCombo10: 10 }) }
  }

  /** Fills a list with the wins in a row, the badges and empty slots. `vcr`: for a replay, which stores nothing. */
  addBages(listBox: ScrollBox, bages: BageBag, vcr?: unknown) {
    const { ixo } = this
    const { dataVCR } = ixo.data
    if (!vcr) dataVCR?.setBages(bages)
    listBox.clearItems()
    listBox.setShowPos(0, 1)
    const w = listBox.getW()
    const columns = Math.max(Math.floor(w / ROW) - 1, 1)
    const gap = w / (columns + 1)
    const boxes = this.#boxes(bages)
    const places = Math.max(Math.ceil(boxes.length / columns), 2) * columns
    const rows: ItemDesc[] = []
    for (let first = 0; first < places; first += columns) {
      const children = Array.from({ length: columns }, (_, i) => {
        const pos = [(i + 1) * gap, ROW / 2]
        return (boxes[first + i] ?? boxSlot)(pos, first + i)
      })
      rows.push({ w, h: ROW, ui_event: 1, children })
    }
    listBox.addItems(rows)
    const match = this.screen.dataGame
    if (vcr || !this.screen.isOwnGame || (match && match === this.#logged)) return
    this.#logged = match
    this.data.main?.NTSendLog('AddBages', bages)
  }

  #boxes(bages: BageBag): ((pos: Vec, idx: number) => ItemDesc)[] {
    const { ixo } = this
    const { form } = ixo
    const { cssLib: css } = ixo
    const earned = Object.entries(bages).filter(([code, num]) => num > 0 && !HIDDEN.has(code))
    const boxes = earned.map(
      ([code, num]) =>
        (pos: Vec, idx: number) =>
          boxBage(form, css, pos, code, num, idx, this.#showInfo),
    )
    if (this.winCombo <= 0 || !this.screen.dataGame?.gameInfo?.chip) return boxes
    const wins = Math.min(this.winCombo, 99)
    const tens = wins > 9 ? '10' : ''
    const english = ixo.page.tqz.System.getProperty('Language') === 'EN' ? 'En' : ''
    const style: StreakStyle = english && wins === 1 ? 'boxWinEn' : `boxWinCombo${tens}${english}`
    return [(pos, idx) => boxStreak(form, css, pos, style, wins, idx), ...boxes]
  }

  #showInfo = (code: string) => {
    const { def_medals }: Partial<AppEnv> = this.ixo.appEnv
    const info = def_medals?.[code]?.info
    if (info) this.ixo.appEnv.dlgNotify.showNotify(info)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    utBages: utBages
  }
}
export default (ixo: Ixo) => {
  ixo.utBages ??= new utBages(ixo)
}
