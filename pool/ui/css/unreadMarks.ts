import type { DescOf, Item } from '#host/hud/types.ts'
import { UI, WHITE } from './style.ts'
import { type Place, Texts } from './texts.ts'

/** A red mark with the number of what is unread. */
export interface UnreadMark extends Item {
  objText: Item
  /** Shows the number, as "99+" above 99. At 0 the mark is hidden. */
  setNum(count: number | string): void
}
/** An item with an unread count on its corner. */
export interface Marked extends Item {
  objMark: UnreadMark | null
  /** Shows a dot without a number. */
  showMark(count?: number): void
  setMark(count: number): void
  hideMark(): void
}
/** Members of an item that can carry an unread count. `at` gives the place of the mark, as that of a child. */
export const marks = (
  lib: Pick<Marks, 'mrkUnread'>,
  at: (item: Item) => readonly number[],
): Pick<Marked, 'objMark' | 'showMark' | 'setMark' | 'hideMark'> => {
  const add = (item: Marked) => {
    item.objMark = item.appendNewChild<UnreadMark>(lib.mrkUnread(at(item), 'Mark', '', 32, 32))
    return item.objMark
  }
  return {
    objMark: null,
    showMark(this: Marked) {
      this.hideMark()
      add(this).setDisplay(1)
    },
    setMark(this: Marked, count) {
      ;(this.objMark ?? add(this)).setNum(count)
    },
    hideMark(this: Marked) {
      if (this.objMark) this.removeChild(this.objMark)
      this.objMark = null
    },
  }
}

/** The red mark that counts what is unread. */
export class Marks extends Texts {
  /** A red mark. With an empty `num` it is a dot, which is hidden at first. */
  mrkUnread(pos: Place, id: string, num: number | string, w: number, h: number): DescOf<UnreadMark> {
    return {
      type: 'autosize',
      id,
      pos,
      w,
      h,
      anchor_h: 1,
      anchor_v: 1,
      auto_w: 1,
      auto_h: 0,
      auto_dw: 10,
      min_w: 32,
      auto_obj: 'ObjText',
      obj: { type: '3x3', spl: UI, image: 'ui_unread_mark', size3x3: [15, 15, 15, 15] },
      children: [
        {
          type: 'icon',
          id: 'ObjText',
          anchor_h: 1,
          anchor_v: 1,
          obj: { type: 'text', font: this.txtFont.small, font_size: this.txtSize.small, color: WHITE },
        },
      ],
      OnCreate(this: UnreadMark) {
        this.objText = this.requireItem('ObjText')
        this.setNum(num)
      },
      setNum(this: UnreadMark, count: number | string) {
        const number = Number(count)
        if (number > 0) this.objText.setText(number > 99 ? '99+' : number)
        this.setDisplay(number > 0 ? 1 : 0)
      },
    }
  }
}
