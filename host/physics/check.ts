/*
 * Throws an error that names the bad value or id, before the caller acts on it.
 */
import { BALL, type Field, FREE } from './field.ts'

/** Checks for what scripts pass to the simulation. It is checked here once, where it comes in. */

export function finite(name: string, value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) {
    // Strings are quoted, so that the text "5" is not mistaken for the number 5.
    throw new Error(`${name} is ${typeof value === 'string' ? `"${value}"` : value}, not a finite number`)
  }
  return value
}

/**
 * Looks at the first count entries; a missing one reads as undefined and throws, extra ones are
 * ignored.
 */
export function finiteAll(name: string, values: ArrayLike<number>, count: number): void {
  if (values === null || typeof values !== 'object') {
    throw new Error(`${name} is ${values}, not a list of ${count} numbers`)
  }
  for (let i = 0; i < count; i++) if (!Number.isFinite(values[i])) finite(`${name}[${i}]`, values[i])
}

export function checkBody(f: Field, id: number): void {
  // Written as a negation so that NaN and undefined fail too.
  if (!(id >= 0 && id < f.capacity) || f.kind[id] === FREE) {
    throw new Error(`there is no body ${id}: it was removed or never added`)
  }
}

export function checkBall(f: Field, id: number): void {
  checkBody(f, id)
  if (f.kind[id] !== BALL) throw new Error(`body ${id} is not a ball`)
}
