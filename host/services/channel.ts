/*
 * Gives the game's scripts message channels over a connection that the host opens. Fields are
 * packed one by one and leave as one frame with send(); an arriving frame is unpacked by reads in
 * the same order, within the frame callback. Link events go through the queue of `Calls`, so
 * handlers run in a tick and not in the middle of connect(). `Channels` keeps track of the
 * channels in use, so that they can be closed together.
 */
import { decodeFrame, encodeFrame, type Field } from '#protocol/frame.ts'
import type { Calls } from './calls.ts'
import type { Clock } from './clock.ts'
import type { Callback, DataChannel, TQZDataBuf } from './types.ts'

/** An open connection, or one that is coming up. */
export interface Link {
  send(message: string | Uint8Array<ArrayBuffer>): void
  close(): void
}
/** Events of a connection; they may come at any time, also while it is being opened. */
interface LinkEvents {
  up(): void
  message(message: string | Uint8Array): void
  down(): void
}
/** Connects to "host:port/path"; may throw for a bad address. */
export type OpenLink = (address: string, on: LinkEvents) => Link

/** Connect timeout, ms. */
const TIMEOUT_MS = 10_000

/** All channels of a page. */
export class Channels {
  /**
   * Holds channels from connect() until close(), so also those that are still coming up.
   */
  #up = new Set<Channel>()

  constructor(
    readonly calls: Calls,
    readonly clock: Clock,
    public open: OpenLink,
  ) {}

  create(): DataChannel {
    return new Channel(this)
  }

  track(channel: Channel, on: boolean) {
    if (on) this.#up.add(channel)
    else this.#up.delete(channel)
  }

  closeAll() {
    // Goes through a copy, because close() takes the channel out of the set. The scripts get no
    // event from this.
    for (const channel of [...this.#up]) channel.close()
  }
}

class Channel implements DataChannel {
  #channels: Channels
  #onEvent: Callback<object, [1 | -1]> | null = null
  #eventObj: object = this
  #onFrame: Callback<object> | null = null
  #frameObj: object = this
  /**
   * Identity of the current connect(), null when closed. Late events compare their own attempt
   * with it.
   */
  #attempt: object | null = null
  #link: Link | null = null
  #isUp = false
  #outgoing: Field[] = []
  #incoming: Field[] = []
  #next = 0

  constructor(channels: Channels) {
    this.#channels = channels
  }

  /** Keeps channels out of JSON, as buffers and databases are. */
  toJSON() {}

  setEventHandler<T extends object>(func: Callback<T, [1 | -1]>, obj: T) {
    this.#onEvent = func as Callback<object, [1 | -1]>
    this.#eventObj = obj
  }

  setCallback<T extends object>(func: Callback<T>, obj: T) {
    this.#onFrame = func as Callback<object>
    this.#frameObj = obj
  }

  connect(address: string) {
    // Drops the former link with its timer, and also fields packed before connect(): they are not
    // sent over the new link.
    this.close()
    const { calls, clock, open } = this.#channels
    // Events of this attempt are ignored once the channel has been closed or connected again.
    const attempt = {}
    this.#attempt = attempt
    this.#channels.track(this, true)
    // The check happens when the event is delivered, not when it is queued, so a close() in
    // between still silences it.
    const when = (act: () => void) => () => {
      if (this.#attempt === attempt) act()
    }
    const lose = when(() => this.#onDisconnected())
    try {
      // Thrown inside the `try`, so that an empty address fails like one that cannot be opened: a
      // line in the log, and -1 in the next tick.
      if (!address) throw new Error('the address is empty')
      this.#link = open(address, {
        up: () => calls.post(when(() => this.#onConnected())),
        message: message => calls.post(when(() => this.#receive(message))),
        down: () => calls.post(lose),
      })
    } catch (error) {
      calls.log.write(`channel to "${address}": ${(error as Error).message}`)
      calls.post(lose)
    }
    // The channel itself serves as the form of the timer, so clearForm(this) removes it once the
    // link is up or closed. After a failed open the queued `lose` comes first and clears it, which
    // keeps the report single.
    clock.setTimeout(TIMEOUT_MS, lose, this, this)
  }

  close() {
    const link = this.#link
    this.#attempt = null
    this.#link = null
    this.#isUp = false
    this.#outgoing = []
    this.#incoming = []
    this.#channels.track(this, false)
    this.#channels.clock.clearForm(this)
    link?.close()
  }

  #onConnected() {
    this.#isUp = true
    this.#channels.clock.clearForm(this)
    this.#channels.calls.run('a channel event', this.#onEvent, this.#eventObj, 1)
  }

  #onDisconnected() {
    // Closes before the handler runs, so the handler may call connect() again at once without
    // losing the new link.
    this.close()
    this.#channels.calls.run('a channel event', this.#onEvent, this.#eventObj, -1)
  }

  #receive(message: string | Uint8Array) {
    try {
      this.#incoming = decodeFrame(message)
    } catch (error) {
      this.#channels.calls.log.trap(`channel: ${(error as Error).message}`)
      this.#onDisconnected()
      return
    }
    this.#next = 0
    this.#channels.calls.run('a frame', this.#onFrame, this.#frameObj)
    // Reads after the callback find nothing: 0, an empty string or undefined.
    this.#incoming = []
  }

  packInt(n: number) {
    if (!Number.isFinite(n)) throw new Error(`packInt: ${n} is not a number`)
    this.#outgoing.push(n)
  }

  packStr(text: string) {
    this.#outgoing.push(String(text))
  }

  packJSON(record: unknown) {
    // Keeps a reference: changes made to the record before send() still go out.
    this.#outgoing.push(record as Field)
  }

  packBufData(buf: TQZDataBuf, offset: number, count: number) {
    if (offset < 0 || count < 0 || offset + count > buf.bytes.length)
      throw new Error(`packBufData: ${offset} + ${count} lies outside of ${buf.bytes.length} bytes`)
    // A copy, so the buffer may be reused before send().
    this.#outgoing.push(buf.bytes.slice(offset, offset + count))
  }

  send() {
    const fields = this.#outgoing
    // Emptied even while the link is not up; those fields are lost, not kept for later.
    this.#outgoing = []
    if (this.#isUp) this.#link?.send(encodeFrame(fields))
  }

  ping() {
    if (this.#isUp) this.#link?.send('[]')
  }

  readInt() {
    // The position moves on even if the type does not fit, so a wrong read uses up its field.
    const field = this.#incoming[this.#next++]
    return typeof field === 'number' ? field : 0
  }

  readStr() {
    const field = this.#incoming[this.#next++]
    return typeof field === 'string' ? field : ''
  }

  readJSON<T = unknown>() {
    return this.#incoming[this.#next++] as T
  }
}
