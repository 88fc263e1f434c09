import type { DescOf, Drawable, DrawableDesc, Item, ItemDesc, Key } from '#host/hud/types.ts'
import { Games, suffix } from './games.ts'
import { showSquare, slices, smart } from './layers.ts'
import { IXOUI, UI, UIXS, WHITE } from './style.ts'
import type { Place, TextItem } from './texts.ts'
import { type Marked, marks } from './unreadMarks.ts'

/** The part of a user's hub that his boxes need. They redraw on every event. */
interface UserHub {
  addHubView<View extends object>(topic: 'Item', view: View, func: (this: View) => unknown): void
  removeHubView(topic: 'Item', view: object): void
  /** Called when the picture cannot be loaded. */
  pictureFailed(): void
}

/** What the boxes show of a user. If it has a hub, they follow its topic "Item". */
export interface ShownUser extends Partial<UserHub> {
  /** Name of a picture on the server, or a whole address. */
  photo?: string
  userName?: string
  gender?: string
  /** Two letters for a country, or "World". */
  loc?: string
}
/** A friend of a social channel. */
interface ChannelFriend {
  name: string
  picurl: string
}
export interface UserBox extends Marked {
  objPhoto: Drawable & { box?: UserBox }
  user: ShownUser | null
  track: 0 | 1 | undefined
  /** True once the default picture has taken the place of one that cannot be loaded. */
  showsDefault?: boolean
  setUser(user: ShownUser | null): void
  setUserByUrl(address: string): void
  OnUserInfo(): void
}
export interface RoundUserBox extends UserBox {
  /** Called when the picture has loaded, or the default one in its place. */
  OnLoad?(): void
}
/** The cell of a friend; also the button over it, which ticks him. */
interface FriendCell extends Item {
  user: ChannelFriend
}
interface PhotoButton extends Key {
  objPhoto: Drawable
  setPhotoUrl(address: string): void
}
interface UserCell extends Key {
  userPic: RoundUserBox
  txtName: TextItem
  hudGender: Item
  imgGender: Drawable
  hudFlag: Item
  user: ShownUser
  OnUserInfo(): void
}
export const flagOf = (loc = '') => `images/flags/${/^([A-Z]{2}|World)$/i.test(loc) ? loc : 'World'}.png`
const DEFAULT_PHOTO = '5'
/** Place of the mark at a round picture's edge: this share of its size to the right of the middle, and above it. */
const ON_CIRCLE = 0.5 * Math.SQRT1_2

const photo = (id: string, address: string, mask: object): DrawableDesc => ({
  type: 'mskimg',
  id,
  tex_url: address,
  ...mask,
})
const SQUARE = { msk_spl: UI, msk_image: 'ui_photo_mask', msk3x3: [8, 8, 8, 8] }
const ROUND = { msk_spl: UIXS, msk_image: 'img_usermask' }

function hostOf(address: string) {
  try {
    return new URL(address).hostname
  } catch {
    return null
  }
}

/** Pictures of users and games. */
export class Boxes extends Games {
  /**
   * Address of a player's picture at this size. A player may name a whole address: one that is encrypted or leads to
   * the game's own servers or files is taken, any other shows nothing.
   */
  photoURL(name: string | undefined, size: number): string {
    if (!name) return ''
    if (name.indexOf('://') < 1) return `${this.photoPrefix}${name}${suffix(size)}.jpg`
    const own = hostOf(name) === hostOf(this.photoPrefix)
    return /^(https|pool):/.test(name) || (own && name.startsWith('http://')) ? name : ''
  }

  /** A user's square picture. With `track` 1 it is drawn anew whenever the user's record changes. */
  boxUserPic(pos: Place, id: string, s: number, user?: ShownUser | null, track?: 0 | 1): ItemDesc {
    return {
      type: 'icon',
      id,
      pos,
      w: s,
      h: s,
      ui_event: 1,
      obj: photo('ObjPic', this.photoURL(user?.photo, s), SQUARE),
      ...marks(this, item => [item.getW() - 3, 3]),
      ...this.userOps(user, track),
    }
  }
  /** A user's round picture, centred on `pos`. With `track` 1 it is drawn anew whenever the user's record changes. */
  boxUserR(pos: Place, id: string, s: number, user?: ShownUser | null, track?: 0 | 1): ItemDesc {
    const ops = this.userOps(user, track)
    return {
      ...this.boxUserPic(pos, id, s, user, track),
      anchor_h: 1,
      anchor_v: 1,
      obj: photo('ObjPic', this.photoURL(user?.photo, s), ROUND),
      ...marks(this, item => [item.getW() * ON_CIRCLE, -item.getH() * ON_CIRCLE]),
      OnCreate(this: RoundUserBox) {
        ops.OnCreate.call(this)
        this.objPhoto.box = this
      },
    }
  }
  private userOps(user: ShownUser | null = null, track: 0 | 1 = 0) {
    const load = (box: UserBox, address: string) => {
      box.showsDefault = false
      box.objPhoto.setTexURL(address)
    }
    const show = (box: UserBox, shown: ShownUser | null) => {
      const address = this.photoURL(shown?.photo, box.getW())
      if (address) load(box, address)
    }
    const failed = (box: UserBox) => {
      if (box.showsDefault) return
      box.showsDefault = true
      box.objPhoto.setTexURL(this.photoURL(DEFAULT_PHOTO, box.getW()))
      box.user?.pictureFailed?.()
    }
    return {
      user,
      track,
      OnCreate(this: RoundUserBox) {
        this.objPhoto = this.requireObj()
        this.objPhoto.OnLoad = ok => {
          showSquare.call(this.objPhoto, ok)
          if (ok) this.OnLoad?.()
          else failed(this)
        }
        if (this.track) this.user?.addHubView?.('Item', this, this.OnUserInfo)
      },
      setUser(this: UserBox, next: ShownUser | null = null) {
        show(this, next)
        if (next === this.user) return
        if (this.track) {
          this.user?.removeHubView?.('Item', this)
          next?.addHubView?.('Item', this, this.OnUserInfo)
        }
        this.user = next
      },
      setUserByUrl(this: UserBox, address: string) {
        load(this, address)
      },
      OnUserInfo(this: UserBox) {
        show(this, this.user)
      },
    }
  }

  /** A button with a photo. `func` gets (message, code, id, url) of each click. */
  photoKey<T extends object>(
    pos: Place,
    id: string | number,
    url: string,
    func: ((this: T, msg: number, code: number, id: string | number, url: string) => unknown) | null,
    funcObj: T | null,
    _scale: number | null,
    s: number,
  ): DescOf<PhotoButton> {
    const lib = this
    return {
      type: 'key',
      id: `${id}photosKey`,
      pos,
      w: s,
      h: s,
      down_scale: 1,
      state_up: photo('ObjPic', url, SQUARE),
      OnCreate(this: PhotoButton) {
        this.objPhoto = this.requireObj('ObjPic')
      },
      setPhotoUrl(this: PhotoButton, name: string) {
        this.objPhoto.setTexURL(lib.photoURL(name, Math.max(this.getW(), 65)))
      },
      OnClick(msg: number, code: number) {
        if (msg === 1) func?.call(funcObj as T, msg, code, id, url)
      },
    }
  }
  /** A button that adds a photo. Uncalled. */
  startAlbumPhotoFrameKey<T extends object>(
    pos: Place,
    id: string | number,
    func: ((this: T, msg: number, code: number, id: string | number) => unknown) | null,
    funcObj: T | null,
  ): ItemDesc {
    const { rowH, titleIconSz } = this
    return {
      type: 'key',
      id: 'framesKey',
      pos,
      w: rowH - 4,
      h: rowH - 4,
      state_up: smart(slices(UI, 'ui_timebox', [50, 5, 50, 5]), {
        type: 'image',
        spl: UI,
        image: 'ui_tbtn_add',
        color: [0.9, 0.9, 0.9, 1],
        smtx: (rowH - 4 - titleIconSz) / 2,
        smty: (rowH - 4 - titleIconSz) / 2,
        smtw: titleIconSz,
        smth: titleIconSz,
      }),
      OnClick(msg: number, code: number) {
        if (msg === 1) func?.call(funcObj as T, msg, code, id)
      },
    }
  }

  /** A suggested player; a click hands the record to `func`. */
  boxShowUser<T extends object>(
    pos: Place,
    user: ShownUser,
    func: ((this: T, user: ShownUser) => unknown) | null,
    funcObj: T | null,
  ): DescOf<UserCell> {
    const { txtSize, txtFont } = this
    const genderOf = (gender?: string) => (gender === 'F' ? 'icon_40_gender_f' : 'icon_40_gender_m')
    const flag = (id: string, address: string): ItemDesc => ({
      type: 'icon',
      id,
      pos: [152, 70],
      w: 32,
      h: 32,
      anchor_v: 1,
      obj: { type: 'image', tex_url: address },
    })
    return {
      type: 'key',
      pos,
      w: 'FW/2',
      h: 100,
      clip: 1,
      audio_down: 'audio/button2.wav',
      state_up: { type: 'box', color: [0, 0, 0, 0] },
      state_down: { type: 'box', color: [0, 0, 0, 0.1] },
      children: [
        frame(),
        this.boxUserR([50, 'FH/2'], 'Pic', 80, user),
        {
          type: 'icon',
          id: 'HudName',
          pos: [110, 16],
          w: 'FW-134',
          h: txtSize.mid,
          obj: {
            type: 'text',
            id: 'TxtName',
            text: user.userName,
            color: WHITE,
            font: txtFont.mid,
            font_size: txtSize.mid,
            align_v: 1,
            fit_scale: 1,
          },
        },
        {
          type: 'icon',
          id: 'HudGender',
          pos: [128, 70],
          w: 36,
          h: 36,
          anchor_h: 1,
          anchor_v: 1,
          display: user.gender ? 1 : 0,
          obj: { type: 'image', id: 'ImgGender', spl: IXOUI, image: genderOf(user.gender) },
        },
        flag('HudFlagBG', flagOf()),
        flag('HudFlag', flagOf(user.loc)),
      ],
      user,
      OnCreate(this: UserCell) {
        this.userPic = this.requireItem<RoundUserBox>('Pic')
        this.txtName = this.requireItem<TextItem>('HudName')
        this.hudGender = this.requireItem('HudGender')
        this.imgGender = this.requireObj('ImgGender')
        this.hudFlag = this.requireItem('HudFlag')
        this.user.addHubView?.('Item', this, this.OnUserInfo)
      },
      OnUserInfo(this: UserCell) {
        this.hudGender.setDisplay(1)
        this.imgGender.setSplImage(IXOUI, genderOf(this.user.gender))
        this.txtName.setText(this.user.userName)
        this.userPic.setUser(this.user)
        this.hudFlag.setTexURL(flagOf(this.user.loc))
      },
      OnClick(this: UserCell, msg: number) {
        if (msg === 1) func?.call(funcObj as T, this.user)
      },
    }
  }

  /** A friend of a social channel. He cannot be tapped, as the channel's own dialog invites. */
  boxFBUser(pos: Place, user: ChannelFriend, btnId: string): DescOf<FriendCell> {
    const { txtSize, txtFont } = this
    const check = (image: string) =>
      smart({ type: 'image', spl: IXOUI, image, smtx: 45, smty: 45, smtw: 60, smth: 60 })
    const tick: DescOf<FriendCell> = {
      type: 'key',
      kind: 2,
      id: btnId,
      w: 'FW',
      h: 'FH',
      display: 0,
      state_down: check('btn_check_40_down'),
      state_checked: check('btn_check_40_check'),
      user,
    }
    return {
      type: 'item',
      pos,
      w: 'FW/2',
      h: 100,
      clip: 1,
      ui_event: 0,
      user,
      children: [
        {
          type: 'icon',
          pos: [50, 'FH/2'],
          w: 90,
          h: 90,
          anchor_h: 1,
          anchor_v: 1,
          obj: { type: 'box', color: [1, 1, 1, 0.2], coner: 45 },
        },
        frame({
          type: 'icon',
          id: 'HudPic',
          w: 80,
          h: 80,
          anchor_h: 1,
          anchor_v: 1,
          obj: photo('ObjPic', this.photoURL(user.picurl, 80), ROUND),
        }),
        {
          type: 'icon',
          id: 'HudName',
          pos: [100, 'FH/2'],
          w: 'FW-108',
          h: txtSize.large,
          anchor_v: 1,
          obj: {
            type: 'text',
            text: user.name,
            color: WHITE,
            font: txtFont.large,
            font_size: txtSize.large,
            align_v: 1,
            fit_scale: 1,
            dotcut: 1,
          },
        },
        tick,
      ],
    }
  }
}

/** The frame behind a small round picture, at the left end of a cell. */
const frame = (...children: ItemDesc[]): ItemDesc => ({
  type: 'icon',
  id: 'sysPic',
  pos: [50, 'FH/2'],
  w: 90,
  h: 90,
  anchor_h: 1,
  anchor_v: 1,
  obj: { type: 'image', spl: IXOUI, image: 'icon_80_userdock' },
  children,
})
