import type { Reply } from '#protocol/message.ts'
import type { people } from '#protocol/people.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataViewHub, type Events, type HubEvent } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'

/** A user's record, or only his id. */
type Shown = Reply<(typeof people)['GetShowUsers']>['users'][number]

/** The cached list is shown at once when it is longer than `ENOUGH` and younger than `FRESH` ms. */
const ENOUGH = 10
const FRESH = 5 * 60_000

interface ShowUsersTopics {
  ShowUsers: Events<'Users' | 'NTError', Shown[]>
}

/** Players whom the server recommends. */
export class dataShowUsers extends dataViewHub<ShowUsersTopics> {
  curUsers: Shown[] = []
  /** When the list was fetched, ms. */
  updateTime = 0
  readonly #db: dataStore

  constructor(readonly data: AppData) {
    super(data.page)
    this.#db = new dataStore(data.page, 'qev')
  }

  /** Fetches a new list. Until it comes, the present one is notified again, unless `renew` is set. */
  NTGetUsers(renew: 0 | 1) {
    const { page, main } = this.data
    const age = page.tqz.now() - this.updateTime
    if (!renew && this.curUsers.length > ENOUGH && age >= 0 && age < FRESH)
      page.form.setTimeout(0, this.#notify, this)
    main.ask(
      'GetShowUsers',
      { isGetVO: 1 },
      10,
      reply => {
        if (reply?.code !== 0) {
          this.notifyHubedView('ShowUsers', 'NTError', this.curUsers)
          return
        }
        this.updateTime = page.tqz.now()
        this.curUsers = reply.users
        for (const one of reply.users) if (typeof one !== 'string') this.data.users.receive(one)
        this.resetUsers()
        this.#db.write('showUsers', { updateTime: this.updateTime, users: this.curUsers })
        this.#notify()
      },
      this,
    )
  }
  /** Not subscribed to the topic "Login": the lists ask when they are shown. Uncalled. */
  OnLogin(event: HubEvent<dataMain, 'Login'>) {
    if (event === 'LoginDone') this.NTGetUsers(0)
  }
  #notify() {
    this.notifyHubedView('ShowUsers', 'Users', this.curUsers)
  }

  /** Shuffles the list. */
  resetUsers() {
    const { curUsers } = this
    const { random } = this.data.page.tqz
    for (let last = curUsers.length - 1; last > 0; last--) {
      const other = Math.floor(random() * (last + 1))
      ;[curUsers[last], curUsers[other]] = [curUsers[other]!, curUsers[last]!]
    }
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    dataShowUsers: dataShowUsers
  }
}
export const atStart = dataObject('dataShowUsers', {
  after: ['offlineGame'],
  create: data => new dataShowUsers(data),
})
