/** Easing curves: the progress after `tick` of `time` ticks. Every curve ends at exactly 1. */
export function share(curve: number | undefined, tick: number, time: number): number {
  if (tick >= time) return 1
  const p = tick / time
  switch (curve) {
    case 0:
      return p
    case 2:
      return p * p
    case 3:
      return linearThenBrake(tick, time)
    case 5:
      return 1 + 2.70158 * (p - 1) ** 3 + 1.70158 * (p - 1) ** 2
    case 7:
      return (1 - Math.cos(Math.PI * p)) / 2
    default:
      return 1 - (1 - p) ** 2
  }
}

/** Constant speed, braking over the last five ticks. */
function linearThenBrake(tick: number, time: number) {
  const brake = Math.min(5, time / 2)
  const distance = time - brake / 2
  if (tick <= time - brake) return tick / distance
  return 1 - (time - tick) ** 2 / (2 * brake * distance)
}

/** The rise takes `time` ticks; the fall and two small bounces take this many times as long. */
const FALL = 2.2
export const bounceTime = (time: number) => Math.ceil(time * (1 + FALL))

/** Height of a bounce that rises to 1 in `time` ticks, falls back to 0 and bounces twice. */
export function bounceHeight(tick: number, time: number): number {
  let p = tick / time
  if (p <= 1) return 1 - (1 - p) ** 2
  p -= 1
  if (p <= 1) return 1 - p ** 2
  p -= 1
  // The two small bounces start with 0.4 and 0.2 of the first speed, and so last 0.8 and 0.4 of `time`.
  for (const half of [0.4, 0.2]) {
    if (p <= 2 * half) return half ** 2 - (p - half) ** 2
    p -= 2 * half
  }
  return 0
}
