import type { Calls } from './calls.ts'
import type { Moment } from './monotonic.ts'
import type { Callback, Handle } from './types.ts'

interface Timer {
  handle: Handle
  /** First tick in which the timer may fire. */
  tick: number
  /** Elapsed time at which the timer is due, ms. Frame timers get that of the tick in which they fire. */
  due: number
  func: Callback<object>
  obj: object
  form: object
}
interface Interval {
  handle: Handle
  tick: number
  due: number
  ms: number
  func: Callback<object, [number]>
  obj: object
}

/** Timers of all forms, and intervals. They count the page's ticks and the time that passes. */
export class Clock {
  /** Ticks since the start of the page. */
  tick = 0
  #now = 0
  #elapsed = 0
  #handles = 0
  #timers = new Map<Handle, Timer>()
  #intervals = new Map<Handle, Interval>()

  constructor(
    start: Moment,
    readonly calls: Calls,
  ) {
    this.#set(start)
  }

  /** The device's clock: whole ms since 1970. It stands still within a tick, and the player may set it back. */
  get now() {
    return this.#now
  }
  /** Whole ms for measuring waits: this clock only goes forward. */
  get elapsed() {
    return this.#elapsed
  }

  /** Begins a tick at this moment. */
  begin(moment: Moment) {
    this.tick++
    this.#set(moment)
  }
  #set({ now, elapsed }: Moment) {
    this.#now = Math.floor(now)
    this.#elapsed = Math.max(this.#elapsed, Math.floor(elapsed))
  }

  setTimeout(ms: number, func: Callback<object>, obj: object, form: object): Handle {
    return this.#add('setTimeout', 1, this.#elapsed + finite('setTimeout', ms), func, obj, form)
  }

  setFrameout(ticks: number, func: Callback<object>, obj: object, form: object): Handle {
    const wait = Math.max(1, Math.ceil(finite('setFrameout', ticks)))
    return this.#add('setFrameout', wait, Number.NaN, func, obj, form)
  }

  #add(name: string, ticks: number, due: number, func: Callback<object>, obj: object, form: object) {
    callable(name, func)
    const handle = ++this.#handles
    this.#timers.set(handle, { handle, tick: this.tick + ticks, due, func, obj, form })
    return handle
  }

  setInterval(ms: number, func: Callback<object, [number]>, obj: object): Handle {
    callable('setInterval', func)
    const every = Math.max(0, finite('setInterval', ms))
    const handle = ++this.#handles
    this.#intervals.set(handle, {
      handle,
      tick: this.tick + 1,
      due: this.#elapsed + every,
      ms: every,
      func,
      obj,
    })
    return handle
  }

  clear(handle?: Handle | null) {
    if (!handle) return
    this.#timers.delete(handle)
    this.#intervals.delete(handle)
  }

  /** Drops the timers of a form that is removed. */
  clearForm(form: object) {
    for (const timer of this.#timers.values()) if (timer.form === form) this.#timers.delete(timer.handle)
  }

  /** Step 3 of a tick: timers by the moment they were due, then intervals. */
  run() {
    const due: Timer[] = []
    for (const timer of this.#timers.values()) {
      if (timer.tick > this.tick || timer.due > this.#elapsed) continue
      if (Number.isNaN(timer.due)) timer.due = this.#elapsed
      due.push(timer)
    }
    due.sort((a, b) => a.due - b.due || a.handle - b.handle)
    for (const timer of due) {
      if (this.#timers.delete(timer.handle)) this.calls.run('a timer', timer.func, timer.obj)
    }
    for (const interval of [...this.#intervals.values()]) this.#runInterval(interval)
  }

  #runInterval(interval: Interval) {
    const elapsed = this.#elapsed
    if (!this.#intervals.has(interval.handle) || interval.tick > this.tick || interval.due > elapsed) return
    // A long sleep counts as one period.
    interval.due = Math.max(interval.due + interval.ms, elapsed)
    if ((interval.obj as { deadOut?: unknown }).deadOut) this.#intervals.delete(interval.handle)
    else this.calls.run('an interval', interval.func, interval.obj, this.#now)
  }
}

function finite(name: string, value: number) {
  const n = Number(value)
  if (Number.isFinite(n)) return n
  throw new Error(`${name}: ${value} is not a time`)
}

function callable(name: string, func: unknown) {
  if (typeof func !== 'function') throw new Error(`${name}: ${func} is not a function`)
}
