/** Debug lines, and reports of errors and unexpected states. Nothing in the log leaves the device. */
export class Log {
  /** The last lines, oldest first. */
  readonly lines: string[] = []
  readonly traps: string[] = []
  /** Uncaught errors of callbacks. */
  readonly errors: unknown[] = []
  /** Called for each uncaught error; the host keeps its text. */
  onError: (text: string) => void = () => {}

  /** `echo` shows the lines to a developer as well. */
  constructor(readonly echo: ((text: string) => void) | null = null) {}

  write(text: string) {
    keep(this.lines, String(text), 500)
    this.echo?.(text)
  }

  /** Reports an unexpected state, with the place in the code that it came from. */
  trap(text = '') {
    const place = new Error(text).stack?.split('\n').find((line, i) => i > 1 && !line.includes('/services/'))
    keep(this.traps, text, 100)
    this.write(`trap: ${text}${place ? ` (${place.trim()})` : ''}`)
  }

  /** Reports an error that a callback did not catch. */
  error(error: unknown, where: string) {
    const text = error instanceof Error ? (error.stack ?? String(error)) : String(error)
    keep(this.errors, error, 100)
    this.write(`error in ${where}: ${text}`)
    this.onError(text)
  }
}

function keep<T>(list: T[], entry: T, max: number) {
  list.push(entry)
  if (list.length > max) list.shift()
}
