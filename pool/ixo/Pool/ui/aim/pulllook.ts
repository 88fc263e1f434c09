/*
 * Builds plain item descriptions for the controls of a cue that is pulled directly, and draws
 * nothing itself. `pullLook` turns the screen's measures and four callbacks into one tree, using
 * `roundKey` for the buttons, `powerRing` for the two gauges and `fade` for their animations. The
 * tree holds no live state: the gauge bars start at 0, and the code that owns the items must find
 * them by `id` to fill, show or move them. A click travels the other way, from a key's `OnClick`
 * to the callback passed in.
 */
import type { ItemDesc } from '../../../../../host/hud/types.ts'
import type { GameCss } from '../cssPoolGame.ts'

/**
 * Both states of a round key, the gauge rings, the cue mark and the ruler take their images from
 * this sheet, so a new path must offer all of those image names. The jump mark uses a different
 * sheet.
 */
export const GMXS = 'ixo/Pool/images/gm_xs.spl'

/**
 * With the defaults only position and opacity differ from the resting look: `fade(10, 0, 50)`
 * gives `fade_pos` [0, 50], `fade_scale` 1 and `fade_alpha` 0.
 */
export const fade = (time: number, x: number, y: number, scale = 1, alpha = 0) => ({
  type: 'std',
  id: 'AdFade',
  play_mode: 1,
  ani_time: time,
  fade_pos: [x, y],
  fade_scale: scale,
  fade_alpha: alpha,
})

/** A round key of the game. `onClick` hears clicks alone. */
export const roundKey = (id: string, image: string, onClick: () => void, more: ItemDesc = {}): ItemDesc => ({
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
  // `more` is spread after this handler, so an `OnClick` in it replaces the filter and `onClick`
  // is no longer called. In the same way the spin key's `w: 128` wins over the 96 above.
  OnClick: msg => {
    if (msg === 1) onClick()
  },
  ...more,
})

/** From the lower left over the top to the lower right. */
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
/** The power gauge: a ring that full power fills to three quarters. */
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

/**
 * The methods are read once, while the tree is built, and are later called without their object.
 * They must therefore not rely on `this`; arrow functions work.
 */
interface PullKeys {
  jump(): void
  /**
   * Its key starts hidden, as does the one for `jump`, so neither can be offered until its display
   * is switched on.
   */
  back(): void
  top(): void
  spin(): void
}

/** The controls around a cue that is pulled back from the cue ball itself. */
export function pullLook({ uiBottomGap: gap, scrH, scrW }: GameCss, keys: PullKeys): ItemDesc {
  // The gap lifts the whole row, and the ruler's position subtracts it too, so they keep their
  // distance. With `scrH` 1334 and a gap of 34 the row is at 1220.
  const row = scrH - 80 - gap
  // Returns an object to spread into `more`. At x 70 and 176 the two left keys are 106 apart,
  // which leaves 10 units between keys 96 wide.
  const at = (x: number, y = row) => ({ pos: [x, y] })
  return {
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      {
        id: 'BtnBox',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 50)],
        children: [
          roundKey('BtnJump', 'btn_jump', keys.jump, { ...at(70), display: 0, anis: [fade(20, -20, 0)] }),
          roundKey('BtnTopView', 'btn_camera', keys.top, { ...at(176), anis: [fade(20, -20, 0)] }),
          roundKey('BtnBackJ', 'btn_back', keys.back, {
            ...at(scrW - 70),
            mirror_x: 1,
            display: 0,
            anis: [fade(20, 20, 0)],
          }),
        ],
      },
      {
        id: 'FrmDragV',
        w: 'FW',
        h: 'FH',
        ui_event: 0,
        anis: [fade(10, 0, 0)],
        children: [
          {
            id: 'BoxCueV',
            pos: ['FW/2', 453],
            w: 100,
            h: 100,
            anchor_h: 1,
            anchor_v: 1,
            anis: [{ type: 'link', id: 'AdLink' }],
            children: [
              {
                type: 'icon',
                id: 'HudDragTrk',
                pos: [0, 100],
                w: 100,
                h: 400,
                obj: {
                  type: 'path',
                  tex_url: 'ixo/Pool/images/path_btn.png',
                  points: [
                    [0, -37, 0, 0],
                    [0, 13, 0, 255],
                    [0, 70, 0, 255],
                    [0, 240, 0, 0],
                  ],
                  line_w: 80,
                  len_factor: 0.03,
                  u_speed: 0.02,
                  color: [1, 1, 1, 0.6],
                },
                anis: [fade(10, 0, 0), { type: 'flash', color: [1, 1, 1, 0.1], speed: 1.5, play: 1 }],
              },
              powerRing('BoxPowV', 'BarPowV', 201, [0, 80]),
            ],
          },
        ],
      },
      {
        id: 'BoxCue',
        w: 'FW',
        h: 'FH',
        anis: [fade(10, 0, 50)],
        children: [
          roundKey('BtnCuePos', 'btn_cuepos', keys.spin, {
            ...at(scrW - 110),
            w: 128,
            h: 128,
            down_scale: 0.95,
            down_scale_speed: 0.3,
            children: [
              powerRing('BoxPower', 'BarPower', 161, [0, 0]),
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
          }),
        ],
      },
      {
        type: 'icon',
        id: 'BoxRuler',
        pos: ['FW/4', `FH-${130 + gap}`],
        w: 'FW/2',
        h: 98,
        display: 0,
        ui_event: 0,
        obj: { type: 'image', spl: GMXS, image: 'img_ruler' },
        anis: [fade(20, 0, 30)],
      },
    ],
  }
}
