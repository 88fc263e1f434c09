import type { ItemDesc } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { WHITE } from '../../css/style.ts'

/** Room for the button that leads back, and a gap. */
const BUTTON_W = 240

/** Title bar with a button that leads back to where the player came from. */
export function backTitle(css: CssLib, title: string, from: string, back: () => void): ItemDesc[] {
  const { titleH, topGap, uiTopGap, scrW } = css
  const middle = topGap + (titleH - topGap) / 2 + uiTopGap
  return [
    css.boxUITitle([0, 0], 'TitleBar', null, ''),
    css.txtSHuge([scrW / 2, middle], 'Title', title, scrW - 2 * BUTTON_W, 1, WHITE, 1, 1, 1),
    {
      css: css.btnMixUITitle([0, middle - titleH / 2], 'BtnBack', from, WHITE, 0, 'ui_tbtn_back'),
      OnClick: msg => {
        if (msg === 1) back()
      },
    },
  ]
}
/** Where the content of such a page begins. */
export const belowTitle = ({ titleH, uiTopGap }: CssLib) => titleH + uiTopGap + 20
