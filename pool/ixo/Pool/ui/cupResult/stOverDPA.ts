/*
 * Result state for a contest game, which ends with a score and a rank instead of a winner. The
 * base class adds the panel from extraItems during init, asks decide for the outcome on entering,
 * and calls reveal once the video has ended. Score and rank are written only in reveal, just
 * before the panel fades in.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import { uiPadFrmStack } from '#pool/ui/frames/uiPadFrmStack.ts'
import type { Ixo } from '../../game/ixo.ts'
import { fade } from '../aim/buttons.ts'
import { rankText } from '../contest/rankText.ts'
import { text } from '../result/layout.ts'
import { CupResult } from './cupResult.ts'

/** An older result of a contest game: a neutral video, then the score and the rank. */
class stOverDPA extends CupResult {
  readonly name = 'stOverDPA'
  protected override readonly cupRise = 260
  protected override readonly badgesDrop = 90

  protected override extraItems(): ItemDesc[] {
    const { large } = this.ixo.cssLib.txtSize
    const line = (id: string, y: number) => text(id, large, { pos: [0, y], w: 'FW-60' })
    return [
      {
        type: 'icon',
        id: 'HudRank',
        pos: ['FW/2', 'FH/2'],
        w: 'FW-100',
        h: 130,
        ...MID,
        obj: { type: '3x3', spl: PZGM, image: 'img_win_namebox2', size3x3: [32, 32, 32, 32] },
        anis: [fade(10, 0, 0)],
        children: [line('TxtScore', -26), line('TxtRank', 26)],
      },
      this.shareButton(() => this.shareGame()),
    ]
  }
  /** Shares the game as a note for friends. */
  shareGame() {
    const { appEnv, data } = this.ixo
    if (!data.game?.gameInfo) return
    const { ixoCodeName: ixo, gameId, gameInfo } = data.game
    appEnv.showUI('ui', 'uiPostGameNote', uiPadFrmStack, {
      ixo,
      mode: 'DPA',
      users: gameInfo.users,
      round: 0,
      gameId,
    })
  }
  protected decide() {
    // The panel is built once and used for each entry, so the one from an earlier result must be
    // hidden before the video.
    this.item('HudRank').setDisplay(0)
    // Skips setResult, so isWinner keeps its initial 0, which also goes to the badges. The outcome
    // gives the blue tint and the winning sound.
    return 'draw' as const
  }
  protected override reveal() {
    const { ixo } = this
    this.item('TxtScore').setText(`${ixo.txtLib['得分:']}${ixo.lgcDpa.curScore}`)
    this.item('TxtRank').setText(rankText(ixo, this.initVO.isReplay))
    this.item('HudRank').fadeIn(10)
    super.reveal()
  }
  /**
   * With isWinner at 0, the base rule would never show the advert here.
   */
  protected override earnsAdvert() {
    return true
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stOverDPA?: stOverDPA
  }
}
export default (ixo: Ixo) => ixo.addState('stOverDPA', new stOverDPA(ixo))
