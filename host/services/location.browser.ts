import type { Calls } from './calls.ts'
import type { LocationService } from './types.ts'

/** Longest wait for a fix, ms. */
const PATIENCE = 15_000

/** Missing where the browser knows no places. No position goes to the log. */
export function browserLocation(calls: Calls): LocationService | undefined {
  if (!navigator.geolocation) return undefined
  /** Counts what makes earlier queries out of date. */
  let stops = 0
  const location: LocationService = {
    latitude: 0,
    longitude: 0,
    altitude: 0,
    start() {
      const since = stops
      let told = false
      const report = (status: 1 | -1 | -2) => {
        if (told || since !== stops) return
        told = true
        calls.post(() => calls.run('a position', location.callback, location.callbackObj ?? location, status))
      }
      // The browser's own limit does not count the time in which the player is asked.
      setTimeout(report, PATIENCE, -2)
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => {
          location.latitude = coords.latitude
          location.longitude = coords.longitude
          location.altitude = coords.altitude ?? 0
          report(1)
        },
        error => report(error.code === error.PERMISSION_DENIED ? -1 : -2),
        { timeout: PATIENCE },
      )
    },
    stop() {
      stops++
    },
  }
  return location
}
