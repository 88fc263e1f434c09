import type { Family } from '../forms.ts'
import { wave } from './clip.ts'
import { keys } from './keys.ts'
import { fetchPlayers, recordLoop } from './music/render.ts'
import { tunes } from './music/tunes.ts'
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

/** Music, played from its notes by the sound font. */
export const music: Family = {
  name: 'music',
  sources: ['art/sound/music', 'art/sound/index.ts'],
  async build(out) {
    await fetchPlayers()
    for (const [name, tune] of Object.entries(tunes)) await out.file(`${name}.mp3`, await recordLoop(tune))
  },
}
