/*
 * Builds the description of one tappable player cell, with its main measures derived from the
 * width that the caller asks for. Places inside the cell are counted from its centre, so left and
 * top are negative. The picture sets the frame: gender and flag sit near its lower corners, and
 * the name follows beneath it.
 */
import type { DrawableDesc, ItemDesc } from '#host/hud/types.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { flagOf } from '#pool/ui/css/boxes.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { IXOUI } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import { textLine } from '#pool/ui/lists/rowParts.ts'

/** Width to which all sizes of the cell refer. */
const FULL_W = 200
const INSET = 8

/** A player's picture with his gender and flag, above his name and introduction. A tap opens his card. */
export function boxHotUser(
  appEnv: AppEnv,
  pos: Place,
  w: number,
  user: dataUserInfo,
  nameSize: number | null,
  enable: 0 | 1,
): ItemDesc {
  const { cssLib: css } = appEnv
  // For w = 200 this gives h = 240, scale = 1 and photo = 150. The margins of 40 and 50 do not
  // shrink with the cell; scale affects only the two small icons.
  const [h, scale, photo] = [w + 40, w / FULL_W, w - 50]
  const photoY = -20
  // Lower edge of the picture; with w = 200 it is -20 + 75 = 55.
  const foot = photoY + photo / 2
  const size = nameSize ?? css.txtSize.big
  const icon = (x: number, y: number, side: number, obj: DrawableDesc): ItemDesc => ({
    type: 'icon',
    pos: [x, y],
    w: side,
    h: side,
    ...MID,
    obj,
  })
  const sprite = (image: string): DrawableDesc => ({ type: 'image', spl: IXOUI, image })
  // `align` comes after the spread, so a style cannot change it.
  const line = (id: string, y: number, text: string, style: Parameters<typeof textLine>[4]) =>
    textLine(id, [INSET - w / 2, y], w - 2 * INSET, text, { ...style, align: 1 })
  const light = { smtx: INSET, smty: INSET, smtw: w - 2 * INSET, smth: h - 2 * INSET }
  return {
    type: 'key',
    pos,
    w,
    h,
    ...MID,
    enable,
    state_down: { type: 'smart', layers: [{ type: 'box', color: [1, 1, 1, 0.3], coner: 10, ...light }] },
    children: [
      icon(0, photoY, photo, sprite('icon_100_user')),
      css.boxUserR([0, photoY], 'Pic', photo, user, 1),
      icon(
        -photo / 2,
        foot - 20 * scale,
        60 * scale,
        sprite(`icon_40_gender_${user.gender === 'F' ? 'f' : 'm'}`),
      ),
      icon(photo / 2, foot - 20 * scale, 50 * scale, { type: 'image', tex_url: flagOf(user.loc) }),
      line('TxtName', foot + 4 + size / 2, user.userName, { size, shrink: true }),
      line('TxtIntro', h / 2 - 25, user.intro ?? '', { size: css.txtSize.small, color: [0.8, 0.8, 0.8, 1] }),
    ],
    ...onTap(() => appEnv.showUserCard(user)),
  }
}
