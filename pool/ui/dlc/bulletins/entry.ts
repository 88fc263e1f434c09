/*
 * Builds the row for one bulletin, with the colour of its title read from text. The same tap
 * handler goes to the picture and to the row around it, so both lead to the same place.
 */
import type { Color, ItemDesc } from '#host/hud/types.ts'
import type { Bulletin } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { WHITE } from '../../css/style.ts'
import { ASIDE, sceneRow, TEXT_X, textBlock, textLine } from '../../lists/rowParts.ts'
import { pictureURL } from '../photos/address.ts'
import { thumbnail } from '../photos/thumbnail.ts'

const ROW_H = 168

/** The colour that a text like "[255,128,0]" stands for; white for any other text. */
function titleColorOf(text: string): Color {
  const parts = /^\[(\d+),(\d+),(\d+)\]$/.exec(text.replace(/\s/g, ''))
  // Each channel is rounded to tenths and capped at 1: 128 / 25.5 is about 5.02, which gives 0.5,
  // while 300 would give 1.2 and becomes 1. Alpha is always 1.
  return parts ? [...parts.slice(1).map(part => Math.min(1, Math.round(Number(part) / 25.5) / 10)), 1] : WHITE
}

/** A bulletin: picture, title and time. */
export function boxSysInfo(appEnv: AppEnv, entry: Omit<Bulletin, 'id' | 'url'>, tap: () => void): ItemDesc {
  const { cssLib: css } = appEnv
  const w = css.scrW - TEXT_X - 26
  const title = textBlock('TxtTitle', [TEXT_X, 14], w, 104, entry.title, {
    size: 32,
    color: titleColorOf(entry.titleColor),
  })
  // An entry without a time, such as the preview in the form for new bulletins, shows dashes.
  const time = entry.time > 0 ? appEnv.getLoginTimeText(entry.time) : '- - - -'
  const children = [
    thumbnail('Pic', [86, ROW_H / 2], 128, pictureURL(css, entry.pic, '128'), tap),
    { ...title, obj: title.obj && { ...title.obj, align_v: 1 } },
    textLine('TxtTime', [TEXT_X, 136], w, time, { ...ASIDE, align: 0 }),
  ]
  return sceneRow(ROW_H, children, tap)
}
