import type { ARReading } from '../scene/ar/tracker.ts'

/** One way of seeing the real room, while it is open. */
export interface Way {
  read(): ARReading
}

/**
 * Rejects when the way doesn't work here. Aborting `signal` frees all that it holds, at any time. `lost` is called when
 * the system takes it away.
 */
export type OpenWay = (
  canvas: HTMLCanvasElement,
  signal: AbortSignal,
  lost: (reason: string) => void,
) => Promise<Way>

/** Frees something when the signal is aborted. If it already is, frees it at once and throws. */
export function freeOnAbort(signal: AbortSignal, free: () => void) {
  if (signal.aborted) free()
  signal.throwIfAborted()
  signal.addEventListener('abort', free)
}
