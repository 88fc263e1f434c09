/*
 * Prepares a match's HUD and returns the objects that control it in a single record. The camera
 * views and sounds are registered with the game first, then the controllers are created around the
 * items of the box. The screen is only passed on or asked to close.
 */
import { GMXS } from '#pool/ui/css/style.ts'
import { type GameUI, sessionOf } from '../../game/screen.ts'
import { Banner } from './banner.ts'
import { PoolBars } from './bars/poolBars.ts'
import type { MatchBox } from './box.ts'
import { MatchChat } from './chat.ts'
import { KickTimer, ShotClock } from './clocks.ts'
import { MatchMenu } from './menu.ts'
import { ScorePopups } from './popups.ts'
import { RoundList } from './rounds.ts'
import { Sharing } from './sharing.ts'
import { TopBar } from './top.ts'

/**
 * Derived from the function, so a new controller appears in the type by itself.
 */
export type MatchParts = ReturnType<typeof createMatchParts>

/** Prepares the HUD of a match, and creates the objects that control its items. */
export function createMatchParts(screen: GameUI, box: MatchBox) {
  const { ixo, dataGame } = screen
  ixo.gameUIBox = box
  ixo.camBox = box.camBox
  ixo.camImg = box.camImg
  ixo.boxMasterCam = box.boxMasterCam
  ixo.imgMasterCam = box.imgMasterCam
  ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
  ixo.loadAudio('Timeout', 'ixo/Pool/audio/wrong.wav')
  const { topBox } = box
  if (dataGame) topBox.btnMenu.setDisplay(0)
  else topBox.btnMenu.setBtnImg(GMXS, 'btn_close')

  // A game may supply its own bars. The pool bars step in if it has no such method or the method
  // returns nothing.
  const bars = ixo.createBallBars?.(box) ?? new PoolBars(ixo, box)
  // Created ahead of the record because `Sharing` needs this same list.
  const rounds = new RoundList(ixo, box.rndListBG, dataGame, bars)
  return {
    bars,
    rounds,
    banner: new Banner(box.infoFrm, ixo.ixoForm),
    chat: new MatchChat(ixo, dataGame, box, screen),
    clock: new ShotClock(ixo, box, [topBox.timeBox1, topBox.timeBox2]),
    kick: new KickTimer(ixo, box.waitBox, dataGame),
    menu: new MatchMenu(ixo, dataGame, box.menuBG, () => screen.closeGame()),
    popups: new ScorePopups(ixo, box),
    sharing: new Sharing(ixo, dataGame, box, rounds, screen),
    top: new TopBar(box, dataGame, sessionOf(ixo.appEnv)?.userId),
  }
}
