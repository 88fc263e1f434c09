import type { SceneVO, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { markObj, mesh } from '../scenes/parts.ts'
import { poolScene } from '../scenes/poolScene.ts'
import { sessionOf, tabDecalOf } from '../screen.ts'
import { GameEnv, type SceneSetting } from '../table/gameEnv.ts'
import { ARStart } from './arStart.ts'
import { liftBall, tabLine } from './effects.ts'

const MESHES = 'ixo/Pool/mesh/objs/'
/** The table stands a metre ahead of the device, and half a metre below it. */
const OFFSET: V3 = [0, -0.5, -1]
/** The lower edge of the table's frame. */
const UNDERSIDE = -3.75
/** Positions in the scene's `objs`. The first 31 are those of the pool table. */
const USER_MARK = 31
const SURFACE = 32
const HEAD_STRING = 33
const ORIGIN: V3 = [0, 0, 0]

/** The pool table on a real surface: without legs, room, pocket shields and solid laser walls. */
export class AREnv extends GameEnv {
  override readonly fastDevice = 0
  protected override readonly multiTouch = false
  override defBallMark = 34
  readonly ar = new ARStart(this, { offset: OFFSET, marker: SURFACE, surfaceZ: UNDERSIDE })
  #fxLiftBall = -1
  #lift: { id: number; tag: number } | null = null

  constructor(ixo: Ixo) {
    super(ixo, 'plain')
  }

  protected scene(setting: SceneSetting): SceneVO {
    const named = typeof setting.initVO === 'object' ? setting.initVO : null
    const vo = poolScene({
      ...setting,
      initVO: { x3dTable: `${MESHES}obj_tab_ar.x3d`, ...named },
      kind: 'standard',
      ballBT,
      ballEx,
      tabDecal: tabDecalOf(this.appEnv),
    })
    const { view } = vo.stage
    const [user, ...marks] = (vo.marks ?? []).map(mark => markObj(mark.name, mark))
    return {
      ...vo,
      anis: [...(vo.anis ?? []), mesh('obj_surface', setting.url(`${MESHES}obj_surface.x3d`))],
      objs: [
        ...vo.objs.slice(0, USER_MARK),
        user,
        { name: 'surface', type: 'obj', ani_body: 'obj_surface' },
        ...marks,
      ],
      stage: {
        ...vo.stage,
        view: { ...view, camera: { ...view.camera, far: 300 }, ...this.ar.viewFields() },
      },
    }
  }

  override OnGameLoaded() {
    this.ar.prompt()
  }
  protected override placeRoom() {}
  protected override placeTable() {
    const { effects } = this
    super.placeTable()
    this.placeMark(USER_MARK, 50, 50, 0.1).setDisplay(0)
    this.placeMark(HEAD_STRING, 42, 49.9, 0.5)
    this.#fxLiftBall = effects.addEffectDef(liftBall)
    effects.addEffect(effects.addEffectDef(tabLine), [50, 50, -0.5], ORIGIN)
  }
  protected override leaveTable() {
    this.ar.stop()
    this.appEnv.setMusicVol(100)
  }
  /** Does nothing, so that the menus go on with the view that they had before the game. */
  protected override handOverCamera() {}

  /** Online, the two players stand at opposite ends of the table. */
  takeSeat() {
    const first = this.ixo.data.game?.gameInfo?.users[0]
    this.ar.setOffset(OFFSET, first !== undefined && first !== sessionOf(this.appEnv)?.userId)
  }

  liftCue() {
    const id = this.effects.addEffectOn(this.#fxLiftBall, this.gameLogic.cueBall, ORIGIN, ORIGIN)
    this.#lift = { id, tag: this.effects.getEffectTag(id) }
  }
  putDownCue() {
    if (this.#lift) this.effects.endEffect(this.#lift.id, this.#lift.tag)
    this.#lift = null
  }
}

/** The table with its own type, for states that only AR modes load. */
export function arEnvOf({ gameEnv }: Ixo): AREnv {
  if (gameEnv instanceof AREnv) return gameEnv
  throw new Error('this state needs the table "game_env_ar"')
}

export default (ixo: Ixo) => ixo.addEnv(new AREnv(ixo))
