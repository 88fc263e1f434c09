/*
 * Paints the numbers into a grid of square cells on a canvas and returns it as a texture. A
 * number's value gives its cell, so cell 0 stays black.
 */
import { CanvasTexture } from 'three'
import { softwareContext } from '../canvas2d.ts'

const COLUMNS = 4
const ROWS = 4

/** Numbers 1 to 15, white on black; 6 and 9 are underlined. The font must have loaded. */
export function digitAtlas(font: string, cell = 128): CanvasTexture {
  const canvas = document.createElement('canvas')
  canvas.width = COLUMNS * cell
  canvas.height = ROWS * cell
  const g = softwareContext(canvas)
  g.fillRect(0, 0, canvas.width, canvas.height)
  g.fillStyle = '#fff'
  g.font = font
  g.textAlign = 'center'
  for (let i = 1; i < 16; i++) {
    const text = `${i}`
    const m = g.measureText(text)
    // Number 6 lands in column 2, row 1.
    const x = ((i % COLUMNS) + 0.5) * cell
    const y = (Math.floor(i / COLUMNS) + 0.5) * cell
    g.setTransform(i > 9 ? 0.84 : 1, 0, 0, 1, x, y)
    // Centres the ink itself, since the baseline would put digits too high.
    g.fillText(text, 0, (m.actualBoundingBoxAscent - m.actualBoundingBoxDescent) / 2)
    if (i === 6 || i === 9) g.fillRect(-16, cell * 0.27, 32, 5)
  }
  const texture = new CanvasTexture(canvas)
  texture.anisotropy = 8
  return texture
}
