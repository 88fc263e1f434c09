/** The short videos of a result: an emblem, a word and a burst, as a function of time. */
import { GOLD, INK, IVORY, RUBY, SILVER, WALNUT } from '../draw/colours.ts'
import { glint, glow } from '../draw/light.ts'
import { noise, smooth } from '../draw/pixels.ts'
import { faded, type Graphic, group, place, plain, round, type Stop } from '../draw/svg.ts'
import { type Lang, words } from '../text/words.ts'

/**
 * Also the width of the encoded picture, so it must be even: yuv420p shares one colour sample
 * between two columns.
 */
export const SIDE = 640
const MIDDLE = SIDE / 2
/** Of the emblem's middle and the word's base line. The talk dialog's stars stand below. */
const EMBLEM_Y = 215
const WORD_Y = 420

/** From 0 to 1 between two times, with an overshoot. */
function pop(from: number, to: number, time: number) {
  // `rest` runs from -1 to 0, so the result stays at 0 before the span and at 1 after it. In
  // between it passes 1: `pop(0, 0.5, time)` peaks at about 1.07 near 0.31 s. `from` and `to` must
  // differ.
  const rest = Math.min(Math.max((time - from) / (to - from), 0), 1) - 1
  return 1 + 2.4 * rest ** 3 + 1.4 * rest ** 2
}

/** About its middle, 230 high. */
const cup =
  (metal: Stop[]): Graphic =>
  d => {
    // Takes the first, second, third and fifth colour, so `metal` needs at least five stops.
    const [light, mid, dark, , deep] = metal.map(([, colour]) => colour)
    // Runs across the width, so that flat shapes look round: lightest at 0.3, deep at both edges.
    const around: Stop[] = [
      [0, deep],
      [0.14, mid],
      [0.3, light],
      [0.5, mid],
      [0.8, dark],
      [1, deep],
    ]
    const turned = d.lin(around, 'x2="1" y2="0"')
    const handle = 'M66-88C128-104 132-26 44 2'
    const handles = `fill="none" stroke="${d.lin(metal)}" stroke-width="13" stroke-linecap="round"`
    return `<ellipse cy="118" rx="84" ry="11" fill="${INK}" opacity=".55" ${d.blur(6)}/>
      <path d="${handle}" ${handles}/><path d="${handle}" transform="scale(-1 1)" ${handles}/>
      <path d="M-13 20H13C10 52 20 64 44 74H-44C-20 64-10 52-13 20Z" fill="${turned}"/>
      <path d="M-76-108H76C76-30 50 20 0 30C-50 20-76-30-76-108Z" fill="${turned}"/>
      <rect x="-24" y="26" width="48" height="11" rx="5.5" fill="${turned}"/>
      <rect x="-83" y="-118" width="166" height="14" rx="7" fill="${turned}"/>
      <rect x="-52" y="70" width="104" height="11" rx="5" fill="${turned}"/>
      <rect x="-66" y="80" width="132" height="36" rx="7" fill="${d.lin([
        [0, '#5C3824'],
        [1, WALNUT],
      ])}"/>
      <rect x="-34" y="90" width="68" height="16" rx="3" fill="${d.lin(metal)}"/>
      <circle cy="-50" r="33" fill="${deep}"/>
      <circle cy="-50" r="30" fill="${d.rad(
        [
          [0, '#55555C'],
          [0.6, '#101012'],
        ],
        'cx=".35" cy=".25" r=".8"',
      )}"/>
      <circle cy="-50" r="15" fill="${IVORY}"/>
      ${words('8', 0, -41.5, 24, { fill: INK, shadow: false })(d)}`
  }

const star: Graphic = d => {
  // Even corners are the points at radius 108, odd ones the notches at 52, 36° apart clockwise
  // from the top: corner 0 is (0, -108), corner 1 about (30.6, -42.1).
  const corner = (i: number) => {
    const [r, angle] = [i % 2 ? 52 : 108, (i * Math.PI) / 5]
    return `${round(r * Math.sin(angle))} ${round(-r * Math.cos(angle))}`
  }
  const facets = [0, 2, 4, 6, 8].map(i => `M0 0L${corner(i)}L${corner(i + 1)}Z`).join('')
  const outline = Array.from({ length: 10 }, (_, i) => corner(i)).join('L')
  const gold = d.lin(GOLD)
  return `<path d="M${outline}Z" fill="${gold}" stroke="${gold}" stroke-width="12" stroke-linejoin="round"/>
    <path d="${facets}" fill="#A35F12" opacity=".3"/>`
}

const CONFETTI = ['#FFDD7E', '#FFF6D6', RUBY[0], '#5CC6CE', '#22AD87']
/** Thrown up from the emblem, and gone before the video ends. */
function confetti(time: number): Graphic {
  // The pieces are computed anew for each frame, so `own` has to give the same numbers for the
  // same arguments, or they would jump about.
  const own = noise(7, 1024)
  const age = time - 0.3
  if (age <= 0) return plain('')
  const pieces = Array.from({ length: 56 }, (_, i) => {
    const angle = (own(i, 1) - 0.5) * 4.4
    const way = (110 + 170 * own(i, 2)) * (1 - Math.exp(-4.5 * age))
    const [x, y] = [MIDDLE + way * Math.sin(angle), EMBLEM_Y - 0.7 * way * Math.cos(angle) + 75 * age ** 2]
    const spin = `rotate(${round(age * 500 * (own(i, 3) - 0.5))}) scale(1 ${round(Math.cos(age * 11 + i))})`
    return `<rect x="-6" y="-4" width="12" height="8" rx="1.5" fill="${CONFETTI[i % CONFETTI.length]}" transform="translate(${round(x)} ${round(y)}) ${spin}"/>`
  })
  // With its limits swapped, `smooth` falls: the pieces are opaque until age 1 and gone at age
  // 1.55. That is 1.85 s, and the last frame is at 1.97 s.
  return faded(smooth(1.55, 1, age), plain(pieces.join('')))
}

/**
 * Fades in within 0.2 s while `pop` lifts the emblem from 70 below its place and grows it from
 * half its size. The overshoot carries it about 5 too high before it settles.
 */
const rise = (time: number, x: number, emblem: Graphic, size = 1, tilt = 0) =>
  faded(
    smooth(0, 0.2, time),
    place(x, EMBLEM_Y + 70 * (1 - pop(0, 0.5, time)), emblem, size * (0.5 + 0.5 * pop(0, 0.5, time)), tilt),
  )

/**
 * The glow is 420 wide, so half of that centres it on the emblem's middle. It is strongest at 0.4
 * s and sinks to half by 1.2 s.
 */
const burst = (time: number) =>
  place(
    MIDDLE - 210,
    EMBLEM_Y - 210,
    glow(420, '#FFDB80', smooth(0.15, 0.4, time) * (1 - 0.5 * smooth(0.4, 1.2, time))),
  )

const sparkle =
  (time: number, x: number, y: number): Graphic =>
  d =>
    glint(d, x, y, 1 + 46 * smooth(0.9, 1.2, time) * smooth(1.8, 1.3, time))

/**
 * The word is set around its own origin, so growing keeps the middle of its base line in place. At
 * the overshoot, a word of the full 540 is about 555 wide, still within SIDE.
 */
function caption(time: number, text: string, lang: Lang, fill: Stop[]) {
  const word = words(text, 0, 0, lang === 'cn' ? 88 : 76, { lang, fill, fit: 540 })
  return faded(smooth(0.4, 0.6, time), place(MIDDLE, WORD_Y, word, 0.6 + 0.4 * pop(0.4, 0.8, time)))
}

interface Film {
  cn: string
  en: string
  letters: Stop[]
  /** `time` in seconds. */
  scene(time: number): Graphic
}

export const FILMS: Readonly<Record<string, Film>> = {
  win: {
    cn: '胜利',
    en: 'YOU WIN',
    letters: GOLD,
    scene: time =>
      group(
        burst(time),
        confetti(time),
        rise(time, MIDDLE, cup(GOLD)),
        sparkle(time, MIDDLE + 62, EMBLEM_Y - 108),
      ),
  },
  lose: {
    cn: '失败',
    en: 'YOU LOSE',
    letters: SILVER,
    scene(time) {
      // The silver cup fades in over a gold one that stays opaque, so nothing shows through
      // halfway.
      const grey = smooth(0.5, 1.3, time)
      return rise(time, MIDDLE, group(cup(GOLD), faded(grey, cup(SILVER))), 1 - 0.1 * grey, -9 * grey)
    },
  },
  draw: {
    cn: '平局',
    en: 'DRAW',
    letters: GOLD,
    scene: time =>
      group(
        burst(time),
        rise(time, MIDDLE - 100, cup(GOLD), 0.8, -6),
        rise(time, MIDDLE + 100, cup(GOLD), 0.8, 6),
      ),
  },
  hiscore: {
    cn: '新纪录',
    en: 'NEW RECORD',
    letters: GOLD,
    // The star starts 72° back, a fifth of a turn, so with its five points it looks upright both
    // at first and at the end.
    scene: time =>
      group(
        burst(time),
        confetti(time),
        rise(time, MIDDLE, star, 1.1, -72 * (1 - smooth(0, 0.6, time))),
        sparkle(time, MIDDLE + 70, EMBLEM_Y - 40),
      ),
  },
}

/**
 * The caption comes last, so it lies over the scene.
 */
export const frameOf = (film: Film, lang: 'cn' | 'en', time: number) =>
  group(film.scene(time), caption(time, film[lang], lang, film.letters))
