/*
 * Rejects bad scene and object descriptions with an Error whose message gives the path to the
 * faulty value. `checkScene` looks at the scene as a whole but only at the presence of its object
 * list; `checkDef` takes one object definition and resolves its mesh and mark names against the
 * maps passed in. Both hand nested data to `checkNumbers`, which walks it recursively and extends
 * the path on the way down. Nothing is changed or returned, so passing means only that no error
 * was thrown.
 */
import type { ObjDef, ObjKind, SceneVO } from './types.ts'

/** Descriptions are checked once, where scripts hand them over. */

const kinds: readonly ObjKind[] = [
  'dyna',
  'obj',
  'pool_ball',
  'pool_cue',
  'field_ball',
  'aim_pool',
  'tool_line',
  'mark',
]
const balls: readonly ObjKind[] = ['pool_ball', 'pool_cue', 'field_ball']
const shapes = ['ball', 'box', 'cydr', 'hull', 'cmpd']

/** What names in an object definition may stand for. */
interface Names {
  readonly meshes: ReadonlyMap<string, string>
  readonly marks: ReadonlyMap<string, unknown>
}

export function checkScene(vo: SceneVO): void {
  if (!Array.isArray(vo?.objs)) throw new Error('applyFrom: the scene has no list `objs`')
  if (!vo.stage?.view) throw new Error('applyFrom: the scene has no `stage.view`')
  checkNumbers(vo.stage.view.camera, 'stage.view.camera')
  vo.stage.ex_views?.forEach((view, i) => {
    checkNumbers(view.camera, `stage.ex_views[${i}].camera`)
  })
  checkNumbers(vo.stage.sim_feild?.g_force, 'stage.sim_feild.g_force')
  checkNumbers(vo.stage.puz_map, 'stage.puz_map')
  for (const list of ['audios', 'anis', 'marks', 'effects'] as const) checkNumbers(vo[list], list)
}

export function checkDef(def: ObjDef, names: Names, what: string): void {
  if (def === null || typeof def !== 'object') throw new Error(`${what}: ${def} is no object definition`)
  const name = def.name ? `${what} "${def.name}"` : what
  if (def.type !== undefined && !kinds.includes(def.type)) {
    throw new Error(`${name}: unknown type "${def.type}"`)
  }
  // Absent meshes pass, and so do empty entries in `ex_ani`; only a name that is given but unknown
  // throws.
  const meshes = [def.ani_body, def.ani_shdw, ...(def.ex_ani ?? []).map(other => other?.body)]
  for (const mesh of meshes) {
    if (mesh !== undefined && !names.meshes.has(mesh))
      throw new Error(`${name}: no mesh "${mesh}" in \`anis\``)
  }
  if (def.type === 'mark' && !names.marks.has(def.mark ?? '')) {
    throw new Error(`${name}: no mark "${def.mark}" in \`marks\``)
  }
  // `ex_attr` is taken out before the walk, so its content may hold NaN or infinity without an
  // error.
  const { ex_attr: _, ...fields } = def
  checkNumbers(fields, name)
  if (def.sim) checkShape(def.sim.shape, `${name}.sim.shape`)
  if (def.type && balls.includes(def.type) && def.sim && !def.ex_physics) {
    throw new Error(`${name}: a ball with a body needs \`ex_physics\``)
  }
}

function checkShape(shape: NonNullable<ObjDef['sim']>['shape'] | undefined, what: string): void {
  if (!shape || !shapes.includes(shape.type)) throw new Error(`${what}: unknown shape "${shape?.type}"`)
  if (shape.type === 'cmpd') {
    // Compounds may nest, and the path grows with each level, as in
    // `sim.shape.subShapes[1].shape`.
    shape.subShapes.forEach((part, i) => {
      checkShape(part.shape, `${what}.subShapes[${i}].shape`)
    })
  }
}

/** Throws on any number that is not finite. */
function checkNumbers(value: unknown, what: string): void {
  // Strings, booleans, null and undefined pass, so callers can hand over optional parts unchecked.
  // A camera of [0, NaN] fails as `stage.view.camera[1] is NaN`.
  if (typeof value === 'number') {
    if (!Number.isFinite(value)) throw new Error(`${what} is ${value}, not a finite number`)
  } else if (Array.isArray(value)) {
    for (let i = 0; i < value.length; i++) checkNumbers(value[i], `${what}[${i}]`)
  } else if (value !== null && typeof value === 'object') {
    for (const [key, member] of Object.entries(value)) checkNumbers(member, `${what}.${key}`)
  }
}
