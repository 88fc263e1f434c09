import type { Page } from '#host/types.ts'
import { storyKey } from '#pool/data/story/place.ts'
import { errorOf } from '../rules/roundCheck.ts'
import { checkPosition, type Position } from './position.ts'

const GROUP = 'QEVSaved'

/** Checks a saved position; null for a damaged one. */
export const asPosition = (saved: unknown) =>
  errorOf(checkPosition, saved) ? null : checkPosition(saved, '')

/** The stored positions of a stage: without `round` the one to resume, with it the one before that shot, for undos. */
export class Saves {
  constructor(
    private readonly page: Page,
    private readonly codeName: string,
  ) {}

  #key(round?: number) {
    return storyKey(this.page, round === undefined ? this.codeName : `${this.codeName}_${round}`)
  }
  read(round?: number): Position | null {
    const { page } = this
    return asPosition(page.tqz.fromJSON(page.getCookie(GROUP, this.#key(round))))
  }
  /** Stores a position; null deletes the stored one. */
  write(position: Position | null, round?: number) {
    const { page } = this
    page.setCookie(GROUP, this.#key(round), position ? page.tqz.toJSON(position) : '', 0)
  }
}
