/*
 * Serves the bulletin list to every player and lets the ids in settings.admins add, publish and
 * delete entries, each of these requests checking the sender before it touches the store.
 */
import type { news } from '#protocol/chat.ts'
import { CODE } from '#protocol/message.ts'
import type { ServerContext } from '../context.ts'
import { invalidField, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { randomName } from '../secrets.ts'

/** Bulletins: everybody reads them, administrators write them. */
export function bulletins(context: ServerContext): Handlers<typeof news> {
  const { bulletins } = context.store
  const isAdmin = (id: string) => context.settings.admins.includes(id)
  const adminOnly = (id: string) => isAdmin(id) || refuse(CODE.unauthorized, 'unauthorized')

  return {
    GetBulletins(_, { player }) {
      // The time is that of the first entry, or 0 for an empty list. Administrators also get
      // list(0) as edList; for others the field is absent.
      const list = bulletins.list(1)
      return {
        bulletin: { time: list[0]?.time ?? 0, list, ...(isAdmin(player) && { edList: bulletins.list(0) }) },
      }
    },

    NewBulletin({ title, pic, url }, { player }) {
      adminOnly(player)
      // A full URL, or the name of a page in the server's news folder.
      if (!/^(https?:\/\/\S+|([\w-]+\/)*[\w-]+(\.\w+)?)?$/.test(url)) invalidField()
      bulletins.add({ id: randomName(12), title, pic, url, time: context.store.uniqueTime() })
    },

    PublishBulletin({ infoId }, { player }) {
      adminOnly(player)
      bulletins.publish(infoId, context.store.uniqueTime())
    },

    DelBulletin({ infoId }, { player }) {
      adminOnly(player)
      bulletins.delete(infoId)
    },
  }
}
