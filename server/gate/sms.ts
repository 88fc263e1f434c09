import { Attempts } from '../attempts.ts'
import { DAY, MINUTE } from '../days.ts'
import type { Hall } from '../hall.ts'
import { randomDigits } from '../secrets.ts'

export interface Sms {
  time: number
  to: string
  text: string
}

interface Code {
  code: string
  until: number
  tries: number
}

const MOST_A_DAY = 5

/** Codes by text message: 6 digits for one number and one purpose, for 10 minutes and 5 tries. */
export class SmsCodes {
  readonly #codes = new Map<string, Code>()
  readonly #minute
  readonly #day

  constructor(
    readonly hall: Hall,
    /** The newest texts, where there is a mail box for development. */
    readonly mailbox: Sms[],
  ) {
    this.#minute = new Attempts(1, MINUTE, () => hall.now())
    this.#day = new Attempts(MOST_A_DAY, DAY, () => hall.now())
  }

  /**
   * Sends a player a new code, which ends the one before. False when there were too many for him or the number, or when
   * none can be sent.
   */
  send(purpose: 'password' | 'phone', phone: string, player: string): boolean {
    const { hall } = this
    const { daily } = hall.store
    const isFree = !this.#minute.full(phone) && !this.#day.full(phone)
    if (hall.settings.sms === 'off' || !isFree || daily.get(player, hall.today(), 'codes') >= MOST_A_DAY) {
      return false
    }
    this.#minute.add(phone)
    this.#day.add(phone)
    daily.count(player, hall.today(), 'codes')
    const now = hall.now()
    for (const [key, { until }] of this.#codes) if (until <= now) this.#codes.delete(key)
    const code = randomDigits(6)
    this.#codes.set(`${purpose} ${phone}`, { code, until: now + 10 * MINUTE, tries: 5 })
    this.#deliver(phone, `${code} 是您的验证码 / is your verification code.`)
    return true
  }

  /** Judges a code. A right one is used up. */
  check(
    purpose: 'password' | 'phone',
    phone: string,
    fits: (code: string) => boolean,
  ): 'right' | 'wrong' | 'expired' | 'none' {
    const key = `${purpose} ${phone}`
    const sent = this.#codes.get(key)
    if (!sent) return 'none'
    if (sent.until <= this.hall.now() || sent.tries === 0) return 'expired'
    if (!fits(sent.code)) {
      sent.tries--
      return 'wrong'
    }
    this.#codes.delete(key)
    return 'right'
  }

  #deliver(to: string, text: string) {
    const { sms, log } = this.hall.settings
    if (sms === 'console') {
      this.mailbox.push({ time: this.hall.now(), to, text })
      if (this.mailbox.length > 50) this.mailbox.shift()
      console.info(`SMS to ${to}: ${text}`)
      return
    }
    fetch(sms, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ to, text }),
      signal: AbortSignal.timeout(15_000),
    }).then(
      ({ ok, status }) => ok || log(`a text message was refused with status ${status}`),
      error => log(`a text message could not be handed over: ${error.message}`),
    )
  }
}
