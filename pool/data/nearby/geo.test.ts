/*
 * Plays two online players against one test server. One has the server store a position, and the
 * other then searches with location access refused, granted, refused again and failing, so that
 * each path through the search shows its own order of events. The event list is emptied between
 * steps.
 */
import { afterAll, expect, test } from 'vitest'
import { onlinePlayer, testServer } from '../fixture.ts'
import { DAY } from '../time.ts'
import { dataNearPlayer } from './dataNearPlayer.ts'

const server = await testServer()
afterAll(() => server.close())

test('nearby players are found from the current position, and only on request', async () => {
  const [here, there] = [await onlinePlayer(server), await onlinePlayer(server)]
  there.h.position = [52.5, 13.4]
  let place: unknown
  there.data.geo.resetGeoPos((_, { pos }: { pos?: unknown }) => (place = pos), there)
  const serverKnows = (player: typeof here) => {
    let done = false
    player.data.geo.addHubView('Geo', {}, event => (done ||= event === 'ResetGeoPos'))
    return () => done
  }
  await there.h.live(serverKnows(there))
  // The device gives latitude first, while `pos` has longitude first.
  expect(place).toEqual([13.4, 52.5])

  const near = new dataNearPlayer(here.data)
  const events: string[] = []
  near.addHubView('Near', {}, event => events.push(event))
  here.h.position = 'refused'
  near.findNearPlayer()
  here.h.tick(5)
  // No earlier position is on record yet, so the refusal ends the search.
  expect(events.splice(0)).toEqual(['GPSError'])
  here.h.position = [52.4, 13.5]
  near.findNearPlayer()
  await here.h.live(() => events.includes('NoMore'))
  expect(events.splice(0)).toEqual(['Finding', 'Find', 'NoMore'])
  expect(near.list.map(user => user.userId)).toEqual([there.main.userId])

  here.h.position = 'refused'
  near.findNearPlayer()
  await here.h.live(() => events.includes('NoMore'))
  // The search before left [52.4, 13.5] in the player's record, and a refusal falls back on it.
  expect(events.splice(0)).toEqual(['GPSError', 'Finding', 'Find', 'NoMore'])
  here.h.position = null
  near.findNearPlayer()
  here.h.tick(5)
  // A failure is no refusal, so the known position goes unused.
  expect(events.splice(0)).toEqual(['GPSError'])

  // The player's own record is out of date, and fetched again.
  here.h.sleep(DAY + 1)
  here.h.position = [52.4, 13.5]
  near.findNearPlayer()
  await here.h.live(() => events.includes('NoMore'))
  expect(here.main.userInfo?.geoPos).toEqual([expect.closeTo(52.4, 0), expect.closeTo(13.5, 0)])
  events.length = 0

  here.h.position = [52.4, 13.5]
  here.data.geo.resetGeoPos()
  await here.h.live(serverKnows(here))
  expect(events).toEqual([])
})
