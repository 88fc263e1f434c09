import { createHeadless, type Headless } from '#host/headless.ts'
import { PAGE_W } from '#host/page.ts'
import { TQZRandom } from '#host/services/random.ts'
import { testServer } from '#pool/data/fixture.ts'
import { scripts } from '#pool/scripts.ts'
import { md5 } from '#server/secrets.ts'
import { type Control, controlsOf, placeOf } from './controls.ts'
import { faultsOf } from './faults.ts'
import { LeakDetector } from './leaks.ts'

export interface Visitor {
  language: 'CN' | 'TW' | 'EN'
  /** "offline" has no server. */
  account: 'guest' | 'member' | 'offline'
  seed: number
}

const ESCAPE = 27
const PAGE_H = 1334
/** Ticks in which a screen or dialog has come or gone. */
const SETTLE = 36
/** The longest wait of the game, an upload, has ended by then; ms. */
const LONGEST_WAIT = 70_000
/** Presses and taps within which the first menu must be back. */
const WAY_HOME = 300

/** Uses the whole game by touches alone, and notes what is wrong. */
export class Walker {
  /** Each fault once, with the steps that led to it. */
  readonly faults = new Map<string, string>()
  readonly places = new Set<string>()
  /** Of each control that has been used: steps by way of it to one that has not. */
  readonly #distances = new Map<string, number>()
  readonly #steps: string[] = []
  readonly #random: TQZRandom
  readonly #leaks = new LeakDetector()
  #blockedSince: number

  private constructor(
    readonly h: Headless,
    readonly server: Awaited<ReturnType<typeof testServer>> | null,
    seed: number,
  ) {
    this.#random = new TQZRandom(seed)
    this.#blockedSince = h.tqz.now()
  }

  static async start({ language, account, seed }: Visitor) {
    const server = account === 'offline' ? null : await testServer()
    const properties = { Language: language }
    const h = await createHeadless({ scripts, properties, seed, height: PAGE_H, ...(server && { server }) })
    server?.pages.push(h)
    const walker = new Walker(h, server, seed)
    await walker.#wait(300)
    if (account === 'member') await walker.#register()
    return walker
  }

  close() {
    this.h.running.close()
    return this.server?.close()
  }

  async #register() {
    const account = {
      userName: 'Walker',
      gender: 'F',
      birthday: '',
      pswdMD5: md5('pot8'),
      inviteCode: '',
    } as const
    this.h.page.appEnv.data.main.ask('GuestReg', account, 10, () => {}, this)
    await this.#wait(30)
    this.h.restart()
    await this.#wait(300)
  }

  /** Uses a control that is new to it, or else the one that it believes to be fewest steps from a new one. */
  async explore() {
    const choices = this.#choices()
    const least = Math.min(...choices.map(one => this.#distance(one)))
    const control = this.#pick(choices.filter(one => this.#distance(one) === least))
    await this.#step(control.name, SETTLE, () => this.#use(control))
    const onward = Math.min(...this.#choices().map(one => this.#distance(one)))
    this.#distances.set(control.name, Math.max(least, onward) + 1)
  }
  #choices(): Control[] {
    return [...controlsOf(this.h), { name: `${placeOf(this.h)} back`, x: 0, y: 0, kind: 'back' }]
  }
  #distance({ name }: Control) {
    return this.#distances.get(name) ?? 0
  }

  /** Taps, drags or goes back at random, often before the last screen has come to rest. */
  async stumble() {
    const point = () => [this.#below(PAGE_W), this.#below(PAGE_H)] as const
    const ticks = this.#pick([1, 3, 8, 20, 60, 150])
    const chance = this.#below(20)
    const control = this.#pick<Control | undefined>(controlsOf(this.h))
    if (control && chance < 9) await this.#step(control.name, ticks, () => this.#use(control))
    else if (chance < 11) await this.#step('tap', ticks, () => this.h.tap(...point()))
    else if (chance < 15) await this.#step('drag', ticks, () => this.#drag(point(), point()))
    else if (chance < 19) await this.#step('pull', ticks, () => this.#drag([375, 900], [375, 1250]))
    else await this.#step('back', ticks, () => this.h.key(ESCAPE))
  }

  /** Back to the first menu, as a player would go: by the back key, and by whatever a dialog offers. */
  async goHome() {
    const isHome = () => placeOf(this.h) === 'uiMainDock' && !this.h.page.appEnv.uiPoolStart?.curSubUI
    for (let i = 0; i < WAY_HOME && !isHome(); i++) {
      if (i % 2 || this.h.page.appEnv.curPmt) await this.explore()
      else await this.#step('back', SETTLE, () => this.h.key(ESCAPE))
    }
    if (!isHome()) this.#note('no way home')
  }

  /** At home, memory is where it was at the start. */
  async checkMemory() {
    await this.#wait(SETTLE)
    for (const fault of await this.#leaks.faults()) this.#note(fault)
  }

  #use({ x, y, kind }: Control) {
    if (kind === 'back') return this.h.key(ESCAPE)
    if (kind === 'tap') return this.h.tap(x, y)
    // Two in three go on, so that a list is seen to its end.
    const way = this.#below(3) ? -500 : 500
    this.#drag([x, y], this.#below(3) ? [x, y + way] : [x + way, y])
  }

  #drag([x, y]: readonly number[], [toX, toY]: readonly number[]) {
    const shares = Array.from({ length: 21 }, (_, i) => Math.min(1, i / 14))
    this.h.drag(...shares.map(share => [x + (toX - x) * share, y + (toY - y) * share] as const))
  }

  async #step(name: string, ticks: number, act: () => void) {
    this.#steps.push(name.replace(/\/\d+/g, ''))
    if (this.#steps.length > 8) this.#steps.shift()
    this.#guard(act)
    await this.#wait(ticks)
    this.#guard(() => this.#inspect())
  }

  #inspect() {
    const { h } = this
    this.places.add(placeOf(h))
    const screen = h.page.appEnv.getTopAppUI()
    if (screen) this.#leaks.watch(screen)
    for (const fault of faultsOf(h, !!this.server)) this.#note(fault)
    const now = h.tqz.now()
    if (h.page.appEnv.curPmt !== h.page.appEnv.dlgWait && controlsOf(h).length) this.#blockedSince = now
    // The first lesson shows no control: the back key is its way out.
    if (now - this.#blockedSince > LONGEST_WAIT / 2 && !h.page.appEnv.curPmt) h.key(ESCAPE)
    if (now - this.#blockedSince < LONGEST_WAIT) return
    this.#note('nothing to tap')
    this.#blockedSince = now
    h.restart()
  }

  /** The game's clock stands while the server owes an answer, so that a slow machine causes no timeout. */
  async #wait(ticks: number) {
    for (let left = ticks; left > 0; left -= 6) {
      this.#guard(() => this.h.tick(Math.min(left, 6)))
      const deadline = performance.now() + 10_000
      do await new Promise(done => setImmediate(done))
      while (this.h.net.isWaiting && performance.now() < deadline)
    }
  }

  #guard(work: () => void) {
    try {
      work()
    } catch (error) {
      this.#note(error instanceof Error ? String(error.stack?.split('\n', 4).join('\n')) : String(error))
    }
  }

  #note(fault: string) {
    if (!this.faults.has(fault))
      this.faults.set(fault, [...this.#steps, `at ${placeOf(this.h)}`].join('\n  '))
  }

  #below(n: number) {
    return (this.#random.getValue() >> 4) % n
  }
  #pick<T>(list: readonly T[]) {
    return list[this.#below(list.length || 1)]
  }
}
