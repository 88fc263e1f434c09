/*
 * Builds the HUD of a match by altering the description that `matchLayout` returns, instead of
 * describing a second HUD. `olderLayout` holds a table with one function per item id, and
 * `restyle` walks the tree and applies it. Changed items are copies made by spreading, so handlers
 * and children that a change doesn't name are kept.
 */
import type { ItemDesc, Key } from '#host/hud/types.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { PZGM, WHITE } from '#pool/ui/css/style.ts'
import { fade } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { type MatchActions, matchLayout } from '../match/layout.ts'

/** Covers the table until the game starts. */
const COVER: ItemDesc = {
  type: 'icon',
  id: 'BGBox',
  pos: ['FW/2', 'FH/2'],
  w: 'FW',
  h: 'FW*1200/640',
  ...MID,
  obj: { type: 'image', tex_url: 'ixo/Pool/images/cover.png' },
  anis: [fade(20, 0, 0, 2)],
}

type Changes = Readonly<Partial<Record<string, (item: ItemDesc) => ItemDesc>>>

/** Returns the description of an item in which `changes` are applied to the items with these ids, at any depth. */
function restyle(item: ItemDesc, changes: Changes): ItemDesc {
  // Children come first, so a change receives an item whose descendants are already restyled.
  // Empty places in the list stay empty.
  const children = item.children?.map(child => (child ? restyle(child, changes) : child))
  const restyled = children ? { ...item, children } : item
  // The item's own id takes precedence over the one in its `css`. Without an entry for the id,
  // only the changes to its children remain.
  return changes[item.id ?? item.css?.id ?? '']?.(restyled) ?? restyled
}

/**
 * The HUD of a match in the older style, with a cover, icons without captions, and an exit while the opponent is away.
 */
export function olderLayout(css: GameCss, actions: MatchActions): ItemDesc {
  const image = (name: string, id?: string) => ({ type: 'image', id, spl: PZGM, image: name }) as const
  // The new `css` replaces the old one completely, so position and id are carried over. Code that
  // finds the button by its id depends on this.
  const iconOnly = (icon: string) => (item: ItemDesc) => ({
    ...item,
    css: css.btnMenu(item.css?.pos ?? [0, 0], item.css?.id ?? '', icon, ''),
  })
  const ring = (item: ItemDesc) => ({
    ...item,
    w: 80,
    h: 80,
    obj: item.obj && { ...item.obj, spl: PZGM, image: 'img_time_cover' },
  })
  const photo = (item: ItemDesc) => ({ ...item, css: css.boxUserPic([-32, -33], item.css?.id ?? '', 64) })
  const leave: ItemDesc = {
    css: css.stdBtn([0, 80], 'BtnLeave', 150, css.txt.暂时离开, [0, 0.4, 0.8, 1], WHITE),
    ...onTap(() => actions.leave()),
  }
  return restyle(matchLayout(css, actions), {
    // Drops the original item together with its children.
    BGBox: () => COVER,
    ImgVS: item => ({ ...item, pos: ['FW/2', 50], w: 76, h: 50, obj: image('img_vs') }),
    PicFrame: item => ({ ...item, w: 78, h: 78, obj: image('box_user_64') }),
    PicP1: photo,
    PicP2: photo,
    Waits: item => ({ ...item, w: 78, h: 78, obj: item.obj && { ...item.obj, coner: 10 } }),
    HotBoxP1: item => ({ ...item, pos: [-61, 0] }),
    HotBoxP2: item => ({ ...item, pos: [61, 0] }),
    HudTxtTime: item => ({ ...item, obj: item.obj && { ...item.obj, font: css.imgFont['32'] } }),
    MenuBG: item => ({ ...item, anis: [{ ...fade(30, 700, -700, 1, 1), pos_mode: 0 }] }),
    BtnMenu: item => ({
      ...item,
      state_up: image('btn_menu', 'MenuObj'),
      // `this` is the button, not the table of changes. The id 'MenuObj' must match the one given
      // to `state_up` above. The sheet that the caller names is ignored: 'btn_close' becomes
      // 'btn_back', and other names are looked up in PZGM unchanged.
      setBtnImg(this: Key, _sheet: string, name: string) {
        this.requireObj('MenuObj').setSplImage(PZGM, name === 'btn_close' ? 'btn_back' : name)
      },
    }),
    BtnChat: item => ({ ...item, state_up: image('btn_chat') }),
    // `spl` must follow the spread, because `image` has already set it to PZGM.
    ImgOffline: item => ({ ...item, w: 78, h: 21, obj: { ...image('img_offline'), spl: css.txtPzgmSpl } }),
    TimeBox1: ring,
    TimeBox2: ring,
    OfflineInfoBox: item => ({ ...item, h: 300, children: [...(item.children ?? []), leave] }),
    BtnStartRP: iconOnly('start'),
    BtnMenuRound: iconOnly('rounds'),
    BtnMenuGG: iconOnly('gg'),
    BtnMenuExit: iconOnly('exit'),
    // Hidden rather than removed, so the item can still be found by its id.
    BtnMenuShare: item => ({ ...item, display: 0 }),
  })
}
