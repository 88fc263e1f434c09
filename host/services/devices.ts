import type { Base } from './base.ts'
import type { OpenLink } from './channel.ts'
import type { Files, Shrink } from './files.ts'
import type { VideoRecorder } from './films.ts'
import type { SoundOutput } from './sound.ts'
import type { StoredFile } from './store.ts'
import type { AudioRecorder, Dialogs, LocationService, PushService, Share, System } from './types.ts'
import type { Get } from './web.ts'

/** What differs between a browser and a test. Missing members are missing in the game's `tqz` too. */
export interface Devices {
  sound: SoundOutput
  openLink: OpenLink
  get: Get
  /** Members of `tqz.System` that need the machine. */
  system: Pick<
    System,
    'getAccelerometer' | 'hideSplashScreen' | 'setAutoLockScreen' | 'vibra' | 'setPasteboardValue'
  >
  setBackground(color: readonly number[]): void
  /** Opens a web address in a window of its own. */
  openWindow(url: string): boolean
  /** Opens the game once more in a second window, on this entry page. */
  openPage(entry: string): boolean
  /** Hands a file to the player; true once the machine has taken it. */
  giveFile(file: StoredFile): Promise<boolean>
  shrink?: Shrink
  Dialogs: Dialogs
  AudioRecorder?: AudioRecorder
  Location?: LocationService
  PushService?: PushService
  Share?: Share
  VideoRecorder?: VideoRecorder
}

/** Makes the devices of a page. */
export type MakeDevices = (base: Base, files: Files) => Devices
