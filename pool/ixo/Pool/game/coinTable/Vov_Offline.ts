/** The quick challenge: a coin table whose balls are racked. */
export { imports } from './Vov_Story.ts'
