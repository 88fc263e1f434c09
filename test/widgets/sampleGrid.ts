/*
 * Describes a grid of samples, one cell for each kind of drawable and each kind of animation. The
 * two lists pair a name with an item description, and cell() wraps each pair in a backdrop and a
 * label and places it by its index in the joined list. Rows hold seven cells, so index 8 is in the
 * second column of the second row, at (119, 190). The 17 drawables come first and the 11
 * animations after them, which fills four rows; an entry added in the middle moves all later ones.
 */
import type { ItemDesc } from '#host/hud/types.ts'

const UI = 'images/ui.spl'

/** A cell of the grid, 100 by 90, with its name below. */
const cell = (i: number, name: string, item: ItemDesc): ItemDesc => ({
  pos: [15 + (i % 7) * 104, 80 + Math.floor(i / 7) * 110],
  w: 96,
  h: 96,
  children: [
    { type: 'icon', w: 'FW', h: 76, obj: { type: 'box', color: [1, 1, 1, 0.06], coner: 8 } },
    { type: 'icon', id: name, pos: [8, 8], w: 80, h: 60, ...item },
    {
      type: 'icon',
      pos: ['FW/2', 78],
      anchor_h: 1,
      obj: { type: 'text', text: name, font_size: 16, color: [1, 1, 1, 0.6] },
    },
  ],
})

/**
 * An entry gives only what differs from the cell's default, an item of 80 by 60 at (8, 8). Its
 * fields are spread last and therefore win: the ring sets w to 60 and becomes a square, and the
 * bar keeps the width but is 24 high. A larger item has to bring its own scale, as inner3x3 does:
 * 160 by 120 at 0.5 is again 80 by 60. The name serves as the item's id and as its label, so it
 * should be unique across both lists.
 */
const drawables: readonly [string, ItemDesc][] = [
  ['image', { obj: { type: 'image', spl: UI, image: 'ui_icon_gps' } }],
  ['grey', { obj: { type: 'image', spl: UI, image: 'ui_icon_gps', shader: 'shader://ImageGray' } }],
  ['mirrored', { mirror_x: 1, obj: { type: 'image', spl: UI, image: 'ui_tbtn_back' } }],
  ['window', { obj: { type: 'image', spl: UI, image: 'ui_icon_gps', tex_u: 0.25, tex_uw: 0.5 } }],
  [
    'mskimg',
    {
      obj: {
        type: 'mskimg',
        spl: UI,
        image: 'ui_icon_sound',
        msk_spl: UI,
        msk_image: 'ui_photo_mask',
        msk3x3: [8, 8, 8, 8],
      },
    },
  ],
  ['3x3', { obj: { type: '3x3', spl: UI, image: 'btn_blue_u', size3x3: [7, 7, 7, 7] } }],
  [
    'inner3x3',
    {
      w: 160,
      h: 120,
      scale: 0.5,
      obj: {
        type: 'inner3x3',
        spl: 'ixo/Pool/images/pzgm.spl',
        image: 'inner3x3',
        size3x3: [40, 40, 40, 40],
        inner_w: 60,
        inner_h: 30,
      },
    },
  ],
  [
    'box',
    {
      obj: { type: 'box', color: [0.1, 0.5, 0.9], coner: 16, coner_msk: 9, edge_w: 3, edge_color: [1, 1, 1] },
    },
  ],
  ['sprite', { obj: { type: 'sprite', spl: UI, sprite: 'loading' } }],
  [
    'smart',
    {
      obj: {
        type: 'smart',
        layers: [
          { type: 'box', color: [0.8, 0.2, 0.2], coner: 30 },
          { type: 'text', text: '7', align_h: 1, align_v: 1, font: 'c2' },
        ],
      },
    },
  ],
  [
    'path',
    {
      obj: {
        type: 'path',
        tex_url: 'ixo/Pool/images/path_btn.png',
        points: [
          [0, 10, 0, 0],
          [80, 10, 0, 255],
          [80, 50, 0, 255],
          [0, 50, 0, 0],
        ],
        line_w: 12,
        len_factor: 0.02,
        u_speed: 0.01,
        color: [1, 0.8, 0.2],
      },
    },
  ],
  [
    'ring',
    {
      w: 60,
      obj: {
        type: 'valbar',
        spl: UI,
        image: 'ui_unread_mark',
        draw_mode: 1,
        val: 70,
        bg_color: [1, 1, 1, 0.2],
      },
    },
  ],
  [
    'bar',
    { h: 24, obj: { type: 'valbar', spl: UI, image: 'btn_blue_u', val: 40, bg_color: [1, 1, 1, 0.3] } },
  ],
  ['timetext', { obj: { type: 'timetext', time: 95_000, time_mode: 1 } }],
  [
    'valtext',
    {
      obj: {
        type: 'valtext',
        value: 98,
        int_num: 3,
        val_mode: 3,
        val_speed: 1,
        show_mode: 2,
        val_factor: 0.3,
        scroll_factor: 0.2,
      },
    },
  ],
  ['video', { obj: { type: 'video', url: 'ixo/Pool/video/win.mp4', alpha: 1, loop: 1 } }],
  [
    'added light',
    { blend_mode: 1, obj: { type: 'image', spl: UI, image: 'ui_icon_gps', color: [1, 0.6, 0.2] } },
  ],
]

/** The easing curves of a fade, one sample each. */
export const CURVES = [0, 1, 2, 3, 5, 7] as const
/**
 * Entries that turn or shrink are anchored by their middle and replace the default corner position
 * with (48, 38), the centre of the default box: 8 + 80/2 and 8 + 60/2. With the corner position
 * they would sit half outside their cell. The curve samples share one animation description, and
 * the number from CURVES goes into the cell's name, not into the animation. All but the flashing
 * sample give their animation an id; that one carries play: 1 in its description instead.
 */
const moves: readonly [string, ItemDesc][] = [
  ...CURVES.map((curve): [string, ItemDesc] => [
    `curve ${curve}`,
    {
      anchor_h: 1,
      anchor_v: 1,
      pos: [48, 38],
      w: 40,
      h: 40,
      obj: { type: 'box', color: [0.3, 0.8, 0.4], coner: 20 },
      anis: [{ type: 'std', id: 'fade', play_mode: 1, fade_pos: [0, -30], fade_scale: 0.5, ani_time: 60 }],
    },
  ]),
  [
    'turning',
    {
      anchor_h: 1,
      anchor_v: 1,
      pos: [48, 38],
      w: 50,
      h: 50,
      obj: { type: 'image', spl: UI, image: 'ui_loading' },
      anis: [{ type: 'tmfx', id: 'turn', mode: 1 }],
    },
  ],
  [
    'swinging',
    {
      anchor_h: 1,
      anchor_v: 1,
      pos: [48, 38],
      w: 40,
      h: 40,
      obj: { type: 'box', color: [0.9, 0.4, 0.7] },
      anis: [{ type: 'tmfx', id: 'swing', mode: 0 }],
    },
  ],
  [
    'flashing',
    {
      obj: { type: 'image', spl: UI, image: 'ui_icon_gps' },
      anis: [{ type: 'flash', color: [1, 0, 0], speed: 1, play: 1 }],
    },
  ],
  [
    'growing',
    {
      obj: { type: '3x3', spl: UI, image: 'btn_blue_u', size3x3: [7, 7, 7, 7] },
      anis: [{ type: 'size', id: 'size' }],
    },
  ],
  [
    'following',
    {
      w: 16,
      h: 16,
      obj: { type: 'box', color: [1, 1, 0], coner: 8 },
      anis: [{ type: 'link', id: 'link', spring: 0.2 }],
    },
  ],
]

/** Every drawable and every animation, for the page of all widgets. */
export const sampleGrid = [...drawables, ...moves].map(([name, item], i) => cell(i, name, item))
