/**
 * A game of 8-ball for one: aim, pull, strike. A small screen stands in for the real one.
 *
 * `&hand`: each turn begins with the cue ball in hand. `&tips`: a stage that teaches everything. `&guide`: one that forces a
 * key. `&bar`: the cue is drawn on a bar.
 */
import type { Install, Page } from '#host/types.ts'
import data_cfg_kestrom from '#pool/data/editions/data_cfg_kestrom.ts'
import type { AimRule } from '#pool/ixo/Pool/game/aimRule.ts'
import lgc_8ball from '#pool/ixo/Pool/game/eightBall/lgc_8ball.ts'
import ixoEnv, { type Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import lgc_player8ball from '#pool/ixo/Pool/game/rules/lgc_player8ball.ts'
import { stubScreen } from '#pool/ixo/Pool/game/screenFixture.ts'
import game_env from '#pool/ixo/Pool/game/table/game_env.ts'
import txt_game from '#pool/ixo/Pool/txt/txt_pool_game_chs.ts'
import stAim from '#pool/ixo/Pool/ui/aim/stAim.ts'
import stAimX from '#pool/ixo/Pool/ui/aim/stAimX.ts'
import type { AimEnterVO } from '#pool/ixo/Pool/ui/aim/types.ts'
import cssPoolGame from '#pool/ixo/Pool/ui/css/cssPoolGame.ts'
import stChooseHole from '#pool/ixo/Pool/ui/pocketCall/stChooseHole.ts'
import stShootRun from '#pool/ixo/Pool/ui/shot/stShootRun.ts'
import dlgCuePos from '#pool/ixo/Pool/ui/spin/dlgCuePos.ts'
import app_env from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import app_css from '#pool/ui/css/app_css.ts'
import { dialogs } from '#pool/ui/dialogs.ts'
import { AppGameFrm } from '#pool/ui/table/app_game.ts'

interface AimPage {
  ixo: Ixo
  /** Calls that the screen got. */
  log: string[]
  /**
   * `startGame` reads it when it runs, and hands this object to the table and its logic.
   */
  rule: AimRule
  /** How the next turn begins. */
  turn: AimEnterVO
  /** Called in place of the next turn. */
  ended?: (() => void) | null
}
declare module '#host/types.ts' {
  interface Page {
    /** Of the page "aim". */
    aiming: AimPage
  }
}

export const imports = () => [app_env, data_cfg_kestrom, app_css, 'txt/txt_chs', ...dialogs]
/** The page with a way of aiming. */
export const aimWith = (aiming: Install<Ixo>) => (page: Page) => {
  // Nothing is built on import; the table is set up when the host calls `init`.
  page.init = () => open(page, aiming)
}
/**
 * Without a `location`, as outside a browser, no option is set and the page uses `stAimX`.
 */
const asks = (name: string) => typeof location === 'object' && new URLSearchParams(location.search).has(name)
export default aimWith(asks('bar') ? stAim : stAimX)

function open(page: Page, aiming: Install<Ixo>) {
  page.initCSSLib()
  const { appEnv: app } = page
  const asks = (name: string) =>
    typeof location === 'object' && new URLSearchParams(location.search).has(name)
  Object.assign(app.data, { main: { userId: 'u1', tabDecal: '', addHubView() {}, NTSendLog() {} } })
  for (const state of app.liveStates) state.init(app)
  app.gameFrame = new AppGameFrm(app)
  app.gameFrame.showGame('8Ball', { seed: 7 })
  page.form.setDisplay(1)

  const ixo = ixoEnv(newRecord(app, 'Pool', 'Aim'))
  ixo.isOfflineGame = 1
  ixo.data.gameUsers.push({ userId: 'u1', userName: 'You' }, { userId: 'u2', userName: 'Emma' })
  txt_game(ixo)
  cssPoolGame(ixo)
  lgc_player8ball(ixo)
  const states = [game_env, lgc_8ball, aiming, stShootRun, stChooseHole, dlgCuePos]
  // Each install adds its part to `ixo`, so all of them run before `ixo.init` and `initStates`.
  for (const install of states) install(ixo, page)
  ixo.init()

  const tips = { spinTip: 1, jumpTip: 1, accTip: 1, dragTip: 1, aimTip: 1, dragPowerTip: 1 }
  // A missing option spreads `false`, which adds nothing. `guide` comes last and wins: with
  // `&tips&guide`, `spinTip` is 2 and the other five tips are 1.
  const rule = { aimAid: 2, ai: 0, ...(asks('tips') && tips), ...(asks('guide') && { spinTip: 2 }) }
  const test: AimPage = { ixo, log: [], rule, turn: asks('hand') ? { placeCue: 1 } : {} }
  page.aiming = test
  // The screen's callbacks are in place before the states and the table are started below.
  addScreen(test)
  ixo.gameUIBox = page.form.getLayer('hud').addHud({ w: page.getW(), h: page.getH() })
  page.form.getLayer('hud').setUIEvent(1)
  ixo.initStates()
  ixo.gameEnv.init()
}

/** Starts the game, and goes from shot to shot. */
function addScreen(test: AimPage) {
  // The callbacks hold on to `test` itself, so what a test changes in `page.aiming` later takes
  // effect here, and `log` is the array it reads.
  const { ixo, log } = test
  const tell = (name: string) => () => void log.push(name)
  const nextTurn = () => {
    // Read from the logic before the switch: the finished shot decides whether the cue ball is in
    // hand next.
    const { placeCue, pickUpCue } = ixo.gameLogic.newRndVO
    ixo.gameLogic.logAimStart()
    // `test.turn` is spread last, so with `&hand` its `placeCue: 1` overrides what the last shot
    // decided.
    ixo.switchState(ixo.stAim, 0, { placeCue, pickUp: pickUpCue, ...test.turn })
  }
  stubScreen(
    ixo,
    { rule: test.rule },
    {
      startGame() {
        const { gameEnv, gameLogic, stage, appEnv, page } = ixo
        gameEnv.gameRule = test.rule
        // A stage with balls of its own gives the logic a listener with the rule, set before
        // `initGame`.
        if (test.rule.balls) gameLogic.listener = { rule: test.rule }
        gameLogic.initGame()
        // The fixed seed starts each game from the same state.
        gameLogic.initRound({ round: 0, initState: { seed: 7 } })
        const view = stage.getMajorView()
        view.setActive(1)
        view.bind2GraphicImg(appEnv.gameFrame.gameImg)
        appEnv.gameFrame.gameReady2Show()
        page.tqz.DBOut('Game starts')
        ixo.gameLogic.logAimStart()
        ixo.switchState(ixo.stAim, 0, test.turn)
        log.push('start')
      },
      chooseNewRoundState() {
        log.push('next')
        // With `ended` set no new aim begins, and the table stays as the shot left it until the
        // test acts.
        if (test.ended) test.ended()
        else nextTurn()
      },
      showOverState: tell('over'),
      enterWaitSyncState: tell('wait'),
      closeGame: tell('close'),
      hideButtons: tell('hideButtons'),
      showButtons: tell('showButtons'),
      hideTopbox: tell('hideTopbox'),
      showTopbox: tell('showTopbox'),
      // Unlike most of its neighbours this one also does the work: the time is logged and a timer
      // runs on the form, so time limits take effect.
      startTimer: (ms, func, obj) => {
        log.push(`clock ${ms}`)
        ixo.ixoForm.setTimeout(ms, func, obj)
      },
      hideTimer: tell('hideTimer'),
      roundStart() {},
      ballDroped() {},
      showInfo: text => void log.push(text),
    },
  )
}
