import type { Base } from './base.ts'
import type { Files } from './files.ts'
import type { AudioRecorder, FileRecord } from './types.ts'
import { VOICE_RATE, waveFile } from './wave.ts'

/** Longest clip, ms. */
const MAX_CLIP_MS = 125_000

/** Voice clips from the microphone, which is on only while one is recorded. Missing where there is none. */
export function browserRecorder({ calls }: Base, files: Files): AudioRecorder | undefined {
  if (!navigator.mediaDevices?.getUserMedia || typeof MediaRecorder === 'undefined') return undefined
  /** Ends the present clip; set from its start to its report. */
  let end: (() => void) | null = null

  const record = async (stopped: Promise<void>) => {
    const asked = navigator.mediaDevices.getUserMedia({ audio: true })
    const stream = await Promise.race([asked, stopped])
    if (!stream) {
      // The player may still answer the browser's question.
      asked.then(turnOff, () => {})
      throw new Error('stopped before the microphone was there')
    }
    try {
      const mediaRecorder = new MediaRecorder(stream)
      const chunks: Blob[] = []
      mediaRecorder.ondataavailable = ({ data }) => chunks.push(data)
      const done = new Promise((ok, fail) => {
        mediaRecorder.onstop = ok
        mediaRecorder.onerror = fail
      })
      mediaRecorder.start()
      const late = setTimeout(() => end?.(), MAX_CLIP_MS)
      await Promise.race([stopped, done])
      clearTimeout(late)
      if (mediaRecorder.state !== 'inactive') mediaRecorder.stop()
      await done
      return await toWave(new Blob(chunks))
    } finally {
      turnOff(stream)
    }
  }

  const recorder: AudioRecorder = {
    start() {
      const report = (status: 0 | 1, file?: FileRecord) =>
        calls.post(() => calls.run('a recording', recorder.onRecordDone, recorder, status, file))
      if (end) {
        report(0)
        return
      }
      const stopped = new Promise<void>(done => {
        end = done
      })
      record(stopped)
        .then(
          bytes => report(1, files.add({ kind: 'voice', ending: 'wav', type: 'audio/wav', bytes })),
          // Permission denied, microphone busy, or recording failed.
          () => report(0),
        )
        .finally(() => {
          end = null
        })
    },
    stop: () => end?.(),
  }
  return recorder
}

function turnOff(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop()
}

/** Whatever the browser records becomes plain WAV, which every browser plays. */
async function toWave(recorded: Blob) {
  const context = new OfflineAudioContext(1, 1, VOICE_RATE)
  const sound = await context.decodeAudioData(await recorded.arrayBuffer())
  const length = Math.max(1, Math.ceil(sound.duration * VOICE_RATE))
  const mixer = new OfflineAudioContext(1, length, VOICE_RATE)
  const node = mixer.createBufferSource()
  node.buffer = sound
  node.connect(mixer.destination)
  node.start()
  const samples = (await mixer.startRendering()).getChannelData(0)
  return waveFile(Int16Array.from(samples, sample => Math.max(-1, Math.min(1, sample)) * 0x7fff))
}
