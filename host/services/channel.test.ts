/*
 * Drives a data channel against the fake network of a headless page, with ticks as the passing of
 * time. Events reach the handlers when a tick delivers them, so a test acts, ticks, and then
 * compares the list of what was told.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '../headless.ts'
import type { Page } from '../types.ts'

const start = () => createHeadless({ scripts: { qev_kestrom: async () => ({ default: (_: Page) => {} }) } })

/** A channel that notes its events and the fields of its frames. */
async function connected(address = 'localhost:6011') {
  const h = await start()
  const told: unknown[] = []
  const channel = h.tqz.System.createDataChannel()
  channel.setEventHandler(state => told.push(state), h)
  channel.setCallback(() => told.push([channel.readInt(), channel.readStr(), channel.readJSON()]), h)
  // An echo: what the page packs comes back as one frame of an int, a string and a record, the
  // order in which the callback reads.
  h.net.serve = (from, fields, send) => send(1, from, { fields })
  channel.connect(address)
  // Even a link that opens at once reports only in the next tick.
  expect(told).toEqual([])
  return { h, told, channel }
}

test('frames travel whole, in order, and a cut link is reported once', async () => {
  const { h, told, channel } = await connected()
  h.tick()
  const buf = new h.tqz.TQZDataBuf()
  buf.bytes = Uint8Array.from([1, 2, 3, 4])
  channel.packInt(0)
  channel.packJSON({ x: 0.1 + 0.2 })
  channel.send()
  channel.packStr('picture')
  channel.packBufData(buf, 1, 2)
  channel.send()
  channel.ping(0)
  // The buffer has 4 bytes and 3 + 2 is 5. The refused range must leave no field behind.
  expect(() => channel.packBufData(buf, 3, 2)).toThrow('3 + 2')
  h.tick()
  expect(told).toEqual([
    1,
    [1, 'localhost:6011', { fields: [0, { x: 0.1 + 0.2 }] }],
    [1, 'localhost:6011', { fields: ['picture', { 0: 2, 1: 3 }] }],
  ])
  h.net.drop()
  h.tick(700)
  expect(told.slice(3)).toEqual([-1])
})

test('after close nothing more comes, not even what had arrived', async () => {
  const { h, told, channel } = await connected()
  h.tick()
  channel.packInt(7)
  channel.send()
  channel.close()
  h.net.drop()
  // 700 ticks go past the timeout of 600, so a second report from a leftover timer would show up
  // here.
  h.tick(700)
  expect(told).toEqual([1])
})

test.each(['', 'localhost:6011', 'no such host'])(
  'a connection to "%s" without a network fails once',
  async address => {
    const h = await start()
    const told: unknown[] = []
    const channel = h.tqz.System.createDataChannel()
    channel.setEventHandler(state => told.push(state), h)
    channel.connect(address)
    h.tick(700)
    expect(told).toEqual([-1])
  },
)

test('a link that never comes up times out after 10 s; a malformed frame ends it', async () => {
  const h = await start()
  const told: unknown[] = []
  const channel = h.tqz.System.createDataChannel()
  channel.setEventHandler(state => told.push(`${state} at ${h.running.clock.tick}`), h)
  let say: (message: string) => void = () => {}
  const link = { send() {}, close() {} }
  h.running.channels.open = () => link
  channel.connect('silent:1')
  h.tick(601)
  h.running.channels.open = (_, on) => {
    on.up()
    say = on.message
    return link
  }
  channel.connect('talking:1')
  h.tick()
  say('{"no": "list"}')
  say('[1]')
  h.tick()
  // 10 s are 600 ticks here. The bad frame and "[1]" wait in the same queue; the first ends the
  // attempt, so the second is dropped.
  expect(told).toEqual(['-1 at 600', '1 at 602', '-1 at 603'])
  expect(h.traps).toHaveLength(1)
})
