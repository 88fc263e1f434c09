import type { Vec } from '../types.ts'

/** Reads the loosely written records of effects: missing fields are 0, empty or none. */
export class Fields {
  readonly #record: { readonly [field: string]: unknown }

  constructor(record: { readonly [field: string]: unknown }) {
    this.#record = record
  }
  number(name: string, otherwise = 0): number {
    const value = this.#record[name]
    return typeof value === 'number' && Number.isFinite(value) ? value : otherwise
  }
  text(name: string): string {
    const value = this.#record[name]
    return typeof value === 'string' ? value : ''
  }
  vec(name: string, rest = 0): [number, number] {
    const value = this.#record[name]
    if (!Array.isArray(value)) return [rest, rest]
    return [Number(value[0] ?? rest), Number(value[1] ?? rest)]
  }
  /** The colour of this name; white when it is absent. */
  color(name: string): [number, number, number, number] {
    const value = this.#record[name]
    const [r = 1, g = 1, b = 1, a = 1] = Array.isArray(value) ? (value as number[]) : []
    return [r, g, b, a]
  }
  list(name: string): readonly Fields[] {
    const value = this.#record[name]
    return Array.isArray(value) ? value.map(one => new Fields(one ?? {})) : []
  }
  part(name: string): Fields {
    const value = this.#record[name]
    return new Fields(typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {})
  }
  points(name: string): [number, number][] {
    const value = this.#record[name]
    return Array.isArray(value) ? value.map((p: Vec) => [Number(p?.[0] ?? 0), Number(p?.[1] ?? 0)]) : []
  }
}

/** Radians in one unit of an effect's angles, which count 512 to a full turn. */
export const TURN = (2 * Math.PI) / 512
