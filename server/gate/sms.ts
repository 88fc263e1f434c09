import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { RateLimiter } from '../rateLimiter.ts'
import { randomDigits } from '../secrets.ts'
import { DAY, MINUTE } from '../time.ts'

export interface Sms {
  time: number
  to: string
  text: string
}

interface Code {
  code: string
  until: number
  /** Address of the client that has asked for the code. */
  ip: string
  /** Wrong tries from that address, and from others. Counted apart, so that strangers cannot use up the player's. */
  tries: { here: number; elsewhere: number }
}

/** Codes by text message. Each has 6 digits, and is valid for one number, one purpose, 10 minutes and a few tries. */
export class SmsCodes {
  readonly #codes = new Map<string, Code>()
  readonly #minute
  readonly #day: Record<'number' | 'fromAddress' | 'address', RateLimiter>

  constructor(
    readonly context: ServerContext,
    /** The newest text messages, which developers can read in a mailbox. */
    readonly mailbox: Sms[],
  ) {
    const limiter = (count: number, window: number) => new RateLimiter(count, window, () => context.now())
    this.#minute = limiter(1, MINUTE)
    this.#day = {
      number: limiter(limits.codes.number, DAY),
      fromAddress: limiter(limits.codes.fromAddress, DAY),
      address: limiter(limits.codes.address, DAY),
    }
  }

  /** Sends a player a new code, which replaces the last one. Returns false when a limit is reached or texts are off. */
  send(purpose: 'password' | 'phone', phone: string, player: string, ip: string): boolean {
    const { context } = this
    const { daily } = context.store
    // Limits count only the last digits, since the country code can be written in several ways or left out.
    const number = phone.slice(-8)
    const counters: [RateLimiter, string][] = [
      [this.#minute, number],
      [this.#day.number, number],
      [this.#day.fromAddress, `${number} ${ip}`],
      [this.#day.address, ip],
    ]
    if (
      context.settings.sms === 'off' ||
      counters.some(([limiter, name]) => limiter.isLimited(name)) ||
      daily.get(player, context.today(), 'codes') >= limits.codes.number
    ) {
      return false
    }
    for (const [limiter, name] of counters) context.countFor(limiter, name)
    daily.count(player, context.today(), 'codes')
    const now = context.now()
    for (const [key, { until }] of this.#codes) if (until <= now) this.#codes.delete(key)
    const code = randomDigits(6)
    const key = `${purpose} ${phone}`
    const before = this.#codes.get(key)
    context.onRollback(() => (before ? this.#codes.set(key, before) : this.#codes.delete(key)))
    this.#codes.set(key, { code, until: now + 10 * MINUTE, ip, tries: { here: 0, elsewhere: 0 } })
    context.afterCommit(() => this.#deliver(phone, `${code} 是您的验证码 / is your verification code.`))
    return true
  }

  /** Checks a code. A right one stays valid until `use`. */
  check(
    purpose: 'password' | 'phone',
    phone: string,
    ip: string,
    fits: (code: string) => boolean,
  ): 'right' | 'wrong' | 'expired' | 'none' {
    const key = `${purpose} ${phone}`
    const sent = this.#codes.get(key)
    if (!sent) return 'none'
    const place = ip === sent.ip ? 'here' : 'elsewhere'
    if (sent.until <= this.context.now() || sent.tries[place] === limits.codes.tries) return 'expired'
    if (!fits(sent.code)) {
      sent.tries[place]++
      return 'wrong'
    }
    return 'right'
  }

  /** Uses up a code that was right. Returns false when another request has used it already. */
  use(purpose: 'password' | 'phone', phone: string): boolean {
    const key = `${purpose} ${phone}`
    const sent = this.#codes.get(key)
    if (!sent) return false
    this.context.onRollback(() => this.#codes.set(key, sent))
    return this.#codes.delete(key)
  }

  #deliver(to: string, text: string) {
    const { sms, log } = this.context.settings
    if (sms === 'console') {
      this.mailbox.push({ time: this.context.now(), to, text })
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
