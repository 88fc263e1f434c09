/**
 * The ball simulation. Plain functions on one record; bodies are identified by the ids that the `add…` functions
 * return. Each function's comment names the script operation that it implements.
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
