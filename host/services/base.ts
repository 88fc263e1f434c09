import type { Calls } from './calls.ts'
import type { Clock } from './clock.ts'
import type { Log } from './log.ts'
import type { Store } from './store.ts'
import type { PropertyName } from './types.ts'

export type Properties = Readonly<Partial<Record<PropertyName, string>>>

/** What all services of one page share. */
export interface Base {
  readonly calls: Calls
  readonly clock: Clock
  readonly log: Log
  readonly store: Store
  readonly properties: Properties
  /** A random number from 0 up to 1. */
  random(): number
}
