/** Settings of the slider that brings one screen in over another, in upright bars. */
export const BARS = { kind: 0, bar_num: 10, alpha: 0, timeGap: 1, speed_method: 4, shadow: 0 }
/** Share of the remaining way that a bar moves in each tick. */
export const BAR_SPEED = 0.2
