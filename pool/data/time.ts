/** Durations in ms. */
export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** The start of the local day that holds this time. */
export const midnight = (ms: number) => new Date(ms).setHours(0, 0, 0, 0)
