import type { TQZFileObjImage } from '#host/types.ts'
import type { AppData } from '../../ui/app/data.ts'

/** Turns the guest into a registered player, with the same id. It holds what the three steps have collected. */
class dataReg {
  userName = ''
  gender: 'F' | 'M' = 'F'
  pswdMD5 = ''
  picObj: TQZFileObjImage | null = null
  /** The server has the account; only the picture may still be missing. */
  isRegistered = false

  constructor(readonly data: AppData) {}

  /** Calls back exactly once. A start after a failure goes on where that was. */
  NTStartReg(done: (result: 'DONE' | 'NTError') => void) {
    const { main, editUserInfo } = this.data
    const setPicture = () => {
      editUserInfo.picObj = this.picObj
      editUserInfo.NTSetUserPhoto(result => done(result === 'Done' ? 'DONE' : 'NTError'), this)
    }
    if (this.isRegistered && main.pswdMD5 === this.pswdMD5) return setPicture()
    const { userName, gender, pswdMD5 } = this
    main.ask(
      'GuestReg',
      { userName, gender, birthday: '', pswdMD5, inviteCode: '' },
      10,
      reply => {
        if (reply?.code !== 0) return done('NTError')
        this.isRegistered = true
        main.OnRegisterVO({ pswdMD5 })
        editUserInfo.NT_OnUserInfoMsg()
        setPicture()
      },
      this,
    )
  }
}

/** The page's one registration, made when the first screen asks for it. */
export const registrationOf = (data: AppData) => (data.reg ??= new dataReg(data))

declare module '../../ui/app/data.ts' {
  interface AppData {
    reg?: dataReg
  }
}
