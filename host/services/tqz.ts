/*
 * Builds the `tqz` object of a page by wiring its members to the services passed in.
 * `joinServices` fills in the general members and leaves `System` to `systemOf`, which lays file,
 * web and channel calls over the device's own system functions. Little state lives here: calls go
 * on to the shared services, so that scripts using the same `tqz` see the same clock, store and
 * files.
 */
import { isOwnServer } from './addresses.ts'
import type { Base } from './base.ts'
import type { Channels } from './channel.ts'
import { databasesOn, RecordBuffer } from './databases.ts'
import type { Devices } from './devices.ts'
import { type Files, fileClassesOn } from './files.ts'
import type { Films } from './films.ts'
import { cloneObject, fromJSON, fromSource, toJSON } from './json.ts'
import { md5 } from './md5.ts'
import { TQZRandom } from './random.ts'
import { AudioItem, type Sounds } from './sound.ts'
import type { StoredFile } from './store.ts'
import type { Callback, FontService, System, Tqz } from './types.ts'
import type { Web } from './web.ts'

/** The services that `joinServices` joins. */
interface Parts {
  base: Base
  devices: Devices
  files: Files
  web: Web
  films: Films
  sounds: Sounds
  channels: Channels
  font: FontService
  TQZ3DMatrix: Tqz['TQZ3DMatrix']
  switchApp(address: string): void
  setMultipleTouch(on: 0 | 1): void
  /** Pinyin of Chinese characters. */
  spell(text: string): string
}

/** Joins the services of one page into what its scripts call `tqz`. */
export function joinServices(parts: Parts): Tqz {
  const { base, devices, files, sounds } = parts
  const { clock, log, store } = base

  const tqz: Tqz = {
    System: systemOf(parts),
    App: {
      switchApp: parts.switchApp,
      setUpdateSpeed() {},
      setUIBgColor: color => devices.setBackground(color),
    },
    Audio: sounds,
    Dialogs: devices.Dialogs,
    FileCache: files,
    VideoRecorder: devices.VideoRecorder,
    font: parts.font,

    setInterval: (ms, func, obj) => clock.setInterval(ms, func as () => unknown, obj),
    clearTimeout: handle => clock.clear(handle),
    shellExec(target, args = '') {
      if (/^https?:\/\//.test(target)) return devices.openWindow(target) ? 1 : 0
      const entry =
        target === `${base.properties.AppPath ?? ''}/Pelmoor.app` &&
        /^-e "pool:\/\/(\w+)\.jml"/.exec(args)?.[1]
      return entry && devices.openPage(entry) ? 1 : 0
    },

    // Read through a function, so that each call gets the clock's present value and not the one
    // from when the page was joined.
    now: () => clock.now,
    random: () => base.random(),
    toJSON,
    fromJSON,
    fromSource,
    md5,
    getDateText: ms => new Date(ms).toDateString(),
    // Without a slash `lastIndexOf` gives -1, so the slice starts at 0 and the whole path comes
    // back.
    getFileName: path => path.slice(path.lastIndexOf('/') + 1),
    trap: text => log.trap(text),
    DBOut: text => log.write(text),

    TQZRandom,
    TQZ3DMatrix: parts.TQZ3DMatrix,
    TQZBufDB: databasesOn(store),
    TQZBufDBBufObj: RecordBuffer,
    ...fileClassesOn(files),
    TQZAudioItem: class extends AudioItem {
      /**
       * Scripts create items without arguments, so this subclass supplies the output. It still
       * extends `AudioItem`, which the `instanceof` test in `Sounds.playItemEx` depends on.
       */
      constructor() {
        super(devices.sound)
      }
    },
  }
  // Members the device lacks are left off entirely, so a script's test for them fails as the `?`
  // in `Tqz` promises.
  for (const name of ['AudioRecorder', 'Location', 'PushService', 'Share'] as const) {
    if (devices[name]) Object.assign(tqz, { [name]: devices[name] })
  }
  return tqz
}

function systemOf({ films, base, devices, files, web, channels, setMultipleTouch, spell }: Parts): System {
  /** Hands a file to the player once it is complete, and reports whether that has worked. */
  async function give<T extends object>(
    coming: Promise<StoredFile | null>,
    func?: Callback<T, [ok: 0 | 1]>,
    obj?: T,
  ) {
    const file = await coming
    // A null file skips `giveFile` and counts as 0, so the callback reports a file that never came
    // and one that was not taken alike.
    const taken = file !== null && (await devices.giveFile(file))
    base.calls.later('the end of saving a file', func, obj as T, taken ? 1 : 0)
  }
  // The device's functions come first, so a member named below replaces one of the same name from
  // `devices.system`.
  return {
    ...devices.system,
    getProperty: name => base.properties[name] ?? '',
    setMultipleTouch,
    getSpellString: spell,
    cloneObject,
    // The optional name that scripts may pass is dropped here.
    createDataChannel: () => channels.create(),
    httpGet: (address, headers, func, obj) => web.httpGet(address, headers, func, obj),
    download: (addresses, func, obj) => web.download(addresses, func, obj),
    clearCache: () => files.clearCache(),
    jsGC() {},
    getAbsolutePath: path => path,
    saveFileToTemp: (address, name) => web.saveFileToTemp(address, name),
    saveImageToPhotosAlbum: (path, func, obj) => give(web.complete(path), func, obj),
    saveVideoToPhotosAlbum: (path, func, obj) => give(films.complete(path), func, obj),
  }
}

/** Web pages that may be shown within the game: those of its own servers, and encrypted ones. */
export function mayShow(address: string, server = '') {
  // An https address passes whatever its server; any other, such as a plain http one, depends on
  // `isOwnServer`.
  return address.startsWith('https://') || isOwnServer(address, server)
}
