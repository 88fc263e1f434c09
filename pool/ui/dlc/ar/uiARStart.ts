import type { Flag } from '#host/hud/types.ts'
import type { ARObj } from '#host/scene/types.ts'
import type { GameInfo } from '#pool/data/lobby/dataIXOGameSys.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { type Screens, screen } from '../../app/screens.ts'
import { DIM_COLOR, GOLD, WHITE } from '../../css/style.ts'
import { uiPadUIStd } from '../../frames/uiPadUIStd.ts'

const PALE = [1, 1, 1, 0.7]
/** The picture's height over its width. */
const PICTURE = 452 / 640
const MARGIN = 48

/** Shows how to stand before the camera starts, or starts anew. */
export class uiARStart extends uiPadUIStd<Screens['uiARStart']> {
  #gameStart = false

  constructor(appEnv: AppEnv, vo: Screens['uiARStart']) {
    super(appEnv)
    this.initVO = vo
  }

  protected _createUI() {
    const css = this.appEnv.cssLib
    const { scrW, scrH, uiTopGap, uiBottomGap } = css
    const txt = css.txt.ARGame
    const { gameId } = this.initVO
    const h = scrW * PICTURE
    const top = (scrH - h) / 2 - 180 + uiTopGap
    const button = scrH - 100 - uiBottomGap
    const help = gameId ? txt.双人说明 : txt.单人说明
    return this.newBox({
      id: 'CntBox',
      type: 'icon',
      obj: { type: 'box', color: DIM_COLOR },
      children: [
        {
          type: 'icon',
          id: 'Picture',
          pos: [0, top],
          w: scrW,
          h,
          obj: { type: 'image', tex_url: `ixo/Pool/images/img_ar${gameId ? '2' : 'start'}.png` },
        },
        css.memoBig([MARGIN, top + h + 10], 'Help', help, scrW - 2 * MARGIN, button - 140 - top - h, WHITE),
        css.memoSmall([MARGIN, button - 124], 'Walking', txt.走动说明, scrW - 2 * MARGIN, 76, PALE),
        {
          css: css.stdBtnEmerald(['FW/2', button], 'BtnStart', 250, txt.准备好了),
          OnClick: msg => msg === 1 && this.startGame(),
        },
        css.boxUITitle([0, 0], 'TitleBar', null, txt.准备开始),
        {
          type: 'icon',
          id: 'TimeLeft',
          pos: [0, (uiTopGap + css.titleH + top) / 2],
          w: 'FW',
          display: 0,
          obj: {
            type: 'timetext',
            id: 'Clock',
            prefix: txt.剩余时间,
            font_size: css.txtSize.large,
            color: GOLD,
            time_mode: 1,
            align_h: 1,
            align_v: 1,
          },
        },
        {
          css: css.btnImgUITitle([0, uiTopGap], 'BtnBack', 0, 'back'),
          OnClick: msg => msg === 1 && this.closeUI(),
        },
      ],
    })
  }

  override _OnFrmShowed() {
    const { resetAR, ARObj, gameId } = this.initVO
    if (resetAR && !this.#gameStart) ARObj?.stop()
    if (!gameId) return
    const showTime = (game: GameInfo) => {
      if (game.code !== 0 || !game.timeLeft) return
      this.uiBox.requireObj('Clock').setTime(game.timeLeft)
      this.uiBox.requireItem('TimeLeft').setDisplay(1)
    }
    this.appEnv.data.ixos.Pool.NT_GetGameInfo(gameId, showTime, this)
  }

  startGame() {
    if (this.#gameStart) return
    this.#gameStart = true
    this.initVO.func?.()
    this.closeUI()
  }
  override _OnFrmClosed() {
    if (!this.#gameStart) this.initVO.cancel?.()
    super._OnFrmClosed()
  }
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiARStart: {
      /** Called when the player is ready. It runs within the tap, so it may ask the browser for the camera. */
      func?(): void
      /** Called when the player closes the page instead. */
      cancel?(): void
      /** Id of the match of two players. While it is live, the screen shows how much time they have left. */
      gameId?: string
      /** With 1, the table is placed anew. `ARObj` is stopped meanwhile. */
      resetAR?: Flag
      ARObj?: ARObj | null
    }
  }
}
export default screen('uiARStart', uiARStart)
