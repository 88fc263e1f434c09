/*
 * Keeps a separate logged-in connection for one stored account and hands its pushes to handlers
 * kept by unit. `startLogin` restores the saved fields, then either notifies why it cannot go on
 * or has `login` open the link. From there the link's events drive the session: event 1 sends the
 * login request, whose success is notified and saved, and a loss schedules another connect. Each
 * reconnect therefore logs in again with the same token.
 */
import type { Callback, Handle } from '#host/types.ts'
import { dataViewHub, type Events } from '#pool/data/hub/data_viewhub.ts'
import { dataStore } from '#pool/data/store/dataStore.ts'
import { tcpDataLink } from '#pool/nt/nt_tcplink.ts'
import type { AnyPush } from '#pool/nt/pushes.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import { message } from '#protocol/message.ts'

const messages = { Login: message({}, {}) }
const MODE_NONE = 0
const MODE_LOGIN = 1
const MODE_ONLINE = 2
/**
 * These names serve both reading and writing, so a field added here is saved and restored without
 * further code.
 */
const SAVED = ['userId', 'userToken', 'serverAddr', 'pswdMD5', 'loginTime'] as const

interface PoolMainTopics {
  Login: Events<'NoLoginInfo' | 'NeedPassword' | 'NTError' | 'LoginDone', dataPoolMain> & {
    Start: { info: string }
  }
}

/** A session of the game module on a server of its own, with the saved token. No screen uses it. */
export class dataPoolMain extends dataViewHub<PoolMainTopics> {
  userId = ''
  userToken = ''
  serverAddr = ''
  pswdMD5 = ''
  loginTime = 0
  loginOK: 0 | 1 = 0
  mode = MODE_NONE
  dataLink: tcpDataLink<typeof messages> | null = null
  /** Connections lost in a row. */
  ntRetry = 0
  ntRetryTimer: Handle | null = null
  readonly msgUnits = new Map<string, (push: AnyPush) => unknown>()
  readonly db: dataStore

  constructor(
    readonly poolEntry: object,
    readonly data: AppData,
  ) {
    super(data.page)
    this.db = new dataStore(data.page, 'QEV')
  }

  /** Uncalled. */
  startLogin() {
    this.loadGameInfo()
    if (!this.userId) this.notifyHubedView('Login', 'NoLoginInfo', this)
    else if (!this.userToken || !(this.loginTime > 0)) this.notifyHubedView('Login', 'NeedPassword', this)
    else {
      this.login()
      this.notifyHubedView('Login', 'Start', { info: '正在连接服务器……' })
    }
  }
  login() {
    this.mode = MODE_LOGIN
    this.dataLink ??= new tcpDataLink(this.data.appEnv, 'PoolMainLine', this.serverAddr, messages)
    // The link is made once and kept, so a later login has to hand it the present address.
    this.dataLink.setAddr(this.serverAddr)
    this.dataLink.setMsgHandler(this)
    this.dataLink.connect()
  }
  doLogin() {
    const { dataLink, userId, userToken: token } = this
    const fail = () => this.notifyHubedView('Login', 'NTError', this)
    if (!dataLink) this.data.appEnv.form.setFrameout(0, fail, this)
    dataLink?.sendReq1st(
      { msg: 'Login', userId, token },
      (_, reply) => (typeof reply === 'object' && reply.code === 0 ? this.#loggedIn() : fail()),
      this,
      10,
      1,
    )
  }
  #loggedIn() {
    this.mode = MODE_ONLINE
    // `startLogin` accepts a saved token only with a `loginTime` above 0, so the time is set
    // before the save.
    this.loginTime = this.data.page.tqz.now()
    this.loginOK = 1
    this.notifyHubedView('Login', 'LoginDone', this)
    this.saveGameInfo()
  }

  loadGameInfo() {
    const saved = this.db.read<Pick<dataPoolMain, (typeof SAVED)[number]>>('game') ?? {}
    // A saved value of another type than the field's present one is skipped: a `loginTime` stored
    // as "5" leaves the number 0, and `startLogin` then notifies "NeedPassword".
    for (const field of SAVED)
      if (typeof saved[field] === typeof this[field]) Object.assign(this, { [field]: saved[field] })
  }
  saveGameInfo() {
    this.db.write('game', Object.fromEntries(SAVED.map(field => [field, this[field]])))
  }

  /** Sets the handler for the pushes of a unit; without `func`, removes it. Uncalled. */
  setMsgUnit<T extends object>(unit: string, func?: Callback<T, [push: AnyPush]>, obj?: T) {
    if (func) this.msgUnits.set(unit, push => Reflect.apply(func, obj, [push]))
    else this.msgUnits.delete(unit)
  }
  OnNTMsg(push: AnyPush) {
    this.data.page.tqz.DBOut(`PoolMainLine: ${push.unit}`)
    // A push whose unit has no handler is logged and dropped.
    this.msgUnits.get(push.unit)?.(push)
  }
  OnNtEvent(event: 1 | -1) {
    const { form } = this.data.appEnv
    if (this.mode === MODE_NONE) return
    if (event === 1) {
      this.ntRetry = 0
      this.doLogin()
    } else if (++this.ntRetry === 1) this.ntRetryTimer = form.setFrameout(0, this.retryNT, this)
    else this.ntRetryTimer = form.setTimeout(this.ntRetry < 5 ? 2000 : 30_000, this.retryNT, this)
  }
  retryNT() {
    this.data.appEnv.form.clearTimeout(this.ntRetryTimer)
    this.ntRetryTimer = null
    this.dataLink?.connect()
  }
}
