/*
 * Sends fields through encodeFrame and decodeFrame and expects them back unchanged, and expects a
 * FrameError for messages and field orders that the format rules out.
 */
import { expect, test } from 'vitest'
import { decodeFrame, encodeFrame, type Field, FrameError } from './frame.ts'

test.each<[string, Field[]]>([
  ['a ping', []],
  ['a request', [0, { msg: 'Login', reqId: 'REQ1', text: '台球 🎱', speed: 0.1 + 0.2 }]],
  ['a block', ['Block', '号1', 3, new Uint8Array([0, 255, 10])]],
  ['an empty block', ['Block', 'id', 0, new Uint8Array(0)]],
])('%s comes out as it went in', (_, fields) => {
  const message = encodeFrame(fields)
  expect(decodeFrame(message)).toEqual(fields)
  if (typeof message === 'string') return
  // A received message may be a view into a larger buffer. With 7 other bytes ahead of it,
  // decoding works only if the length is read from the view's own byteOffset and not from the
  // start of the buffer.
  const within = new Uint8Array(message.length + 7)
  within.set(message, 7)
  expect(decodeFrame(within.subarray(7))).toEqual(fields)
})

test.each<[string, string | Uint8Array]>([
  ['broken JSON', '[0,'],
  ['a record', '{"msg":"Login"}'],
  ['nothing', ''],
  ['two bytes', new Uint8Array([0, 0])],
  ['a length beyond the end', new Uint8Array([255, 0, 0, 0, 91, 93])],
  ['bytes that are not UTF-8', new Uint8Array([0, 0, 0, 2, 0xff, 0xfe])],
])('%s is rejected as a frame', (_, message) => {
  expect(() => decodeFrame(message)).toThrow(FrameError)
})

test('raw bytes may only be the last field', () => {
  expect(() => encodeFrame([new Uint8Array(1), 'after'])).toThrow(FrameError)
})
