import type { AimRule } from '../../game/aimRule.ts'
import type { Match } from '../../game/match.ts'
import type { RuleLogic } from '../../game/rules/types.ts'

type Shooter = Pick<RuleLogic, 'curPlayerIdx'>

/** What the button of the master view shows. */
export interface MasterOffer {
  open: boolean
  /** Uses that are left, or the price in gems; none when there is no limit. */
  count?: number
  gems?: true
}

/** How often the player may use the master view, and at what price. */
export class MasterUse {
  /** Gems that the next use costs. */
  price = 0
  /** Uses of this game that a stage counts. */
  #used = 0
  /** This turn's use has been counted. */
  #counted = false

  resetGame() {
    this.#used = 0
    this.price = 0
  }
  startTurn() {
    this.#counted = false
  }

  offer(rule: AimRule | null, match: Match | null, { curPlayerIdx }: Shooter): MasterOffer {
    this.price = 0
    const locked = !!rule?.lockMaster
    if (!match?.gameInfo) {
      const limit = rule?.limitGemNum ?? -1
      if (limit < 0) return { open: !locked }
      const left = limit - this.#used
      return { open: (left > 0 || this.#counted) && !locked, ...(limit > 0 && { count: left }) }
    }
    // Within a turn the view stays open.
    if (this.#counted) return { open: !locked }
    const { rule: terms, useMasterNum } = match.gameInfo
    const free = terms?.freeMaster
    if (free === undefined) return { open: !locked }
    const beyond = (useMasterNum[curPlayerIdx] ?? 0) - free
    if (beyond < 0) return { open: !locked, count: -beyond }
    if (terms?.roundNum) this.price = Math.min(2 ** Math.min(beyond, 10), 99)
    else if (beyond > 0) return { open: false }
    else this.price = 10
    return { open: !locked, count: this.price, gems: true }
  }
  /** Could the player pay? */
  pays(match: Match | null) {
    return (match?.gameInfo?.curGemNum ?? 0) >= this.price
  }

  /** Counts the view once a turn. The server keeps the gems; here they are only shown. */
  use(match: Match | null, { curPlayerIdx }: Shooter) {
    if (this.#counted) return
    this.#counted = true
    this.#used++
    const info = match?.gameInfo
    if (!match || !info) return
    info.curGemNum -= this.price
    info.useMasterNum[curPlayerIdx]++
    info.useMasterRound[curPlayerIdx] = match.curRound
    this.price = 0
  }
}
