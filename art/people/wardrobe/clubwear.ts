import type { Fitting } from '../craft/person.ts'
import type { Part, Stuff } from '../craft/stuff.ts'
import { cloth, silk } from './body.ts'
import { heldCue } from './cue.ts'
import { bow, shirt, waistcoat } from './dress.ts'

/** What the club's animals wear: white shirt, waistcoat and bow, and a cue in the paw. */
export const clubwear =
  (waistcoatColour: string, bowColour: string, paw: Stuff) =>
  ({ body }: Fitting): Part[] => [
    ...shirt(body),
    ...waistcoat(body, cloth(waistcoatColour)),
    ...bow(silk(bowColour), [0, -1.5, 0.4], 1),
    ...heldCue(paw, cloth('#efe6d4'), { x: 1.12, grip: -1.32, top: 1.5 }),
  ]
