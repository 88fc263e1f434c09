/*
 * Describes one sprite sheet of the game as data: the name, size and drawing of its sprites, in a
 * fixed order. `still` entries have one drawing, `moving` ones a list of them, and `sliced` ones a
 * function of width and height together with the borders between which the picture may be
 * stretched. The helpers above the list prepare what is too long to stand inline: the frames of
 * the hand, the dimming window and the power bars. Nothing is written here; the list is read by
 * whoever builds or tests the sheet.
 */
import { box, disc, pill, roundButton } from '../draw/buttons.ts'
import { BRASS, EMERALD, GOLD } from '../draw/colours.ts'
import { clockRing, gauge, gaugeDock, slot } from '../draw/gauges.ts'
import { emblem, lineIcon, struck } from '../draw/icons.ts'
import { glow, rays } from '../draw/light.ts'
import { type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { coin, cue, faceButton, hand, pointer, ringFrame, squareFrame, star } from '../draw/symbols.ts'
import { moving, type SheetSource, sliced, still } from '../sheet.ts'
import { title } from '../text/words.ts'

/**
 * One size goes both to the sprite and to the button drawn in it, so the button always fits its
 * picture.
 */
const key = (name: string, icon: string, size = 96) => still(name, size, size, roundButton(icon, size))

/** Where the finger's tip lies in the pictures of 200. */
const TIP = { x: 78, y: 66 }

/**
 * The mark under the finger. `strength` runs from 0 to 1 and is the opacity of the ring, while the
 * filling gets a quarter of it: 0.85 gives about 0.21.
 */
const touch = (x: number, y: number, size: number, strength: number): Graphic =>
  plain(
    `<circle cx="${x}" cy="${y}" r="${round(size)}" fill="#FFF3D0" fill-opacity="${round(strength * 0.25)}" stroke="#FFE3AE" stroke-width="4" stroke-opacity="${round(strength)}"/>`,
  )

/** Down for four pictures, then up again while a ring runs out from the finger. */
const tap = Array.from({ length: 12 }, (_, i): Graphic => {
  // How far the finger is down: 0, 0.25, 0.5 and 0.75 in the first four pictures, 1 in the fifth,
  // then back to 0 by the ninth, where `Math.max` holds it.
  const down = i < 4 ? i / 4 : Math.max(0, 1 - (i - 4) / 4)
  // Starts at 0 in the fifth picture, when the finger touches, and reaches 7/8 in the last. The
  // ring's radius thus grows from 10 to 39.75 while its strength falls from 1 to 0.125.
  const ring = i >= 4 ? (i - 4) / 8 : 0
  // The ring lies beneath the hand. A lifted hand stands 12 to the right and 12 below the point of
  // touch, and it meets that point exactly when `down` is 1.
  return group(
    i >= 4 ? touch(TIP.x, TIP.y, 10 + 34 * ring, 1 - ring) : plain(''),
    hand(TIP.x + (1 - down) * 12, TIP.y + (1 - down) * 12, 120),
  )
})

/** Pressed, it slides to the right, to the left and back: seven places, most of them passed twice. */
const places = [-3, -2, -1, 0, 1, 2, 3].map((step): Graphic => {
  // The sine makes the hand slow down at the turns: from the middle it moves by 11, then about 8,
  // then about 3, up to 22 on either side.
  const x = TIP.x + 22 * Math.sin((step * Math.PI) / 6)
  return group(touch(x, TIP.y, 17, 0.85), hand(x, TIP.y, 120))
})
/**
 * Indices into `places`, where 3 is the middle. The last entry, 2, is the neighbour of the first,
 * so the loop closes without a jump.
 */
const drag = [3, 4, 5, 6, 5, 4, 3, 2, 1, 0, 1, 2].map(i => places[i])

/** Dark all over but a window of 16 in the middle, which the 40 around it lead to. */
function dimmed(w: number, h: number): Graphic {
  // Nine stops along a smooth curve from 0 to 0.78, with 0.39 halfway. The curve is flat at both
  // ends, so no line shows where the shade begins or where it reaches full strength.
  const shade = Array.from({ length: 9 }, (_, i): Stop => {
    const t = i / 8
    return [t, '#0A0605', round(0.78 * t * t * (3 - 2 * t), 4)]
  })
  return d => {
    // The first coordinate is the clear end and the second the dark one; `across(40, 0)` therefore
    // darkens to the left.
    const across = (x1: number, x2: number) =>
      d.lin(shade, `gradientUnits="userSpaceOnUse" x1="${x1}" x2="${x2}"`)
    // Both x values are set because SVG would otherwise take 100% for `x2` and tilt the gradient.
    const down = (y1: number, y2: number) =>
      d.lin(shade, `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${y1}" y2="${y2}"`)
    // Centred on the corner of the window with the border's width as radius, so its shade equals
    // that of the strips where they meet. Beyond the radius the darkest stop goes on.
    const corner = (x: number, y: number) =>
      d.rad(shade, `gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="40"`)
    // Half-transparent pieces meet edge to edge here. `crispEdges` turns smoothing off, which
    // could leave fine seams between them.
    const part = (x: number, y: number, pw: number, ph: number, fill: string) =>
      `<rect x="${x}" y="${y}" width="${pw}" height="${ph}" fill="${fill}" shape-rendering="crispEdges"/>`
    // Where the right and the lower border begin. With a side of 96 that is 56, which leaves the
    // window from 40 to 56.
    const [r, b] = [w - 40, h - 40]
    // Four strips, then four corners. The window is left unpainted and stays clear.
    return (
      part(0, 40, 40, b - 40, across(40, 0)) +
      part(r, 40, 40, b - 40, across(r, w)) +
      part(40, 0, r - 40, 40, down(40, 0)) +
      part(40, b, r - 40, 40, down(b, h)) +
      part(0, 0, 40, 40, corner(40, 40)) +
      part(r, 0, 40, 40, corner(r, 40)) +
      part(0, b, 40, 40, corner(40, b)) +
      part(r, b, 40, 40, corner(r, b))
    )
  }
}

const powerBars: Graphic = d => {
  // Nine bars that stand on y = 44 and grow by 3.6 each, from 8 to 36.8. The colours are picked by
  // the same index, so a further bar needs a further colour.
  const bars = Array.from({ length: 9 }, (_, i) => {
    const h = 8 + i * 3.6
    const colour = [
      '#3CC9A0',
      '#7BD07A',
      '#C6D45A',
      '#F2C94A',
      '#F2A33A',
      '#EE7A34',
      '#E6552C',
      '#D93A26',
      '#C41F1A',
    ][i]
    return `<rect x="${12 + i * 12.4}" y="${round(44 - h)}" width="8.5" height="${round(h)}" rx="2.5" fill="${colour}"/>`
  }).join('')
  // The shadow is the same bars without their `fill`, which SVG then paints black; blurred, at
  // half strength and 1.5 lower, it lies beneath the coloured ones.
  return `<g transform="translate(0 1.5)" opacity=".5" ${d.blur(1.2)}>${bars.replace(/fill="[^"]+"/g, '')}</g>${bars}`
}

/**
 * Takes the colours first and returns the function of width and height that `sliced` expects, so
 * two menu buttons can share one shape.
 */
const menuKey = (colours: [string, string]) => (w: number, h: number) => pill(w, h, colours, 6)

/**
 * The order of the sprites counts: a test compares it, with names and sizes, to the built sheet.
 * Borders are given as left, top, right, bottom, and a 0 on both sides means no cut in that
 * direction.
 */
export const pzgm: SheetSource = {
  file: 'ixo/Pool/images/pzgm.spl',
  sprites: [
    still('img_glow', 400, 400, group(glow(400), rays(400, 26, 4, 0.35))),
    still('win_star', 72, 72, star(36, 37, 33)),
    sliced(
      'btn_bg',
      { h: 96 },
      [
        [32, 0, 32, 0],
        [48, 0, 48, 0],
      ],
      (w, h) => d => {
        const face = d.lin([
          [0, '#FFF9EA'],
          [0.5, '#F1E3C6'],
          [1, '#D3BC92'],
        ])
        // Two plates of the same size, the brown one 6 lower, so that a strip of it shows under
        // the light one as the button's thickness.
        return (
          `<rect x="4" y="10" width="${w - 8}" height="${h - 16}" rx="26" fill="#7A5A30"/>` +
          `<rect x="4" y="4" width="${w - 8}" height="${h - 16}" rx="26" fill="${face}" stroke="${d.lin(BRASS)}" stroke-width="2.5"/>`
        )
      },
    ),
    still(
      'box_3x3',
      70,
      30,
      plain('<rect width="70" height="30" rx="8" fill="#0D0907" fill-opacity=".72"/>'),
    ),
    still('box_user_64', 78, 78, squareFrame(78, 10, 4)),
    key('btn_aim_master', 'current-location'),
    key('btn_aim_jump', 'jump'),
    still('btn_aim_jumpx', 96, 96, place(4, 4, ringFrame(88, 5))),
    key('btn_back', 'arrow-left'),
    still('btn_cuepos', 104, 104, faceButton(104)),
    key('btn_movecue', 'movebal', 150),
    key('btn_resetar', 'tablescan', 150),
    still(
      'btn_shock',
      120,
      120,
      group(disc(120, { on: true }), struck(emblem('lightning'), 60, 60, 68, GOLD)),
    ),
    still('img_cue', 452, 28, cue(2, 14, 448, 22)),
    still('img_power', 134, 48, powerBars),
    still('img_pow_dock', 161, 161, gaugeDock(161)),
    still('img_power_bar', 161, 161, gauge(161)),
    sliced('img_pow_box', { w: 452, h: 78 }, [[30, 0, 30, 0]], (w, h) => slot(w, h, 8, 29)),
    sliced('inner3x3', {}, [[40, 40, 40, 40]], dimmed),
    moving('Hand_Drag', 200, 200, 0.2, drag),
    moving('Hand_Tap', 200, 200, 0.2, tap),
    still('img_hand_tap', 200, 200, hand(TIP.x, TIP.y, 120)),
    sliced('box_dlg', {}, [[32, 32, 32, 32]], (w, h) => box(w, h, 28, { alpha: 0.96, edge: 30 })),
    sliced('btn_menu_bg', { w: 400, h: 110 }, [[56, 0, 56, 0]], menuKey(['#5A4334', '#241912'])),
    sliced('btn_menu_bg1', { w: 400, h: 110 }, [[56, 0, 56, 0]], menuKey([...EMERALD])),
    ...[
      ['start', 'player-play'],
      ['exit', 'door-exit'],
      ['gg', 'flag'],
      ['share', 'share-2'],
      ['rounds', 'history'],
    ].map(([name, icon]) => still(`menu_icon_${name}`, 58, 58, lineIcon(icon, 29, 29, 46))),
    still('img_camview', 375, 250, d => {
      const inner = '<rect x="14" y="14" width="347" height="222" rx="34" fill="#fff"/>'
      // Puts the blur into the finished tag, which softens the white plate's edge a little.
      return inner.replace('/>', ` ${d.blur(0.6)}/>`)
    }),
    still('img_camview_rim', 375, 250, d => {
      // The same rounded rectangle as the white plate of `img_camview`, so that the two pictures
      // fit when laid over each other. The brass line of 5 covers 2.5 on either side of that edge.
      const rim = (more: string) =>
        `<rect x="14" y="14" width="347" height="222" rx="34" fill="none" ${more}/>`
      return (
        rim(`stroke="#140E0B" stroke-width="12" opacity=".8" ${d.blur(4)}`) +
        rim(`stroke="${d.lin(BRASS)}" stroke-width="5"`)
      )
    }),
    still('img_act_user', 60, 60, pointer(60)),
    still('box_userpic', 112, 112, squareFrame(112, 14, 5)),
    still('img_time_cover2', 110, 110, clockRing(110, 0.88)),
    still('img_time_cover', 80, 80, clockRing(80, 0.86)),
    still('img_vs', 76, 50, title('VS', 38, 39, 40)),
    key('btn_menu', 'menu-2'),
    key('btn_chat', 'message-circle'),
    sliced('img_win_namebox2', { h: 130 }, [[60, 0, 60, 0]], (w, h) => box(w, h, 50, { edge: h / 2 })),
    still('img_coin', 48, 48, coin(24, 24, 48)),
  ],
}
