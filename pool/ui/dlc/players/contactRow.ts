import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { CssLib } from '../../css/app_css.ts'
import type { UserBox } from '../../css/boxes.ts'
import { label, MID, onTap, smart } from '../../css/layers.ts'
import { GOLD, IXOUI } from '../../css/style.ts'
import { ASIDE, genderSign, NAME, NOTE, portrait, sceneRow, TEXT_X, textLine } from '../../lists/rowParts.ts'

interface ContactOptions {
  /** True shows the red dot. */
  isNew?: boolean
  /** True shows the tag "Friend". */
  isFriend?: boolean
  /** Text below the time. */
  distance?(): string
  /** Called before the card opens. */
  onOpen?(): void
}
const PICTURE = 116
/** Width of the column at the right. */
const ASIDE_W = 170

/** An item whose children are built anew whenever the user's record changes. */
export const followingUser = (user: dataUserInfo, children: () => ItemDesc[]): ItemDesc => ({
  w: 'FW',
  h: 'FH',
  children: children(),
  OnCreate(this: Item) {
    user.addHubView('Item', this, event => {
      if (event !== 'Update' && event !== 'FBBdy') return
      this.clearChildren()
      for (const child of children()) this.appendNewChild(child)
    })
  },
  OnFree(this: Item) {
    user.removeHubView('Item', this)
  },
})

/** A player in a list: picture, name, signature and when he was last seen. A tap opens his card. */
export function boxContactLine(appEnv: AppEnv, user: dataUserInfo, options: ContactOptions = {}): ItemDesc {
  const { cssLib: css } = appEnv
  const { isNew, isFriend, distance, onOpen } = options
  // Refreshes a record that is stale, or whose first request has failed.
  appEnv.data.users.getUserInfo(user.userId)
  const h = css.cntctBoxH
  const textW = css.scrW - TEXT_X - ASIDE_W - 34
  const asideX = css.scrW - ASIDE_W - 26
  const details = () => [
    genderSign([130, 122], 46, user.gender),
    textLine('TextName', [TEXT_X, user.intro ? 54 : h / 2], textW, user.userName, NAME),
    textLine('TextNote', [TEXT_X, 112], textW, user.intro, NOTE),
    textLine('TextState', [asideX, 54], ASIDE_W, appEnv.getLoginTimeText(user.activeTime), ASIDE),
    ...(distance
      ? [textLine('TextPlace', [asideX, 112], ASIDE_W, distance(), { ...ASIDE, color: GOLD, shrink: true })]
      : []),
    ...(user.isFBBdy ? [socialSign] : []),
  ]
  const open = () => {
    onOpen?.()
    appEnv.showUserCard(user)
  }
  return {
    css: sceneRow(
      h,
      [
        portrait(css, [86, h / 2], PICTURE, user),
        followingUser(user, details),
        ...(isFriend ? [friendTag(css)] : []),
      ],
      open,
    ),
    id: `User${user.userId}`,
    OnCreate(this: Item) {
      if (isNew) this.requireItem<UserBox>('Pic').showMark()
    },
  }
}

const socialSign: ItemDesc = {
  type: 'icon',
  id: 'HudFB',
  pos: [42, 122],
  w: 56,
  h: 56,
  ...MID,
  obj: { type: 'image', spl: IXOUI, image: 'icon_80_fb' },
}

const friendTag = (css: CssLib): ItemDesc => ({
  type: 'icon',
  id: 'FriendTag',
  pos: ['FW-136', 92],
  w: 110,
  h: 40,
  obj: smart(
    { type: 'box', color: [0.09, 0.52, 0.41, 1], coner: 20 },
    label(css, 'mid', css.txt.chat.好友, [1, 1, 1, 1], { font_size: 24, smtx: 10, smtw: 'FW-20' }),
  ),
})

/** The last row of a list that has more pages. */
export const loadMoreRow = (css: CssLib, load: () => void): ItemDesc => ({
  id: 'LoadMore',
  w: 'FW',
  h: 140,
  children: [
    { css: css.stdBtnCancel(['FW/2', 'FH/2'], 'BtnLoadMore', 380, css.txt.点击加载更多), ...onTap(load) },
  ],
})
