import { type Check, CheckError, type Checked, choice, integer, text } from './check.ts'
import type { Field } from './frame.ts'

/** Bytes of a block of an upload; the last one carries the rest. */
export const BLOCK_BYTES = 51_200

const id = text(40, 1)
const size = integer(0, 1_000_000)
const count = integer(1, 64 * 1024)
const bytes: Check<Uint8Array> = (value, field) => {
  if (!(value instanceof Uint8Array)) throw new CheckError(field, 'raw bytes are wanted')
  return value
}

/** The fields of each frame of an upload link after its name, in order. */
const frames = {
  Login: { userId: text(64), token: text(100) },
  Image: { kind: choice('avt', 'wal', 'cht', 'nte'), file: text(1000), id, width: size, height: size },
  File: { kind: choice('wav'), file: text(1000), id },
  Block: { id, count, bytes },
  End: { id },
  SaveSize: { id, tag: text(20), width: size, height: size },
  ResizeDone: { id },
}
type Frames = typeof frames

export type UploadFrame = {
  [N in keyof Frames]: { name: N } & { [F in keyof Frames[N]]: Checked<Frames[N][F]> }
}[keyof Frames]

/** Reads a client's frame. Fields beyond the known ones are dropped. */
export function uploadFrame(fields: readonly Field[]): UploadFrame {
  const name = fields[0]
  if (typeof name !== 'string' || !Object.hasOwn(frames, name))
    throw new CheckError('frame', 'no such upload frame')
  const shape = Object.entries(frames[name as keyof Frames]) as [string, Check<unknown>][]
  const record = shape.map(([key, check], i) => [key, check(fields[i + 1], `${name}.${key}`)])
  return { name, ...Object.fromEntries(record) } as UploadFrame
}

/** What the server answers: the name, the upload's id, then a byte count or the stored file's name. */
export type UploadAnswer = ['BlockACK', string, number] | ['FileDone' | 'ResizeDone', string, string]
