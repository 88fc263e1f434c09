/*
 * Two build targets turn descriptions of sounds into audio files. One renders synthesized clips to
 * WAV; the other plays notes through a sound font and writes loops as MP3 and jingles as WAV.
 */
import type { Target } from '../target.ts'
import { buttons } from './buttons.ts'
import { wave } from './clip.ts'
import { phrases } from './music/phrases.ts'
import { installSynthesizer, recordLoop, recordPhrase } from './music/render.ts'
import { tunes } from './music/tunes.ts'
import { signals } from './signals.ts'
import { table } from './table.ts'

/** Sound effects, synthesized from impacts, resonances and noise. */
export const sounds: Target = {
  name: 'sounds',
  sources: [
    'art/sound/clip.ts',
    'art/sound/table.ts',
    'art/sound/buttons.ts',
    'art/sound/signals.ts',
    'art/sound/index.ts',
  ],
  // Where two lists share a name the later one wins, and each clip is made only when its turn
  // comes.
  async build(out) {
    for (const [name, make] of Object.entries({ ...table, ...buttons, ...signals }))
      await out.file(`${name}.wav`, wave(make().render()))
  },
}

/** Music and end-of-game jingles, played from notes with a sound font. */
export const music: Target = {
  name: 'music',
  sources: ['art/sound/music', 'art/sound/clip.ts', 'art/sound/index.ts'],
  // Recording runs the installed programs, so this has to finish first.
  async build(out) {
    await installSynthesizer()
    for (const [name, tune] of Object.entries(tunes)) await out.file(`${name}.mp3`, await recordLoop(tune))
    for (const [name, phrase] of Object.entries(phrases))
      await out.file(`${name}.wav`, wave(await recordPhrase(phrase)))
  },
}
