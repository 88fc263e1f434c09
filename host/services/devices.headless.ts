/*
 * Stands in for the device in tests without a browser. What the game asks is noted in a
 * `FakeDevice`, and the answers are taken from its lists, which a test fills beforehand. Callbacks
 * go through the queue or the page's clock, so they come in a later tick as with a real device,
 * while confirm() and prompt() answer at once. Pictures, clips and films are made up, but have
 * plausible sizes and types.
 */
import type { Base } from './base.ts'
import type { OpenLink } from './channel.ts'
import type { Devices } from './devices.ts'
import type { Files } from './files.ts'
import { silentOutput } from './sound.headless.ts'
import { saveDialog } from './textFiles.ts'
import type { AudioRecorder, Callback, Dialogs, FileRecord, LocalNotice, PickedDate } from './types.ts'
import { VOICE_RATE, waveFile } from './wave.ts'
import type { Get } from './web.ts'

/** Answers of a test to the dialogs that the game opens, in order; with none left they are cancelled. */
interface Answers {
  confirm: boolean[]
  prompt: string[]
  pickDate: (PickedDate | null)[]
  /** Pictures are records with a size and no pixels. */
  choosePhoto: (PictureSize | null)[]
  takePhoto: (PictureSize | null)[]
  /** A record with `text` is a text from disk; one without it is a text that the device has kept. */
  openFile: (PictureSize | { name: string; text?: string } | null)[]
  /** Names that the player gives to the files. */
  saveToFile: string[]
}
interface PictureSize {
  /** A real picture file, for tests that upload it. */
  bytes?: Uint8Array<ArrayBuffer>
  /**
   * Size before the picture is fitted into the limits that the game passes.
   */
  w: number
  h: number
}

/** The fake device of a headless test: what the game asked of it, and what it answers. */
export interface FakeDevice {
  answers: Answers
  /** Every dialog that was opened. */
  dialogs: { name: string; args: unknown[] }[]
  /** [latitude, longitude] that the next query gets. */
  position: readonly [number, number] | 'refused' | null
  /** Set `refuse` to 1 for a microphone that is not available. */
  recorder: { refuse: 0 | 1 }
  /** All else that the game asked of the device. */
  device: { name: string; args: unknown[] }[]
}

/**
 * Builds new lists at each call, so that tests do not share answers or notes.
 */
export const newFakeDevice = (): FakeDevice => ({
  answers: {
    confirm: [],
    prompt: [],
    pickDate: [],
    choosePhoto: [],
    takePhoto: [],
    openFile: [],
    saveToFile: [],
  },
  dialogs: [],
  position: null,
  recorder: { refuse: 0 },
  device: [],
})

/** Folder of the package's files, seen from the project's folder. */
export const PACKAGE_FOLDER = 'public/pool'

export function headlessDevices(base: Base, files: Files, stage: FakeDevice, openLink: OpenLink, get: Get) {
  // Makes a function that does nothing but note its name and arguments in `stage.device`.
  const recorded =
    (name: string) =>
    (...args: unknown[]) => {
      stage.device.push({ name, args })
    }
  const sound = silentOutput(base.clock, files, PACKAGE_FOLDER)
  // The wider type keeps the members of the silent output visible to tests, beyond those that
  // `Devices` promises.
  const devices: Devices & { sound: typeof sound } = {
    sound,
    openLink,
    get,
    system: {
      getAccelerometer: () => [0, 0, 0],
      hideSplashScreen: recorded('hideSplashScreen'),
      setAutoLockScreen: recorded('setAutoLockScreen'),
      vibra: recorded('vibra'),
      setPasteboardValue: recorded('setPasteboardValue'),
    },
    setBackground: recorded('setUIBgColor'),
    openPage: entry => {
      recorded('openPage')(entry)
      return true
    },
    openWindow: url => {
      recorded('openWindow')(url)
      return true
    },
    giveFile: async file => {
      // Notes the name alone, not the contents.
      recorded('giveFile')(file.name)
      return true
    },
    Dialogs: dialogsOf(base, files, stage),
    AudioRecorder: recorderOf(base, files, stage),
    Location: locationOf(base, stage),
    PushService: noticesOf(base, recorded),
    // Films are files of one byte.
    VideoRecorder: () => ({
      pause() {},
      resume() {},
      finish: async () => ({ bytes: new Uint8Array(1), type: 'video/mp4' }),
    }),
    Share: {
      file(path, func, obj) {
        recorded('share')(path)
        // Reports success without looking the path up, so a test does not need a real file.
        base.calls.later('the end of sharing', func, obj, 1)
      },
    },
  }
  return devices
}

function dialogsOf(base: Base, files: Files, stage: FakeDevice): Dialogs {
  const { calls } = base
  const opened = (name: string, args: unknown[]) => {
    stage.dialogs.push({ name, args })
  }
  const picture =
    (name: 'choosePhoto' | 'takePhoto') =>
    <T extends object>(func: Callback<T, [FileRecord | null]>, obj: T, maxW: number, maxH: number) => {
      opened(name, [maxW, maxH])
      // An empty list shifts out undefined, which pictureOf() turns into null: the callback is
      // then told of a cancelled dialog.
      calls.later('a dialog', func, obj, pictureOf(files, stage.answers[name].shift(), maxW, maxH))
    }
  return {
    alert: (...args) => opened('alert', args),
    confirm(text) {
      opened('confirm', [text])
      return stage.answers.confirm.shift() ?? false
    },
    prompt(text) {
      opened('prompt', [text])
      return stage.answers.prompt.shift() ?? ''
    },
    pickDate(title, year, month, day, maxYear, maxMonth, maxDay, func, obj) {
      opened('pickDate', [title, year, month, day, maxYear, maxMonth, maxDay])
      const date = stage.answers.pickDate.shift()
      // Unlike with the pictures, a cancelled date dialog does not call back at all.
      if (date) calls.later('a dialog', func, obj, date)
    },
    choosePhoto: picture('choosePhoto'),
    takePhoto: picture('takePhoto'),
    openFile(title, patterns, func, obj) {
      opened('openFile', [title, patterns])
      const size = stage.answers.openFile.shift()
      // `name` tells texts from pictures, and null or undefined goes on to the picture branch as a
      // cancelled dialog.
      if (size && 'name' in size) {
        const { name, text } = size
        const stored = { value: name, filename: name }
        // A text that the device has kept is returned as a bare record; one from disk is first
        // added to the files.
        calls.later('a dialog', func, obj, text === undefined ? stored : files.addPicked(name, text))
        return
      }
      // Infinite limits leave the picture at its own size.
      calls.later(
        'a dialog',
        func,
        obj,
        pictureOf(files, size, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY),
      )
    },
    saveToFile: saveDialog(
      base,
      files,
      (start, answer) => {
        opened('saveToFile', [start])
        const name = stage.answers.saveToFile.shift()
        // Without a name, or with an empty one, the dialog counts as cancelled and `answer` is not
        // called.
        if (name) answer(name)
      },
      (...args) => stage.device.push({ name: 'saveText', args }),
    ),
    openWebDialog: address => opened('openWebDialog', [address]),
  }
}

function pictureOf(files: Files, size: PictureSize | null | undefined, maxW: number, maxH: number) {
  if (!size) return null
  // The 1 keeps small pictures from growing. 4000 x 3000 within 1000 x 1000 gives the smaller of
  // 0.25 and 0.33, so 1000 x 750.
  const share = Math.min(1, maxW / size.w, maxH / size.h)
  const [w, h] = [Math.round(size.w * share), Math.round(size.h * share)]
  // Without real bytes the file gets one zero byte for 8 pixels: 1000 x 750 makes 93,750 bytes.
  // Real bytes are kept as they are, even if `w` and `h` have been reduced.
  return files.add({
    kind: 'pic',
    ending: 'jpg',
    type: 'image/jpeg',
    bytes: size.bytes ?? new Uint8Array((w * h) >> 3),
    w,
    h,
  })
}

/** Clips last as long as the time between start and stop, and are silent. */
function recorderOf({ calls, clock }: Base, files: Files, stage: FakeDevice): AudioRecorder {
  // Start of the clip in elapsed ms; null while nothing is being recorded.
  let since: number | null = null
  const recorder: AudioRecorder = {
    start() {
      // A second start() reports 0 and leaves the running clip alone.
      if (since !== null || stage.recorder.refuse) report(0)
      else since = clock.elapsed
    },
    stop() {
      if (since === null) return
      // Half a second gives half of VOICE_RATE samples; a fraction is cut off by the array. New
      // samples are zero, hence the silence.
      const samples = new Int16Array(((clock.elapsed - since) * VOICE_RATE) / 1000)
      since = null
      report(1, files.add({ kind: 'voice', ending: 'wav', type: 'audio/wav', bytes: waveFile(samples) }))
    },
  }
  const report = (status: 0 | 1, file?: FileRecord) =>
    calls.post(() => calls.run('a recording', recorder.onRecordDone, recorder, status, file))
  return recorder
}

function locationOf({ calls }: Base, stage: FakeDevice) {
  // Counts the calls of stop(). A query remembers the count at its start, and a different one at
  // delivery means that it was stopped meanwhile.
  let stops = 0
  const location: NonNullable<Devices['Location']> = {
    latitude: 0,
    longitude: 0,
    altitude: 0,
    start() {
      const { position } = stage
      // null has the type "object" too, so the second half is needed to let it through as not
      // found.
      const found = typeof position === 'object' && position
      if (found) [location.latitude, location.longitude] = found
      // 1 for a position, -1 for a refusal, -2 when there is none. The coordinates are already set
      // by then, before the callback hears of them.
      const status = found ? 1 : position === 'refused' ? -1 : -2
      const since = stops
      calls.post(() => {
        if (since !== stops) return
        calls.run('a position', location.callback, location.callbackObj ?? location, status)
      })
    },
    stop() {
      stops++
    },
  }
  return location
}

function noticesOf({ calls, clock }: Base, recorded: (name: string) => (...args: unknown[]) => void) {
  let trace: ((notice: LocalNotice) => void) | null = null
  const handles = new Map<string, number>()
  // Used for replacing a notice as well, where no `cancelLocal` may appear in the notes. For an
  // unknown key the clock gets undefined and does nothing.
  const cancelLocal = (key: string) => clock.clear(handles.get(key))
  const service: NonNullable<Devices['PushService']> = {
    registerRemote: recorded('registerRemote'),
    getRemoteToken: () => '',
    setBadge: recorded('setBadge'),
    scheduleLocal(notice) {
      recorded('scheduleLocal')(notice)
      // One notice for each key: scheduling it again moves it instead of adding a second.
      cancelLocal(notice.todokey)
      // Reads `trace` when the notice is due, so startTrace() may come after scheduling. With no
      // trace by then the notice is lost.
      const due = () => trace?.(notice)
      // `interval` is in seconds: 2 is due after 2000 ms. The service is the form of the timer, so
      // removing a form of the game does not drop the notice.
      handles.set(notice.todokey, clock.setTimeout(notice.interval * 1000, due, service, service))
    },
    cancelLocal(key) {
      recorded('cancelLocal')(key)
      cancelLocal(key)
    },
    cancelLocals: keys => {
      // Goes through the public method, so that each key is noted separately.
      for (const key of keys) service.cancelLocal(key)
    },
    startTrace(func, obj) {
      // Replaces the former listener; a notice goes to the latest one alone.
      trace = notice => calls.run('a notice', func, obj, notice)
    },
  }
  return service
}
