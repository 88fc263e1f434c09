/*
 * Runs the player's own tab: it builds the page from `meLayout`, keeps hold of the parts that
 * change, and redraws them from two shared records, the user's info and his details.
 * `#watchProfile` picks the records of the current account and subscribes to them; their updates
 * arrive in `OnDetailInfoUpdate` and lead to `#redraw`, which also feeds the medal strip, the
 * photo strip and the announcement of new decals. Taps return through the layout's hooks and
 * mostly open other screens. Sound, music and aim are kept by `AppEnv`, so they are read again
 * when the tab reappears.
 */
import type { Page } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataMain } from '#pool/data/session/dataMain.ts'
import type { dataUserDetails } from '#pool/data/users/dataUserDetails.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { AppEnv } from '../../app/app_env.ts'
import type { RecordArgument, Screens } from '../../app/screens.ts'
import { flagOf } from '../../css/boxes.ts'
import { IXOUI, UI } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { uiMainTab } from '../dock/tab.ts'
import { checkUpdate } from '../settings/update.ts'
import type { ArrowRow } from './groups.ts'
import { findMeParts, type MeParts, meLayout } from './layout.ts'
import { MedalStrip, PhotoStrip } from './strips.ts'

/** Most new decals that are announced together. A game hardly wins more. */
const MOST_AT_ONCE = 3

/** The last tab of the dock: the player's profile and options. */
export class uiMainHome extends uiMainTab {
  /**
   * This record and the next are the ones now subscribed to. `#watchProfile` replaces them
   * together with their subscriptions, so they should not be set elsewhere.
   */
  userInfo: dataUserInfo | null = null
  userDetail: dataUserDetails | null = null
  readonly #parts: MeParts
  readonly #medals: MedalStrip
  readonly #photos: PhotoStrip
  /** The new decals at the last redraw, by which later ones are recognised. */
  #oldNewMarks: readonly string[] | null = null

  /**
   * The order matters: the parts are found first, then the strips are made from them, and only
   * then may `#watchProfile` and `#showOptions` draw.
   */
  constructor(appEnv: AppEnv) {
    super(appEnv)
    this.#parts = findMeParts(this.uiBox)
    this.#parts.name.setDotCut(1)
    this.#medals = new MedalStrip(appEnv, this.#parts.medal, () => this.OnMedal())
    this.#photos = new PhotoStrip(appEnv, this.#parts.photo.photoScrollBox, this.#parts.txtAlbum, () =>
      this.OnMyPhotos(),
    )
    const { main } = appEnv.data
    main.addHubView('Login', this, this.OnLogin)
    this.#watchProfile()
    this.#showOptions()
    // Makes the tab reachable for other screens through the app environment.
    appEnv.mainHomeUI = this
  }

  /**
   * Uses a private method, which exists on the object only after `super()` has returned. The base
   * constructor must therefore not call this itself.
   */
  protected _createUI() {
    const { appEnv } = this
    const css = appEnv.cssLib
    return this.newTabBox({
      id: 'CntBox',
      children: meLayout(css, {
        // The hooks look up their method at the time of the tap, so a subclass's override takes
        // effect.
        user: () => this.OnUserBarClick(),
        medal: () => this.OnMedal(),
        marks: () => this.OnMarks(),
        games: () => this.OnMyGames(),
        photos: () => this.OnMyPhotos(),
        signature: () => this.OnEditSignature(),
        sound: on => appEnv.setGameSoundOpts(on),
        music: on => appEnv.setGameMusicOpts(on),
        subAimRate: () => this.subAimRate(),
        addAimRate: () => this.addAimRate(),
        account: this.accountRows(),
        more: this.#moreRows(),
      }),
    })
  }

  /** Rows of the third group, in which editions differ. */
  protected accountRows(): ArrowRow[] {
    // An override may leave out `BtnFB`; the code that marks the link copes with a missing row.
    const { uiMineTab } = this.appEnv.cssLib.txt
    return [
      ...this.commonRows(),
      { id: 'BtnFB', text: uiMineTab.FaceBook未关联, icon: 'fb', onTap: () => this.OnFBButton() },
    ]
  }
  protected commonRows(): ArrowRow[] {
    const { uiMineTab, uiSet } = this.appEnv.cssLib.txt
    return [
      { id: 'BtnReview', text: uiMineTab.意见反馈, icon: 'appstore', onTap: () => this.OnReviewClick() },
      { id: 'Setting', text: uiSet.切换账号, icon: 'key', onTap: () => this.OnAccountClick() },
    ]
  }
  #moreRows(): ArrowRow[] {
    const { uiMineTab, uiMainDock } = this.appEnv.cssLib.txt
    return [
      { id: 'BtnSet', text: uiMineTab.设置, icon: 'set', onTap: () => this.#open('uiSet') },
      {
        id: 'BtnFeeds',
        text: uiMainDock.好友情报,
        icon: 'feeds',
        // The notes are reported as seen before the screen with them opens.
        onTap: () => {
          this.appEnv.data.note.openNoteList()
          this.#open('uiFeeds')
        },
      },
      { id: 'BtnNotes', text: uiMainDock.个人情报, icon: 'notes', onTap: () => this.OnMyNotes() },
    ]
  }

  /**
   * Another screen may have changed the profile or the options while it covered this one.
   */
  override _OnFrmUnhide() {
    this.userDetail?.NTUpdate()
    this.#showOptions()
  }

  // ------------------------------------------------------------------------------------------------ records

  OnLogin(event: HubEvent<dataMain, 'Login'>) {
    // Failed logins leave the records as they are, so they need no redraw.
    if (event === 'LoginDone') this.#watchProfile()
  }
  /** Subscribes to the session's profile records, which all screens share. */
  #watchProfile() {
    const { main, users } = this.appEnv.data
    const user = users.getUserInfo(main.userId)
    // Without the user's info the details are not used either, so the page does not show half a
    // profile.
    const detail = user && main.userDetail
    // Compared by identity. If both records are the same as before, the subscriptions stay, and a
    // repeated login does not add them twice.
    if (user !== this.userInfo || detail !== this.userDetail) {
      // The old records are released first; otherwise a former account's changes would go on
      // redrawing this page.
      for (const old of [this.userInfo, this.userDetail]) old?.removeHubView('Item', this)
      this.userInfo = user
      this.userDetail = detail
      user?.addHubView('Item', this, this.OnDetailInfoUpdate)
      detail?.addHubView('Item', this, this.OnDetailInfoUpdate)
    }
    // Also runs when nothing has loaded yet, which puts the placeholders in place.
    this.#redraw()
  }
  /** Redraws the page after a change of the profile. The screen of the decals calls it, too. */
  OnDetailInfoUpdate(event: HubEvent<dataUserInfo | dataUserDetails, 'Item'>) {
    // A new photo affects just the strip, so the rest of the page is left alone.
    if (event === 'Update') this.#redraw()
    else if (event === 'AddPhotoDone') this.#photos.show(this.userDetail)
  }

  #redraw() {
    // A record or a login can still report after the tab has been closed.
    if (this.deadOut) return
    const { userInfo, userDetail: detail, appEnv } = this
    const parts = this.#parts
    const { main } = appEnv.data
    // There are three states. Before the details load, neither the pills nor the guest text show;
    // after that, a guest sees the text and a registered player the pills and the signature.
    const isRegistered = !!detail && !main.isGuest
    parts.name.setText(userInfo?.userName ?? '------')
    parts.id.setText(appEnv.cssLib.txt.uiMineTab.账号 + (userInfo?.userId ?? '----'))
    this.resetUserInfo()
    for (const item of [parts.hudSex, parts.hudStar, parts.hudEdit]) item.setDisplay(isRegistered)
    parts.txtGuest.setDisplay(!!detail && !isRegistered)
    parts.flag.setTexURL(flagOf(detail?.curResidence))
    const isWoman = detail?.gender === 'F'
    parts.sexBg.setSplImage(IXOUI, isWoman ? 'box_userinfo_bg1' : 'box_userinfo_bg2')
    parts.gender.setSplImage(UI, isWoman ? 'ui_icon_gender_f' : 'ui_icon_gender_m')
    // An age of 0 counts as unknown and shows as dashes, as does an empty zodiac sign.
    parts.age.setText(detail?.age || '--')
    parts.zodiac.setText(detail?.zodiac || '--')
    parts.signature.setText(detail?.intro)
    if (isRegistered && main.loginType === 'Facebook') this.#showBound()
    this.OnTabDecalChange()
    this.#photos.show(detail)
    this.#medals.show(detail)
    // Until the details have an update time, null is passed instead of their list. An empty list
    // would become the baseline, and all decals in the first real one would then be announced as
    // new.
    this.#announceNewMarks(detail?.updateTime ? detail.newMarks : null)
  }
  /** Shows the head photo. */
  resetUserInfo() {
    this.#parts.face.setUser(this.userInfo)
  }
  /** For a layout that shows the wallet; the present ones do not. Uncalled. */
  setUserIXOInfo({ chip, gem }: { chip: number; gem: number }) {
    this.uiBox.findItemById('chipCount')?.setText(chip)
    this.uiBox.findItemById('Gem')?.setText(gem)
  }
  /** Shows in the account's row that the social account is linked. The row takes no more taps. */
  #showBound() {
    const { btnFB } = this.#parts
    btnFB?.setText(this.appEnv.cssLib.txt.uiMineTab.FaceBook已关联)
    btnFB?.setMoreMark(0)
    btnFB?.setUIEvent(0)
  }
  /** Announces newly won decals. `marks` is null until the profile has loaded; those in the first list are not announced. */
  #announceNewMarks(marks: readonly string[] | null) {
    const { appEnv } = this
    const count = marks?.length ?? 0
    appEnv.mainUIDock?.OnNewCueMarksNum(count)
    this.#parts.markPoint.setDisplay(count > 0)
    const old = this.#oldNewMarks
    // With no earlier list nothing counts as won. If the old list is a and the new one a, b, c, d,
    // e, then four are won, of which the last three are shown.
    const won = (marks ?? []).filter(mark => old && !old.includes(mark))
    // A longer list comes from another device, which has announced them already.
    for (const mark of won.slice(-MOST_AT_ONCE)) appEnv.dlgNewMark.show(mark)
    // A copy, because the record's own list could change in place and would then match itself at
    // the next comparison.
    this.#oldNewMarks = marks && [...marks]
  }
  /** Shows the decal that the player has chosen. */
  OnTabDecalChange() {
    // A player who has chosen no decal gets the standard one.
    const decal = this.appEnv.data.main.tabDecal || 'Standard'
    this.#parts.markPicture.setTexURL(`ixo/Pool/images/marks/icon_${decal}.png`)
  }

  // --------------------------------------------------------------------------------------------------- rows

  #open<N extends keyof Screens>(name: N, ...vo: RecordArgument<Screens[N]>) {
    // The type of the name fixes which record must come with it, so a screen opened with the wrong
    // data fails to compile.
    this.appEnv.showUI('ui', name, uiPadFrmStack, ...vo)
  }
  OnUserBarClick() {
    // Until the details have loaded, a registered player is led to the login menu too.
    if (this.appEnv.data.main.isGuest || !this.userDetail) this.#open('uiLoginMenu', { isSwitch: 1 })
    else this.#open('uiInformation')
  }
  OnEditSignature() {
    const { editUserInfo } = this.appEnv.data
    const { myUserInfo } = editUserInfo
    const intro = this.#parts.signature.getText()
    // Leaving the field unchanged sends nothing. A missing intro counts as empty text, so an
    // untouched empty field is no change.
    if (intro === (myUserInfo?.intro ?? '')) return
    const done = (result: 'Done' | 'NTError') => {
      // Success needs nothing here, and after the tab has closed there is no field left to
      // restore.
      if (result === 'Done' || this.deadOut) return
      const { error } = this.appEnv.cssLib.txt
      // Puts the stored text back, so that the page does not show a signature that was not saved.
      this.#parts.signature.setText(myUserInfo?.intro ?? '')
      this.appEnv.tell(error.提示, error.操作失败请重试)
    }
    editUserInfo.NTSetUserInfo({ intro }, done, this)
  }
  OnMedal() {
    // A tap before the details have loaded does nothing, as the medals come from them.
    if (this.userDetail) this.#open('uiMedal', this.userDetail.medals)
  }
  OnMarks() {
    if (this.userDetail) this.#open('uiMarks', { medalInfo: this.userDetail.medals })
  }
  OnMyGames() {
    const { appEnv } = this
    const { error } = appEnv.cssLib.txt
    if (appEnv.data.ixos.Pool.isIXOLogined) this.#open('uiMyGames', { ixo: 'Pool' })
    else appEnv.tell(error.提示, error.游戏未登陆成功)
  }
  OnMyPhotos() {
    const { main } = this.appEnv.data
    const { tips } = this.appEnv.cssLib.txt
    // A guest is first asked whether he wants to register; the login menu opens if he agrees.
    if (main.isGuest) this.appEnv.ask(tips.是否注册, () => this.#open('uiLoginMenu', { isSwitch: 1 }))
    else this.#open('uiUserPhotos', { id: main.userId, photo: this.userDetail?.photo ?? '' })
  }
  OnMyNotes() {
    this.#open('uiUserFeeds', { userId: this.appEnv.data.main.userId })
  }
  /** Checks for an update. The settings have the row that does it. Uncalled. */
  OnUpdateClick() {
    checkUpdate(this.appEnv)
  }
  OnAccountClick() {
    this.#open('uiLoginMenu', { isSwitch: 1, isChange: 1 })
  }
  OnFBButton() {
    const { appEnv, page } = this
    // The social session ends before the question is asked, so it is gone even if the player
    // declines. Both flags of `bindFB` are 0, which asks for neither a switch nor a change of
    // account.
    page.CHANNEL.logout()
    this.appEnv.ask(appEnv.cssLib.txt.bindphoneError.登录Facebook提示, () => appEnv.bindFB(0, 0))
  }
  /** Opens the app's page in its store, where there is one. */
  OnReviewClick() {
    const { System, shellExec } = this.page.tqz
    // Only the two phone platforms have a store address here; other devices get the notice that
    // this is unsupported.
    const type = System.getProperty('DeviceType')
    if (type === 'IPHONE') shellExec(`itms-apps://app/id${System.getProperty('AppleId')}`)
    else if (type === 'ANDROID') shellExec(`market://details?id=${System.getProperty('Identifier')}`)
    else this.appEnv.tellUnsupported()
  }

  // ------------------------------------------------------------------------------------------------ options

  /** Shows the options anew, as the settings can change them, too. */
  #showOptions() {
    const { appEnv } = this
    const { btnAudio, btnMusic } = this.#parts
    // The switches take 0 or 1, so the stored option is reduced to one of these.
    btnAudio.setChecked(appEnv.getGameSoundOpts() ? 1 : 0)
    btnMusic.setChecked(appEnv.getGameMusicOpts() ? 1 : 0)
    this.#showAimRate(appEnv.getGameAimOpts())
  }
  subAimRate() {
    this.#setAimRate(-1)
  }
  addAimRate() {
    this.#setAimRate(1)
  }
  /**
   * Shows the rate as read back from `AppEnv`, not the sum calculated here. The range is kept by
   * `#showAimRate`, which disables the button that would lead out of it.
   */
  #setAimRate(step: number) {
    const { appEnv } = this
    appEnv.setGameAimOpts(appEnv.getGameAimOpts() + step)
    this.#showAimRate(appEnv.getGameAimOpts())
  }
  #showAimRate(rate: number) {
    const { btnAimSub, btnAimAdd, txtAimRate } = this.#parts
    const names = this.appEnv.cssLib.txt.uiMineTab.瞄准灵敏度分级
    txtAimRate.setText(names[rate])
    // The rate is an index into the names. With five names it runs from 0 to 4: at 0 the minus
    // button is off, at 4 the plus button.
    btnAimSub.setEnable(rate > 0)
    btnAimAdd.setEnable(rate < names.length - 1)
  }
}

declare module '../../app/app_env.ts' {
  interface AppEnv {
    /** The player's own tab, as long as there is one. */
    mainHomeUI?: uiMainHome | null
  }
}
declare module '#host/types.ts' {
  interface Page {
    /**
     * Holds the class, whereas `mainHomeUI` above holds the living tab.
     */
    uiMainHome: typeof uiMainHome
  }
}
/**
 * Importing the module does not register the class; that happens when this function is called with
 * the page.
 */
export default (page: Page) => {
  page.uiMainHome = uiMainHome
}
