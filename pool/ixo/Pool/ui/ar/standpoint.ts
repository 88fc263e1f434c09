import type { V3 } from '#host/scene/types.ts'
import { AR_SCALE } from '../../game/ar/arStart.ts'
import type { GameEnv } from '../../game/table/gameEnv.ts'

/** Whether the player can play the cue ball from where he stands. */
export type Sight = 'good' | 'outOfView' | 'tooFar'

/** Position and direction of the device, in table units. */
export class Standpoint {
  camPos: V3 = [40, 50, 20]
  /** Direction in which the camera looks, with length 1. */
  camDit: V3 = [0, 0, 1]
  readonly #matrix: number[] = []

  constructor(readonly env: Pick<GameEnv, 'stage'>) {}

  get #arObj() {
    return this.env.stage.getMajorView().getARObj()
  }

  update() {
    const m = this.#arObj?.getCameraVTM(this.#matrix)
    if (!m) return
    const position = [50 - AR_SCALE * m[14], 50 - AR_SCALE * m[12], AR_SCALE * m[13]]
    this.camPos = this.env.stage.getMajorView().getCamFilteredPos(position)
    this.camDit = [m[10], m[8], -m[9]]
  }

  /** Walks to a point. A device whose position is tracked does not move. */
  walkTo([x, y, z]: V3) {
    const way = [x - this.camPos[0], y - this.camPos[1], z - this.camPos[2]].map(n => n / AR_SCALE)
    const heading = Math.atan2(this.camDit[1], this.camDit[0])
    const [cos, sin] = [Math.cos(heading), Math.sin(heading)]
    this.#arObj?.fakeMove([-way[2], way[0] * sin - way[1] * cos, -way[0] * cos - way[1] * sin])
    this.update()
  }

  /** `reach`: largest distance to the ball in the plane of the table, squared. */
  sightOf(ball: V3, reach = Number.POSITIVE_INFINITY): Sight {
    const point = [...ball]
    this.env.stage.getMajorView().getCamera().space2Screen(point)
    const [x, y] = point
    if (x < 0.1 || x > 0.9 || y < 0.1 || y >= 1) return 'outOfView'
    return (ball[0] - this.camPos[0]) ** 2 + (ball[1] - this.camPos[1]) ** 2 > reach ? 'tooFar' : 'good'
  }
}
