import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { dataUserDetails } from '#pool/data/users/dataUserDetails.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { PhotoRowButton, RowButton } from '../../css/rows.ts'

const SIZE = 80
const MAX_MEDALS = 5
/** Left of the strips in their rows. */
const MEDALS_X = 320
const PHOTOS_X = 120

/** The last medals, in the row that leads to all of them. Built anew only when they have changed. */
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
    const { def_medals: known }: Partial<AppEnv> = this.appEnv
    const { lan } = this.appEnv.cssLib
    const folder = `images/medal_${lan.toLowerCase()}/`
    this.#box.addItems(
      codes
        .filter(code => code !== 'clientTime' && (!known || Object.hasOwn(known, code)))
        .slice(0, MAX_MEDALS)
        .map(code => ({
          type: 'icon',
          w: SIZE,
          h: SIZE,
          ui_event: 0,
          obj: { type: 'image', tex_url: `${folder}medal_${code}.png` },
        })),
    )
  }
}

/** The head picture and the album, in the row that leads to them. */
export class PhotoStrip {
  #shown = ''

  constructor(
    readonly appEnv: AppEnv,
    readonly row: PhotoRowButton,
    readonly caption: Item,
    readonly onTap: () => void,
  ) {}

  show(user: dataUserDetails | null) {
    const { cssLib: css } = this.appEnv
    const strip = this.row.photoScrollBox
    const photos = [...(user?.albumPhotos ?? [])].sort((a, b) => a.id - b.id)
    const addresses = [
      ...(user?.photo ? [css.photoURL(user.photo, 64)] : []),
      ...photos.map(({ url }) => css.photoURL(url, 128)),
    ]
    const key = addresses.join()
    if (key === this.#shown) return
    this.#shown = key
    strip.clearItems()
    strip.setDisplay(addresses.length > 0)
    this.caption.setDisplay(!addresses.length)
    strip.setUIEvent(1)
    strip.setW(Math.min(SIZE * addresses.length + 40, this.row.getW() - PHOTOS_X - 80))
    const tap = (msg: number) => msg === 1 && this.onTap()
    strip.addItems(
      addresses.map((address, i): ItemDesc => css.photoKey([0, 0], i, address, tap, this, null, SIZE)),
    )
  }
}
