/*
 * Assembles one page from its platform and carries it from start to end. The constructor wires the
 * services, the HUD, the 3D scenes and the input around one shared `Calls`, then builds the object
 * that scripts know as the page. Answers from the loader come back through `calls.post` before the
 * HUD or the scenes hear of them. Leaving for another page only closes the calls and silences
 * both; freeing the forms, channels and sounds is left to `close`.
 */
import { Events } from './events.ts'
import { createHud } from './hud/index.ts'
import type { FormDesc, Hud, HudForm, Measures } from './hud/types.ts'
import { Input } from './input.ts'
import { TQZ3DMatrix } from './scene/ar/matrix.ts'
import type { ARTracker } from './scene/ar/tracker.ts'
import { createScenes } from './scene/index.ts'
import type { Bones, Scenes } from './scene/types.ts'
import { type Modules, Scripts } from './scripts.ts'
import { pageURL } from './services/addresses.ts'
import type { Base, Properties } from './services/base.ts'
import { Calls } from './services/calls.ts'
import { Channels } from './services/channel.ts'
import { Clock } from './services/clock.ts'
import type { Devices, MakeDevices } from './services/devices.ts'
import { Files } from './services/files.ts'
import { Films } from './services/films.ts'
import type { Log } from './services/log.ts'
import type { Moment } from './services/monotonic.ts'
import { Sounds } from './services/sound.ts'
import type { Spelling } from './services/spelling.ts'
import type { Store } from './services/store.ts'
import { loadFileText } from './services/textFiles.ts'
import { joinServices } from './services/tqz.ts'
import { Web } from './services/web.ts'
import type { Callback, Form, Page, ScriptTable } from './types.ts'

/** Width of the page, in page units. */
export const PAGE_W = 750

/** Loads images and other assets for the HUD and the 3D game, asynchronously. */
export interface Loader {
  picture(address: string, done: (ok: boolean, w: number, h: number) => void): void
  /** Frees the memory of a picture. */
  freePicture?(address: string): void
  /** Loads a mesh, a sprite sheet or a sound. */
  part(address: string, done: (ok: boolean) => void): void
  /**
   * `key` is the HUD's number for the video and goes back to `hud.videoLoaded` with the answer, so
   * several videos can load at once.
   */
  video(key: number, address: string, done: (ok: boolean, frames: number) => void): void
}

/** What a page needs from its environment: the browser or the headless host provides it. */
export interface Platform {
  log: Log
  store: Store
  properties: Properties
  random(): number
  table: ScriptTable
  modules: Modules
  makeDevices: MakeDevices
  loader: Loader
  spelling: Spelling
  measures: Measures
  /**
   * Handed to the scenes as a bare function, like `createARTracker`, so an implementation can't
   * rely on `this` being the platform.
   */
  bones(mesh: string): Bones | null
  /** Whether the server has a newer version of the game. */
  isOutdated?(): boolean
  createARTracker?(): ARTracker
  /** Height of the page in its units. */
  h: number
}

/**
 * The form that each page starts with; `#makePage` adds the size and the page to a copy. The layer
 * with `sort` 2 is the one to which `#addForm` gives the camera and the sunlight.
 */
const BODY: FormDesc = {
  type: '3dform',
  id: 'app-form',
  top_form: 1,
  x: 0,
  y: 0,
  w: '100%',
  h: '100%',
  layers: [
    { name: '3DScene', sort: 2, event: 1 },
    { name: 'base', sort: 0, event: 1 },
    { name: 'dialog', sort: 0, event: 1 },
    { name: 'hoverdlg', sort: 0, event: 1 },
    { name: 'hud', sort: 0, event: 0 },
    { name: 'tip', sort: 0, event: 0 },
  ],
}

/** One page from its start to its end, with all that runs in it. */
export class RunningPage {
  readonly page: Page
  readonly clock: Clock
  readonly calls: Calls
  readonly hud: Hud
  readonly scenes: Scenes
  readonly input: Input
  readonly events: Events
  readonly sounds: Sounds
  readonly devices: Devices
  readonly files: Files
  readonly scripts: Scripts
  readonly channels: Channels
  readonly web: Web
  readonly films: Films
  /** Entry page that a script asked for; this page ends at the next tick. */
  next: string | null = null
  /**
   * Keeps the order in which forms were added; `close` removes them from the newest to the oldest,
   * so the app form goes last.
   */
  #forms = new Set<Form>()
  /**
   * Value of `elapsed` when the page was last hidden. Until the first hiding it is 0, so a first
   * `show(true)` counts from zero.
   */
  #hiddenAt = 0

  /**
   * The order matters: `Calls` comes first because the clock and most services take it, the
   * devices come before the services that use their parts, and the page comes last because
   * `#makePage` reads the finished fields.
   */
  constructor(
    readonly platform: Platform,
    start: Moment,
  ) {
    const { log, store, properties, table, modules, measures, h } = platform
    this.calls = new Calls(log)
    this.clock = new Clock(start, this.calls)
    const random = () => platform.random()
    const base: Base = { calls: this.calls, clock: this.clock, log, store, properties, random }
    // Files and devices need each other. The callback looks up `this.devices` only when it runs,
    // so files can be built first; it must not be called before the next line has finished.
    // Devices without `shrink` give null.
    this.files = new Files(base, (file, w, h) => this.devices.shrink?.(file, w, h) ?? null)
    this.devices = platform.makeDevices(base, this.files)
    this.sounds = new Sounds(this.calls, this.devices.sound)
    this.channels = new Channels(this.calls, this.clock, this.devices.openLink)
    this.web = new Web(base, this.files, this.devices.get)
    this.films = new Films(this.files, this.devices.VideoRecorder)
    this.events = new Events(this.calls)
    this.scripts = new Scripts(table, modules, this.calls, platform.spelling)

    const report = (error: unknown, where: string) => log.error(error, where)
    this.hud = createHud(
      {
        measures,
        load: url => this.#loadPicture(url),
        unload: url => platform.loader.freePicture?.(url),
        startFilm: (box, name, settings) => this.films.start(box, name, settings),
        openVideo: (key, url) =>
          platform.loader.video(key, url, (ok, frames) =>
            this.calls.post(() => this.hud.videoLoaded(key, ok, frames)),
          ),
        playSound: (address, volume) => this.sounds.playHostSound(address, volume),
        // The scenes are created after the HUD, so this must stay a function that reads the field
        // late; `createHud` itself can't call it.
        sceneEffects: () => this.scenes.current()?.getEffects() ?? null,
        report,
        now: () => this.clock.elapsed,
        random,
      },
      PAGE_W,
      h,
    )
    this.scenes = createScenes({
      playSound: (address, volume, loop) => this.sounds.playHostSound(address, volume, loop),
      report,
      load: url =>
        platform.loader.part(url, ok => {
          // The message is logged here because the scenes are told `true` in either case and can't
          // tell a missing file from a loaded one.
          if (!ok) log.trap(`the file "${url}" is missing`)
          // A missing file counts as loaded, so that the game goes on without it.
          this.calls.post(() => this.scenes.loaded(url, true))
        }),
      random,
      bones: platform.bones,
      createARTracker: platform.createARTracker,
      pageW: PAGE_W,
      pageH: h,
    })
    this.input = new Input(this.hud, this.scenes, this.events)
    this.page = this.#makePage(base)
  }

  /**
   * The address enters `web.seen` at once, and only on success. The HUD is told of failures too,
   * with `ok` false, through `calls.post`.
   */
  #loadPicture(url: string) {
    this.platform.loader.picture(url, (ok, w, h) => {
      if (ok) this.web.seen.add(url)
      this.calls.post(() => this.hud.loaded(url, ok, w, h))
    })
  }

  /**
   * The functions below use `page` before its declaration is reached. That works because they run
   * only after it is set, so nothing here may call `execFileCode` or `fetchCode` while `own` is
   * being built.
   */
  #makePage(base: Base): Page {
    const { hud, events, scripts } = this
    const tqz = joinServices({
      films: this.films,
      base,
      devices: this.devices,
      files: this.files,
      web: this.web,
      sounds: this.sounds,
      channels: this.channels,
      font: hud.font,
      TQZ3DMatrix,
      switchApp: address => this.#leaveFor(address),
      setMultipleTouch: on => hud.setMultipleTouch(on),
      spell: this.platform.spelling.spell,
    })
    const own = {
      tqz,
      getW: () => PAGE_W,
      getH: () => this.platform.h,
      appendJSONChild: (desc: FormDesc) => this.#addForm(desc),
      removeChild: (form: Form) => this.#removeForm(form),
      getElementById: (id: string) => hud.findForm(id),
      genPageURL: pageURL,
      genURL: pageURL,
      getCookie: (group: string, key: string) => base.store.read('cookies', group, key) ?? '',
      // Only null and undefined become an empty text: 0 is stored as "0" and false as "false".
      // `getCookie` also gives an empty text for a missing entry, so scripts can't tell the two
      // apart.
      setCookie: (group: string, key: string, value: string) =>
        base.store.write('cookies', group, key, String(value ?? '')),
      // Without an `owner`, the page itself takes that role.
      execFileCode: (address: string, func: Callback<object, never[]>, obj: object, owner?: object) =>
        scripts.exec(address, func as Callback<object>, obj, owner ?? page, page),
      fetchCode: (address: string, func: Callback<object, never[]>, obj: object) =>
        scripts.fetchThen(address, page, error =>
          this.calls.run(
            `the end of fetching "${address}"`,
            func as Callback<object, [string | null]>,
            obj,
            error,
          ),
        ),
      hasCode: (address: string) => scripts.has(address),
      isOutdated: () => this.platform.isOutdated?.() ?? false,
      loadFileText: (path: string) => loadFileText(base, this.files, path),
      keepFileText: (name: string, text: string) => this.files.keepText(name, text),
      addEvent: events.add.bind(events),
      removeEvent: events.remove.bind(events),
      /** Keeps the page out of JSON. */
      toJSON: () => undefined,
    }
    // Scripts add all other members of `Page`, which they declare beside their classes.
    const page = own as unknown as Page
    // The form's description carries the page, so the page object must exist first. `page.form` is
    // set only after `#addForm` returns and is still undefined while the HUD builds the form.
    Object.assign(page, { form: this.#addForm({ ...BODY, hud_size: [PAGE_W, this.platform.h, 0], page }) })
    return page
  }

  #addForm(desc: FormDesc): Form {
    const { clock, scenes, hud } = this
    const form: HudForm = hud.addForm(desc)
    // A description without layers gives -1, like one without a scene layer. In `BODY` the scene
    // layer has index 0, so the test below has to be `>= 0`.
    const scene = desc.layers?.findIndex(layer => layer.sort === 2) ?? -1
    if (scene >= 0)
      Object.assign(form.getLayerById(scene), {
        getCamera: () => scenes.camera,
        getSunLight: () => scenes.light,
      })
    // `Object.assign` extends the HUD's own form, so `whole` and `form` are one object. The timers
    // are registered under it, and `#removeForm` passes the same object to `clearForm`.
    const whole: Form = Object.assign(form, {
      setTimeout: (ms: number, func: Callback<never>, obj: object) =>
        clock.setTimeout(ms, func as Callback<object>, obj, form),
      setFrameout: (ticks: number, func: Callback<never>, obj: object) =>
        clock.setFrameout(ticks, func as Callback<object>, obj, form),
      clearTimeout: clock.clear.bind(clock),
      createGame: () => scenes.createGame(),
      freeGame: scenes.freeGame.bind(scenes),
    }) as HudForm as Form
    this.#forms.add(whole)
    return whole
  }

  #removeForm(form: Form) {
    // `delete` answers false for a form that is unknown or already removed, so a second removal
    // does nothing.
    if (!this.#forms.delete(form)) return
    this.clock.clearForm(form)
    this.hud.removeForm(form)
  }

  /** Runs the entry script, whose code has been fetched. Errors are reported, and startup goes on. */
  start(entry: string) {
    const { page, scripts, calls } = this
    const failures: [string, string][] = []
    // Logs an error at once but keeps it for later, because the page's `OnPageLoadError` may be
    // set only by the code that is still to run.
    const attempt = (address: string, run: () => void) => {
      try {
        run()
      } catch (error) {
        calls.log.error(error, `the start, at ${address}`)
        failures.push([address, error instanceof Error ? error.message : String(error)])
      }
    }
    const script = scripts.modules.get(entry)
    // Imports run in their listed order, before the entry's own function. One that throws doesn't
    // stop those after it.
    for (const part of script?.imports?.(page) ?? [])
      attempt(typeof part === 'string' ? part : part.name, () => scripts.runPart(part, page, page))
    attempt(entry, () => {
      // Thrown inside `attempt`, so an entry without code is reported in the same way as one that
      // fails.
      if (!script) throw new Error(`the code of "${entry}" has not been fetched`)
      script.default?.(page, page)
    })
    // If one import fails, the entry still runs, then `OnPageLoadError` gets that address and
    // message, and `init` follows.
    for (const [address, message] of failures)
      calls.run('OnPageLoadError', page.OnPageLoadError, page, address, message)
    calls.run('the start of the page', page.init, page)
  }

  /**
   * Leaves this page for another one. The calling function runs to its end, but no callback reaches the scripts after
   * that.
   */
  #leaveFor(address: string) {
    // The first address wins: later calls during the same function don't change it. Closing the
    // calls also makes `Input.deliver` skip the events left in its batch.
    this.next ??= address
    this.calls.close()
    this.hud.silence()
    this.scenes.silence()
  }

  /** Called when the page becomes visible or hidden. */
  show(on: boolean, { elapsed }: Moment) {
    const hidden = Math.round(elapsed - this.#hiddenAt)
    // Written before `appevent` is posted, so a handler that reads this cookie finds the new
    // value. Hidden at 4000.2 and shown at 9000.6, it is "5000".
    if (on) this.platform.store.write('cookies', 'AppEvent', 'InactiveTime', String(hidden))
    else this.#hiddenAt = elapsed
    this.sounds.suspendMusic(!on)
    this.calls.post(() => this.events.emit('appevent', 1, on))
    if (on) this.retry()
  }
  /** Called when the network may be back, so that scripts try again. */
  retry() {
    this.calls.post(() => this.events.emit('retry'))
  }

  /** Frees everything; `OnFree` of the items still runs. */
  close() {
    // Works on a copy, because `#removeForm` deletes from the set. Forms go before the channels
    // and sounds are closed, so hooks that run during the removal still find them there.
    for (const form of [...this.#forms].reverse()) this.#removeForm(form)
    this.calls.close()
    this.channels.closeAll()
    this.sounds.stopAll()
  }
}
