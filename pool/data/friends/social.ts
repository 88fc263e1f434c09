import { RELATION } from '../users/dataUserInfo.ts'
import type { dataBdys } from './dataBdys.ts'

/** Friends of the player on the social platform who play here, too: he follows them, and they him. */
export class SocialFriends {
  /** User ids by the ids on the social platform. */
  #table: Partial<Record<string, string>> = {}
  #isChecked = false

  constructor(readonly bdys: dataBdys) {}

  /** Looks for friends on the platform, once per page, as soon as the player is logged in there. */
  check() {
    const { page, db } = this.bdys
    const { platform } = page.CHANNEL
    if (this.#isChecked || !platform?.isLogined?.()) return
    this.#isChecked = true
    this.#table = db?.read<Record<string, string>>('fbusers') ?? {}
    platform.getFriends?.(json => {
      const friends = (json && page.tqz.fromJSON<{ id: string }[]>(json)) || []
      if (Array.isArray(friends)) this.#find(friends.map(({ id }) => String(id)))
    })
  }

  #find(ids: readonly string[]) {
    const { dataMain, db } = this.bdys
    const table = this.#table
    const fbIds = ids.filter(id => !table[id])
    if (!fbIds.length) {
      this.#befriend(ids)
      return
    }
    dataMain.ask(
      'FindFBUser',
      { fbIds },
      5,
      reply => {
        if (reply?.code !== 0) return
        for (const { fbId, userId } of reply.users) table[fbId] = userId
        db?.write('fbusers', table)
        this.#befriend(ids)
      },
      this,
    )
  }

  /** Asks the server to make these users the player's friends. The lists change when its log has that. */
  #befriend(ids: readonly string[]) {
    const { dataMain, dataUsers } = this.bdys
    const known = ids.flatMap(id => dataUsers.getUserInfo(this.#table[id]) ?? [])
    const users = known.filter(({ relation }) => relation !== RELATION.FRIENDS).map(({ userId }) => userId)
    for (const userInfo of known) userInfo.setFBBdy(1)
    if (users.length) dataMain.ask('AddFBBdys', { users }, 5, () => {}, this)
  }
}
