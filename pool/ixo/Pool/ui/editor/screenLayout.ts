import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { WHITE } from '#pool/ui/css/style.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { type MatchActions, matchLayout, PANEL } from '../match/layout.ts'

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

function replayLayout(css: GameCss): ItemDesc {
  const { txt, uiBottomGap } = css
  const buttons = [txt.上一回合, txt.下一回合, txt.最新回合].map((text, i) =>
    css.stdBtn([(i - 1) * 220, 35], `BtnReplay${i}`, 200, text, [0, 0.4, 0.8, 1], WHITE),
  )
  return {
    type: 'icon',
    id: 'ReplayBox',
    pos: ['FW/2', `FH-${120 + uiBottomGap}`],
    w: 'FW-50',
    h: 200,
    ...MID,
    display: 0,
    obj: PANEL,
    children: [css.txtLarge([0, -50], 'ReplayTitle', txt.回放中, 'FW-60', 1, WHITE, 1, 1), ...buttons],
  }
}

/** A match's HUD and a replay bar, all hidden. There is no match, so their buttons do nothing. */
export function screenLayout(css: GameCss): ItemDesc {
  const match = matchLayout(css, NO_ACTIONS)
  return { ...match, children: [...(match.children ?? []), replayLayout(css)] }
}
