import type { FileRecord, TQZFileObjImage } from '#host/types.ts'
import { isGone } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '../app/app_env.ts'
import { BLACK } from '../css/style.ts'

/** A screen; once it is closed, it hears of no more choices. */
interface Asker {
  readonly appEnv: AppEnv
}
type Choice = readonly [text: string, onChosen: () => void]
/** Pixels of a head picture's longer side. */
const PICTURE_SIZE = 512

/** Choices at the foot of the page. */
export function showMenu(asker: Asker, choices: readonly Choice[]) {
  const { appEnv } = asker
  const btns = choices.map(([text], i) => ({ text, color: BLACK, msg: String(i) }))
  appEnv.showPmt(appEnv.dlgMenu, { btns, func: (msg: string) => choices[Number(msg)]?.[1](), funcObj: asker })
}

/** Menu entries for a head picture: from the camera, where there is one, and from a file. */
export function pictureSources(asker: Asker, picked: (picture: TQZFileObjImage) => void): Choice[] {
  const { txt } = asker.appEnv.cssLib
  const { Dialogs, TQZFileObjImage } = asker.appEnv.page.tqz
  const take = (file: FileRecord | null) => file && !isGone(asker) && picked(new TQZFileObjImage(file))
  const camera: Choice = [txt.拍照, () => Dialogs.takePhoto?.(take, asker, PICTURE_SIZE, PICTURE_SIZE, 1)]
  const file: Choice = [txt.本地, () => Dialogs.choosePhoto(take, asker, PICTURE_SIZE, PICTURE_SIZE, 1)]
  return Dialogs.takePhoto ? [camera, file] : [file]
}

export function pickGender(asker: Asker, picked: (gender: 'M' | 'F') => void) {
  const { txt } = asker.appEnv.cssLib
  showMenu(asker, [
    [txt.男, () => picked('M')],
    [txt.女, () => picked('F')],
  ])
}

/** Birthdays are written "1990-7-5"; none lies after today. */
export function pickBirthday(asker: Asker, current: string, picked: (birthday: string) => void) {
  const { appEnv } = asker
  const { Dialogs, now } = appEnv.page.tqz
  const { year, month, day } = appEnv.getFMTBirthdayVo(current)
  const today = new Date(now())
  Dialogs.pickDate(
    appEnv.cssLib.txt.time.日期,
    year,
    month,
    day,
    today.getFullYear(),
    today.getMonth() + 1,
    today.getDate(),
    date => isGone(asker) || picked(appEnv.getFMTBirthdayFromVo(date)),
    asker,
  )
}
