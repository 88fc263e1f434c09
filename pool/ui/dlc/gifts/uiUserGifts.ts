/*
 * Puts the quest, the free gems and the server's gifts into one scrolling list, and handles
 * claiming and deleting the latter. A tap stores the gift as pending, shows the busy state and
 * sends the request. The answer comes back not to the caller but as a notice to OnDataHubNotify,
 * which ends the busy state and updates the list. Changes to the gifts from elsewhere arrive the
 * same way and rebuild the list without touching the pending claim.
 */
import type { dataGifts } from '#pool/data/gifts/dataGifts.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import type { Gift } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { LazyList } from '../../lists/lazyList.ts'
import { celebrate } from './giftRow.ts'
import { QuestRow } from './questRow.ts'
import { boxDailySignGiftLine, boxGiftLine, detailsText, SIGN_IN } from './rows.ts'
import { GemGiftRow } from './timedGifts.ts'

/** The gift box: the quest of the day, the free gems, and the gifts that the server holds for the player. */
export class uiUserGifts extends uiPadUIPage {
  readonly rows: LazyList<Gift>
  /** The gift that is being claimed. */
  #pending: Gift | null = null

  constructor(appEnv: AppEnv) {
    super(appEnv)
    // These rows append themselves to the list box when built, so the order of the statements is
    // the order on the screen.
    new QuestRow(appEnv, this.listBox)
    new GemGiftRow(appEnv, this.listBox, 'LineGem')
    this.rows = new LazyList(this.listBox, { height: this.css.cntctBoxH, row: gift => this.#row(gift) })
    appEnv.data.gifts.addHubView('Item', this)
    this.#showGifts()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.gift.礼包 })
  }

  /** Shows the gifts, ordered by their expiry, and those that have expired at the end. Existing rows are kept. */
  #showGifts(without?: Gift) {
    // An object already in the list takes the place of a record with the same _id, so that the
    // list meets the same entry again. The gift passed as without is left out even if the data
    // still holds it.
    const shown = new Map(this.rows.entries.map(gift => [gift._id, gift]))
    const gifts = this.appEnv.data.gifts.userGifts
      .filter(({ _id }) => _id !== without?._id)
      .map(gift => shown.get(gift._id) ?? gift)
    // With the time at 100, gifts ending at 300, 50 and 200 are listed as 200, 300, 50. Expired
    // gifts keep the order they have in the data.
    const open = gifts.filter(gift => !this.isGiftGetTimeout(gift)).sort((a, b) => a.endtime - b.endtime)
    this.rows.setEntries([...open, ...gifts.filter(gift => this.isGiftGetTimeout(gift))])
  }
  #row(gift: Gift) {
    const { appEnv } = this
    const row =
      gift.type === SIGN_IN
        ? boxDailySignGiftLine(this.css, gift, () => appEnv.showUI('ui', 'uiDailySignGifts', uiPadFrmStack))
        : boxGiftLine(appEnv, gift, {
            details: () => this.onGiftBarClk(gift),
            claim: () => this.onGiftClk(gift),
          })
    return { ...row, id: `Gift${gift._id}` }
  }
  isGiftGetTimeout({ endtime }: Gift) {
    // A gift that ends at this very moment counts as expired, which matches the row, where the
    // button offers a claim only while time is left.
    return endtime <= this.page.tqz.now()
  }

  onGiftBarClk(gift: Gift) {
    const { appEnv } = this
    const { gift: txt } = this.txt
    appEnv.showPmt(appEnv.dlgGiftInfo, {
      title: txt.领取礼包,
      btnTxt: txt.领取,
      info: detailsText(appEnv, gift),
      isNotGet: this.isGiftGetTimeout(gift),
      // Leads to the method that checks the expiry again, because the gift can run out while the
      // dialog is open.
      func: () => this.receiveGiftClk(gift),
      funcObj: this,
    })
  }
  /**
   * Decides by the time of the tap, not by the time at which the row was drawn.
   */
  onGiftClk(gift: Gift) {
    if (this.isGiftGetTimeout(gift)) this.delGiftClk(gift)
    else this.receiveGiftClk(gift)
  }
  receiveGiftClk(gift: Gift) {
    const { appEnv } = this
    if (this.isGiftGetTimeout(gift)) return appEnv.inform(this.txt.tips.该礼包已经过期)
    // Set before the request goes out, since the notice handler ignores an answer for which no
    // gift is pending.
    this.#pending = gift
    appEnv.busy(this.txt.tips.领取礼包中)
    appEnv.data.gifts.NTReceiveGift(gift._id, gift)
  }
  delGiftClk(gift: Gift) {
    this.#pending = gift
    this.appEnv.busy(this.txt.tips.删除礼包中)
    this.appEnv.data.gifts.NTDelGift(gift._id, gift)
  }

  OnDataHubNotify(...[event, record]: HubNotice<dataGifts, 'Item'>) {
    // Handled before the pending gift is looked at: such a notice can come in the middle of a
    // claim and must not end it.
    if (event === 'UserGifts') return this.#showGifts()
    const gift = this.#pending
    if (!gift) return
    const { appEnv } = this
    const { tips, error } = this.txt
    // Cleared before the outcome is handled, so that a further notice is not taken for a second
    // answer to the same claim.
    this.#pending = null
    appEnv.endBusy()
    if (event === 'ReceiveDone') {
      this.#showGifts(gift)
      appEnv.createUserFBLogVO('ReceiveGiftDone', { type: gift.type, title: gift.title })
      celebrate(appEnv)
    } else if (event === 'DelDone') {
      this.#showGifts(gift)
      appEnv.dlgNotify.showNotify(tips.删除成功)
    } else if (event === 'NTError') appEnv.inform(error.检查网络)
    else {
      // The reason given with the notice takes precedence; without one, the text depends on
      // whether a claim or a deletion failed.
      appEnv.inform(record.info || (event === 'Failed' ? tips.领取失败 : tips.删除失败))
      // The gift may have been taken on another device.
      appEnv.data.gifts.NTGetGiftsInfo()
    }
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiUserGifts: NoRecord
  }
}
export default screen('uiUserGifts', uiUserGifts)
