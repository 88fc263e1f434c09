import { dataStore } from '../store/dataStore.ts'
import type { dataIXOGameSys } from './dataIXOGameSys.ts'

/** How much of a game the player has seen. */
interface Progress {
  gameId: string
  /** The last round in which the player has watched a shot; missing when he has only cleared the game's mark. */
  round?: number
  time: number
  /** Up to this round the game is not marked as new. */
  tipround: number
}
/** 1 for each user whose invitation the player has seen. */
type Inviters = Partial<Record<string, 1 | null>>
/** Number of games that the store keeps: more than the lobby lists. */
const KEPT = 100

/** What the player has seen of his games and invitations. It stays on the device, for each player on his own. */
export class GameProgress {
  #gamePrgs = new Map<string, Progress>()
  #inviters: Inviters = {}
  #db: dataStore | null = null

  constructor(readonly lobby: dataIXOGameSys) {}

  get #inviteGroup() {
    return `${this.lobby.dataMain.userId}${this.lobby.ixoCodeName}`
  }
  /** Opens the store, once it is known who the player is. Until then everything stays in memory. */
  load() {
    const { dataMain, ixoCodeName, page } = this.lobby
    if (!dataMain.userId || this.#db) return
    this.#db = new dataStore(page, `AD${dataMain.userId}/ixo${ixoCodeName}`)
    const saved = this.#db.read<{ gamePrgs: Progress[] }>(ixoCodeName)?.gamePrgs ?? []
    this.#gamePrgs = new Map([...saved.map(one => [one.gameId, one] as const), ...this.#gamePrgs])
    const marks = page.getCookie(this.#inviteGroup, '8Ball')
    this.#inviters = page.tqz.fromJSON<Inviters>(marks) ?? {}
  }
  #save() {
    const gamePrgs = [...this.#gamePrgs.values()].sort((a, b) => b.time - a.time).slice(0, KEPT)
    this.#db?.write(this.lobby.ixoCodeName, { gamePrgs })
  }

  markGamePrg(gameId: string, round: number) {
    const time = this.lobby.page.tqz.now()
    const known = this.#gamePrgs.get(gameId)
    if (!known) this.#gamePrgs.set(gameId, { gameId, round, time, tipround: round })
    else if ((known.round ?? -1) < round) Object.assign(known, { round, time })
    else return
    this.#save()
  }
  getGamePrg(gameId: string) {
    return this.#gamePrgs.get(gameId)?.round ?? -1
  }
  saveGameTipRound(gameId: string, tipround: number) {
    const known = this.#gamePrgs.get(gameId)
    if (!known) this.#gamePrgs.set(gameId, { gameId, time: this.lobby.page.tqz.now(), tipround })
    else if (known.tipround < tipround) known.tipround = tipround
    else return
    this.#save()
  }
  getGameTipRound(gameId: string) {
    return this.#gamePrgs.get(gameId)?.tipround ?? -1
  }

  isInviterSeen(userId: string) {
    return !!this.#inviters[userId]
  }
  markInviter(userId: string, seen: 1 | null) {
    const { page } = this.lobby
    this.#inviters[userId] = seen
    page.setCookie(this.#inviteGroup, '8Ball', page.tqz.toJSON(this.#inviters), 0)
  }
}
