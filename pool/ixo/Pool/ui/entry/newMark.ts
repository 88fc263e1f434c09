/*
 * Describes a ring that starts its own pulse as soon as its item is created, so that its owner
 * needs only to show or hide it.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, UIXS } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'

/** A pulsing ring that marks something the player has not tried yet. */
export const newMark = (
  pos: Place,
  id: string,
  display: boolean,
  { size = 40, growth = 2.5 } = {},
): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w: size,
  h: size,
  ...MID,
  blend_mode: 2,
  display,
  obj: { type: 'image', spl: UIXS, image: 'img160_newmark' },
  anis: [{ type: 'std' }],
  OnCreate() {
    // Index 0 is the single entry of `anis`; the calls below all set up that one animation.
    const pulse = this.requireAni(0)
    pulse.setAniSpring(0.05)
    pulse.startAniEx(null, growth, 0, 10, EASE.brake)
    pulse.setRepeat(-1, 20)
  },
})
