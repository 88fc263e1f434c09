import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { dataChatLine } from '#pool/data/chats/dataChatLine.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { MID, onTap, slices } from '../../css/layers.ts'
import { IXOUI, SAND, UI, WHITE } from '../../css/style.ts'
import { type TextStyle, textBlock, textLine } from '../../lists/rowParts.ts'
import { blockSize, following, userButton } from '../notes/userParts.ts'
import type { uiChat } from './uiChat.ts'

/** A row of the chat. Its height is known before its items are built. */
export interface Row {
  h: number
  build(): ItemDesc
}
/** What a line's bubble holds, in a box of `w` by `h` without the bubble's padding. */
export interface Content {
  w: number
  h: number
  children: ItemDesc[]
  /** With true, the content takes the place of the bubble instead of lying in it. */
  isBare?: boolean
  tap?(): void
  /** Small print beside the bubble. */
  aside?: string
}
/** A line of the chat, with what describes its row. */
export interface Said {
  ui: uiChat
  line: dataChatLine
  isOwn: boolean
}

/** Distance from the page's edge to the bubble's tip. */
const INDENT = 84
const PADDING = { tip: 36, far: 26, y: 24 }
const MIN = { w: 100, h: 92 }
const GAP = 20
const NAME_H = 34
/** Time after which a press is a long one, ms. */
const LONG_PRESS = 1000
const INK = [0.13, 0.09, 0.06, 1]

export const bubbleSlices = (isOwn: boolean) => (isOwn ? [40, 46, 50, 34] : [50, 46, 40, 34])
export const inkOf = (isOwn: boolean, size: number): TextStyle => ({ size, color: isOwn ? WHITE : INK })
/** The widest content of a bubble. */
export const contentWidth = (appEnv: AppEnv) => appEnv.cssLib.scrW - 230

/** A wrapped text and the size that it takes. */
export function paragraph(appEnv: AppEnv, id: string, text: string, maxW: number, style: TextStyle) {
  const size = blockSize(appEnv, text, maxW, style)
  return { ...size, at: (x: number, y: number) => textBlock(id, [x, y], maxW, size.h, text, style) }
}

export function textContent({ ui, line, isOwn }: Said): Content {
  const { appEnv } = ui
  const { w, h, at } = paragraph(appEnv, 'Text', line.text ?? '', contentWidth(appEnv), inkOf(isOwn, 32))
  return { w, h, children: [at(0, 0)] }
}

/** The row of a line: the sender's picture at the outer edge, the bubble, and the marks of a line not yet sent. */
export function lineRow(said: Said, content: Content): Row {
  const { ui, line, isOwn } = said
  const { appEnv } = ui
  const { scrW } = appEnv.cssLib
  const { isBare, tap, aside } = content
  const w = isBare ? content.w : Math.max(MIN.w, content.w + PADDING.tip + PADDING.far)
  const h = isBare ? content.h : Math.max(MIN.h, content.h + 2 * PADDING.y)
  const x = isOwn ? scrW - INDENT - w : INDENT
  const y = line.ssn.ssnId && !isOwn ? NAME_H : 0
  const inset = isBare ? 0 : (w - content.w + (isOwn ? -1 : 1) * (PADDING.tip - PADDING.far)) / 2
  const bubble: ItemDesc = {
    type: 'icon',
    id: 'Bubble',
    pos: [x, y],
    w,
    h,
    auto_size: 0,
    ...(!isBare && { obj: slices(IXOUI, isOwn ? 'img_chatbox_r' : 'img_chatbox_l', bubbleSlices(isOwn)) }),
    children: [{ pos: [inset, (h - content.h) / 2], w: content.w, h: content.h, children: content.children }],
    ...(tap && { ui_event: 1, ...onTap(tap) }),
  }
  const build = (): ItemDesc => {
    const sender = appEnv.data.users.getUserInfo(line.fmUserId)
    const small = { size: 24, color: SAND, align: isOwn ? 2 : 0 } as const
    const name = {
      ...textLine('Sender', [INDENT + 18, NAME_H / 2 - 2], 500, '', small),
      ...following([sender], item => item.setText(sender.userName)),
    }
    return {
      w: 'FW',
      h: y + h,
      children: [
        userButton(appEnv, [isOwn ? scrW - 46 : 46, y + 38], 64, sender),
        ...(y ? [name] : []),
        bubble,
        ...(aside ? [textLine('Aside', [isOwn ? x - 110 : x + w + 10, y + h / 2], 100, aside, small)] : []),
        ...sendMark(said, [x - (aside ? 110 : 34), y + h - 40]),
      ],
      ...(line.type === 'text' && longPress(said)),
    }
  }
  return { h: y + h + GAP, build }
}

function sendMark({ ui, line }: Said, pos: number[]): ItemDesc[] {
  const mark = (image: string) => ({ type: 'image', spl: IXOUI, image }) as const
  if (line.sending)
    return [{ type: 'icon', id: 'SendMark', pos, w: 50, h: 40, ...MID, obj: mark('img_invite_out') }]
  if (!line.sendError) return []
  const resend = onTap(() => ui.resend(line))
  return [
    { type: 'key', id: 'ErrorMark', pos, w: 60, h: 60, ...MID, state_up: mark('img_send_error'), ...resend },
  ]
}

/** Hooks for a long press. The bubble pales once the press is long enough; the menu opens when the finger is lifted. */
function longPress({ ui, line }: Said) {
  const { form } = ui.appEnv
  let timer = 0
  let willShowMenu = false
  return {
    ui_event: 1,
    OnClick(this: Item, phase: number) {
      const arm = (on: boolean) => {
        willShowMenu = on
        this.requireItem('Bubble').setCurShowAlpha(on ? 0.6 : 1)
      }
      if (phase === 1 && willShowMenu) ui.showTextMsgMenu(line)
      form.clearTimeout(timer)
      arm(false)
      if (phase === 0) timer = form.setTimeout(LONG_PRESS, () => arm(true), this)
    },
    OnFree: () => form.clearTimeout(timer),
  } as const
}

/** A centred text on a dark capsule: the time between lines, or why a line was refused. */
export function noticeRow(appEnv: AppEnv, id: 'TimeTag' | 'Info', text: string): Row {
  const style = { size: 24, color: id === 'Info' ? WHITE : SAND, align: 1 } as const
  const maxW = contentWidth(appEnv)
  const words = paragraph(appEnv, id, text, maxW, style)
  const w = Math.max(100, words.w + 44)
  const h = words.h + 14
  const { scrW } = appEnv.cssLib
  const capsule = {
    type: 'icon',
    pos: [(scrW - w) / 2, 6],
    w,
    h,
    obj: slices(UI, 'ui_timebox', [8, 8, 8, 8]),
  }
  return {
    h: h + GAP + 8,
    build: () => ({ w: 'FW', h, children: [capsule, words.at((scrW - maxW) / 2, 14)] }),
  }
}
