/*
 * Describes the sheet of the general interface: buttons, switches, boxes, chat bubbles, icons and
 * badges. Helpers above the list each make one family of sprites, so that its members share their
 * proportions and differ in name, icon or colour. Sprites that scripts stretch go through sliced,
 * with borders that must enclose whatever may not be distorted, such as round corners and tips.
 * The list is built when the module loads, but its Graphic functions run only when the sheet is
 * drawn. Sprites wrapped in late are packed on pages of their own.
 */
import { ball } from '../draw/balls.ts'
import { box, disc, mainButton, pill } from '../draw/buttons.ts'
import {
  BALLS,
  BRASS,
  BRONZE,
  EMERALD,
  GOLD,
  IVORY,
  RED_METAL,
  RUBY,
  SILVER,
  WALNUT,
} from '../draw/colours.ts'
import { emblem, lineIcon, struck } from '../draw/icons.ts'
import { sweep } from '../draw/light.ts'
import { type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { currency, emptyDisc, headDisc, ringFrame, squareFrame } from '../draw/symbols.ts'
import { type Borders, late, type SheetSource, sliced, still } from '../sheet.ts'
import { words } from '../text/words.ts'

/** Line icons that stand alone on rows and bars, light or dark: brass strokes. */
const sign = (name: string, icon: string, size = 100, part = 0.6) =>
  still(name, size, size, lineIcon(icon, size / 2, size / 2, size * part, '#E2B469', 2.1))

/** An icon on a dark round button. */
const key = (name: string, icon: string, size: number) =>
  still(name, size, size, group(disc(size), lineIcon(icon, size / 2, size / 2, size * 0.46)))

/**
 * The disc of 128 is set 6 units in from each side of the 140. Without colours, undefined is
 * passed on and headDisc decides.
 */
const head = (name: string, icon: string, colours?: [string, string]) =>
  still(name, 140, 140, place(6, 6, headDisc(128, icon, colours)))

/**
 * The round ends have a radius of 19 and start 1 unit in, so they end exactly at the border of 20.
 * Of the 96 units, the middle 56 are stretched and hold nothing but the even body.
 */
const info = (name: string, colours: [string, string]) =>
  sliced(name, { w: 96, h: 40 }, [[20, 0, 20, 0]], (w, h) => d => {
    const body = d.lin([
      [0, colours[0]],
      [1, colours[1]],
    ])
    return `<rect x="1" y="1" width="${w - 2}" height="${h - 2}" rx="${h / 2 - 1}" fill="${body}" stroke="#fff" stroke-opacity=".3" stroke-width="1.5"/>`
  })

/**
 * A ribbon with a notch at both ends: the sides run from the corners in to x = 10 and x = 50 at
 * half height. The same path lies underneath, 1 unit lower, as a shadow. The coordinates are fixed
 * for 60 by 30.
 */
const place1to3 = (name: string, number: number, metal: Stop[]) =>
  still(name, 60, 30, d => {
    const body = d.lin(metal)
    return (
      `<path d="M3 2h54l-7 13 7 13H3l7-13Z" fill="#000" opacity=".4" transform="translate(0 1)"/>` +
      `<path d="M3 2h54l-7 13 7 13H3l7-13Z" fill="${body}" stroke="#fff" stroke-opacity=".4"/>` +
      words(`${number}`, 30, 23, 24, { fill: WALNUT, shadow: false })(d)
    )
  })

/** Outline of a chat bubble with its tip at the left; its borders are those of the sprite. */
const chat = (w: number, h: number) =>
  `M22 10H${w - 20}a16 16 0 0 1 16 16V${h - 26}a16 16 0 0 1-16 16H26a16 16 0 0 1-16-16V30L3 14Q2 10 6 10Z`

/**
 * The scaling turns x into −x and the shift by w brings the shape back into the sprite: with w =
 * 100 the tip at x = 3 lands at 97. The whole body is flipped, so text must not be put into it.
 */
const mirrored = (own: boolean, w: number, body: string) =>
  own ? `<g transform="translate(${w} 0) scale(-1 1)">${body}</g>` : body

/**
 * The tip and the round corner beside it end at x = 26 and y = 30, well inside the 50 and 46. At
 * 100 by 92 this leaves 10 units of width and 12 of height to stretch.
 */
const LEFT: Borders = [50, 46, 40, 34]
/**
 * LEFT with its sides swapped, because the player's own bubble is the mirrored picture. A change
 * to one has to be made in the other.
 */
const RIGHT: Borders = [40, 46, 50, 34]

/** As narrow as the smallest bubble: a middle that is squeezed comes out blurred. */
const bubble = (name: string, own: boolean) =>
  sliced(name, { w: 100, h: 92 }, [own ? RIGHT : LEFT], (w, h) =>
    plain(
      mirrored(
        own,
        w,
        `<path d="${chat(w, h)}" fill="${own ? '#126B55' : '#EFE5D2'}" stroke="${own ? '#5CC6A4' : '#A9722F'}" stroke-opacity=".55" stroke-width="1.5"/>`,
      ),
    ),
  )

/**
 * The same outline and borders as the bubble, so a picture cut with this mask has the bubble's
 * shape at the same stretched size. It is wider, with 46 units between the borders instead of 10.
 */
const bubbleMask = (name: string, own: boolean) =>
  sliced(name, { w: 136, h: 92 }, [own ? RIGHT : LEFT], (w, h) =>
    plain(mirrored(own, w, `<path d="${chat(w, h)}" fill="#fff"/>`)),
  )

const knob =
  (s: number): Graphic =>
  d => {
    const face = d.lin([
      [0, '#FFFDF6'],
      [1, '#CDBFA6'],
    ])
    // The 5 units around the knob leave room for its shadow, which is 2 units lower and blurred.
    // At a size of 64 the radius is 27, and the shadow's circle reaches down to 61 before the
    // blur.
    const r = s / 2 - 5
    return (
      `<circle cx="${s / 2}" cy="${s / 2 + 2}" r="${r}" opacity=".5" ${d.blur(1.6)}/>` +
      `<circle cx="${s / 2}" cy="${s / 2}" r="${r}" fill="${face}" stroke="#8A6230" stroke-opacity=".75" stroke-width="1.5"/>`
    )
  }

/**
 * The gradient starts with the second colour of the pair and reaches the first at 0.3, after which
 * it stays even. The pair is read-only, so shared colour constants can be passed as well as
 * literal pairs.
 */
const capsule =
  (w: number, h: number, [top, low]: readonly [string, string]): Graphic =>
  d => {
    const body = d.lin([
      [0, low],
      [0.3, top],
      [1, top],
    ])
    return `<rect x="2" y="2" width="${w - 4}" height="${h - 4}" rx="${h / 2 - 2}" fill="${body}" stroke="#fff" stroke-opacity=".25" stroke-width="1.5"/>`
  }

/** Dark bar along the bottom of a page with a light upper edge. */
const bar = (name: string, h: number) =>
  sliced(name, { w: 32, h }, [[0, 12, 0, 12]], w =>
    plain(
      `<rect width="${w}" height="${h}" fill="#1A110D" fill-opacity=".96"/><rect width="${w}" height="1.5" fill="#D9AE62" fill-opacity=".55"/>`,
    ),
  )

/**
 * The order counts: each icon's position plus one becomes its sprite's number, from img_cx_icon_1
 * for map-trifold to img_cx_icon_9 for device-mobile-camera. An icon inserted in the middle would
 * renumber those behind it, so new ones belong at the end.
 */
const tokens = [
  'map-trifold',
  'target',
  'sliders-horizontal',
  'lightning',
  'users-three',
  'trophy',
  'game-controller',
  'cube-focus',
  'device-mobile-camera',
]

/**
 * The same picture can be cut in several ways, one per entry. With no size given, the largest
 * borders decide: 45 + 45 + 16 makes both variants 106 by 106. The corner radius of 24 just fits
 * into the smallest borders, so a larger radius would be distorted when the box is stretched.
 */
const rndbox40 = (name: string, light: boolean) =>
  sliced(
    name,
    {},
    light
      ? [
          [24, 24, 24, 24],
          [45, 45, 45, 45],
        ]
      : [
          [24, 24, 24, 24],
          [24, 0, 24, 0],
          [45, 45, 45, 45],
        ],
    (w, h) =>
      light
        ? box(w, h, 24, {
            fill: ['#FFF3DC', '#F7E6C6', '#F0D9B0'],
            alpha: 0.2,
            rim: '#FFF0C8',
            rimAlpha: [0.6, 0.3, 0.3],
          })
        : box(w, h, 24, { edge: 23 }),
  )

/**
 * The side is twice the border plus 16: 196 for a border of 90 and 80 for one of 32. The radius
 * has to stay below the border, as 80 and 20 do here, or the stretched middle would contain part
 * of a corner.
 */
const rndbox = (name: string, r: number, border: number, alpha: number) =>
  sliced(name, {}, [[border, border, border, border]], (w, h) => box(w, h, r, { alpha, edge: border - 2 }))

/**
 * This list calls chain, which stands below it and is available because function declarations are
 * hoisted; the const helpers and tokens have to stand above. For the btn_std layers the size comes
 * from the borders, 55 + 55 + 16 = 126 by 100, but mainButton is given only the layer: its own
 * drawing has to match that size.
 */
export const ixoui: SheetSource = {
  file: 'ixo/Pool/images/ixoui.spl',
  sprites: [
    ...(['bgd', 'bgu', 'fmd', 'fmu'] as const).map(layer =>
      sliced(`btn_std_${layer}`, { h: 100 }, [[55, 0, 55, 0]], () => mainButton(layer)),
    ),
    sliced(
      'btn_switch_bg',
      { w: 145, h: 68 },
      [
        [50, 0, 50, 0],
        [50, 0, 50, 7],
      ],
      (w, h) => d => {
        // The tone changes slowly except between 0.89 and 0.91, where it drops at once and so
        // draws a darker lip along the edge.
        const white = d.lin([
          [0, '#ffffff'],
          [0.06, '#f2f2f2'],
          [0.5, '#dedede'],
          [0.89, '#bcbcbc'],
          [0.91, '#989898'],
          [1, '#7c7c7c'],
        ])
        return `<rect x="1" y="1" width="${w - 2}" height="${h - 2}" rx="${h / 2 - 1}" fill="${white}"/>`
      },
    ),
    still('btn_switch_on', 145, 68, capsule(145, 68, EMERALD)),
    still('btn_switch_btn', 64, 64, knob(64)),
    still('btn_ok', 132, 74, pill(132, 74, EMERALD, 4)),
    still('btn_cancel', 132, 74, pill(132, 74, ['#75655A', '#34281F'], 4)),
    still('icn_ok', 32, 32, lineIcon('check', 16, 16, 32, IVORY, 3)),
    still('icn_cancel', 32, 32, lineIcon('x', 16, 16, 32, IVORY, 3)),
    rndbox40('box_rndbox40', false),
    rndbox40('box_rndbox40_w', true),
    rndbox('box_rndbox80', 80, 90, 0.88),
    rndbox('box_rndbox80_m', 80, 90, 0.94),
    rndbox('box_rndbox80_h', 80, 90, 0.8),
    sliced('box_rndbox20', {}, [[32, 32, 32, 32]], (w, h) =>
      box(w, h, 20, { fill: ['#E9C27A', '#E9C27A', '#E9C27A'], alpha: 0.16, rimAlpha: [0.7, 0.4, 0.4] }),
    ),
    rndbox('box_rndbox20mx', 20, 32, 0.9),
    sliced('box_mine', {}, [[40, 40, 40, 40]], (w, h) => box(w, h, 28, { alpha: 0.72, edge: 38 })),
    info('box_userinfo_bg1', ['#F08AA8', '#B03A64']),
    info('box_userinfo_bg2', ['#6AA8E8', '#2A5CA8']),
    info('box_userinfo_bg3', ['#A888E0', '#5E3AA0']),
    still('img_more', 64, 64, lineIcon('chevron-right', 32, 32, 44, '#C08A3C', 2.4)),
    still('img_alphamask', 750, 160, d => {
      // The first 130 of the 160 units stay opaque, a share of 0.8125, and the fade takes up the
      // remaining 30.
      const solid = 130 / 160
      const edge = Array.from({ length: 7 }, (_, i): Stop => {
        const t = i / 6
        // A gradient is linear between its stops, so seven of them imitate a curve that starts and
        // ends gently. For i = 2, t is 1/3, which gives a stop at 0.875 with an alpha of 0.741.
        // The first has alpha 1 at 0.8125 and the last alpha 0 at 1, so the fade joins the opaque
        // part without a visible line.
        return [round(solid + (1 - solid) * t, 4), '#fff', round(1 - t * t * (3 - 2 * t), 3)]
      })
      return `<rect width="750" height="160" fill="${d.lin([[0, '#fff', 1], ...edge])}"/>`
    }),
    still('img_bagelit', 150, 150, sweep(150)),
    place1to3('img_rank1', 1, GOLD),
    place1to3('img_rank2', 2, SILVER),
    place1to3('img_rank3', 3, BRONZE),
    still(
      'icon_40_gender_f',
      56,
      56,
      group(emptyDisc(56, ['#E0648C', '#962A50']), lineIcon('gender-female', 28, 28, 38, '#fff', 2.8)),
    ),
    still(
      'icon_40_gender_m',
      56,
      56,
      group(emptyDisc(56, ['#4A8CDC', '#224E96']), lineIcon('gender-male', 28, 28, 38, '#fff', 2.8)),
    ),
    still(
      'btn_check_40_down',
      60,
      60,
      plain(
        '<circle cx="30" cy="30" r="22" fill="#140E0B" fill-opacity=".3" stroke="#E9C27A" stroke-width="3"/>',
      ),
    ),
    still(
      'btn_check_40_check',
      60,
      60,
      group(
        plain(`<circle cx="30" cy="30" r="22" fill="${EMERALD[0]}" stroke="#E9C27A" stroke-width="3"/>`),
        lineIcon('check', 30, 30, 34, IVORY, 3),
      ),
    ),
    still('icon_64_audio', 64, 64, lineIcon('volume', 32, 32, 46)),
    still('icon_64_chip', 64, 64, currency('chip', 64)),
    still('icon_64_gem', 64, 64, currency('gem', 64)),
    still('icon_64_cash', 64, 64, currency('cash', 64)),
    still('icon_64_quorl', 64, 64, currency('quorl', 64)),
    still('icon_80_userdock', 100, 100, ringFrame(100, 4.5)),
    sign('icon_80_audio', 'volume'),
    sign('icon_80_mute', 'volume-off', 80),
    sign('icon_80_music', 'music'),
    sign('icon_80_badge', 'award'),
    sign('icon_80_game', 'cueball'),
    sign('icon_80_photo', 'photo'),
    sign('icon_80_appstore', 'message-star'),
    sign('icon_80_key', 'key'),
    sign('icon_80_fb', 'users'),
    sign('icon_80_set', 'settings'),
    sign('icon_80_feeds', 'news'),
    sign('icon_80_notes', 'notebook'),
    sign('icon_80_live', 'broadcast'),
    sign('icon_80_update', 'refresh'),
    sign('icon_80_logout', 'logout'),
    sign('icon_80_sub', 'minus'),
    sign('icon_80_add', 'plus'),
    sign('icon_80_voice', 'microphone'),
    sign('icon_80_text', 'keyboard'),
    sign('icon_80_emoji', 'mood-smile'),
    sign('icon_80_ui_icon_fansinfo', 'users-group'),
    sign('icon_80_ui_icon_near', 'map-pin'),
    sign('icon_80_ui_icon_gameinfo', 'speakerphone'),
    key('icon_100_back', 'arrow-left', 100),
    key('icon_100_add', 'plus', 100),
    still('icon_100_empty', 100, 100, disc(100)),
    still('icon_100_blank', 100, 100, disc(100, { rim: 0.018 })),
    still(
      'icon_100_gift',
      120,
      120,
      group(disc(120), struck(emblem('gift'), 60, 60, 66, RED_METAL, '#4A0608')),
    ),
    still('icon_100_user', 120, 120, place(4, 4, headDisc(112))),
    still('icon_100_user2', 80, 80, headDisc(80)),
    key('icon_100_btnalbum', 'photo', 120),
    key('icon_100_btncam', 'camera', 120),
    key('icon_100_btngame', 'cueball', 120),
    still('icon_100_btngem', 120, 120, group(disc(120), place(30, 30, currency('gem', 60)))),
    still('icon_100_gem', 120, 120, currency('gem', 120)),
    head('icon_120_user', 'user'),
    still('icon_120_empty', 140, 140, place(6, 6, emptyDisc(128))),
    head('icon_120_stranger', 'detective', ['#2E5C66', '#0F2228']),
    head('icon_120_group', 'users-three', ['#2A6A58', '#0C2A22']),
    head('icon_120_bulletin', 'megaphone-simple', ['#8A2E22', '#380C0A']),
    bubble('img_chatbox_l', false),
    bubble('img_chatbox_r', true),
    bubbleMask('img_chatpic_l', false),
    bubbleMask('img_chatpic_r', true),
    still('img_invite_in', 50, 40, lineIcon('arrow-left', 25, 20, 40, '#5CC6CE', 2.6)),
    still('img_invite_out', 50, 40, lineIcon('arrow-right', 25, 20, 40, '#F0A93A', 2.6)),
    still('img_send_error', 60, 60, group(emptyDisc(60, [...RUBY]), words('!', 30, 44, 42))),
    still('img_chip_32', 32, 32, currency('chip', 32)),
    still('img_gift_32', 32, 32, struck(emblem('gift'), 16, 16, 32, RED_METAL, '#4A0608')),
    bar('box_chat_bg', 270),
    sliced('box_chat_input', { h: 67 }, [[33, 33, 33, 33]], (w, h) =>
      plain(
        `<rect x="1" y="1" width="${w - 2}" height="${h - 2}" rx="${h / 2 - 1}" fill="#0D0907" fill-opacity=".7" stroke="#A9722F" stroke-opacity=".7" stroke-width="2"/>`,
      ),
    ),
    bar('box_chatbox', 120),
    ...late(
      still(
        'icon_150_online',
        160,
        160,
        group(disc(160), struck(emblem('globe-hemisphere-east'), 80, 80, 100, BRASS)),
      ),
      still('btn_switch_s_off', 160, 80, capsule(160, 80, ['#4A382C', '#1A110D'])),
      still('btn_switch_s_on', 160, 80, capsule(160, 80, EMERALD)),
      still('btn_switch_s_btn', 80, 80, knob(80)),
      sliced(
        'btn_cx_bg',
        { w: 600, h: 132 },
        [
          [25, 20, 20, 20],
          [20, 8, 20, 0],
        ],
        (w, h) => box(w, h, 18, { edge: 18 }),
      ),
      sliced('btn_cx_lt', { w: 600, h: 100 }, [[24, 0, 10, 0]], (w, h) =>
        plain(`<rect width="${w}" height="${h}" rx="10" fill="#FFE9BC" fill-opacity=".22"/>`),
      ),
      sliced('btn_cx_ltr', { w: 600, h: 100 }, [[20, 0, 24, 0]], (w, h) =>
        plain(`<rect width="${w}" height="${h}" rx="10" fill="#FFE9BC" fill-opacity=".22"/>`),
      ),
      still('img_ball_lit', 126, 126, d => {
        // Only the light itself is drawn, to be laid over a ball. It covers about 80 by 48 of the
        // 126 by 126 units, so drawTrimmed keeps just that part on the page and records its
        // offset.
        const light = d.lin([
          [0, '#fff', 0.7],
          [1, '#fff', 0],
        ])
        return `<ellipse cx="63" cy="34" rx="40" ry="24" fill="${light}"/>`
      }),
      still(
        'img_arball',
        124,
        124,
        place(70, 70, group(disc(52), struck(emblem('cube-focus'), 26, 26, 30, BRASS))),
      ),
      still('img_lock', 469, 145, chain(469, 145)),
      still('img_arrow_d', 48, 32, lineIcon('chevron-down', 24, 16, 40, '#FFE9BC', 3)),
      sliced('box_res', { w: 170, h: 128 }, [[60, 0, 60, 0]], (w, h) => box(w, h, 30)),
      still('img_room_bg', 300, 300, squareFrame(300, 34, 5)),
      ...tokens.map((icon, i) =>
        still(`img_cx_icon_${i + 1}`, 96, 96, struck(emblem(icon), 48, 48, 80, BRASS)),
      ),
      ...[1, 2, 3, 4, 5, 6, 7].map(n =>
        still(`img_ball_bg_${n}`, 124, 124, place(-8, -8, ball(-1, 140, { colour: BALLS[n] }))),
      ),
      still('img_ball_cr_0', 80, 80, plain('<circle cx="40" cy="40" r="38" fill="#F6EFDD"/>')),
      ...[1, 2, 3, 4, 5, 6, 7].map(n =>
        still(
          `img_ball_cr_${n}`,
          60,
          60,
          group(
            plain('<circle cx="30" cy="30" r="28" fill="#F6EFDD"/>'),
            words(`${n}`, 30, 43, 38, { fill: '#17110D', shadow: false }),
          ),
        ),
      ),
    ),
  ],
}

/** Two rows of links that cross a button, and the lock that holds them. */
function chain(w: number, h: number): Graphic {
  // Flat links, 18 high, alternate with links seen from the side, 8 high, and both kinds are
  // centred on half the height. For a width of 469 they are 23.45 apart but 30 long, so each
  // overlaps the next by 6.55. The first starts at −3 and the last ends beyond 469, so the chain
  // seems to run on past both edges.
  const links = Array.from(
    { length: 20 },
    (_, i) =>
      `<rect x="${round(i * (w / 20) - 3)}" y="${i % 2 ? h / 2 - 4 : h / 2 - 9}" width="30" height="${i % 2 ? 8 : 18}" rx="${i % 2 ? 4 : 9}"/>`,
  ).join('')
  // The links are drawn twice: the brass stroke of 4.5 over the dark one of 8 leaves an outline of
  // 1.75 on each side. The lock comes last to cover the links behind it. Since struck returns a
  // Graphic and not a string, it is called here with the same d.
  return d =>
    `<g fill="none" stroke="#2A1A10" stroke-width="8">${links}</g><g fill="none" stroke="${d.lin(BRASS)}" stroke-width="4.5">${links}</g>` +
    struck(emblem('lock-simple'), w / 2, h / 2 - 2, 124, BRASS)(d)
}
