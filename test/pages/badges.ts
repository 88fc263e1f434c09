/** Badges of a game, earned and empty. `&wins=12` puts the box of that many wins before them. */
import type { ScrollBox } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import ixoEnv, { type Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import txt_cn from '#pool/ixo/Pool/txt/txt_pool_game_chs.ts'
import txt_en from '#pool/ixo/Pool/txt/txt_pool_game_en.ts'
import { bagOf } from '#pool/ixo/Pool/ui/badges/bag.ts'
import utBages from '#pool/ixo/Pool/ui/badges/utBages.ts'
import cssPoolGame from '#pool/ixo/Pool/ui/css/cssPoolGame.ts'
import app_cn from '#pool/txt/txt_chs.ts'
import app_en from '#pool/txt/txt_en.ts'
import { AppEnv } from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import css from '#pool/ui/css/app_css.ts'

declare module '#host/types.ts' {
  interface Page {
    /** Of the page "badges". */
    badges: Ixo
  }
}

export default (page: Page) => {
  // Picks both sets of texts: the app's at once, the game's later in `init`, when there is an
  // `ixo` to hold them.
  const english = page.tqz.System.getProperty('Language') === 'EN'
  css(page)
  ;(english ? app_en : app_cn)(page)
  page.init = () => {
    page.initCSSLib()
    const ixo = ixoEnv(newRecord(new AppEnv(page), 'Pool', 'Test'))
    ;(english ? txt_en : txt_cn)(ixo)
    cssPoolGame(ixo)
    utBages(ixo)
    ixo.init()
    page.badges = ixo
    // Outside a browser `location` is undefined; the search is then empty and the wins are 0.
    const wins = Number(new URLSearchParams(globalThis.location?.search).get('wins') ?? 0)
    // Set before `addBages` runs, which builds the list.
    ixo.utBages.winCombo = wins
    // No match is running here, so this gives the badges a `gameInfo` with a stake of 10 chips in
    // place of a real game screen.
    Object.assign(ixo, { uiGameUI: { dataGame: { gameInfo: { chip: 10 } } } })
    const hud = page.form.getLayer('hud')
    hud.setUIEvent(1)
    const list = hud.addHud({ type: 'scrollbox', pos: [0, 300], w: 750, h: 500 }) as ScrollBox
    // `bagOf` turns the counts into the bag to show; the names missing from this object are the
    // ones that appear as empty.
    ixo.utBages.addBages(
      list,
      bagOf({ maxCombo: 5, powerBall: 3, wallPot: 12, break2Win: 1, quickScore: 1000 }, 0),
    )
    page.form.setDisplay(1)
  }
}
