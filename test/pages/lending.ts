/** The table behind the menus. A tap lends it to a game of 8-ball that only shows its rack, the next one ends the game. */

import type { Install, Page } from '#host/types.ts'
import ixoEnv, { type Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { rack8Ball } from '#pool/ixo/Pool/game/rules/racks.ts'
import type { RuleLogic } from '#pool/ixo/Pool/game/rules/types.ts'
import { stubScreen } from '#pool/ixo/Pool/game/screenFixture.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import { AppEnv } from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import { AppGameFrm } from '#pool/ui/table/app_game.ts'

/**
 * Adds the page's handle to the shared `Page` type. `ixo` is null while no game holds the table,
 * and `log` keeps the calls in the order they came.
 */
declare module '#host/types.ts' {
  interface Page {
    /** Of the page "lending". */
    lending: { app: AppEnv; ixo: Ixo | null; log: string[]; open(env?: Install<Ixo>): Ixo; close(): void }
  }
}

export default (page: Page) => {
  const app = new AppEnv(page)
  const log: string[] = []
  // Makes a callback that ignores its arguments, logs `text` and returns nothing.
  const tell = (text: string) => () => void log.push(text)
  // Replaces `main` as a whole, so these two members are all it has on this page.
  Object.assign(app.data, { main: { tabDecal: '', addHubView: tell('hears of marks') } })

  page.lending = {
    app,
    ixo: null,
    log,
    // Puts the logic and the screen on the game before `env` and the two `init` calls run, so that
    // they find them. It keeps the game in `this.ixo`, so call it as a method and close an earlier
    // game first.
    open(env = game_env) {
      const ixo = ixoEnv(newRecord(app, 'Pool', 'Test'))
      this.ixo = ixo
      const logic: Partial<RuleLogic> = { name: 'lgcTest', balls: [], clearBalls: tell('balls cleared') }
      ixo.gameLogic = logic as RuleLogic
      const startVO = { rule: {}, OnGameEnvLoaded: tell('table stands') }
      stubScreen(ixo, startVO, { startGame: () => startGame(ixo, page, log) })
      env(ixo, page)
      ixo.init()
      ixo.gameEnv.init()
      return ixo
    },
    // Closes the game's table before freeing the game itself, then clears `ixo` so that the next
    // tap opens a new one. Without a game it does nothing.
    close() {
      this.ixo?.gameEnv.closeGame()
      this.ixo?.free()
      this.ixo = null
    },
  }
  page.init = () => {
    app.gameFrame = new AppGameFrm(app)
    app.playMusic('menu.mp3')
    app.gameFrame.showGame('8Ball', { seed: 7 })
    page.form.getLayer('hud').setUIEvent(1)
    // `ixo` is the whole state of the switch: a game there means close, null means open.
    const tap = () => (page.lending.ixo ? page.lending.close() : page.lending.open())
    page.form.getLayer('hud').addHud({
      type: 'key',
      pos: [20, 20],
      w: 120,
      h: 120,
      state_up: { type: 'box', coner: 60, color: [1, 1, 1, 0.3] },
      OnClick: tap,
    })
    page.form.setDisplay(1)
  }
}

/**
 * Racks the balls and points the camera at them. No shot follows, so the table stays as it is set
 * here.
 */
function startGame(ixo: Ixo, page: Page, log: string[]) {
  log.push('game starts')
  const { stage, appEnv } = ixo
  // Object numbers start after 6, so ball 1 becomes object 7 and ball 8 object 14. The fixed seed
  // gives the same rack each time.
  for (const { ball, x, y } of rack8Ball(new page.tqz.TQZRandom(7)).balls)
    stage.commitActiveObjCldInfo(stage.addActiveObj(6 + ball, [x, y, 0.55], 0))
  // The view is bound to the frame's picture before the frame is told that the game can be shown.
  const view = stage.getMajorView()
  const { gameFrame } = appEnv
  view.setActive(1)
  view.bind2GraphicImg(gameFrame.gameImg)
  gameFrame.gameReady2Show()
  view.setCamSpring(0.1)
  view.setTgtCamPos([26, 50, 9])
  view.setTgtCamTgt([50, 50, 0])
}
