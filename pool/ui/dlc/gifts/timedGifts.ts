/*
 * Shows free gifts that can be claimed again after a wait, and claims them. The shared base class
 * draws the row from the subclass's state, once when it is built and again whenever the gift data
 * reports a change. A claim goes through the gift data, and its answer redraws the row, which then
 * shows a disabled button and a countdown if the next gift is not ready. The rows store nothing
 * themselves, so the gift data alone decides what they show.
 */
import type { ScrollBox } from '#host/hud/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { remindOfGems } from '../../app/platform/reminders.ts'
import { UIXS } from '../../css/style.ts'
import { TEXT_X } from '../../lists/rowParts.ts'
import { celebrate, GiftRow } from './giftRow.ts'
import { claimButton, countdown, LOWER_Y, type Rewards, rewardBadges, rowIcon, rowTitle } from './rows.ts'

interface TimedState {
  title: string
  rewards: Rewards
  isReady: 0 | 1
  /** Time from which the gift can be claimed again, ms. */
  readyAt: number
}
/**
 * Used for the badge, the log and the payment, so that the three agree.
 */
const CASH = 500
/** Time from a doubled claim without a video to the advert that stands in for it, ms. */
const ADVERT_DELAY = 500

/** A free gift that comes back some time after each claim. */
abstract class TimedGiftRow extends GiftRow {
  /**
   * Read during the constructor of this class, before a subclass has set up fields of its own. An
   * implementation may therefore rely on appEnv but not on such fields.
   */
  protected abstract get state(): TimedState
  protected abstract claim(): void

  constructor(appEnv: AppEnv, box: ScrollBox, id: string) {
    super(appEnv, box, id, appEnv.cssLib.cntctBoxH)
    // The row registers itself as the view, which lets the hub check its deadOut. Events other
    // than 'UserGifts' leave it as it is.
    appEnv.data.gifts.addHubView('Item', this, event => event === 'UserGifts' && this.redraw())
    this.redraw()
  }
  protected redraw() {
    const { cssLib: css, page } = this.appEnv
    const { gift: txt } = css.txt
    const { title, rewards, isReady, readyAt } = this.state
    this.draw([
      rowIcon(UIXS, 'icon100_gift'),
      rowTitle(title),
      ...rewardBadges(rewards, TEXT_X, LOWER_Y),
      ...(isReady ? [] : [countdown(txt.视频倒计时, readyAt - page.tqz.now())]),
      claimButton(css, LOWER_Y, 'BtnGet', txt.领取, () => this.claim(), !!isReady),
    ])
  }
}

/** Free gems, doubled for a player who agrees to an advert. */
export class GemGiftRow extends TimedGiftRow {
  /**
   * The countdown runs to the last claim plus the gap: a claim at 1,000 ms with a gap of 60,000 ms
   * is ready again at 61,000 ms.
   */
  protected get state() {
    const { cssLib, data } = this.appEnv
    const { videoGemGift: isReady, lastVideoGemTime, videoADGap } = data.gifts
    return {
      title: cssLib.txt.gift.视频礼包,
      rewards: { gem: 1, chip: 50 },
      isReady,
      readyAt: lastVideoGemTime + videoADGap,
    }
  }
  protected claim() {
    const { appEnv } = this
    const { gift: txt } = appEnv.cssLib.txt
    // With this property set the question is skipped and the single gift is claimed at once.
    if (appEnv.page.tqz.System.getProperty('Kestrom')) return this.getTimeGemGift(false)
    // Any answer other than 1 still claims the gift, only without doubling it.
    const func = (choice: number) => (choice === 1 ? this.showVideoAD() : this.getTimeGemGift(false))
    appEnv.showPmt(appEnv.dlgAsk, { title: txt.礼包, info: txt.双倍奖励, func, funcObj: this })
  }
  showVideoAD() {
    const { form, page } = this.appEnv
    const { AdSystem } = page.tqz
    // With a video on offer, the claim waits for onRewarded, which must be set before the video
    // starts. Otherwise the doubled gift is claimed right away, and the advert follows 500 ms
    // after the payment.
    if (AdSystem?.hasRewardedVideo?.()) {
      AdSystem.onRewarded = () => this.getTimeGemGift(true)
      AdSystem.showRewardedVideo?.()
    } else this.getTimeGemGift(true, () => form.setTimeout(ADVERT_DELAY, () => AdSystem?.popup?.(), this))
  }
  getTimeGemGift(isDoubled: boolean, paid?: () => void) {
    const { appEnv } = this
    const { gifts } = appEnv.data
    const { tips, timeNotify } = appEnv.cssLib.txt
    appEnv.busy(tips.领取礼包中)
    gifts.NTGetVideoGem(
      isDoubled,
      (result, reply) => {
        appEnv.endBusy()
        if (result !== 'VideoGemDone') return appEnv.inform(tips.领取失败)
        // Comes before the check of the code, so the row also catches up when the reply grants
        // nothing. Only code 0 goes on to the log, the celebration, the reminder and paid.
        this.redraw()
        if (reply?.code !== 0) return
        appEnv.createUserFBLogVO(isDoubled ? 'GetVideoGift' : 'GetTimeGift')
        celebrate(appEnv)
        // The gap is kept in milliseconds and handed over in seconds.
        remindOfGems(appEnv.page, gifts.videoADGap / 1000, timeNotify.钻石礼包)
        paid?.()
      },
      appEnv,
    )
  }
}

/** Free story cash, which is counted on this device only. The gift box does not list it. */
export class CashGiftRow extends TimedGiftRow {
  protected get state() {
    const { cssLib, data } = this.appEnv
    const { cashGift: isReady, lastCashGiftTime, cashGiftGap } = data.gifts
    return {
      title: cssLib.txt.gift.现金礼包,
      rewards: { cash: CASH },
      isReady,
      readyAt: lastCashGiftTime + cashGiftGap,
    }
  }
  protected claim() {
    const { appEnv } = this
    const { gifts, offlineGame } = appEnv.data
    gifts.GetCashGift(() => {
      this.redraw()
      appEnv.createUserFBLogVO('GetCashGift')
      // Logged before addCash, so cash is the balance without the gift, and add is what comes on
      // top.
      appEnv.createUserFBLogVO('StoryCash', { act: 'CashGift', cash: offlineGame.cash, add: CASH })
      appEnv.addCash(CASH)
      celebrate(appEnv)
    }, appEnv)
  }
}
