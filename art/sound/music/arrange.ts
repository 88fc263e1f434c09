import {
  type BassStyle,
  bass,
  type Comp,
  comp,
  type DrumStyle,
  drums,
  type Note,
  type Player,
  readLine,
} from './band.ts'
import { readChords } from './harmony.ts'

/** A section of a tune: its chords and arrangement. */
interface Section {
  chords: string
  /** Melodies with their instrument and velocity. */
  lines: [who: Player, notes: string, force?: number][]
  keys?: [Player, Comp]
  bass?: BassStyle
  drums?: DrumStyle
}

export interface Tune {
  /** Whole seconds: the game finds the length of a loop by leaving out what is beyond them. */
  seconds: number
  /** Where the second of two eighths falls within the beat: 0.5 is straight, 0.67 a full swing. */
  swing: number
  /** Bit rate, kbit/s. */
  rate: number
  sections: Section[]
}

/** A jingle. */
export interface Phrase {
  seconds: number
  /** Beats a second. */
  tempo: number
  lines: Section['lines']
}

/** The same line an octave lower. */
export const lower = (line: string) =>
  line.replace(/([A-G][#b]?)(\d)/g, (_, name, octave) => `${name}${octave - 1}`)

/** All notes of one round, and its beats. */
export function arrange(sections: Section[]): { notes: Note[]; beats: number } {
  const chords = readChords(sections.map(s => s.chords).join('|'))
  const notes: Note[] = []
  let start = 0
  for (const [i, section] of sections.entries()) {
    const bars = section.chords.split('|').length
    const end = start + bars * 4
    const mine = chords
      .filter(c => c.beat >= start && c.beat < end)
      .map(c => ({ ...c, beat: c.beat - start }))
    const after = chords.find(c => c.beat >= end) ?? chords[0]
    const parts = section.lines.flatMap(line => readLine(...line))
    if (section.keys) parts.push(...comp(...section.keys, mine, 11 + i))
    if (section.bass) parts.push(...bass(section.bass, mine, after, 21 + i))
    if (section.drums) parts.push(...drums(section.drums, bars, 31 + i))
    for (const note of parts) notes.push({ ...note, beat: note.beat + start })
    start = end
  }
  return { notes, beats: start }
}
