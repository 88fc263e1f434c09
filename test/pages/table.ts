/** A pool table in play: balls, aim line, cue and ghost ball, shown as the game shows them. */

import type { AimTool, Placed } from '../../host/scene/types.ts'
import type { Page } from '../../host/types.ts'
import { poolScene } from '../../pool/ixo/Pool/game/scenes/poolScene.ts'
import { setting } from '../table.ts'

/** Definition, x, y from the middle of the table. */
const BALLS = [
  [6, -8, 0.2],
  [13, 7.9, 0.4],
  [8, 3.4, 2.4],
  [17, 5.6, 4.2],
  [7, 10, 3.9],
  [16, 13, 1.3],
  [14, 10.8, -1.6],
  [20, 6, -2.2],
  [18, 8.5, -5],
] as const

export default (page: Page) => {
  page.init = () => {
    const { form } = page
    const game = form.createGame('vek')
    const picture = form.getLayer('base').addHud({
      w: page.getW(),
      h: page.getH(),
      obj: { type: 'image', tex_v: 1, tex_vh: -1 },
    })
    const start = () => {
      const stage = game.getStage()
      game.getSimFeild().initSim()
      for (const def of [0, 2, 22]) stage.addLargeObj(def, [50, 50, def === 22 ? -9 : 0], 0)
      const balls = BALLS.map(([def, x, y]) => stage.addActiveObj<Placed>(def, [50 + x, 50 + y, 0.55], 0))
      for (const ball of balls) stage.commitActiveObjCldInfo(ball)
      const aim = stage.addLargeObj<AimTool>(1, [50, 50, -5], 0)
      aim.setDisplay(1)
      aim.setCuePullAng(0.2, 1)
      aim.setColideCallback(function (struck) {
        balls[0].setGost(struck, this.getColidePos(), [1, 0.5, 0], [2, 0.3, 0], this.getColideNormal())
      })
      aim.setAim(balls[0].getPos(), [1, 0.01, 0], 50, 0, 1)
      const view = stage.getMajorView()
      view.getCamera().placeAtAndViewAt([50 - 16.5, 50, 7.5], [50 + 5, 50.6, -1], [0, 0, 1])
      view.setActive(1)
      view.bind2GraphicImg(picture.getObj())
    }
    game.applyFrom({ ...poolScene(setting('standard')), OnResLoaded: start })
    form.setDisplay(1)
  }
}
