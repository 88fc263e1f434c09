import type { Callback } from '#host/types.ts'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import { gate } from '#protocol/gate.ts'
import { type UserMessages, userMessages } from '#protocol/user.ts'
import type { Answer, MsgVO, Question, Refusal } from '../../nt/messages.ts'
import type { dataHandler } from '../../nt/nt_datalink.ts'
import { tcpDataLink } from '../../nt/nt_tcplink.ts'
import type { AnyPush, PushOf } from '../../nt/pushes.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import type { ClientInfo } from '../editions/data_cfg.ts'
import type { LogRecord } from '../gifts/questDefs.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import { dataStore } from '../store/dataStore.ts'
import type { dataUserDetails } from '../users/dataUserDetails.ts'
import type { dataUserInfo } from '../users/dataUserInfo.ts'
import { type BindResult, bindFacebook, checkLogin } from './account.ts'
import { type FeatureLocks, newFeatureLocks } from './features.ts'
import { Login, type LoginReply, MODE, type Mode } from './login.ts'
import { readLogin, writeGuest, writeLogin } from './saved.ts'
import type { UpdateEvents } from './update.ts'
import { Update } from './update.ts'

/** Ticks */
const SECOND = 60
/** Reconnect backoff: [failures in a row, delay in s]. */
const RECONNECT_DELAYS = [
  [20, 30],
  [5, 10],
  [2, 2],
] as const
const FIRST_RECONNECT_DELAY = 0.5

export interface SessionTopics {
  Login: Events<
    'NeedPassword' | 'Progress' | 'LoginDone' | 'NTError' | 'NTOffline' | 'NewGameNote',
    dataMain
  > &
    UpdateEvents & {
      Start: { info: string }
      /** The player has opened the news about the game. */
      ReadGameNote: undefined
      /** The gate has refused the account. */
      AccountError: Refusal
      /** The user server has refused the token. */
      LoginError: Refusal
      /** The version of the scripts that the server offers. */
      HotSvn: number
    }
  Logout: { Done: dataMain }
  /** What the player does, by the key given to `NTSendLog`. */
  Log: Record<LogKey, LogRecord>
  /** The player has chosen another table decal. */
  UserMark: { Changed: object | undefined }
}

/** The player's session: the account, the link to the user server, and the pushes that come over it. */
export class dataMain extends dataViewHub<SessionTopics> implements dataHandler<AnyPush> {
  readonly appEnv: AppEnv
  readonly db: dataStore

  // ---------------------------------------------------------------------------------------- who the player is

  /** None before the first login. */
  userId: string | null = null
  /** Name for a login with a password: an id or a phone number. */
  loginId = ''
  isGuest: 0 | 1 = 1
  userToken = ''
  /** Address of the user server that the gate has assigned. */
  serverAddr = ''
  /** "Facebook" for an account of that platform, else empty. */
  loginType = ''
  /** Time of the last login, ms. */
  loginTime = 0
  /** Digest of the password. */
  pswdMD5 = ''
  /** 1 once a login through the gate has succeeded on this device. */
  isNewLogin: 0 | 1 = 0
  regTime = 0
  /** Registered less than a day ago. */
  isFirstDay: 0 | 1 = 0
  userLevel = 12
  tabDecal = ''
  /** [latitude, longitude] */
  distance: [number, number] | null = null
  readonly featureLocks: FeatureLocks = newFeatureLocks()

  /** 1 from the first login of this page until the logout, even while the link is down. */
  loginOK: 0 | 1 = 0
  /** The reply to the last login. */
  loginRetVO: LoginReply | null = null
  /** The player's own record. */
  userInfo: dataUserInfo | null = null
  /** The player's own profile. */
  userDetail: dataUserDetails | null = null
  /** Version of the scripts that the server offers. */
  newVersion = 0
  /** Version of the last news about the game that the player has read; `newGameNotVer` is the newest. */
  gameNoteVer = 0
  newGameNotVer = 0
  /** 3 while the servers are under maintenance, until about `ServicingTime`. */
  ServerStatus = 0
  ServicingTime = 0
  maxAppVersion = ''

  // ------------------------------------------------------------------------------------------------- the links

  mode: Mode = MODE.NONE
  /** Link to the user server. Without it every request fails. */
  dataLink: tcpDataLink<UserMessages> | null = null
  gateLink: tcpDataLink<typeof gate> | null = null
  readonly clientInfo: ClientInfo
  readonly ntConfig: AppEnv['config']['network']
  /** 1 while screens are to show why a login failed. */
  needPmtManInfo: 0 | 1 = 0
  /** 1 while a failed login waits to be tried again. */
  retryFullLogin: 0 | 1 = 0
  /** Number of failures since a link last came up. */
  ntRetry = 0
  #retryTimer = 0
  /** The server has refused, and is left alone until the timer ends. A lost network is tried as soon as it may be back. */
  #isRefused = false
  readonly #units = new Map<string, { func: Callback<object, [never]>; obj: object }>()
  readonly #login: Login
  readonly #update: Update

  constructor(readonly data: AppData) {
    super(data.page)
    this.appEnv = data.appEnv
    this.clientInfo = this.appEnv.clientInfo
    this.ntConfig = this.appEnv.config.network
    this.db = new dataStore(this.page, 'QEV')
    this.#login = new Login(this)
    this.#update = new Update(this)
    this.page.tqz.PushService?.setBadge(0)
    this.#clearReports()
    this.loadLoginInfo()
    this.setMsgUnit('UserDetail', this.#onUserDetail, this)
    this.page.addEvent('retry', this.#retryNow, this)
  }

  /** Logs and clears the crash report of the last run. */
  #clearReports() {
    const { page } = this
    const crash = page.getCookie('CrashLog', 'CrashLog')
    if (crash) page.tqz.DBOut(`The last run met an error: ${crash}`)
    page.setCookie('CrashLog', 'CrashLog', '', 0)
    page.setCookie('AppEvent', 'InactiveTime', '', 0)
  }

  /** 1 when a login needs no password; it says nothing about the link. */
  isLogin(): 0 | 1 {
    return this.isGuest || (this.userId && this.userToken && this.loginTime > 0) ? 1 : 0
  }
  loadLoginInfo() {
    readLogin(this)
  }
  saveLoginInfo() {
    writeLogin(this)
  }
  /** Makes the next start log in as a guest. Until then nothing changes. */
  resetAsGuest() {
    writeGuest(this)
  }
  /** Called when the guest has registered: the next start logs in with the password. */
  OnRegisterVO(registered: { pswdMD5: string }) {
    this.isGuest = 0
    this.pswdMD5 = registered.pswdMD5
    this.serverAddr = ''
    this.saveLoginInfo()
  }

  // ------------------------------------------------------------------------------------------------- requests

  /**
   * Asks the user server in the player's name, who must have logged in. `func` is called once: with the reply, whose
   * `code` 0 is success, or with null when there is no link, no reply in time or one that cannot be used.
   */
  ask<N extends keyof UserMessages & string, T extends object>(
    msg: N,
    fields: Question<N>,
    seconds: number,
    func: Callback<T, [reply: Answer<UserMessages[N]> | null]>,
    obj: T,
  ) {
    const { dataLink, loginOK, userId, userToken } = this
    if (!dataLink || !loginOK || !userId) {
      func.call(obj, null)
      return
    }
    const vo = { ...fields, msg, userId, token: userToken } as unknown as MsgVO<UserMessages, N>
    dataLink.sendReq(vo, (_, reply) => func.call(obj, typeof reply === 'object' ? reply : null), obj, seconds)
  }
  /** Publishes what the player has done on the topic "Log", for quests and results. Nothing is sent. */
  NTSendLog(key: LogKey, record: object) {
    this.notifyHubedView('Log', key, { ...record })
  }
  /** Called when the player has seen his new decals. */
  NTClearNewMarks() {
    if (this.userId) this.dataLink?.sendMsg({ msg: 'ClearNewMarks', userId: this.userId })
  }
  /** Gives the address at which the player would broadcast a video. Our server has none. Uncalled. */
  NT_StartVideoCast<T extends object>(func: Callback<T, [address: string]>, obj: T) {
    this.NT_GetUserCast(this.userId ?? '', func, obj)
  }
  NT_GetUserCast<T extends object>(userId: string, func: Callback<T, [address: string]>, obj: T) {
    const address = `${this.ntConfig.hotSvn.addr}/live/${encodeURIComponent(userId)}`
    this.appEnv.form.setFrameout(SECOND, () => func.call(obj, address), obj)
  }

  // --------------------------------------------------------------------------------------------------- pushes

  /** Sets the handler for the pushes of a unit, replacing the previous one. */
  setMsgUnit<U extends AnyPush['unit'], T extends object>(
    unit: U,
    func?: Callback<T, [push: PushOf<U>]>,
    obj?: T,
  ) {
    if (func && obj) this.#units.set(unit, { func: func as unknown as Callback<object, [never]>, obj })
    else this.#units.delete(unit)
  }
  OnNTMsg(push: AnyPush) {
    const unit = this.#units.get(push.unit)
    if (unit) unit.func.call(unit.obj, push as never)
    else this.page.tqz.DBOut(`ERROR: can't find push msg-unit: ${push.unit}`)
  }
  #onUserDetail() {
    this.userDetail?.NTUpdate()
  }

  // ------------------------------------------------------------------------------------------ login and logout

  /** Logs in as the saved account, or as a guest. */
  startLogin() {
    this.#login.start()
  }
  /**
   * Logs in through the gate: as the saved account, or with what the player has typed, which is kept only if it is
   * right.
   */
  fullLogin(typed?: { loginId: string; pswdMD5: string }) {
    this.#login.full(typed)
  }
  /** Called when the player leaves the login form before it has logged him in. */
  leaveLoginForm() {
    this.#login.leaveForm()
  }
  /** Logs in with the account of the social platform. */
  channelLogin() {
    this.#login.channel()
  }
  /** Logs the social channel out and forgets it. */
  channelLogout() {
    this.page.CHANNEL.logout()
    this.loginType = ''
    this.saveLoginInfo()
  }
  /** Checks the password of an account. With `save`, the next start logs in with it. */
  NT_CheckLogin<T extends object>(
    loginId: string,
    password: string,
    func: Callback<T, [result: 'DONE' | 'NTError', reply: { code: number } | null]>,
    obj: T,
    save?: 0 | 1,
  ) {
    checkLogin(this, loginId, password, (result, reply) => func.call(obj, result, reply), save)
  }
  /** Links the account to that of the social platform. `change` only asks whether the player may switch to that one. */
  NTBindFacebook<T extends object>(
    func: Callback<T, [result: BindResult, reply?: object]>,
    obj: T,
    change?: 0 | 1,
  ) {
    bindFacebook(this, (result, reply) => func.call(obj, result, reply), change)
  }
  /** Ends the session, but keeps the account. With `now` the server is not told. */
  logout<T extends object>(func: Callback<T>, obj: T, now?: 0 | 1) {
    const { dataLink, userId, userToken } = this
    this.loginOK = 0
    this.page.CHANNEL.logout()
    const end = () => {
      if (!now && dataLink) this.notifyHubedView('Logout', 'Done', this)
      this.pswdMD5 = ''
      this.endSession()
      func.call(obj)
    }
    if (now || !dataLink || !userId) end()
    else dataLink.sendReq({ msg: 'Logout', userId, token: userToken }, end, this, 10)
  }
  /** Called when the password has changed, which makes the token invalid. */
  resetPswdDone<T extends object>(func: Callback<T>, obj: T) {
    this.notifyHubedView('Logout', 'Done', this)
    this.endSession()
    func.call(obj)
  }
  /** Forgets the token and everything that depends on it. */
  endSession() {
    this.userToken = ''
    this.serverAddr = ''
    this.loginType = ''
    this.saveLoginInfo()
    this.loginOK = 0
    this.loginId = ''
    this.closeLinks()
  }

  /** Asks for newer scripts, then logs in. */
  startHotSvn() {
    this.#update.start()
  }

  // ------------------------------------------------------------------------------------------------- reconnecting

  /** The link to the user server. It uses this address from the next `connect` on. */
  userLink(address: string, name = '') {
    this.dataLink ??= new tcpDataLink(this.appEnv, name, address, userMessages)
    this.dataLink.setMsgHandler(this)
    this.dataLink.setAddr(address)
    return this.dataLink
  }
  openGate() {
    const { addr } = this.ntConfig.gate
    this.gateLink ??= new tcpDataLink(this.appEnv, 'GateLine', addr, gate)
    this.gateLink.setMsgHandler(this)
    this.gateLink.connect()
  }
  closeGate() {
    this.gateLink?.disconnect()
    this.gateLink = null
  }
  /** Closes all links and cancels the reconnect. */
  closeLinks() {
    this.#cancelRetry()
    this.closeGate()
    this.dataLink?.disconnect()
    this.dataLink = null
    this.mode = MODE.NONE
  }

  OnNtEvent(event: 1 | -1) {
    if (event === 1) {
      this.ntRetry = 0
      if (this.mode === MODE.HOTSVN) this.#update.ask()
      else this.#login.linkIsUp()
      return
    }
    if (this.mode === MODE.NONE) return
    if (this.mode === MODE.HOTSVN) {
      this.#update.fail()
      return
    }
    this.#login.linkIsLost()
    this.retryLater()
  }
  /**
   * Schedules a reconnect with backoff, after `atLeast` seconds. It counts ticks, so a changed clock does not affect it.
   * A server that has `refused` is left alone until then.
   */
  retryLater(atLeast = 0, refused = false) {
    this.ntRetry++
    this.#isRefused = refused
    const wait = RECONNECT_DELAYS.find(([failures]) => this.ntRetry >= failures)?.[1] ?? FIRST_RECONNECT_DELAY
    this.#cancelRetry()
    this.#retryTimer = this.appEnv.form.setFrameout(Math.max(wait, atLeast) * SECOND, this.retryNT, this)
  }
  #cancelRetry() {
    this.appEnv.form.clearTimeout(this.#retryTimer)
    this.#retryTimer = 0
  }
  #retryNow() {
    if (this.#retryTimer && !this.#isRefused) this.retryNT()
  }
  /** Reconnects now. A login that was under way goes on once the link is up. */
  retryNT() {
    this.#cancelRetry()
    this.gateLink?.connect()
    this.dataLink?.connect()
    if (this.mode === MODE.NONE && this.retryFullLogin) this.fullLogin()
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    main: dataMain
  }
}
export const atStart = dataObject('main', {
  after: ['tcpImage', 'tcpFile'],
  create: data => new dataMain(data),
  init: ({ main, appEnv }) => main.addHubView('Login', appEnv),
})
