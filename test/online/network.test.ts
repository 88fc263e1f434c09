/*
 * Connects a page to a real server by data channel and by HTTP, once with a single port and once
 * without. The page uses the same addresses both times.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import type { Page } from '#host/types.ts'
import { testServer } from '#pool/data/fixture.ts'

test.each([true, false])('a page reaches the game server (one port: %s)', async onePort => {
  const server = await testServer({ onePort })
  // An empty script stands in for the game, so the page starts with nothing but its host.
  const scripts = { qev_kestrom: async () => ({ default: (_: Page) => {} }) }
  const h = await createHeadless({ scripts, server })
  const told: unknown[] = []
  const channel = h.tqz.System.createDataChannel()
  channel.setEventHandler(state => told.push(state), h)
  // The reads must follow the order in which the reply was packed.
  channel.setCallback(() => told.push([channel.readInt(), channel.readStr(), channel.readJSON()]), h)
  channel.connect('localhost:6010')
  await h.live(() => told.length)
  channel.packInt(0)
  channel.packJSON({ msg: 'No such message', reqId: 'REQ1' })
  channel.send()
  await h.live(() => told.length > 1)
  // First the connection is reported as 1, then an unknown message is answered under its own
  // request id.
  expect(told).toMatchObject([1, [1, 'REQ1', { code: -95 }]])

  let answered = 0
  const request = h.tqz.System.httpGet('http://localhost:10071/status', null, () => answered++, h)
  await h.live(() => answered)
  expect(request.status).toBe(200)
  await server.close()
  await h.live(() => told.length > 2)
  expect(told[2]).toBe(-1)
})
