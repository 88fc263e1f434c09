/*
 * Starts one server on free ports, with data that is gone after the end, and checks through a test
 * client what a new guest finds in his lobby.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type GameServer, startServer } from './index.ts'
import { player } from './testClient.ts'

let server: GameServer
beforeAll(async () => {
  server = await startServer({
    data: ':memory:',
    ports: { gate: 0, user: 0, match: 0, room: 0, picture: 0, clip: 0, web: 0 },
  })
})
afterAll(() => server.close())

test('a guest gets in and finds his lobby', async () => {
  const mia = await player(server, 'mia')
  await mia.push('IXOPool')
  const lobby = await mia.ask('LoginIXO', { ixo: 'Pool', clientInfo: {} })
  // Other fields of the answer may differ, but `session` must be empty, since arrays have to match
  // in length.
  expect(lobby).toMatchObject({ code: 0, chip: 1000, gem: 20, session: [] })
})
