/*
 * Describes the sheets of buttons, icons and balls for the menus and the replay, none of which
 * depends on a language. Small helpers fix the size and placing of each kind of picture, and the
 * sheets are lists of calls to them, so that pictures of one kind match. Most of the drawing is
 * left to the shared modules; the gradients of the ball menu are made here. The sheets are put
 * together once, when the module loads, and leave it as one list.
 */
import { ball } from '../draw/balls.ts'
import { box, disc, pill, roundButton } from '../draw/buttons.ts'
import { BRASS, BRONZE, EMERALD, PALE } from '../draw/colours.ts'
import { ruler } from '../draw/gauges.ts'
import { emblem, lineIcon, struck } from '../draw/icons.ts'
import { fade, glowOval } from '../draw/light.ts'
import { type Graphic, group, place, type Stop } from '../draw/svg.ts'
import { currency, squareFrame, star } from '../draw/symbols.ts'
import { moving, type SheetSource, sliced, still } from '../sheet.ts'

/**
 * The icon is centred on the disc, at half of 64, and at 38 leaves a border of the disc around it.
 */
const small = (name: string, icon: string) =>
  still(name, 64, 64, group(disc(64), struck(emblem(icon), 32, 32, 38, BRASS)))

const replay: SheetSource = {
  file: 'ixo/Pool/images/pxgm.spl',
  sprites: [
    still('img_ruler', 552, 96, ruler(552, 96)),
    small('img_next', 'skip-forward'),
    small('img_speed_1', 'play'),
    small('img_speed_2', 'fast-forward'),
  ],
}

/** A light that runs over the button in seven pictures and then rests. */
const mainKeys = (): Graphic[] => {
  // Made once and used by all twenty pictures, so the button itself stays still while the light
  // moves.
  const body = pill(468, 128, EMERALD, 7)
  // Seven pictures with the light and thirteen without: the pause comes from repeating the plain
  // body.
  return Array.from({ length: 20 }, (_, i) => {
    if (i > 6) return body
    // The light moves on by 56 units a picture, from 30 in the first to 366 in the seventh.
    const x = 30 + i * 56
    // The light is taller than the button and tilted, so it is clipped to the pill's face. The
    // clip is 5 units in from the sides and the top and 11 from the bottom; its radius of 56 is
    // half its height, which gives fully round ends.
    return d =>
      body(d) +
      `<g ${d.clip('<rect x="5" y="5" width="458" height="112" rx="56"/>')}><g transform="translate(${x} -40) rotate(16)">${glowOval(70, 190, '#EFFFF6')(d)}</g></g>`
  })
}

/** A menu picture: a real ball with the icon of what it opens. */
const menuPicture = (name: string, number: number, icon: string) =>
  still(
    name,
    226,
    152,
    group(
      place(30, 2, ball(number, 148)),
      place(128, 68, group(disc(80), struck(emblem(icon), 40, 40, 46, BRASS))),
    ),
  )

/**
 * A hairline 2 units thick in the middle of a picture 8 high. It is clear at both ends and
 * strongest halfway, so it has no hard ends at either width.
 */
const line = (name: string, w: number) => {
  const stops: Stop[] = [
    [0, '#E9C27A', 0],
    [0.5, '#E9C27A', 0.8],
    [1, '#E9C27A', 0],
  ]
  return still(name, w, 8, place(0, 3, fade(w, 2, stops)))
}

/**
 * All round buttons of the entry sheet go through here, so they share one size of 96.
 */
const key = (name: string, icon: string) => still(name, 96, 96, roundButton(icon))
/**
 * Built ahead of `entry`, which reads it while the module loads; it has to stay above that sheet.
 */
const keys = mainKeys()

/**
 * The five menu pictures have partners in `lettering.ts`, whose names end in `_txt` instead of
 * `_icon`. The number beside each is that of the ball it shows.
 */
const entry: SheetSource = {
  file: 'ixo/Pool/images/pzui.spl',
  sprites: [
    key('btn_help', 'help'),
    key('btn_back', 'arrow-left'),
    still('img_gem', 32, 32, currency('gem', 32)),
    still('img_chip', 48, 48, currency('chip', 48)),
    line('line1', 150),
    line('line2', 400),
    moving('btnmain', 468, 128, 0.3, keys),
    menuPicture('btnmain_offline_icon', 8, 'user'),
    menuPicture('btnmain_online_icon', 9, 'globe-hemisphere-east'),
    menuPicture('btnmain_clearball_icon', 1, 'trophy'),
    menuPicture('btngame_story1_icon', 3, 'map-trifold'),
    menuPicture('btngame_quick_icon', 0, 'target'),
    sliced('box_dlg', {}, [[52, 52, 52, 52]], (w, h) => box(w, h, 34, { edge: 50 })),
    still('box_userpic', 112, 112, squareFrame(112, 14, 5)),
    still(
      'btn_moregames',
      200,
      96,
      group(pill(200, 96, ['#B87A30', '#5E3312'], 6), lineIcon('apps', 100, 46, 54)),
    ),
    key('btn_music_on', 'music'),
    key('btn_music_off', 'music-off'),
  ],
}

/**
 * Takes the size first and gives back the drawing, so the balls of 100 and 120 come from one
 * description. The radius is one unit short of half the size, so the edge is not cut off: 49 for
 * 100.
 */
const white =
  (s: number): Graphic =>
  d => {
    // The brightest point is up and to the left, and the grey grows towards the lower right.
    const body = d.rad(
      [
        [0, '#fff'],
        [0.7, '#e4e4e4'],
        [1, '#a8a8a8'],
      ],
      'cx=".4" cy=".35" r=".7"',
    )
    return `<circle cx="${s / 2}" cy="${s / 2}" r="${s / 2 - 1}" fill="${body}"/>`
  }
/**
 * A reflection in the upper half that fades downwards. For a size of 100 it is centred at 50, 27
 * and reaches from 8 to 46, so it stays within the ball that `white` draws at the same size.
 */
const gloss =
  (s: number): Graphic =>
  d => {
    const light = d.lin([
      [0, '#fff', 0.75],
      [1, '#fff', 0],
    ])
    return `<ellipse cx="${s / 2}" cy="${s * 0.27}" rx="${s * 0.32}" ry="${s * 0.19}" fill="${light}"/>`
  }
/** Bar of a menu button with a round end for its ball. */
const menuBar = (name: string, atRight: boolean) =>
  sliced(name, { w: 500, h: 80 }, [[0, 5, 2, 0]], (w, h) => d => {
    // `atRight` names the end where the bar is nearly solid; the other end is almost clear. The
    // last argument turns the gradient from downwards to sideways.
    const glass = d.lin(
      [
        [0, '#46332A', atRight ? 0.2 : 0.95],
        [1, '#241912', atRight ? 0.95 : 0.2],
      ],
      'x2="1" y2="0"',
    )
    return `<rect width="${w}" height="${h}" fill="${glass}"/><rect width="${w}" height="2" fill="#D9AE62" fill-opacity=".6"/>`
  })

/**
 * Colour, shadow and light of a ball are separate sprites of equal size and centre, so they fit
 * when laid on each other. The large ball has the same parts except the shadow.
 */
const ballMenu: SheetSource = {
  file: 'ixo/Pool/images/crui.spl',
  sprites: [
    still('img_crball_dock', 124, 124, d => {
      // Nothing is given below 0.6, so the first colour fills the dish up to there, and the brass
      // tone appears only near the rim.
      const dish = d.rad([
        [0.6, '#0D0907', 0.9],
        [0.92, '#241912', 0.9],
        [1, '#A9722F', 0.9],
      ])
      return `<circle cx="62" cy="62" r="60" fill="${dish}"/>`
    }),
    still('img_crball_color', 100, 100, white(100)),
    still('img_crball_shdw', 100, 100, d => {
      // Has the same radius and the same off-centre point as `white(100)`, so the darkness follows
      // that ball's shading. It is clear up to the middle of the gradient and deepens to 0.65.
      const dark = d.rad(
        [
          [0.5, '#000', 0],
          [1, '#000', 0.65],
        ],
        'cx=".4" cy=".35" r=".72"',
      )
      return `<circle cx="50" cy="50" r="49" fill="${dark}"/>`
    }),
    still('img_crball_lt', 100, 100, gloss(100)),
    still('img_crball_mark1', 55, 55, struck(emblem('user'), 27.5, 27.5, 50, PALE)),
    still('img_crball_mark2', 55, 55, struck(emblem('globe-hemisphere-east'), 27.5, 27.5, 50, PALE)),
    menuBar('btn_main_body', true),
    menuBar('btn_main_body2', false),
    still('img_bigball_color', 120, 120, white(120)),
    still('img_bigball_mark1', 80, 80, struck(emblem('user'), 40, 40, 70, BRONZE)),
    still('img_bigball_mark2', 80, 80, struck(emblem('globe-hemisphere-east'), 40, 40, 70, BRONZE)),
    still('img_bigball_lt', 120, 120, gloss(120)),
  ],
}

/** Icons that stand in lines of text; two campaigns bring their own sheet. The star is small: lines give it 32 units. */
const inText = (campaign: string): SheetSource => ({
  file: `ixo/Pool/images/${campaign}.spl`,
  sprites: [still('star_on', 48, 48, star(20, 25, 17)), still('cash_64', 48, 48, currency('cash', 48))],
})

/**
 * The two campaign sheets hold the same pictures under different file names.
 */
export const menus: SheetSource[] = [replay, entry, ballMenu, inText('ZellLife'), inText('Wendor')]
