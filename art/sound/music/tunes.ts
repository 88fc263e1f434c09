/*
 * Sets down five pieces of music as data and hands them out through one record keyed by sound file
 * name. A piece is a list of sections; each gives its chords as text with | between bars, and
 * beside them one or more melody lines. Chords and lines run in parallel, so all texts of a
 * section hold equally many bars: twelve in the piece for koto and flute, eight in the others.
 * Only one line is derived instead of written out: a guitar part made from the vibes' melody. The
 * keys of the record are also the names under which the music tests look for MP3 files.
 */
import { lower, type Tune } from './arrange.ts'

/** Menus: relaxed, 32 bars with a bridge in a distant key. */
const theme = `-/1 C5/.5 D5/.5 ^A5/2 | G5/1 F5/.5 C5/1.5 -/1 | -/1 C5/.5 D5/.5 G5/2 | F5/1 D5/.5 B4/1 G#4/1.5
  | A4/.5 B4/.5 E5/2 -/1 | -/1 D5/1 C5/.5 Bb4/1.5 | -/.5 Bb4/.5 D5/.5 F5/.5 A5/2 | G5/1.5 F5/.5 E5/1 -/1`
/**
 * A note is a pitch, a slash and a length in beats, and the lengths within a bar add up to 4: the
 * first bar here has 1 + .5 + .5 + 1.5 + .5. Keep that sum when you change a rhythm, because the
 * chords and the guitar are written against the same bars. The melody ends in bar seven and leaves
 * bar eight empty for the guitar, which enters 2.5 beats into bar seven, while F4+C5 is still
 * held, and plays through bar eight. Moving the ending means moving that entry too.
 */
const again = `-/1 C5/.5 D5/.5 ^A5/1.5 C6/.5 | A5/1 G5/.5 F5/1.5 -/1 | -/1 C5/.5 D5/.5 G5/1.5 E5/.5
  | F5/1.5 D5/.5 G#4/1 B4/1 | C5/1.5 E5/.5 Eb5/2 | D5/1.5 Bb4/.5 A4/2 | G4/.5 A4/.5 F4+C5/2 -/1 | -/4`
/**
 * Both lines of the closing section come from this text: the vibes take it as it stands, the
 * guitar takes what lower returns for it, so a change here alters both. The guitar's last bar is
 * put in by a pattern tied to the end of the string, so -/4 has to stay last, without even a line
 * break after it. The new bar has 1 + .5 + .5 + 1 + 1 = 4 beats, as many as the one it replaces.
 * Without a match, replace returns the text unchanged and raises no error, so the closing notes
 * would silently be missing.
 */
const last = `-/1 C5/.5 D5/.5 ^A5/2 | G5/1 F5/.5 C5/1.5 -/1 | -/1 C5/.5 D5/.5 C6/2 | A5/1 F5/.5 D5/1 B4/1.5
  | C5/1 E5/1 Eb5/1.5 -/.5 | D5/1 A4/.5 Bb4/.5 F5/2 | Eb5/1 C5/.5 G4/2.5 | -/4`

/**
 * Four sections of eight bars make 128 beats; spread over 96 seconds that is 3 seconds a bar, or
 * 80 beats a minute. A section more or less therefore calls for a new length. Chords at the seams
 * prepare the next section: Ebm9 Ab13 leads into the bridge on Dbmaj9, and Gm9 C7b9 leads back to
 * Fmaj9. The tests want the finished file to last a whole number of seconds plus a half, and more
 * than 60.
 */
const lounge: Tune = {
  seconds: 96,
  swing: 0.62,
  rate: 60,
  sections: [
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am9 | Ab13#11 | Gm9 | C13sus C7b9',
      lines: [['vibes', theme]],
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am7 D7b9 | Gm9 C13 | F69 | Ebm9 Ab13',
      lines: [
        ['vibes', again],
        [
          'guitar',
          `-/4 | -/4 | -/4 | -/4 | -/4 | -/4 | -/2.5 A4/.5 C5/.5 D5/.5 | ^F5/1.5 Db5/.5 Bb4/.5 Ab4/.5 Eb4/1`,
          88,
        ],
      ],
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
    {
      chords: 'Dbmaj9 | Gb13#11 | Cm9 | F7b9 | Bbmaj9 | Bbm7 Eb13 | Am7 D7b9 | Gm9 C7b9',
      lines: [
        [
          'guitar',
          `-/1 F4/.5 Ab4/.5 ^C5/2 | Bb4/1.5 Ab4/1.5 -/1 | -/1 Eb4/.5 G4/.5 ^D5/2 | C5/1 A4/.5 Gb4/1.5 -/1
          | F4/.5 A4/.5 C5/.5 D5/.5 ^F5/2 | F5/1 Db5/1 C5/1 Bb4/1 | -/.5 A4/.5 C5/.5 E5/.5 Eb5/1 C5/1
          | D5/1.5 Bb4/.5 -/2`,
          94,
        ],
        ['vibes', '-/4 | -/3 C5+Eb5/1 | -/4 | -/3 A4+Eb5/1 | -/4 | -/4 | -/4 | -/2 E5/.5 G5/.5 Bb5/1', 88],
      ],
      keys: ['piano', 'light'],
      bass: 'walk',
      drums: 'ride',
    },
    {
      chords: 'Fmaj9 | Eb13#11 | Fmaj9 | Bm7b5 E7b9 | Am7 D7b9 | Gm9 | Dbmaj9#11 | C13sus',
      lines: [
        ['vibes', last],
        ['guitar', lower(last).replace(/-\/4$/, '-/1 G4/.5 F4/.5 D4/1 -/1'), 80],
      ],
      keys: ['piano', 'light'],
      bass: 'two',
      drums: 'brushes',
    },
  ],
}

/** Tables: sparse and quiet, so that a player can aim. */
const aiming: Tune = {
  seconds: 104,
  swing: 0.57,
  rate: 52,
  sections: [
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | Gm9 | Ebmaj9#11 | A7b13',
      lines: [
        [
          'guitar',
          `-/1 A4/.5 C5/.5 E5/2 | D5/2.5 -/1.5 | -/1 A4/.5 C5/.5 F5/2 | D5/3 -/1 | -/4
          | -/1 Bb4/.5 D5/.5 A5/2 | G5/1.5 F5/.5 D5/2 | C#5/3 -/1`,
          86,
        ],
      ],
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | C13sus | Fmaj9 | Fmaj9',
      lines: [
        [
          'guitar',
          `-/1 A4/.5 C5/.5 G5/2 | E5/1 D5/2 -/1 | -/4 | -/1 A4/.5 C5/.5 F5/2 | ~/1 D5/2 -/1
          | -/1 A5/1 G5/.5 D5/1.5 | E5/2 C5/2 | -/4`,
          86,
        ],
        ['vibes', '-/4 | -/4 | -/2 F5/2 | -/4 | -/4 | -/4 | -/4 | -/2 G4/.5 C5/1.5', 88],
      ],
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
    {
      chords: 'Dbmaj9 | Dbmaj9 | Am7 | Am7 | Fmaj9 | Fmaj9 | Em11 | A13sus A7b9',
      lines: [
        [
          'vibes',
          `-/2 F4/.5 Ab4/.5 C5/1 | ~/2 Eb5/2 | -/2 E4/.5 G4/.5 B4/1 | ~/2 C5/2 | -/2 A4/.5 C5/.5 E5/1
          | ~/1 D5/1 G4/2 | -/4 | -/1 D5/1 C#5/2`,
          92,
        ],
      ],
      keys: ['rhodes', 'calm'],
      bass: 'two',
      drums: 'soft',
    },
    {
      chords: 'Dm11 | Dm11 | Bbmaj9 | Bbmaj9 | Gm9 | Ebmaj9#11 | Dm11 | A13sus A7b13',
      lines: [
        [
          'guitar',
          `-/1 A4/.5 C5/.5 E5/2 | D5/2.5 -/1.5 | -/4 | -/1 A4/.5 C5/.5 F5/2 | D5/3 -/1
          | -/1 G5/1 F5/.5 D5/1.5 | ~/2 -/2 | -/4`,
          86,
        ],
        ['vibes', '-/4 | -/4 | -/2 D5/2 | -/4 | -/4 | -/4 | -/2 E5/.5 A4/1.5 | -/4', 88],
      ],
      keys: ['rhodes', 'calm'],
      bass: 'long',
      drums: 'soft',
    },
  ],
}

/** Stories: suspenseful. */
const story: Tune = {
  seconds: 40,
  swing: 0.64,
  rate: 48,
  sections: [
    {
      chords: 'Am9 | D13 | Am9 | D13 | Fmaj9 | Bm7b5 E7b9 | Am9 | Bm7b5 E7b9',
      lines: [
        [
          'nylon',
          `-/.5 E5/.5 ^G5/1 E5/.5 D5/1.5 | -/2 C5/.5 B4/.5 A4/1 | -/.5 E5/.5 ^G5/1 A5/.5 E5/1.5 | -/4
          | -/1 C5/.5 E5/.5 A5/1 G5/1 | F5/1 D5/1 B4/.5 G#4/1.5 | A4/3 -/1 | -/4`,
          100,
        ],
      ],
      keys: ['piano', 'light'],
      bass: 'walk',
      drums: 'brushes',
    },
    {
      chords: 'Dm9 | G13 | Cmaj9 | Fmaj9 | Bm7b5 | E7b9 | Am9 | Bm7b5 E7b9',
      lines: [
        [
          'vibes',
          `-/1 F5/.5 A5/.5 E5/2 | -/1 E5/.5 F5/.5 B4/2 | -/1 E5/.5 G5/.5 D5/2 | -/1 C5/.5 E5/.5 A5/2
          | F5/1.5 D5/.5 B4/2 | G#4/1.5 B4/.5 F5/2 | E5/3 -/1 | -/4`,
        ],
        ['nylon', '-/4 | -/4 | -/4 | -/4 | -/4 | -/4 | -/2 A4/.5 C5/.5 E5/1 | D5/1 B4/1 G#4/1 -/1', 92],
      ],
      keys: ['piano', 'light'],
      bass: 'walk',
      drums: 'ride',
    },
  ],
}

/** Replays: upbeat. */
const replay: Tune = {
  seconds: 32,
  swing: 0.5,
  rate: 48,
  sections: [
    {
      chords: 'Dmaj9 | Dmaj9 | Em7 | A13 | Dmaj9 | Bm7 | Em7 | A13sus A7b9',
      lines: [
        [
          'flute',
          `-/1.5 A4/.5 D5/.5 F#5/1.5 | E5/3 -/1 | -/1.5 B4/.5 E5/.5 G5/1.5 | F#5/3 -/1 | -/1.5 A4/.5 D5/.5 A5/1.5
          | F#5/1.5 E5/.5 D5/2 | G5/1.5 F#5/.5 D5/2 | B4/1 C#5/1 -/2`,
          92,
        ],
      ],
      keys: ['nylon', 'bossa'],
      bass: 'bossa',
      drums: 'bossa',
    },
    {
      chords: 'Gmaj9 | C13#11 | F#m7 | B7b9 | Em7 | A13 | D69 | Em7 A13',
      lines: [
        [
          'vibes',
          `B4/.5 D5/.5 F#5/1 A5/2 | G5/1.5 F#5/.5 E5/2 | A4/.5 C#5/.5 E5/1 A5/2 | F#5/1.5 D#5/.5 C5/2
          | -/1 G5/1 F#5/.5 D5/1.5 | C#5/1 B4/1 F#5/2 | E5/3 -/1 | -/4`,
        ],
      ],
      keys: ['nylon', 'bossa'],
      bass: 'bossa',
      drums: 'bossa',
    },
  ],
}

/** The old masters: zither and flute. */
const masters: Tune = {
  seconds: 48,
  swing: 0.5,
  rate: 48,
  sections: [
    {
      chords: 'D5 | D5 | G5 | A5 | B5 | G5 | E5 | A5 | D5 | G5 | A5 | D5',
      lines: [
        [
          'koto',
          `D3/1 A3/.5 D4/.5 E4/2 | F#4/.5 E4/.5 D4/1 A3/2 | G3/1 D4/.5 G4/.5 A4/2 | ^B4/1 A4/.5 E4/.5 A3/2
          | B3/1 F#4/.5 B4/.5 D5/2 | B4/.5 A4/.5 G4/1 D4/2 | E4/1 B4/.5 E5/.5 ^F#5/2 | E5/1 B4/.5 A4/.5 E4/2
          | D3/1 A3/.5 D4/.5 F#4/2 | G3/1 D4/.5 B4/.5 A4/2 | A3/1 E4/.5 A4/.5 B4/2 | D3+A3/4`,
          100,
        ],
        [
          'flute',
          `-/4 | -/4 | -/4 | -/4 | -/2 F#5/2 | ~/1 E5/.5 D5/.5 B4/2 | -/1 D5/1 E5/2 | ~/2 ^F#5/1 E5/1
          | D5/3 -/1 | -/1 B4/1 D5/2 | E5/1.5 B4/.5 A4/2 | ~/3 -/1`,
          84,
        ],
      ],
    },
  ],
}

/** By file. */
export const tunes: Record<string, Tune> = {
  'audio/music': lounge,
  'audio/game': aiming,
  'audio/pve': story,
  'audio/Wendor_ui': masters,
  'res/music/111': replay,
}
