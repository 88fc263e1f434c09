import type { GameCss } from '../css/cssPoolGame.ts'
import { type MatchActions, matchLayout } from '../match/layout.ts'

const idle = () => {}
const NO_ACTIONS: MatchActions = {
  menu: idle,
  chat: idle,
  speedUp: idle,
  user: idle,
  startReplay: idle,
  leave: idle,
  hideChat: idle,
  say: idle,
  hideMenu: idle,
  otherRounds: idle,
  surrender: idle,
  share: idle,
  hideRounds: idle,
}

/** A match's HUD, all hidden. There is no match, so its buttons do nothing. */
export const screenLayout = (css: GameCss) => matchLayout(css, NO_ACTIONS)
