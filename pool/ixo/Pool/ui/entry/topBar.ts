/*
 * Describes the bar above the menus, finds the parts of it that change, and formats the line with
 * chips and gems. The start screen passes its modes to `topBar`, builds the items from the
 * description, and then calls `findTopBar` with the tags of the same modes; item ids are what ties
 * the two together. The mode marks lie on top of each other in one box and start hidden, so that
 * the screen can fade one out while the next fades in. Later changes go through the items that
 * were found.
 */
import type { Item, ItemDesc, TextRun } from '#host/hud/types.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import { slices } from '#pool/ui/css/layers.ts'
import { UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { ModeTag } from '#pool/ui/dlc/dock/buttons.ts'
import type { EntryCss } from './cssPoolEntry.ts'
import { newMark } from './newMark.ts'

/** Picture and name of a mode in the top bar. */
export interface ModeMark {
  tag: ModeTag
  image: string
  /**
   * Key into `txt.uiMainDock`, not the text that is shown, so it stays the same whatever the
   * language.
   */
  caption: '闯关游戏' | '快速练习' | '在线游戏' | '大奖赛'
}

const BUTTON = { type: 'key', anchor_h: 1, anchor_v: 1, down_scale: 0.95, audio_down: 'audio/button4.wav' }
/** Width of the number of chips, in characters. It keeps the gems in place; only a longer number moves them. */
const CHIPS_W = 13
const GAP = '  '

const image = (name: string) => ({ type: 'image', spl: UIXS, image: name }) as const

/** The top bar, with the player, his chips and gems, the name of the mode, and the gift button. */
export function topBar(
  css: EntryCss,
  modes: readonly ModeMark[],
  onTap: { user(): void; gifts(): void },
): ItemDesc {
  const { scrW, txtSize, txt } = css
  // Middle of the gift button. On a screen 750 wide it is 694, so the button, 110 wide, ends 1
  // before the edge, and the box of the modes gets a width of 694 - 52 - 462 = 180.
  const giftX = scrW - 56
  return {
    type: 'item',
    id: 'TopBox',
    pos: [0, css.menuTop - 100],
    w: scrW,
    h: 100,
    children: [
      {
        ...BUTTON,
        id: 'BtnUser',
        pos: [64, 58],
        w: 110,
        h: 110,
        state_up: image('icon100_user'),
        children: [{ css: css.boxUserR([0, 0], 'HudUserPic', 90), ui_event: 0 }],
        // Codes other than 1 are ignored, so that they don't reach the callback.
        OnClick: msg => {
          if (msg === 1) onTap.user()
        },
      },
      {
        type: 'icon',
        id: 'TxtUserName',
        pos: [128, 12],
        w: 324,
        h: txtSize.large + 6,
        obj: {
          type: 'text',
          text: txt.玩家,
          color: WHITE,
          font: css.roundFont,
          font_size: 36,
          align_v: 1,
          fit_scale: 1,
        },
      },
      {
        type: 'icon',
        id: 'HudResBg',
        pos: [122, 62],
        w: 330,
        h: 40,
        obj: slices(UIXS, 'box_res_bg', [20, 0, 20, 0]),
        children: [
          {
            type: 'icon',
            id: 'TxtResNum',
            pos: [12, 0],
            w: 'FW-16',
            h: 'FH',
            obj: { type: 'text', font_size: 24, color: WHITE, align_v: 1, fit_scale: 1 },
          },
        ],
      },
      {
        type: 'item',
        id: 'ModeTopBox',
        pos: [462, 32],
        w: giftX - 52 - 462,
        h: 50,
        children: modes.map(({ tag, image: picture, caption }) => ({
          type: 'item',
          id: `HudMode${tag}`,
          w: 'FW',
          h: 'FH',
          display: 0,
          anis: [{ type: 'std', play_mode: 1, ani_time: 10 }],
          children: [
            { type: 'icon', id: 'Mark', w: 50, h: 50, obj: image(picture) },
            {
              type: 'icon',
              id: 'Label',
              pos: [54, 0],
              w: 'FW-58',
              h: 'FH',
              obj: {
                type: 'text',
                text: txt.uiMainDock[caption],
                color: WHITE,
                font: css.roundFont,
                font_size: 30,
                align_v: 1,
                fit_scale: 1,
              },
            },
          ],
        })),
      },
      {
        ...BUTTON,
        id: 'BtnGift',
        pos: [giftX, 58],
        w: 110,
        h: 110,
        state_up: image('img_gifts_bg'),
        children: [
          { type: 'icon', w: 76, h: 76, anchor_h: 1, anchor_v: 1, obj: image('icon100_gift') },
          newMark([32, -34], 'HudNewGift', false),
          {
            type: 'icon',
            id: 'HudNewGiftPoint',
            pos: [32, -34],
            w: 50,
            h: 50,
            anchor_h: 1,
            anchor_v: 1,
            blend_mode: 2,
            display: 0,
            obj: image('img_redpoint'),
          },
        ],
        OnClick: msg => {
          if (msg === 1) onTap.gifts()
        },
      },
    ],
  }
}

/** The items of the top bar that change. */
export type TopBar = ReturnType<typeof findTopBar>
/**
 * Call it once the items exist. `tags` must hold each mode that was given to `topBar`: the cast to
 * a full record hides a tag that is left out, and its entry would then be undefined.
 */
export function findTopBar(box: Item, tags: readonly ModeTag[]) {
  const find = <T extends Item = Item>(id: string) => box.requireItem<T>(id)
  return {
    userPic: find<RoundUserBox>('HudUserPic'),
    userName: find('TxtUserName'),
    resNum: find('TxtResNum'),
    /** Marks that are shown while a gift can be claimed. */
    giftMarks: [find('HudNewGift'), find('HudNewGiftPoint')],
    modes: Object.fromEntries(tags.map(tag => [tag, find(`HudMode${tag}`)])) as Record<ModeTag, Item>,
  }
}

/** Chips and gems in one line. */
export function resLine(font: string, chips: string, gems: string): TextRun[] {
  const icon = (name: string): TextRun => ({ obj: image(name), ow: 32, oh: 36, dw: 36, ox: -5, av: 1 })
  const number = (t: string): TextRun => ({ t, font, font_size: 24, color: WHITE, av: 1 })
  // Only the chips are padded. A count of 10 characters takes 1 + 10 + 2 = 13 and just fills the
  // width; one of 11 makes 14 and pushes the gems on. The dashes `--` give 5 characters, so 8
  // spaces are added.
  return [
    icon('img64_chip'),
    number(` ${chips}${GAP}`.padEnd(CHIPS_W)),
    icon('img64_gem'),
    number(` ${gems}`),
  ]
}
