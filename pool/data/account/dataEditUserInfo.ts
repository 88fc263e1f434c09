import type { Callback, TQZFileObjImage } from '#host/types.ts'
import type { Profile, UserRecord } from '#protocol/records.ts'
import { PORTRAIT_SIZES } from '../../nt/nt_tcpimage.ts'
import type { UploadReport } from '../../nt/nt_upload.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataUserDetails } from '../users/dataUserDetails.ts'
import type { dataUserInfo } from '../users/dataUserInfo.ts'

/** The fields that a player may edit. */
export type ProfileChange = Partial<
  Pick<Profile, 'userName' | 'gender' | 'birthday' | 'intro' | 'hobby' | 'curResidence' | 'albumPhotos'> &
    Pick<UserRecord, 'tabDecal' | 'quickHiScore'> & {
      photo: string
      deviceType: string
      deviceId: string
      quickTime: number
    }
>
/** "Done": the server has stored the change, and the local records have it. `isRefused`: the server has refused it. */
type Outcome = [result: 'Done' | 'NTError', isRefused?: boolean]
type Stored<T> = Callback<T, Outcome>
type Then = (...outcome: Outcome) => unknown

/** Fields that the player's `dataUserInfo` has, too. */
const SHARED = ['userName', 'photo', 'birthday', 'intro'] as const

/**
 * Changes the player's own profile. Each operation reports its result to its callback and to the topic "Item" of
 * `myUserInfo`: "Update", "AddPhotoDone", "CantSet" when the server refuses, "NTError". "Update" also reports changes
 * from elsewhere, so a screen that waits for an operation should use the callback.
 */
class dataEditUserInfo {
  /** The player's profile; none before the first login of this device. */
  myUserInfo: dataUserDetails | null = null
  user: dataUserInfo | null = null
  /** The picture for the next upload; `idx` is its slot in the album. */
  picObj: (TQZFileObjImage & { idx?: number }) | null = null

  constructor(readonly data: AppData) {
    const { main } = data
    this.#refreshRecords()
    main.addHubView('Login', this, event => {
      if (event !== 'LoginDone') return
      this.#refreshRecords()
      // An account that is new on this device has no stored profile, and asking before the login has failed.
      if (!this.myUserInfo?.updateTime) this.myUserInfo?.NTUpdate()
    })
    main.setMsgUnit('UserInfo', this.NT_OnUserInfoMsg, this)
  }

  #refreshRecords() {
    const { main, users } = this.data
    if (!main.userId) return
    if (main.userDetail?.userId !== main.userId)
      main.userDetail = new dataUserDetails(this.data, main.userId, 1)
    this.myUserInfo = main.userDetail
    this.user = users.getUserInfo(main.userId)
  }
  /** The profile has changed on the server. */
  NT_OnUserInfoMsg() {
    this.#refreshRecords()
    this.myUserInfo?.NTUpdate()
    this.user?.NTUpdate()
  }

  /** Stores changes. What the caller has written into `myUserInfo` already is undone when that fails. */
  NTSetUserInfo<T extends object>(info: ProfileChange, func?: Stored<T>, obj?: T) {
    this.#store(info, 'Update', thenOf(func, obj))
  }
  /** Makes a built-in picture the avatar. */
  NTSetAvatar<T extends object>(name: string, func?: Stored<T>, obj?: T) {
    this.#setPhoto(name, thenOf(func, obj))
  }
  /** Makes a stored picture the avatar. */
  NTSetUserAlbumPhoto<T extends object>(_: 'ResizeDone', name: string, func?: Stored<T>, obj?: T) {
    this.#setPhoto(name, thenOf(func, obj))
  }
  /** Uploads `picObj` and makes it the avatar. */
  NTSetUserPhoto<T extends object>(func?: Stored<T>, obj?: T) {
    const then = thenOf(func, obj)
    this.#upload('avt', then, name => this.#setPhoto(name, then))
  }
  /** Uploads `picObj` into its slot of the album. */
  NTPostUserPhotoAlbum<T extends object>(func?: Stored<T>, obj?: T) {
    const then = thenOf(func, obj)
    const id = this.picObj?.idx ?? 0
    this.#upload('wal', then, url => {
      const others = (this.myUserInfo?.albumPhotos ?? []).filter(photo => photo.id !== id)
      this.#store({ albumPhotos: [...others, { url, id }] }, 'AddPhotoDone', then)
    })
  }

  #upload(kind: 'avt' | 'wal', then: Then, stored: (name: string) => void) {
    const { picObj, myUserInfo, data } = this
    if (!picObj || !myUserInfo) {
      this.#rollBack('NTError', then)
      return
    }
    const func = (...[result, name]: UploadReport) => {
      if (result === 'ResizeDone') stored(name)
      else if (result === 'NTError') this.#rollBack('NTError', then)
    }
    const upload = { func, funcObj: this, kind, sizes: PORTRAIT_SIZES } as const
    data.tcpImage.sendImage(Object.assign(picObj, upload))
  }

  #setPhoto(photo: string, then: Then) {
    this.data.main.ask(
      'SetPhoto',
      { photo },
      10,
      reply => {
        if (reply?.code === 0) this.#accept({ photo }, 'Update', then)
        else this.#rollBack('NTError', then, !!reply)
      },
      this,
    )
  }
  #store(info: ProfileChange, event: 'Update' | 'AddPhotoDone', then: Then) {
    this.data.main.ask(
      'EditUserinfo',
      { info },
      10,
      reply => {
        if (reply?.code === 0) this.#accept(info, event, then)
        else this.#rollBack(reply ? 'CantSet' : 'NTError', then)
      },
      this,
    )
  }

  /** The server has stored the change: applies it to both local records. */
  #accept(info: ProfileChange, event: 'Update' | 'AddPhotoDone', then: Then) {
    const { myUserInfo, user } = this
    if (myUserInfo) {
      silently(myUserInfo, () => myUserInfo.loadFmVO({ ...myUserInfo.saveToVO(), ...info }))
      myUserInfo.OnNTInfo(event)
      myUserInfo.saveToDB()
    }
    const shared = Object.fromEntries(SHARED.filter(key => key in info).map(key => [key, info[key]]))
    if (user && Object.keys(shared).length) {
      user.loadFmVO({ ...user.saveToVO(), ...shared })
      user.saveToDB()
    }
    then('Done')
  }
  /** The change has failed: restores the profile that was stored last. */
  #rollBack(event: 'CantSet' | 'NTError', then: Then, isRefused = event === 'CantSet') {
    const { myUserInfo } = this
    if (myUserInfo) {
      let isStored: 0 | 1 = 0
      silently(myUserInfo, () => {
        isStored = myUserInfo.loadFmDB()
      })
      myUserInfo.OnNTInfo(event)
      if (!isStored) myUserInfo.NTUpdate()
    }
    then('NTError', isRefused)
  }
}

const thenOf =
  <T extends object>(func?: Stored<T>, obj?: T): Then =>
  (...outcome) =>
    func && obj && func.call(obj, ...outcome)

/** Changes the profile without an "Update", which screens would take for success. */
function silently(user: dataUserDetails, change: () => unknown) {
  user.holdHubViewNotify()
  change()
  user.resumeHubViewNotify()
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    editUserInfo: dataEditUserInfo
  }
}
export const atStart = dataObject('editUserInfo', {
  after: ['ixos'],
  create: data => new dataEditUserInfo(data),
})
