import type { Callback } from '#host/types.ts'
import type { Gift, Reward } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Answer, Success } from '../../nt/messages.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import { HOUR } from '../time.ts'
import { dataDayQuestSys } from './dataDayQuest.ts'

type Claimed = Callback<
  object,
  [result: 'VideoGemDone' | 'CashGiftDone' | 'DataError' | 'NTError', reply?: { code: number; info?: string }]
>

/** A gift that can be claimed again after some time. The device remembers the last claim. */
class TimedGift {
  time = 0
  isReady: 0 | 1 = 0

  constructor(
    readonly gifts: dataGifts,
    readonly cookie: string,
    readonly gap: number,
  ) {
    this.time = Number.parseInt(gifts.page.getCookie('QEV', cookie), 10) || 0
    const left = this.time + gap - gifts.page.tqz.now()
    if (left < 0) this.isReady = 1
    else this.#wait(left)
  }
  #wait(ms: number) {
    this.gifts.data.appEnv.form.setTimeout(ms, this.#ready, this)
  }
  #ready() {
    this.isReady = 1
    this.gifts.notifyHubedView('Item', 'UserGifts', {})
  }
  claim() {
    const { page } = this.gifts
    this.isReady = 0
    this.time = page.tqz.now()
    page.setCookie('QEV', this.cookie, String(this.time), 0)
    this.#wait(this.gap)
  }
}

interface GiftsTopics {
  Item: Events<'DelDone' | 'NTError', dataGifts> &
    Events<'Failed' | 'DelFailed', { info: string }> & {
      /** The list of gifts, or a timed gift, has changed. */
      UserGifts: object
      ReceiveDone: Gift
    }
  /** The result of a gift to somebody else. */
  Gift: {
    PostDone: Success<UserMessages['PostGift']>
    PostError: Answer<UserMessages['PostGift']>
    NTError: undefined
  }
}

/** The player's gift box. */
export class dataGifts extends dataViewHub<GiftsTopics> {
  /** The gifts as the server sent them last. */
  userGifts: Gift[] = []
  readonly videoADGap = 2 * HOUR
  readonly cashGiftGap = HOUR
  readonly #gem: TimedGift
  readonly #cash: TimedGift
  readonly dataQuest: dataDayQuestSys

  constructor(readonly data: AppData) {
    super(data.page)
    this.#gem = new TimedGift(this, 'VideoGemTime', this.videoADGap)
    this.#cash = new TimedGift(this, 'CashGiftTime', this.cashGiftGap)
    // The server says "Update" after each login, too.
    data.main.setMsgUnit('Gift', this.NTGetGiftsInfo, this)
    this.dataQuest = new dataDayQuestSys(data)
  }
  /** 1 while the free gems can be claimed. */
  get videoGemGift() {
    return this.#gem.isReady
  }
  /** When the free gems were last claimed, ms; 0 for never. */
  get lastVideoGemTime() {
    return this.#gem.time
  }
  /** 1 while the free cash can be claimed. */
  get cashGift() {
    return this.#cash.isReady
  }
  get lastCashGiftTime() {
    return this.#cash.time
  }

  NTGetGiftsInfo() {
    this.data.main.ask(
      'GetGift',
      {},
      20,
      reply => {
        if (!reply) this.notifyHubedView('Item', 'NTError', this)
        if (reply?.code !== 0) return
        this.userGifts = reply.gifts
        this.notifyHubedView('Item', 'UserGifts', reply)
      },
      this,
    )
  }

  /** Gives gems of the player to somebody. */
  NTPostGift(uid: string, text: string, game: 'Pool', rewards: Pick<Reward, 'type' | 'num'>[]) {
    this.data.main.ask(
      'PostGift',
      { to: uid, text, rewards },
      10,
      reply => {
        if (reply?.code !== 0) {
          if (reply) this.notifyHubedView('Gift', 'PostError', reply)
          else this.notifyHubedView('Gift', 'NTError')
          return
        }
        const lobby = this.data.ixos[game]
        for (const { type, num } of rewards) if (type === 'gem') lobby.gem -= num
        lobby.notifyHubedView('Login', 'Refresh')
        this.notifyHubedView('Gift', 'PostDone', reply)
      },
      this,
    )
  }
  NTReceiveGift(id: string, gift: Gift) {
    this.data.main.ask(
      'UseGift',
      { giftId: id },
      15,
      reply => {
        if (reply?.code === 0) {
          this.notifyHubedView('Item', 'ReceiveDone', gift)
          this.delGift(gift)
        } else this.#failed('Failed', reply)
      },
      this,
    )
  }
  NTDelGift(id: string, gift: Gift) {
    this.data.main.ask(
      'DelGift',
      { giftId: id },
      15,
      reply => {
        if (reply?.code !== 0) return this.#failed('DelFailed', reply)
        this.delGift(gift)
        this.notifyHubedView('Item', 'DelDone', this)
      },
      this,
    )
  }
  #failed(event: 'Failed' | 'DelFailed', refusal: { info: string } | null) {
    if (refusal) this.notifyHubedView('Item', event, refusal)
    else this.notifyHubedView('Item', 'NTError', this)
  }
  /** Removes a gift by its id, since the list may have been reloaded meanwhile. */
  delGift(gift: Gift) {
    const index = this.userGifts.findIndex(({ _id }) => _id === gift._id)
    if (index >= 0) this.userGifts.splice(index, 1)
  }

  /** Claims the free gems, `adx2` twice as many. `func` gets "VideoGemDone", "DataError" or "NTError". */
  NTGetVideoGem<T extends object>(adx2: unknown, func: Claimed, funcObj: T) {
    this.data.main.ask(
      'UseGift',
      { giftId: adx2 ? 'VideoADGem2' : 'TimeGem' },
      15,
      reply => {
        // -3: claimed already, on another device or before an answer was lost.
        const isClaimed = reply?.code === 0 || reply?.code === -3
        if (isClaimed) this.#gem.claim()
        if (!reply) func.call(funcObj, 'NTError')
        else func.call(funcObj, isClaimed ? 'VideoGemDone' : 'DataError', reply)
      },
      this,
    )
  }
  /** Claims the free cash. The caller has to add it to the player's. */
  GetCashGift<T extends object>(func: Claimed, funcObj: T) {
    this.#cash.claim()
    func.call(funcObj, 'CashGiftDone', { code: 0 })
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    gifts: dataGifts
  }
}
export const atStart = dataObject('gifts', {
  after: ['note'],
  create: data => new dataGifts(data),
})
