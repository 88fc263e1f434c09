import type { UserRecord } from '#protocol/records.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import type { dataUsers } from './dataUsers.ts'

/**
 * Bits of `relation`. LIKE: the player follows the user. FANS: the user follows him. BLOCK: he has blocked the user.
 */
export const RELATION = { LIKE: 1, FANS: 2, FRIENDS: 3, BLOCK: 4 } as const

/** The stored fields of a user. Scripts use them to register a player who has no account. */
export type UserVO = Pick<UserRecord, 'userId'> & Partial<UserRecord> & { updateTime?: number }

interface UserInfoTopics {
  /** "Update" when the record has changed; "NTError" and "CantFind" when a refresh has failed. */
  Item: Events<'Update' | 'Found' | 'CantFind' | 'NTError' | 'FBBdy', dataUserInfo>
}

/** A user. All who ask for the same user get the same object. */
export class dataUserInfo extends dataViewHub<UserInfoTopics> {
  readonly data: AppData
  readonly appEnv: AppEnv
  userId: string
  /** The user's id until his name is known. */
  userName: string
  /** Name of a picture on the server, or a whole address. */
  photo = ''
  /** "F" for a woman; anything else counts as a man. */
  gender = ''
  /** Year, month and day joined by "-". */
  birthday = ''
  age = 0
  zodiac = 'SCO'
  /** [latitude, longitude] */
  geoPos: [number, number] | null = null
  phoneId = ''
  facebookId = ''
  intro = ''
  /** The player's region: two letters, or "World". */
  loc = 'World'
  quorl = 0
  quickHiScore = 0
  tabDecal = 'Standard'
  activeTime = 0
  infoTime = 0
  /** When the record last came from the server; 0 if never, undefined for a player without an account. */
  updateTime: number | undefined = 0
  isUpdating: 0 | 1 = 0
  relation = 0
  /** 1 for a user who takes part in one of the player's chats. */
  inSsn: 0 | 1 = 0
  /** 1 for a user who is also the player's friend on the social platform. */
  isFBBdy: 0 | 1 = 0
  /** The last picture that could not be loaded. */
  #failedPhoto: string | null = null

  /** Without `load`, nothing but the id is known. */
  constructor(
    readonly users: dataUsers,
    userId: string,
    load: boolean,
  ) {
    super(users.page)
    this.data = users.data
    this.appEnv = users.appEnv
    this.userId = userId
    this.userName = userId
    if (load && !this.loadFmDB()) this.NTUpdate()
  }

  /** Fetches the record from the server, unless a request is under way. */
  NTUpdate() {
    if (this.isUpdating) return
    this.isUpdating = 1
    this.users.NTGetUserInfo(this)
  }
  /** The server deletes a picture when its owner takes another one. So this asks once for the new one. */
  pictureFailed() {
    if (this.photo === this.#failedPhoto || this.updateTime === undefined) return
    this.#failedPhoto = this.photo
    this.NTUpdate()
  }
  /** Takes the reply to a refresh. Without a record it only notifies the event. */
  OnNTInfo(event: keyof UserInfoTopics['Item'], vo?: UserVO | null) {
    this.isUpdating = 0
    if (!vo) {
      this.updateTime = 0
      this.notifyHubedView('Item', event, this)
      return
    }
    const isKept = this.relation > 0 || this.inSsn || this.userId === this.users.dataMain.userId
    if (this.loadFmVO({ ...vo, updateTime: this.page.tqz.now() }) && isKept) this.saveToDB()
  }

  /** Returns 0, and changes nothing, for the record of another user. */
  loadFmVO(vo: UserVO): 0 | 1 {
    if (this.userId && vo.userId !== this.userId) return 0
    const { appEnv } = this
    this.userId = vo.userId
    this.userName = vo.userName ?? this.userId
    this.photo = vo.photo ?? ''
    this.gender = vo.gender ?? ''
    this.birthday = vo.birthday ?? ''
    this.geoPos = vo.distance ?? null
    this.phoneId = vo.phoneId ?? ''
    this.facebookId = vo.facebookId ?? ''
    this.intro = vo.intro ?? ''
    this.loc = vo.loc || 'World'
    this.quorl = vo.quorl ?? 0
    this.quickHiScore = vo.quickHiScore ?? 0
    this.tabDecal = vo.tabDecal || 'Standard'
    this.activeTime = vo.activeTime ?? 0
    this.infoTime = vo.infoTime ?? 0
    this.updateTime = vo.updateTime
    this.age = appEnv.getAgeByBirthday(this.birthday)
    this.zodiac = appEnv.getZodiacByBirthday(this.birthday)
    this.notifyHubedView('Item', 'Update', this)
    return 1
  }

  saveToVO(): UserVO {
    const { userId, userName, gender, birthday, geoPos, phoneId, facebookId, activeTime, photo } = this
    const { intro, quorl, infoTime, updateTime, loc, tabDecal, quickHiScore } = this
    return {
      userId,
      userName,
      gender,
      birthday,
      ...(geoPos && { distance: geoPos }),
      phoneId,
      facebookId,
      activeTime,
      photo,
      intro,
      quorl,
      infoTime,
      updateTime,
      loc,
      tabDecal,
      quickHiScore,
    }
  }
  loadFmDB(): 0 | 1 {
    const record = this.users.db.read<UserVO>(this.userId)
    if (!record?.userId) return 0
    if (this.loadFmVO(record as UserVO)) return 1
    this.users.alertDBBroken()
    return 0
  }
  /** Returns 0, and stores nothing, until the server has confirmed the record. */
  saveToDB(): 0 | 1 {
    if (this.isUpdating || !this.updateTime) return 0
    this.users.db.write(this.userId, this.saveToVO())
    return 1
  }

  setRelation(relation: number) {
    if (relation === this.relation) return
    this.relation = relation
    if (relation > 0) this.saveToDB()
  }
  setInSsn() {
    this.inSsn = 1
    this.saveToDB()
  }
  setFBBdy(isBdy: unknown) {
    if (!isBdy || this.isFBBdy) return
    this.isFBBdy = 1
    this.notifyHubedView('Item', 'FBBdy', this)
  }
}
