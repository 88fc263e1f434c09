/** Every widget of the library. `&part=keys|rows|fields|bars|users` chooses what is shown. */
import type { Color, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import css, { type CssLib } from '#pool/ui/css/app_css.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import type { StdButton } from '#pool/ui/css/buttons.ts'
import type { TabBar, TabButton } from '#pool/ui/css/tabs.ts'

/**
 * `ok` and `long` are set side by side in many widgets to show a short and a long label at the
 * same size.
 */
type Words = Record<'ok' | 'long' | 'name' | 'title' | 'hint', string>
/**
 * Looked up by `cssLib.lan`, so a further language needs an entry here before this page can show
 * it.
 */
const WORDS: Record<string, Words> = {
  CN: { ok: '确定', long: '开始挑战', name: '逸杆小王子', title: '好友', hint: '输入昵称' },
  TW: { ok: '確定', long: '開始挑戰', name: '逸桿小王子', title: '好友', hint: '輸入暱稱' },
  EN: {
    ok: 'OK',
    long: 'Start the challenge',
    name: 'Maximilian_147',
    title: 'Friends and players',
    hint: 'Enter a nickname',
  },
}
const WHITE = [1, 1, 1, 1]
const PICTURE = 'ixo/Pool/mesh/look/walnut.webp'

/**
 * Each function returns the widgets of one page, which become children of a single full-size box.
 * Their positions are therefore counted from the corner of the page. The keys are the values of
 * `part`.
 */
const parts: Record<string, (css: CssLib, words: Words) => ItemDesc[]> = {
  keys: (css, { ok, long }) => {
    const green = [0.2, 0.6, 0.1, 1]
    // Pairs of frame and body colour, one row of buttons for each. The last has no body, which
    // shows what the button does when that colour is undefined.
    const tints: [Color, Color?][] = [
      [green, [0.2, 0.6, 0.1, 2]],
      [
        [0.75, 0.15, 0.1, 1],
        [0.75, 0.15, 0.1, 2],
      ],
      [WHITE, [1, 1, 1, 0.6]],
      [WHITE],
    ]
    // Draws the same button twice: enabled at x 190 with the short text, disabled at x 560 with
    // the long one. The `css` wrapper lets `enable` be set on top of a finished description. `y`
    // moves the pair as a whole, in addition to the y that `make` uses.
    const pairs = (
      make: (x: number, w: number, text: string, id: string) => ItemDesc,
      y: number,
    ): ItemDesc[] => [
      { pos: [0, y], children: [make(190, 300, ok, 'up'), { css: make(560, 300, long, 'off'), enable: 0 }] },
    ]
    // The tinted rows stand at 170 + i * 120, so at 170, 290, 410 and 530, and the next row starts
    // at 660. A fifth tint would land at 650 and overlap it. In the small buttons `x < 300` tells
    // the two calls of `pairs` apart: 190 gives 1 and 560 gives 2.
    return [
      ...pairs((x, w, text, id) => css.stdBtn([x, 60], id, w, text, null, WHITE), 0),
      ...tints.flatMap(([frame, body], i) =>
        pairs((x, w, text, id) => css.stdBtnR([x, 170], id, w, text, frame, WHITE, body, body), i * 120),
      ),
      ...pairs((x, _, text, id) => css.stdBtnXS([x, 660], id, x < 300 ? 1 : 2, 132, 74, text, WHITE, 24), 0),
      css.stdBtnXS([375, 660], 'icon', 1, 132, 74, '', WHITE, 24, 'icon_40_gender_f'),
      ...pairs((x, w, text, id) => css.stdBtnXSR([x, 760], id, w, text, null, WHITE, 80, 28), 0),
      ...pairs((x, w, text, id) => css.stdBtnSure([x, 860], id, w, text), 0),
      ...pairs((x, w, text, id) => css.stdBtnCancel([x, 960], id, w, text), 0),
      ...pairs((x, w, text, id) => css.stdBtnIcon([x, 1070], id, w, text, green, WHITE, 'chip'), 0),
      css.chkBtn([100, 1170], 'check', 0),
      css.chkBtn([180, 1170], 'checked', 1),
      css.btnStdGame([375, 1170], 'game', 260, long, 1),
      css.btnStdGame([620, 1170], 'nogame', 200, ok, 0),
      css.stdBtnR([375, 1270], 'flash', 300, '', WHITE, WHITE, null, null, WHITE, 'menu_icon_start'),
    ]
  },
  // Positions are written out by hand, so a new row means moving those below it. The id 'row'
  // matters, because `fillWithSamples` puts a mark on that one.
  rows: (css, { long, ok, name }) => [
    css.rowBtn([0, 0], 'plain', long),
    css.iconRowBtn([0, 170], 'row', long, 1, 'audio'),
    css.iconBoxBtn([20, 330], 'box', 345, ok, 'music', [0.2, 0.6, 0.4, 1]),
    css.iconBoxBtn([385, 330], 'box', 345, long, 'game', WHITE),
    css.iconPersonPhotoRowBtn([0, 490], 'photos', '', 1, 'photo'),
    css.txtRowBtn([0, 660], long, 2, 'first'),
    css.txtRowBtn([0, 820], name, 3, 'middle'),
    css.txtRowBtn([0, 980], ok, 4, 'last'),
    css.rowImgSwitch([0, 1150], 'sound', long, 'audio'),
  ],
  // Most inputs come twice, empty with the hint showing and filled with text. The half-width ones
  // start at 25 and 385 and are 340 wide, which leaves 20 between them. The small memos repeat the
  // long text eight times to overfill their boxes.
  fields: (css, { hint, name, long }) => [
    { pos: [0, 0], w: 750, h: 160, obj: { type: 'box' }, type: 'icon' },
    css.swchRow([0, 0], long, 1, 'switch'),
    css.swchBtn([200, 220], 'on', 1),
    css.swchBtn([400, 220], 'off', 0),
    css.stdEdit([25, 300], 'std', 700, '', hint, 0, 1),
    css.stdEdit([25, 380], 'std2', 700, name, hint, 4, 1),
    css.hintEdit([25, 470], 'hint', 340, '', hint),
    css.hintEdit([385, 470], 'hint2', 340, name, hint),
    css.iconEdit([25, 560], 'icon', 340, '', hint, 'ui_icon_gender_m'),
    css.iconEdit([385, 560], 'icon2', 340, name, hint, 'ui_icon_gender_f'),
    css.memoEdit([25, 650], 'memo', 340, '', `${hint} ${long} ${long}`, 200),
    css.memoEdit([385, 650], 'memo2', 340, `${name}, ${long}. ${long}.`, hint, 200),
    css.txtTiny([25, 900], 'tiny', `tiny ${name}`, 300, 0, WHITE, 0, 0),
    css.txtSmall([25, 930], 'small', `small ${name}`, 300, 0, WHITE, 0, 0),
    css.txtMid([25, 965], 'mid', `mid ${name}`, 400, 0, WHITE, 0, 0),
    css.txtBig([25, 1005], 'big', `big ${name}`, 400, 0, 0, WHITE, 0, 0, 'b'),
    css.txtLarge([25, 1050], 'large', `large ${name}`, 600, 0, WHITE, 0, 0),
    css.txtHuge([25, 1105], 'huge', `huge ${name}`, 700, 0, WHITE, 0, 0),
    css.txtSHuge([25, 1165], 'shuge', `shuge ${name}`, 700, 0, WHITE, 0, 0, 1),
    css.memoSmall([450, 900], 'memoS', `${long}. `.repeat(8), 280, 80, WHITE),
    css.memoMidS([450, 1000], 'memoMS', `${long}. `.repeat(8), 280, 90, WHITE),
  ],
  // The stripes come first and lie behind the bars, so that anything see-through has something to
  // show. They are 60 apart and grow from a thirtieth of the width to all of it. The strip's
  // buttons sit at -240, 0 and 240 around its centre, with ids btnTab1 to btnTab3. The unread
  // counts 1, 12, 99 and 100 cover one to three digits.
  bars: (css, { title, ok, name }) => [
    {
      type: 'r2tex',
      w: 'FW',
      h: 'FH',
      use_r2tex: 1,
      snap_url: 'snap://dock_video',
      children: Array.from({ length: 30 }, (_, i) => ({
        type: 'icon',
        pos: [0, i * 60],
        w: `FW*${(i + 1) / 30}`,
        h: 30,
        obj: { type: 'box', color: [0.1, 0.6, 0.4] },
      })),
    },
    { type: 'icon', w: 'FW', h: 'FH', obj: { type: 'box', color: [0, 0, 0, 0.6] } },
    css.boxUITitle([0, 0], 'title', null, title),
    css.btnImgUITitle([0, 0], 'back', 0, 'back'),
    css.btnImgUITitle([600, 0], 'add', 1, 'ui_tbtn_add'),
    css.btnMixUITitle([0, 180], 'mixed', title, WHITE, 0, 'ui_tbtn_back'),
    css.btnMixUITitle([536, 180], 'mixed', ok, WHITE, 1, 'ui_tbtn_add'),
    css.btnTxtUITitle([300, 180], 'text', ok, WHITE, 0),
    { css: css.btnTxtUITitle([600, 180], 'text', ok, WHITE, 1), enable: 0 },
    {
      pos: [0, 380],
      w: 'FW',
      children: [
        css.boxUITab([0, 0], 'tabs', title, 3),
        {
          id: 'strip',
          pos: ['FW/2', css.titleH + css.tabH / 2 + 8 + css.uiTopGap],
          w: css.scrW - 2 * css.rowSmtxL,
          h: css.tabH,
          anchor_h: 1,
          anchor_v: 1,
          children: [ok, title, name].map((text, i) =>
            css.btnUITab([(i - 1) * 240, 0], `btnTab${i + 1}`, 240, i, text),
          ),
        },
      ],
    },
    css.boxUIDock([0, 800]),
    css.btnUIDock([100, 866], 'user', 'user', ok),
    { css: css.btnUIDock([300, 866], 'group', 'group', title), checked: 1 },
    { css: css.btnUIDock([500, 866], 'bulletin', 'bulletin', ok), enable: 0 },
    ...[1, 12, 99, 100].map((count, i) => css.mrkUnread([100 + i * 80, 1000], 'mark', count, 32, 32)),
  ],
  // Three sizes of each picture share one id, so a lookup by 'square' or 'round' yields one item
  // and not all three. The doubled name shows how a box copes with text that is too long, and the
  // second user has no `loc`.
  users: (css, { name }) => [
    ...[64, 100, 180].map((size, i) => css.boxUserPic([40 + i * 150, 40], 'square', size)),
    ...[64, 100, 180].map((size, i) => css.boxUserR([100 + i * 180, 360], 'round', size)),
    css.boxIXOPic([40, 480], 'ixo', 128, 'Pool', '8Ball'),
    css.photoKey([240, 480], 0, PICTURE, null, null, null, 156),
    css.startAlbumPhotoFrameKey([440, 480], 0, null, null),
    css.boxShowUser([0, 700], { userName: name, gender: 'F', loc: 'CN' }, null, null),
    css.boxShowUser([375, 700], { userName: `${name}${name}`, gender: 'M' }, null, null),
    css.boxFBUser([0, 850], { name, picurl: '' }, 'friend'),
    css.boxFBUser([375, 850], { name: `${name}${name}`, picurl: '' }, 'friend'),
  ],
}

/**
 * Sets the states that a description can't carry, such as marks, pressed tabs and pictures. It
 * runs for every part, and each part holds just some of these ids, hence the optional calls: what
 * isn't on the page is skipped.
 */
function fillWithSamples(box: Item, { ok }: Words) {
  box.findItemById<StdButton>('flash')?.setFlash(1)
  box.findItemById<Item & { setMark(n: number): void }>('row')?.setMark(1)
  const photos = box.findItemById<ScrollBox>('perSonPhotoScrollBox')
  // Four pictures of 80 each give the photo row something to hold. Nothing is added when the box
  // isn't there.
  for (let i = 0; i < 4; i++)
    photos?.addItem({ type: 'icon', w: 80, h: 80, obj: { type: 'image', tex_url: PICTURE } })
  const strip = box.findItemById('strip')
  const bar = box.findItemById<TabBar>('tabs')
  strip?.findItemById<TabButton>('btnTab1')?.setMark(5)
  strip?.findItemById<TabButton>('btnTab3')?.showMark()
  strip?.findItemById<TabButton>('btnTab2')?.tabDown()
  // 240 is the width of one tab, so the highlight moves by the offset of the second tab, the one
  // pressed just above.
  bar?.boxHot.adMove.startAniEx([240, 0], 1, 1, 5)
  for (const id of ['square', 'round']) {
    const user = box.findItemById<RoundUserBox>(id)
    // The inner loop runs once if the item was found and not at all otherwise. `ok` has two
    // characters in all three languages, so the mark shows 2.
    for (const one of user ? [user] : []) one.setMark(ok.length)
    user?.setUserByUrl(PICTURE)
  }
}

export default (page: Page) => {
  // Installs the library on the page, so it must run before `init` calls `initCSSLib`.
  css(page)
  page.init = () => {
    page.initCSSLib()
    const words = WORDS[page.cssLib.lan]!
    // Without `part` the keys are shown. A value that is no key of `parts` makes the call below
    // throw.
    const part = new URLSearchParams(location.search).get('part') ?? 'keys'
    const box = page.form.getLayer('base').addHud({
      type: 'icon',
      w: 'FW',
      h: 'FH',
      obj: { type: 'box', color: [0.1, 0.16, 0.14] },
      children: parts[part]!(page.cssLib, words),
    })
    // Needs the finished box, since it finds the widgets by id among its children. The form is
    // displayed after that, with the samples already in.
    fillWithSamples(box, words)
    page.form.setDisplay(1)
  }
}
