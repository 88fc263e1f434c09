/*
 * Describes the sprites of `images/uixs.spl`: dock icons, game pictures, chips, ranking bars,
 * stage cards, stars and button backgrounds. The helpers at the top fix the size and layout of a
 * family of pictures, so that an entry gives only what differs, such as a name, an icon or a
 * colour. Drawings are layered with `group` and shifted with `place`, and what comes later in a
 * group lies on top. The list is split in two by `late`, whose result is spread into the same
 * array. Everything is evaluated once, as the module loads, so helpers held in constants must be
 * defined before the list.
 */
import { ball } from '../draw/balls.ts'
import { box, disc, pill, roundButton } from '../draw/buttons.ts'
import { AMBER, BRASS, BRONZE, EMERALD, GOLD, IVORY, PALE, RED_METAL, SILVER } from '../draw/colours.ts'
import { emblem, lineIcon, struck } from '../draw/icons.ts'
import { fade, glow, glowOval, slope } from '../draw/light.ts'
import { type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { badge, currency, emptyDisc, headDisc, ringFrame, shield, star, starLine } from '../draw/symbols.ts'
import { late, moving, type SheetSource, sliced, still } from '../sheet.ts'
import { title } from '../text/words.ts'

/**
 * The light grows slowly to its strongest point at 93 percent of the length and then drops quickly
 * to nothing.
 */
const hairline: Stop[] = [
  [0, '#E9C27A', 0],
  [0.3, '#E9C27A', 0.12],
  [0.93, '#E9C27A', 0.6],
  [1, '#E9C27A', 0],
]
/**
 * Scaling by -1 alone would put the line at negative x, outside the picture; starting from 300
 * brings it back, so that x becomes 300 - x. The 300 must match the width of `img_line_r`.
 */
const line = (mirrored: boolean): Graphic =>
  place(mirrored ? 300 : 0, 1, d => {
    const flip = mirrored ? 'transform="scale(-1 1)"' : ''
    return `<g ${flip}>${fade(300, 1.6, hairline)(d)}</g>`
  })

/** A dock icon: 134 by 133, the emblem above the place of its name. */
const dock = (name: string, icon: string) => still(name, 134, 133, struck(emblem(icon), 67, 60, 84, BRASS))

/**
 * These small pictures reuse emblems of the dock, but centred, since they leave no place for a
 * name.
 */
const mark = (name: string, icon: string) => still(name, 50, 50, struck(emblem(icon), 25, 25, 44, BRASS))

/**
 * Text is set by its baseline, so y goes below the middle by 0.35 of the size, roughly half the
 * height of a capital. For 50 by 50 at size 27 that gives 25 + 9.45 = 34.45. `icon80_vs_p` calls
 * `title` directly instead, because its text must sit at the height of the dock emblems: 78 - 0.35
 * * 52 is about 60.
 */
const vs = (w: number, h: number, size: number) => title('VS', w / 2, h / 2 + size * 0.35, size)

/** A picture of the game list: a real ball, with the icon of the kind of game at its corner. */
const game = (name: string, number: number, sign?: string) =>
  still(
    name,
    153,
    145,
    group(place(6, 0, ball(number, 140)), sign ? place(88, 84, badge(sign, 60)) : plain('')),
  )

/**
 * The pink ball comes first and so lies behind; the black one comes last and covers the edge of
 * the red, which ends at x 80 while the black begins at 70. Each ball gets a colour and -1 in
 * place of a number.
 */
const snookerBalls: Graphic = group(
  place(44, 18, ball(-1, 64, { colour: '#E8708C' })),
  place(4, 46, ball(-1, 76, { colour: '#B8080E' })),
  place(70, 50, ball(-1, 76, { colour: '#101012' })),
)

/**
 * Up to two chips make a single pile, and more are dealt in turn to two piles. They are drawn from
 * the bottom up, so that each chip covers the one below it.
 */
const chips = (count: number): Graphic =>
  group(
    ...Array.from({ length: count }, (_, i) => {
      // With 5 chips, numbers 0, 2 and 4 go to the left pile and 1 and 3 to the right, at levels
      // 0, 0, 1, 1 and 2.
      const column = i % 2 && count > 2 ? 1 : 0
      const level = count > 2 ? Math.floor(i / 2) : i
      // A level is 7 high, and the right pile stands 2 higher, as if a little further back. The
      // ninth chip of `chips(9)` is at level 4 on the left and lands at 4, 5, so a further level
      // would leave the picture at the top.
      return place(column ? 24 : count > 2 ? 4 : 14, 33 - level * 7 - column * 2, chipFlat(36))
    }),
  )

/** A chip lying on the table, seen from the side and above. */
const chipFlat =
  (w: number): Graphic =>
  d => {
    // Half the width as height gives the slanted view: a chip 36 wide has a face of 36 by 18.
    const h = w * 0.5
    const c = w / 2
    const top = d.lin([
      [0, '#FF8A6C'],
      [1, '#C2281F'],
    ])
    // All ovals share one centre line, and `k` shrinks both radii alike, so the rings keep the
    // slant of the face.
    const oval = (y: number, k: number, more: string) =>
      `<ellipse cx="${c}" cy="${round(y)}" rx="${round(c * k)}" ry="${round((h / 2) * k)}" ${more}/>`
    // Marks on the side wall, in pairs at equal distances from the middle. They are plain upright
    // bars; the clip in the returned text trims them to the curved wall.
    const spots = [0.12, 0.37, 0.63, 0.88].map(
      at => `<rect x="${round(at * w - 2)}" y="${round(h / 2 + 3)}" width="4" height="7" fill="#F7E3C0"/>`,
    )
    // The order builds the chip from below: a shadow 8 lower, the wall 6 high with its marks, then
    // the face, which hides the wall's straight upper edge, and last the dashed ring and the dark
    // centre.
    return (
      oval(h / 2 + 8, 1, 'fill="#000" opacity=".35"') +
      `<path d="M0 ${h / 2}v6a${c} ${h / 2} 0 0 0 ${w} 0v-6Z" fill="#7C1014"/><g ${d.clip(`<path d="M0 ${h / 2}v6a${c} ${h / 2} 0 0 0 ${w} 0v-6Z"/>`)}>${spots.join('')}</g>` +
      oval(h / 2, 1, `fill="${top}" stroke="#FFD0B8" stroke-opacity=".7" stroke-width="1"`) +
      oval(h / 2, 0.72, 'fill="none" stroke="#F7E3C0" stroke-width="2.4" stroke-dasharray="6 5"') +
      oval(h / 2, 0.5, 'fill="#9A1A18"')
    )
  }

/** A chip turning over: its width goes through nothing and back. */
const turning = Array.from({ length: 8 }, (_, i): Graphic => {
  // Eight steps cover half a turn: the widths are about 1, 0.92, 0.71, 0.38, 0, then back up to
  // 0.92. A ninth would be 1 again, the same as the first, so it is left out to let the loop run
  // evenly.
  const k = Math.cos((i * Math.PI) / 8)
  // The sign is dropped, so the back shows the same unmirrored face. In the fifth frame the cosine
  // is practically 0, and the floor of 0.12 keeps a thin chip visible.
  const width = Math.max(0.12, Math.abs(k))
  const face = currency('chip', 48)
  // Moving by 24 before and after the scaling makes the chip shrink towards its own middle, half
  // of 48, and not towards the left edge.
  return d => `<g transform="translate(24 0) scale(${round(width)} 1) translate(-24 0)">${face(d)}</g>`
})

/**
 * Leaves 4 free above and 8 below: at a height of 90 the outline runs from 4 to 82 with round ends
 * of 39. The signature is the one `sliced` expects, so it is passed there without a wrapper.
 */
const rim =
  (w: number, h: number): Graphic =>
  d =>
    `<rect x="4" y="4" width="${w - 8}" height="${h - 12}" rx="${(h - 12) / 2}" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`

/** The coloured body under a clear button rim. */
const body = (w: number, h: number, colours: readonly [string, string]): Graphic => pill(w, h, colours, 5)

/**
 * A strip for one place in a ranking, strongest at the left and clear at the right. The colours
 * come from the second and third stop of `metal`, so a list passed here needs at least three
 * stops.
 */
const rank = (name: string, metal: Stop[]) =>
  still(name, 750, 115, d => {
    const colour = metal[2][1]
    const light = d.lin(
      [
        [0, colour, 0.62],
        [0.45, colour, 0.24],
        [1, colour, 0],
      ],
      'x2="1" y2="0"',
    )
    const edge = d.lin(
      [
        [0, metal[1][1], 0.9],
        [0.6, metal[1][1], 0.2],
        [1, metal[1][1], 0],
      ],
      'x2="1" y2="0"',
    )
    // The lower line starts at 113.5, which is 115 less its own height of 1.5. The bar at the left
    // is the only part in full colour.
    return (
      `<rect width="750" height="115" fill="${light}"/><rect width="750" height="1.5" fill="${edge}"/>` +
      `<rect y="113.5" width="750" height="1.5" fill="${edge}"/><rect width="5" height="115" fill="${metal[1][1]}"/>`
    )
  })

/**
 * The four contests share the disc size and the brass emblem; only the icon and the two disc
 * colours tell them apart.
 */
const contest = (name: string, icon: string, colours: [string, string]) =>
  still(name, 128, 128, group(emptyDisc(128, colours), struck(emblem(icon), 64, 64, 82, BRASS)))

/** Frame of a stage card: a clear window in a dark edge, 22 wide at the sides and 28 above and below. */
const card = (name: string, w: number, h: number, chosen: boolean) =>
  sliced(name, { w, h }, [[64, 64, 64, 64]], () => d => {
    // All three strokes use this one rectangle, so they stay on the same centre line. `w` and `h`
    // come from `card` itself, as the callback takes no size.
    const [x, y, r] = [14, 16, 40]
    const metal = d.lin(chosen ? GOLD : BRASS)
    const rect = `x="${x}" y="${y}" width="${w - 2 * x}" height="${h - 2 * y}" rx="${r}" fill="none"`
    // The widest stroke is blurred and lies at the bottom, as a golden glow when chosen and a dark
    // shadow otherwise. The metal covers the middle of the dark edge and leaves (9 - 5) / 2 = 2 of
    // it on each side when chosen, or 3 when not.
    return (
      `<rect ${rect} stroke="${chosen ? '#FFD27A' : '#000'}" stroke-width="${chosen ? 12 : 8}" opacity="${chosen ? 0.75 : 0.6}" ${d.blur(5)}/>` +
      `<rect ${rect} stroke="#241912" stroke-width="9"/><rect ${rect} stroke="${metal}" stroke-width="${chosen ? 5 : 3}"/>`
    )
  })

/**
 * Both states use the same emblem at nearly the same size, so they can take each other's place:
 * 256 units times 0.277 are about 71. The stroke is scaled as well, and its 11 ends up about 3
 * wide.
 */
const crown = (won: boolean): Graphic =>
  won
    ? struck(emblem('crown-simple'), 36.5, 34, 76, GOLD)
    : plain(
        `<g transform="translate(1 -1) scale(.277)" fill="#140E0B" fill-opacity=".85" stroke="#D9AE62" stroke-width="11" stroke-opacity=".9">${emblem('crown-simple')}</g>`,
      )

/**
 * The glow lies at the bottom and takes the whole 288, while the bulb of 150 in its centre leaves
 * 69 around it for the light.
 */
const bulb: Graphic = group(
  glow(288, '#FFD98A', 0.95),
  struck(emblem('lightbulb'), 144, 144, 150, [
    [0, '#FFFFF2'],
    [0.5, '#FFE7A0'],
    [0.75, '#F2B648'],
    [1, '#8A5316'],
  ]),
  // The icon has a hole where the glass shines.
  plain(
    '<path d="M149 102Q167 107 172 125" fill="none" stroke="#fff" stroke-width="11.5" stroke-linecap="round"/>',
  ),
)

/** Open in the middle: it pulses over arrows and icons. */
const burst: Graphic = d =>
  `<g fill="none"><circle cx="25" cy="25" r="17" stroke="#FFB83A" stroke-width="6" ${d.blur(2)}/>` +
  '<circle cx="25" cy="25" r="17" stroke="#FFE9BC" stroke-width="2"/></g>'

/**
 * Check where a sprite is needed before moving it across the `late` call: the remark at
 * `img_usermask` ties the place ahead of it to the first menu.
 */
export const uixs: SheetSource = {
  file: 'images/uixs.spl',
  sprites: [
    still('img_line', 300, 4, line(false)),
    still('img_line_r', 300, 4, line(true)),
    dock('icon80_arcade_p', 'map-trifold'),
    dock('icon80_quick_p', 'target'),
    dock('icon80_buddy_p', 'users-three'),
    still('icon80_vs_p', 134, 133, title('VS', 67, 78, 52)),
    dock('icon80_prix_p', 'trophy'),
    dock('icon80_chat_p', 'chats-circle'),
    dock('icon80_home_p', 'user-circle'),
    still('img_btnlight', 240, 120, place(0, -120, glowOval(240, 240, '#FFD98A'))),
    still('img_redpoint', 50, 50, d => {
      // The opacity reaches 0 exactly at the rim of the circle, which touches the edges of the
      // picture, so no hard border shows. The last two stops share a colour, so only the opacity
      // changes there.
      const light = d.rad([
        [0, '#FFE9DC', 1],
        [0.16, '#FF8A70', 0.95],
        [0.34, '#F2301F', 0.8],
        [0.6, '#C41F1A', 0.25],
        [1, '#C41F1A', 0],
      ])
      return `<circle cx="25" cy="25" r="25" fill="${light}"/>`
    }),
    still('img_sidemask_l', 50, 140, slope(50, 140, 'right')),
    still('img_sidemask_r', 50, 140, slope(50, 140, 'left')),
    still('img_sidemask_t', 32, 60, slope(32, 60, 'down')),
    still('img_arrow_l', 34, 46, lineIcon('chevron-left', 17, 23, 46, '#FFE9BC', 3)),
    still('img_arrow_r', 34, 46, lineIcon('chevron-right', 17, 23, 46, '#FFE9BC', 3)),
    still('icon100_user', 110, 110, headDisc(110)),
    // Here, since the first menu shows the player's photo through it.
    still('img_usermask', 128, 128, () => '<circle cx="64" cy="64" r="63.5" fill="#fff"/>'),
    still('img_gifts_bg', 110, 110, disc(110)),
    still('icon100_gift', 100, 100, giftGem()),
    still('img160_newmark', 50, 50, burst),
    sliced('box_res_bg', { h: 40 }, [[20, 0, 20, 0]], (w, h) =>
      plain(
        `<rect x="1" y="1" width="${w - 2}" height="${h - 2}" rx="${h / 2 - 1}" fill="#0D0907" fill-opacity=".78" stroke="#A9722F" stroke-opacity=".42" stroke-width="1.5"/>`,
      ),
    ),
    mark('btn100_puzzles2', 'map-trifold'),
    mark('btn100_quick', 'target'),
    still('btn100_vs', 50, 50, vs(50, 50, 27)),
    mark('btn100_prix', 'trophy'),
    still('img64_chip', 64, 64, currency('chip', 64)),
    still('img64_gem', 64, 64, currency('gem', 64)),
    still('img64_cash', 64, 64, currency('cash', 64)),
    sliced('btn_quick_bg', { h: 56 }, [[40, 0, 40, 0]], (w, h) => pill(w, h, ['#B87A30', '#5E3312'])),
    still(
      'btn_quickPlay',
      248,
      128,
      group(place(34, 18, box(180, 92, 46, { line: 3 })), struck(emblem('fast-forward'), 126, 63, 68, BRASS)),
    ),
    game('icon_8ball', 8),
    game('icon_9ball', 9),
    still('icon_snk', 153, 145, snookerBalls),
    game('icon_quick', 3, 'timer'),
    game('icon_ar', 0, 'cube-focus'),
    game('icon_demo', 1, 'graduation-cap'),
    still('img40_stagestar', 36, 36, star(18, 18.5, 16.5)),
    sliced('box_stagetop1', {}, [[64, 64, 64, 64]], (w, h) =>
      plain(`<rect width="${w}" height="${h}" rx="40" fill="#fff"/>`),
    ),
    ...late(
      game('icon_rookie', 1),
      game('icon_advance', 2),
      game('icon_fancy', 5, 'magic-wand'),
      still(
        'icon_king147',
        153,
        145,
        group(place(6, 0, ball(-1, 140, { colour: '#B8080E' })), place(88, 84, badge('crown', 60))),
      ),
      game('icon_challengers', 7, 'sword'),
      game('icon_allcomers', 11, 'users-three'),
      game('icon_minigames', 14, 'puzzle-piece'),
      sliced('img_btnRank_bg', { w: 300, h: 94 }, [[40, 0, 40, 0]], (w, h) =>
        pill(w, h, ['#5A4334', '#241912'], 5, 39),
      ),
      still('img64_quorl', 64, 64, currency('quorl', 64)),
      sliced('btn75_box', { h: 75 }, [[35, 35, 35, 35]], (w, h) => pill(w, h, ['#5A4334', '#241912'], 3, 33)),
      still('img160_hotstage', 175, 175, hotRing(175)),
      still('lightbulb_192', 288, 288, bulb),
      still('img_biguser', 144, 144, ringFrame(144, 6)),
      still('img_biguser_e', 136, 136, headDisc(136)),
      still('img_bigvs', 104, 64, vs(104, 64, 56)),
      moving('Chip', 48, 48, 0.25, turning),
      still('img_pvpchip1', 64, 64, chips(1)),
      still('img_pvpchip2', 64, 64, chips(2)),
      still('img_pvpchip3', 64, 64, chips(5)),
      still('img_pvpchip4', 64, 64, chips(9)),
      sliced('img_dpachallenge_bg1', { w: 296, h: 90 }, [[45, 0, 45, 0]], rim),
      sliced('img_dpachallenge_bg2_1', { w: 296, h: 90 }, [[45, 0, 45, 0]], (w, h) =>
        body(w, h, ['#D8452F', '#6E1212']),
      ),
      sliced('img_dpachallenge_bg2_2', { w: 296, h: 90 }, [[45, 0, 45, 0]], (w, h) =>
        body(w, h, ['#2C9FAE', '#0E4650']),
      ),
      sliced('img_dpachallenge_bg2_3', { w: 296, h: 90 }, [[45, 0, 45, 0]], (w, h) =>
        body(w, h, ['#8A56C4', '#3A1C66']),
      ),
      still('icon_clock', 32, 32, lineIcon('clock', 16, 16, 28, IVORY, 2.4)),
      still('icon_message', 32, 32, lineIcon('message-circle', 16, 16, 28, IVORY, 2.4)),
      still('img_dpa_arrow', 18, 26, lineIcon('chevron-right', 9, 13, 28, '#FFE9BC', 3)),
      still('bg_avtar_86', 86, 86, ringFrame(86, 4)),
      sliced('img_dpaview_bg', { w: 160, h: 69 }, [[34, 0, 34, 0]], (w, h) => pill(w, h, AMBER, 4)),
      rank('img_rank_bg1', GOLD),
      rank('img_rank_bg', SILVER),
      rank('img_rank_bg2', BRONZE),
      sliced('img_groupbar', { w: 780, h: 100 }, [[32, 0, 32, 100]], (w, h) => d => {
        // The backing is darkest at the left and clear at the right, so the bar has no visible
        // right end.
        const dark = d.lin(
          [
            [0, '#17100C', 0.9],
            [0.35, '#17100C', 0.72],
            [1, '#17100C', 0],
          ],
          'x2="1" y2="0"',
        )
        // The line peaks at 6 percent of the width, about 47 of 780, and fades both ways. It is
        // drawn at a fixed 98.5, which suits only the height of 100 given to `sliced`.
        const light = d.lin(
          [
            [0, '#E9C27A', 0],
            [0.06, '#E9C27A', 0.7],
            [1, '#E9C27A', 0],
          ],
          'x2="1" y2="0"',
        )
        return `<rect width="${w}" height="${h}" fill="${dark}"/><rect y="98.5" width="${w}" height="1.5" fill="${light}"/>`
      }),
      contest('icn_gpgame1', 'target', ['#1B7C64', '#0A3A30']),
      contest('icn_gpgame2', 'sun', ['#B23A26', '#4A0F0E']),
      contest('icn_gpgame3', 'calendar-dots', ['#1F7E8C', '#0A3038']),
      contest('icn_gpgame4', 'moon-stars', ['#6C43A0', '#28124A']),
      still('img_arrow_d', 48, 32, lineIcon('chevron-down', 24, 16, 40, '#FFE9BC', 3)),
      still('img40_lock', 58, 55, struck(emblem('lock-simple'), 29, 27, 56, BRASS)),
      still('img_crown_01', 73, 69, crown(true)),
      still('img_crown_02', 73, 69, crown(false)),
      still('img_stagestar_m', 46, 44, star(23, 23, 21)),
      still('img_stagestar_line_m', 46, 44, starLine(23, 23, 21)),
      still('img_stagestar', 73, 69, star(36.5, 36, 33)),
      still('img_stagestar_line', 73, 69, starLine(36.5, 36, 33)),
      still('img_stagesaved', 64, 64, struck(emblem('bookmark-simple'), 32, 32, 58, BRASS)),
      still('btn_play_bg', 216, 98, pill(216, 98, EMERALD, 6)),
      still('btn_play_icon', 40, 48, struck(emblem('play'), 18.5, 24, 45, PALE, '#06382C')),
      still('videobox', 300, 168, d => {
        // Clear up to 60 percent of the radius and darker only towards the corners, so what lies
        // under the middle of the frame keeps its brightness.
        const dark = d.rad([
          [0.6, '#000', 0],
          [1, '#000', 0.35],
        ])
        return (
          `<rect x="2" y="2" width="296" height="164" rx="12" fill="${dark}"/>` +
          `<rect x="2" y="2" width="296" height="164" rx="12" fill="none" stroke="${d.lin(BRASS)}" stroke-width="3"/>`
        )
      }),
      still(
        'icon_videoplay',
        80,
        80,
        group(
          plain(
            '<circle cx="40" cy="40" r="36" fill="#140E0B" fill-opacity=".6" stroke="#F7F0DF" stroke-width="3"/>',
          ),
          struck(emblem('play'), 43, 40, 42, PALE),
        ),
      ),
      card('box_stagetop2', 290, 241, false),
      card('box_stagetop2_b', 351, 292, true),
      still('img_gift_star', 48, 48, star(24, 25, 22)),
      sliced('img_giftstage_bar', { h: 30 }, [[14, 0, 14, 0]], (w, h) =>
        plain(
          `<rect x="1.5" y="1.5" width="${w - 3}" height="${h - 3}" rx="12.5" fill="#0D0907" fill-opacity=".55" stroke="#D9AE62" stroke-opacity=".8" stroke-width="2"/>`,
        ),
      ),
      sliced('img_giftstage_bg', { h: 30 }, [[14, 0, 14, 0]], (w, h) => d => {
        // The filling for `img_giftstage_bar`, with the same height of 30 and the same insets. Its
        // margin of 4 keeps it inside that bar's outline, whose inner edge lies at 2.5.
        const gold = d.lin([
          [0, '#FFE08A'],
          [0.5, '#F0A93A'],
          [1, '#B8651A'],
        ])
        return `<rect x="4" y="4" width="${w - 8}" height="${h - 8}" rx="10" fill="${gold}"/>`
      }),
      still('btn100_menu', 100, 100, roundButton('menu-2', 100)),
      still('btn100_reset', 100, 100, roundButton('refresh', 100)),
      still('icon100_shield', 90, 90, shield(90)),
    ),
  ],
}

/**
 * A function declaration, because the list above calls it while the module loads; a constant at
 * this place would not be set yet. The same holds for `hotRing`.
 */
function giftGem(): Graphic {
  return group(struck(emblem('gift'), 50, 48, 80, RED_METAL, '#4A0608'), place(54, 54, currency('gem', 40)))
}

/**
 * At 175 the radius is 73.5. The wide stroke reaches 79.5, which leaves 8 up to the edge for its
 * blur to fade out.
 */
function hotRing(s: number): Graphic {
  return d =>
    `<circle cx="${s / 2}" cy="${s / 2}" r="${s * 0.42}" fill="none" stroke="#FFD27A" stroke-width="12" ${d.blur(5)}/>` +
    `<circle cx="${s / 2}" cy="${s / 2}" r="${s * 0.42}" fill="none" stroke="#FFF3D0" stroke-width="3"/>`
}
