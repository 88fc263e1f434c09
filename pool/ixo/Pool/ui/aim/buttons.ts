import type { Item, ItemDesc, Size, Vec } from '#host/hud/types.ts'
import { onTap } from '#pool/ui/css/layers.ts'
import { GMXS, PZGM } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

export const fade = (time: number, x: number, y: number, scale = 1, alpha = 0) => ({
  type: 'std',
  id: 'AdFade',
  play_mode: 1,
  ani_time: time,
  fade_pos: [x, y],
  fade_scale: scale,
  fade_alpha: alpha,
})

/** A round button of the game. */
export const roundButton = (
  id: string,
  image: string,
  onClick: () => void,
  more: ItemDesc = {},
): ItemDesc => ({
  type: 'key',
  id,
  w: 96,
  h: 96,
  anchor_h: 1,
  anchor_v: 1,
  down_scale: 0.9,
  audio_down: 'audio/button2.wav',
  state_up: { type: 'image', spl: GMXS, image },
  state_disabled: {
    type: 'image',
    spl: GMXS,
    image,
    shader: 'shader://ImageGray',
    color: [0.5, 0.5, 0.5, 1],
  },
  ...onTap(onClick),
  ...more,
})

/** The badge below a round button, with the uses that are left or the price. */
export const countBadge = ({ txtFont, txtSize }: GameCss): ItemDesc => ({
  type: 'icon',
  id: 'HudGem',
  pos: [0, 35],
  w: 70,
  h: 30,
  anchor_h: 1,
  anchor_v: 1,
  display: 0,
  ui_event: 0,
  obj: { type: '3x3', spl: PZGM, image: 'box_3x3', size3x3: [10, 10, 10, 10] },
  children: [
    {
      type: 'icon',
      id: 'GemTxt',
      w: 'FW',
      h: 'FH',
      anchor_h: 1,
      anchor_v: 1,
      obj: {
        type: 'text',
        font: txtFont.mid,
        font_size: txtSize.mid,
        align_h: 1,
        align_v: 1,
        color: [0, 0.9, 0, 1],
      },
    },
  ],
})

/** Part of the gauge's ring, which runs clockwise from the lower left to the lower right. */
const ringPart = (size: number, image: string, bar: ItemDesc['obj']): ItemDesc => ({
  type: 'icon',
  w: size,
  h: size,
  anchor_h: 1,
  anchor_v: 1,
  rot: (-3 * Math.PI) / 4,
  obj: {
    type: 'valbar',
    spl: GMXS,
    image,
    draw_mode: 1,
    val_min: 0,
    val_max: 200,
    ...bar,
  } as ItemDesc['obj'],
})
/** The power gauge, a ring of which full power fills three quarters. */
export const powerRing = (id: string, bar: string, size: number, pos: readonly number[]): ItemDesc => ({
  id,
  pos,
  w: size,
  h: size,
  anchor_h: 1,
  anchor_v: 1,
  ui_event: 0,
  display: 0,
  anis: [fade(10, 0, 0, 0.8)],
  children: [
    ringPart(size, 'img_pow_color_bg', { type: 'valbar', val: 150, color: [1, 1, 1, 0.75] }),
    ringPart(size, 'img_pow_color', { type: 'valbar', id: bar, val: 0 }),
  ],
})

/** The spin button, which shows the hit point on the cue ball. A ring around it shows another player's power. */
export const spinButton = (pos: Vec, size: number, onClick: () => void): ItemDesc =>
  roundButton('BtnCuePos', 'btn_cuepos', onClick, {
    pos,
    w: size,
    h: size,
    down_scale: 0.95,
    down_scale_speed: 0.3,
    children: [
      powerRing('BoxPow', 'BarPow', 161, [0, 0]),
      {
        type: 'icon',
        id: 'CueMark',
        w: 22,
        h: 22,
        anchor_h: 1,
        anchor_v: 1,
        ui_event: 0,
        obj: { type: 'image', spl: GMXS, image: 'img_hitpos' },
      },
      {
        type: 'icon',
        id: 'JumpMark',
        w: 150,
        h: 48,
        anchor_h: 2,
        anchor_v: 1,
        display: 0,
        ui_event: 0,
        obj: { type: 'image', spl: 'ixo/Pool/images/gm.spl', image: 'img_jump' },
        anis: [{ type: 'tmfx', id: 'AdRot', mode: 'rotate' }],
      },
    ],
  })

/** The ruler, a strip on which the player aims finely. */
export const rulerLook = (pos: readonly Size[], w: Size): ItemDesc => ({
  type: 'icon',
  id: 'BoxRuler',
  pos,
  w,
  h: 98,
  display: 0,
  ui_event: 0,
  obj: { type: 'image', spl: GMXS, image: 'img_ruler' },
  anis: [fade(20, 0, 30)],
})

/** Arrows that flow in the direction in which the cue is to be pulled. Each point is x, y, z and alpha. */
export const flowLook = (points: readonly Vec[], lineW: number): ItemDesc['obj'] => ({
  type: 'path',
  tex_url: 'ixo/Pool/images/path_btn.png',
  points,
  line_w: lineW,
  len_factor: 0.03,
  u_speed: 0.02,
  color: [1, 1, 1, 0.6],
})

/** Ids of the controls that all variants of aiming have. */
export const AIM_MEMBERS = [
  'btnBox',
  'btnJump',
  'btnBack',
  'boxCue',
  'btnCuePos',
  'cueMark',
  'jumpMark',
  'boxPow',
  'barPow',
  'boxRuler',
] as const
/** Builds the controls. Each id in `members` becomes a property; in the description it begins with a capital letter. */
export function buildBox<T extends Item>(
  ixo: Ixo,
  look: ItemDesc,
  members: readonly (keyof T & string)[],
): T {
  const box = ixo.gameUIBox.appendNewChild<T>(look)
  const found = members.map(name => [name, box.findObjById(name[0].toUpperCase() + name.slice(1))])
  return Object.assign(box, Object.fromEntries(found))
}
