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

/** The HUD of a match, completely hidden. Its buttons do nothing, since there is no match. */
export const screenLayout = (css: GameCss) => matchLayout(css, NO_ACTIONS)
