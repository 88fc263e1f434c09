import type { Page } from '#host/types.ts'
import { integer, list, object } from '#protocol/check.ts'
import { move } from '#protocol/records.ts'
import type { PlayedMove } from '../moves.ts'
import { readMove } from './roundEntries.ts'

const checkSaved = object({ round: integer(0, 100_000), moves: list(move, 2000) })

/**
 * The server gets the moves of a turn-based round only with its end. From the stroke until then the device keeps them, so
 * that loading the page anew gives no second try.
 */
export class SavedStroke {
  readonly #group: string

  constructor(
    readonly page: Page,
    userId: string,
    readonly gameId: string,
  ) {
    this.#group = `${userId}Stroke`
  }

  save(round: number, moves: readonly PlayedMove[]) {
    if (moves.some(({ op }) => op === 'shootCue')) this.#write(this.page.tqz.toJSON({ round, moves }))
  }
  /** The stored moves of a round; empty when the player has not struck in it. */
  movesOf(round: number): PlayedMove[] {
    const { page } = this
    try {
      const saved = checkSaved(page.tqz.fromJSON(page.getCookie(this.#group, this.gameId)), 'stroke')
      return saved.round === round ? saved.moves.map(readMove) : []
    } catch {
      return []
    }
  }
  clear() {
    this.#write('')
  }
  #write(text: string) {
    this.page.setCookie(this.#group, this.gameId, text, 0)
  }
}
