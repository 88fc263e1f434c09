import { SwipeBack } from '../frames/swipe.ts'
import { AppGameFrm } from '../table/app_game.ts'
import type { AppEnv } from './app_env.ts'
import { makeData } from './data.ts'
import { registerEffects } from './effects/effects.ts'
import { callAll } from './modules.ts'
import { hookAdverts } from './platform/adverts.ts'

const SAMPLE_RATE = 22050
/** The start counts as an advert that was shown this long ago, ms, so that the first one comes earlier. */
const ADVERT_LEAD = 4 * 60_000

/** Runs everything between the page's first tick and its first screen, in order. */
export function startApp(appEnv: AppEnv) {
  const { page, form, liveStates } = appEnv
  const { tqz } = page
  countStart(appEnv)
  // This is the first item of its layer, as the table lies behind all screens.
  appEnv.gameFrame = new AppGameFrm(appEnv)
  appEnv.gameFrame.showGame('None', {})
  startSound(appEnv)
  form.getLayer('dialog').setDisplay(0)
  appEnv.pmtLayer.setDisplay(0)
  addItems(appEnv)
  appEnv.effects = form.getEffects()
  appEnv.pathFxId = registerEffects(appEnv.effects)
  page.addEvent('appevent', onVisibilityChange, appEnv)
  makeData(appEnv)
  callAll([
    ...liveStates.map(state => () => {
      tqz.DBOut(`Init live-state: ${state.name}`)
      state.init(appEnv)
    }),
    ...liveStates.map(state => () => state.postInit?.(appEnv)),
  ])
  form.setDisplay(1)
  showFirst(appEnv)
  appEnv.requestHiddenCfg()
  if (!appEnv.isNewDevice) appEnv.initPushAlam()
  hookAdverts(appEnv)
  appEnv.adShowTime = tqz.now() - ADVERT_LEAD
  tqz.System.setMultipleTouch(0)
  appEnv.loadAudio('MatchLoop', 'audio/matching.wav')
}

function countStart(appEnv: AppEnv) {
  const { page } = appEnv
  const stored = page.getCookie('QEV', 'OldDevice')
  appEnv.isNewDevice = stored ? 0 : 1
  appEnv.appStartCnt = (Number.parseInt(stored, 10) || 0) + 1
  page.setCookie('QEV', 'OldDevice', String(appEnv.appStartCnt), 0)
}

/** Resets the audio device. That unmutes all groups, so the sound option is applied again. */
function startSound({ page, gameOpts }: AppEnv) {
  const { Audio } = page.tqz
  Audio.reset(SAMPLE_RATE)
  Audio.start()
  if (!gameOpts.sound) Audio.setGroupEnable(0, 0)
}

function addItems(appEnv: AppEnv) {
  const { baseLayer, cssLib } = appEnv
  baseLayer.addHud({ id: 'FreeTrigger', w: 0, h: 0, display: 0, OnFree: () => release(appEnv) })
  appEnv.uiFrmBox = baseLayer.addHud({ id: 'UIFrmBox', w: 0, h: 0, ui_event: 1 })
  // The strip for the swipe back lies in front of the frames, below the title bar.
  appEnv.swipeBack = new SwipeBack(appEnv, cssLib.titleH + cssLib.uiTopGap + 20)
}

function showFirst(appEnv: AppEnv) {
  const { page, data } = appEnv
  if (page.getCookie('QEV', 'HaveHotSvn')) {
    page.tqz.System.hideSplashScreen()
    data.main.startHotSvn()
  } else appEnv.showFirstUI()
}

/** Called when the page has become visible or hidden. */
function onVisibilityChange(this: AppEnv, _kind: 1, shown: boolean) {
  if (!shown) return
  const { page, data } = this
  const { main } = data
  if (main.retryFullLogin) {
    main.needPmtManInfo = 1
    main.retryNT()
  }
  page.tqz.PushService?.setBadge(0)
  const time = page.getCookie('AppEvent', 'InactiveTime')
  if (time) main.NTSendLog('AppSwitchOut', { time })
  main.NTSendLog('AppSwitchBack', {})
  page.setCookie('AppEvent', 'InactiveTime', '', 0)
  startSound(this)
}

function release(appEnv: AppEnv) {
  callAll([
    () => appEnv.gameFrame.closeGame(),
    () => appEnv.stack.release(),
    () => appEnv.filters.release(),
    ...appEnv.uiSFXs.map(sfx => () => sfx.release()),
  ])
}
