import type { news } from '#protocol/chat.ts'
import { CODE } from '#protocol/message.ts'
import type { Hall } from '../hall.ts'
import { refuse, wrongField } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { randomName } from '../secrets.ts'

/** Bulletins: everybody reads them, administrators write them. */
export function bulletins(hall: Hall): Handlers<typeof news> {
  const { bulletins } = hall.store
  const isAdmin = (id: string) => hall.settings.admins.includes(id)
  const adminOnly = (id: string) => isAdmin(id) || refuse(CODE.unauthorized, 'foreign')

  return {
    GetBulletins(_, { player }) {
      const list = bulletins.list(1)
      return {
        bulletin: { time: list[0]?.time ?? 0, list, ...(isAdmin(player) && { edList: bulletins.list(0) }) },
      }
    },

    NewBulletin({ title, pic, url }, { player }) {
      adminOnly(player)
      if (url !== '' && !/^https?:\/\/\S+$/.test(url)) wrongField()
      bulletins.add({ id: randomName(12), title, pic, url, time: hall.store.tick() })
    },

    PublishBulletin({ infoId }, { player }) {
      adminOnly(player)
      bulletins.publish(infoId, hall.store.tick())
    },

    DelBulletin({ infoId }, { player }) {
      adminOnly(player)
      bulletins.delete(infoId)
    },
  }
}
