/*
 * Builds tab bars, the tabs in them and the buttons of a dock. A completed tap goes to the
 * button's `OnClick`, which hands the button to `OnTabCheck` of the screen in `ui`; without that
 * callback the tap does nothing. The click handlers don't release the tab that was current before,
 * so the screen has to do that, for which `tabUp` is there. The bar keeps its highlight in
 * `boxHot`, with the animation `adMove` for moving it.
 */
import type { Animation, Color, DescOf, Drawable, Item, ItemDesc, Key, Size } from '#host/hud/types.ts'
import { Bars, fadingTableBackdrop } from './bars.ts'
import { centredButton, type Layer, label, picture, slices, smart } from './layers.ts'
import { IXOUI, UI, WHITE } from './style.ts'
import type { Place } from './texts.ts'
import { type Marked, type Marks, marks, type UnreadMark } from './unreadMarks.ts'

export interface TabBar extends Item {
  /** The highlight under the current tab's caption. */
  boxHot: Item & { adMove: Animation }
}
/**
 * The fields from `ui` to `kindType` are not set by the description. Whoever creates the tab fills
 * them, and all but `ui` can be left out without losing the tap.
 */
export interface TabButton extends Marked, Pick<Key, 'getChecked' | 'setChecked'> {
  UTxt: Drawable
  DTxt: Drawable
  CTxt: Drawable
  /** Unread count of the tab's page. */
  objMrkBtnTab: UnreadMark
  /** The screen with the tabs. */
  ui?: { OnTabCheck?(button: TabButton): void }
  tabIdx?: number
  /** With 1, choosing the tab hides its unread count. */
  autoHideMark?: 0 | 1
  /** Called on `obj` with `kindType` when the tab is chosen. */
  func?(kindType: unknown): void
  obj?: object
  kindType?: unknown
  tabDown(): void
  tabUp(): void
}
/**
 * Unlike a tab's marks, the mark here is a plain item with a text inside it, so showing it and
 * writing its text are separate steps.
 */
interface DockButton extends Key {
  objMark: Item
  objTextMark: Item
  ui?: { OnTabCheck?(button: DockButton): void }
  tabDown(): void
  tabUp(): void
  setDisplayMark(on: 0 | 1): void
  setMark(text: string | number): void
}

/** The background of `tabs` tabs with the highlight under the current one; `y` is its middle. */
export function tabStrip(y: number, h: number, tabs: number, borders: readonly number[]): ItemDesc {
  // Children are placed from the middle of this item, so the background is moved back by half of
  // its own size. It is 20 larger each way and so sticks out by 10 on every side. On a page 750
  // wide the item is 700 and the background 720, which gives four tabs a highlight of 180 each.
  // `tabs` must be above 0, as it divides the width.
  return {
    type: 'item',
    pos: ['FW/2', y],
    w: 'FW-50',
    h,
    anchor_h: 1,
    anchor_v: 1,
    children: [
      {
        type: 'icon',
        id: 'BtnDock',
        pos: ['-(FW+20)/2', '-(FH+20)/2'],
        w: 'FW+20',
        h: 'FH+20',
        obj: slices(IXOUI, 'box_rndbox40', borders),
        children: [
          {
            type: 'icon',
            id: 'BoxHot',
            w: `FW/${tabs}`,
            h: 'FH',
            obj: slices(IXOUI, 'box_rndbox40_w', borders),
            anis: [{ type: 'std', id: 'AdMove' }],
            // The animation is fetched by its position, so `AdMove` has to stay first in `anis`.
            OnCreate(this: TabBar['boxHot']) {
              this.adMove = this.requireAni(0)
            },
          },
        ],
      },
    ],
  }
}
/**
 * Used as the bar's `OnCreate`; it depends on the id `BoxHot` that `tabStrip` sets.
 */
export function findHighlight(this: TabBar) {
  this.boxHot = this.requireItem<TabBar['boxHot']>('BoxHot')
}
/** A tab's appearance without its behaviour; `drawCaption` draws its caption in each state. */
export const tabFace = (
  css: Pick<Marks, 'mrkUnread'>,
  pos: Place,
  id: string,
  w: Size,
  drawCaption: (textId: 'UTxt' | 'DTxt' | 'CTxt', down: number) => Layer,
) => ({
  ...centredButton(pos, id, typeof w === 'number' ? w - 1 : `${w}-1`, 'FH-2'),
  kind: 2,
  audio_down: 'audio/click.wav',
  state_up: smart(drawCaption('UTxt', 0)),
  state_down: smart(drawCaption('DTxt', 2)),
  state_checked: smart(drawCaption('CTxt', 0)),
  children: [css.mrkUnread([0, 'FH/2-6'], 'MrkBtnTab', '', 32, 32)],
})

/** Tab bars and their buttons. */
export class Tabs extends Bars {
  /** A title over a strip for `btnNum` tabs. The screen lays out the tabs and moves `boxHot` under the current one. */
  boxUITab(pos: Place, id: string, text: string, btnNum: number, _btnW?: number): ItemDesc {
    const { titleH, tabH, uiTopGap } = this
    // Without an extra gap this is 160 + 80 + 21 = 261. The strip's middle is then at 208 and its
    // background, 100 high, ends at 258, just inside. The backdrop goes 20 further and is given
    // its height as a share of `scrH`, which is 0 until `init` has run.
    const h = titleH + tabH + 21 + uiTopGap
    return {
      type: 'item',
      id,
      pos,
      w: 'FW',
      h,
      children: [
        { type: 'icon', w: 'FW', h: h + 20, clip: 1, obj: fadingTableBackdrop((h + 20) / this.scrH) },
        this.barTitle(text, 20),
        tabStrip(titleH + tabH / 2 + 8 + uiTopGap, tabH, btnNum, [24, 0, 24, 0]),
      ],
      OnCreate: findHighlight,
    }
  }

  /** The button of a tab. `w` is the width of its place in the bar. */
  btnUITab(pos: Place, id: string, w: Size, _idx: number, text: string, _last?: 0 | 1): DescOf<TabButton> {
    // The button comes out 1 narrower than its place, so neighbours don't touch: 180 becomes 179.
    // Its origin is its middle, which is why the mark's place is reckoned from half the width.
    return {
      ...tabFace(this, pos, id, w, (textId, smty) =>
        label(this, 'big', text, undefined, { id: textId, smtx: 10, smty, smtw: 'FW-20' }),
      ),
      ...marks(this, item => [item.getW() / 2 - 20, -22]),
      OnCreate(this: TabButton) {
        this.UTxt = this.requireObj('UTxt')
        this.DTxt = this.requireObj('DTxt')
        this.CTxt = this.requireObj('CTxt')
        this.objMrkBtnTab = this.requireItem<UnreadMark>('MrkBtnTab')
      },
      setText(this: TabButton, caption: string) {
        for (const obj of [this.UTxt, this.DTxt, this.CTxt]) obj.setText(caption)
      },
      tabDown,
      tabUp,
      // Ignores anything but a completed tap with a code other than 0. The screen is told first
      // and touch input is switched off afterwards, so the tab ends up deaf to taps whatever the
      // callback did about that. `func` runs last, when the marks are already hidden.
      OnClick(this: TabButton, msg: number, code: number) {
        if (msg !== 1 || !code || !this.ui?.OnTabCheck) return
        this.ui.OnTabCheck(this)
        this.setUIEvent(0)
        // `objMark` may not exist yet and goes only if `autoHideMark` asks for it. `objMrkBtnTab`
        // is part of every tab built here and is hidden in any case.
        if (this.autoHideMark) this.objMark?.setDisplay(0)
        this.objMrkBtnTab.setDisplay(0)
        this.func?.call(this.obj, this.kindType)
      },
    }
  }

  /** Uncalled. */
  boxUIDock(pos: Place, _id?: string, _h?: Size, _text?: string): ItemDesc {
    return {
      type: 'icon',
      pos,
      w: this.scrW,
      h: this.dockH,
      obj: smart(
        { type: 'box', color: [0, 0, 0, 0.9] },
        { type: 'box', color: [0.5, 0.5, 0.5, 0.9], smth: 1 },
      ),
    }
  }
  /** Uncalled. */
  btnUIDock(
    pos: Place,
    id: string,
    icon: string,
    text: string,
    _w?: Size,
    _h?: Size,
    _idx?: number,
  ): DescOf<DockButton> {
    const { txtSize, txtFont } = this
    const sprite = (size: number, color: Color) => picture(IXOUI, `icon_120_${icon}`, size, { color })
    // Used twice at rest: black at 115 and then white at 113, which gives the caption a shadow 2
    // below it.
    const name = (y: number, color: Color, edge_color?: Color) =>
      ({
        type: 'text',
        text,
        color,
        edge_color,
        font: txtFont.small,
        font_size: txtSize.small,
        align_h: 1,
        smty: y,
        smth: txtSize.small,
      }) as const
    const grey: Color = [0.55, 0.55, 0.55, 0.5]
    // The checked state has no caption, because its icon takes up the whole 140 of the button. The
    // mark's place counts from the middle, so 35 and -35 put it in the upper right quarter.
    return {
      ...centredButton(pos, id, 140, 140),
      kind: 2,
      audio_down: 'audio/click.wav',
      state_up: smart(
        sprite(100, [0.95, 0.95, 0.95, 1]),
        name(115, [0, 0, 0, 1], [0, 0, 0, 1]),
        name(113, WHITE),
      ),
      state_checked: smart(sprite(140, WHITE)),
      state_disabled: smart(sprite(100, grey), name(113, grey)),
      children: [
        {
          type: 'icon',
          id: 'Mark',
          pos: [35, -35],
          w: 32,
          h: 32,
          anchor_h: 1,
          anchor_v: 1,
          display: 0,
          obj: { type: 'image', spl: UI, image: 'ui_unread_mark' },
          children: [this.txtSmall([0, 0], 'TextMark', '', 32, 1, WHITE, 1, 1)],
        },
      ],
      OnCreate(this: DockButton) {
        this.objMark = this.requireItem('Mark')
        this.objTextMark = this.requireItem('TextMark')
      },
      // Showing the mark this way empties its text, leaving a bare dot. Hiding it leaves the text
      // as it was.
      setDisplayMark(this: DockButton, on: 0 | 1) {
        this.objMark.setDisplay(on)
        if (on) this.objTextMark.setText('')
      },
      // Shows the mark for any value, 0 and an empty string included; use `setDisplayMark(0)` to
      // hide it.
      setMark(this: DockButton, count: string | number) {
        this.objMark.setDisplay(1)
        this.objTextMark.setText(count)
      },
      tabDown,
      tabUp,
      OnClick(this: DockButton, msg: number, code: number) {
        if (msg !== 1 || !code || !this.ui?.OnTabCheck) return
        // Comes before the callback, unlike in `btnUITab`, so a screen that switches touch input
        // back on in `OnTabCheck` has the last word.
        this.setUIEvent(0)
        this.ui.OnTabCheck(this)
      },
    }
  }
}

/**
 * Makes a button the current one and stops further taps on it, so choosing it again doesn't call
 * the screen twice.
 */
function tabDown(this: Key) {
  this.setChecked(1)
  this.setUIEvent(0)
}
/**
 * Has to be called on the tab that is left; until then it stays checked and takes no taps.
 */
function tabUp(this: Key) {
  this.setChecked(0)
  this.setUIEvent(1)
}
