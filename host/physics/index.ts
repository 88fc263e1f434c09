/**
 * How balls roll, meet, bounce, drop and come to rest. Plain functions on one record; bodies are named by the
 * numbers that the `add…` functions give. Beside each function stands the script operation that it serves.
 */
export {
  addBall,
  addFixed,
  addTrigger,
  endTest,
  pickUp,
  putDown,
  putIn,
  remove,
  setGroup,
  startTest,
  takeOut,
  watch,
} from './bodies.ts'
export { startSink, stopSink } from './exits.ts'
export { copyField, makeField } from './field.ts'
export { forgetMotion, movingCount, resetField, setTimer } from './reset.ts'
export {
  drive,
  forgetGhost,
  placeAt,
  readPose,
  readSpeed,
  resetPose,
  setGhost,
  setPose,
  setSpeed,
  speedOf,
  stop,
  strike,
} from './strokes.ts'
export { noHit, overlaps, sweep } from './sweep.ts'
export { tick } from './tick.ts'
export type * from './types.ts'
