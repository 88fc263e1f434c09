import type { DrawableDesc } from '#host/hud/types.ts'
import { WHITE } from '#pool/ui/css/style.ts'

/** The ring around a player's picture that shows how much time he has left. */
export const clockRing = (spl: string, image: string): DrawableDesc => ({
  type: 'valbar',
  id: 'Clock',
  spl,
  image,
  draw_mode: 1,
  val_min: 0,
  val_max: 100,
  val: 50,
  color: WHITE,
  bg_color: [1, 1, 1, 0.5],
})
