/**
 * Chooses one of the texts that are written side by side: simplified Chinese, English, traditional Chinese. Without a
 * third text, both kinds of Chinese use the first.
 */
export interface Say {
  (cn: string, en: string, tw?: string): string
  <T>(cn: T, en: T, tw?: T): T
}

export const chs: Say = <T>(cn: T) => cn
export const en: Say = <T>(_cn: T, en: T) => en
export const tw: Say = <T>(cn: T, _en: T, tw = cn) => tw

/** The English plural ending; 1 and less take none. */
export const s = (n: number) => (n > 1 ? 's' : '')

/** The text of a key that is known only at run time; "" when the table lacks it. */
export function textIn(table: object, key: string): string {
  const text: unknown = Reflect.get(table, key)
  return typeof text === 'string' ? text : ''
}

/**
 * The function of a key that is known only at run time, for a text with placeholders. It gives "" when the table lacks
 * the key.
 */
export function formatIn(table: object, key: string): (...values: unknown[]) => string {
  return Object.hasOwn(table, key) && typeof Reflect.get(table, key) === 'function'
    ? Reflect.get(table, key)
    : () => ''
}

/** A table of texts that falls back to the app's for each key that it lacks. */
export const over = <A extends object, T extends object>(app: A, own: T): Omit<A, keyof T> & T =>
  Object.assign(Object.create(app), own)
