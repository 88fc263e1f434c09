import type { VideoRecorder } from './films.ts'
/**
 * What the game reaches through `page.tqz`, beside the interface and the 3D game.
 *
 * Callbacks are a function and the object it runs on. They come one at a time, never inside the call that asked
 * for them, and not at all once that object's `deadOut` is set. Members with `?` are missing where the machine
 * cannot do it: test for them.
 */

/** A callback: runs with the object that follows it as `this`. */
export type Callback<T, A extends unknown[] = []> = (this: T, ...args: A) => unknown
/** Handle of a timer, for `clearTimeout`; 0 is none. */
export type Handle = number
type Flag = 0 | 1

export interface Tqz {
  readonly System: System
  readonly App: App
  readonly Audio: Audio
  readonly Dialogs: Dialogs
  readonly FileCache: FileCache
  readonly font: FontService
  AudioRecorder?: AudioRecorder
  Location?: LocationService
  PushService?: PushService
  Share?: Share
  /** Missing where the browser cannot record. */
  readonly VideoRecorder?: VideoRecorder

  /** Calls `func` every `ms`; with 0 in each tick. `clearTimeout` ends it. */
  setInterval<T extends object>(ms: number, func: Callback<T, [now: number]>, obj: T): Handle
  clearTimeout(handle?: Handle | null): void
  /** Opens a web address in a new window: 1 when something was opened. */
  shellExec(target: string, args?: string): Flag

  /** The device's clock, ms since 1970. */
  now(): number
  /** A random number from 0 up to 1, without a seed. */
  random(): number
  toJSON(value: unknown): string
  /** Reads JSON; undefined when the text is not JSON. */
  fromJSON<T = unknown>(text: string): T | undefined
  /** Like `fromJSON`, but for layout files: it also reads comments, bare keys, trailing commas and `Math.PI`. */
  fromSource<T = unknown>(text: string): T | undefined
  /** MD5 of a text, as 32 lower-case hex digits; "" for "". */
  md5(text: string): string
  /** Local date as "Wed Jan 05 2022". */
  getDateText(ms: number): string
  getFileName(path: string): string
  /** Reports an unexpected state, and returns. */
  trap(text?: string): void
  /** Writes a debug line. Never tokens, digests or positions. */
  DBOut(text: string): void

  readonly TQZRandom: new (seed: number | string) => TQZRandom
  readonly TQZ3DMatrix: new () => TQZ3DMatrix
  readonly TQZBufDB: TQZBufDBClass
  readonly TQZBufDBBufObj: new () => TQZBufDBBufObj
  readonly TQZDataBuf: new () => TQZDataBuf
  readonly TQZFileObj: new (file: FileRecord | string) => TQZFileObj
  readonly TQZFileObjImage: new (file: FileRecord | string) => TQZFileObjImage
  readonly TQZAudioItem: new () => TQZAudioItem
}

// ------------------------------------------------------------------------------------------ system and app

export interface System {
  /** A property of the game or the machine, "" when there is none. It stays the same for the life of the page. */
  getProperty(name: PropertyName): string
  hideSplashScreen(): void
  /** Acceleration in g, with gravity, along the device's axes; zeros without a sensor. */
  getAccelerometer(): number[]
  /** 0 keeps the screen awake, 1 lets it turn off again. */
  setAutoLockScreen?(on: Flag): void
  /** 0: only the first finger counts. */
  setMultipleTouch(on: Flag): void
  /** One short buzz: 1 30 ms, 2 15 ms. */
  vibra(kind: 1 | 2): void
  setPasteboardValue?(text: string): void
  /** Sort key: each Chinese character becomes its pinyin. */
  getSpellString(text: string): string
  /** Copies records and lists in depth; functions and host objects stay as they are. */
  cloneObject<T>(record: T): T
  createDataChannel(name?: string): DataChannel
  /** Asks one of the game's own servers. */
  httpGet<T extends object>(
    address: string,
    headers: Readonly<Record<string, string>> | null,
    func: Callback<T, [request: HttpRequest]>,
    obj: T,
  ): HttpRequest
  /** Loads files one after the other, and calls `func` for each. Status 0 is a success. */
  download<T extends object>(
    addresses: readonly string[],
    func: Callback<T, [status: number, address: string]>,
    obj: T,
  ): Download
  clearCache(which: '*'): void
  jsGC(): void
  getAbsolutePath(path: string): string
  /** Keeps a file that was loaded in this session as "temp://" + name: 1 when there is such a file. */
  saveFileToTemp(address: string, name: string): Flag
  /** Hands the file to the player; 1 once the browser has taken it. */
  saveVideoToPhotosAlbum<T extends object>(path: string, func?: Callback<T, [ok: Flag]>, obj?: T): void
  saveImageToPhotosAlbum<T extends object>(path: string, func?: Callback<T, [ok: Flag]>, obj?: T): void
}

export type PropertyName =
  | 'Language'
  | 'DeviceType'
  | 'DeviceSpeed'
  | 'SUPPORT_CUBEMAP'
  | 'ARKit'
  | 'CPUInfo'
  | 'Kestrom'
  | 'SnkMode'
  | 'Match'
  | 'UITopGap'
  | 'UIBottomGap'
  | 'ScreenKeyboard'
  | 'AppVersion'
  | 'AppName_CN'
  | 'AppName_EN'
  | 'AppName_TW'
  | 'ChannelID'
  | 'ChannelType'
  | 'DesktopType'
  | 'DeviceModel'
  | 'DeviceDPI'
  | 'DeviceID'
  | 'AppUDID'
  | 'OpenUDID'
  | 'AppPath'
  | 'DocPath'
  | 'EntryURL'
  | 'Server'
  | 'IMEI'
  | 'IDFA'
  | 'AppleId'
  | 'Identifier'
  | 'FBAppLink'
  | 'ErrorReporterURL'

interface App {
  /** Ends this page after the running function and opens an entry page afresh, as "qev_kestrom". */
  switchApp(address: string): void
  setUpdateSpeed(speed: 'h'): void
  /** Sets the colour behind the page. */
  setUIBgColor(color: readonly number[]): void
}

export interface FontService {
  /** Loads a font, which texts then call "c" + slot. */
  loadFont(slot: number, family: string, size: number): void
  loadSplFont(slot: number, kind: 1, size: number, font: SpriteFont): void
}
interface SpriteFont {
  spl: string
  /** The `n` characters from `s` on are drawn as the `n` sprites of the sheet from `img` on. */
  segs: readonly { s: string; n: number; img: string }[]
}

// ------------------------------------------------------------------------------------------------- network

export interface DataChannel {
  /** `func` gets 1 when the channel is connected, and -1 when the connection is lost or has failed. */
  setEventHandler<T extends object>(func: Callback<T, [state: 1 | -1]>, obj: T): void
  /** `func` is called once for each frame that arrives, and reads its fields. */
  setCallback<T extends object>(func: Callback<T>, obj: T): void
  /** Takes "host:port" or "host:port/path". */
  connect(address: string): void
  close(): void

  packInt(n: number): void
  packStr(text: string): void
  packJSON(record: unknown): void
  packBufData(buf: TQZDataBuf, offset: number, count: number): void
  /** Sends the fields that were packed as one frame. */
  send(): void

  readInt(): number
  readStr(): string
  readJSON<T = unknown>(): T
  ping(zero: 0): void
}

export interface HttpRequest {
  /** HTTP status; 0 without an answer. */
  readonly status: number
  readonly text: string
}
export interface Download {
  cancel(): void
}

// ------------------------------------------------------------------------------------------- stored records

/** Records by tag, and lists of records. Every operation is on disk at the end of the tick. */
export interface TQZBufDB {
  /** Opens the database of this name. All objects that open one name share its records. */
  openDB(name: string): void
  /** Reads a record into the buffer. 0: found. 1: there is none, and the buffer stays as it was. */
  objGetBuf(tag: string, buf: TQZBufDBBufObj): 0 | 1
  objUpdateBuf(tag: string, buf: TQZBufDBBufObj): void
  listGetLen(list: string): number
  listGetBuf(list: string, index: number, buf: TQZBufDBBufObj): 0 | 1
  listAppendBufTaged(list: string, buf: TQZBufDBBufObj, tag: string, flag: 1): void
  listRemoveBuf(list: string, index: number, a: 1, b: 1): void
  removeList(list: string): void
}
export interface TQZBufDBClass {
  new (): TQZBufDB
  /** The open database of that name. */
  getLiveDB(name: string): TQZBufDB | null
}
/** One record on its way in or out. */
export interface TQZBufDBBufObj {
  reset(): void
  packStr(text: string): void
  packJSON(value: unknown): void
  readStr(): string
  readJSON<T = unknown>(): T
}

// --------------------------------------------------------------------------------------------------- files

export interface FileRecord {
  /** "temp://…" */
  value: string
  filename: string
  w?: number
  h?: number
  size?: number
}
/** A script that adds fields to a file object says so with a type: `interface Photo extends TQZFileObj { … }`. */
export interface TQZFileObj {
  deadOut?: 1
  /** Address of the file, for every loader. */
  getFilePath(): string
  /** Size in bytes; 0 when the file is gone. */
  getSize(): number
  loadToDataBuf(buf: TQZDataBuf): void
}
export interface TQZFileObjImage extends TQZFileObj {
  getW(): number
  getH(): number
  getResURL(): string
  /** Path of a copy that fits into w by h. */
  makeThumb(w: number, h: number): string
}
export interface TQZDataBuf {
  bytes: Uint8Array
}
export interface FileCache {
  /** Later loads of exactly this address take the local file. */
  put(path: string, address: string): void
}
export interface Share {
  file<T extends object>(path: string, func: Callback<T, [ok: Flag]>, obj: T): void
}

// --------------------------------------------------------------------------------------------------- sound

export interface Audio {
  reset(rate: 22050): void
  start(): void
  playItem(item?: TQZAudioItem | null): Playing | null
  /** `loop` is the number of times, or -1 to repeat for ever. */
  playItemEx(item: TQZAudioItem | null | undefined, loop: number): Playing | null
  play(address: string, options?: PlayOptions): Playing
  stop(playing?: Playing | null): void
  /** Plays a track in place of the present one. */
  playMusic(track: { src: string; loop: number }): void
  /** 0 to 100 */
  setMusicVolume(volume: number): void
  /** Sounds started from now on belong to this group: 0, or 1 for voice clips. */
  setGroup(group: number): void
  setGroupEnable(group: number, on: Flag): void
}
export interface PlayOptions {
  /** Volume 256 is the file as it is. */
  volume?: number
  /** Runs when the sound has played to its end, or when its file is missing. */
  callback?: (...args: never[]) => unknown
  object?: object
}
export interface TQZAudioItem {
  load(address: string): void
}
export interface Playing {
  pause(): void
  resume(): void
  stop(): void
  release(): void
}

export interface AudioRecorder {
  start(): void
  stop(): void
  /** Set this before each start. It is called exactly once: with 1 and the file, or with 0. */
  onRecordDone?: ((status: Flag, file?: FileRecord) => unknown) | null
}

// ---------------------------------------------------------------------------------------- dialogs and device

export interface Dialogs {
  alert(text: string, button?: string): void
  confirm(text: string): boolean
  /** Asks for a text; "" when cancelled. */
  prompt(text: string): string
  /** Asks for a date. Months count from 1. When cancelled, `func` is not called. */
  pickDate<T extends object>(
    title: string,
    year: number,
    month: number,
    day: number,
    maxYear: number,
    maxMonth: number,
    maxDay: number,
    func: Callback<T, [date: PickedDate]>,
    obj: T,
  ): void
  choosePhoto<T extends object>(
    func: Callback<T, [file: FileRecord | null]>,
    obj: T,
    maxW: number,
    maxH: number,
    flag: Flag,
  ): void
  takePhoto?<T extends object>(
    func: Callback<T, [file: FileRecord | null]>,
    obj: T,
    maxW: number,
    maxH: number,
    flag: Flag,
  ): void
  /**
   * Asks for a file. Without picture patterns the player chooses among the texts on this device, whose `value` is their
   * name, and others from disk, which stay here only after `keepFileText`.
   */
  openFile<T extends object>(
    title: string,
    patterns: readonly string[],
    func: Callback<T, [file: FileRecord | null]>,
    obj: T,
    start?: string,
  ): void
  /**
   * Asks for a name, saves what `text` gives for it as a download, then calls `done`. When cancelled, neither is
   * called.
   */
  saveToFile<T extends object>(
    text: (this: T, name: string) => string | undefined,
    patterns: readonly string[],
    done: Callback<T, [name: string]>,
    obj: T,
    start?: string,
  ): void
  openWebDialog(address: string): void
}
/** A text that is being loaded. The caller sets the two callbacks; one of them runs in a later tick. */
export interface TextLoad {
  onLoad?(this: TextLoad): void
  onError?(this: TextLoad): void
  getText(): string
}
export interface PickedDate {
  year: number
  month: number
  day: number
}

export interface LocationService {
  /**
   * Asks for the position. `callback` gets 1 for a fix, -1 when refused, -2 for anything else. The script clears it
   * afterwards.
   */
  start(): void
  stop(): void
  callback?: ((status: 1 | -1 | -2) => unknown) | null
  callbackObj?: object | null
  /** Position after a fix: latitude and longitude in degrees, altitude in metres. */
  latitude: number
  longitude: number
  altitude: number
}

export interface PushService {
  registerRemote(name?: string): void
  getRemoteToken(): string
  setBadge(n: number): void
  /** Plans a notice, in place of one with the same key. */
  scheduleLocal(notice: LocalNotice): void
  cancelLocal(key: string): void
  cancelLocals(keys: readonly string[]): void
  /**
   * `func` is called instead of showing a notice that is due while the page is in view. It replaces the last such
   * function.
   */
  startTrace<T extends object>(func: Callback<T, [notice: LocalNotice]>, obj: T): void
}
export interface LocalNotice {
  /** Seconds until the notice is due. */
  interval: number
  message: string
  action: string
  todokey: string
  userdata: string
}

/** A rotation and a translation; the identity at first. Each operation acts after what is there. */
interface TQZ3DMatrix {
  /** Column-major. */
  readonly values: readonly number[]
  /** Turns about an axis through the origin; radians, right-handed. */
  makeRot(angle: number, x: number, y: number, z: number): this
  transR(x: number, y: number, z: number): this
  makeInv(): this
}

// -------------------------------------------------------------------------------------------------- random

/** The one generator of everything that is generated from a seed. Its sequences never change. */
export interface TQZRandom {
  setSeed(seed: number | string): void
  /** The next number, 0 to 2147483647. */
  getValue(): number
}
