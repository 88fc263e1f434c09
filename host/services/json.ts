/**
 * JSON text of a value. Functions and the host's own objects are left out, since these answer `toJSON` with
 * nothing; file objects answer with their record.
 */
export function toJSON(value: unknown): string {
  return JSON.stringify(value) ?? 'null'
}

/** The value, or undefined when the text is not JSON. */
export function fromJSON<T = unknown>(text: string): T | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

const TOKEN =
  /("(?:[^"\\\n]|\\.)*")|\/\/[^\n]*|\s+|Math\.PI|([A-Za-z_$][\w$]*)(?=\s*:)|-\s*(?=[\d.M])|([^"\s/A-Za-z_$-]+|.)/gy

/**
 * Reads a layout file: JSON from the first "{" to the last "}" that may have comments, keys without quotes, commas
 * before closing brackets, `Math.PI`, and blanks after a minus. It is read, never run.
 */
export function fromSource<T = unknown>(text: string): T | undefined {
  const source = text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)
  const strict = source.replace(TOKEN, (token, quoted?: string, key?: string, other?: string) => {
    if (quoted ?? other) return token
    if (key) return `"${key}"`
    if (token === 'Math.PI') return String(Math.PI)
    return token.startsWith('-') ? '-' : ''
  })
  return fromJSON<T>(dropCommas(strict))
}

/** Removes commas before closing brackets, but not those within texts. */
function dropCommas(text: string) {
  return text.replace(/("(?:[^"\\]|\\.)*")|,(?=[}\]])/g, (_, quoted?: string) => quoted ?? '')
}

/** Copies records and lists in depth; functions and objects of a class stay as they are. */
export function cloneObject<T>(value: T): T {
  const copies = new Map<unknown, unknown>()
  const copy = (from: unknown): unknown => {
    if (typeof from !== 'object' || from === null) return from
    const known = copies.get(from)
    if (known) return known
    if (Array.isArray(from)) {
      const list: unknown[] = []
      copies.set(from, list)
      for (const entry of from) list.push(copy(entry))
      return list
    }
    const kind = Object.getPrototypeOf(from)
    if (kind !== Object.prototype && kind !== null) return from
    const record: Record<string, unknown> = Object.create(kind)
    copies.set(from, record)
    for (const [key, entry] of Object.entries(from)) record[key] = copy(entry)
    return record
  }
  return copy(value) as T
}
