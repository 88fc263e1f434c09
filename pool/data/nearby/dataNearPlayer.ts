import type { AppData } from '../../ui/app/data.ts'
import type { HubEvent } from '../hub/data_viewhub.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import type { dataUserInfo } from '../users/dataUserInfo.ts'
import type { dataGeoPos } from './dataGeoPos.ts'

interface NearTopics {
  /** "Find" and "FindMore" carry the users of the new page. */
  Near: Events<'Finding' | 'NoMore' | 'CantFind' | 'GPSError' | 'NTError' | 'CantReset', dataNearPlayer> &
    Events<'Clearing' | 'Clear' | 'CantClear', dataNearPlayer> &
    Events<'Find' | 'FindMore', dataUserInfo[]>
}

/** Nearby players, page by page; each screen has its own search. */
export class dataNearPlayer extends dataViewHub<NearTopics> {
  list: dataUserInfo[] = []
  /** "A" everybody, "M" men, "F" women. */
  gender: 'A' | 'M' | 'F' = 'A'
  /** Players a page. */
  readonly count = 10
  noMore = false
  /** 1 while a page is being fetched. */
  finding: 0 | 1 = 0
  /** The next page, from 0. */
  #page = 0
  /** True while this search waits for the player's position, or for its removal. */
  #listens = false
  /** Identifies the present search: pages of an earlier one are dropped. */
  #search = {}

  constructor(readonly data: AppData) {
    super(data.page)
  }

  /** Begins a new search from where the player is now. */
  findNearPlayer() {
    this.#page = 0
    this.list = []
    this.noMore = false
    this.finding = 0
    this.#search = {}
    this.#listen()
    this.data.geo.resetGeoPos()
  }
  /** Makes the server forget where the player is. Uncalled. */
  clearGeoPos() {
    this.#listen()
    this.data.geo.clearGeoPos()
  }
  #listen() {
    if (!this.#listens) this.data.geo.addHubView('Geo', this)
    this.#listens = true
  }
  findNearPlayerMore() {
    if (this.noMore) this.notifyHubedView('Near', 'NoMore', this)
    else if (!this.data.geo.user?.geoPos) this.findNearPlayer()
    else this.#find('FindMore')
  }

  /** Handles the result of locating the player. */
  OnDataHubNotify(event: HubEvent<dataGeoPos, 'Geo'>) {
    if (event !== 'Clearing') {
      this.#listens = false
      this.data.geo.removeHubView('Geo', this)
    }
    if (event === 'ResetGeoPos') this.#find('Find')
    else this.notifyHubedView('Near', event, this)
    const { isRefused, user } = this.data.geo
    // A player who does not allow location access searches from where he was last.
    if (event === 'GPSError' && isRefused && user?.geoPos) this.#find('Find')
  }

  #find(event: 'Find' | 'FindMore') {
    if (this.finding) return
    const { main, users, geo } = this.data
    const search = this.#search
    this.finding = 1
    this.notifyHubedView('Near', 'Finding', this)
    main.ask(
      'FindNearPlayer',
      { geoPos: geo.user?.geoPos ?? undefined, gender: this.gender, page: this.#page, count: this.count },
      20,
      reply => {
        if (search !== this.#search) return
        this.finding = 0
        if (reply?.code !== 0) {
          this.notifyHubedView('Near', reply ? 'CantFind' : 'NTError', this)
          return
        }
        this.#page++
        const found = reply.list.map(({ userId, distance }) => {
          const user = users.getUserInfo(userId)
          user.geoPos = distance
          return user
        })
        this.list.push(...found)
        this.noMore = found.length < this.count
        this.notifyHubedView('Near', event, found)
        if (this.noMore) this.notifyHubedView('Near', 'NoMore', this)
      },
      this,
    )
  }
}
