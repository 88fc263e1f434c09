const G = 9.80665

/** Returns a function that reads the sensor, in g; zeros without one. The sensor is on from the first reading. */
export function accelerometer(): () => number[] {
  let reading = [0, 0, 0]
  let isListening = false
  const listen = () => {
    isListening = true
    window.addEventListener('devicemotion', ({ accelerationIncludingGravity: a }) => {
      reading = [a?.x, a?.y, a?.z].map(value => (value ?? 0) / G)
    })
    // Some devices want permission, and ask for it only during a touch.
    const sensor: { name: string; requestPermission?(): Promise<unknown> } | undefined =
      window.DeviceMotionEvent
    window.addEventListener('pointerup', () => sensor?.requestPermission?.().catch(() => {}), { once: true })
  }
  return () => {
    if (!isListening) listen()
    return [...reading]
  }
}
