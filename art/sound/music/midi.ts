import { type Note, PLAYERS, type Player } from './band.ts'

/** MIDI ticks per beat. */
const PARTS = 960

export interface Take {
  notes: Note[]
  /** Beats of the whole. */
  beats: number
  /** Beats after which a loop comes round: then all is played alike. */
  round?: number
  /** Beats a second. */
  tempo: number
  /** Where the second of two eighths falls within the beat: 0.5 is straight, 0.67 a full swing. */
  swing: number
}

/** From -0.5 to 0.5, always the same for the same note. */
function chance(beat: number, key: number) {
  const wild = Math.sin(Math.round(beat * 1000) * 0.0129898 + key * 78.233) * 43_758.5453
  return wild - Math.floor(wild) - 0.5
}

function size(n: number): number[] {
  const bytes = [n & 127]
  for (let rest = n >> 7; rest; rest >>= 7) bytes.unshift((rest & 127) | 128)
  return bytes
}

/** These fade by themselves; the sound font chokes the others within 20 ms. */
const RINGING = new Set<Player>(['drums', 'vibes', 'bells', 'koto'])
/** Seconds that a hand takes to leave the last note before a rest. */
const FADE = 0.22

/** Lets the notes before a rest fade out: holds them a little longer, and takes the player's strength away. */
function letGo(notes: { at: number; end: number }[], channel: number, fade: number) {
  const events: { at: number; bytes: number[] }[] = []
  const strength = (at: number, value: number) => events.push({ at, bytes: [0xb0 | channel, 11, value] })
  let end = 0
  notes.forEach((note, i) => {
    end = Math.max(end, note.end)
    const next = notes[i + 1]?.at ?? end + 2 * fade
    if (next < end + fade * 1.2) return
    for (const other of notes.slice(Math.max(0, i - 8), i + 1))
      if (other.end > end - fade / 2) other.end = end + fade
    for (let step = 1; step <= 12; step++)
      strength(end + Math.round((fade * (step - 1)) / 12), Math.round(127 * (1 - step / 12) ** 1.2))
    strength(end + fade + 1, 127)
    end += fade
  })
  return events
}

/** Humanizes the notes: swing, and small variations in timing and velocity. */
export function midi({ notes, beats, round = beats, tempo, swing }: Take): Buffer {
  const players = [...new Set(notes.map(n => n.who))]
  const channelOf = (who: Player) =>
    who === 'drums' ? 9 : players.indexOf(who) + (players.indexOf(who) > 8 ? 1 : 0)
  const swung = (beat: number) => {
    const part = beat - Math.floor(beat)
    const moved = part < 0.5 ? part * 2 * swing : swing + (part - 0.5) * 2 * (1 - swing)
    return Math.floor(beat) + moved
  }
  const settings: { at: number; bytes: number[] }[] = []
  for (const who of players) {
    const { program, level, pan, room } = PLAYERS[who]
    const ch = channelOf(who)
    const volume = Math.round(127 * 10 ** (level / 40))
    const set = [0xc0 | ch, program, 7, volume, 10, pan, 91, room, 93, 0]
    settings.push({ at: 0, bytes: set.slice(0, 2) })
    for (let i = 2; i < set.length; i += 2) settings.push({ at: 0, bytes: [0xb0 | ch, set[i], set[i + 1]] })
  }
  const played = notes.map(note => {
    const luck = chance(note.beat % round, note.key)
    const late = (PLAYERS[note.who].lag + 0.012 * luck) * tempo
    const at = Math.max(0, Math.round((swung(note.beat) + late) * PARTS))
    return { ...note, force: note.force + 8 * luck, at, end: at + Math.round(note.length * PARTS) - 12 }
  })
  played.sort((a, b) => a.at - b.at)
  const sounding = new Map<string, (typeof played)[number]>()
  for (const note of played) {
    const name = `${note.who} ${note.key}`
    const before = sounding.get(name)
    // A key that is struck again has been let go before.
    if (before && before.end >= note.at) before.end = note.at - 1
    sounding.set(name, note)
  }
  const events: { at: number; bytes: number[] }[] = []
  for (const who of players)
    if (!RINGING.has(who))
      events.push(
        ...letGo(
          played.filter(n => n.who === who),
          channelOf(who),
          Math.round(FADE * tempo * PARTS),
        ),
      )
  for (const note of played) {
    const ch = channelOf(note.who)
    const force = Math.round(Math.min(120, Math.max(20, note.force)))
    events.push({ at: note.at, bytes: [0x90 | ch, note.key, force] })
    events.push({ at: Math.max(note.end, note.at + 1), bytes: [0x80 | ch, note.key, 0] })
  }
  events.sort((a, b) => a.at - b.at || a.bytes[0] - b.bytes[0])

  const tick = Math.round(1e6 / tempo)
  const body = [0, 0xff, 0x51, 3, (tick >> 16) & 255, (tick >> 8) & 255, tick & 255]
  let last = 0
  for (const { at, bytes } of [...settings, ...events]) {
    body.push(...size(at - last), ...bytes)
    last = at
  }
  body.push(...size(Math.max(0, Math.round(beats * PARTS) - last)), 0xff, 0x2f, 0)

  const head = Buffer.alloc(22)
  head.write('MThd', 0)
  head.writeUInt32BE(6, 4)
  head.writeUInt16BE(0, 8)
  head.writeUInt16BE(1, 10)
  head.writeUInt16BE(PARTS, 12)
  head.write('MTrk', 14)
  head.writeUInt32BE(body.length, 18)
  return Buffer.concat([head, Buffer.from(body)])
}
