/*
 * Describes the sheet of the game table's controls, gauges and result screen, and supplies the
 * ball icons, which the gm sheet reuses at other sizes. Small helpers pair a sprite's name and
 * size with its drawing, and larger drawings are composed with group, where later parts lie over
 * earlier ones. Nothing is drawn here: the list is plain data with Graphic functions that run when
 * the sheet is written. Coordinates inside a drawing are in units of its own sprite, so a sprite's
 * size and its numbers have to change together.
 */
import { flatBall } from '../draw/balls.ts'
import { box, disc, pill, roundButton } from '../draw/buttons.ts'
import { AMBER, BRASS, BRONZE, GOLD, IVORY, SNOOKER } from '../draw/colours.ts'
import { clockRing, gauge, gaugeDock, ruler, slot } from '../draw/gauges.ts'
import { emblem, struck } from '../draw/icons.ts'
import { fade, glint, glow, sparks } from '../draw/light.ts'
import { type Graphic, group, place, plain, type Stop } from '../draw/svg.ts'
import { coin, cue, face, faceButton, ringFrame, shield, star } from '../draw/symbols.ts'
import { late, type SheetSource, sliced, still } from '../sheet.ts'
import { title } from '../text/words.ts'

/**
 * The size is both the sprite's side and the button's, so the button fills its sprite. Buttons
 * that need another size than 96 pass it, such as btn_undo2 with 160.
 */
const key = (name: string, icon: string, size = 96, on = false) =>
  still(name, size, size, roundButton(icon, size, { on }))

/** The winner's cup, 340 wide. */
const cup = group(
  struck(emblem('trophy'), 170, 164, 330, GOLD),
  struck(emblem('star'), 170, 130, 96, BRONZE),
  d => glint(d, 236, 68, 60),
)

/**
 * Pads to two digits: 3 becomes 03 and 12 stays 12. Pool balls count from 00, where the index is
 * the ball's number, but snooker balls from 01, hence the i + 1 in their names.
 */
const two = (n: number) => `${n}`.padStart(2, '0')

/** Keeps the black, and a ball that is dimmed, visible against the dark room. */
const thinRim =
  (size: number): Graphic =>
  () =>
    `<circle cx="${size / 2}" cy="${size / 2}" r="${size * 0.45}" fill="none" stroke="#fff" stroke-opacity=".45" stroke-width="${size / 24}"/>`

/** The pool balls and the snooker balls as flat icons. */
export const ballIcons = (pool: number, snooker: number) => [
  ...Array.from({ length: 16 }, (_, n) => still(`img_ball_${two(n)}`, pool, pool, flatBall(n, pool))),
  ...SNOOKER.map((colour, i) =>
    still(
      `img_ballsnk_${two(i + 1)}`,
      snooker,
      snooker,
      group(flatBall(-1, snooker, colour), thinRim(snooker)),
    ),
  ),
]

/** Undo buttons: the arrow alone, or with a small icon of a film. */
const undoFilm: Graphic = group(
  roundButton('arrow-back-up', 96),
  place(60, 60, group(disc(34), struck(emblem('play'), 17.5, 17, 19, BRASS))),
)

/**
 * Centred for the 128 by 98 of img_over_win.
 */
const crown = struck(emblem('crown-simple'), 64, 50, 118, GOLD)

/**
 * The same centre and radius as img_overstar_02, so that the two stars cover each other exactly
 * when one takes the other's place. The centre lies 4 units below the middle of the 206.
 */
const bigStar: Graphic = group(star(103, 107, 98), d => glint(d, 130, 66, 42))

/**
 * White throughout, so that only alpha changes; the peak is at 0.4 and not in the middle, which
 * makes the beam lopsided.
 */
const ray: Stop[] = [
  [0, '#fff', 0],
  [0.4, '#fff', 0.9],
  [1, '#fff', 0],
]

/**
 * Building this list already calls playMark, rings and logo147, which stand below it. That works
 * because function declarations are hoisted; as const arrow functions they would throw here, which
 * is why the const drawings stand above. The cup is marked late and so gets a page apart from the
 * rest. Where sliced gets no width, the borders supply it: box_over_stage is 40 + 40 + 16 = 96
 * wide.
 */
export const gmXs: SheetSource = {
  file: 'ixo/Pool/images/gm_xs.spl',
  sprites: [
    still('img_ruler', 588, 98, ruler(588, 98)),
    key('btn_aim', 'current-location'),
    key('btn_back', 'arrow-left'),
    key('btn_jump', 'jump'),
    key('btn_camera', 'topview'),
    still('btn_cuepos', 96, 96, faceButton(96)),
    still('img_hitpos', 22, 22, d => {
      // The gradient's centre is moved up and to the left, so the dot looks like a lit bead.
      const red = d.rad(
        [
          [0, '#FF8A72'],
          [1, '#C41F1A'],
        ],
        'cx=".4" cy=".35" r=".7"',
      )
      return `<circle cx="11" cy="11" r="8" fill="${red}" stroke="#FFF3E0" stroke-width="2"/>`
    }),
    still(
      'img_hitpos_2',
      32,
      32,
      plain(
        '<circle cx="16" cy="16" r="11" fill="#C41F1A" fill-opacity=".2" stroke="#fff" stroke-width="6.5"/>' +
          '<circle cx="16" cy="16" r="11" fill="none" stroke="#D6352B" stroke-width="4"/><circle cx="16" cy="16" r="2" fill="#C41F1A"/>',
      ),
    ),
    still('img_cue_big', 210, 210, face(210)),
    still('img_cue_big2', 420, 420, group(face(420), rings(420))),
    key('btn_reset', 'refresh'),
    key('btn_close', 'x'),
    still('img_pow_color_bg', 161, 161, gaugeDock(161)),
    still('img_pow_color', 161, 161, gauge(161)),
    still('img_pow_bar', 464, 88, slot(464, 88)),
    still('img_cue', 454, 32, cue(2, 16, 450, 25)),
    still('img_vs', 64, 64, title('VS', 32, 45, 38)),
    key('btn_menu', 'menu-2'),
    key('btn_chat', 'message-circle'),
    still('img_pvpuser', 90, 90, ringFrame(90, 4.5)),
    still('img_pvpuser_time', 90, 90, clockRing(90, 0.87)),
    key('btn_undo', 'arrow-back-up'),
    still('btn_undoplay', 96, 96, undoFilm),
    key('btn_undo2', 'arrow-back-up', 160),
    key('btn_over_home', 'home', 100),
    key('btn_over_reset', 'refresh', 100),
    still('btn_over_next', 160, 160, group(disc(160, { on: true }), playMark(160))),
    key('btn_over_video', 'movie', 160),
    still('btn_over_freecash', 230, 74, pill(230, 74, AMBER, 6)),
    ...late(still('img_over_cup', 340, 340, cup)),
    still('147_logo_s', 300, 120, logo147()),
    still('icon_80_defeat1', 60, 60, struck(emblem('circles-three'), 30, 30, 50, BRASS)),
    still('icon_80_defeat2', 60, 60, struck(emblem('trophy'), 30, 30, 52, BRASS)),
    still('icon_80_defeat3', 60, 60, struck(emblem('arrow-fat-up'), 30, 30, 50, BRASS)),
    sliced('box_over_badge', { w: 110, h: 110 }, [[20, 20, 20, 20]], (w, h) =>
      box(w, h, 20, { fill: ['#4A2A1C', '#2A160E', '#1E100B'], alpha: 0.8, edge: 18 }),
    ),
    sliced('box_over_stage', { h: 96 }, [[40, 0, 40, 0]], (w, h) =>
      box(w, h, 40, { fill: ['#5E3626', '#3A1E14', '#241009'], alpha: 0.94, rim: '#FFE3AE', edge: h / 2 }),
    ),
    still('fx_over_01', 320, 320, glow(320)),
    still(
      'fx_over_02',
      100,
      100,
      group(glow(100), d => glint(d, 50, 50, 29)),
    ),
    still('fx_over_03', 3, 320, fade(3, 320, ray, true)),
    still('fx_over_04', 15, 15, glow(15)),
    still('fx_over_05', 450, 40, d => {
      // Shared by a thin streak over the whole width and a shorter, thicker flare at its middle.
      const light = d.rad([
        [0, '#fff', 1],
        [0.2, '#FFE9BC', 0.7],
        [0.6, '#FFC76A', 0.18],
        [1, '#FFC76A', 0],
      ])
      return `<ellipse cx="225" cy="20" rx="225" ry="2" fill="${light}"/><ellipse cx="225" cy="20" rx="110" ry="8" fill="${light}" opacity=".8"/>`
    }),
    still('img_over_spark', 400, 400, sparks(400, 150)),
    still('img_over_win', 128, 98, crown),
    still('img_overstar_01', 206, 206, bigStar),
    still('img_overstar_02', 206, 206, star(103, 107, 98, false)),
    still('Dot', 8, 8, glow(8)),
    still('icn_shield', 64, 64, shield(64)),
    still('icn_money', 64, 64, coin(32, 32, 64)),
    ...ballIcons(40, 30),
  ],
}

function playMark(s: number): Graphic {
  const c = s / 2
  // The triangle sits a little right of the centre, because most of its area is near its back
  // edge. At a size of 160 the back is at x = 64 and the tip at 102.4, with heights from 57.6 to
  // 102.4.
  const shape = `M${c - s * 0.1} ${c - s * 0.14}L${c + s * 0.14} ${c}L${c - s * 0.1} ${c + s * 0.14}Z`
  // An outline in the colour of the fill, with round joins, is what rounds the corners of the
  // triangle. The shadow uses the same one, so both have the same shape.
  const line = `stroke-width="${s * 0.035}" stroke-linejoin="round"`
  return plain(
    `<path d="${shape}" stroke="#000" ${line} opacity=".4" transform="translate(0 2.5)"/>` +
      `<path d="${shape}" fill="${IVORY}" stroke="${IVORY}" ${line}/>`,
  )
}

/** Finer rings on the large face. */
function rings(s: number): Graphic {
  // The radii are shares of the size: on the 420 face they are 52.5 and 157.5.
  const line = 'fill="none" stroke="#6E5636" stroke-opacity=".25" stroke-width="1.5"'
  return plain([0.125, 0.375].map(k => `<circle cx="${s / 2}" cy="${s / 2}" r="${s * k}" ${line}/>`).join(''))
}

/**
 * The positions are meant for a sprite of 300 by 120, with 150 as its middle.
 */
function logo147(): Graphic {
  return group(
    title('147', 150, 112, 92, { fill: GOLD, tracking: 0.04 }),
    struck(emblem('crown-simple'), 150, 24, 54, GOLD),
  )
}
