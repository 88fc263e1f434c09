/*
 * Builds the geometry of a bird and of ten marks that can be added to it. Each builder lists
 * coloured pieces in ground-based coordinates; centred then joins a list into one geometry and
 * moves it down, so that the origin lies in the body's centre. BIRD maps bone numbers to
 * functions, so no geometry exists until solid calls them for a new prop.
 */
import { type BufferGeometry, ConeGeometry, CylinderGeometry, SphereGeometry, TorusGeometry } from 'three'
import { toZUp } from '../geometry.ts'
import { ball, type Tinted, tinted } from '../props.ts'

/** A round bird that looks along x. Each mark can be seen from the front. */

/** Height of its body's centre, which is the mesh's origin. The parts below are measured from the ground. */
export const BIRD_CENTRE = 1.28
const BLUE = '#2f9fd0'
const DEEP = '#1f74a6'
const ORANGE = '#f59a28'
const INK = '#17121c'
const RED = '#d42a24'
const GOLD = '#ffc23c'

/**
 * Builds a pair from one description, first for the side at positive y, then for the other. Only
 * what the callback multiplies by side is mirrored.
 */
const both = (part: (side: number) => readonly Tinted[]) => [...part(1), ...part(-1)]
/** A torus round the x axis. */
const hoop = (r: number, thick: number, arc?: number) =>
  new TorusGeometry(r, thick, 8, 28, arc).rotateY(Math.PI / 2)

/**
 * Shapes are scaled and turned while still at the origin, and moved last, because a later scale
 * would also move them. The pupils stand about 0.05 out of the whites, and the cap 0.015 out of
 * the body, so neither is buried.
 */
const body = (): Tinted[] => [
  [new SphereGeometry(1.2, 48, 32).translate(0, 0, BIRD_CENTRE), BLUE],
  // A cap that lies on the body, so that its edge is a clean circle.
  [
    new SphereGeometry(1.215, 40, 12, 0, 2 * Math.PI, 0, 0.78)
      .rotateZ(-Math.PI / 2)
      .rotateY(0.5)
      .translate(0, 0, BIRD_CENTRE),
    '#f7ecd2',
  ],
  [
    new ConeGeometry(0.2, 0.46, 14)
      .scale(0.7, 1, 1.1)
      .rotateZ(-Math.PI / 2)
      .translate(1.36, 0, 1.5),
    ORANGE,
  ],
  [ball(0.45).scale(1.3, 0.7, 0.3).rotateY(0.6).translate(-1.3, 0, 1.1), DEEP],
  ...both(side => [
    [ball(0.27, 0.84, side * 0.36, 1.8), '#ffffff'],
    [ball(0.14, 1.01, side * 0.35, 1.85), INK],
    [
      ball(0.62)
        .scale(0.8, 0.28, 1)
        .rotateX(side * 0.35)
        .translate(0, side * 1.2, 1.1),
      DEEP,
    ],
    [
      ball(0.3)
        .scale(1.4, 0.9, 0.35)
        .translate(0.55, side * 0.45, 0.1),
      ORANGE,
    ],
  ]),
]

/**
 * The body's top is at 1.28 + 1.2 = 2.48, so the brim at 2.4 sits slightly sunk into it. The red
 * band is 0.01 wider than the crown, or it would not show.
 */
const hat = (): Tinted[] => {
  const part = (r: number, h: number, z: number) =>
    toZUp(new CylinderGeometry(r, r, h, 24)).translate(0, 0, z)
  return [
    [part(0.68, 0.07, 2.4), INK],
    [part(0.42, 0.75, 2.78), INK],
    [part(0.43, 0.16, 2.53), RED],
  ]
}
const scarf = (): Tinted[] => [
  [new TorusGeometry(1.16, 0.15, 10, 36).translate(0.06, 0, 0.92), '#1c9a4c'],
  [ball(0.36).scale(0.25, 0.5, 1).translate(1.02, 0.72, 0.6), '#1c9a4c'],
]
const glasses = () =>
  both(side => [
    [
      hoop(0.31, 0.05)
        .rotateY(-0.3)
        .translate(1.08, side * 0.36, 1.85),
      INK,
    ],
  ])
/**
 * Scaling by -side turns each cone's tip to the middle: the one at y 0.22 has its tip at 0.01 and
 * its base at 0.43.
 */
const bowTie = (): Tinted[] => [
  [ball(0.1, 1.38, 0, 1.08), RED],
  ...both(side => [
    [new ConeGeometry(0.2, 0.42, 14).scale(0.5, -side, 1).translate(1.34, side * 0.22, 1.08), RED],
  ]),
]
const flower = (): Tinted[] => [
  [ball(0.13, 0.72, 0.72, 2.28), GOLD],
  ...[0, 1, 2, 3, 4].map((i): Tinted => {
    const angle = i * 1.2566
    return [
      ball(0.15, 0.62 - 0.08 * Math.cos(angle), 0.72 + 0.22 * Math.sin(angle), 2.26 + 0.22 * Math.cos(angle)),
      '#ff8fc0',
    ]
  }),
]
const earmuffs = () =>
  both(side => [
    [
      ball(0.36)
        .scale(1, 0.7, 1)
        .translate(0.15, side * 1.08, 1.9),
      '#8a3fd0',
    ],
  ])
const boots = () =>
  both(side => [
    [
      ball(0.38)
        .scale(1.35, 0.9, 0.7)
        .translate(0.66, side * 0.47, 0.24),
      RED,
    ],
    [ball(0.1, 0.98, side * 0.47, 0.46), '#ffffff'],
  ])
const cheeks = () => both(side => [[ball(0.22, 0.74, side * 0.72, 1.48), '#ff6f8a']])
/**
 * The three pieces stack without gaps: 0 to 1.1, 1.1 to 3.0 and 3.0 to 3.08. Butt and shaft share
 * the radius 0.07 where they meet.
 */
const cue = (): Tinted[] => {
  const part = (top: number, bottom: number, h: number, z: number) =>
    toZUp(new CylinderGeometry(top, bottom, h, 12)).translate(0.3, -1.5, z)
  return [
    [part(0.07, 0.1, 1.1, 0.55), INK],
    [part(0.04, 0.07, 1.9, 2.05), '#e6c48a'],
    [part(0.042, 0.042, 0.08, 3.04), BLUE],
  ]
}
const medal = (): Tinted[] => [
  [ball(0.22).scale(0.3, 1, 1).translate(1.19, 0, 0.66), GOLD, 0.6],
  [hoop(0.22, 0.035).translate(1.21, 0, 0.66), '#b8741a', 0.6],
]

/**
 * The order sets the bone numbers, from hat at 101 to medal at 110, so a new mark belongs at the
 * end.
 */
const MARKS = [hat, scarf, glasses, bowTie, flower, earmuffs, boots, cheeks, cue, medal]
const FIRST_MARK = 101

/**
 * With the origin in the body's centre, a bone's scale and turn act about that point for the body
 * and the marks alike.
 */
const centred = (parts: () => Tinted[]) => () => tinted(parts()).translate(0, 0, -BIRD_CENTRE)

/** The bird's parts by bone. */
export const BIRD: Record<number, () => BufferGeometry> = {
  0: centred(body),
  ...Object.fromEntries(MARKS.map((mark, i) => [FIRST_MARK + i, centred(mark)])),
}
