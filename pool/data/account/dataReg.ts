import type { TQZFileObjImage } from '#host/types.ts'
import type { AppData } from '../../ui/app/data.ts'
import { askGate } from './gateRequest.ts'

type Done = (result: 'DONE' | 'NTError') => void

/** Turns the guest into a registered player, with the same id. It holds what the three steps have collected. */
class dataReg {
  userName = ''
  gender: 'F' | 'M' = 'F'
  pswdMD5 = ''
  picObj: TQZFileObjImage | null = null
  /** True when the server has the account. Its picture may still be missing. */
  #isRegistered = false
  /** Password of a try without a reply. The server may have taken it, and then refuses every other. */
  #sentMD5 = ''

  constructor(readonly data: AppData) {}

  /** Calls back exactly once. After a failure, another call continues from the step that failed. */
  NTStartReg(done: Done) {
    const { main, editUserInfo } = this.data
    const { userName, gender, pswdMD5 } = this
    const setPicture = () => {
      editUserInfo.picObj = this.picObj
      editUserInfo.NTSetUserPhoto(result => {
        if (result !== 'Done') done('NTError')
        else if (main.pswdMD5 === pswdMD5) done('DONE')
        else this.#changePassword(done)
      }, this)
    }
    if (this.#isRegistered) return setPicture()
    const sentMD5 = this.#sentMD5 || pswdMD5
    main.ask(
      'GuestReg',
      { userName, gender, birthday: '', pswdMD5: sentMD5, inviteCode: '' },
      10,
      reply => {
        this.#sentMD5 = reply ? '' : sentMD5
        if (reply?.code !== 0) return done('NTError')
        this.#isRegistered = true
        main.OnRegisterVO({ pswdMD5: sentMD5 })
        editUserInfo.NT_OnUserInfoMsg()
        setPicture()
      },
      this,
    )
  }
  /** Changes the password of an account that exists already but still lacks its picture. This ends the session. */
  #changePassword(done: Done) {
    const { main, appEnv } = this.data
    const { userId, userToken: token, pswdMD5: oldPswdMD5 } = main
    const { pswdMD5 } = this
    const change = { msg: 'ResetPSWD', userId: userId ?? '', token, oldPswdMD5, pswdMD5 } as const
    askGate(appEnv, 'ResetPSWD', change, reply => {
      if (reply?.code !== 0) return done('NTError')
      main.closeLinks()
      main.OnRegisterVO({ pswdMD5 })
      done('DONE')
    })
  }
}

/** The page's one registration, made when the first screen asks for it. */
export const registrationOf = (data: AppData) => (data.reg ??= new dataReg(data))

declare module '../../ui/app/data.ts' {
  interface AppData {
    reg?: dataReg
  }
}
