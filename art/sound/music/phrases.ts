import type { Phrase } from './arrange.ts'

/** End-of-game jingles, by file name. */
export const phrases: Record<string, Phrase> = {
  // The whole band plays a backdoor cadence.
  'audio/Game_win': {
    seconds: 3,
    tempo: 2.1,
    lines: [
      ['vibes', 'F5/.5 G5/.5 A5/1 G5/.5 A5/.5 C6/1 | ~/4', 106],
      ['vibes', '-/3.5 F5/.25 A5/.25 | D6/.25 F6/3.75', 92],
      ['horns', '-/1 D4+F4+A4/.75 -/.25 Db4+F4+G4/.75 -/.25 A3+D4+G4+C5/1 | ~/2 -/2', 100],
      ['piano', '-/1 D4+F4+A4+C5/1 Db4+F4+G4+C5/1 A3+D4+G4+C5/1 | ~/4', 96],
      ['bass', '-/1 Bb2/1 Eb2/1 F2/1 | ~/4', 96],
      ['drums', 'D2/.5 D2/.5 C2+D#3/1 D2/.5 D2/.5 C2+C#3/1 | -/4', 84],
    ],
  },
  // A falling line that does not resolve.
  'audio/Game_fail': {
    seconds: 2.4,
    tempo: 2,
    lines: [
      ['vibes', 'C5/.5 A4/.5 Ab4/1 F4/2 | ~/4', 98],
      ['guitar', 'C4/.5 A3/.5 Ab3/1 F3/2 | -/4', 90],
      ['piano', '-/2 F3+Ab3+C4+Eb4/2 | ~/4', 86],
      ['bass', 'F2/1 E2/1 Db2/2 | ~/4', 92],
    ],
  },
  'audio/Wendor_win': {
    seconds: 4,
    tempo: 1.7,
    lines: [
      ['bells', 'D2+A2+D3/4 | ~/4', 100],
      ['drums', 'E3/4 | -/4', 78],
      ['flute', '-/.5 A4/.5 D5/.5 E5/.5 ^F#5/1.5 E5/.5 | A5/3 -/1', 100],
      ['koto', '-/2 D4/.5 F#4/.5 A4/.5 B4/.5 | D5/4', 92],
    ],
  },
  'audio/Wendor_fail': {
    seconds: 3,
    tempo: 1.5,
    lines: [['koto', '^F3/1 D3/1 A2+D2/2 | ~/4', 104]],
  },
}
