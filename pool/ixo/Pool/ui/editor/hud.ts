/*
 * Builds the editor's controls and keeps them in step with its state. The bars and slot buttons
 * are made once from the number of balls and coins, and their clicks go straight to the editor and
 * its helpers. Nothing here changes the layout: after a change, `updateSlots` and `showGroup` must
 * be called to redraw the marks. The heights of the two bars also fix the space that is left for
 * the side panels, so both are worked out in one place, the constructor of `EditorHud`.
 */
import type { Item, ItemDesc, Key } from '#host/hud/types.ts'
import { EASE, GMXS, GOLD, PZGM, WHITE } from '#pool/ui/css/style.ts'
import type { CoinType } from '../../game/editor/editCoins.ts'
import { fade } from '../aim/buttons.ts'
import type { stEditTab } from './stEditTab.ts'
import { editorTexts } from './texts.ts'
import { button, caption, PANEL_W, panel, pushButton, type Rect, ROW_W } from './widgets.ts'

const MARGIN = 6
/**
 * Fits two rows of buttons: the second starts at 66, is 48 high and leaves 10 below it.
 */
const TOP_H = 124
const SLOTS_IN_ROW = 16
/**
 * Sixteen slots end at 10 + 15 * 45 + 42 = 727, inside a bar that is 738 wide on a page of 750.
 */
const SLOT_PITCH = 45
const SLOT = 42
/**
 * Height that the bottom bar needs besides its slot rows: the gap above them and the row of
 * commands, which starts 58 above the lower edge.
 */
const COMMANDS_H = 76
const TAB = { w: 30, h: 56 }
const SLIDE_TICKS = 8
/** Distance from which a bar slides in. */
const BAR_SLIDE = 200

/**
 * A group's number is its index minus 1, so these are -1 to 2. Clicks and `showGroup` both count
 * this way, and a new order here would change the numbers.
 */
const GROUPS = ['任意球', '全色球', '花色球', '黑八'] as const
const COIN_PICTURES: Record<CoinType, readonly [spl: string, image: string]> = {
  coin: [PZGM, 'img_coin'],
  bomb: [GMXS, 'img_ballsnk_07'],
  block: [GMXS, 'img_ballsnk_03'],
}

const numbers = (length: number) => Array.from({ length }, (_, i) => i)
const rowsOf = (slots: number) => Math.ceil(slots / SLOTS_IN_ROW)
/** Position and width of item `i` of `count` in a bar. */
const across = (i: number, count: number, y: number) => {
  // For 4 items the pitch is 728 / 4 = 182 and the width 174. The last one runs from 555 to 729,
  // which leaves 9 on the right as on the left.
  const pitch = (750 - 2 * MARGIN - 10) / count
  return { pos: [9 + i * pitch, y], w: pitch - 8, h: 48 }
}

const picture = (id: string, [spl, image]: readonly [string, string]): ItemDesc => ({
  type: 'icon',
  id,
  pos: [6, 6],
  w: SLOT - 12,
  h: SLOT - 12,
  ui_event: 0,
  obj: { type: 'image', spl, image },
})
/**
 * Reaches 4 beyond a coin's picture on each side, so it shows as a red rim around it.
 */
const UNPLAYED: ItemDesc = {
  type: 'icon',
  id: 'Unplayed',
  pos: [2, 2],
  w: SLOT - 4,
  h: SLOT - 4,
  ui_event: 0,
  obj: { type: 'box', color: [0.75, 0.12, 0.1, 1], coner: 6 },
}
function slotButton(id: string, place: number, pictures: ItemDesc[], click: () => void) {
  // Place 17 is column 1 of row 1, at [55, 55].
  const pos = [10 + (place % SLOTS_IN_ROW) * SLOT_PITCH, 10 + Math.floor(place / SLOTS_IN_ROW) * SLOT_PITCH]
  const mark = caption('Used', { pos: [SLOT - 14, SLOT - 20], w: 14, h: 20 }, 'x', 18, GOLD, 1)
  return button(id, { pos, w: SLOT, h: SLOT }, [...pictures, mark], click)
}

/**
 * The animation made here is what `EditorHud.fadeIn` plays; the sign of `slide` sets the side from
 * which the bar comes.
 */
const bar = (id: string, rect: Rect, slide: number, children: ItemDesc[]): ItemDesc => ({
  ...panel(id, rect, children),
  anis: [fade(20, 0, slide)],
})

function topBar(editor: stEditTab): ItemDesc {
  const { txtLib: txt, cssLib, uiGameUI } = editor.ixo
  const rect = { pos: [MARGIN, MARGIN + Math.max(cssLib.uiTopGap, 0)], w: `FW-${2 * MARGIN}`, h: TOP_H }
  return bar('TopBox', rect, -BAR_SLIDE, [
    ...GROUPS.map((name, i) =>
      button(`BtnType${i - 1}`, across(i, 4, 10), txt[name], () => editor.OnTypeClick(i - 1)),
    ),
    pushButton('BtnReset', across(0, 4, 66), txt.重置, () => editor.resetTab()),
    pushButton('BtnExit', across(1, 4, 66), txt.退出, () => uiGameUI.closeUI()),
    { ...pushButton('BtnShoot', across(2, 4, 66), txt.击球, () => editor.testShot.shootBall()), display: 0 },
    pushButton('BtnAim', across(3, 4, 66), txt.瞄准, () => editor.files.enterAimMode()),
  ])
}

function bottomBar(editor: stEditTab, h: number): ItemDesc {
  const { ballNum, coinNum } = editor.logic
  // Every coin button holds the pictures of all types, and `updateSlots` shows one of them. A
  // change of type therefore needs no new button.
  const coinPictures = [
    UNPLAYED,
    ...Object.entries(COIN_PICTURES).map(([type, source]) => picture(`Pic_${type}`, source)),
  ]
  // Coins take up whole rows, so that the balls begin on a new one: 20 coins fill two rows, and
  // the first ball gets place 32.
  const firstBall = rowsOf(coinNum) * SLOTS_IN_ROW
  const txt = editorTexts(editor.ixo.page)
  const commands = [
    ['BtnDel', txt.删除, () => editor.delBall()],
    ['BtnLoad', txt.读取, () => editor.files.loadTab()],
    ['BtnSave', txt.保存, () => editor.files.saveTab()],
    ['BtnAIPlace', txt.AI摆球, () => editor.testShot.startAIPlace()],
    ['BtnAIAim', txt.AI瞄准, () => editor.testShot.startAIAim()],
  ] as const
  return bar('BtmBox', { pos: [MARGIN, `FH-${h + MARGIN}`], w: `FW-${2 * MARGIN}`, h }, BAR_SLIDE, [
    ...numbers(coinNum).map(n => slotButton(`BtnCoin${n}`, n, coinPictures, () => editor.OnCoinClick(n))),
    ...numbers(ballNum).map(n =>
      slotButton(`BtnBall${n}`, firstBall + n, [picture('Pic_ball', [GMXS, editor.ballImage(n)])], () =>
        editor.OnBallClick(n),
      ),
    ),
    ...commands.map(([id, text, click], i) => pushButton(id, across(i, 5, h - 58), text, click)),
  ])
}

/** A panel beside the table, which can slide out of the page. */
export class SidePanel {
  readonly box: Item
  /**
   * Must have its value before the constructor's body runs, which reads it through `#x` and
   * `#arrow`.
   */
  #isOpen = true

  constructor(
    parent: Item,
    private readonly side: 'Left' | 'Right',
    private readonly top: number,
    bottom: number,
    header: readonly ItemDesc[] = [],
  ) {
    // The captions of a header reach down to 66, so the list starts below them.
    const listY = header.length ? 76 : 8
    // The tab sits outside the panel, on the side towards the table. It stays within reach when
    // the panel has slid out of the page.
    const tabX = side === 'Left' ? PANEL_W + 2 : -TAB.w - 2
    const list: ItemDesc = {
      type: 'scrollbox',
      id: 'AttList',
      pos: [8, listY],
      w: ROW_W,
      h: `FH-${listY + 8}`,
      clip: 1,
    }
    const tab = pushButton('SwitchBtn', { pos: [tabX, 0], ...TAB }, this.#arrow, () =>
      this.setOpen(!this.#isOpen),
    )
    this.box = parent.appendNewChild({
      id: `${side}Box`,
      pos: [this.#x, top],
      w: PANEL_W,
      h: `FH-${top + bottom}`,
      anis: [{ type: 'std' }],
      children: [panel('Back', { w: 'FW', h: 'FH' }, []), ...header, list, tab],
    })
  }
  /**
   * Closed, the left panel is at -PANEL_W and the right one at 750, each just outside its edge.
   */
  get #x() {
    const fromEdge = this.#isOpen ? 0 : -PANEL_W
    return this.side === 'Left' ? fromEdge : 750 - PANEL_W - fromEdge
  }
  /**
   * Points the way the panel will move next: left for an open left panel or a closed right one.
   */
  get #arrow() {
    return this.#isOpen === (this.side === 'Left') ? '《' : '》'
  }
  setOpen(isOpen: boolean) {
    if (isOpen === this.#isOpen) return
    this.#isOpen = isOpen
    this.box.requireItem('SwitchBtn').requireItem('Label').setText(this.#arrow)
    this.box.requireAni(0).startAniEx([this.#x, this.top], 1, 1, SLIDE_TICKS)
  }
}

/** The editor's controls: two bars above and below the table, and two panels beside it. */
export class EditorHud {
  readonly uiBox: Item
  readonly left: SidePanel
  readonly right: SidePanel
  readonly #ballBtns: Key[]
  readonly #coinBtns: Key[]

  constructor(private readonly editor: stEditTab) {
    const { ixo, logic } = editor
    // Balls and coins are rounded up to rows separately, as `bottomBar` places them. With 16 balls
    // and 20 coins this is 3 * 45 + 76 = 211.
    const barH = (rowsOf(logic.ballNum) + rowsOf(logic.coinNum)) * SLOT_PITCH + COMMANDS_H
    const [top, bottom] = [TOP_H + 2 * MARGIN + Math.max(ixo.cssLib.uiTopGap, 0), barH + 2 * MARGIN]
    const children = [topBar(editor), bottomBar(editor, barH)]
    this.uiBox = ixo.gameUIBox.appendNewChild({ id: 'HudEdit', w: 'FW', h: 'FH', display: 0, children })
    this.left = new SidePanel(this.uiBox, 'Left', top, bottom, [
      caption('FileCaption', { pos: [10, 8], w: ROW_W, h: 24 }, 'FileName', 18, GOLD),
      caption('FilenameObj', { pos: [10, 32], w: ROW_W - 4, h: 34 }, '', 24, WHITE),
    ])
    this.right = new SidePanel(this.uiBox, 'Right', top, bottom)
    // Index n of these lists is slot n, which `updateSlots` relies on.
    this.#ballBtns = numbers(logic.ballNum).map(n => this.uiBox.requireItem<Key>(`BtnBall${n}`))
    this.#coinBtns = numbers(logic.coinNum).map(n => this.uiBox.requireItem<Key>(`BtnCoin${n}`))
  }

  fadeIn() {
    this.uiBox.setDisplay(1)
    for (const id of ['TopBox', 'BtmBox']) this.uiBox.requireItem(id).fadeIn(20, EASE.overshoot)
  }
  /** Shows on each slot's button what the slot contains, and if it is selected. Coins that no stage would use are red. */
  updateSlots() {
    const { logic, curBallIdx, curCoinIdx } = this.editor
    const unplayed = logic.unplayedCoins().map(coin => coin.coinIdx)
    const show = (key: Key, isUsed: boolean, isSelected: boolean) => {
      key.setChecked(isSelected)
      key.requireItem('Used').setDisplay(isUsed)
    }
    for (const [n, key] of this.#ballBtns.entries()) show(key, !!logic.ballAt(n), n === curBallIdx)
    for (const [n, key] of this.#coinBtns.entries()) {
      const held = logic.editCoins.at(n)?.design.coinType
      show(key, !!held, n === curCoinIdx)
      key.requireItem('Unplayed').setDisplay(unplayed.includes(n))
      // An empty slot shows the picture of a plain coin, and the next step dims it to tell it from
      // a slot that holds one.
      for (const type of Object.keys(COIN_PICTURES))
        key.requireItem(`Pic_${type}`).setDisplay(type === (held ?? 'coin'))
      key.requireItem('Pic_coin').setCurShowAlpha(held ? 1 : 0.35)
    }
  }
  showGroup(group: number) {
    for (const i of GROUPS.keys()) this.uiBox.requireItem<Key>(`BtnType${i - 1}`).setChecked(i - 1 === group)
  }
}
