import { bass, type Comp, comp, drums, type Note, type Player, readLine } from './band.ts'
import { readChords } from './harmony.ts'

/** A part of a piece: its chords and who does what. */
interface Section {
  chords: string
  lines: Partial<Record<Player, string>>
  keys?: [Player, Comp]
  bass?: 'long' | 'two' | 'walk' | 'bossa'
  drums?: 'soft' | 'brushes' | 'ride' | 'bossa'
}

export interface Tune {
  /** Whole seconds: the game finds the length of a loop by leaving out what is beyond them. */
  seconds: number
  swing: number
  /** Thousand bits a second. */
  rate: number
  sections: Section[]
}

/** All notes of one round, and its beats. */
export function arrange({ sections }: Tune): { notes: Note[]; beats: number } {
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
    const parts = Object.entries(section.lines).flatMap(([who, line]) => readLine(who as Player, line))
    if (section.keys) parts.push(...comp(...section.keys, mine, bars, 11 + i))
    if (section.bass) parts.push(...bass(section.bass, mine, after, 21 + i))
    if (section.drums) parts.push(...drums(section.drums, bars, 31 + i))
    for (const note of parts) notes.push({ ...note, beat: note.beat + start })
    start = end
  }
  return { notes, beats: start }
}

/** Menus: the end of the evening, nobody is in a hurry. Thirty-two bars, and the bridge lies far from home. */
const lounge: Tune = {
  seconds: 96,
  swing: 0.62,
  rate: 60,
  sections: [
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am9 | Ab13#11 | Gm9 | C13sus C7b9',
      lines: {
        vibes: `-/1 C5/.5 D5/.5 A5/2 | G5/1 F5/.5 C5/1.5 -/1 | -/1 C5/.5 D5/.5 G5/2 | F5/1 D5/.5 B4/1 G#4/1.5
          | A4/.5 B4/.5 E5/2 -/1 | -/1 D5/1 C5/.5 Bb4/1.5 | -/.5 Bb4/.5 D5/.5 F5/.5 A5/2 | G5/1.5 F5/.5 E5/1 -/1`,
      },
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am7 D7b9 | Gm9 C13 | F69 | Ebm9 Ab13',
      lines: {
        vibes: `-/1 C5/.5 D5/.5 A5/1.5 C6/.5 | A5/1 G5/.5 F5/1.5 -/1 | -/1 C5/.5 D5/.5 G5/1.5 E5/.5
          | F5/1.5 D5/.5 G#4/1 B4/1 | C5/1.5 E5/.5 Eb5/2 | D5/1.5 Bb4/.5 A4/2 | G4/.5 A4/.5 C5/2 -/1 | -/4`,
        guitar: `-/4 | -/4 | -/4 | -/4 | -/4 | -/4 | -/2 A4/.5 C5/.5 D5/1 | F5/1.5 Db5/.5 Bb4/.5 Ab4/.5 Gb4/1`,
      },
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
    {
      chords: 'Dbmaj9 | Gb13#11 | Cm9 | F7b9 | Bbmaj9 | Bbm7 Eb13 | Am7 D7b9 | Gm9 C7b9',
      lines: {
        guitar: `-/1 F4/.5 Ab4/.5 C5/2 | Bb4/1.5 Ab4/1.5 -/1 | -/1 Eb4/.5 G4/.5 D5/2 | C5/1 A4/.5 Gb4/1.5 -/1
          | F4/.5 A4/.5 C5/.5 D5/.5 F5/2 | F5/1 Db5/1 C5/1 Bb4/1 | -/.5 A4/.5 C5/.5 E5/.5 Eb5/1 C5/1
          | D5/1.5 Bb4/.5 -/2`,
      },
      keys: ['piano', 'light'],
      bass: 'walk',
      drums: 'ride',
    },
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am7 D7b9 | Gm9 | Dbmaj9#11 | C13sus',
      lines: {
        vibes: `-/1 C5/.5 D5/.5 A5/2 | G5/1 F5/.5 C5/1.5 -/1 | -/1 C5/.5 D5/.5 C6/2 | A5/1 F5/.5 D5/1 B4/1.5
          | C5/1 E5/1 Eb5/1.5 -/.5 | D5/1 A4/.5 Bb4/.5 F5/2 | Eb5/1 C5/.5 G4/2.5 | -/4`,
        guitar: `-/4 | -/4 | -/4 | -/4 | -/4 | -/4 | -/4 | -/1 G4/.5 F4/.5 D4/1 -/1`,
      },
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
  ],
}

/** Tables: low and sparse, one thought in four bars, so that a player can aim. */
const aiming: Tune = {
  seconds: 104,
  swing: 0.57,
  rate: 52,
  sections: [
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | Gm9 | Ebmaj9#11 | A7b13',
      lines: {
        guitar: `-/1 A4/.5 C5/.5 E5/2 | D5/2.5 -/1.5 | -/1 A4/.5 C5/.5 F5/2 | D5/3 -/1 | -/4
          | -/1 Bb4/.5 D5/.5 A5/2 | G5/1.5 F5/.5 D5/2 | C#5/3 -/1`,
      },
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | C13sus | Fmaj9 | Fmaj9',
      lines: {
        guitar: `-/1 A4/.5 C5/.5 G5/2 | E5/1 D5/2 -/1 | -/4 | -/1 A4/.5 C5/.5 F5/2 | ~/1 D5/2 -/1
          | -/1 A5/1 G5/.5 D5/1.5 | E5/2 C5/2 | -/4`,
        vibes: '-/4 | -/4 | -/2 F5/2 | -/4 | -/4 | -/4 | -/4 | -/2 G4/.5 C5/1.5',
      },
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
    {
      chords: 'Dbmaj9 | Dbmaj9 | Am7 | Am7 | Fmaj9 | Fmaj9 | Em11 | A13sus A7b9',
      lines: {
        vibes: `-/2 F4/.5 Ab4/.5 C5/1 | ~/2 Eb5/2 | -/2 E4/.5 G4/.5 B4/1 | ~/2 C5/2 | -/2 A4/.5 C5/.5 E5/1
          | ~/1 D5/1 G4/2 | -/4 | -/1 D5/1 C#5/2`,
      },
      keys: ['rhodes', 'calm'],
      bass: 'two',
      drums: 'soft',
    },
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | Ebmaj9#11 | Dm11 | A13sus A7b13',
      lines: {
        guitar: `-/1 A4/.5 C5/.5 E5/2 | D5/2.5 -/1.5 | -/4 | -/1 A4/.5 C5/.5 F5/2 | D5/3 -/1
          | -/1 G5/1 F5/.5 D5/1.5 | ~/2 -/2 | -/4`,
        vibes: '-/4 | -/4 | -/2 D5/2 | -/4 | -/4 | -/4 | -/2 E5/.5 A4/1.5 | -/4',
      },
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
  ],
}

export const tunes: Record<string, Tune> = { 'audio/music': lounge, 'audio/game': aiming }
