/**
 * Checkers of records that come from outside. A checker takes a value and the name of the field it stands in,
 * and gives the value in its type or throws a `CheckError` that names the field.
 */
export type Check<T> = (value: unknown, field: string) => T
export type Checked<C> = C extends Check<infer T> ? T : never

export class CheckError extends Error {
  constructor(
    readonly field: string,
    wanted: string,
  ) {
    super(`${field || 'record'}: ${wanted}`)
  }
}

type Shape = Record<string, Check<unknown>>
type OptionalKeys<S extends Shape> = {
  [K in keyof S]: undefined extends Checked<S[K]> ? K : never
}[keyof S]
export type Fields<S extends Shape> = {
  [K in Exclude<keyof S, OptionalKeys<S>>]: Checked<S[K]>
} & { [K in OptionalKeys<S>]?: Exclude<Checked<S[K]>, undefined> }

type Json = null | boolean | number | string | Json[] | { [key: string]: Json }
export type JsonRecord = { [key: string]: Json }

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A record with the named fields; others are dropped. */
export function object<S extends Shape>(shape: S): Check<Fields<S>> {
  const entries = Object.entries(shape)
  return (value, field) => {
    if (!isRecord(value)) throw new CheckError(field, 'a record is wanted')
    const record: Record<string, unknown> = {}
    for (const [key, check] of entries) {
      const checked = check(
        Object.hasOwn(value, key) ? value[key] : undefined,
        field ? `${field}.${key}` : key,
      )
      if (checked !== undefined) record[key] = checked
    }
    return record as Fields<S>
  }
}

/** A text of `min` to `max` UTF-16 units, as it came. */
export function text(max: number, min = 0): Check<string> {
  return (value, field) => {
    if (typeof value !== 'string' || value.includes('\0')) throw new CheckError(field, 'a text is wanted')
    if (value.length < min || value.length > max) {
      throw new CheckError(field, `${min} to ${max} characters are wanted, not ${value.length}`)
    }
    return value
  }
}

/** Control characters except the line feed, and halves of characters. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to remove
const control = /[\u0000-\u0009\u000b-\u001f\u007f-\u009f\p{Surrogate}]/gu

/** What a player wrote: trimmed and without control characters, then `min` to `max` UTF-16 units. */
export function userText(max: number, min = 0): Check<string> {
  const length = text(max, min)
  return (value, field) => {
    // Cleaning a very long text is slow, so it is refused as it came.
    const isTooLong = typeof value === 'string' && value.length > 2 * max + 1000
    if (typeof value !== 'string' || isTooLong) return length(value, field)
    return length(value.replace(control, '').trim(), field)
  }
}

/** A text that matches a pattern. */
export function code(pattern: RegExp, wanted: string): Check<string> {
  return (value, field) => {
    if (typeof value !== 'string' || !pattern.test(value)) throw new CheckError(field, `${wanted} is wanted`)
    return value
  }
}

export function integer(min: number, max: number): Check<number> {
  return (value, field) => {
    if (!Number.isInteger(value) || (value as number) < min || (value as number) > max) {
      throw new CheckError(field, `a whole number from ${min} to ${max} is wanted`)
    }
    return value as number
  }
}

export function decimal(min: number, max: number): Check<number> {
  return (value, field) => {
    if (typeof value !== 'number' || !(value >= min && value <= max)) {
      throw new CheckError(field, `a number from ${min} to ${max} is wanted`)
    }
    return value
  }
}

/** Any finite number. */
export const number: Check<number> = decimal(-Number.MAX_VALUE, Number.MAX_VALUE)

export function choice<const T extends string | number>(...values: T[]): Check<T> {
  return (value, field) => {
    if (!values.includes(value as T)) throw new CheckError(field, `one of ${values.join(', ')} is wanted`)
    return value as T
  }
}

export function list<T>(item: Check<T>, max: number, min = 0): Check<T[]> {
  return (value, field) => {
    if (!Array.isArray(value)) throw new CheckError(field, 'a list is wanted')
    if (value.length < min || value.length > max) {
      throw new CheckError(field, `${min} to ${max} entries are wanted, not ${value.length}`)
    }
    return value.map((entry, i) => item(entry, `${field}[${i}]`))
  }
}

/** A record with any keys that match the pattern, all values of one kind. */
export function table<T>(key: RegExp, item: Check<T>, max: number): Check<Record<string, T>> {
  return (value, field) => {
    if (!isRecord(value)) throw new CheckError(field, 'a record is wanted')
    const keys = Object.keys(value)
    if (keys.length > max) throw new CheckError(field, `at most ${max} keys are wanted, not ${keys.length}`)
    const wrong = keys.find(name => !key.test(name) || name === '__proto__')
    if (wrong !== undefined) throw new CheckError(field, `unusable key ${JSON.stringify(wrong.slice(0, 40))}`)
    return Object.fromEntries(keys.map(name => [name, item(value[name], `${field}.${name}`)]))
  }
}

/** Accepts what `check` accepts, and a field that is absent or null, which both count as absent. */
export function optional<T>(check: Check<T>): Check<T | undefined> {
  return (value, field) => (value === undefined || value === null ? undefined : check(value, field))
}

/** Accepts what `check` accepts, and gives `absent` for a field that is absent or null. */
export function orElse<T>(check: Check<T>, absent: T): Check<T> {
  return (value, field) => (value === undefined || value === null ? absent : check(value, field))
}

export function either<A, B>(first: Check<A>, second: Check<B>): Check<A | B> {
  return (value, field) => {
    try {
      return first(value, field)
    } catch {
      return second(value, field)
    }
  }
}

/** Checks a record and gives it whole, with the fields that the checker does not know. */
export function passthrough<T>(check: Check<T>): Check<T> {
  return (value, field) => {
    check(value, field)
    return value as T
  }
}

/** Whether a value can be stored and read again as it is: finite numbers, and no deeper than `depth`. */
export function isJsonSafe(value: unknown, depth = 12): boolean {
  if (typeof value === 'number') return Number.isFinite(value)
  if (typeof value !== 'object' || value === null) return true
  return depth > 0 && Object.values(value).every(entry => isJsonSafe(entry, depth - 1))
}

/** Whether a value takes at most `max` characters as JSON. */
export function isJsonWithin(value: unknown, max: number): boolean {
  try {
    return JSON.stringify(value).length <= max
  } catch {
    // The value is nested too deeply, or contains itself.
    return false
  }
}

/** Accepts what `check` accepts, up to `max` characters as JSON. */
export function maxJsonLength<T>(max: number, check: Check<T>): Check<T> {
  return (value, field) => {
    if (!isJsonWithin(value, max)) throw new CheckError(field, `at most ${max} characters are wanted`)
    return check(value, field)
  }
}

/** A record that is stored and passed on unread, no longer than `max` characters as JSON. */
export const opaque = (max: number): Check<JsonRecord> =>
  maxJsonLength(max, (value, field) => {
    if (!isRecord(value)) throw new CheckError(field, 'a record is wanted')
    if (!isJsonSafe(value)) throw new CheckError(field, 'finite numbers and at most 12 levels are wanted')
    return value as JsonRecord
  })
