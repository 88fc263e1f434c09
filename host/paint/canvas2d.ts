/**
 * The 2D context of a canvas that is drawn once and then uploaded as a texture. It draws on the CPU: on the GPU the
 * browser would first compile shaders of its own, and the game's frames would queue behind them.
 */
export function softwareContext(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context) throw new Error('this browser has no 2D canvas')
  return context
}
