import type { ARReading } from '../scene/ar/tracker.ts'

/** An open way to see the real room: a WebXR session or the camera. */
export interface Way {
  read(): ARReading
}

/**
 * Opens a way to see the real room. Rejects when it doesn't work here. Aborting `signal` frees all that it holds, at
 * any time. `lost` is called when the system takes it away.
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
