import type { ItemDesc, Key, TextRun } from '#host/hud/types.ts'
import { type dataDailySignGifts, SIGN } from '#pool/data/gifts/dataDailySignGifts.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { DAY, midnight } from '#pool/data/time.ts'
import type { SignInReward } from '#protocol/rewards.ts'
import { screen } from '../../app/screens.ts'
import { onTap } from '../../css/layers.ts'
import { GOLD, IXOUI, SAND, WHITE } from '../../css/style.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { celebrate } from '../gifts/giftRow.ts'
import { glassGroup, groupRow } from '../me/groups.ts'

const TOP_H = 250
const ROW_H = 130
const ICON = 64

/** The calendar of the daily sign-in: the days of this period, and what so many days of a month bring. */
export class uiDailySignGifts extends uiPadUIPage {
  readonly dataGifts: dataDailySignGifts = this.appEnv.data.dailySignGifts

  protected _createUI() {
    const { days } = this.dataGifts.dailySignGiftsDef
    const rows = Object.entries(days).map(([codeName, day], i) => this.#row(i, codeName, day))
    const lines = rows.slice(1).map((_, i) => (i + 1) * ROW_H)
    this.dataGifts.addHubView('Item', this)
    return this.newPage({
      title: this.txt.gift.每日签到,
      rows: [this.#top(), groupRow(glassGroup('Days', 0, rows.length * ROW_H, lines, rows))],
    })
  }
  protected override _OnUICreated() {
    this.initGiftsData()
  }

  /** The month: how many days were signed, what they bring, and how long today lasts. */
  #top(): ItemDesc {
    const { css } = this
    const { month } = this.dataGifts.dailySignGiftsDef
    const step = (css.scrW - 40) / month.length
    return {
      type: 'item',
      w: 'FW',
      h: TOP_H,
      children: [
        css.txtLarge([30, 30], 'Month', '', 400, 0, WHITE, 1, 0),
        {
          type: 'icon',
          id: 'Clock',
          pos: ['FW-30', 30],
          w: 250,
          h: 40,
          anchor_h: 2,
          anchor_v: 1,
          obj: {
            type: 'timetext',
            time_mode: 1,
            align_h: 2,
            align_v: 1,
            color: SAND,
            font_size: css.txtSize.mid,
            OnValMark: () => this.#load(),
          },
        },
        ...month.map(({ day, rewards }, i): ItemDesc => {
          const x = 20 + step * (i + 0.5)
          return {
            type: 'item',
            pos: [x - step / 2, 70],
            w: step,
            h: 160,
            children: [
              ...this.#reward(step / 2 - 55, 36, rewards),
              {
                css: css.stdBtnXS(
                  [step / 2, 116],
                  `Month${i}`,
                  1,
                  132,
                  74,
                  String(day),
                  WHITE,
                  css.txtSize.big,
                ),
                enable: false,
                ...onTap(() => this.onMonthGiftClk(i)),
              },
            ],
          }
        }),
      ],
    }
  }

  #row(i: number, codeName: string, { title, rewards }: { title: string; rewards: readonly SignInReward[] }) {
    const { css } = this
    const { gift } = css.txt
    const button = (id: string, kind: 0 | 1, text: string): ItemDesc => ({
      css: css.stdBtnXS(['FW-110', ROW_H / 2], `${id}${i}`, kind, 160, 74, text, WHITE, css.txtSize.big),
      display: 0,
      ...onTap(() => this.receiveGiftClk(codeName)),
    })
    return {
      type: 'item',
      pos: [0, i * ROW_H],
      w: 'FW',
      h: ROW_H,
      children: [
        css.txtHuge([70, ROW_H / 2], '', title, 80, 1, GOLD, 1, 1),
        ...this.#reward(150, ROW_H / 2, rewards),
        button('Now', 1, gift.签到),
        button('Late', 0, gift.补签),
      ],
    }
  }
  #reward(x: number, y: number, rewards: readonly SignInReward[]): ItemDesc[] {
    const { css } = this
    return rewards.flatMap(({ type, num }, i) => [
      {
        type: 'icon',
        pos: [x + i * 170, y - ICON / 2],
        w: ICON,
        h: ICON,
        obj: { type: 'image', spl: IXOUI, image: `icon_64_${type}` },
      },
      css.txtBig([x + i * 170 + ICON + 8, y], '', `x${num}`, 100, 0, 1, WHITE, 0, 1),
    ])
  }

  /** The record in hand may be of a day that has ended since. */
  override _OnFrmShowed() {
    if (this.dataGifts.userDailySignGiftVO) this.dataGifts.NTGetDailySignGiftsInfo()
    else this.#load()
  }
  #load() {
    this.appEnv.busy('...')
    this.dataGifts.NTGetDailySignGiftsInfo()
  }

  /** Shows what can be done now. */
  initGiftsData() {
    const { dataGifts, uiBox } = this
    const record = dataGifts.userDailySignGiftVO
    if (!record) return
    const { gift } = this.txt
    const { year, month, monthDays } = record
    const ofMonth = new Date(year, month + 1, 0).getDate()
    uiBox.requireItem('Month').setText(`${month + 1}${gift.月份} ${monthDays}/${ofMonth}`)
    dataGifts.dailySignGiftsDef.month.forEach(({ day }, i) => {
      uiBox.requireItem<Key>(`Month${i}`).setEnable(day <= monthDays ? 1 : 0)
    })
    record.days.forEach((_, i) => {
      const status = dataGifts.GetDailySignStatus(i)
      const now = uiBox.requireItem<Key>(`Now${i}`)
      const late = uiBox.requireItem<Key>(`Late${i}`)
      const isOpen = status === SIGN.NOW || status === SIGN.SIGNED
      now.setDisplay(isOpen ? 1 : 0)
      now.setText(status === SIGN.SIGNED ? gift.已签 : gift.签到)
      now.setEnable(status === SIGN.NOW ? 1 : 0)
      late.setDisplay(status === SIGN.LATE ? 1 : 0)
    })
    const time = dataGifts.getSvrTime()
    // Counts down to the next day.
    const clock = uiBox.requireItem('Clock').requireObj()
    clock.setTime(midnight(time) + DAY - time)
    clock.setMark(0, 0.1, 0)
  }

  receiveGiftClk(codeName: string) {
    this.appEnv.busy(this.txt.tips.领取礼包中)
    this.dataGifts.NTReceiveGift(codeName)
  }
  onMonthGiftClk(idx: number) {
    this.appEnv.busy(this.txt.tips.领取礼包中)
    this.dataGifts.NTReceiveMonthGift(idx)
  }

  OnDataHubNotify(...[event, record]: HubNotice<dataDailySignGifts, 'Item'>) {
    const { appEnv } = this
    const { tips, error } = this.txt
    appEnv.endBusy()
    if (event === 'GetDailySignGifts') this.initGiftsData()
    else if (event === 'ReceiveDone') celebrate(appEnv)
    else if (event === 'ReceiveMonthGiftDone')
      appEnv.showPmt(appEnv.dlgGiftInfo, { title: tips.领取成功, infoEx: this.#monthRuns(record.idx) })
    else if (event === 'Failed') appEnv.inform(record.info || tips.领取失败)
    else if (event === 'NTError') appEnv.inform(error.检查网络)
  }
  #monthRuns(idx: number): TextRun[] {
    const gift = this.dataGifts.dailySignGiftsDef.month[idx]
    if (!gift) return []
    const { day, rewards } = gift
    const icon = (type: string) => ({ type: 'image', spl: IXOUI, image: `icon_64_${type}` }) as const
    return [
      { t: this.txt.giftInfo.累计签到奖励(day) },
      ...rewards.flatMap(({ type, num }) => [{ obj: icon(type), ow: 32, oh: 32 }, { t: `x${num}` }]),
    ]
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiDailySignGifts: NoRecord
  }
}
export default screen('uiDailySignGifts', uiDailySignGifts)
