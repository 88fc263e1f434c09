/*
 * Puts together what the services need from a real browser: windows, dialogs, recording, location,
 * notices and sharing. Much of it comes from the neighbouring modules; the small parts are made
 * here. Abilities that the browser lacks are left out of the result or do nothing, so callers can
 * test for them.
 */
import { accelerometer } from './accelerometer.browser.ts'
import type { Base } from './base.ts'
import type { Devices } from './devices.ts'
import { browserDialogs, download } from './dialogs.browser.ts'
import type { Files } from './files.ts'
import { browserVideoRecorder, type FilmSources } from './films.browser.ts'
import { browserLocation } from './location.browser.ts'
import { get, openLink } from './network.browser.ts'
import { browserNotices } from './notices.browser.ts'
import { PickedPictures } from './pictures.browser.ts'
import { browserRecorder } from './recorder.browser.ts'
import type { BrowserSound } from './sound.browser.ts'
import type { StoredFile } from './store.ts'
import type { Share, System } from './types.ts'

/** The browser's side of all services. */
export function browserDevices(
  base: Base,
  files: Files,
  sound: BrowserSound,
  camera: Promise<boolean>,
  hideSplash: () => void,
  filmPictures: FilmSources['pictures'],
  /** Settles once the storage is on disk. */
  saved: () => Promise<void>,
): Devices {
  // One object for both `shrink` and the dialogs.
  const pictures = new PickedPictures(files)
  return {
    sound,
    openLink,
    get,
    shrink: pictures.shrink,
    system: {
      hideSplashScreen: hideSplash,
      // Milliseconds: 30 for kind 1, otherwise 15.
      vibra: kind => navigator.vibrate?.(kind === 1 ? 30 : 15),
      getAccelerometer: accelerometer(),
      ...extras(),
    },
    setBackground([r = 0, g = 0, b = 0]) {
      // Parts go from 0 to 1: [1, 0.5, 0] becomes "rgb(255 128 0)", as 127.5 is rounded up.
      document.body.style.background = `rgb(${[r, g, b].map(part => Math.round(part * 255)).join(' ')})`
    },
    openWindow(url) {
      const opened = blankWindow()
      opened?.location.replace(url)
      return !!opened
    },
    openPage(entry) {
      const url = new URL(location.href)
      url.searchParams.set('page', entry)
      // The window must open within the click; the game in it must find what this one has just stored.
      const opened = blankWindow()
      if (opened) void saved().then(() => opened.location.replace(url))
      // True tells that the window is open, not that the page in it has begun to load.
      return !!opened
    },
    async giveFile(file) {
      const blob = blobOf(file)
      download(blob, blob.name)
      return true
    },
    Dialogs: browserDialogs(base, files, pictures, camera),
    AudioRecorder: browserRecorder(base, files),
    Location: browserLocation(base.calls),
    PushService: browserNotices(base),
    Share: shareOf(base, files),
    VideoRecorder: browserVideoRecorder({ pictures: filmPictures, sound: () => sound.listen() }),
  }
}

/** A window that cannot reach this one; null when the browser blocks it. */
function blankWindow() {
  const opened = window.open('', '_blank')
  // Cut by hand, because window.open() with "noopener" returns null, which would look like a
  // blocked window.
  if (opened) opened.opener = null
  return opened
}

/** The game names its films ".mp4". One that the browser has written as WebM gets that ending. */
const blobOf = ({ bytes, name, type }: StoredFile) =>
  new File([bytes], type === 'video/webm' ? name.replace(/mp4$/, 'webm') : name, { type })

/** Members of `tqz.System` that are missing where the browser cannot do it. */
function extras(): Pick<System, 'setAutoLockScreen' | 'setPasteboardValue'> {
  const { clipboard, wakeLock } = navigator as Partial<Navigator>
  // What the game wants; `lock` is what the browser has granted. They differ while a request is
  // under way or the page is hidden.
  let awake = false
  let lock: WakeLockSentinel | null = null
  const hold = async () => {
    if (!awake || document.hidden || !wakeLock) return
    lock = await wakeLock.request('screen').catch(() => null)
    // The game may have let the screen lock again during the request; the lock that arrives late
    // is then given back.
    if (!awake) lock?.release()
  }
  // Browsers release the lock when a page is hidden, so it is requested again when the page
  // returns.
  if (wakeLock) document.addEventListener('visibilitychange', hold)
  return {
    ...(wakeLock && {
      setAutoLockScreen(on: 0 | 1) {
        // The argument is about locking: 0 keeps the screen on, 1 lets it go dark.
        awake = !on
        if (awake) hold()
        else lock?.release()
      },
    }),
    ...(clipboard && {
      setPasteboardValue: (text: string) => void clipboard.writeText(text).catch(() => {}),
    }),
  }
}

function shareOf({ calls }: Base, files: Files): Share | undefined {
  // canShare() wants an actual file to judge, so a tiny JPEG is made for the question.
  const probe = new File([''], 'a.jpg', { type: 'image/jpeg' })
  if (!navigator.canShare?.({ files: [probe] })) return undefined
  return {
    file(path, func, obj) {
      const file = files.find(path)
      // Calls share() without waiting for anything first, since browsers allow it only shortly
      // after a touch or click. A file that is not found takes the path of a cancelled share, and
      // the callback gets 0.
      const shared = file ? navigator.share({ files: [blobOf(file)] }) : Promise.reject()
      shared.then(
        () => calls.later('the end of sharing', func, obj, 1),
        () => calls.later('the end of sharing', func, obj, 0),
      )
    },
  }
}
