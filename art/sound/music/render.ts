import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages, run } from '../../programs.ts'
import { PEAK, RATE } from '../clip.ts'
import { arrange, type Phrase, type Tune } from './arrange.ts'
import { type Note, readLine } from './band.ts'
import { midi, type Take } from './midi.ts'

const FONT = '/usr/share/sounds/sf2/FluidR3_GM.sf2'
const PACKAGES = ['fluidsynth', 'fluid-soundfont-gm', 'ffmpeg']
/** LUFS: music lies under the sounds of the table. */
const LOUDNESS = -18
/** Filter against clipping: at `LOUDNESS`, plucked strings would reach 0 dB. */
const LIMITER = `alimiter=limit=${PEAK}:level=disabled:attack=2:release=60`
/** Bars played before the start, so that their echo already hangs in the room. */
const BEFORE = 4
/**
 * Seconds of the round before and of the next one that the file holds too. MP3 adds some silence, and browsers
 * cut off more or less of it: so the game takes its loop from the middle, where it never meets an end.
 */
const MARGIN = 0.25

export const installSynthesizer = () =>
  installPackages('making the music', PACKAGES, ['/usr/bin/fluidsynth', '/usr/bin/ffmpeg', FONT])

/** Plays the notes in a small room. The player's steps of 64 samples then fit into a second, so rounds are alike. */
async function play(take: Take, file: string): Promise<void> {
  await writeFile(`${file}.mid`, midi(take))
  const room = { 'room-size': 0.72, damp: 0.4, level: 0.9, width: 0.8 }
  const options = Object.entries(room).flatMap(([name, value]) => ['-o', `synth.reverb.${name}=${value}`])
  await run(
    'fluidsynth',
    ...['-ni', '-q', '-r', '48000', '-g', '0.7', '-R', '1', '-C', '0', '-O', 'float', ...options],
    ...['-F', `${file}.wav`, FONT, `${file}.mid`],
  )
}

async function inFolder<T>(work: (folder: string) => Promise<T>): Promise<T> {
  const folder = await mkdtemp(join(tmpdir(), 'music-'))
  try {
    return await work(folder)
  } finally {
    await rm(folder, { recursive: true })
  }
}

/** A few notes, as the samples of a short sound. */
export const recordPhrase = ({ seconds, tempo, lines }: Phrase) =>
  inFolder(async folder => {
    const file = join(folder, 'phrase')
    const notes = lines.flatMap(line => readLine(...line))
    await play({ notes, beats: (seconds + 1) * tempo, tempo, swing: 0.6 }, file)
    const form = ['-t', String(seconds), '-ac', '1', '-ar', String(RATE), '-f', 'f32le']
    await run('ffmpeg', '-nostats', '-i', `${file}.wav`, ...form, `${file}.raw`)
    const bytes = await readFile(`${file}.raw`)
    const samples = Float64Array.from({ length: bytes.length / 4 }, (_, i) => bytes.readFloatLE(i * 4))
    const top = samples.reduce((peak, v) => Math.max(peak, Math.abs(v)), 0)
    const end = samples.length - 1
    return samples.map((v, i) => (v / top) * PEAK * Math.min(1, (end - i) / (0.5 * RATE)))
  })

/** A seamless loop, as an MP3 file. */
export const recordLoop = (tune: Tune) =>
  inFolder(async folder => {
    const { notes, beats } = arrange(tune.sections)
    const before = BEFORE * 4
    const rounds: Note[] = []
    for (const note of notes) {
      if (note.beat >= beats - before) rounds.push({ ...note, beat: note.beat - beats + before })
      rounds.push({ ...note, beat: note.beat + before })
      if (note.beat < 4) rounds.push({ ...note, beat: note.beat + before + beats })
    }
    const tempo = beats / tune.seconds
    const file = join(folder, 'piece')
    await play({ notes: rounds, beats: before + beats + 8, round: beats, tempo, swing: tune.swing }, file)
    // The game's loop closes just before the first beat, where little sounds.
    const start = before / tempo - 0.1
    const cut = (margin: number) => [
      ...['-ss', String(start - margin), '-t', String(tune.seconds + 2 * margin), '-i', `${file}.wav`],
    ]
    // A narrower stereo image leaves the encoder more bits.
    const narrow = 'pan=stereo|FL=0.78*FL+0.22*FR|FR=0.22*FL+0.78*FR'
    const measure = ['-af', `${narrow},ebur128=framelog=verbose`, '-f', 'null', '-']
    const said = await run('ffmpeg', '-nostats', ...cut(0), ...measure)
    const loudness = Number(/Summary[\s\S]*?I:\s+(-?[\d.]+) LUFS/.exec(said)?.[1])
    if (!loudness) throw new Error('the loudness of a piece could not be measured')
    const filter = `${narrow},volume=${LOUDNESS - loudness}dB,${LIMITER},afade=in:d=0.05`
    await run(
      'ffmpeg',
      ...['-nostats', ...cut(MARGIN), '-af', filter, '-ar', '32000', '-c:a', 'libmp3lame', '-abr', '1'],
      ...['-b:a', `${tune.rate}k`],
      ...['-map_metadata', '-1', '-id3v2_version', '0', `${file}.mp3`],
    )
    return readFile(`${file}.mp3`)
  })
