/*
 * Compares the built sheets under `public/pool` with the sources they are drawn from. The sheets
 * have to be built first, since the tests read them from disk and fail when a file is absent.
 * Three tests look at the built files alone or beside their sources: order and size, distance
 * between pictures, and the order within the fonts. The stretching test instead draws the sprites
 * anew and measures pixels.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { Sheet, Sizes } from '../formats.ts'
import { type Borders, type Drawing, draw, type SheetSource } from '../sheet.ts'
import { decalSheets } from './decals.ts'
import { fx } from './fx.ts'
import { gm } from './gm.ts'
import { gmXs } from './gm_xs.ts'
import { ixoui } from './ixoui.ts'
import { lettering } from './lettering.ts'
import { marks } from './marks.ts'
import { menus } from './menus.ts'
import { pzgm } from './pzgm.ts'
import { ui } from './ui.ts'
import { uixs } from './uixs.ts'

/**
 * The first row holds single sheets, the second lists of sheets. A sheet that isn't entered here
 * is not covered by the tests that loop over the sources.
 */
const sources: SheetSource[] = [
  ...[fx, gm, gmXs, ixoui, pzgm, ui, uixs],
  ...[...lettering, ...marks, ...menus, ...decalSheets],
]
const read = (file: string) => JSON.parse(readFileSync(`public/pool/${file}`, 'utf8'))

test('built sheets hold their sprites in order, at their size, inside their pages', () => {
  const sizes: Sizes = read('sheets.json')
  for (const { file, sprites } of sources) {
    const sheet: Sheet = read(file)
    // Compared as a list, so a changed order fails as well as a changed name or size.
    const promised = sprites.map(s => [s.name, s.w, s.h])
    expect(sheet.sprites.map(s => [s.name, s.w, s.h])).toEqual(promised)
    expect(sizes.sheets[file].map(s => s.slice(0, 3))).toEqual(promised)
    // A moving sprite has several cuts; a still one has no `frames` and is its own single cut.
    for (const sprite of sheet.sprites)
      for (const cut of sprite.frames ?? [sprite]) {
        expect(sheet.pages[cut.page]).toBeDefined()
        // The cut may be smaller than the sprite and lie at an offset in it, but it must end
        // within the sprite's scaled size, rounded up to whole pixels.
        expect(cut.ox + cut.pw).toBeLessThanOrEqual(Math.ceil(sprite.w * sheet.scale))
        expect(cut.oy + cut.ph).toBeLessThanOrEqual(Math.ceil(sprite.h * sheet.scale))
      }
  }
})

test('no picture shows at the edge of another one, however small they are drawn', () => {
  for (const { file } of sources) {
    const sheet: Sheet = read(file)
    // Joined to text because a set compares arrays by identity. Frames that share one place on a
    // page then count once, instead of being found as their own neighbours.
    const borders = new Set(
      sheet.sprites.flatMap(s => s.frames ?? [s]).map(c => [c.page, c.x, c.y, c.pw, c.ph].join()),
    )
    // Index 3 is the width, so cuts of width 0 drop out.
    const placed = Array.from(borders, cut => cut.split(',').map(Number)).filter(cut => cut[3])
    placed.forEach(([page, x, y, w, h], i) => {
      expect([x % 4, y % 4], file).toEqual([0, 0])
      // Looks at pairs once, by `k > i`, and wants 8 free pixels on the same page. A picture at x
      // = 0 of width 40 allows a neighbour beside it from x = 48 on; one at 44 is reported.
      const near = placed.find(
        ([page2, x2, y2, w2, h2], k) =>
          k > i && page2 === page && x2 < x + w + 8 && x < x2 + w2 + 8 && y2 < y + h + 8 && y < y2 + h2 + 8,
      )
      expect(near, file).toBeUndefined()
    })
  }
})

/**
 * The largest step between neighbours along the stretched middle of a cut picture, of 255. A direction that is cut
 * at one side only keeps the drawing's shape there.
 */
async function unevenness({ w, h, graphic }: Drawing, [left, top, right, bottom]: Borders) {
  // Only the first drawing of a sprite is measured. The result has two pixels for a unit, hence
  // the factor 2 on the borders below.
  const { width, height, data } = await draw(w, h, graphic[0])
  // Colours are weighted by their opacity, so the hidden colour of a clear pixel doesn't count:
  // 200 at an opacity of 51 counts as 40.
  const seen = (x: number, y: number, c: number) => {
    const at = (y * width + x) * 4
    return c === 3 ? data[at + 3] : (data[at + c] * data[at + 3]) / 255
  }
  let most = 0
  const compare = (x: number, y: number, x2: number, y2: number) => {
    for (let c = 0; c < 4; c++) most = Math.max(most, Math.abs(seen(x, y, c) - seen(x2, y2, c)))
  }
  // Stops one pixel early, because each one is compared with its right neighbour, which must still
  // lie before the right border.
  if (left && right)
    for (let y = 0; y < height; y++)
      for (let x = left * 2; x < width - right * 2 - 1; x++) compare(x, y, x + 1, y)
  if (top && bottom)
    for (let x = 0; x < width; x++)
      for (let y = top * 2; y < height - bottom * 2 - 1; y++) compare(x, y, x, y + 1)
  return most
}

test('what lies between the borders of a cut picture can be stretched', async () => {
  const faults: string[] = []
  for (const { sprites } of sources)
    for (const sprite of sprites)
      for (const cut of sprite.borders ?? []) {
        // Left and right borders must leave something between them to stretch; top and bottom ones
        // may use up the full height.
        const fits = cut[0] + cut[2] < sprite.w && cut[1] + cut[3] <= sprite.h
        // A cut that doesn't fit isn't drawn but gets an infinite step, so it lands among the
        // faults.
        const step = fits ? await unevenness(sprite, cut) : Infinity
        if (step > 12) faults.push(`${sprite.name} cut at ${cut}: ${step}`)
      }
  // Faults are collected first, so a single run names all the bad cuts with their steps.
  expect(faults).toEqual([])
})

test('runs of a picture font meet their characters in every language', () => {
  for (const file of ['font', 'font_en', 'font_tw']) {
    const names: string[] = read(`ixo/Pool/images/${file}.spl`).sprites.map((s: { name: string }) => s.name)
    // The sprites that follow a given name in the sheet, in their stored order.
    const run = (from: string, count: number) => names.slice(names.indexOf(from)).slice(0, count)
    for (const size of [40, 32, 20, 36, 28])
      expect(run(`txtimg_${size}_0`, 10)).toEqual([...'0123456789'].map(d => `txtimg_${size}_${d}`))
    // The 23rd sprite from `score1` on must be `score23`; an entry added or lost in between would
    // shift it.
    expect(run('txtimg_40_score1', 23).at(-1)).toBe('txtimg_40_score23')
    expect(run('txtimg_32_clock', 10).at(-1)).toBe('txtimg_32_tip9')
    expect(run('txtimg_36_score1', 4).at(-1)).toBe('txtimg_36_score4')
  }
})
