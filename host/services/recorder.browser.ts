import type { Base } from './base.ts'
import type { Files } from './files.ts'
import type { AudioRecorder, FileRecord } from './types.ts'
import { VOICE_RATE, waveFile } from './wave.ts'

/** Longest clip, ms. */
const MAX_CLIP_MS = 125_000
/** An audio worklet that posts what it hears. */
const TAP = `registerProcessor('tap', class extends AudioWorkletProcessor {
  process([[samples]]) {
    if (samples) this.port.postMessage(samples)
    return true
  }
})`

/** Records voice clips from the microphone, which is on only meanwhile. Undefined where the browser cannot. */
export function browserRecorder({ calls }: Base, files: Files): AudioRecorder | undefined {
  if (!navigator.mediaDevices?.getUserMedia || typeof AudioWorkletNode === 'undefined') return undefined
  /** Ends the running recording; set from its start until it is reported. */
  let end: (() => void) | null = null

  const record = async (stopped: Promise<void>) => {
    const asked = navigator.mediaDevices.getUserMedia({ audio: true })
    const stream = await Promise.race([asked, stopped])
    if (!stream) {
      // The player may still answer the browser's question.
      asked.then(turnOff, () => {})
      throw new Error('stopped before the microphone was there')
    }
    const stop = () => end?.()
    const late = setTimeout(stop, MAX_CLIP_MS)
    // The microphone was unplugged, or taken away.
    for (const track of stream.getTracks()) track.onended = stop
    try {
      return await resampled(await capture(stream, stopped))
    } finally {
      clearTimeout(late)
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

/** A WAV file of the stream. No `MediaRecorder`: WebKit on Linux offers encoders that write nothing. */
async function capture(stream: MediaStream, stopped: Promise<void>) {
  const context = new AudioContext()
  const worklet = URL.createObjectURL(new Blob([TAP], { type: 'text/javascript' }))
  const blocks: Float32Array[] = []
  try {
    await context.audioWorklet.addModule(worklet)
    const tap = new AudioWorkletNode(context, 'tap', { channelCount: 1, channelCountMode: 'explicit' })
    tap.port.onmessage = ({ data }: MessageEvent<Float32Array>) => blocks.push(data)
    // The worklet's output is silent, but only nodes that lead to the destination are sure to run.
    context.createMediaStreamSource(stream).connect(tap).connect(context.destination)
    await stopped
  } finally {
    URL.revokeObjectURL(worklet)
    await context.close()
  }
  if (blocks.length === 0) throw new Error('the microphone gave nothing')
  return waveFile(toPCM(blocks), context.sampleRate)
}

/** Decoding resamples to the context's rate, with a proper filter. */
async function resampled(wave: Uint8Array<ArrayBuffer>) {
  const sound = await new OfflineAudioContext(1, 1, VOICE_RATE).decodeAudioData(wave.buffer)
  return waveFile(toPCM([sound.getChannelData(0)]))
}

function toPCM(blocks: readonly Float32Array[]) {
  const pcm = new Int16Array(blocks.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const block of blocks)
    for (const sample of block) pcm[at++] = Math.max(-1, Math.min(1, sample)) * 0x7fff
  return pcm
}
