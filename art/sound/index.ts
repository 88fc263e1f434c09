import type { Family } from '../forms.ts'
import { wave } from './clip.ts'
import { keys } from './keys.ts'
import { signals } from './signals.ts'
import { table } from './table.ts'

/** Short sounds, made from what moves: contacts, ringing bodies, noise. */
export const sounds: Family = {
  name: 'sounds',
  sources: [
    'art/sound/clip.ts',
    'art/sound/table.ts',
    'art/sound/keys.ts',
    'art/sound/signals.ts',
    'art/sound/index.ts',
  ],
  async build(out) {
    for (const [name, make] of Object.entries({ ...table, ...keys, ...signals }))
      await out.file(`${name}.wav`, wave(make().render()))
  },
}
