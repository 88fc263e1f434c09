/*
 * Checks the geometry that Patch builds, without a renderer. The tests fill a fresh Patch, then
 * read its raw position, texture and index lists. Windows and slices are compared as rectangles,
 * rings by their area, and `clipSpan` is called directly for the case in which a span shows a
 * single point.
 */
import { expect, test } from 'vitest'
import { type Area, clipSpan, Patch, WHOLE } from './patch.ts'

const PLAIN: Area = { w: 100, h: 100, part: WHOLE, at: WHOLE }
/** The picture's left half is empty and cut away; the rest fills the texture. */
const TRIMMED: Area = { w: 100, h: 100, part: [0.5, 0, 1, 1], at: WHOLE }
const RECT = { x: 10, y: 20, w: 200, h: 100 }

/** Left, top, right, bottom of each piece on the page, then in the texture. */
function pieces(patch: Patch) {
  // Relies on four corners of two numbers for a quad, hence the step of 8. The first and third
  // corners are opposite, so they give the whole rectangle; a ring's fan would not fit this
  // reading.
  const all: number[][] = []
  for (let i = 0; i < patch.positions.length; i += 8) {
    const corners = (list: readonly number[]) => [list[i], list[i + 1], list[i + 4], list[i + 5]]
    all.push([...corners(patch.positions), ...corners(patch.uvs)].map(n => Math.round(n * 1000) / 1000))
  }
  return all
}

// Window rows hold u, v, width and height. From -1 with width 2, the picture starts halfway across
// the 200 wide rectangle, at 10 + 100 = 110. A negative width mirrors: u falls from 1 to 0, and
// the trimmed half from 1 to 0.5 lands on 10 to 110.
test.each([
  ['the whole picture', PLAIN, [0, 0, 1, 1], [[10, 20, 210, 120, 0, 0, 1, 1]]],
  [
    'upright from a texture with its origin at the bottom',
    PLAIN,
    [0, 1, 1, -1],
    [[10, 20, 210, 120, 0, 1, 1, 0]],
  ],
  ['nothing outside of the picture', PLAIN, [-1, 0, 2, 1], [[110, 20, 210, 120, 0, 0, 1, 1]]],
  ['a sweep before its start', PLAIN, [1, 0, 1, 1], []],
  ['trimmed margins count', TRIMMED, [0, 0, 1, 1], [[110, 20, 210, 120, 0, 0, 1, 1]]],
  ['a mirrored window of a trimmed picture', TRIMMED, [1, 0, -1, 1], [[10, 20, 110, 120, 1, 0, 0, 1]]],
] as const)('a window shows %s', (_, area, window, shown) => {
  const patch = new Patch()
  patch.window(RECT, window, area)
  expect(pieces(patch)).toEqual(shown)
})

// Borders of 40 and 20 exceed the width of 30, so both are halved: the cuts at 10 + 20 and 40 - 10
// meet at 30, and the empty middle is dropped.
test('nine slices keep their corners, and shrink borders that are too large', () => {
  const sides = (rect: typeof RECT, borders: readonly number[]) => {
    const patch = new Patch()
    patch.slices(rect, borders, PLAIN)
    return [...new Set(pieces(patch).flatMap(([x0, , x1]) => [x0, x1]))].sort((a, b) => a - b)
  }
  expect(sides(RECT, [24, 0, 30, 0])).toEqual([10, 34, 180, 210])
  expect(sides({ ...RECT, w: 30 }, [40, 0, 20, 0])).toEqual([10, 30, 40])
})

// Five spans each way give 25 pieces, since none is empty here. Borders of 40 on a picture of 100
// put the window at 0.4 to 0.6 of it.
test('a frame reaches from its window to the ends of its rectangle', () => {
  const patch = new Patch()
  patch.slices({ x: 0, y: 0, w: 400, h: 400 }, [40, 40, 40, 40], PLAIN, { x: 150, y: 100, w: 50, h: 60 })
  const all = pieces(patch)
  expect(all).toHaveLength(25)
  expect(all).toContainEqual([150, 100, 200, 160, 0.4, 0.4, 0.6, 0.6])
  expect(all).toContainEqual([110, 60, 150, 100, 0, 0, 0.4, 0.4])
})

test('a ring fills clockwise from the top, and the rest of it is what is missing', () => {
  const area = (share: number, rest: boolean) => {
    const patch = new Patch()
    patch.ring({ x: 0, y: 0, w: 2, h: 2 }, share, PLAIN, rest)
    const at = (k: number) => [patch.positions[k * 2], patch.positions[k * 2 + 1]]
    let sum = 0
    for (let i = 0; i < patch.indices.length; i += 3) {
      const [a, b, c] = patch.indices.slice(i, i + 3).map(at)
      // Sums signed triangle areas, positive for clockwise with y pointing down, so a wrong
      // direction would fail too. The square's area is 4, hence 1 for a quarter.
      sum += ((b[0] - a[0]) * (c[1] - a[1]) - (c[0] - a[0]) * (b[1] - a[1])) / 2
    }
    return sum
  }
  expect(area(0.25, false)).toBeCloseTo(1)
  expect(area(0.25, true)).toBeCloseTo(3)
  expect(area(0, false)).toBe(0)
  expect(area(1, false)).toBeCloseTo(4)
})

// Equal source ends would divide by zero in the usual clipping; the frame's outermost bands depend
// on this case.
test('a span of one point is stretched, and only inside of the picture', () => {
  expect(clipSpan([0, 10, 0.5, 0.5], 0, 1)).toEqual([0, 10, 0.5, 0.5])
  expect(clipSpan([0, 10, 1.5, 1.5], 0, 1)).toBeNull()
})
