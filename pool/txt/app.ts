/*
 * Gathers the text groups of the app into one table for one language and hangs it on the page.
 * `installApp` receives the language's chooser `t`, finds the name of the game, and passes both to
 * `appTexts`, whose result becomes `page.cssLib.txt`. The general words are spread first, so a
 * group listed after them wins if both use the same key. `page.cssLib` must exist before the
 * install runs.
 */
import type { Page, PropertyName } from '#host/types.ts'
import { uiBindingPhone, uiLogin, uiReg, uiResetPswd } from './app/account.ts'
import * as errors from './app/errors.ts'
import { gift, giftInfo } from './app/gifts.ts'
import { medals } from './app/medals.ts'
import * as menus from './app/menus.ts'
import { ARGame, timeNotify } from './app/notices.ts'
import * as profile from './app/profile.ts'
import { marks, quest } from './app/quests.ts'
import * as talk from './app/talk.ts'
import { distance, time } from './app/times.ts'
import { tips } from './app/tips.ts'
import { words } from './app/words.ts'
import type { Say } from './language.ts'

/** Every text of the app in one language, by its simplified Chinese phrase. */
export const appTexts = (t: Say, appName: string) => ({
  ...words(t, appName),
  tips: tips(t),
  error: errors.error(t),
  bindphoneError: errors.bindphoneError(t),
  loginError: errors.loginError(t),
  addLikeError: errors.addLikeError(t),
  chatError: errors.chatError(t),
  delFansError: errors.delFansError(t),
  postGiftError: errors.postGiftError(t),
  gameMsg: talk.gameMsg(t),
  time: time(t),
  distance: distance(t),
  games: talk.games(t),
  chat: talk.chat(t),
  note: talk.note(t),
  gameInfo: talk.gameInfo(t),
  uiLogin: uiLogin(t),
  uiReg: uiReg(t),
  uiMainDock: menus.uiMainDock(t),
  uiMu: menus.uiMu(t),
  uiMineTab: profile.uiMineTab(t),
  uiAddBdy: menus.uiAddBdy(t),
  uiChange: profile.uiChange(t),
  uiSet: profile.uiSet(t),
  uiBindingPhone: uiBindingPhone(t),
  uiResetPswd: uiResetPswd(t),
  uiMessageRmd: profile.uiMessageRmd(t),
  uiPrivacy: profile.uiPrivacy(t),
  uiCommon: profile.uiCommon(t),
  gift: gift(t),
  giftInfo: giftInfo(t),
  boxDragReload: menus.boxDragReload(t),
  uiUserInfo: menus.uiUserInfo(t),
  gameError: menus.gameError(t),
  storyGameTips: menus.storyGameTips(t),
  medals: medals(t),
  marks: marks(t),
  timeNotify: timeNotify(t),
  ARGame: ARGame(t),
  quest: quest(t),
})

/**
 * Follows the table by itself: a key added to a group is known here at once.
 */
export type AppTexts = ReturnType<typeof appTexts>

/** Gives the app its texts. The edition may name the game otherwise. */
export const installApp = (t: Say) => (page: Page) => {
  // `t` chooses among property names here, not texts; the type argument has each name checked.
  const name = page.tqz.System.getProperty(t<PropertyName>('AppName_CN', 'AppName_EN', 'AppName_TW'))
  // With `||`, an empty name falls back to the built-in one, just like a missing name.
  page.cssLib.txt = appTexts(t, name || t('AR台球君主', 'AR Cue Regent', 'AR撞球君主'))
}
