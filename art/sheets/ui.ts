/*
 * Describes the sprites of `images/ui.spl` as one list of names, sizes and drawings: dialog and
 * button backgrounds, chat marks, voice pictures, icons and waiting rings. Small helpers turn a
 * state, size or colour into SVG text, and `still`, `sliced` and `moving` make list entries of the
 * results. A drawing is either fixed text wrapped by `plain` or a function of `d`, which supplies
 * its gradients. The list is built while the module loads, so the constants it uses must stand
 * above it; the function declarations below it are hoisted.
 */
import { box, pill } from '../draw/buttons.ts'
import { BRASS, EMERALD, IVORY, RED_METAL, RUBY, WALNUT } from '../draw/colours.ts'
import { emblem, lineIcon, strokes, struck } from '../draw/icons.ts'
import { type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { headDisc, phone, star } from '../draw/symbols.ts'
import { moving, type SheetSource, sliced, still } from '../sheet.ts'

/** Brass that reads on white rows as well as on dark glass. */
const ON_ANY = '#A9722F'

/** A hairline between rows, at the height `y` of a strip of 6. */
const hairline = (name: string, y: number) =>
  sliced(name, { h: 6 }, [[3, 6, 3, 0]], w =>
    plain(`<rect y="${y}" width="${w}" height="1.5" fill="${ON_ANY}" opacity=".45"/>`),
  )

/**
 * Eight dots, the brightest chased by its fading tail; the ring looks the same after half a turn. Only colours
 * change from picture to picture, which packs well.
 */
const busy = (turn: number): Graphic =>
  plain(
    Array.from({ length: 8 }, (_, i) => {
      // Dot 0 stands at the top and the others follow clockwise, 45 degrees apart: dot 2 comes to
      // x 80, y 46.
      const a = (i * Math.PI) / 4
      // The remainder is how many dots this one lies behind the nearest bright one, from 0 up to
      // but not including 4. At turn 0, dots 0 and 4 get k = 1, dot 3 gets (3/4)² = 0.5625, dot 2
      // gets 0.25 and dot 1 gets 0.0625. A whole `turn` moves the light by four dots, so turn 1
      // would repeat turn 0; that is why the frames of `loading` stop at 29/30.
      const k = (1 - ((((turn * 4 - i + 8) % 4) + 4) % 4) / 4) ** 2
      // Blends from dark brown near k = 0 to 255, 228, 170 at k = 1. The array turns into text
      // with commas, just as `rgb()` wants it.
      const colour = [70 + 185 * k, 54 + 174 * k, 40 + 130 * k].map(Math.round)
      return `<circle cx="${round(46 + 34 * Math.sin(a))}" cy="${round(46 - 34 * Math.cos(a))}" r="6" fill="rgb(${colour})"/>`
    }).join(''),
  )

/**
 * Both callers slice at 7 on each side, the same 7 given to `box`, so change them together. The
 * names say blue but the stops are greens; the `_d` picture runs from dark to light where `_u`
 * runs from light to dark, which makes it look pushed in.
 */
const plainKey = (w: number, h: number, colours: [string, string, string]): Graphic =>
  box(w, h, 7, { fill: colours, alpha: 1, edge: 7, rimAlpha: [1, 0.8, 0.8] })

/**
 * The state picks only the fill, and `c` adds the tick. The empty `plain('')` keeps the second
 * argument a Graphic in the other two states.
 */
const check = (state: 'u' | 'd' | 'c'): Graphic =>
  group(
    plain(
      `<rect x="6" y="6" width="36" height="36" rx="9" fill="${{ u: '#F4ECDC', d: '#CDBFA6', c: EMERALD[0] }[state]}" stroke="${ON_ANY}" stroke-width="2.5"/>`,
    ),
    state === 'c' ? lineIcon('check', 24, 24, 30, IVORY, 3.2) : plain(''),
  )

/** A loudspeaker at the left and `waves` of its three waves; mirrored for the player's own clips. */
const voice = (waves: number, own: boolean): Graphic => {
  const colour = own ? IVORY : WALNUT
  // Each number sets how far out and how tall a wave is. The half height is capped at 9, so the
  // widest wave, 19 * 0.62 = 11.78, still ends at y 1 and 19 of a picture 20 high.
  const arcs = [7, 13, 19].slice(0, waves).map(r => {
    const y = round(r * 0.62)
    return `<path d="M${round(16 + r * 0.72)} ${10 - Math.min(9, y)}q${round(r * 0.42)} ${Math.min(9, y)} 0 ${2 * Math.min(9, y)}"/>`
  })
  const body =
    `<path d="M3 7h4l6-5v16l-6-5H3Z" fill="${colour}" stroke="${colour}" stroke-width="1.6" stroke-linejoin="round"/>` +
    `<g fill="none" stroke="${colour}" stroke-width="2.2" stroke-linecap="round">${arcs.join('')}</g>`
  // Mirroring maps x to 70 - x, so the 70 must equal the width of the voice sprites; the speaker's
  // left edge moves from 3 to 67.
  return plain(own ? `<g transform="translate(70 0) scale(-1 1)">${body}</g>` : body)
}

/**
 * The last frame, with three waves, is the same drawing as the still `voice_l` or `voice_r`.
 */
const voices = (own: boolean) => [1, 2, 3].map(n => voice(n, own))

/**
 * The mark is drawn after the box and so lies over its lower right part; its own coordinates count
 * from 54, 52.
 */
const gift = (mark: Graphic): Graphic => {
  return group(struck(emblem('gift'), 45, 45, 84, RED_METAL, '#4A0608'), place(54, 52, mark))
}

/**
 * The tail keeps its place, with its tip at 31, 2 and its feet at x 24 and 40, while only the
 * right and bottom edges follow `w` and `h`. The outline needs a width of at least 54 and a height
 * of at least 38, or the straight sides run backwards. The 48 among the insets of `ui_laudbox` is
 * wide enough to hold the whole tail.
 */
const bubble = (w: number, h: number) =>
  `M24 13L31 2L40 12H${w - 14}a12 12 0 0 1 12 12V${h - 14}a12 12 0 0 1-12 12H14a12 12 0 0 1-12-12V24a12 12 0 0 1 12-12Z`

export const ui: SheetSource = {
  file: 'images/ui.spl',
  sprites: [
    still('img_stck_shdw', 10, 16, d => {
      // A stop is offset, colour and opacity. With x2 = 1 and y2 = 0 the gradient runs from left
      // to right, here from clear to 0.6 black.
      const shade: Stop[] = [
        [0, '#000', 0],
        [0.6, '#000', 0.22],
        [1, '#000', 0.6],
      ]
      return `<rect width="10" height="16" fill="${d.lin(shade, 'x2="1" y2="0"')}"/>`
    }),
    sliced('dlg_ask_bg', {}, [[58, 58, 58, 58]], (w, h) => box(w, h, 34, { alpha: 0.96, edge: 56 })),
    still('dlg_ask_line', 400, 6, d => {
      const light: Stop[] = [
        [0, '#E9C27A', 0],
        [0.5, '#E9C27A', 0.9],
        [1, '#E9C27A', 0],
      ]
      return `<rect y="2" width="400" height="2" fill="${d.lin(light, 'x2="1" y2="0"')}"/>`
    }),
    sliced('btn_ask_ok', { h: 84 }, [[42, 0, 42, 0]], (w, h) => pill(w, h)),
    sliced('btn_ask_cancel', { h: 84 }, [[42, 0, 42, 0]], (w, h) => pill(w, h, ['#75655A', '#34281F'])),
    moving(
      'loading',
      92,
      92,
      1,
      Array.from({ length: 30 }, (_, i) => busy(i / 30)),
    ),
    hairline('img_line_top', 4.5),
    hairline('img_line_mid', 2.25),
    hairline('img_line_btm', 0),
    sliced('btn_blue_u', { h: 64 }, [[7, 7, 7, 7]], (w, h) =>
      plainKey(w, h, ['#2BB892', '#178468', '#0F5F4B']),
    ),
    sliced('btn_blue_d', { h: 64 }, [[7, 7, 7, 7]], (w, h) =>
      plainKey(w, h, ['#0E5646', '#0F5F4B', '#148066']),
    ),
    still('ui_chat_check_u', 48, 48, check('u')),
    still('ui_chat_check_d', 48, 48, check('d')),
    still('ui_chat_check_c', 48, 48, check('c')),
    sliced('ui_inputbox', { h: 72 }, [[8, 8, 8, 8]], (w, h) =>
      box(w, h, 8, {
        fill: ['#DCCFB8', '#F4ECDC', '#FBF6EA'],
        alpha: 1,
        rim: '#8A5F2C',
        rimAlpha: [1, 0.8, 0.7],
      }),
    ),
    still(
      'ui_ebtn_clear',
      32,
      32,
      plain(
        `<circle cx="16" cy="16" r="12" fill="#8C7660"/><path d="M11.5 11.5l9 9M20.5 11.5l-9 9" stroke="${IVORY}" stroke-width="2.4" stroke-linecap="round"/>`,
      ),
    ),
    still('ui_tbtn_back', 64, 64, lineIcon('arrow-left', 32, 32, 46)),
    still('ui_tbtn_add', 64, 64, lineIcon('plus', 32, 32, 46)),
    sliced(
      'ui_timebox',
      { h: 50 },
      [
        [8, 8, 8, 8],
        [50, 5, 50, 5],
      ],
      (w, h) => plain(`<rect width="${w}" height="${h}" rx="5" fill="#17100C" fill-opacity=".62"/>`),
    ),
    sliced('ui_unread_mark', { w: 32, h: 32 }, [[15, 15, 15, 15]], () => d => {
      // The size is fixed at 32 by 32, so the drawing ignores the size it is handed. With its
      // stroke the mark reaches from 0.5 to 31.5 and is not cut off.
      const ruby = d.lin([
        [0, RUBY[0]],
        [1, RUBY[1]],
      ])
      return `<rect x="1.5" y="1.5" width="29" height="29" rx="14" fill="${ruby}" stroke="#FFD9C8" stroke-width="2"/>`
    }),
    sliced('ui_photo_mask', {}, [[8, 8, 8, 8]], (w, h) =>
      plain(`<rect width="${w}" height="${h}" rx="8" fill="#fff"/>`),
    ),
    sliced('page_bg', {}, [[32, 32, 32, 32]], (w, h) =>
      box(w, h, 24, { fill: ['#33241A', '#1C130E', '#17100C'], alpha: 0.94, edge: 30 }),
    ),
    still('ui_icon_gender_f', 32, 32, lineIcon('gender-female', 16, 16, 28, '#fff', 3)),
    still('ui_icon_gender_m', 32, 32, lineIcon('gender-male', 16, 16, 28, '#fff', 3)),
    still('ui_icon_sound', 128, 128, group(struck(emblem('microphone'), 52, 64, 96, BRASS), waves())),
    still('ui_icon_err', 128, 128, struck(emblem('warning-circle'), 64, 64, 118, BRASS)),
    still('ui_download_img_ing', 64, 64, lineIcon('photo-down', 32, 32, 52, '#C2B196')),
    still('ui_download_img_error', 64, 64, lineIcon('photo-x', 32, 32, 52, '#C2B196')),
    still('voice_l', 70, 20, voice(3, false)),
    still('voice_r', 70, 20, voice(3, true)),
    moving('voice_l_p', 70, 20, 0.1, voices(false)),
    moving('voice_r_p', 70, 20, 0.1, voices(true)),
    still('img_mark_d', 32, 32, lineIcon('arrow-down', 16, 16, 28, '#C2B196', 2.4)),
    still('ui_btn_save', 64, 64, lineIcon('download', 32, 32, 48)),
    still('ui_loading', 64, 64, d => {
      // The gradient goes across the upper half circle, so the arc is clear at its left end and
      // full at its right; the faint ring below it shows the rest of the way.
      const tail = d.lin(
        [
          [0, '#F3D9A0', 0],
          [1, '#F3D9A0', 1],
        ],
        'x2="1" y2="0"',
      )
      return (
        '<circle cx="32" cy="32" r="24" fill="none" stroke="#F3D9A0" stroke-opacity=".2" stroke-width="5"/>' +
        `<path d="M8 32a24 24 0 0 1 48 0" fill="none" stroke="${tail}" stroke-width="5" stroke-linecap="round"/>`
      )
    }),
    sliced('ui_laudbox', {}, [[48, 24, 24, 24]], (w, h) =>
      plain(
        `<path d="${bubble(w, h)}" fill="#EFE5D2" stroke="#A9722F" stroke-opacity=".5" stroke-width="1.5"/>`,
      ),
    ),
    still('ui_icon_sof_g1', 40, 40, outlined('heart')),
    still('ui_icon_sof_c1', 40, 40, outlined('message-circle')),
    still('ui_icon_sof_g', 40, 40, filledIcon('heart', '#D6352B')),
    still('ui_icon_sof_c', 40, 40, filledIcon('chat-circle', '#178468')),
    still('sys_gift', 90, 90, gift(star(16, 18, 20))),
    still('bdys_gift', 90, 90, gift(heart())),
    still('ui_medal_riband', 140, 28, d => {
      const cloth = d.lin([
        [0, '#ffffff'],
        [0.5, '#ececec'],
        [1, '#bdbdbd'],
      ])
      // Later shapes cover earlier ones: first the notched tails, then the dark folds, then the
      // cloth, which hides the inner ends of the tails. The right half mirrors the left about x
      // 70, so move both together.
      return (
        '<path d="M4 8h24v18H4l8-9Z" fill="#a6a6a6"/><path d="M136 8h-24v18h24l-8-9Z" fill="#a6a6a6"/>' +
        '<path d="M16 22l12 4v-4ZM124 22l-12 4v-4Z" fill="#6e6e6e"/>' +
        `<rect x="16" y="2" width="108" height="20" rx="2" fill="${cloth}"/>` +
        '<path d="M18 4.5h104M18 19.5h104" stroke="#fff" stroke-opacity=".6"/>'
      )
    }),
    still(
      'ui_bindphone',
      160,
      160,
      group(phone(74, 80, 136), place(92, 88, headDisc(56, 'check-fat', EMERALD))),
    ),
    still('ui_icon_gps', 48, 48, struck(emblem('map-pin'), 24, 24, 44, BRASS)),
  ],
}

/**
 * Both arcs are centred on y 64, level with the microphone: 46 + 18 and 36 + 28.
 */
function waves(): Graphic {
  return plain(
    '<g fill="none" stroke="#E9C27A" stroke-width="6" stroke-linecap="round"><path d="M94 46q9 18 0 36"/><path d="M107 36q15 28 0 56"/></g>',
  )
}

/**
 * A drawing of 24 units grows to 32, and the shift by 4 centres it in 40. The stroke grows too,
 * from 2 to about 2.7.
 */
function outlined(icon: string): Graphic {
  return plain(
    `<g transform="translate(4 4) scale(1.3333)" fill="none" stroke="${ON_ANY}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">${strokes(icon)}</g>`,
  )
}

/**
 * Here 256 units shrink to 36, with a margin of 2 on each side in a picture of 40.
 */
function filledIcon(icon: string, colour: string): Graphic {
  return plain(`<g transform="translate(2 2) scale(.1406)" fill="${colour}">${emblem(icon)}</g>`)
}

function heart(): Graphic {
  const red: Stop[] = [
    [0, '#FFE9E0'],
    [1, '#FF9C84'],
  ]
  return struck(emblem('heart'), 16, 16, 40, red, '#5E0A0C')
}
