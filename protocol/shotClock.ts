/** Time for a shot in a live match, ms. The server's limits are longer, so that the player's own clock ends first. */
export const SHOT_CLOCK = 30_000
