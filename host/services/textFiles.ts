import type { Base } from './base.ts'
import type { Files } from './files.ts'
import type { Dialogs, TextLoad } from './types.ts'

/** Asks for a file's name, and answers unless it is cancelled. */
type AskName = (start: string, answer: (name: string) => void) => void

/** File ending of the first pattern, as ".tab". */
export const endingOf = ([pattern = '']: readonly string[]) => /\.\w+$/.exec(pattern)?.[0] ?? ''

/** The save dialog, from a device's ways to ask for a name and to hand a text out. The text also stays on the device. */
export const saveDialog =
  (
    { calls }: Base,
    files: Files,
    ask: AskName,
    write: (name: string, text: string) => void,
  ): Dialogs['saveToFile'] =>
  (textOf, patterns, done, obj, start = '') => {
    const ending = endingOf(patterns)
    const save = (typed: string) => {
      const name = typed.endsWith(ending) ? typed : typed + ending
      const text = textOf.call(obj, name)
      if (!text) return
      files.keepText(name, text)
      write(name, text)
      done.call(obj, name)
    }
    ask(start, name => calls.later('a dialog', save, obj, name))
  }

/** Whether an open dialog with these patterns asks for a picture; otherwise it asks for a text. */
export const wantsPicture = (patterns: readonly string[]) =>
  patterns.some(pattern => /\.(jpe?g|png)$/i.test(pattern))

export function loadFileText({ calls }: Base, files: Files, name: string): TextLoad {
  const file = files.find(name)
  const load: TextLoad = { getText: () => new TextDecoder().decode(file?.bytes) }
  calls.post(() => calls.run(`the end of loading "${name}"`, file ? load.onLoad : load.onError, load))
  return load
}
