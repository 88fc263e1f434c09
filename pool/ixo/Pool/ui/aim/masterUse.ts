import type { AimRule } from '../../game/aimRule.ts'
import type { Match } from '../../game/match.ts'
import type { RuleLogic } from '../../game/rules/types.ts'

type Shooter = Pick<RuleLogic, 'curPlayerIdx'>

/** What the button of the master view shows. */
export interface MasterOffer {
  open: boolean
  /** Uses that are left, or with `gems` the price. Undefined when there is no limit. */
  count?: number
  gems?: true
}

/** Counts the uses of the master view, and knows their price. */
export class MasterUse {
  /** Gems that the next use costs. */
  price = 0
  /** Uses in this game, for stages that limit them. */
  #used = 0
  /** The use in this turn has been counted. */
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
    // Once it was used, the view stays available until the end of the turn.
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
  /** Whether the player can pay the price. */
  pays(match: Match | null) {
    return (match?.gameInfo?.curGemNum ?? 0) >= this.price
  }

  /** Counts a use of the view, once a turn. The server takes the gems; here only the shown number changes. */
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
