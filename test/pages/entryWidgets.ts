/** The entry menus' widgets that no screen builds, in a list. */
import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { BallButton, ChallengeButton } from '#pool/ixo/Pool/ui/otherEntries/widgets/ballButtons.ts'
import { widgetCss } from '#pool/ixo/Pool/ui/otherEntries/widgets/library.ts'
import type { LoginButton } from '#pool/ixo/Pool/ui/otherEntries/widgets/loginButtons.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import { uiPadUIStd } from '#pool/ui/frames/uiPadUIStd.ts'
import { gameWith } from '../gameWith.ts'

export { imports } from '#pool/qev_kestrom.ts'

/**
 * Builds the widgets in a scrolling list, then sets some of them going once the frame is shown.
 * The two steps are tied by the ids: `_OnFrmShowed` looks up 'Locked', 'Login' and the animated
 * buttons by the names given in `_createUI`, so an id must change in both.
 */
class Gallery extends uiPadUIStd {
  protected _createUI() {
    const css = widgetCss(this.page)
    // A full-width strip of fixed height. The widgets inside are placed relative to their strip,
    // which is why their y values stay small while the list grows downwards.
    const row = (h: number, ...children: ItemDesc[]): ItemDesc => ({ w: 'FW', h, children })
    const blue = [0.2, 0.4, 1, 1]
    const box = this.newBox<ScrollBox>({ type: 'scrollbox', top_space: 30, gap: 20 })
    box.addItems([
      row(100, css.boxCRBtn([50, 0], 'BallL', 'offline', '', blue, 'mark1')),
      row(100, css.boxCRBtnR([50, 0], 'BallR', 'online', '', [1, 0.4, 0, 1], 'mark2')),
      row(120, css.btnCRX([50, 10], 'Locked', '', '', blue, '8', '2')),
      row(120, css.btnCRXBig([100, 10], 'Plain', '', '', blue, '6')),
      row(
        120,
        css.btnSwchS([130, 60], 'Switch', 1),
        css.btnXS75([375, 60], 'Text', 220, 'Play'),
        css.boxQuickMenu([620, 60], 'Icon', 'btn100_quick', 1),
      ),
      row(100, css.btnMainMenuItemL([50, 0], 'RowL', 'Gifts', 'gift')),
      row(100, css.btnMainMenuItemR([50, 0], 'RowR', 'Player', 'user')),
      row(200, css.BtnAdMainUI([375, 100], 'Login', 'Online', 'online', 1)),
      row(
        280,
        { css: css.btnRoom([190, 140], 'room', 'Room', 1, 0, 500), scale: 0.8 },
        { css: css.boxDpaGame([560, 140], 'contest', 'Contest', '12:00'), scale: 0.8 },
      ),
    ])
    return box
  }
  /**
   * Works on built items, so it has to wait until the list exists. `requireItem` is used because
   * every id here is expected to be present.
   */
  override _OnFrmShowed() {
    const { uiBox, appEnv } = this
    const locked = uiBox.requireItem<ChallengeButton>('Locked')
    const login = uiBox.requireItem<LoginButton>('Login')
    locked.setLock(1)
    locked.setAR(1)
    // Staggers the entrance by position in the list: BallL gets 0, BallR 10, and so on up to 40
    // for RowR.
    for (const [i, id] of ['BallL', 'BallR', 'Locked', 'RowL', 'RowR'].entries())
      uiBox.requireItem<BallButton>(id).show(10 * i)
    login.startLogin()
    // Leaves the login button in its started state for a while, so both that state and the
    // finished one can be seen.
    appEnv.form.setTimeout(2000, () => login.loginDone(), this)
  }
}

export default gameWith(appEnv =>
  appEnv.screens.show(
    () => new Gallery(appEnv),
    uiPadFrmStack,
    {},
    () => {},
  ),
)
