import { seeded } from '../clip.ts'
import { type Chord, keyOf } from './harmony.ts'

/** Who plays: program of the sound font, strength in dB, place from left (0) to right (127), share of the room, lag in s. */
export const PLAYERS = {
  vibes: { program: 11, level: 0, pan: 80, room: 60, lag: 0.012 },
  guitar: { program: 26, level: -8, pan: 46, room: 48, lag: 0.014 },
  nylon: { program: 24, level: -4, pan: 76, room: 55, lag: 0.01 },
  piano: { program: 0, level: -7, pan: 56, room: 46, lag: 0.005 },
  rhodes: { program: 4, level: -10, pan: 52, room: 50, lag: 0.004 },
  bass: { program: 32, level: -6, pan: 64, room: 14, lag: 0 },
  koto: { program: 107, level: -2, pan: 50, room: 80, lag: 0 },
  flute: { program: 73, level: -9, pan: 76, room: 90, lag: 0.01 },
  horns: { program: 60, level: -8, pan: 70, room: 70, lag: 0 },
  drums: { program: 40, level: -1, pan: 60, room: 34, lag: 0 },
}
export type Player = keyof typeof PLAYERS

export interface Note {
  who: Player
  /** Beats. */
  beat: number
  length: number
  key: number
  /** 1 to 127. Below 70 the sound font turns dull. */
  force: number
}

/** Reads "-/1 C5/.5 A5/2 ~/1 | …": notes and rests with their beats; "~" holds the note before. */
export function readLine(who: Player, text: string, force = 98): Note[] {
  const notes: Note[] = []
  text.split('|').forEach((bar, i) => {
    let beat = 0
    for (const word of bar.trim().split(/\s+/)) {
      const [name, length] = word.split('/')
      if (name === '~') notes.at(-1)!.length += Number(length)
      else if (name !== '-')
        notes.push({ who, beat: i * 4 + beat, length: Number(length), key: keyOf(name), force })
      beat += Number(length)
    }
    if (beat !== 4) throw new Error(`bar ${i + 1} of "${text.slice(0, 30)}…" lasts ${beat} beats`)
  })
  // High and long notes carry the phrase.
  for (const note of notes) note.force += Math.min(8, note.length * 3) - 4 + (note.key % 12 > 6 ? 2 : 0)
  return notes
}

/** Strokes of the keys within a bar: beat, length, force. An early one brings the next chord. */
const COMPS = {
  light: [
    [
      [0, 1.4, 80],
      [1.5, 2.2, 74],
    ],
    [
      [0.5, 1.2, 76],
      [2, 1.6, 80],
    ],
    [[0, 3.4, 80]],
    [
      [0, 2.2, 78],
      [2.5, 0.5, 70],
      [3.5, 0.4, 72],
    ],
    [
      [1, 0.8, 74],
      [2.5, 1.3, 78],
    ],
  ],
  calm: [
    [[0, 3.9, 78]],
    [[0, 3.9, 76]],
    [
      [0, 2.4, 78],
      [2.5, 1.4, 72],
    ],
  ],
  bossa: [
    [
      [0, 0.9, 78],
      [1.5, 0.9, 74],
      [3, 0.9, 76],
    ],
    [
      [0.5, 1.2, 76],
      [2, 0.4, 74],
      [3.5, 0.4, 74],
    ],
  ],
}
export type Comp = keyof typeof COMPS

/** Chords under the tune. */
export function comp(who: Player, style: Comp, chords: Chord[], bars: number, seed: number): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  let last = -1
  for (let bar = 0; bar < bars; bar++) {
    const patterns = COMPS[style]
    let pick = Math.floor(((next() + 1) / 2) * patterns.length) % patterns.length
    if (pick === last) pick = (pick + 1) % patterns.length
    last = pick
    const inBar = chords.filter(c => c.beat >= bar * 4 && c.beat < bar * 4 + 4)
    const strokes = inBar.length > 1 ? inBar.map(c => [c.beat - bar * 4, c.length * 0.9, 78]) : patterns[pick]
    for (const [at, length, force] of strokes) {
      const chord = inBar.findLast(c => c.beat <= bar * 4 + at)!
      chord.voicing.forEach((key, i) => {
        // The hand rolls a little; the top finger sings.
        const roll = i * (style === 'calm' ? 0.045 : 0.012)
        const top = i === chord.voicing.length - 1 ? 4 : -2 * i
        notes.push({ who, beat: bar * 4 + at + roll, length: length - roll, key, force: force + top })
      })
    }
  }
  return notes
}

/** From A1 up: lower notes get lost in small loudspeakers. */
const low = (pitch: number) => 33 + ((((pitch - 33) % 12) + 12) % 12)
const fifthOf = ({ kind }: Chord) => (kind === 'm7b5' || kind === '13#11' ? 6 : 7)

/** "long" holds the roots, "two" plays halves with a step now and then, "walk" goes in quarters. */
export function bass(
  style: 'long' | 'two' | 'walk' | 'bossa',
  chords: Chord[],
  after: Chord,
  seed: number,
): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  const play = (beat: number, length: number, key: number, force = 84) =>
    notes.push({ who: 'bass', beat, length, key, force })
  chords.forEach((chord, i) => {
    const { beat, length } = chord
    const root = low(chord.root)
    const to = low((chords[i + 1] ?? after).root)
    const third = root + (/^m(?!aj)/.test(chord.kind) ? 3 : 4)
    const fifth = root + fifthOf(chord)
    const near = to + (next() > 0 ? 1 : -1)
    if (style === 'long') {
      play(beat, length * 0.7, root)
      if (length > 3 && next() > -0.2) play(beat + 3, 0.9, next() > 0 ? fifth : root + 12, 74)
    } else if (style === 'bossa') {
      for (let b = 0; b < length; b += 2) {
        play(beat + b, 1.4, b ? fifth : root)
        play(beat + b + 1.5, 0.45, b ? fifth : root, 74)
      }
    } else if (length < 4) {
      play(beat, style === 'two' ? 1.8 : 0.95, root)
      if (style === 'walk') play(beat + 1, 0.95, near, 80)
      else if (next() > 0.2) play(beat + 1.5, 0.4, near, 74)
    } else if (style === 'two') {
      play(beat, 1.9, root)
      play(beat + 2, next() > 0.3 ? 1 : 1.8, next() > -0.4 ? fifth : third, 80)
      if (next() > 0.1) play(beat + 3.5, 0.4, near, 74)
    } else {
      const up = next() > 0
      play(beat, 0.95, root, 86)
      play(beat + 1, 0.95, up ? third : fifth, 80)
      play(beat + 2, 0.95, up ? fifth : root + 12, 83)
      play(beat + 3, 0.95, near, 80)
    }
  })
  return notes
}

const [KICK, TAP, SLAP, SWIRL, PEDAL, RIDE] = [36, 38, 39, 40, 44, 51]

/** Brushes on the snare; with "ride" also the cymbal. */
export function drums(style: 'soft' | 'brushes' | 'ride' | 'bossa', bars: number, seed: number): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  const play = (beat: number, key: number, force: number) =>
    notes.push({ who: 'drums', beat, length: 0.9, key, force: force + 5 * next() })
  for (let at = 0; at < bars * 4; at += 4) {
    for (const half of [0, 2]) {
      play(at + half, SWIRL, style === 'soft' ? 84 : 90)
      if (style !== 'soft') {
        play(at + half + 1, PEDAL, 66)
        play(at + half + 1, TAP, 62)
        if (next() > 0) play(at + half + 1.5, TAP, 46)
      }
    }
    if (style === 'soft') play(at + 3, TAP, 40)
    else play(at, KICK, 44)
    if (style === 'ride') for (const b of [0, 1, 1.5, 2, 3, 3.5]) play(at + b, RIDE, b % 1 ? 46 : 60)
    if (style === 'bossa') for (const b of [0, 1.5, 3]) play(at + b, 37, 52)
    if (style !== 'soft' && (at / 4) % 8 === 7) play(at + 3.5, SLAP, 58)
  }
  return notes
}
