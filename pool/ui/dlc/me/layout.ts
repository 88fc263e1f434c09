/*
 * Describes the player's page as plain data and later finds the items in it that change.
 * `meLayout` builds four groups of known height, stacks them, and puts them into a scroll box
 * under the title bar; taps and switches go out through `MeHooks`. Once the page exists,
 * `findMeParts` looks up its changing items by id. An id must therefore be the same in the
 * description and in the lookup.
 */
import type { DescOf, Edit, Item, ItemDesc, Key, ScrollBox } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import type { RoundUserBox } from '../../css/boxes.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { type Layer, onTap, slices, smart } from '../../css/layers.ts'
import type { PhotoRowButton, RowButton } from '../../css/rows.ts'
import { IXOUI, SAND, UI, UIXS, WHITE } from '../../css/style.ts'
import { BAR_H } from '../dock/bar.ts'
import { type ArrowRow, glassGroup, rowGroup, SIDE } from './groups.ts'

/**
 * The page supplies these. They run on the player's input, except for the two row lists, which are
 * read while the layout is built.
 */
interface MeHooks {
  user(): void
  medal(): void
  marks(): void
  games(): void
  photos(): void
  signature(): void
  sound(on: 0 | 1): void
  music(on: 0 | 1): void
  subAimRate(): void
  addAimRate(): void
  /** Rows of the third group; `more` has those of the fourth. */
  account: readonly ArrowRow[]
  more: readonly ArrowRow[]
}

const GAP = 10
/**
 * The last hairline at 710 plus one row step of 170. The lines above it, at 370 and 540, keep the
 * same step, and each row starts 5 below its line.
 */
const GROUP1_H = 880
/**
 * Three bands of 150: sound, music and the aim rate, parted by hairlines at 150 and 300.
 */
const GROUP2_H = 450
/**
 * Free space above the content inside the list, so that the first group starts clear of the title
 * bar, which lies over the list.
 */
const TITLE_SPACE = 160

/** The player's own page: who he is, what he has won, and his settings. */
export function meLayout(css: CssLib, hooks: MeHooks): ItemDesc[] {
  const { scrH, titleH, uiTopGap, uiBottomGap, txt } = css
  // The y of 0 is provisional; the loop below sets the real one from the heights.
  const groups = [
    glassGroup('GrpBox1', 0, GROUP1_H, [370, 540, 710], player(css, hooks)),
    glassGroup('GrpBox2', 0, GROUP2_H, [150, 300], options(css, hooks)),
    rowGroup(css, 'GrpBox4', 0, hooks.account),
    rowGroup(css, 'GrpBox5', 0, hooks.more),
  ]
  // With three rows in each of the last two groups, their tops are 20, 910, 1370 and 1890: each is
  // the previous top plus that group's height and the gap. `y` ends at 2410, from which the
  // version text and the content's height are derived.
  let y = 20
  const placed = groups.map(box => {
    // Copies the group with its final position and leaves the original as it was.
    const at = { ...box, pos: [SIDE, y] }
    y += box.h + GAP
    return at
  })
  const content: ItemDesc = {
    type: 'item',
    w: 'FW',
    h: y + 60,
    children: [...placed, css.txtSmall(['FW/2', y + 10], 'TxtVersion', version(css), 'FW-40', 1, SAND, 0, 1)],
  }
  // The list fills the screen between the top gap and the dock's bar. A negative top gap counts as
  // 0 in both its position and its height, so the two stay in step. The title bar comes after the
  // list and so lies over it.
  return [
    {
      type: 'scrollbox',
      id: 'MeList',
      pos: [0, Math.max(uiTopGap, 0)],
      w: 'FW',
      h: scrH - Math.max(uiTopGap, 0) - BAR_H - uiBottomGap,
      top_space: TITLE_SPACE,
      clip: 1,
      // A method and not an arrow function, because `this` has to be the scroll box that was just
      // created.
      OnCreate(this: ScrollBox) {
        this.addItem(content)
      },
    },
    css.boxUITitle([0, 0], 'TitleBar', titleH, txt.uiMainDock.我),
  ]
}

/**
 * Joins the two versions with a dot: an app version of 1.2 and a script version of 3 give V1.2.3.
 */
function version({ page }: CssLib) {
  const { appVsn, jsVsn } = page.appEnv.clientInfo
  return `V${appVsn}.${jsVsn}`
}

/**
 * Positions are relative to the group. The decal row has no icon of its own: `HudMark` lies where
 * the icon would be and takes no taps, so that they reach the row. Its red point starts hidden and
 * is switched on for new decals.
 */
function player(css: CssLib, hooks: MeHooks): ItemDesc[] {
  const { uiMineTab, uiSet } = css.txt
  return [
    userBar(css, hooks),
    signatureBar(css, hooks),
    {
      css: css.iconRowBtn([0, 205], 'Medal', uiMineTab.勋章, 1, 'badge'),
      ...onTap(hooks.medal),
    },
    {
      css: css.iconRowBtn([0, 375], 'BtnMark', uiMineTab.桌面图案, 1, ''),
      ...onTap(hooks.marks),
    },
    {
      type: 'icon',
      id: 'HudMark',
      pos: [70, 455],
      w: 64,
      h: 64,
      anchor_h: 1,
      anchor_v: 1,
      ui_event: 0,
      obj: { type: 'image' },
      children: [
        {
          type: 'icon',
          id: 'MarkPoint',
          pos: [34, -34],
          w: 32,
          h: 32,
          anchor_h: 1,
          anchor_v: 1,
          display: 0,
          obj: { type: 'image', spl: UI, image: 'ui_unread_mark' },
        },
      ],
    },
    { css: css.iconRowBtn([0, 545], 'BtnMyGames', uiSet.我的游戏, 1, 'game'), ...onTap(hooks.games) },
    { css: css.iconPersonPhotoRowBtn([0, 715], 'Photo', uiMineTab.相册, 1, 'photo'), ...onTap(hooks.photos) },
    { ...css.txtLarge([120, 795], 'TxtAlbum', uiMineTab.相册, 400, 0, WHITE, 1, 0, 'b'), ui_event: 0 },
  ]
}

/** A short text on a coloured pill. */
const badge = (id: string, x: number, w: number, image: string, children: ItemDesc[]): ItemDesc => ({
  type: 'icon',
  id,
  pos: [x, 96],
  w,
  h: 36,
  obj: slices(IXOUI, image, [20, 0, 20, 0], { id: `${id}Bg` }),
  children,
})
/**
 * The id belongs to the text object inside, not to the icon around it. So `findMeParts` has to
 * fetch it with `requireObj`, while the pill itself is an item.
 */
const badgeText = (css: CssLib, id: string, x: number, w: number | string): ItemDesc => ({
  type: 'icon',
  pos: [x, 0],
  w,
  h: 'FH',
  obj: {
    type: 'text',
    id,
    color: WHITE,
    font_size: css.txtSize.small,
    style: 'b',
    align_h: 1,
    align_v: 1,
    fit_scale: 1,
  },
})

/**
 * The whole bar is one key, and the face on it takes no taps, so a tap there opens the profile as
 * well. The guest text occupies the same place as the sex and zodiac pills; the page must show
 * either the one or the others.
 */
function userBar(css: CssLib, hooks: MeHooks): ItemDesc {
  const { uiMineTab, uiChange } = css.txt
  // Inset by 10 on each side, hence the 20 taken off width and height.
  const pressed: Layer = {
    type: 'box',
    color: [1, 0.95, 0.8, 0.2],
    coner: 24,
    smtx: 10,
    smty: 10,
    smtw: 'FW-20',
    smth: 'FH-20',
  }
  return {
    type: 'key',
    id: 'UserBar',
    w: 'FW',
    h: 146,
    audio_down: 'audio/button2.wav',
    state_down: smart(pressed),
    ...onTap(hooks.user),
    children: [
      {
        type: 'icon',
        pos: [78, 74],
        w: 116,
        h: 116,
        anchor_h: 1,
        anchor_v: 1,
        obj: { type: 'image', spl: IXOUI, image: 'icon_100_user' },
      },
      { css: css.boxUserR([78, 74], 'Face', 96), ui_event: 0 },
      css.txtLarge([150, 16], 'Name', '', 'FW-240', 0, WHITE, 0, 0, 'b'),
      css.txtSmall([152, 64], 'Id', '', 'FW-420', 0, SAND, 0, 0),
      badge('HudSex', 150, 96, 'box_userinfo_bg2', [
        {
          type: 'icon',
          pos: [10, 4],
          w: 28,
          h: 28,
          obj: { type: 'image', id: 'Gender', spl: UI, image: 'ui_icon_gender_m' },
        },
        badgeText(css, 'Age', 40, 46),
      ]),
      badge('HudStar', 256, 110, 'box_userinfo_bg3', [badgeText(css, 'Zodiac', 8, 'FW-16')]),
      css.txtSmall([152, 104], 'TxtGuest', uiMineTab.游客账号, 'FW-420', 0, SAND, 0, 0),
      {
        id: 'HudFlag',
        pos: ['FW-256', 94],
        w: 170,
        h: 40,
        children: [
          css.txtSmall([0, 10], 'From', `${uiChange.地区}:`, 118, 2, SAND, 0, 0),
          {
            type: 'icon',
            id: 'ObjFlag',
            pos: [148, 20],
            w: 36,
            h: 36,
            anchor_h: 1,
            anchor_v: 1,
            obj: { type: 'image', tex_url: 'images/flags/World.png' },
          },
        ],
      },
      {
        type: 'icon',
        pos: ['FW-30', 74],
        w: css.rowIconSz,
        h: css.rowIconSz,
        anchor_h: 2,
        anchor_v: 1,
        obj: { type: 'image', spl: IXOUI, image: 'img_more' },
      },
    ],
  }
}

/**
 * The hook gets no text; it reads the field itself when editing ends. The length limit comes from
 * the app's configuration.
 */
function signatureBar(css: CssLib, hooks: MeHooks): ItemDesc {
  return {
    type: 'icon',
    id: 'HudEdit',
    pos: [20, 152],
    w: 'FW-40',
    h: 44,
    obj: slices(UIXS, 'box_res_bg', [20, 0, 20, 0]),
    children: [
      {
        type: 'edit',
        id: 'Signature',
        pos: [20, 4],
        w: 'FW-40',
        h: 36,
        font_size: 24,
        color: WHITE,
        align_v: 1,
        hint: css.txt.uiChange.编辑个性签名,
        limit: css.page.appEnv.config.intro_length,
        OnEditEnd: hooks.signature,
      },
    ],
  }
}

function options(css: CssLib, hooks: MeHooks): ItemDesc[] {
  const { uiMineTab, uiMessageRmd } = css.txt
  // Adds the switch handler to the stock row, whose own description has none.
  const row = (
    y: number,
    id: string,
    text: string,
    icon: string,
    OnSwitch: (on: 0 | 1) => void,
  ): DescOf<SwitchRow> => ({
    css: css.rowImgSwitch([0, y], id, text, icon),
    OnSwitch,
  })
  // Centred on its position, so 90 and `FW-90` put the two buttons at equal distances from the
  // edges.
  const button = (id: string, x: string | number, icon: string, func: () => void): ItemDesc => {
    // The three states share one picture and differ in opacity: 1 at rest, 0.7 while pressed, 0.3
    // when disabled.
    const stateOf = (alpha: number) => ({
      type: 'image' as const,
      spl: IXOUI,
      image: `icon_80_${icon}`,
      color: [1, 1, 1, alpha],
    })
    return {
      type: 'key',
      id,
      pos: [x, 375],
      w: 100,
      h: 100,
      anchor_h: 1,
      anchor_v: 1,
      audio_down: 'audio/button2.wav',
      state_up: stateOf(1),
      state_down: stateOf(0.7),
      state_disabled: stateOf(0.3),
      ...onTap(func),
    }
  }
  // The switches are 150 apart, like the hairlines. The aim rate's text starts empty and is filled
  // by the page.
  return [
    row(-4, 'BtnAudio', uiMessageRmd.音效, 'audio', hooks.sound),
    row(146, 'BtnMusic', uiMessageRmd.音乐, 'music', hooks.music),
    css.txtMid(['FW/2', 318], 'TxtAim', uiMineTab.瞄准灵敏度, 'FW-240', 1, SAND, 0, 1),
    css.txtHuge(['FW/2', 360], 'TxtAimRate', '', 'FW-300', 1, WHITE, 0, 1),
    button('BtnAimSub', 90, 'sub', hooks.subAimRate),
    button('BtnAimAdd', 'FW-90', 'add', hooks.addAimRate),
  ]
}

/** The items of the page that change. */
export type MeParts = ReturnType<typeof findMeParts>
/**
 * Call it once the list has received its content. `BtnFB` is the one entry that may be absent,
 * because the account rows differ between editions; the others are required.
 */
export function findMeParts(box: Item) {
  const item = <T extends Item = Item>(id: string) => box.requireItem<T>(id)
  // For drawn objects inside an item, such as a pill's background or text, which are not items
  // themselves.
  const obj = (id: string) => box.requireObj(id)
  return {
    face: item<RoundUserBox>('Face'),
    name: item('Name'),
    id: item('Id'),
    hudSex: item('HudSex'),
    sexBg: obj('HudSexBg'),
    gender: obj('Gender'),
    age: obj('Age'),
    hudStar: item('HudStar'),
    zodiac: obj('Zodiac'),
    txtGuest: item('TxtGuest'),
    flag: item('ObjFlag'),
    hudEdit: item('HudEdit'),
    signature: item<Edit>('Signature'),
    medal: item<RowButton>('Medal'),
    markPicture: item('HudMark'),
    markPoint: item('MarkPoint'),
    photo: item<PhotoRowButton>('Photo'),
    /** Text that is shown while there are no photos. */
    txtAlbum: item('TxtAlbum'),
    btnAudio: item<SwitchRow>('BtnAudio'),
    btnMusic: item<SwitchRow>('BtnMusic'),
    /** Row of the social account, where there is one. */
    btnFB: box.findItemById<RowButton>('BtnFB') ?? undefined,
    btnAimSub: item<Key>('BtnAimSub'),
    btnAimAdd: item<Key>('BtnAimAdd'),
    txtAimRate: item('TxtAimRate'),
  }
}
