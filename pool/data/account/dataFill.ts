import type { Download, TQZFileObjImage } from '#host/types.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'

interface FillTopics {
  Fill: {
    /** Address of the picture, as in "DownloadFailed". */
    DownloadDone: string
    DownloadFailed: string
    DONE: dataFill
    /** The server's reason for refusing the profile. */
    Error: string
    /** The server has stored the profile, but not the picture. */
    PicError: dataFill
    NTError: dataFill
  }
}

/** Completes the profile of a guest who has linked his account to a social one. */
export class dataFill extends dataViewHub<FillTopics> {
  userName = ''
  gender: 'F' | 'M' = 'F'
  birthday = ''
  picObj: TQZFileObjImage | null = null
  #download: Download | null = null

  constructor(readonly data: AppData) {
    super(data.page)
  }

  /** Fetches a picture and keeps it as "temp://" + `name`. */
  downloadPic(address: string, name: string) {
    const { System } = this.data.page.tqz
    const done = (status: number) => {
      const isKept = status === 0 && System.saveFileToTemp(address, name)
      if (!isKept) this.#download?.cancel()
      this.#download = null
      this.notifyHubedView('Fill', isKept ? 'DownloadDone' : 'DownloadFailed', address)
    }
    this.#download = System.download([address], done, this)
  }

  fillUserInfo() {
    const { userName, gender, birthday, data } = this
    data.main.ask(
      'FillUserinfo',
      { info: { userName, gender, birthday } },
      10,
      reply => {
        if (!reply) this.notifyHubedView('Fill', 'NTError', this)
        else if (reply.code !== 0) this.notifyHubedView('Fill', 'Error', reply.info)
        else {
          data.editUserInfo.NT_OnUserInfoMsg()
          this.#setPicture()
        }
      },
      this,
    )
  }
  #setPicture() {
    const { editUserInfo } = this.data
    const end = (result: 'Done' | 'NTError', isRefused?: boolean) =>
      this.notifyHubedView('Fill', result === 'Done' ? 'DONE' : isRefused ? 'PicError' : 'NTError', this)
    if (!this.picObj) {
      end('Done')
      return
    }
    editUserInfo.picObj = this.picObj
    editUserInfo.NTSetUserPhoto(end, this)
  }
}
