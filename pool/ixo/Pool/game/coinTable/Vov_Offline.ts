/** The quick challenge is a coin table that is racked, not laid out. */
export { imports } from './Vov_Story.ts'
