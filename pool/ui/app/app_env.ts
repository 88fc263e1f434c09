import type {
  Filter,
  Flag,
  HudEffects,
  Item,
  ItemDesc,
  Layer,
  ScrollBox,
  Slider,
  TextureBox,
} from '#host/hud/types.ts'
import type { Callback, Form, Page, TQZAudioItem } from '#host/types.ts'
import type { DataField, DataRecipe } from '../../data/dataObject.ts'
import type { HubNotice } from '../../data/hub/data_viewhub.ts'
import type { dataMain } from '../../data/session/dataMain.ts'
import type { dataUserInfo } from '../../data/users/dataUserInfo.ts'
import { FrameStack } from '../frames/stack.ts'
import type { SwipeBack } from '../frames/swipe.ts'
import type { FrameClass, uiPadFrm } from '../frames/uiPadFrm.ts'
import { uiPadFrmStack } from '../frames/uiPadFrmStack.ts'
import type { uiPadUI } from '../frames/uiPadUI.ts'
import type { AppGameFrm } from '../table/app_game.ts'
import type { AppData } from './data.ts'
import { FilterPool } from './effects/filters.ts'
import { TextFormats } from './format/formats.ts'
import { type GameScreen, type Modes, openGame, startDemoStage } from './games.ts'
import { type ARObj, moveARCamera } from './keyboard/arCamera.ts'
import { type CodeEntry, CodeLibrary, type IxoLoaded, IxoLoader, type IxoRecord } from './modules.ts'
import { Notices, type SysMsg, type UpdateDemand } from './notices/notices.ts'
import { gradeOf, readOptions, saveOptions } from './options.ts'
import { Broadcast } from './platform/broadcast.ts'
import { remindDaily, remindOfCash } from './platform/reminders.ts'
import { type DialogState, type PromptDialog, PromptSlot } from './prompt/prompt.ts'
import { type RecordArgument, ScreenOpener, type Screens } from './screens.ts'
import { AppSound } from './sound/sound.ts'
import { startApp } from './start.ts'
import type { LogKey } from './usage/keys.ts'
import { type EventFields, UsageLog } from './usage/usage.ts'
import { addInvitables, addShownUsers, textSizeOf } from './userLists/userLists.ts'

/** The application: everything that screens, data objects and game modules share. Each concern has a file in `app`. */
export class AppEnv extends TextFormats {
  readonly name = 'appEnv'
  readonly form: Form
  readonly baseLayer: Layer
  /** Layer of the dialogs in the prompt slot. */
  readonly pmtLayer: Layer
  readonly hudLayer: Layer
  /** Layer in front of everything, which takes no touches. */
  readonly tipLayer: Layer
  /** Size of the page, in page units. */
  readonly scrSize: readonly [w: number, h: number]
  readonly data: AppData
  /** For each field of `data`, how the start makes it. */
  readonly dataRecipes = new Map<DataField, DataRecipe>()
  /** The table behind the menus. */
  gameFrame!: AppGameFrm

  /** How often the app was started on this device, this start included. */
  appStartCnt = 0
  isNewDevice: 0 | 1 = 0

  constructor(page: Page) {
    super(page)
    const { form } = page
    this.form = form
    this.baseLayer = form.getLayer('base')
    this.pmtLayer = form.getLayer('hoverdlg')
    this.hudLayer = form.getLayer('hud')
    this.tipLayer = form.getLayer('tip')
    this.scrSize = [page.getW(), page.getH()]
    this.data = { page, appEnv: this } as Partial<AppData> as AppData
    this.codeLib = new CodeLibrary(page)
    this.broadcast = new Broadcast(page.tqz)
    this.gameOpts = readOptions(page)
  }

  get cssLib() {
    return this.page.cssLib
  }
  init() {
    startApp(this)
  }
  /** Ends this page and loads the entry page of its edition anew. */
  restart() {
    const { page, config } = this
    page.tqz.App.switchApp(page.genPageURL(config.entryURL))
  }

  // ------------------------------------------------------------------------------------------- dialogs

  /** Dialogs and effects in the order in which the start initialises them. */
  readonly liveStates: DialogState[] = []
  readonly prompt = new PromptSlot(this)

  addLiveState(state: DialogState) {
    this.liveStates.push(state)
  }
  /** The dialog in the prompt slot. */
  get curPmt(): PromptDialog | null {
    return this.prompt.current
  }
  showPmt<V extends object>(dialog: PromptDialog<V>, vo: V) {
    this.prompt.show(dialog, vo)
  }
  /** Closes the dialog in the prompt slot. A `dialog` that has been replaced meanwhile closes nothing. */
  closePmt(dialog?: PromptDialog<never> | null) {
    this.prompt.close(dialog)
  }
  /** Shows the busy dialog. */
  busy(info: string) {
    this.showPmt(this.dlgWait, { info })
  }
  /** Closes the busy dialog, and no other. */
  endBusy() {
    this.closePmt(this.dlgWait)
  }
  /** Shows a message; `then` runs once it has been closed. */
  tell(title: string, info: string, then?: () => unknown) {
    this.showPmt(this.dlgInfo, { title, info, ...(then && { func: then, funcObj: this }) })
  }
  /** Shows a message under the usual title. */
  inform(info: string, then?: () => unknown) {
    this.tell(this.cssLib.txt.error.提示, info, then)
  }
  /** Asks a question with "OK" and "Cancel". */
  ask(info: string, yes: () => unknown, no?: () => unknown) {
    const func = (choice: number) => (choice === 1 ? yes() : no?.())
    this.showPmt(this.dlgAsk, { title: this.cssLib.txt.error.提示, info, func, funcObj: this })
  }
  /** Tells the player that his device lacks a service. */
  tellUnsupported(then?: () => unknown) {
    const { error, uiLogin } = this.cssLib.txt
    this.tell(error.提示, uiLogin.暂不支持, then)
  }
  /**
   * Tells the player that something could not be loaded. If the server has a newer version of the game, it is loaded
   * instead, but never during a game.
   */
  tellLoadError(then?: () => unknown) {
    if (this.page.isOutdated() && !this.stack.isPlaying) {
      this.restart()
      return
    }
    const { error } = this.cssLib.txt
    this.tell(error.提示, error.网络错误, then)
  }

  // ------------------------------------------------------------------------------------------- screens

  readonly stack = new FrameStack(this)
  readonly screens = new ScreenOpener(this)
  /** Parent of every frame's box. */
  uiFrmBox!: Item
  swipeBack!: SwipeBack

  /** Opens the screen `name` of the folder "dlc" of `path`. When it cannot be loaded, a message says so. */
  showUI<N extends keyof Screens>(
    path: 'ui',
    name: N,
    frame: FrameClass,
    ...[vo]: RecordArgument<Screens[N]>
  ) {
    this.screens.open(path, name, frame, vo ?? {})
  }
  /** Opens a player's card. Game screens set `noSubUI`, which turns chat and challenge off. */
  showUserCard(userInfo: dataUserInfo | null, noSubUI: Flag = 0) {
    if (userInfo) this.showUI('ui', 'uiUserInfo', uiPadFrmStack, { userInfo, noSubUI })
  }
  /** Opens the home screen, unless a screen is open. */
  showFirstUI() {
    this.screens.openFirst()
  }
  allocUIFrm(type: FrameClass): uiPadFrm {
    return this.stack.alloc(type)
  }
  /** Uncalled. */
  getTopUIFrm(): uiPadFrm | null {
    return this.stack.top
  }
  getTopAppUI(): uiPadUI | null {
    return this.stack.top?.padUI ?? null
  }
  /** Closes every screen below the top one. */
  discardCoveredFrm() {
    this.stack.discardBelow(null)
  }
  /** Closes the screens between the top one and this screen, which stays. */
  discardCoveredFrmTo(screen: uiPadUI) {
    this.stack.discardBelow(screen)
  }
  /** Builds a box that has no parent yet and lives until it is released. */
  newBox<T extends Item = Item>(desc: ItemDesc): T {
    const box = this.baseLayer.addHud<T>(desc)
    box.hold()
    this.baseLayer.removeHudItem(box)
    return box
  }
  readonly filters = new FilterPool()

  /** Adds a filter to a box that is drawn through a texture; `recycleFilter` takes it off again. Uncalled. */
  allocFilter(name: string, box: TextureBox, alias?: string): Filter {
    return this.filters.alloc(name, box, alias)
  }
  /** Uncalled. */
  recycleFilter(filter: Filter, box: TextureBox) {
    this.filters.recycle(filter, box)
  }
  /** Adds a filter that slides `box` in over `target`. */
  allocSlider(name: 'BarSlider' | 'DragSlider', box: TextureBox, target: TextureBox): Slider {
    const slider = this.filters.alloc(name, box) as Slider
    slider.setTgtR2Tex(target)
    return slider
  }
  recycleSlider(slider: Slider, box: TextureBox) {
    slider.setTgtR2Tex(null)
    this.filters.recycle(slider, box)
  }
  /** 1 darkens the table behind the screens and stops it. */
  setVideoDim(dim: 0 | 1) {
    this.gameFrame.setDimmed(dim)
  }

  // ------------------------------------------------------------------------------------- code and modules

  readonly modules = new IxoLoader(this)
  readonly codeLib: CodeLibrary

  /** Loads a game module afresh and calls `func` exactly once, with the error if there was one. It shows no screen. */
  loadIxo<T extends object, I extends IxoRecord = IxoRecord>(
    codeName: string,
    func: IxoLoaded<T, I>,
    obj: T,
    entryFile = codeName,
    folder = codeName,
  ) {
    this.modules.load(codeName, func as unknown as IxoLoaded<object>, obj, entryFile, folder)
  }
  /**
   * Loads a mode of the game and shows its screen, behind a busy dialog that the screen closes. When the load fails, a
   * message says so, everything stands as before, and `failed` runs.
   */
  openGame<N extends keyof Modes>(
    entryFile: N,
    startVO: Modes[N],
    screen: GameScreen = 'uiGameUIClass',
    failed?: () => unknown,
  ) {
    openGame(this, entryFile, startVO, screen, failed)
  }
  startDemoStage(story?: string) {
    startDemoStage(this, story)
  }
  unloadIxo(ixo: IxoRecord) {
    this.modules.unload(ixo)
  }
  /** Runs the script `name` of the folder "dlc" of `path`, and then calls `func`. */
  loadCodeLib<T extends object>(
    path: string,
    name: string,
    func: Callback<T, [error: string | null]>,
    obj: T,
  ) {
    this.codeLib.load(path, name, func as Callback<object, [string | null]>, obj)
  }
  /** Uncalled. */
  getCodeEnv(codePath: string): CodeEntry | null {
    return this.codeLib.entries.get(codePath) ?? null
  }
  useCodeEnv(entry: CodeEntry) {
    entry.useage++
  }
  /** Drops one user of the entry. Returns 1 when that was the last one. */
  freeCodeEnv(entry: CodeEntry) {
    return this.codeLib.free(entry)
  }

  // -------------------------------------------------------------------------------------- sound and options

  readonly sound = new AppSound(this)
  readonly gameOpts

  /** The sound `name`, which is loaded at the first call. */
  loadAudio(name: string, path: string): TQZAudioItem {
    return this.sound.load(name, path)
  }
  playAudio(name: string) {
    this.sound.play(name)
  }
  /** Plays a file of the folder "audio" as background music. */
  playMusic(name: string) {
    this.sound.playMusic(name)
  }
  /** Fades the current track out, and then the new one in. */
  switchMusic(name: string) {
    this.sound.switchMusic(name)
  }
  /** The track that played before the last switch. */
  get lastMusic(): string | null {
    return this.sound.lastMusic
  }
  pauseMusic(now?: Flag) {
    this.sound.pause(!!now)
  }
  resumeMusic() {
    this.sound.resume()
  }
  /** Fades the music to a volume, 0 to 100. The next track plays at full volume again. */
  setMusicVol(volume: number) {
    this.sound.setVolume(volume)
  }

  getGameMusicOpts() {
    return this.gameOpts.music
  }
  setGameMusicOpts(on: Flag) {
    saveOptions(this, { music: on })
    this.sound.updateVolume()
  }
  getGameSoundOpts() {
    return this.gameOpts.sound
  }
  setGameSoundOpts(on: Flag) {
    saveOptions(this, { sound: on })
    this.page.tqz.Audio.setGroupEnable(0, on ? 1 : 0)
  }
  /** Grade of the aiming sensitivity: 0 fast, 1 normal, 2 accurate. */
  getGameAimOpts() {
    const { aim = 1 } = this.gameOpts
    return aim >= 0 ? aim : 1
  }
  setGameAimOpts(rate: number) {
    saveOptions(this, { aim: gradeOf(rate) })
  }

  // ----------------------------------------------------------------------------- the session's notices, pushes

  readonly notices = new Notices(this)

  OnDataHubNotify(...notice: HubNotice<dataMain, 'Login'>) {
    this.notices.login(...notice)
  }
  NT_OnSysMsg(message: SysMsg) {
    this.notices.sysMsg(message)
  }
  /** Called when the server demands an update. */
  OnForced2Update(demand: UpdateDemand) {
    this.notices.forcedUpdate(demand)
  }
  /** Called when an optional update is available. */
  OnHavePackageUpdate({ url }: { url?: string }) {
    this.notices.offerUpdate(url)
  }
  /** Schedules reminders for the next evenings. */
  initPushAlam() {
    remindDaily(this.page, this.cssLib.txt.timeNotify.每日提醒)
  }
  /** Schedules a push notification for when the free cash has refilled. */
  addGrowthCashPush(seconds: number) {
    remindOfCash(this.page, seconds, this.cssLib.txt.timeNotify.现金自增)
  }

  // ------------------------------------------------------------------------------------------ usage events

  readonly userActLogs = new UsageLog(this)

  /** Reports an act of the player to the session's hub. */
  createUserFBLogVO(key: LogKey, fields: EventFields = {}) {
    this.userActLogs.send(key, fields)
  }
  /** Reports an event that belongs to no game. The number is for a social platform's own log. Uncalled. */
  createUserFBLogNumVO(key: LogKey, _number: number, fields: EventFields) {
    this.userActLogs.sendPlain(key, fields)
  }
  /** Uncalled. */
  createUserFBLogNum(key: LogKey, _number: number) {
    this.userActLogs.sendPlain(key)
  }
  /** Uncalled. */
  createUserFBLogKeyOnly(key: LogKey) {
    this.userActLogs.sendPlain(key)
  }
  requestHiddenCfg() {
    this.userActLogs.requestHiddenCfg()
  }

  // ------------------------------------------------------------------------------------ parts of lists

  /** Appends suggested players to a list. */
  genShowUsersBox(box: ScrollBox) {
    addShownUsers(this, box)
  }
  /** Appends to a list the friends of the social channel, who can be invited. */
  genFBInviteUserBox(box: ScrollBox) {
    addInvitables(this, box)
  }
  /** Measures a text. */
  getTextSize(text: string, fontSize: number, wrap: Flag, w: number) {
    return textSizeOf(this, text, fontSize, !!wrap, w)
  }

  // ------------------------------------------------------------------------------ effects, keys, touches

  effects!: HudEffects
  /** Effect id of the light that runs around a box. */
  pathFxId = 0
  /** Effects that are freed with the app. */
  readonly uiSFXs: { release(): void }[] = []
  /** Camera of the running AR game. */
  gameARObj: ARObj | null = null
  readonly broadcast: Broadcast
  #multiTouch = 0

  onKey(message: number, key: number) {
    moveARCamera(this.gameARObj, message, key)
    return 0
  }
  /** Turns multi-touch on until `leaveMultiTouch` has been called as often. */
  enterMultiTouch() {
    this.#multiTouch++
    if (this.#multiTouch > 0) this.page.tqz.System.setMultipleTouch(1)
  }
  leaveMultiTouch() {
    this.#multiTouch--
    if (this.#multiTouch <= 0) this.page.tqz.System.setMultipleTouch(0)
  }
  startReplayKit(func: Callback<object, ['Stop', null]>, obj: object) {
    return this.broadcast.start(func, obj)
  }
  stopReplayKit() {
    this.broadcast.stop()
  }

  // --------------------------------------------------------------------------------------------- adverts

  /** When the last full-screen advert was shown. */
  adShowTime = 0
}

declare module '#host/types.ts' {
  interface Page {
    appEnv: AppEnv
  }
}
export default (page: Page) => {
  page.appEnv = new AppEnv(page)
}
