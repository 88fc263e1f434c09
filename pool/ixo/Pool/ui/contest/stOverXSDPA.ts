/*
 * Fades in the end screen of a contest as one state of the game. init builds the layout with most
 * parts hidden, enter fills in score and rank and starts the staggered fades, and leave fades the
 * whole box out. The badges come from a timer that enter starts. The home button hands over to the
 * game's screen, which closes the game.
 */
import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, GMXS, PZGM } from '#pool/ui/css/style.ts'
import { TINTS, VIGNETTE } from '#pool/ui/css/veil.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { BADGES_H, clipped, RESULT_BOX, resultRows, rotationOf, SCORE, text } from '../result/layout.ts'
import { fadeLater, spin } from '../result/star.ts'
import { detachTable } from '../shot/detach.ts'
import { rankText } from './rankText.ts'

/**
 * The order matters: enter derives the speed of each glow from its index.
 */
const GLOWS = ['ImgGlow', 'ImgGlow2']

interface ContestOverVO {
  isReplay: boolean
}

/** The result of a contest game: score, badges, and the player's rank or his best score in practice. */
class stOverXSDPA implements GameState<ContestOverVO> {
  readonly name = 'stOverXSDPA'
  /**
   * Set by init, which must therefore run before enter and leave.
   */
  uiBox!: Item

  constructor(readonly ixo: Ixo) {}

  init(ixo: Ixo) {
    this.uiBox = ixo.gameUIBox.appendNewChild(resultLayout(ixo.cssLib, () => this.OnHomeClick()))
  }

  enter(_before: GameState | null, { isReplay }: ContestOverVO) {
    const { ixo, uiBox } = this
    const { page } = ixo
    const item = (id: string) => uiBox.requireItem(id)
    const score = ixo.lgcDpa.curScore
    detachTable(ixo)
    ixo.gameEnv.aimObj.setDisplay(0)
    uiBox.setUIEvent(1)
    uiBox.fadeIn(0, EASE.brake)
    item('HudBG').setColor(score > 0 ? TINTS.gold : TINTS.blue)
    // A score below zero is shown as 0.
    item('HudScore').setText(grouped(Math.max(score, 0)))
    // In practice this call also stores a new best score. Calling it twice for one result would
    // compare the score with itself and no longer report a record.
    item('TxtRank').setText(rankText(ixo, isReplay))

    fadeLater(item('HudBG'), 20, EASE.in, 20)
    fadeLater(item('BoxRank'), 20, EASE.overshoot, 30)
    // Without points the list is empty, so both glows keep the hidden state of their layout.
    for (const [i, id] of score > 0 ? GLOWS.entries() : []) {
      fadeLater(item(id), 0, EASE.brake, 40)
      // Both glows turn at different speeds: with a random value of 0.5, the first gets 0.015 and
      // the second 0.005.
      spin(rotationOf(item(id)), 0.01 * (1 - i + page.tqz.random()))
    }
    ixo.ixoForm.setFrameout(50, this.addBadges, this)
    fadeLater(item('HudLine'), 10, EASE.out, 50)
    fadeLater(item('HudScore'), 10, EASE.brake, 65)
    fadeLater(item('BtnHome'), 0, EASE.brake, 75)
    page.tqz.Audio.play(page.genPageURL('audio/Game_win.wav'))
  }
  leave() {
    detachTable(this.ixo)
    // Input goes off at once, so that the home button does not react while the box is still
    // fading.
    this.uiBox.setUIEvent(0)
    this.uiBox.fadeOut(0, EASE.inOut)
  }

  addBadges() {
    const { utBages } = this.ixo
    utBages.addBages(this.uiBox.requireItem<ScrollBox>('HudBages'), utBages.genCommonBages(0, 0))
  }
  OnHomeClick() {
    this.ixo.uiGameUI.closeGame()
  }
}

function resultLayout(css: GameCss, home: () => void): ItemDesc {
  const { stars, badges, line, keys } = resultRows(css)
  // The score and the glows share this height, which keeps the light centred behind the number.
  const scoreY = stars - 130
  // The parts stay undisplayed until enter fades them in. "as const" keeps the type "icon" a
  // literal, which a plain object would widen to string.
  const hidden = { type: 'icon', display: 0, ui_event: 0 } as const
  const glow = (id: string): ItemDesc => ({
    ...hidden,
    id,
    pos: ['FW/2', scoreY],
    w: 620,
    h: 620,
    ...MID,
    obj: { type: 'image', spl: PZGM, image: 'img_glow', color: [1, 0.86, 0.5, 0.35], blend_mode: 1 },
    anis: [fade(20, 0, 0, 0.5), { type: 'tmfx', mode: 'rotate' }],
  })
  const score = text('HudScore', 132, { display: 0, obj: SCORE })
  return {
    ...RESULT_BOX,
    children: [
      { ...hidden, id: 'HudBG', w: 'FW', h: 'FH', obj: { type: 'box' }, anis: [fade(10, 0, 0)] },
      VIGNETTE,
      ...GLOWS.map(glow),
      { type: 'scrollbox', id: 'HudBages', pos: [0, badges], w: 'FW', h: BADGES_H },
      {
        ...clipped('BoxScore', 0, 150, { ...score, anis: [fade(10, 0, 150, 1, 1)] }),
        pos: ['FW/2', scoreY],
      },
      {
        ...hidden,
        id: 'BoxRank',
        pos: ['FW/2', stars + 45],
        w: 'FW*7/10',
        h: 96,
        ...MID,
        obj: { type: '3x3', spl: GMXS, image: 'box_over_stage', size3x3: [46, 46, 46, 46] },
        anis: [fade(20, 0, 0, 0.8)],
        children: [text('TxtRank', css.txtSize.huge, { w: 'FW-80' })],
      },
      {
        ...hidden,
        id: 'HudLine',
        pos: ['FW/2', line],
        w: 'FW*6/10',
        h: 40,
        ...MID,
        obj: { type: 'image', spl: GMXS, image: 'fx_over_05', blend_mode: 1 },
        anis: [fade(10, 0, 0, 0.7)],
      },
      roundButton('BtnHome', 'btn_over_home', home, {
        pos: ['FW/2', keys],
        w: 130,
        h: 130,
        display: 0,
        anis: [fade(10, -20, 0)],
      }),
    ],
  }
}

/**
 * Gives the state that addState registers under this name a type on ixo, so that other screens can
 * switch to it.
 */
declare module '../../game/ixo.ts' {
  interface Ixo {
    stOverXSDPA: stOverXSDPA
  }
}
export default (ixo: Ixo) => ixo.addState('stOverXSDPA', new stOverXSDPA(ixo))
