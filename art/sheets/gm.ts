import { place } from '../draw/svg.ts'
import { cue, face } from '../draw/symbols.ts'
import { type SheetSource, still } from '../sheet.ts'
import { ballIcons } from './gm_xs.ts'

export const gm: SheetSource = {
  file: 'ixo/Pool/images/gm.spl',
  sprites: [
    // The tip is at the right end, about which scripts turn the cue.
    still('img_jump', 150, 48, place(150, 24, cue(0, 0, 148, 15), 1, 180)),
    still('img_cue_big', 40, 40, place(2, 2, face(36))),
    ...ballIcons(24, 24),
  ],
}
