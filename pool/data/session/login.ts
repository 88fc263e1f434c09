import type { gate } from '#protocol/gate.ts'
import { CODE } from '#protocol/message.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Refusal, Success } from '../../nt/messages.ts'
import { DAY } from '../time.ts'
import type { dataMain } from './dataMain.ts'
import { touch, touchedNames } from './features.ts'
import { guestSecret } from './saved.ts'

export const MODE = {
  NONE: 0,
  /** Logs into the user server with the token. */
  QUICKLOGIN: 1,
  /** Proves at the gate who the player is. */
  FULLLOGIN: 2,
  ONLINE: 5,
  /** Asks for newer scripts. */
  HOTSVN: 6,
  /** Logs in at the gate with an account of the social platform. */
  CHANNELLOGIN: 7,
} as const
export type Mode = (typeof MODE)[keyof typeof MODE]

export type LoginReply = Success<UserMessages['Login']>
type GateReply = Success<(typeof gate)['LoginMd5']>

/** Shortest wait before the gate is asked again, s. */
const GATE_RETRY_DELAY = 10
/** Refusals of the gate. */
const WRONG_PASSWORD = -2
const NO_ACCOUNT = -3
const TOO_MANY_GUESTS = -6
const USED_ELSEWHERE = -8
const MAINTENANCE = -100

/** The login flow: the gate authenticates the player and names a user server, where he logs in with a token. */
export class Login {
  /** What the player has typed into the login form. It is saved only if it is right. */
  #typed: { loginId: string; pswdMD5: string } | null = null
  /** Identifies the current attempt; replies to earlier ones are ignored. */
  #attempt = {}

  constructor(readonly main: dataMain) {}

  start() {
    const { main } = this
    const { txt } = main.appEnv.cssLib
    main.needPmtManInfo = 1
    if (main.mode === MODE.NONE) {
      main.loadLoginInfo()
      if (!main.userId) main.isGuest = 1
      else if (!main.isGuest && !(main.userToken && main.loginTime > 0)) {
        main.notifyHubedView('Login', 'NeedPassword', main)
        return
      }
      if (main.userToken === 'AAA') main.userToken = ''
      if (!main.isNewLogin) main.loginType = ''
      if (main.loginType) this.#byChannel()
      else this.full()
    }
    main.notifyHubedView('Login', 'Start', { info: txt.tips.正在连接服务器 })
  }

  /** Logs in through the social platform to which the account belongs. */
  #byChannel() {
    const { main } = this
    const { appEnv, page } = main
    const { CHANNEL } = page
    CHANNEL.init(main.loginType)
    CHANNEL.login(
      () => appEnv.tellUnsupported(),
      main,
      () => {
        if (!CHANNEL.platform?.isLogined?.()) return
        CHANNEL.requestProfile(this.channel, this)
      },
    )
  }

  full(typed?: { loginId: string; pswdMD5: string }) {
    const { main } = this
    // Typed credentials take priority over an automatic attempt.
    if (typed) {
      main.closeLinks()
      // The login form shows by itself why it has failed.
      main.needPmtManInfo = 0
    }
    if (main.mode !== MODE.NONE) return
    this.#typed = typed ?? null
    main.mode = MODE.FULLLOGIN
    main.openGate()
  }
  channel() {
    if (this.main.mode !== MODE.NONE) return
    this.main.mode = MODE.CHANNELLOGIN
    this.main.openGate()
  }
  #quick() {
    this.main.mode = MODE.QUICKLOGIN
    this.main.userLink(this.main.serverAddr).connect()
  }

  linkIsUp() {
    const { mode } = this.main
    const attempt = {}
    this.#attempt = attempt
    if (mode === MODE.FULLLOGIN) this.#askTag(attempt)
    else if (mode === MODE.CHANNELLOGIN) this.#askByChannel(attempt)
    else if (mode !== MODE.NONE) this.#askUserServer(attempt)
  }
  linkIsLost() {
    const { main } = this
    this.#attempt = {}
    if (main.mode === MODE.ONLINE) main.notifyHubedView('Login', 'NTOffline', main)
    else if (main.mode !== MODE.QUICKLOGIN) this.#fail()
  }
  /** True for an error that a retry may solve. A player who has typed too many wrong passwords is told to wait. */
  #isTemporary({ code }: { code: number }) {
    return code === CODE.serverError || (code === CODE.rateLimited && !this.#typed)
  }
  #fail() {
    this.#dropTyped()
    this.main.notifyHubedView('Login', 'NTError', this.main)
  }
  /** Typed credentials are tried once; the saved account is retried without limit, if it needs no password. */
  #dropTyped() {
    const { main } = this
    main.retryFullLogin = main.isLogin()
    if (this.#typed && !main.retryFullLogin) main.closeLinks()
    this.#typed = null
  }
  /** Called when the player leaves the login form: goes on with the saved account. */
  leaveForm() {
    const { main } = this
    if (!this.#typed) return
    main.closeLinks()
    this.#dropTyped()
    main.retryLater()
  }
  /** For a gate that is connected, but has `refused` or does not reply. */
  #failAndRetry(refused: boolean) {
    this.#fail()
    this.main.retryLater(GATE_RETRY_DELAY, refused)
  }

  // -------------------------------------------------------------------------------------------------- the gate

  #askTag(attempt: object) {
    const { gateLink, loginId } = this.main
    const name = this.#typed?.loginId ?? loginId
    gateLink?.sendReq1st(
      { msg: 'GetLoginTag', userId: name },
      (result, reply) => {
        if (attempt !== this.#attempt) return
        const answer = result === 'DONE' ? reply : null
        if (!answer || this.#isTemporary(answer)) this.#failAndRetry(!!answer)
        else if (answer.code === 0) this.#sendCredentials(attempt, name, answer)
        else this.#refused(answer as Refusal)
      },
      this,
      10,
    )
  }

  #sendCredentials(attempt: object, loginId: string, { tag, time }: { tag: string; time: number }) {
    const { main } = this
    const { md5 } = main.page.tqz
    const asGuest = main.isGuest && !this.#typed
    const pswdMD5 = this.#typed?.pswdMD5 ?? main.pswdMD5
    // A guest who has registered, but never got the reply, has no saved password: his secret still opens the account.
    const bySecret = asGuest || !pswdMD5
    main.gateLink?.sendReq1st(
      {
        msg: 'LoginMd5',
        loginId,
        tagTime: time,
        pswdMD5: bySecret ? md5(guestSecret(main)) : md5(tag + time + pswdMD5),
        clientInfo: main.clientInfo,
        isGuest: asGuest ? 1 : 0,
      },
      (result, reply) => {
        if (attempt !== this.#attempt) return
        this.#onGateReply(result === 'DONE' ? reply : null, gateReply => {
          if (!asGuest) Object.assign(main, { loginId, pswdMD5 })
          if (!asGuest || main.clientInfo.deviceType === 'ANDROID') {
            this.#registerForPush()
            main.appEnv.initPushAlam()
          }
          main.isGuest = gateReply.isGuest
          main.loginType = ''
          main.isNewLogin = 1
        })
      },
      this,
      10,
    )
  }

  #askByChannel(attempt: object) {
    const { main } = this
    const { CHANNEL } = main.page
    const profile = CHANNEL.getProfile()
    main.gateLink?.sendReq1st(
      {
        msg: 'LoginChannel',
        token: CHANNEL.getToken() ?? '',
        channelType: CHANNEL.getType(),
        clientInfo: main.clientInfo,
        ...(profile && { name: 'Guest', gender: profile.gender === 'female' ? 'F' : 'M' }),
      },
      (result, reply) => {
        if (attempt !== this.#attempt) return
        this.#onGateReply(result === 'DONE' ? reply : null, () => {
          main.loginType = CHANNEL.getType()
          this.#registerForPush()
        })
      },
      this,
      10,
    )
  }

  /** Handles the gate's reply to the credentials. `onAccepted` stores what belongs to this kind of login. */
  #onGateReply(reply: Answer<(typeof gate)['LoginMd5']> | null, onAccepted: (gateReply: GateReply) => void) {
    const { main } = this
    if (!reply || this.#isTemporary(reply)) this.#failAndRetry(!!reply)
    else if (reply.code === USED_ELSEWHERE)
      main.appEnv.notices.kickDown(typeof reply.deviceType === 'string' ? reply.deviceType : '')
    else if (reply.code === MAINTENANCE || reply.code === TOO_MANY_GUESTS) {
      main.retryFullLogin = 1
      main.notifyHubedView('Login', 'AccountError', reply)
      main.retryLater(GATE_RETRY_DELAY, true)
    } else if (reply.code !== 0) this.#refused(reply as Refusal)
    else if (reply.userSvr && !this.#endsGame(reply)) this.#enter(reply, onAccepted)
    else this.#failAndRetry(true)
  }
  /** With another id the page starts anew. A guest who is in a game gets in after it. */
  #endsGame({ userId }: GateReply) {
    const { appEnv, userId: before } = this.main
    return !this.#typed && !!before && before !== userId && appEnv.stack.isPlaying
  }

  #enter(gateReply: GateReply, onAccepted: (gateReply: GateReply) => void) {
    const { main } = this
    const now = main.page.tqz.now()
    const before = main.userId
    const wasGuest = main.isGuest && !this.#typed
    main.userId = gateReply.userId
    main.userToken = gateReply.token
    main.serverAddr = gateReply.userSvr
    main.regTime = gateReply.regTime > 0 ? gateReply.regTime : now
    main.isFirstDay = main.regTime < now - DAY ? 0 : 1
    main.maxAppVersion = gateReply.maxAppVersion ?? ''
    this.#typed = null
    onAccepted(gateReply)
    main.saveLoginInfo()
    if (before && before !== main.userId) {
      // The server forgets a guest who stays away for months, and gives him a new id.
      if (wasGuest) main.data.offlineGame.changeOwner(before, main.userId)
      // The page still holds the data of the other account.
      main.appEnv.restart()
    }
    main.closeGate()
    main.notifyHubedView('Login', 'Progress', main)
    this.#quick()
  }
  #registerForPush() {
    const { page, userId } = this.main
    page.tqz.PushService?.registerRemote(`qev${userId}`)
  }

  /**
   * Stops the login, so that the player can type his own. After wrong typed credentials, the saved account is retried.
   */
  #refused(reply: Refusal) {
    const { main } = this
    const isOwn = !this.#typed
    const { status, time } = reply
    main.ServerStatus = typeof status === 'number' ? status : 0
    main.ServicingTime = typeof time === 'number' ? time : 0
    main.closeLinks()
    if (isOwn) main.retryFullLogin = 0
    else {
      // The player has given the password of the saved account, which is gone.
      if (reply.code === NO_ACCOUNT && !main.isGuest && this.#typed?.loginId === main.userId)
        main.resetAsGuest()
      this.#dropTyped()
      main.retryLater(GATE_RETRY_DELAY, true)
    }
    main.notifyHubedView('Login', 'AccountError', reply)
    if (isOwn && !main.isGuest) this.#savedLoginRefused(reply)
  }
  /** Handles the refusal of a saved login that can never work again, so that the player is told. */
  #savedLoginRefused({ code, info }: Refusal) {
    const { main } = this
    if (code === WRONG_PASSWORD) this.#loginFailed({ code: -1, info })
    else if (code === NO_ACCOUNT) {
      main.resetAsGuest()
      this.#loginFailed({ code: -2, info, userId: main.userId })
    }
  }

  // --------------------------------------------------------------------------------------------- the user server

  #askUserServer(attempt: object) {
    const { main } = this
    const { clientInfo, userId, userToken: token, featureLocks, page } = main
    main.mode = MODE.QUICKLOGIN
    clientInfo.deviceId = page.tqz.PushService?.getRemoteToken() ?? ''
    main.dataLink?.sendReq1st(
      {
        msg: 'Login',
        userId: userId ?? '',
        token,
        clientInfo,
        touchs: touchedNames(featureLocks),
      },
      (result, reply) => {
        if (attempt !== this.#attempt) return
        const answer = result === 'DONE' ? reply : null
        if (!answer || this.#isTemporary(answer)) {
          main.notifyHubedView('Login', 'NTError', main)
          main.retryLater(GATE_RETRY_DELAY, !!answer)
        } else if (answer.code < 0) this.#loginFailed(answer as Refusal)
        else this.#online(answer as LoginReply)
      },
      this,
      10,
    )
  }

  /**
   * Code -1: the account is used elsewhere, and the token is invalid. If only another window on this device uses it, the
   * saved login stays, since both share it.
   */
  #loginFailed(reply: Refusal) {
    const { main } = this
    if (reply.code === -1 && !reply.sameDevice) {
      main.pswdMD5 = ''
      main.endSession()
    } else {
      main.loginOK = 0
      main.closeLinks()
    }
    main.notifyHubedView('Login', 'LoginError', reply)
  }

  #online(reply: LoginReply) {
    const { main } = this
    main.loginTime = main.page.tqz.now()
    main.loginOK = 1
    main.retryFullLogin = 0
    main.loginRetVO = reply
    main.tabDecal = reply.tabDecal || 'Standard'
    main.distance = reply.distance ?? null
    touch(main.featureLocks, reply.touchs ?? [])
    main.mode = MODE.ONLINE
    main.saveLoginInfo()
    main.userInfo = main.data.users.getUserInfo(main.userId)
    main.userInfo?.NTUpdate()
    main.notifyHubedView('Login', 'LoginDone', main)
    if (this.#mustUpdate(reply)) return
    this.#newNotes(reply.gameNoteVer)
    main.NTSendLog('AppLogin', { PushToken: main.clientInfo.deviceId })
  }

  /** Offers a newer version. When the server demands it, the session ends. */
  #mustUpdate({ code, flag, version, lowVer, curVer, url, info }: LoginReply) {
    const { main } = this
    const { appEnv, clientInfo } = main
    if (code === 1 && !flag) {
      main.newVersion = version ?? 0
      main.notifyHubedView('Login', 'HotSvn', main.newVersion)
    } else if (code === 1) {
      main.closeLinks()
      appEnv.OnForced2Update({ type: 'hotSvn' })
      return true
    } else if (code === 2 && lowVer && clientInfo.appVsn < lowVer) {
      main.closeLinks()
      appEnv.OnForced2Update({ type: 'package', url, info })
      return true
    } else if (code === 2 && curVer && clientInfo.appVsn < curVer) appEnv.OnHavePackageUpdate({ url })
    return false
  }

  #newNotes(newest?: number) {
    const { main } = this
    const read = Number.parseInt(main.page.getCookie('QEV', 'GameNoteVer'), 10)
    if (read) main.gameNoteVer = main.newGameNotVer = read
    if (!newest) return
    main.newGameNotVer = newest
    if (main.gameNoteVer < newest) main.notifyHubedView('Login', 'NewGameNote', main)
  }
}
