import type { signIn } from '#protocol/gifts.ts'
import { type SignInReward, signInDays, signInMonth } from '#protocol/rewards.ts'
import type { Success } from '../../nt/messages.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataViewHub, type Events, type HubNotice } from '../hub/data_viewhub.ts'
import { DAY, MINUTE, midnight } from '../time.ts'

type SignInReply = Success<(typeof signIn)['GetDailySignGift']>
type SignInRecord = SignInReply['dailySignVO']

/** The rewards for each day of a period, and for a number of days in a month. */
interface SignInDef {
  days: Record<string, { title: string; rewards: SignInReward[] }>
  month: { day: number; rewards: SignInReward[] }[]
}
const def_dailySignGifts = (): SignInDef => ({
  days: Object.fromEntries(
    signInDays.map((reward, i) => [`Day${i + 1}`, { title: String(i + 1), rewards: [reward] }]),
  ),
  month: signInMonth.map(({ day, gem }) => ({ day, rewards: [{ type: 'gem', num: gem }] })),
})

/** What can be done on a day of the period. */
export const SIGN = { NOW: 0, SIGNED: 1, LATE: 2, AHEAD: 3 } as const

interface DailySignTopics {
  Item: Events<'ReceiveDone' | 'NTError', dataDailySignGifts> & {
    Failed: { info: string }
    GetDailySignGifts: SignInReply
    ReceiveMonthGiftDone: { idx: number }
  }
}

/** The player's daily sign-in, in periods of seven days from his registration on. */
export class dataDailySignGifts extends dataViewHub<DailySignTopics> {
  /** None before the first reply. */
  userDailySignGiftVO: SignInRecord | null = null
  readonly dailySignGiftsDef: SignInDef
  /** From this device's local time to the server's, ms. */
  timeDiff = 0
  /** The part of `timeDiff` that comes from different time zones. */
  #zoneDiff = 0

  constructor(readonly data: AppData) {
    super(data.page)
    this.dailySignGiftsDef = data.appEnv.def_dailySignGifts
    // The server pushes "Update" after each login, too, which fetches the first record.
    data.main.setMsgUnit('DailySign', this.NTGetDailySignGiftsInfo, this)
  }

  NTGetDailySignGiftsInfo() {
    this.data.main.ask(
      'GetDailySignGift',
      {},
      20,
      reply => {
        if (reply?.code === 0) {
          this.loadUserDailySignGifts(reply)
          this.notifyHubedView('Item', 'GetDailySignGifts', reply)
        } else this.notifyHubedView('Item', 'NTError', this)
      },
      this,
    )
  }
  loadUserDailySignGifts({ dailySignVO, svrTime, svrOffsetTime }: SignInReply) {
    const now = this.data.page.tqz.now()
    this.userDailySignGiftVO = dailySignVO
    this.#zoneDiff = (new Date(now).getTimezoneOffset() - svrOffsetTime) * MINUTE
    this.timeDiff = svrTime - now + this.#zoneDiff
  }

  /** Signs in for today, or later for a missed day. The record is fetched when the server pushes the change. */
  NTReceiveGift(id: string) {
    this.#receive({ giftId: id }, 'ReceiveDone', this)
  }
  NTReceiveMonthGift(idx: number) {
    this.#receive({ isMonthGift: 1, monthGiftIdx: idx }, 'ReceiveMonthGiftDone', { idx })
  }
  #receive(
    what: { giftId: string } | { isMonthGift: 1; monthGiftIdx: number },
    ...done: HubNotice<dataDailySignGifts, 'Item'>
  ) {
    this.data.main.ask(
      'ReceiveDailySignGift',
      what,
      15,
      reply => {
        if (reply?.code === 0) this.notifyHubedView('Item', ...done)
        else if (reply) this.notifyHubedView('Item', 'Failed', reply)
        else this.notifyHubedView('Item', 'NTError', this)
      },
      this,
    )
  }

  /** A time in ms that `Date` shows as the server's local date and time. */
  getSvrTime() {
    return this.data.page.tqz.now() + this.timeDiff
  }
  /** Status of a day in the present period; the first day is 0. */
  GetDailySignStatus(idx: number): (typeof SIGN)[keyof typeof SIGN] {
    const record = this.userDailySignGiftVO
    const first = midnight(this.data.main.regTime + this.#zoneDiff)
    const today = Math.round((midnight(this.getSvrTime()) - first) / DAY) - (record?.session ?? 0) * 7
    if (idx > today) return SIGN.AHEAD
    if (record?.days[idx]?.status) return SIGN.SIGNED
    return idx < today ? SIGN.LATE : SIGN.NOW
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    dailySignGifts: dataDailySignGifts
  }
}
declare module '../../ui/app/app_env.ts' {
  interface AppEnv {
    def_dailySignGifts: SignInDef
  }
}
export const atStart = dataObject('dailySignGifts', {
  after: ['gifts'],
  create: data => {
    data.appEnv.def_dailySignGifts = def_dailySignGifts()
    return new dataDailySignGifts(data)
  },
})
