/*
 * Makes the notes of a tune, from written melodies and from chords played in a style. Beats count
 * from the start of the text or section and are straight: the caller shifts them into the piece,
 * and swing, lag and the limits of force come when the notes turn into MIDI. The accompaniment
 * draws from a seeded generator, so a seed repeats its part, and one draw more or less can change
 * what follows.
 */
import { seeded } from '../clip.ts'
import { type Chord, keyOf } from './harmony.ts'

/**
 * Instruments: sound font program, gain in dB, pan from left (0) to right (127), reverb,
 * lag behind the beat in s.
 */
export const PLAYERS = {
  vibes: { program: 11, level: 0, pan: 80, room: 105, lag: 0.012 },
  guitar: { program: 26, level: -8, pan: 46, room: 92, lag: 0.014 },
  nylon: { program: 24, level: -5, pan: 76, room: 95, lag: 0.01 },
  piano: { program: 0, level: -5, pan: 56, room: 85, lag: 0.005 },
  rhodes: { program: 4, level: -10, pan: 52, room: 92, lag: 0.004 },
  bass: { program: 32, level: -6, pan: 64, room: 20, lag: 0 },
  koto: { program: 107, level: -2, pan: 50, room: 110, lag: 0 },
  flute: { program: 73, level: -9, pan: 76, room: 120, lag: 0.01 },
  horns: { program: 61, level: -8, pan: 64, room: 100, lag: 0 },
  bells: { program: 14, level: -3, pan: 64, room: 110, lag: 0 },
  drums: { program: 40, level: 0, pan: 60, room: 64, lag: 0 },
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

/**
 * Reads "-/1 C5/.5 ^A5/2 ~/1 | E4+C5/4": notes and rests with their beats. "~" holds the note before, "^" slides into
 * a note from below, "+" joins two.
 */
export function readLine(who: Player, text: string, force = 98): Note[] {
  const notes: Note[] = []
  // The same objects as in `notes`, so "~" lengthens them in place, also across a bar line.
  let held: Note[] = []
  text.split('|').forEach((bar, i) => {
    let beat = i * 4
    for (const word of bar.trim().split(/\s+/)) {
      const [names, beats] = word.split('/')
      const length = Number(beats)
      if (names === '~') for (const note of held) note.length += length
      else if (names !== '-') {
        held = names
          .replace('^', '')
          .split('+')
          .map(name => {
            const key = keyOf(name)
            // High and long notes carry the phrase. The bars of the vibraphone ring into the next note.
            const weight = Math.min(8, length * 3) - 4 + (key > 76 ? 3 : 0)
            // At force 98 a quarter C5 gets 98 - 1 = 97 and a whole A5 gets 98 + 4 + 3 = 105. A
            // later "~" adds length but leaves the force as it was.
            return { who, beat, length: length + (who === 'vibes' ? 0.35 : 0), key, force: force + weight }
          })
        const [{ key }] = held
        // The slide leads to the first of joined notes. On the first beat of a jingle it starts at
        // -0.09, which the MIDI moves to 0.
        if (names.startsWith('^'))
          notes.push({ who, beat: beat - 0.09, length: 0.1, key: key - 1, force: force - 22 })
        notes.push(...held)
      }
      beat += length
    }
    // The comparison is exact: halves and quarters of a beat add up without rounding, tenths may
    // not.
    if (beat !== i * 4 + 4)
      throw new Error(`bar ${i + 1} of "${text.slice(0, 30)}…" lasts ${beat - i * 4} beats`)
  })
  return notes
}

type Stroke = [beat: number, length: number, force: number]
/** Comping rhythms within a bar. A hit after beat 3.25 anticipates the next chord. */
const COMPS = {
  light: [
    [
      [0, 1.4, 80],
      [1.5, 2.5, 74],
    ],
    [
      [0.5, 1.2, 76],
      [2, 1.9, 80],
    ],
    [[0, 3.9, 80]],
    [
      [0, 2.2, 78],
      [3.5, 1.6, 80],
    ],
    [
      [1, 0.8, 74],
      [2.5, 1.5, 78],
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
      [3, 0.8, 76],
    ],
    [
      [0.5, 1.2, 76],
      [2, 0.4, 74],
      [3.5, 1.2, 78],
    ],
  ],
} satisfies Record<string, Stroke[][]>
export type Comp = keyof typeof COMPS

/** Chords under the tune. */
export function comp(who: Player, style: Comp, chords: Chord[], seed: number): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  const last = chords.at(-1)!
  // The chords have to begin at beat 0 and fill whole bars, or the last bar is not recognized
  // below.
  const bars = (last.beat + last.length) / 4
  let before = -1
  let early = false
  for (let bar = 0; bar < bars; bar++) {
    const patterns: Stroke[][] = COMPS[style]
    // A draw of 0.3 over five patterns gives 0.65 * 5 = 3.25, so index 3. The next line keeps a
    // pattern from coming twice running.
    let pick = Math.floor(((next() + 1) / 2) * patterns.length) % patterns.length
    if (pick === before) pick = (pick + 1) % patterns.length
    before = pick
    const inBar = chords.filter(c => c.beat >= bar * 4 && c.beat < bar * 4 + 4)
    const halves = inBar.map((c): Stroke => [c.beat - bar * 4, c.length, 78])
    // A bar with several chords gets one stroke where each begins, since a pattern could miss one.
    const strokes = inBar.length > 1 ? halves : patterns[pick]
    for (const [at, length, force] of strokes) {
      const beat = bar * 4 + at
      // A stroke at 3.5 looks half a beat ahead and already sounds the next bar's chord, so that
      // bar drops its strokes before beat 1. The last bar has no next chord here to anticipate.
      if ((early && at < 1) || (at > 3.25 && bar === bars - 1)) continue
      const chord = chords.findLast(c => c.beat <= (at > 3.25 ? beat + 0.5 : beat))!
      chord.voicing.forEach((key, i) => {
        // The chord is rolled a little, and its top note is louder.
        const roll = i * (style === 'calm' ? 0.045 : 0.012)
        const top = i === chord.voicing.length - 1 ? 4 : -2 * i
        notes.push({ who, beat: beat + roll, length: length - roll, key, force: force + top })
      })
    }
    early = strokes.some(([at]) => at > 3.25)
  }
  // A calm style holds each chord until the next.
  const starts = [...new Set(notes.map(n => Math.round(n.beat * 2) / 2)), bars * 4]
  // The rounded starts leave out the roll: a top note at 0.135 before a chord at 4 lasts 3.865.
  // The end of the bars closes the last chord.
  if (style === 'calm')
    for (const note of notes) note.length = starts.find(s => s > note.beat + 0.3)! - note.beat
  return notes
}

/** From A1 up: lower notes get lost in small loudspeakers. */
const low = (pitch: number) => 33 + ((((pitch - 33) % 12) + 12) % 12)

export type BassStyle = 'long' | 'two' | 'walk' | 'bossa'

/** "long" holds the roots, "two" plays halves with a step now and then, "walk" goes in quarters. */
export function bass(style: BassStyle, chords: Chord[], after: Chord, seed: number): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  const play = (beat: number, length: number, key: number, force = 84) =>
    notes.push({ who: 'bass', beat, length, key, force })
  chords.forEach((chord, i) => {
    const { beat, length } = chord
    const root = low(chord.root)
    // The last chord leads to `after`, which begins the next section or the round again.
    const to = low((chords[i + 1] ?? after).root)
    // Minor kinds such as "m7" and "m7b5" get 3; the lookahead keeps "maj9" at 4.
    const third = root + (/^m(?!aj)/.test(chord.kind) ? 3 : 4)
    const fifth = root + (chord.kind === 'm7b5' ? 6 : 7)
    const near = to + (next() > 0 ? 1 : -1)
    if (style === 'long') {
      const step = length > 3 && next() > -0.2
      play(beat, step ? 3 : length, root)
      if (step) play(beat + 3, 1, next() > 0 ? fifth : root + 12, 74)
    } else if (style === 'bossa') {
      // A full bar has the root at 0 and 1.5 and the fifth at 2 and 3.5; a chord of two beats has
      // the root alone.
      for (let b = 0; b < length; b += 2) {
        play(beat + b, 1.4, b ? fifth : root)
        play(beat + b + 1.5, 0.45, b ? fifth : root, 74)
      }
    } else if (length < 4) {
      // These notes add up to two beats, so a chord shorter than a bar is expected to last half of
      // one.
      const step = style === 'walk' ? 1 : next() > 0.2 ? 1.5 : 2
      play(beat, step, root)
      if (step < 2) play(beat + step, 2 - step, near, 78)
    } else if (style === 'two') {
      const step = next() > 0.1
      play(beat, 2, root)
      play(beat + 2, step ? 1.5 : 2, next() > -0.4 ? fifth : third, 80)
      if (step) play(beat + 3.5, 0.5, near, 74)
    } else {
      // From Cmaj9 to a chord on F: 36 40 43 or 36 43 48, then 40 or 42 to lead into 41.
      const up = next() > 0
      play(beat, 1, root, 86)
      play(beat + 1, 1, up ? third : fifth, 80)
      play(beat + 2, 1, up ? fifth : root + 12, 83)
      play(beat + 3, 1, near, 80)
    }
  })
  return notes
}

const [KICK, STICK, TAP, SLAP, SWIRL, PEDAL, RIDE] = [36, 37, 38, 39, 40, 44, 51]

export type DrumStyle = 'soft' | 'brushes' | 'ride' | 'bossa'

/** Brushes on the snare; "ride" adds the cymbal, "bossa" the rim. */
export function drums(style: DrumStyle, bars: number, seed: number): Note[] {
  const next = seeded(seed)
  const notes: Note[] = []
  const play = (beat: number, key: number, force: number) =>
    notes.push({ who: 'drums', beat, length: 0.9, key, force: force + 5 * next() })
  for (let at = 0; at < bars * 4; at += 4) {
    for (const half of [0, 2]) {
      play(at + half, SWIRL, style === 'soft' ? 84 : 92)
      if (style === 'soft') continue
      play(at + half + 1, PEDAL, 70)
      play(at + half + 1, TAP, 66)
      play(at + half + 1, SWIRL, 80)
      if (next() > 0) play(at + half + 1.5, TAP, 48)
    }
    if (style === 'soft') play(at + 3, TAP, 44)
    else play(at, KICK, 42)
    if (style === 'ride') for (const b of [0, 1, 1.5, 2, 3, 3.5]) play(at + b, RIDE, b % 1 ? 48 : 62)
    if (style === 'bossa') for (const b of [0, 1.5, 3]) play(at + b, STICK, 54)
    // Marks the end of every eighth bar, counted from the start of the section.
    if (style !== 'soft' && (at / 4) % 8 === 7) play(at + 3.5, SLAP, 58)
  }
  return notes
}
