/** The slider with which one screen comes in over another. */
export const BARS = { kind: 0, bar_num: 10, alpha: 0, timeGap: 1, speed_method: 4, shadow: 0 }
/** Share of its way that a bar closes each tick. */
export const BAR_SPEED = 0.2
