/**
 * The coder of data-channel frames. A frame is an ordered list of fields and travels as one WebSocket message:
 * a JSON array as text or, when the last field is raw bytes, as binary:
 * 4 bytes length (big-endian) of the JSON array, the array in UTF-8, the bytes.
 */
export type Field = number | string | boolean | null | object | Uint8Array

/** Largest messages that the servers take, in bytes. The end of a round, with its moves, takes up to 192 KB. */
export const MAX_TEXT_FRAME = 256 * 1024
export const MAX_BINARY_FRAME = 64 * 1024

export class FrameError extends Error {}

const utf8 = new TextEncoder()
const fromUtf8 = new TextDecoder('utf-8', { fatal: true })

/** The message to hand to `WebSocket.send`. Raw bytes may only be the last field. */
export function encodeFrame(fields: readonly Field[]): string | Uint8Array<ArrayBuffer> {
  const bytesAt = fields.findIndex(field => field instanceof Uint8Array)
  if (bytesAt < 0) return JSON.stringify(fields)
  if (bytesAt !== fields.length - 1)
    throw new FrameError(`raw bytes in field ${bytesAt} are not the last field`)
  const head = utf8.encode(JSON.stringify(fields.slice(0, -1)))
  const bytes = fields[bytesAt] as Uint8Array
  const message = new Uint8Array(4 + head.length + bytes.length)
  new DataView(message.buffer).setUint32(0, head.length)
  message.set(head, 4)
  message.set(bytes, 4 + head.length)
  return message
}

/** The fields of a received message; the raw bytes are a view into it. Throws a `FrameError` on anything else. */
export function decodeFrame(message: string | Uint8Array): Field[] {
  if (typeof message === 'string') return parseFields(message)
  if (message.length < 4) throw new FrameError(`binary frame of ${message.length} bytes has no length`)
  const length = new DataView(message.buffer, message.byteOffset, 4).getUint32(0)
  if (length > message.length - 4)
    throw new FrameError(`binary frame of ${message.length} bytes claims ${length}`)
  let head: string
  try {
    head = fromUtf8.decode(message.subarray(4, 4 + length))
  } catch {
    throw new FrameError('fields of a binary frame are not UTF-8')
  }
  return [...parseFields(head), message.subarray(4 + length)]
}

function parseFields(text: string): Field[] {
  let fields: unknown
  try {
    fields = JSON.parse(text)
  } catch {
    throw new FrameError(`frame of ${text.length} characters is not JSON`)
  }
  if (!Array.isArray(fields)) throw new FrameError('frame is not a list of fields')
  return fields
}
