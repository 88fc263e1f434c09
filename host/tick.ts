import type { RunningPage } from './page.ts'
import type { Moment } from './services/monotonic.ts'

/** Length of a tick, ms. */
export const TICK = 1000 / 60

/** The interface comes last, so that it shows the current state of everything. */
const STEPS: readonly ((running: RunningPage) => void)[] = [
  running => running.calls.deliver(),
  running => running.input.deliver(),
  running => running.clock.run(),
  running => running.scenes.tick(),
  running => running.hud.tick(),
]

/** One tick: reports since the last one, input, timers, the 3D game, the interface. Nothing waits for a drawing. */
export function runTick(running: RunningPage, moment: Moment) {
  running.clock.begin(moment)
  for (const step of STEPS) {
    // Once a script has asked for another page, this one stands still.
    if (running.next !== null) return
    step(running)
  }
}
