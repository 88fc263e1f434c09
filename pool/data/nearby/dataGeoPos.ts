import type { Callback, Page } from '#host/types.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataViewHub, type Events, type HubEvent, isGone } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'

type Position = [number, number]
type Located = ['Done', { status: 1 | -1 | -2; pos: Position | null }] | ['GPSError', object]

interface GeoTopics {
  /** "ResetGeoPos": the server has stored the position. */
  Geo: Events<
    'GPSError' | 'NTError' | 'ResetGeoPos' | 'CantReset' | 'Clearing' | 'Clear' | 'CantClear',
    dataGeoPos
  >
}

/**
 * Where the player is. Here positions are [longitude, latitude]; users' records and the server have them the other way
 * round.
 */
export class dataGeoPos extends dataViewHub<GeoTopics> {
  /** The player has allowed location access. */
  isAllowGeoPos: 0 | 1 = 0
  /** The last search for the position was refused, and has not just failed. */
  isRefused = false
  geoPos: Position | null = null
  /** When the position was found, ms. */
  geoTime = 0
  #waiting: { done: (...result: Located) => unknown; obj: object }[] = []

  constructor(readonly data: AppData) {
    super(data.page)
  }

  /** The player's own record. */
  get user() {
    return this.data.users.getUserInfo(this.data.main.userId)
  }

  /** Finds the position and tells the server. Calls made meanwhile get the same result. `noNotify`: no "GPSError". */
  resetGeoPos<T extends object>(func?: Callback<T, Located>, obj?: T, noNotify?: 0 | 1) {
    const { Location } = this.data.page.tqz
    if (!Location) {
      if (!noNotify) this.#notify('GPSError')
      if (func && obj) func.call(obj, 'GPSError', {})
      return
    }
    if (func && obj) this.#waiting.push({ done: (...result) => func.apply(obj, result), obj })
    if (Location.callback) return
    Location.callbackObj = this
    Location.callback = status => this.#located(Location, status, noNotify)
    Location.start()
  }

  #located(location: NonNullable<Page['tqz']['Location']>, status: 1 | -1 | -2, noNotify?: 0 | 1) {
    const { tqz } = this.data.page
    const { latitude, longitude } = location
    location.stop()
    location.callback = null
    this.isRefused = status === -1
    if (status === 1) {
      this.isAllowGeoPos = 1
      this.geoPos = [longitude, latitude]
      this.geoTime = tqz.now()
      // Sent before `user` may fetch an old record anew, which then has this position, too.
      this.NTResetGeoPos([latitude, longitude])
      if (this.user) this.user.geoPos = [latitude, longitude]
    } else {
      if (status === -1) {
        this.isAllowGeoPos = 0
        this.NTResetGeoPos()
      }
      if (!noNotify) this.#notify('GPSError')
    }
    this.save()
    const waiting = this.#waiting
    this.#waiting = []
    for (const { done, obj } of waiting) if (!isGone(obj)) done('Done', { status, pos: this.geoPos })
  }

  /** Tells the server [latitude, longitude], or that the position is unknown. */
  NTResetGeoPos(geopos?: Position) {
    this.data.main.ask(
      'ResetGeoPos',
      { geopos },
      15,
      reply => this.#notify(reply && (reply.code === 0 ? 'ResetGeoPos' : 'CantReset')),
      this,
    )
  }
  /** Makes the server forget where the player is. */
  clearGeoPos() {
    this.notifyHubedView('Geo', 'Clearing', this)
    this.data.main.ask(
      'ClearGeoPos',
      {},
      10,
      reply => {
        if (reply?.code === 0 && this.user) this.user.geoPos = null
        this.#notify(reply && (reply.code === 0 ? 'Clear' : 'CantClear'))
      },
      this,
    )
  }
  #notify(event: keyof GeoTopics['Geo'] | null) {
    this.notifyHubedView('Geo', event ?? 'NTError', this)
  }

  get #db() {
    const { main, page } = this.data
    return main.userId ? new dataStore(page, `QEV${main.userId}`) : null
  }
  save() {
    const { isAllowGeoPos, geoPos, geoTime } = this
    this.#db?.write('GeoPos', { isAllowGeoPos, geoPos, geoTime })
  }
  /** Reads the saved position. If the player has allowed it, looks for the present one, and reports no error. */
  load() {
    const saved = this.#db?.read<dataGeoPos>('GeoPos')
    if (!saved) return
    this.isAllowGeoPos = saved.isAllowGeoPos ? 1 : 0
    this.geoPos = saved.geoPos ?? null
    this.geoTime = Math.max(saved.geoTime ?? 0, 0)
    if (this.isAllowGeoPos) this.resetGeoPos(undefined, undefined, 1)
  }
  /** Not subscribed to the topic "Login": only a search locates the player. Uncalled. */
  OnLogin(event: HubEvent<dataMain, 'Login'>) {
    if (event === 'LoginDone') this.load()
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    geo: dataGeoPos
  }
}
export const atStart = dataObject('geo', {
  after: ['dailySignGifts'],
  create: data => new dataGeoPos(data),
})
