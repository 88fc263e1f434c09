import type { Material, Part } from '../render/material.ts'
import type { Fitting } from '../render/person.ts'
import { cloth, silk } from './body.ts'
import { bow, shirt, waistcoat } from './clothes.ts'
import { heldCue } from './cue.ts'

/** What the club's animals wear: white shirt, waistcoat and bow, and a cue in the paw. */
export const clubwear =
  (waistcoatColour: string, bowColour: string, paw: Material) =>
  ({ body }: Fitting): Part[] => [
    ...shirt(body),
    ...waistcoat(body, cloth(waistcoatColour)),
    ...bow(silk(bowColour), [0, -1.5, 0.4], 1),
    ...heldCue(paw, cloth('#efe6d4'), { x: 1.12, grip: -1.32, top: 1.5 }),
  ]
