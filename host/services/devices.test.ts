/*
 * Checks the device services that game scripts see, on a headless host in place of a browser. A
 * test starts its own host, prepares what the player or the machine will answer, calls a service
 * and then moves the clock by hand. Callbacks collect what they are told in a list, which is
 * compared as a whole, so a missing, doubled or misplaced report fails too.
 */
import { expect, test } from 'vitest'
import { createHeadless, type Headless } from '../headless.ts'
import type { FileRecord, Page } from '../types.ts'

const start = () => createHeadless({ scripts: { qev_kestrom: async () => ({ default: (_: Page) => {} }) } })

function pick(h: Headless) {
  const picked: (FileRecord | null)[] = []
  h.tqz.Dialogs.choosePhoto(file => picked.push(file), h, 640, 640, 1)
  h.tick()
  return picked
}

test('a picked picture fits its limits, has thumbnails and survives a restart for 30 days', async () => {
  const h = await start()
  // Without a prepared answer the script still hears back once, with null.
  expect(pick(h)).toEqual([null])
  h.answers.choosePhoto.push({ w: 4000, h: 3000 })
  const [file] = pick(h)
  // The tighter limit sets the scale: 640 / 4000 = 0.16, and 0.16 * 3000 = 480.
  expect(file).toMatchObject({ w: 640, h: 480 })
  const image = new h.tqz.TQZFileObjImage(h.tqz.toJSON(file))
  expect(h.tqz.toJSON({ image })).toBe(h.tqz.toJSON({ image: file }))
  const buf = new h.tqz.TQZDataBuf()
  image.loadToDataBuf(buf)
  expect(buf.bytes.length).toBe(image.getSize())
  expect(image.getSize()).toBeGreaterThan(0)

  h.restart()
  expect(new h.tqz.TQZFileObj(file!).getSize()).toBe(image.getSize())
  // Unused files are dropped at a start, so passing the 30 days takes effect only with the restart
  // that follows. A dropped file then has size 0.
  h.sleep(31 * 24 * 3600_000)
  h.restart()
  expect(new h.tqz.TQZFileObj(file!).getSize()).toBe(0)
})

test('a clip is as long as its recording and plays as long', async () => {
  const h = await start()
  const recorder = h.tqz.AudioRecorder!
  const told: unknown[] = []
  let clip: FileRecord | undefined
  recorder.onRecordDone = (status, file) => {
    told.push(status)
    clip = file
  }
  // Stopping a recorder that does not run reports nothing, so the list below begins with the real
  // recording.
  recorder.stop()
  recorder.start()
  h.advance(2000)
  recorder.stop()
  h.tick()
  expect(clip?.filename).toMatch(/^voice_\d+_\d+\.wav$/)
  const from = h.running.clock.tick
  h.tqz.Audio.play(clip!.value, { callback: () => told.push(h.running.clock.tick - from), object: h })
  h.advance(3000)
  h.recorder.refuse = 1
  recorder.start()
  h.tick()
  // The report of the end comes with the next tick.
  expect(told).toEqual([1, 121, 0])
})

test('sounds of a closed group play on muted; only natural ends are reported', async () => {
  const h = await start()
  const { Audio } = h.tqz
  const told: string[] = []
  const play = (name: string) =>
    Audio.play(`audio/${name}`, { callback: () => told.push(name), object: told })
  Audio.setGroupEnable(0, 0)
  play('missing.wav')
  const stopped = play('stopped.wav')
  Audio.stop(stopped)
  // A second stop of the same sound must do no harm.
  Audio.stop(stopped)
  Audio.setGroup(1)
  play('voice.wav')
  // Neither null nor an item without a loaded sound starts anything, hence just three sounds
  // below.
  expect(Audio.playItem(null)).toBeNull()
  expect(Audio.playItem(new h.tqz.TQZAudioItem())).toBeNull()
  expect(h.sounds.map(sound => [sound.group, sound.volume])).toEqual([
    [0, 0],
    [0, 0],
    [1, 256],
  ])
  h.tick(3)
  expect(told).toEqual(['missing.wav', 'voice.wav'])
})

test('at 32 voices the oldest one-shot sound is stopped', async () => {
  const h = await start()
  const { Audio } = h.tqz
  const item = new h.tqz.TQZAudioItem()
  item.load('audio/a.wav')
  const endless = Audio.playItemEx(item, -1)
  let ended = 0
  // With the endless sound these are 41 for 32 voices. The one-shots that must give way are still
  // reported as ended.
  for (let i = 0; i < 40; i++) Audio.play('audio/b.wav', { callback: () => ended++, object: h })
  h.tick(3)
  expect(ended).toBe(40)
  Audio.stop(endless)
})

test('positions: found, refused, unknown', async () => {
  const h = await start()
  const location = h.tqz.Location!
  const told: unknown[] = []
  location.callback = status => told.push(status, location.latitude)
  for (const at of [[31.2, 121.5], 'refused', null] as const) {
    h.position = at
    location.start()
    h.tick()
  }
  // A failure brings no new position, so the latitude of the first answer stays.
  expect(told).toEqual([1, 31.2, -1, 31.2, -2, 31.2])
})
