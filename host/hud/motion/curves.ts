/**
 * How a way is gone: the share of it after `tick` of `time` ticks. Each motion ends at exactly 1.
 */
export function share(curve: number | undefined, tick: number, time: number): number {
  if (tick >= time) return 1
  const p = tick / time
  switch (curve) {
    case 0:
      return p
    case 2:
      return p * p
    case 3:
      return firmSlide(tick, time)
    case 5:
      return 1 + 2.70158 * (p - 1) ** 3 + 1.70158 * (p - 1) ** 2
    case 7:
      return (1 - Math.cos(Math.PI * p)) / 2
    default:
      return 1 - (1 - p) ** 2
  }
}

/** Even, braking over the last five ticks. */
function firmSlide(tick: number, time: number): number {
  const brake = Math.min(5, time / 2)
  const way = time - brake / 2
  if (tick <= time - brake) return tick / way
  return 1 - (time - tick) ** 2 / (2 * brake * way)
}

/** There in two thirds of the time, then two small bounces back from the value. */
export function bounce(tick: number, time: number): number {
  if (tick >= time) return 1
  const p = tick / time
  if (p < 0.5) return (p / 0.5) ** 2
  if (p < 0.8) return 1 - 0.16 * hop((p - 0.5) / 0.3)
  return 1 - 0.04 * hop((p - 0.8) / 0.2)
}

const hop = (p: number) => 4 * p * (1 - p)
