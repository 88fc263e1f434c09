import { type account, birthday, gender, userName } from '#protocol/account.ts'
import { type Check, integer, list, object, optional, text, userText } from '#protocol/check.ts'
import { albumPhoto } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { awardHighestStep, hasDecal } from '../medals.ts'
import type { Passwords } from '../passwords.ts'
import { invalidField, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { GIFT, giveOnce } from '../rewards.ts'
import { md5 } from '../secrets.ts'
import type { User } from '../store/users.ts'
import { playerOf } from '../tokens.ts'
import { discardPictures } from '../upload/removal.ts'
import { positionOf } from '../views.ts'
import { giveDaily } from './daily.ts'

const builtIn = /^(5|avt\/user([1-9]|10)?)$/
const line = userText(20)

/** The parts of his profile that a player can change. Other keys are dropped. */
const editable = object({
  userName: optional(userName),
  gender: optional(gender),
  birthday: optional(birthday),
  intro: optional(line),
  hobby: optional(line),
  curResidence: optional(line),
  albumPhotos: optional(list(albumPhoto, 23)),
  tabDecal: optional(text(20)),
  quickHiScore: optional(integer(0, 10_000_000)),
  /** Seconds left at the end of a quick challenge. They can earn a medal, and are not stored. */
  quickTime: optional(integer(0, 600)),
  photo: optional(text(100)),
  deviceType: optional(text(200)),
  deviceId: optional(text(200)),
})

export function accounts(context: ServerContext, passwords: Passwords): Handlers<typeof account> {
  const { users, files, bulletins } = context.store
  const self = (id: string) => users.getOrThrow(id)

  /** Checks a player's avatar: it must be a built-in picture, or one that he has uploaded. */
  function ownPhoto(id: string, photo: string): string {
    if (builtIn.test(photo)) return photo
    if (!/^(avt|wal)\//.test(photo) || !files.isOf(photo, id)) invalidField()
    files.use(photo)
    return photo
  }

  function setInfo(id: string, fields: Partial<User>) {
    const { photo, album } = self(id)
    users.change(id, { ...fields, infoTime: context.store.uniqueTime() })
    if (fields.photo !== undefined || fields.album)
      discardPictures(context, id, [photo, ...album.map(({ url }) => url)])
  }

  return {
    Login({ userId, token, clientInfo, touchs }, link) {
      const user = playerOf(context, userId, token, clientInfo?.openUDID)
      context.bindLink(link, user.id, token, clientInfo === undefined)
      if (!clientInfo) return
      const now = Math.floor(context.now())
      const all = [...user.touchs, ...touchs.filter(name => /^\w{1,40}$/.test(name))]
      const names = [...new Set(all)].slice(0, 100)
      const { language: lang, deviceType, deviceId } = clientInfo
      users.change(user.id, { activeTime: now, lang, deviceType, deviceId, touchs: names })
      for (const unit of ['IXOPool', 'Gift', 'DailySign'] as const)
        context.push(user.id, { unit, msg: 'Update' })
      giveDaily(context, user.id)
      const [newest] = bulletins.list(1)
      const distance = positionOf(user)
      return {
        tabDecal: user.decal,
        ...(distance && { distance }),
        ...(user.region && { addr: user.region }),
        inviteCode: user.id,
        inviteUserNum: users.invitedBy(user.id),
        inviteUserNum2: 0,
        bulletinTime: newest?.time ?? 0,
        bulletinHint: newest?.title ?? '',
        touchs: names,
      }
    },

    Logout(_, { player }) {
      users.change(player, { token: null })
      context.kick(player)
    },

    GetHotSvnList: () => {},

    CheckLogin({ userId }, { ip }) {
      return passwords.find(userId, ip) ? passwords.tag(userId, ip) : refuse(-3, 'noUser')
    },

    async CheckLogin2({ loginId, tagTime, pswdMD5 }, link) {
      const user = passwords.find(loginId, link.ip)
      if (!user) refuse(-2)
      await passwords.requireValid(
        user,
        link.ip,
        -2,
        () => tagTime === user.tagTime && passwords.verify(user, pswdMD5, link),
      )
      return { userId: user.id }
    },

    async GuestReg({ userName, gender, birthday, pswdMD5, inviteCode }, link) {
      const { player, token } = link
      const requireSame = () => {
        const user = self(player)
        const answer = md5(user.tag + user.tagTime + pswdMD5)
        return passwords.requireValid(user, link.ip, -6, () => passwords.verify(user, answer, link))
      }
      if (self(player).hash) return requireSame()
      const hashed = await passwords.hash(pswdMD5, link)
      // While the hash was computed, the login may have ended, or another request may have set a password.
      if (link.token !== token) refuse(-91, 'unauthorized')
      if (self(player).hash) return requireSame()
      context.transaction(() => {
        const invitedBy = inviteCode !== player && users.get(inviteCode)?.bot === 0 ? inviteCode : null
        setInfo(player, { ...hashed, guest: 0, name: userName, gender, birthday, invitedBy })
        giveOnce(context, player, GIFT.registered)
      })
    },

    FillUserinfo({ info }, { player }) {
      const { userName: name, gender, birthday } = checkWithMessage(editable, info, 'name')
      if (name === undefined) invalidField('name')
      setInfo(player, { name, ...(gender && { gender }), ...(birthday !== undefined && { birthday }) })
      return { userId: player }
    },

    EditUserinfo({ info }, { player }) {
      const user = self(player)
      const { userName, albumPhotos, tabDecal, quickHiScore, quickTime, photo, curResidence, ...plain } =
        editable(info, 'info')
      const changed: Partial<User> = { ...plain }
      if (userName !== undefined) changed.name = userName
      if (curResidence !== undefined) changed.residence = curResidence
      if (photo !== undefined) changed.photo = ownPhoto(player, photo)
      if (albumPhotos) {
        if (new Set(albumPhotos.map(({ id }) => id)).size < albumPhotos.length) invalidField()
        for (const { url } of albumPhotos) {
          if (url.startsWith('wav/') || !files.isOf(url, player)) invalidField()
          files.use(url)
        }
        changed.album = albumPhotos
      }
      if (tabDecal !== undefined) changed.decal = hasDecal(user, tabDecal) ? tabDecal : invalidField()
      if (quickHiScore !== undefined && quickHiScore > user.quickHi) {
        changed.quickHi = quickHiScore
        awardHighestStep(context, player, 'timeMaster', [600, 1000, 1200], quickHiScore)
      }
      if (quickTime) awardHighestStep(context, player, 'fastMaster', [30, 45, 60], quickTime)
      setInfo(player, changed)
    },

    SetPhoto({ photo }, { player }) {
      setInfo(player, { photo: ownPhoto(player, photo) })
    },

    ClearNewMarks(_, { player }) {
      users.change(player, { marks: [] })
    },

    GetPushOpts: (_, { player }) => ({ opts: pushOptions(self(player)) }),

    SetPushOpts({ opts }, { player }) {
      const known = Object.keys(noOptions).filter(key => opts[key] !== undefined)
      for (const key of known) (key === 'RestTime' ? text(40) : muted)(opts[key], `opts.${key}`)
      const saved = { ...self(player).opts, ...Object.fromEntries(known.map(key => [key, opts[key]])) }
      return { opts: pushOptions(users.change(player, { opts: saved })) }
    },

    BindFacebook: () => refuse(-5),
  }
}

const muted = integer(0, 1)
const noOptions = { Chat: 0, Invite: 0, Feed: 0, Like: 0, Sound: 0, Vibration: 0, RestTime: '' }
const pushOptions = (user: Readonly<User>) => ({ ...noOptions, ...user.opts })

/** Checks a record, and refuses it with a message for the player. */
function checkWithMessage<T>(check: Check<T>, value: unknown, refusal: 'name'): T {
  try {
    return check(value, 'info')
  } catch {
    return invalidField(refusal)
  }
}
