/*
 * Shows another player's card or one's own, and keeps it current while data arrives. The
 * constructor builds the page, registers for notices of the player, his details and the three
 * relation lists, and then starts loading. Basic data redraws the head at once. The details fill
 * the profile and then request the games, whose reply reveals the hidden panels. Relation changes
 * go out through changeRelation, and the notices of the lists bring the menu and the follow button
 * up to date.
 */
import type { Flag, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { HubEvent, HubNotice } from '#pool/data/hub/data_viewhub.ts'
import { dataUserDetails, type UserDetailsTopics } from '#pool/data/users/dataUserDetails.ts'
import { type dataUserInfo, RELATION } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { screen } from '../../app/screens.ts'
import { BLACK } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { appendRow } from '../../lists/lazyList.ts'
import { ListState } from '../../lists/listState.ts'
import { openChat } from '../chatList/rows.ts'
import { medalIcons, PhotoStrip } from '../me/strips.ts'
import { actionBar, gamesPanel, gameThumb, headPanel, profilePanel, whoTexts } from './layout.ts'
import { changeRelation, type RelationRequest } from './relations.ts'

interface CardVO {
  userInfo: dataUserInfo
  /** Game screens set this to 1, which turns chat and challenge off. */
  noSubUI?: Flag
}
/**
 * The values are keys into txt.uiUserInfo, not the shown texts themselves. AddLike is absent
 * because it has its own button in the action bar.
 */
const MENU_TEXTS = {
  DelFans: '移除粉丝',
  DelLike: '取消关注',
  AddBlock: '屏蔽玩家',
  DelBlock: '取消屏蔽',
} as const satisfies Partial<Record<RelationRequest, string>>
type MenuEntry = keyof typeof MENU_TEXTS
/** Number of characters of a name that the title shows. */
const TITLE_LENGTH = 12

function titleOf({ userName }: dataUserInfo) {
  // Spreading splits by code points, so an emoji made of a surrogate pair is not cut in half. A
  // name of 12 is shown whole; one of 13 becomes its first 11 and three dots.
  const letters = [...userName]
  return letters.length > TITLE_LENGTH ? `${letters.slice(0, TITLE_LENGTH - 1).join('')}...` : userName
}

/** A player's card: who he is, what he plays and has won, and what the player can do with him. */
export class uiUserInfo extends uiPadUIPage<CardVO> {
  readonly userInfo: dataUserInfo
  readonly dataUserDetails: dataUserDetails
  readonly #state: ListState
  readonly #photos: PhotoStrip
  readonly #panels: readonly Item[]
  /** True after a follow from this card. Only then does a friend of the social channel have a menu. */
  #hasFollowed = false

  constructor(appEnv: AppEnv, { userInfo, noSubUI }: CardVO) {
    super(appEnv)
    // Has to be set before the box is built, because _createUI reads it for the title, the head
    // and the choice of footer.
    this.userInfo = userInfo
    this.dataUserDetails = new dataUserDetails(appEnv.data, userInfo.userId)
    const { css, uiBox, listBox } = this
    this.#state = new ListState(css, listBox)
    // Both panels are added hidden and stay so until setUserIXOInfo fades them in, so no
    // half-filled rows are seen.
    this.#panels = [profilePanel(css), gamesPanel(css, () => this.OnMedal())].map(panel =>
      appendRow(listBox, { ...panel, display: 0, anis: [{ type: 'std', play_mode: 1, fade_alpha: 0 }] }),
    )
    this.#photos = new PhotoStrip(appEnv, uiBox.requireItem('Photos'), uiBox.requireItem('PhotosNone'), () =>
      this.openPersonAlbum(),
    )
    // The lookups may find nothing, since the card of the player himself or of the system has no
    // action bar.
    for (const id of ['BtnChat', 'BtnGame']) uiBox.findItemById(id)?.setEnable(!noSubUI)

    const { likeList, fansList, blockList } = appEnv.data.bdys
    // A change in any of these lists can alter the relation, so each of them refreshes the menu
    // and the follow button.
    for (const list of [likeList, fansList, blockList]) list.addHubView('List', this, this.#showRelation)
    userInfo.addHubView('Item', this, this.OnUserMsg)
    this.dataUserDetails.addHubView('Item', this)
    this.setUserBaseInfo()
    this.#showRelation()
    // Comes last, when the views are registered and the head is drawn, so that no notice of the
    // load is missed.
    this.loadUserDetails()
  }

  protected _createUI() {
    const { css, userInfo } = this
    const actions = {
      chat: () => this.openChat(),
      challenge: () => this.startVS(),
      follow: () => this.addLike(),
    }
    return this.newPage({
      title: titleOf(userInfo),
      right: { id: 'BtnMore', text: this.txt.uiMineTab.更多, onTap: () => this.OnMoreClick() },
      rows: [headPanel(css, userInfo, () => this.openPersonAlbum())],
      footer: this.#isSelf ? undefined : actionBar(css, actions),
    })
  }
  /** True for the player himself and for the system's account: nothing can be done with either. */
  get #isSelf() {
    return [this.appEnv.data.main.userId, 'System'].includes(this.userInfo.userId)
  }

  // ----------------------------------------------------------------------------------------------- loading

  loadUserDetails() {
    // A player without an account has nothing to load.
    if (this.userInfo.updateTime === undefined) return
    // The loading state ends by a chain: Update leads to fillUserDetails, which requests the
    // games, and IXOInfoDone leads to setUserIXOInfo, which hides it. CantFind or NTError shows
    // the failure instead, with a retry that starts here again.
    this.#state.loading(this.txt.uiMineTab.请稍后)
    this.userInfo.NTUpdate()
    this.dataUserDetails.NTUpdate()
    this.dataUserDetails.NTGetUserPic4Note()
  }
  OnUserMsg(event: HubEvent<dataUserInfo, 'Item'>) {
    if (event === 'Update') this.setUserBaseInfo()
  }
  OnDataHubNotify(...[event, record]: HubNotice<dataUserDetails, 'Item'>) {
    if (event === 'Update') this.fillUserDetails()
    else if (event === 'NotePic') this.#photos.show(this.dataUserDetails)
    else if (event === 'IXOInfoDone') this.setUserIXOInfo(record)
    else if (event === 'CantFind' || event === 'NTError')
      this.#state.failed(() => this.loadUserDetails(), this.txt.error.获取用户信息失败)
  }

  setUserBaseInfo() {
    const { appEnv, userInfo } = this
    const own = appEnv.data.geo.user
    // The player's own record may be absent, in which case getDistance gets undefined for his
    // position.
    const distance = userInfo === own ? '0m' : appEnv.getDistance(own?.geoPos, userInfo.geoPos)
    this.uiBox.requireItem('Title').setText(titleOf(userInfo))
    const who = this.uiBox.requireItem('Who')
    // This runs again on each Update, so the old texts must go first or they would pile up.
    who.clearChildren()
    for (const text of whoTexts(this.css, userInfo, distance)) who.appendNewChild(text)
  }
  fillUserDetails() {
    const { dataUserDetails: details, uiBox } = this
    const texts = { Signature: details.intro, Interest: details.hobby, From: details.curResidence }
    for (const [id, text] of Object.entries(texts)) uiBox.requireItem(id).setText(text || '--')
    this.#photos.show(details)
    this.#fillStrip('Medals', medalIcons(this.appEnv, details, 80))
    // Second stage of the load. Without this request the panels would stay hidden.
    details.NTGetUserIXOInfo()
  }
  setUserIXOInfo({ session, bdyInvite, outInvite, acstInvite }: UserDetailsTopics['Item']['IXOInfoDone']) {
    const { appEnv, userInfo } = this
    const thumb = (ids: readonly string[], { ixo, rule }: { ixo: string; rule: { mode: string } }) => {
      // Picks the side that isn't the card's player: on A's card, the ids B and A give B. If both
      // ids are A, the search finds nothing and A himself is used.
      const other = appEnv.data.users.getUserInfo(ids.find(id => id !== userInfo.userId) ?? userInfo.userId)
      // noSubUI is handed on, so a card opened from here during a game keeps chat and challenge
      // off too.
      return gameThumb(this.css, other, ixo, rule.mode, () => appEnv.showUserCard(other, this.initVO.noSubUI))
    }
    const invitations = [...bdyInvite, ...outInvite, ...acstInvite]
    this.#fillStrip(
      'CurGameList',
      session.map(game => thumb([game.opponent, game.curUser], game)),
    )
    this.#fillStrip(
      'InviteList',
      invitations.map(invite => thumb([invite.frm, invite.to], invite)),
    )
    // Only now are the profile, medals, games and invitations all filled, so the panels can
    // appear.
    this.#state.hide()
    for (const panel of this.#panels) panel.fadeIn(10)
  }
  #fillStrip(id: string, items: readonly ItemDesc[]) {
    const strip = this.uiBox.requireItem<ScrollBox>(id)
    // Replaces the former items, so a reload doesn't double them. An empty list is hidden and its
    // "--" shown in its place.
    strip.clearItems()
    strip.addItems(items)
    strip.setDisplay(items.length > 0)
    this.uiBox.requireItem(`${id}None`).setDisplay(!items.length)
  }

  // --------------------------------------------------------------------------------------------- relations

  /** The entries of the menu "More". */
  get moreBtns(): MenuEntry[] {
    // relation is a set of bits, tested one by one. With LIKE and FANS set and BLOCK clear, the
    // entries are DelFans, DelLike and AddBlock. An empty result also hides the button "More".
    const { relation, isFBBdy } = this.userInfo
    const unfollow: MenuEntry[] = relation & RELATION.LIKE ? ['DelLike'] : []
    if (this.#isSelf) return []
    if (isFBBdy) return this.#hasFollowed ? unfollow : []
    const removeFan: MenuEntry[] = relation & RELATION.FANS ? ['DelFans'] : []
    return [...removeFan, ...unfollow, relation & RELATION.BLOCK ? 'DelBlock' : 'AddBlock']
  }
  #showRelation() {
    const { uiBox } = this
    uiBox.requireItem('BtnMore').setDisplay(this.moreBtns.length > 0)
    uiBox.findItemById('BtnLike')?.setEnable(!(this.userInfo.relation & RELATION.LIKE))
  }
  OnMoreClick() {
    const { appEnv, moreBtns } = this
    const btns = moreBtns.map(msg => ({ msg, text: this.txt.uiUserInfo[MENU_TEXTS[msg]], color: BLACK }))
    const func = (chosen: string) => {
      // Looks the answer up among the entries that were offered, which narrows the string to a
      // MenuEntry. Any other answer does nothing.
      const msg = moreBtns.find(entry => entry === chosen)
      if (msg) changeRelation(appEnv.data.bdys, msg, this.userInfo.userId)
    }
    appEnv.showPmt(appEnv.dlgMenu, { btns, func, funcObj: this })
  }
  /** Follows the player. A guest is offered the registration first, and follows all the same when he declines. */
  addLike() {
    const { appEnv } = this
    const follow = () =>
      changeRelation(appEnv.data.bdys, 'AddLike', this.userInfo.userId, () => {
        // changeRelation calls this only after a success, so a refused or failed follow leaves the
        // menu of a social friend empty.
        this.#hasFollowed = true
      })
    const register = () => appEnv.showUI('ui', 'uiLoginMenu', uiPadFrmStack, { isSwitch: 1 })
    if (appEnv.data.main.isGuest) appEnv.ask(this.txt.tips.是否注册, register, follow)
    else follow()
  }

  // ----------------------------------------------------------------------------------------- other screens

  openChat(page?: 'GameInvite') {
    const { appEnv, userInfo } = this
    openChat(appEnv, appEnv.data.chats.getSsnByUser(userInfo.userId), page)
  }
  startVS() {
    // A challenge has no screen of its own here: it opens the same chat at its page for game
    // invitations.
    this.openChat('GameInvite')
  }
  openPersonAlbum() {
    const { appEnv } = this
    const { userId: id, photo } = this.userInfo
    // Either a head photo or a loaded album picture is enough. Before the details have come, only
    // the head photo can count.
    if (photo || this.dataUserDetails.albumPhotos.length)
      appEnv.showUI('ui', 'uiUserPhotos', uiPadFrmStack, { id, photo })
    else appEnv.inform(this.txt.tips.没有照片)
  }
  OnMedal() {
    this.appEnv.showUI('ui', 'uiMedal', uiPadFrmStack, this.dataUserDetails.medals)
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiUserInfo: CardVO
  }
}
export default screen('uiUserInfo', uiUserInfo)
