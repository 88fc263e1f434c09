import type { Flag } from '#host/hud/types.ts'
import { screen } from '../../app/screens.ts'
import { IXOUI } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { LoginScreen } from './loginScreen.ts'

interface LoginMenuVO {
  isSwitch?: Flag
  /** With 1, the social login only switches to another account; it binds none. */
  isChange?: Flag
}

/** Offers the ways to log in: the social platform, a game account, or a registration. */
class uiLoginMenu extends LoginScreen<LoginMenuVO> {
  protected _createUI() {
    const { uiLogin: txt } = this.txt
    const { System, Facebook } = this.page.tqz
    const hasSocial = this.css.lan !== 'CN'
    // On phones the social login takes the place of the registration, but only where there is such a platform.
    const registersSocially =
      hasSocial && Facebook && this.initVO.isSwitch && System.getProperty('DeviceType') !== 'PC'
    const mayRegister = this.appEnv.data.main.isGuest && !registersSocially
    return this.newPage({
      title: txt.登录,
      rows: [
        this.emblem(IXOUI, 'icon_120_user'),
        ...(hasSocial ? [this.button('BtnChannel', txt.FB登录, () => this.doChannelLogin(), 'plain')] : []),
        this.button('BtnLogin', txt.登录翠柠账号, () => this.submit(), mayRegister ? 'plain' : 'main'),
        ...(mayRegister ? [this.button('BtnReg', txt.注册, () => this.doReg())] : []),
      ],
    })
  }
  protected get notVerified() {
    return this.txt.loginError.验证失败
  }

  protected submit() {
    this.appEnv.showUI('ui', 'uiLogin', uiPadFrmStack, { from: 'uiMainDock', isSwitch: 1 })
  }
  doReg() {
    this.appEnv.showUI('ui', 'uiReg1', uiPadFrmStack)
  }
  doChannelLogin() {
    const { appEnv, initVO } = this
    const { main } = appEnv.data
    const { CHANNEL } = this.page
    if (main.isLogin()) return appEnv.bindFB(initVO.isSwitch ? 1 : 0, initVO.isChange ? 1 : 0)
    appEnv.busy(this.txt.请稍等)
    CHANNEL.init('Facebook')
    CHANNEL.login(
      () => appEnv.tellUnsupported(),
      this,
      () => {
        if (!CHANNEL.platform?.isLogined?.()) return appEnv.endBusy()
        this.awaitLogin()
        CHANNEL.requestProfile(main.channelLogin, main)
      },
    )
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiLoginMenu: LoginMenuVO
  }
}
export default screen('uiLoginMenu', uiLoginMenu)
