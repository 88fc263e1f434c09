import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { dataUserDetails } from '#pool/data/users/dataUserDetails.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { RowButton } from '../../css/rows.ts'

const SIZE = 80
const MAX_MEDALS = 5
/** Left edge of the medals in their row. */
const MEDALS_X = 320

export const medalPicture = ({ cssLib }: AppEnv, code: string) => `${cssLib.txt.medalPath}medal_${code}.png`

/** A picture for each of a player's medals that this version knows. */
export const medalIcons = (appEnv: AppEnv, user: dataUserDetails | null, size: number): ItemDesc[] =>
  Object.values(user?.medals ?? {})
    .filter(({ codeName }) => Object.hasOwn(appEnv.def_medals, codeName))
    .map(({ codeName }) => ({
      type: 'icon',
      w: size,
      h: size,
      ui_event: 0,
      obj: { type: 'image', tex_url: medalPicture(appEnv, codeName) },
    }))

/** The last medals, in the row that leads to all of them. They are built anew only when they have changed. */
export class MedalStrip {
  #shown = ''
  #box: ScrollBox | null = null

  constructor(
    readonly appEnv: AppEnv,
    readonly row: RowButton,
    readonly onTap: () => void,
  ) {}

  show(user: dataUserDetails | null) {
    const codes = Object.values(user?.medals ?? {}).map(({ codeName }) => codeName)
    const key = codes.join()
    if (key === this.#shown) return
    this.#shown = key
    this.#box ??= this.row.appendNewChild<ScrollBox>({
      type: 'scrollbox',
      pos: [MEDALS_X, (this.row.getH() - SIZE) / 2],
      w: this.row.getW() - MEDALS_X - 90,
      h: SIZE,
      layout: 1,
      OnClick: msg => {
        if (msg === 1) this.onTap()
      },
    })
    this.#box.clearItems()
    this.#box.addItems(medalIcons(this.appEnv, user, SIZE).slice(0, MAX_MEDALS))
  }
}

/** The head picture and the album, in a horizontal list that grows up to the width that it was made with. */
export class PhotoStrip {
  #shown = ''
  readonly #maxW: number

  /** `caption` is shown while there are no photos. */
  constructor(
    readonly appEnv: AppEnv,
    readonly strip: ScrollBox,
    readonly caption: Item,
    readonly onTap: () => void,
  ) {
    this.#maxW = strip.getW()
  }

  show(user: dataUserDetails | null) {
    const { cssLib: css } = this.appEnv
    const { strip } = this
    const photos = [...(user?.albumPhotos ?? [])].sort((a, b) => a.id - b.id)
    const addresses = [
      ...(user?.photo ? [css.photoURL(user.photo, 64)] : []),
      ...photos.map(({ url }) => css.photoURL(url, SIZE)),
    ]
    const key = addresses.join()
    if (key === this.#shown) return
    this.#shown = key
    strip.clearItems()
    strip.setDisplay(addresses.length > 0)
    this.caption.setDisplay(!addresses.length)
    strip.setUIEvent(1)
    strip.setW(Math.min(SIZE * (photos.length + 1) + 40, this.#maxW))
    const tap = (msg: number) => msg === 1 && this.onTap()
    strip.addItems(
      addresses.map((address, i): ItemDesc => css.photoKey([0, 0], i, address, tap, this, null, SIZE)),
    )
  }
}
