import type { Family } from '../forms.ts'
import { wave } from './clip.ts'
import { keys } from './keys.ts'
import { phrases } from './music/phrases.ts'
import { fetchPlayers, recordLoop, recordPhrase } from './music/render.ts'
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

/** Music, and how games end: played from notes with the instruments of a sound font. */
export const music: Family = {
  name: 'music',
  sources: ['art/sound/music', 'art/sound/clip.ts', 'art/sound/index.ts'],
  async build(out) {
    await fetchPlayers()
    for (const [name, tune] of Object.entries(tunes)) await out.file(`${name}.mp3`, await recordLoop(tune))
    for (const [name, phrase] of Object.entries(phrases))
      await out.file(`${name}.wav`, wave(await recordPhrase(phrase)))
  },
}
