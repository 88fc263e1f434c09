const LETTERS: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 }

/** What is played above the bass, in semitones over the root. */
const KINDS: Record<string, number[]> = {
  '69': [4, 7, 9, 14],
  maj9: [4, 7, 11, 14],
  'maj9#11': [4, 11, 14, 18],
  m7: [3, 7, 10, 12],
  m9: [3, 7, 10, 14],
  m11: [3, 10, 14, 17],
  m7b5: [3, 6, 10, 12],
  '7b9': [4, 7, 10, 13],
  '7b13': [4, 8, 10, 13],
  '13': [4, 9, 10, 14],
  '13#11': [4, 6, 9, 10],
  '13sus': [5, 9, 10, 14],
  '5': [0, 7, 14],
}

export interface Chord {
  /** Where it begins and how long it holds, in beats of the piece. */
  beat: number
  length: number
  /** 0 is C. */
  root: number
  kind: string
  /** Keys of the piano, from below. */
  voicing: number[]
}

const pitch = (letter: string, sign: string) => LETTERS[letter] + (sign === '#' ? 1 : sign === 'b' ? -1 : 0)

/** "F#4" as a key of the piano; C4 is 60. */
export function keyOf(name: string): number {
  const [, letter, sign, octave] = /^([A-G])([#b]?)(\d)$/.exec(name) ?? []
  if (!letter) throw new Error(`no note is called "${name}"`)
  return pitch(letter, sign) + 12 * (Number(octave) + 1)
}

/** Reads "Fmaj9 | Bm7b5 E7b9": bars of four beats, which their chords share. */
export function readChords(text: string, low = 52, high = 70): Chord[] {
  const chords = text.split('|').flatMap((bar, i) => {
    const names = bar.trim().split(/\s+/)
    const length = 4 / names.length
    return names.map((name, k) => {
      const [, letter, sign, kind] = /^([A-G])([#b]?)(.+)$/.exec(name) ?? []
      if (!KINDS[kind]) throw new Error(`no chord is called "${name}"`)
      return { beat: i * 4 + k * length, length, root: pitch(letter, sign), kind, voicing: [] as number[] }
    })
  })
  // Twice round, so that the end also leads to the start.
  let last = [55, 59, 62, 66]
  for (const chord of [...chords, ...chords]) last = chord.voicing = voice(chord, last, low, high)
  return chords
}

/** The voicing nearest to the previous chord. */
function voice({ root, kind }: Chord, last: number[], low: number, high: number): number[] {
  const tones = KINDS[kind].map(step => (((root + step) % 12) + 12) % 12)
  let best: number[] = []
  let least = Number.POSITIVE_INFINITY
  for (let from = low; from < low + 12; from++) {
    if (!tones.includes(from % 12)) continue
    const keys = tones.map(tone => from + ((((tone - from) % 12) + 12) % 12)).sort((a, b) => a - b)
    const top = keys.length - 1
    const way = keys.reduce((sum, key, i) => sum + Math.abs(key - (last[i] ?? key)), 0)
    // A semitone on top sounds like a slip; high hands get in the way of the tune.
    const cost = way + (keys[top] - keys[top - 1] < 2 ? 14 : 0) + 2 * Math.max(0, keys[top] - high)
    if (cost < least) {
      least = cost
      best = keys
    }
  }
  return best
}
