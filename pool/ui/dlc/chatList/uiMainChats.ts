import type { Page } from '#host/types.ts'
import type { dataChatSys } from '#pool/data/chats/dataChats.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { classOf } from '../../app/modules.ts'
import { uiMainTab } from '../dock/tab.ts'
import type { uiChatList } from './uiChatList.ts'

/** The dock's chats tab. It follows logins and strangers from the start; its list is loaded when it is first shown. */
export class uiMainChats extends uiMainTab {
  list: uiChatList | null = null
  hasBulletinLine = false
  /** Times at which the lines of strangers and of bulletins came to the top. They stay until something newer comes. */
  readonly raised = { strangers: 0, bulletins: 0 }

  constructor(appEnv: AppEnv) {
    super(appEnv)
    const { chats, main } = appEnv.data
    chats.addHubView('AcstEntry', this, this.OnAcstHubNotify)
    main.addHubView('Login', this, this.OnMainLogin)
    chats.load()
    if (chats.newAcstNum > 0) this.showAcst = true
    if (main.loginOK) this.OnMainLogin('LoginDone')
  }
  protected _createUI() {
    return this.newTabBox({ id: 'Chats' })
  }

  /** True when the list has a line for strangers. It is stored for each account. */
  get showAcst() {
    return !this.page.getCookie('QEV', this.#cookie)?.includes('0')
  }
  set showAcst(on: boolean) {
    this.page.setCookie('QEV', this.#cookie, JSON.stringify({ showAcst: Number(on) }), 0)
  }
  get #cookie() {
    return `tabUIChats_${this.appEnv.data.main.userId}`
  }

  OnAcstHubNotify(event: HubEvent<dataChatSys, 'AcstEntry'>) {
    // Answering a stranger brings their line up, below the chat that this has opened.
    if (event === 'RemoveAcst' && this.showAcst) this.raised.strangers = this.page.tqz.now()
    if (event === 'NewAcst' || event === 'RemoveAcst') this.showAcst = true
    this.list?.refresh()
  }
  OnMainLogin(event: HubEvent<dataMain, 'Login'>) {
    if (event !== 'LoginDone') return
    const { isAdmin, data } = this.appEnv
    const { chats, main } = data
    const time = main.loginRetVO?.bulletinTime ?? 0
    if (!this.hasBulletinLine && (isAdmin || time > chats.readBulletinTime))
      this.raised.bulletins = this.page.tqz.now()
    if (isAdmin || time > 0) this.hasBulletinLine = true
    chats.notifyHubedView('NewRed', 'num', chats)
    this.list?.refresh()
  }

  override _OnFrmUnhide() {
    if (this.list) this.list.refresh()
    else this.appEnv.loadCodeLib('ui', 'uiChatList', this.#loaded, this)
  }
  #loaded(error: string | null) {
    if (this.list || this.deadOut) return
    const List = classOf<typeof uiChatList>(this.page, 'uiChatList')
    if (error || !List) return this.appEnv.tellLoadError()
    this.list = new List(this)
    this.uiBox.appendChild(this.list.uiBox)
  }
  override _releaseUI() {
    this.list?._releaseUI()
    super._releaseUI()
  }
}

declare module '#host/types.ts' {
  interface Page {
    uiMainChats: typeof uiMainChats
  }
}
export default (page: Page) => {
  page.uiMainChats = uiMainChats
}
