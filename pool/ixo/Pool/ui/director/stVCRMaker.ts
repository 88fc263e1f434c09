import type { Item, TextureBox } from '#host/hud/types.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { faultOfClips } from '../../game/replay/videoScript.ts'
import { detachTable } from '../shot/detach.ts'
import { VideoRun } from './videoRun.ts'

const [W, H] = [360, 480]

/** The director: makes a video of a recorded game, by the `videoScript` of its mode. No screen enters this state. */
class stVCRMaker implements GameState {
  readonly name = 'stVCRMaker'
  uiBox!: Item
  /** The video in progress. Null while the state is not current, and when the script was refused. */
  run: VideoRun | null = null
  /** Speed of the table before the video. 0 when a result has stopped it. */
  #speed = 1

  constructor(readonly ixo: Ixo) {}

  init({ gameUIBox }: Ixo) {
    this.uiBox = gameUIBox.appendNewChild({
      type: 'icon',
      w: 'FW',
      h: 'FH',
      display: 0,
      ui_event: 0,
      // Separates the video from the table behind it.
      obj: { type: 'box', color: [0.03, 0.02, 0.015, 0.8] },
      children: [
        {
          type: 'r2tex',
          id: 'HudVCR',
          pos: [`FW/2-${W / 2}`, `FH/2-${H / 2}`],
          w: W,
          h: H,
          use_r2tex: 1,
          clear_color: [0, 0, 0, 1],
          children: [{ id: 'BoxView', w: W, h: H }, { id: 'BoxObj' }],
        },
      ],
    })
  }

  enter() {
    const { ixo, uiBox } = this
    const { dataVCR } = ixo.data
    const clips = dataVCR?.videoScript?.clips ?? []
    const fault = faultOfClips(clips, dataVCR?.rounds ?? [])
    if (!dataVCR || fault) {
      ixo.appEnv.inform(`${ixo.txtLib.录像脚本错误}\n(${fault})`)
      return
    }
    detachTable(ixo)
    uiBox.toFront()
    uiBox.setDisplay(1)
    this.#speed = ixo.game.getUpdateTime()
    this.run = new VideoRun(ixo, dataVCR, clips, uiBox.requireItem<TextureBox>('HudVCR'))
    this.run.start()
  }

  /** `toDlg`: only a dialog opens, so the recording goes on. */
  leave(_next: GameState | null, toDlg: 0 | 1 = 0) {
    const { game, gameEnv } = this.ixo
    if (toDlg || !this.run) return
    this.run.stop()
    this.run = null
    this.uiBox.setDisplay(0)
    game.setUpdateTime(this.#speed)
    gameEnv.aimObj.setDisplay(0)
    gameEnv.aimObj.setShowAimLine(1)
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    stVCRMaker: stVCRMaker
  }
}
export default (ixo: Ixo) => ixo.addState('stVCRMaker', new stVCRMaker(ixo))
