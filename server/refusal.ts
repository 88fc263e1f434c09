import { CODE } from '#protocol/message.ts'
import type { TextName } from './texts.ts'

/** Ends a request with a code other than 0. Nothing that the request changed is stored. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    readonly text?: TextName,
    readonly fields: Record<string, unknown> = {},
  ) {
    super(`code ${code}`)
  }
}

export function refuse(code: number, text?: TextName, fields?: Record<string, unknown>): never {
  throw new Refusal(code, text, fields)
}

export const rateLimited = (): never => refuse(CODE.rateLimited, 'rateLimited')
export const invalidField = (text: TextName = 'field'): never => refuse(CODE.invalidField, text)
export const unsupported = (): never => refuse(CODE.unsupported, 'unknown')
