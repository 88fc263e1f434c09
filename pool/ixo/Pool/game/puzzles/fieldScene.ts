import type { Material, ObjDef, Placed, PuzMapDef, SceneVO } from '#host/scene/types.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { audios, mesh, ownCamera, roomMeshes, type Setting, shaders, stage } from '../scenes/parts.ts'
import { poolCushions, poolHoles, poolJaws } from '../scenes/shapes.ts'
import { listed, tableParts } from '../scenes/tableParts.ts'
import type { SceneSetting } from '../table/gameEnv.ts'
import { blueLine, ceilingBeam, fieldBlast, hotBall, popSpark } from './effects.ts'
import { PIECES, ROW_GAP } from './pieces.ts'

export const BALL_Z = 0.55
const puzBT: Material = { ...ballBT, restitution: 0.25 }
/** A fired ball never slides, so it keeps to the aim line after a bounce. */
const puzEx = { ...ballEx, mov_friction: 0 }

const ELEVATION = (80 * Math.PI) / 180
const DISTANCE = 30
/** Almost straight above the table, a little to the player's side. */
export const FIELD_VIEW = {
  pos: [50 + DISTANCE * Math.cos(ELEVATION), 50, DISTANCE * Math.sin(ELEVATION)],
  at: [50, 50, 0],
}
/** First position of the camera, lower and further back. It rises into its view when play begins. */
const FIRST_EYE = [72, 50, 26]

interface FieldPlan {
  cells: Omit<PuzMapDef, 'ball_z' | 'line_gap'>
  /** Factor by which the balls are drawn larger than their meshes. */
  ballScale: number
  /** Meshes in the puzzles' folder. `objs` are the objects beside room, table, tools and balls. */
  meshes: readonly string[]
  objs: Record<number, ObjDef>
}

/** The scene of a puzzle on the ball field. Its table is only drawn. */
export function fieldScene(set: SceneSetting, { cells, ballScale, meshes, objs }: FieldPlan): SceneVO {
  const { url } = set
  const cueBall = 'ixo/Pool/mesh/objs/obj_ball_cue.x3d'
  const balls = { r: BALL_Z, bt: ballBT, ex: ballEx, shadow: '' }
  const parts = tableParts(set, {
    cushions: poolCushions,
    holes: poolHoles,
    jaws: poolJaws,
    balls,
    cue: 'cue',
  })
  const pieces = [...PIECES].map(([code, { def }]) => [def, pieceDef(set, code, ballScale)])
  const names = [...meshes, ...[...PIECES.values()].map(piece => `marble_${piece.mesh}`)]
  return {
    audios: [...audios, { name: 'pop', audio: 'ixo/Pool/audio/pop.wav', cd_time: 2 }],
    shaders: shaders(set.useCubeMap),
    anis: [
      ...roomMeshes(set, {
        x3dTable: 'ixo/Pool/mesh/objs/pool_table.x3d',
        x3dTableH: 'ixo/Pool/mesh/objs/table2.x3d',
        x3dTableS: 'ixo/Pool/mesh/objs/table_s.x3d',
        x3dCue: cueBall,
        x3dCueH: cueBall,
      }),
      ...names.map(name => mesh(name, url(`ixo/Pool/mesh/puzzle/${name}.x3d`))),
    ],
    objs: listed({
      ...Object.fromEntries(([0, 1, 2, 4, 22, 24, 25] as const).map(def => [def, parts[def]])),
      ...Object.fromEntries(pieces),
      ...objs,
    }),
    stage: {
      ...stage(set, { ...ownCamera, pos: FIRST_EYE }),
      touch_box: {},
      puz_map: { ...cells, ball_z: BALL_Z, line_gap: ROW_GAP, pop_effect: popSpark.name, pop_audio: 'pop' },
    },
    effects: [popSpark, hotBall, fieldBlast, ceilingBeam, blueLine],
    OnResLoaded: set.OnResLoaded,
  }
}

function pieceDef({ cldGrp, cldMsk, sndGrp }: Setting, code: number, scale: number): ObjDef {
  const { mesh: name, marks } = PIECES.get(code) ?? {}
  return {
    name: `ball_${name}`,
    type: 'field_ball',
    ani_body: `marble_${name}`,
    cld_audio_grp: sndGrp.DynamicObj,
    cld_audios: [
      { grp: sndGrp.DynamicObj, audios: ['ball'] },
      { grp: sndGrp.Static, audios: ['table'] },
    ],
    sim: {
      cld_grp: cldGrp.PuzBall ?? 0,
      cld_msk: cldMsk.PuzBall ?? 0,
      trigger: marks?.trigger,
      bt_info: puzBT,
      shape: { type: 'ball', r: BALL_Z },
    },
    ex_physics: puzEx,
    ex_attr: {
      ...marks,
      colorType: code,
      puz_color: code,
      OnInit(this: Placed) {
        this.getBodyNode()?.newAni({ type: 'tmfx', mode: 'scale' }).setCurValue([scale, scale, scale])
      },
    },
  }
}
