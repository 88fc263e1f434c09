/*
 * Shows the album of one player as a grid of four columns and lets the owner fill its free slots.
 * The own album is drawn at once from the record that the app holds; for another player a new
 * record is made and requested, and the grid follows when its event arrives. Each redraw clears
 * the grid and builds it again from the record, so an upload becomes visible through the record's
 * event and not through the upload's callback. A tap on a photo opens the full-screen viewer with
 * the same list of entries.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { TQZFileObjImage } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import { dataUserDetails } from '#pool/data/users/dataUserDetails.ts'
import type { AlbumPhoto } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { label, smart } from '../../css/layers.ts'
import { GOLD } from '../../css/style.ts'
import { pictureSources, showMenu } from '../../forms/pickers.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { appendRow } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { PHOTO_SIZE } from './address.ts'
import { thumbnail, tile } from './thumbnail.ts'

interface AlbumOwner {
  id: string | null
  photo: string
}

/** Number of slots in an album. The first is the head photo's. */
const TOTAL_PHOTOS = 24
const COL = 4
const MARGIN = 12
const GAP = 10

/** A player's album as a grid: the own one with a button in each free slot, another's with its photos packed. */
class uiUserPhotos extends uiPadUIPage {
  readonly #isOwn: boolean
  readonly #details: dataUserDetails
  /**
   * Field initialisers run after super() has returned, so the page that _createUI builds, and with
   * it the list box, exists by now.
   */
  readonly #state = new ListState(this.css, this.listBox)
  readonly #grid = appendRow(this.listBox, { w: 'FW', h: 0 })

  constructor(
    appEnv: AppEnv,
    readonly owner: AlbumOwner,
  ) {
    super(appEnv)
    const { data } = appEnv
    const own = owner.id === data.main.userId ? data.editUserInfo.myUserInfo : null
    this.#isOwn = !!own
    this.#details = own ?? new dataUserDetails(data, owner.id ?? '')
    // Registered before any request, so that the answer finds this page listening.
    this.#details.addHubView('Item', this)
    if (own) this.updateList()
    else this.loadUserDetails()
  }
  protected _createUI() {
    return this.newPage({ title: this.txt.uiMineTab.相册 })
  }
  override _OnFrmClosed() {
    // The own record belongs to the app's data and outlives this page, so the view has to be taken
    // off it here.
    this.#details.removeHubView('Item', this)
    super._OnFrmClosed()
  }

  loadUserDetails() {
    this.#state.loading()
    this.#details.NTUpdate()
  }
  OnDataHubNotify(event: HubEvent<dataUserDetails, 'Item'>) {
    const { error } = this.txt
    if (event === 'Update' || event === 'AddPhotoDone') this.updateList()
    // Changes of the own album report their failures themselves.
    else if (!this.#isOwn && (event === 'NTError' || event === 'CantFind'))
      this.#state.failed(
        () => this.loadUserDetails(),
        event === 'NTError' ? error.检查网络 : error.用户信息失败,
      )
  }

  /** The photos to show: the head photo, even an empty one, then the others by their slots. */
  get #entries(): AlbumPhoto[] {
    const { photo, albumPhotos } = this.#details
    // Slot 0 is left out because the head photo comes from its own field. The filter also makes a
    // new array, so the sort below doesn't reorder the record's list.
    const others = albumPhotos.filter(({ id }) => id > 0 && id < TOTAL_PHOTOS)
    return [{ url: photo || this.owner.photo, id: 0 }, ...others.sort((a, b) => a.id - b.id)]
  }
  updateList() {
    const { css } = this
    const entries = this.#entries
    // The own album shows all 24 slots; another's shows just the slots with an address. Photos in
    // slots 0, 3 and 7 then fill the first three places but keep their slot numbers in their ids.
    const slots = this.#isOwn
      ? Array.from({ length: TOTAL_PHOTOS }, (_, id) => id)
      : entries.flatMap(({ url, id }) => (url ? [id] : []))
    // With a screen width of 750 the pitch is floor(726 / 4) = 181 and a tile is 171 wide. The
    // first centre lies at 12 + 90.5 = 102.5, and 24 slots make 6 rows, 1086 high.
    const pitch = Math.floor((css.scrW - 2 * MARGIN) / COL)
    const size = pitch - GAP
    this.#state.hide()
    this.#grid.clearChildren()
    this.#grid.setH(Math.ceil(slots.length / COL) * pitch)
    slots.forEach((slot, i) => {
      const id = `framesKey${slot}`
      const pos = [MARGIN + pitch * ((i % COL) + 0.5), pitch * (Math.floor(i / COL) + 0.5)] as const
      // Slot 0 has an entry even without an address, so it never becomes an add button.
      const entry = entries.find(photo => photo.id === slot)
      const key = this.#grid.appendNewChild(
        entry
          ? thumbnail(id, pos, size, css.photoURL(entry.url, size), () => this.#browse(entries, entry))
          : tile(id, pos, size, 'add', () => this.addPhoto(slot)),
      )
      if (this.#isOwn && slot === 0) key.appendNewChild(this.#avatarLabel(size))
    })
  }
  #avatarLabel(size: number): ItemDesc {
    // A strip 40 high along the tile's lower edge, measured from the tile's centre.
    const obj = smart({ type: 'box', color: [0, 0, 0, 0.6] }, label(this.css, 'small', this.txt.头像, GOLD))
    return { type: 'icon', pos: [-size / 2, size / 2 - 40], w: size, h: 40, obj }
  }
  /**
   * The index counts entries, not slots: with photos in slots 0, 3 and 7, a tap on the last one
   * passes 2.
   */
  #browse(imgIds: AlbumPhoto[], entry: AlbumPhoto) {
    this.appEnv.showUI('ui', 'uiBrowsePhotos', uiPadFrmStack, {
      userId: this.owner.id,
      imgIds,
      isOpenPmt: true,
      pics: imgIds.map(({ url }) => url),
      idx: imgIds.indexOf(entry),
      picSize: '',
      thmbSize: '128',
    })
  }

  addPhoto(slot: number) {
    showMenu(
      this,
      pictureSources(this, picture => this.#upload(picture, slot), PHOTO_SIZE),
    )
  }
  /**
   * The slot travels as `idx` on the picture object itself, which has to be in `picObj` before the
   * post starts.
   */
  #upload(picture: TQZFileObjImage, idx: number) {
    const { appEnv, txt } = this
    const { editUserInfo } = appEnv.data
    appEnv.busy(txt.tips.上传照片中)
    editUserInfo.picObj = Object.assign(picture, { idx })
    editUserInfo.NTPostUserPhotoAlbum(
      end => (end === 'Done' ? appEnv.endBusy() : appEnv.inform(txt.error.检查网络)),
      this,
    )
    appEnv.createUserFBLogVO('UploadPhoto')
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiUserPhotos: AlbumOwner
  }
}
export default screen('uiUserPhotos', uiUserPhotos)
