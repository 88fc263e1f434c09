/*
 * Lists the server's bulletins and opens their links. Each showing asks for the list anew, and
 * addInfos replaces all rows with the reply and stores the time up to which bulletins count as
 * read. For an administrator a row of buttons follows each entry, and their requests end in
 * another fetch.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { Bulletin } from '#protocol/records.ts'
import { screen } from '../../app/screens.ts'
import { onTap } from '../../css/layers.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { ListState } from '../../lists/listState.ts'
import { boxSysInfo } from './entry.ts'

/** The server's announcements. An administrator also sees the drafts, and may publish and delete. */
class uiBulletins extends uiPadUIPage {
  protected _createUI() {
    return this.newPage({ title: this.txt.chat.系统公告 })
  }

  /**
   * Also serves as the reload, after a failed fetch and after an administrator's request.
   */
  override _OnFrmShowed() {
    const { appEnv } = this
    appEnv.busy(this.txt.正在加载)
    appEnv.data.chats.NT_GetSysBulletins((_, reply) => {
      appEnv.endBusy()
      // A failed fetch leaves rows that are already there untouched; the failure is shown only in
      // an empty list.
      if (reply.code === 0) this.addInfos(reply.bulletin)
      else if (!this.listBox.getItemNum()) this.#showFailure()
    }, this)
  }
  #showFailure() {
    new ListState(this.css, this.listBox).failed(() => {
      // The list must be empty before the retry, or a second failure would not be shown.
      this.listBox.clearItems()
      this._OnFrmShowed()
    })
  }

  /**
   * Drafts come first, and only for an administrator. With a `time` of 0 or less, the stored read
   * time stays and no change of the red mark is announced.
   */
  addInfos({ time, list, edList = [] }: { time: number; list: Bulletin[]; edList?: Bulletin[] }) {
    const { appEnv, listBox } = this
    const { chats } = appEnv.data
    const rows = (entries: Bulletin[], isDraft: boolean) =>
      entries.flatMap(entry => [
        { ...boxSysInfo(appEnv, entry, () => this.OnInfoClick(entry)), id: 'Bulletin' },
        ...(appEnv.isAdmin ? [this.#adminRow(entry, isDraft)] : []),
      ])
    listBox.clearItems()
    listBox.addItems([...rows(appEnv.isAdmin ? edList : [], true), ...rows(list, false)])
    if (!list.length) new ListState(this.css, listBox).empty(this.txt.chat.没有消息, 'emoji')
    if (time <= 0) return
    chats.readBulletinTime = time
    chats.save()
    chats.notifyHubedView('NewRed', 'num', chats)
  }
  #adminRow(entry: Bulletin, isDraft: boolean): ItemDesc {
    const { appEnv, css } = this
    // The callback is _OnFrmShowed with this page as its object, so the rows are rebuilt from a
    // new reply instead of being changed in place.
    const ask = (request: 'NT_PubBulletinInfo' | 'NT_DelBulletinInfo') =>
      onTap(() => {
        appEnv.busy('Loading...')
        appEnv.data.chats[request](entry, this._OnFrmShowed, this)
      })
    const publish = {
      css: css.stdBtnSure(['FW/2-100', 50], 'BtnPub', 180, '发布'),
      ...ask('NT_PubBulletinInfo'),
    }
    const remove = {
      css: css.stdBtnCancel(['FW/2+100', 50], 'BtnDel', 180, '删除'),
      ...ask('NT_DelBulletinInfo'),
    }
    // A draft can be published or deleted, a published bulletin only deleted.
    return { w: 'FW', h: 100, children: isDraft ? [publish, remove] : [remove] }
  }

  /** Uncalled. */
  addBulletin() {
    this.appEnv.showUI('ui', 'uiAddBulletin', uiPadFrmStack)
  }

  /**
   * A url that starts with 'http' is opened as it is; one like 'news/1' is appended to
   * bulletinBase. Without a url the tap does nothing.
   */
  OnInfoClick({ url }: Bulletin) {
    const { bulletinBase } = this.appEnv.config.network
    if (url) this.page.tqz.Dialogs.openWebDialog(url.startsWith('http') ? url : bulletinBase + url)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiBulletins: NoRecord
  }
}
export default screen('uiBulletins', uiBulletins)
