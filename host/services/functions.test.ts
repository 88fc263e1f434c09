/*
 * Checks the helpers for random numbers, MD5, JSON, layout source, clones and addresses against
 * fixed results. The random values are literals, so a change in the generator's arithmetic shows
 * at once, while MD5 is compared with Node's own digest. In the tables for layout source and
 * addresses, undefined or null marks input that must be refused.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { isOwnServer, pageURL, resolveAddress } from './addresses.ts'
import { cloneObject, fromJSON, fromSource, toJSON } from './json.ts'
import { md5 } from './md5.ts'
import { TQZRandom } from './random.ts'

// A seed may be text, and one that is no number starts like 0: both give 842082329 first.
test.each([
  [0, [842082329, 1826634958, 1469781768]],
  [1, [790006713, 175262840, 1762087166]],
  ['1972', [646098550, 1852837835, 1883754471]],
  [1977, [1537161306, 780551959, 597171797]],
  ['no number', [842082329]],
])('seed %s always gives the same values', (seed, values) => {
  const random = new TQZRandom(seed)
  expect(values.map(() => random.getValue())).toEqual(values)
  random.setSeed(seed)
  expect(random.getValue()).toBe(values[0])
})

test('a long sequence stays the same', () => {
  const random = new TQZRandom(1977)
  for (let i = 0; i < 999; i++) random.getValue()
  expect(random.getValue()).toBe(1863088542)
})

test('md5 of texts of every length about a block', () => {
  expect(md5('')).toBe('')
  for (const length of [1, 54, 55, 56, 63, 64, 65, 119, 120, 1000]) {
    // The three characters take 3 + 3 + 1 bytes in UTF-8, so 64 characters make 150 bytes.
    const text = '逸杆a'.repeat(length).slice(0, length)
    expect(md5(text)).toBe(createHash('md5').update(text).digest('hex'))
  }
})

test('JSON keeps numbers to the bit and leaves out what is no data', () => {
  const file = { toJSON: () => ({ value: 'temp://a', filename: 'a' }) }
  // -0 loses its sign and NaN turns into null, while a function, or a toJSON that gives undefined,
  // drops its key.
  const record = { b: 0.1 + 0.2, a: -0, none: Number.NaN, run() {}, page: { toJSON: () => undefined }, file }
  expect(toJSON(record)).toBe(
    '{"b":0.30000000000000004,"a":0,"none":null,"file":{"value":"temp://a","filename":"a"}}',
  )
  expect(fromJSON('{"a":')).toBeUndefined()
})

test.each([
  ['var x = {a: 1, "b": [1, 2,], }; // end', { a: 1, b: [1, 2] }],
  [
    '{\n// {"no": 1}\n"text": "// a, ]{b: 1}",\nrot: - Math.PI, x: -\t0.5e-3 }',
    { text: '// a, ]{b: 1}', rot: -Math.PI, x: -0.0005 },
  ],
  ['{"q": "say \\"a: 1,]\\"", $k_1: true}', { q: 'say "a: 1,]"', $k_1: true }],
  ['{a: alert(1)}', undefined],
  ['{a: 1 + 1}', undefined],
  ['{a: b}', undefined],
  ['no record', undefined],
])('layout source %s', (source, value) => {
  // Code that is no data survives the clean-up and makes the JSON parser fail: "1 + 1" becomes
  // "1+1", hence undefined.
  expect(fromSource(source)).toEqual(value)
})

test('a clone shares functions and objects of classes, nothing else', () => {
  class Ball {}
  const record = { list: [{ n: 1 }], ball: new Ball(), run() {} }
  const copy = cloneObject(record)
  expect(copy).toEqual(record)
  expect(copy.list[0]).not.toBe(record.list[0])
  expect([copy.ball, copy.run]).toEqual([record.ball, record.run])
  // toEqual would also accept a second, equal Ball; toBe proves that the object is shared.
  expect(copy.ball).toBe(record.ball)
})

/**
 * The whole host name must match, but the port may differ: 10071 passes beside 8443.
 */
const own = (url: string) => isOwnServer(url, 'play.example.org:8443/')

test.each([
  ['images/ui.spl', { kind: 'package', path: 'images/ui.spl' }],
  ['pool/images/ui.spl', { kind: 'package', path: 'images/ui.spl' }],
  ['pool://pool/images/ui.spl', { kind: 'package', path: 'images/ui.spl' }],
  ['temp://pic_1.jpg', { kind: 'device', name: 'pic_1.jpg' }],
  ['https://a.org/x.jpg', { kind: 'web', url: 'https://a.org/x.jpg' }],
  ['http://play.example.org:10071/x.jpg', { kind: 'web', url: 'http://play.example.org:10071/x.jpg' }],
  ['http://play.example.org.evil.org/x.jpg', null],
  ['http://a.org/x.jpg', null],
  ['snap://dock_bg', { kind: 'host', address: 'snap://dock_bg' }],
  ['images/../../secret', null],
  ['file:///etc/passwd', null],
  ['javascript://a', null],
])('address %s', (address, place) => {
  expect(resolveAddress(address, own)).toEqual(place)
  // Applying pageURL twice must give the same as once, for refused addresses too.
  expect(pageURL(pageURL(address))).toBe(pageURL(address))
})
