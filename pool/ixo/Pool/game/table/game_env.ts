/*
 * Builds the pool table on GameEnv, which calls the hooks here: `scene` before loading,
 * `placeTable` once everything has loaded, and `leaveTable` on closing. The rules must be set by
 * then, since `scene` asks them about blue balls.
 */
import type { SceneVO } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { poolScene } from '../scenes/poolScene.ts'
import { tabDecalOf } from '../screen.ts'
import { GameEnv, type SceneSetting } from './gameEnv.ts'

/** The pool table. */
class PoolEnv extends GameEnv {
  override defBallMark = 33

  constructor(ixo: Ixo) {
    super(ixo, 'standard')
  }

  protected scene(setting: SceneSetting): SceneVO {
    return poolScene({
      ...setting,
      kind: 'standard',
      ballBT,
      ballEx,
      tabDecal: tabDecalOf(this.appEnv),
      blueBall: this.gameLogic.hasBlueBalls,
    })
  }

  protected override placeTable() {
    super.placeTable()
    if (this.ixo.uiGameUI.startVO?.rule) this.preAimObj = this.placeTool(1)
    this.placeMark(31, 50, 50, 0.1).setDisplay(0)
    this.placeMark(32, 42, 49.9, 0.5)
  }

  protected override leaveTable() {
    // Runs before `closeGame` gives the 3D game back, so the stage still exists here.
    this.gameLogic.clearBalls?.()
  }
}

export default (ixo: Ixo) => ixo.addEnv(new PoolEnv(ixo))
