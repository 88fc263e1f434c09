import type { SceneVO } from '#host/scene/types.ts'
import { ARStart } from '../../ar/arStart.ts'
import type { Ixo } from '../../ixo.ts'
import { mesh } from '../../scenes/parts.ts'
import type { SceneSetting } from '../../table/gameEnv.ts'
import { fieldScene } from '../fieldScene.ts'
import type { PuzzleStage } from '../puzzleStage.ts'
import { SurfaceEnv } from '../surfaceEnv.ts'

const TRAY = 23
const SURFACE = 44
/**
 * Field of view across the page, in degrees. The tray fills the page, so that a finger finds its ball; a map needs room
 * for ten columns.
 */
const FOV = { tray: 19.5, map: 30 }

/** The table of the pop grid, seen by the stage's own camera. */
class PopGridEnv extends SurfaceEnv {
  readonly ar = new ARStart(this, { offset: [0, 0, -0.8], marker: SURFACE })

  constructor(ixo: Ixo) {
    super(ixo, 'puzzle')
  }

  /** A stage's own map may be wider and longer than the tray. */
  get #hasMap() {
    const rule: PuzzleStage['rule'] = this.ixo.uiGameUI.startVO.rule ?? {}
    return !!rule.map
  }

  protected scene(set: SceneSetting): SceneVO {
    const vo = fieldScene(set, {
      cells: { first_x: 46.4, first_y: 46.4, col_gap: 1.2, shown_x: this.#hasMap ? 32.8 : 44.8 },
      ballScale: 1,
      meshes: ['obj_tray'],
      objs: {
        [TRAY]: { name: 'tray', type: 'obj', ani_body: 'obj_tray' },
        [SURFACE]: { name: 'surface', type: 'obj', ani_body: 'obj_surface' },
      },
    })
    const { view } = vo.stage
    const camera = { ...view.camera, fov: this.#hasMap ? FOV.map : FOV.tray }
    return {
      ...vo,
      anis: [...(vo.anis ?? []), mesh('obj_surface', set.url('ixo/Pool/mesh/objs/obj_surface.x3d'))],
      stage: { ...vo.stage, view: { ...view, camera, ...this.ar.viewFields(0) } },
    }
  }

  protected override placeTable() {
    const { stage } = this
    this.placeRoom()
    this.tableObj = stage.addLargeObj(0, [50, 50, 0], 0)
    if (!this.#hasMap) stage.addLargeObj(TRAY, [50, 50, 0], 0)
    this.placePart(4, -5, 'floor')
  }
}

export default (ixo: Ixo) => ixo.addEnv(new PopGridEnv(ixo))
