/*
 * Draws the sign-in calendar and lets the player claim the rewards of days and months. The layout
 * comes from the definitions in dataGifts and is built once; initGiftsData later fills in the
 * player's record by looking items up by id, such as Now0 or Month0. Taps and loads go to
 * dataGifts, whose answers return as events of the Item view. A new record redraws the state,
 * while a claim that succeeds only shows its reward. A clock set by the server's time loads the
 * record again when the day ends.
 */
import type { ItemDesc, Key, TextRun } from '#host/hud/types.ts'
import { type dataDailySignGifts, SIGN } from '#pool/data/gifts/dataDailySignGifts.ts'
import type { HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { DAY, midnight } from '#pool/data/time.ts'
import type { SignInReward } from '#protocol/rewards.ts'
import { screen } from '../../app/screens.ts'
import { onTap } from '../../css/layers.ts'
import { GOLD, IXOUI, ROUND_FONT, SAND, WHITE } from '../../css/style.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { textLine } from '../../lists/rowParts.ts'
import { celebrate } from '../gifts/giftRow.ts'
import { glassGroup, groupRow } from '../me/groups.ts'

/** Height of the part above the days. With it and `ROW_H`, all days fit on the shortest page. */
const TOP_H = 236
const ROW_H = 118
/** The track that leads to the month's rewards: distance of its ends from the page's sides, middle, and thickness. */
const TRACK = { x: 36, right: 96, y: 160, h: 18 }
const ICON = 64

/** The calendar of the daily sign-in: the days of this period, and what so many days of a month bring. */
export class uiDailySignGifts extends uiPadUIPage {
  readonly dataGifts: dataDailySignGifts = this.appEnv.data.dailySignGifts

  protected _createUI() {
    // The order of the entries matters: the position of a day here must match its position in
    // record.days, because the ids of the buttons end in that index.
    const { days } = this.dataGifts.dailySignGiftsDef
    const rows = Object.entries(days).map(([codeName, day], i) => this.#row(i, codeName, day))
    // Lines go between the rows, so there is one less than there are rows: three rows give lines
    // at 118 and 236.
    const lines = rows.slice(1).map((_, i) => (i + 1) * ROW_H)
    this.dataGifts.addHubView('Item', this)
    return this.newPage({
      title: this.txt.gift.每日签到,
      rows: [this.#top(), groupRow(glassGroup('Days', 0, rows.length * ROW_H, lines, rows))],
    })
  }
  /**
   * Fills in a record that is already loaded as soon as the items exist. Without one this does
   * nothing, and the page waits for the load.
   */
  protected override _OnUICreated() {
    this.initGiftsData()
  }

  /** The part above the days: the number of signed days, the way to the month's rewards, and the rest of today. */
  #top(): ItemDesc {
    const { css } = this
    // Infinity is capped to the whole length, so this is the full track. The item Way shares its
    // place and is narrowed to the progress later.
    const track = { pos: [TRACK.x, TRACK.y - TRACK.h / 2], w: this.#wayTo(Infinity), h: TRACK.h }
    return {
      type: 'item',
      w: 'FW',
      h: TOP_H,
      children: [
        textLine('Month', [30, 30], 'FW-250', '', { size: 32, font: ROUND_FONT, shrink: true }),
        {
          type: 'icon',
          id: 'Clock',
          pos: ['FW-30', 30],
          w: 180,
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
            // Runs at the mark that initGiftsData sets on the clock, so a page left open past
            // midnight gets the new day's record.
            OnValMark: () => this.#load(),
          },
        },
        {
          type: 'icon',
          ...track,
          obj: {
            type: 'box',
            coner: TRACK.h / 2,
            color: [0.07, 0.05, 0.04, 0.9],
            edge_w: 2,
            edge_color: [0.91, 0.76, 0.48, 0.5],
          },
        },
        {
          type: 'icon',
          id: 'Way',
          ...track,
          obj: { type: 'box', coner: TRACK.h / 2, color: [0.13, 0.68, 0.53, 1] },
        },
        ...this.dataGifts.dailySignGiftsDef.month.flatMap(({ day, rewards }, i): ItemDesc[] => {
          // Uses the same scale as the progress bar, so the bar reaches the middle of a button
          // exactly when its day is reached.
          const x = TRACK.x + this.#wayTo(day)
          const text = css.txt.time.d天(day)
          return [
            ...this.#reward(x - 58, TRACK.y - 66, rewards),
            {
              css: css.stdBtnXS([x, TRACK.y + 2], `Month${i}`, 1, 132, 74, text, WHITE, css.txtSize.mid),
              enable: false,
              ...onTap(() => this.onMonthGiftClk(i)),
            },
          ]
        }),
      ],
    }
  }
  /** Length of the track up to this number of signed days. It ends at the last reward. */
  #wayTo(days: number) {
    // The last entry must have the highest day, as it sets the scale. The 1 avoids dividing by
    // nothing when there are no rewards for the month.
    const last = this.dataGifts.dailySignGiftsDef.month.at(-1)?.day ?? 1
    // With a screen width of 750 the track is 750 - 36 - 96 = 618 long. If the last reward is at
    // day 28, 7 days give 154.5, and 30 days still give 618.
    return (this.css.scrW - TRACK.x - TRACK.right) * Math.min(1, days / last)
  }

  /**
   * Both buttons of a day sit in the same spot and start hidden; initGiftsData shows at most one
   * of them. The index forms their ids, while a tap sends the day's code name.
   */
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
  /**
   * Places icon and count side by side, 170 apart for each further reward. From x 150, the first
   * icon stands at 150 with its count at 222, and the second icon at 320. The y is the middle of
   * the line, hence the half icon taken off.
   */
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

  /** Loads the record, also when there is one, as its day may have ended since. */
  override _OnFrmShowed() {
    // A known record stays visible and is refreshed without a busy notice. Only the first load
    // makes the player wait.
    if (this.dataGifts.userDailySignGiftVO) this.dataGifts.NTGetDailySignGiftsInfo()
    else this.#load()
  }
  #load() {
    this.appEnv.busy('...')
    this.dataGifts.NTGetDailySignGiftsInfo()
  }

  /** Shows the progress, and what the player can sign now. */
  initGiftsData() {
    const { dataGifts, uiBox } = this
    const record = dataGifts.userDailySignGiftVO
    if (!record) return
    const { gift } = this.txt
    const { year, month, monthDays } = record
    // The month counts from 0, and day 0 of the following month is the last day of this one: year
    // 2024 and month 1 give February with 29 days.
    const ofMonth = new Date(year, month + 1, 0).getDate()
    uiBox.requireItem('Month').setText(gift.月份(month + 1, monthDays, ofMonth))
    uiBox.requireItem('Way').setW(this.#wayTo(monthDays))
    // With no signed day the bar is hidden altogether, not just given the width 0.
    uiBox.requireItem('Way').setDisplay(monthDays > 0)
    dataGifts.dailySignGiftsDef.month.forEach(({ day }, i) => {
      // The buttons were built disabled. With 7 signed days, a reward for day 7 opens and one for
      // day 14 stays shut.
      uiBox.requireItem<Key>(`Month${i}`).setEnable(day <= monthDays ? 1 : 0)
    })
    record.days.forEach((_, i) => {
      const status = dataGifts.GetDailySignStatus(i)
      const now = uiBox.requireItem<Key>(`Now${i}`)
      const late = uiBox.requireItem<Key>(`Late${i}`)
      // One button covers two states: it can be tapped for today, and after signing it stays
      // visible but disabled with the caption 已签. A late day shows the other button, and any other
      // status shows neither.
      const isOpen = status === SIGN.NOW || status === SIGN.SIGNED
      now.setDisplay(isOpen ? 1 : 0)
      now.setText(status === SIGN.SIGNED ? gift.已签 : gift.签到)
      now.setEnable(status === SIGN.NOW ? 1 : 0)
      late.setDisplay(status === SIGN.LATE ? 1 : 0)
    })
    // The server's time decides when the day ends, so a wrong clock on the device does not shift
    // the countdown.
    const time = dataGifts.getSvrTime()
    // The clock counts down to the next day.
    const clock = uiBox.requireItem('Clock').requireObj()
    // The start of today plus one day, less the present time: at 22:00 two hours remain.
    clock.setTime(midnight(time) + DAY - time)
    clock.setMark(0, 0.1, 0)
  }

  /**
   * The busy notice stays until an event arrives in OnDataHubNotify, which ends it.
   */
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
    // Ended before the branches, since several of them open a dialog of their own.
    appEnv.endBusy()
    if (event === 'GetDailySignGifts') this.initGiftsData()
    else if (event === 'ReceiveDone') celebrate(appEnv)
    else if (event === 'ReceiveMonthGiftDone')
      appEnv.showPmt(appEnv.dlgGiftInfo, { title: tips.领取成功, infoEx: this.#monthRuns(record.idx) })
    else if (event === 'Failed') appEnv.inform(record.info || tips.领取失败)
    else if (event === 'NTError') appEnv.inform(error.检查网络)
  }
  /**
   * Writes the month's reward as one line of text: a heading with the number of days, then an icon
   * and a count for each reward. An index without a definition gives an empty list, so the dialog
   * shows its title alone.
   */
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
