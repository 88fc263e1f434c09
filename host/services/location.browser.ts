import type { Calls } from './calls.ts'
import type { LocationService } from './types.ts'

/** Longest wait for a fix, ms. */
const TIMEOUT_MS = 15_000

/** The device's position; undefined where the browser has no geolocation. No position goes to the log. */
export function browserLocation(calls: Calls): LocationService | undefined {
  if (!navigator.geolocation) return undefined
  /** Goes up with each stop, so that earlier queries can tell they are stale. */
  let stops = 0
  const location: LocationService = {
    latitude: 0,
    longitude: 0,
    altitude: 0,
    start() {
      const since = stops
      let reported = false
      const report = (status: 1 | -1 | -2) => {
        if (reported || since !== stops) return
        reported = true
        calls.post(() => calls.run('a position', location.callback, location.callbackObj ?? location, status))
      }
      // The browser's own limit does not count the time in which the player is asked.
      setTimeout(report, TIMEOUT_MS, -2)
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => {
          location.latitude = coords.latitude
          location.longitude = coords.longitude
          location.altitude = coords.altitude ?? 0
          report(1)
        },
        error => report(error.code === error.PERMISSION_DENIED ? -1 : -2),
        { timeout: TIMEOUT_MS },
      )
    },
    stop() {
      stops++
    },
  }
  return location
}
