import type { AlbumPhoto, Medals, Profile } from '#protocol/records.ts'
import type { UserMessages } from '#protocol/user.ts'
import type { Success } from '../../nt/messages.ts'
import type { AppEnv } from '../../ui/app/app_env.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'
import type { dataMain } from '../session/dataMain.ts'
import { dataStore } from '../store/dataStore.ts'

type ProfileVO = Partial<Profile> & Pick<Profile, 'userId'> & { updateTime?: number }

/** Fields that a player may change in his own profile before the server has stored them. */
const TEXTS = [
  'hobby',
  'intro',
  'curResidence',
  'school',
  'company',
  'occupation',
  'birthplace',
  'playPlace',
  'maritalStatus',
] as const

/** "AddPhotoDone" and "CantSet" come from `dataEditUserInfo`. */
type ProfileEvent = 'Update' | 'Found' | 'CantFind' | 'NTError' | 'AddPhotoDone' | 'CantSet'

export interface UserDetailsTopics {
  Item: Events<ProfileEvent, dataUserDetails> & {
    /** The user's games and invitations. */
    IXOInfoDone: Success<UserMessages['GetUserIXOInfo']>
    /** The pictures of his notes. */
    NotePic: Success<UserMessages['GetUserPic4Note']>['pic']
  }
}

/**
 * The whole profile of a user. Each screen makes its own; the player's own is shared, as `userDetail` of the session,
 * and stored.
 */
export class dataUserDetails extends dataViewHub<UserDetailsTopics> {
  readonly appEnv: AppEnv
  readonly dataMain: dataMain
  userName: string
  photo = ''
  gender = ''
  birthday = ''
  age = 0
  zodiac = 'SCO'
  albumPhotos: AlbumPhoto[] = []
  medals: Medals = {}
  /** Decals that the player has not seen yet. */
  newMarks: string[] = []
  hobby = ''
  intro = ''
  curResidence = ''
  school = ''
  company = ''
  occupation = ''
  birthplace = ''
  playPlace = ''
  maritalStatus = ''
  activeTime = 0
  infoTime = 0
  updateTime = 0
  isUpdating: 0 | 1 = 0
  readonly #db: dataStore | null = null

  /** `load` reads the stored profile, which only the player's own has. */
  constructor(
    readonly data: AppData,
    readonly userId: string,
    load?: boolean | 0 | 1,
  ) {
    super(data.page)
    this.appEnv = data.appEnv
    this.dataMain = data.main
    this.userName = userId
    if (!load) return
    this.#db = new dataStore(this.page, 'QEVUserDetails')
    if (!this.loadFmDB()) this.NTUpdate()
  }

  /** Fetches the profile from the server, unless a request is under way. */
  NTUpdate() {
    if (this.isUpdating) return
    this.isUpdating = 1
    this.dataMain.ask(
      'GetUserInfo',
      { targetId: this.userId },
      10,
      reply => {
        if (!reply) this.OnNTInfo('NTError')
        else if (reply.code === 0) this.OnNTInfo('Found', reply)
        else this.OnNTInfo('CantFind')
      },
      this,
    )
  }
  /** Fetches the user's running games and invitations. */
  NTGetUserIXOInfo() {
    this.dataMain.ask(
      'GetUserIXOInfo',
      { targetId: this.userId, ixo: 'Pool' },
      10,
      reply => {
        if (!reply) this.notifyHubedView('Item', 'NTError', this)
        else if (reply.code === 0) this.notifyHubedView('Item', 'IXOInfoDone', reply)
      },
      this,
    )
  }
  NTGetUserPic4Note() {
    this.dataMain.ask(
      'GetUserPic4Note',
      { targetId: this.userId },
      20,
      reply => {
        if (!reply) this.notifyHubedView('Item', 'NTError', this)
        else if (reply.code === 0) this.notifyHubedView('Item', 'NotePic', reply.pic)
      },
      this,
    )
  }

  /** Takes the reply to a request. Without a record it only notifies the event. */
  OnNTInfo(event: ProfileEvent, vo?: ProfileVO | null) {
    this.isUpdating = 0
    if (!vo) {
      this.notifyHubedView('Item', event, this)
      return
    }
    if (vo.userId !== this.userId) return
    this.loadFmVO({ ...vo, updateTime: this.page.tqz.now() })
    if (this.userId === this.dataMain.userId) this.saveToDB()
  }

  loadFmVO(vo: ProfileVO) {
    this.userName = vo.userName ?? this.userId
    this.photo = vo.photo ?? ''
    this.gender = vo.gender ?? ''
    this.birthday = vo.birthday ?? ''
    this.age = this.appEnv.getAgeByBirthday(this.birthday)
    this.zodiac = this.appEnv.getZodiacByBirthday(this.birthday)
    this.albumPhotos = vo.albumPhotos ?? []
    this.medals = vo.medals ?? {}
    this.newMarks = vo.newMarks ?? []
    for (const name of TEXTS) this[name] = vo[name] ?? ''
    this.activeTime = vo.activeTime ?? 0
    this.infoTime = vo.infoTime ?? 0
    this.updateTime = vo.updateTime ?? 0
    this.notifyHubedView('Item', 'Update', this)
  }
  saveToVO(): ProfileVO {
    const { userId, userName, gender, birthday, activeTime, photo, infoTime, updateTime } = this
    const { albumPhotos, newMarks, medals } = this
    const texts = Object.fromEntries(TEXTS.map(name => [name, this[name]]))
    const person = { userId, userName, gender, birthday, activeTime, photo, infoTime, updateTime }
    return { ...person, albumPhotos, ...texts, newMarks, medals }
  }

  loadFmDB(): 0 | 1 {
    const record = this.#db?.read<ProfileVO>(this.userId)
    if (record?.userId !== this.userId) return 0
    this.loadFmVO(record as ProfileVO)
    return 1
  }
  /** Returns 0, and stores nothing, for another user's profile and while one is being fetched. */
  saveToDB(): 0 | 1 {
    if (!this.#db || this.isUpdating) return 0
    this.#db.write(this.userId, this.saveToVO())
    return 1
  }
}
