import type { Base } from './base.ts'
import type { Dialogs } from './types.ts'

/** Asks for a file's name, and answers unless it is cancelled. */
type AskName = (start: string, answer: (name: string) => void) => void

/** The save dialog, from a device's ways to ask for a name and to write a text. */
export const saveDialog =
  ({ calls }: Base, ask: AskName, write: (name: string, text: string) => void): Dialogs['saveToFile'] =>
  (textOf, [pattern = ''], done, obj, start = '') => {
    const ending = /\.\w+$/.exec(pattern)?.[0] ?? ''
    const save = (typed: string) => {
      const name = typed.endsWith(ending) ? typed : typed + ending
      const text = textOf.call(obj, name)
      if (!text) return
      write(name, text)
      done.call(obj, name)
    }
    ask(start, name => calls.later('a dialog', save, obj, name))
  }
