import { appendFileSync, renameSync, statSync } from 'node:fs'

/** Takes the lines of a log. Over so many bytes it begins anew, and only the one before it is kept. */
export function logbook(path: string, most = 20 << 20): (line: string) => void {
  appendFileSync(path, '')
  let { size } = statSync(path)
  return line => {
    try {
      if (size > most) {
        renameSync(path, `${path}.old`)
        size = 0
      }
      appendFileSync(path, `${line}\n`)
      size += line.length + 1
    } catch (error) {
      console.error(`The log cannot be written: ${(error as Error).message}`)
    }
  }
}
