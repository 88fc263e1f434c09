import type { Color, Drawable, Item } from '#host/hud/types.ts'
import type { Callback, Handle } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import { clockOf } from './topLayout.ts'

const GREEN: Color = [0, 0.8, 0, 1]
const YELLOW: Color = [1, 1, 0, 1]
const RED: Color = [0.9, 0, 0, 1]
/** Time from the first notice until the player claims that his absent opponent has lost, and between more claims; ms. */
const CLAIM_AFTER = 30_000
const CLAIM_AGAIN = 5000
/** Least time that a clock shows after the page was reloaded, ms. */
const LEAST_TIME = 1000

/** Time left on a clock of `ms` that started `since` ms after the round. The page may have been reloaded since then. */
export function timeLeft({ data: { game }, page }: Ixo, ms: number, since = 0) {
  const spent = game ? page.tqz.now() - game.roundStartTime - since : 0
  return Math.min(Math.max(ms - spent, LEAST_TIME), ms)
}

interface ClockBox {
  hudTxtTime: Item
  objTxtTime: Drawable
}

/** The shot clock: a ring around the picture of the player at the table, and the seconds between both players. */
export class ShotClock {
  readonly #rings: readonly Item[]
  readonly #clocks: readonly Drawable[]
  #expires: (() => unknown) | null = null

  constructor(
    readonly ixo: Ixo,
    readonly box: ClockBox,
    rings: readonly Item[],
  ) {
    this.#rings = rings
    this.#clocks = rings.map(clockOf)
    for (const clock of this.#clocks) clock.OnValMark = index => this.OnTimerMark(clock, index)
  }

  startTimer<T extends object>(whole: number, func: Callback<T>, obj: T) {
    const ms = timeLeft(this.ixo, whole)
    const seat = this.ixo.gameLogic.curPlayerIdx
    const clock = this.#clocks[seat]
    const { hudTxtTime, objTxtTime } = this.box
    clock.startTimer(ms, 1)
    this.#rings[seat].setDisplay(1)
    clock.clearMarks()
    const marks = [ms - 1, ms - ms / 4, ms / 2, ms * 0.625, ms * 0.875]
    marks.forEach((time, index) => void clock.setMark(index, Math.floor(time), index))
    clock.setCDColor(GREEN)
    this.#expires = () => func.call(obj)
    objTxtTime.setTime(ms)
    hudTxtTime.setDisplay(1)
    objTxtTime.setColor([1, 1, 1, 1])
  }
  hideTimer() {
    for (const ring of this.#rings) ring.setDisplay(0)
    for (const clock of this.#clocks) clock.clearMarks()
    this.#expires = null
    this.box.hudTxtTime.setDisplay(0)
  }

  OnTimerMark(clock: Drawable, index: number) {
    const { ixo } = this
    if (index === 0) {
      const expires = this.#expires
      this.#expires = null
      expires?.()
      ixo.playAudio('Timeout')
      return
    }
    if (index === 2) clock.setCDColor(YELLOW)
    if (index === 1) {
      clock.setCDColor(RED)
      this.box.objTxtTime.setColor([1, 0, 0, 1])
    }
    ixo.playAudio('Clock')
  }
}

/** In a live match, claims the win when the opponent has been away for too long. */
export class KickTimer {
  #timer: Handle = 0

  constructor(
    readonly ixo: Ixo,
    readonly waitBox: Item,
    readonly match: Match | null,
  ) {}

  start() {
    const { match, waitBox } = this
    if (!match?.gameInfo?.fastGame || waitBox.getDisplay()) return
    this.showReason()
    waitBox.setDisplay(1)
    match.NT_AboutKickWin()
    this.#wait(CLAIM_AFTER)
  }
  cancel() {
    this.waitBox.setDisplay(0)
    this.ixo.ixoForm.clearTimeout(this.#timer)
    this.#timer = 0
  }
  /** Shows why the match waits. The player's own connection may be the one that is lost. */
  showReason() {
    const { ixo, match, waitBox } = this
    const { 等待同步, 等同步Info, 连接断开, 连接断开Info } = ixo.txtLib
    const isCut = match?.isCut
    waitBox.requireItem('InfoText').setText(isCut ? 连接断开 : 等待同步)
    waitBox.requireItem('WaitInfo').setText(isCut ? 连接断开Info : 等同步Info)
  }
  #wait(ms: number) {
    this.#timer = this.ixo.ixoForm.setTimeout(ms, this.#claim, this)
  }
  #claim() {
    this.match?.NT_ForceEnd('KICKTIMEOUT', null)
    this.#wait(CLAIM_AGAIN)
  }
}
