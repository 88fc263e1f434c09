import type { Flag, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { CUP_VEIL, TINTS } from '#pool/ui/css/veil.ts'
import { cupLayout, type Outcome, playCup, spinGlow } from '#pool/ui/dialogs/talk/cup.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { fade } from '../aim/buttons.ts'
import { detachTable } from '../shot/detach.ts'

export interface CupOverVO {
  /** User id of the winner, "DRAW", or "WIN" after a lesson. */
  winner?: string | null
  /** Set when a lesson has ended. */
  demo?: Flag
  /** Wins in a row before an online match. */
  curWinCombo?: number | null
  /** Set after the replay of a contest game. */
  isReplay?: boolean
}

/** Base of the results that first play a video with a cup over the table, and then show badges and buttons. */
export abstract class CupResult implements GameState<CupOverVO> {
  abstract readonly name: string
  uiBox!: Item
  initVO: CupOverVO = {}
  isWinner: 0 | 1 = 0
  /** How far the cup is above the middle of the page, and how far the badges are below it. */
  protected readonly cupRise: number = 200
  protected readonly badgesDrop: number = 60
  #hasShownAdvert = false

  constructor(readonly ixo: Ixo) {}

  /** Items that a variant adds to the page. */
  protected extraItems(): ItemDesc[] {
    return []
  }
  /** Stores the outcome, and returns the one for which a video is played. */
  protected abstract decide(vo: CupOverVO): Outcome
  /** The share button, which stays hidden. */
  protected shareButton(share: () => void): ItemDesc {
    const { txtPzgmSpl, uiBottomGap } = this.ixo.cssLib
    return {
      type: 'key',
      id: 'BtnShare',
      pos: ['FW/2+210', `FH-${uiBottomGap + 120}`],
      w: 220,
      h: 84,
      ...MID,
      display: 0,
      state_up: { type: 'image', spl: txtPzgmSpl, image: 'btn_win_share' },
      ...onTap(share),
    }
  }
  protected item<T extends Item = Item>(id: string) {
    return this.uiBox.requireItem<T>(id)
  }

  init({ cssLib: css, gameUIBox }: Ixo) {
    const top = css.scrH / 2 + this.badgesDrop
    const buttonY = css.scrH - css.uiBottomGap - 120
    this.uiBox = gameUIBox.appendNewChild({
      w: 'FW',
      h: 'FH',
      display: 0,
      children: [
        {
          type: 'icon',
          w: 'FW',
          h: 'FH',
          ui_event: 1,
          obj: { type: 'box', color: [0.08, 0.05, 0.04, 0.55] },
        },
        CUP_VEIL,
        { type: 'scrollbox', id: 'BoxBage', pos: [0, top], w: 'FW', h: buttonY - 60 - top },
        { ...cupLayout(['FW/2', `FH/2-${this.cupRise}`]), anis: [fade(10, 0, 0)] },
        ...this.extraItems(),
        {
          css: css.stdBtnSure(['FW/2', buttonY], 'BtnOK', 200, css.txt.确定),
          anis: [fade(10, 0, 0)],
          ...onTap(() => this.closeGame()),
        },
      ],
    })
  }

  enter(_before: GameState | null, vo: CupOverVO) {
    const { ixo, uiBox } = this
    const { page, uiGameUI, gameEnv, appEnv } = ixo
    this.initVO = vo
    uiGameUI.hideButtons()
    uiGameUI.hideSpeedButton()
    detachTable(ixo)
    gameEnv.aimObj.setDisplay(0)
    uiBox.toFront()
    uiBox.setDisplay(1)
    for (const id of ['ImgGlow', 'BtnOK']) this.item(id).setDisplay(0)
    this.item<ScrollBox>('BoxBage').clearItems()
    const outcome = this.decide(vo)
    const tint = outcome === 'draw' ? TINTS.blue : outcome === 'lose' ? TINTS.red : TINTS.gold
    this.item('Tint').setColor(tint)
    this.item('Video').requireObj().onVideoPlayDone = () => ixo.curState === this && this.reveal()
    playCup(uiBox, outcome, appEnv.cssLib)
    page.tqz.Audio.play(outcome === 'lose' ? 'audio/Game_fail.wav' : 'audio/Game_win.wav')
  }
  leave() {
    detachTable(this.ixo)
    this.uiBox.setDisplay(0)
  }

  /** Tells the screen the result: 1 for a win, 0 for a draw, -1 for a defeat. */
  protected setResult(result: 1 | 0 | -1): Outcome {
    this.isWinner = result > 0 ? 1 : 0
    this.ixo.uiGameUI.gameResult = result
    return result ? (result > 0 ? 'win' : 'lose') : 'draw'
  }

  /** Called when the video has ended. */
  protected reveal() {
    spinGlow(this.item('ImgGlow'), 0.01 + this.ixo.page.tqz.random() * 0.01)
    this.addBages()
    this.item('BtnOK').fadeIn(10)
  }
  addBages() {
    const { utBages, gameLogic } = this.ixo
    const seat = gameLogic.players.findIndex(player => player.isLocalPlayer)
    utBages.addBages(this.item('BoxBage'), utBages.genCommonBages(this.isWinner, Math.max(seat, 0)))
  }

  closeGame() {
    const { uiGameUI, page } = this.ixo
    uiGameUI.closeGame()
    if (!this.earnsAdvert() || this.#hasShownAdvert) return
    this.#hasShownAdvert = true
    page.tqz.AdSystem?.popup?.()
  }
  protected earnsAdvert() {
    return !!this.isWinner
  }
}
