import { appendFileSync, renameSync, statSync } from 'node:fs'

/** Appends lines to a log file. It rotates above `maxBytes` and keeps one older file. */
export function rotatingLog(path: string, maxBytes = 20 << 20): (line: string) => void {
  appendFileSync(path, '')
  let { size } = statSync(path)
  return line => {
    try {
      if (size > maxBytes) {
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
