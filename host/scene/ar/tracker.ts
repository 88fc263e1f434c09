import type { V3 } from '../records.ts'

/** What the device knows of its place in the room right now. */
export type ARReading =
  /** A permission is pending, or the sensors are starting. */
  | { way: 'starting' }
  /** No camera: the room is drawn. */
  | { way: 'drawn' }
  /** The camera's picture lies behind the page. Angles in radians, as a device orientation event orders them. */
  | { way: 'camera'; alpha: number; beta: number; gamma: number; screenAngle: number }
  /** WebXR. Metres, y up, in the session's own space. */
  | {
      way: 'tracked'
      /** Column-major; null while tracking is lost. */
      pose: readonly number[] | null
      /** The point of a level surface that the device looks at. */
      surface: V3 | null
      /** Lens of the camera: tangent of half the angle that the page's height spans; 0 while unknown. */
      halfHeight: number
    }

/** The device's camera and sensors. It takes the best way that works, and falls back by itself. */
export interface ARTracker {
  start(): void
  /** Frees camera and session. */
  stop(): void
  read(): ARReading
}
