import type { dataMain } from './dataMain.ts'
import { MODE } from './login.ts'

/** What an update adds to the session's topic "Login". */
export interface UpdateEvents {
  StartHotSvn: dataMain | undefined
  StartDownload: undefined
  /** `cur` of `num` files have arrived. */
  DownloadDone: { cur: number; num: number }
  DownloadFailed: undefined
  NotHaveHotSvn: undefined
  /** The server's error text. */
  GetHotSvnError: string
}

/** Asks whether there are newer scripts. They come with the page, so an update is a restart. */
export class Update {
  constructor(readonly main: dataMain) {}

  start() {
    const { main } = this
    main.closeLinks()
    main.loadLoginInfo()
    main.notifyHubedView('Login', 'StartHotSvn', main)
    main.mode = MODE.HOTSVN
    main.userLink(main.serverAddr, 'MainLine').connect()
  }

  ask() {
    const { main } = this
    const { clientInfo, page, userId, userToken: token } = main
    clientInfo.deviceId = page.tqz.PushService?.getRemoteToken() ?? ''
    main.dataLink?.sendReq1st(
      { msg: 'GetHotSvnList', userId: userId ?? '', token, clientInfo },
      (result, reply) => {
        if (main.mode !== MODE.HOTSVN) return
        if (result === 'NTError') {
          this.fail()
          return
        }
        main.closeLinks()
        const files = reply.code === 1 && Array.isArray(reply.list) ? reply.list.length : 0
        if (reply.code < 0) main.notifyHubedView('Login', 'GetHotSvnError', reply.info)
        else if (files) main.notifyHubedView('Login', 'DownloadDone', { cur: files, num: files })
        else {
          main.notifyHubedView('Login', 'NotHaveHotSvn')
          main.startLogin()
        }
      },
      this,
      10,
    )
  }

  /** Called when the server cannot be reached: the game keeps its scripts, and can log in. */
  fail() {
    this.main.closeLinks()
    this.main.notifyHubedView('Login', 'NTError', this.main)
  }
}
