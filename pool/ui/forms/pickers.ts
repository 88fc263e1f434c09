import type { Color } from '#host/hud/types.ts'
import type { FileRecord, TQZFileObjImage } from '#host/types.ts'
import { isGone } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '../app/app_env.ts'
import { BLACK } from '../css/style.ts'

/** A screen that asks for a choice. Once it is closed, it is not called back. */
interface Asker {
  readonly appEnv: AppEnv
}
type Choice = readonly [text: string, onChosen: () => void, color?: Color]
/** Length of a head picture's longer side, pixels. */
const PICTURE_SIZE = 512

/** Shows choices at the foot of the page. */
export function showMenu(asker: Asker, choices: readonly Choice[]) {
  const { appEnv } = asker
  const btns = choices.map(([text, , color = BLACK], i) => ({ text, color, msg: String(i) }))
  appEnv.showPmt(appEnv.dlgMenu, { btns, func: (msg: string) => choices[Number(msg)]?.[1](), funcObj: asker })
}

type Picked = (picture: TQZFileObjImage) => void

/** Asks for a picture whose sides are at most `size` pixels. A cancelled picker calls nothing. */
export function pickPicture(asker: Asker, source: 'takePhoto' | 'choosePhoto', size: number, picked: Picked) {
  const { Dialogs, TQZFileObjImage } = asker.appEnv.page.tqz
  const take = (file: FileRecord | null) => file && !isGone(asker) && picked(new TQZFileObjImage(file))
  Dialogs[source]?.(take, asker, size, size, 1)
}

/** Menu entries for a picture: from the camera, where there is one, and from a file. */
export function pictureSources(asker: Asker, picked: Picked, size = PICTURE_SIZE): Choice[] {
  const { txt } = asker.appEnv.cssLib
  const camera: Choice = [txt.拍照, () => pickPicture(asker, 'takePhoto', size, picked)]
  const file: Choice = [txt.本地, () => pickPicture(asker, 'choosePhoto', size, picked)]
  return asker.appEnv.page.tqz.Dialogs.takePhoto ? [camera, file] : [file]
}

export function pickGender(asker: Asker, picked: (gender: 'M' | 'F') => void) {
  const { txt } = asker.appEnv.cssLib
  showMenu(asker, [
    [txt.男, () => picked('M')],
    [txt.女, () => picked('F')],
  ])
}

/** Asks for a birthday, which is written like "1990-7-5". It can't lie after today. */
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
