import type { ObjDef, Shape } from '#host/scene/types.ts'
import {
  type BallKind,
  ball,
  coin,
  cushionModel,
  fixed,
  lineTool,
  type Setting,
  sweepingAimTool,
} from './parts.ts'
import { cloth, floor } from './shapes.ts'

/** What differs between tables. */
interface TableShape {
  cushions: Shape
  holes: Shape
  jaws: Shape
  balls: BallKind
  /** Name of the cue's mesh. */
  cue: string
}

/** The objects that all tables have, by their position in the scene's `objs`. */
export function tableParts(set: Setting, { cushions, holes, jaws, balls, cue }: TableShape) {
  const { url, cldGrp, cldMsk, sndGrp } = set
  const walls = { lgc_cld_grp: cldGrp.Static, lgc_cld_msk: cldMsk.Static, cld_audio_grp: sndGrp.Static }
  const exits = { lgc_cld_grp: cldGrp.Hole, lgc_cld_msk: cldMsk.Hole }
  const stopping = { restitution: 0, friction: 0, rolling_friction: 1000 }
  return {
    0: fixed(
      set,
      'table',
      'Static',
      cushions,
      { restitution: 0.92, ...smooth },
      {
        ani_body: 'obj_table',
        ex_ani: [null, { body: 'obj_table_s' }],
        ...walls,
        ...cushionModel,
      },
    ),
    1: sweepingAimTool(set, cue, balls.r),
    2: fixed(set, 'table_surface', 'Ground', cloth, { restitution: 0, friction: 1, rolling_friction: 1 }),
    3: trigger(fixed(set, 'table_holes', 'Hole', holes, {}, exits)),
    4: trigger(fixed(set, 'room_floor', 'Floor', floor, stopping, exits)),
    6: ball(set, balls, 'ball_cue', 'obj_ball_cue', true),
    22: { name: 'room', type: 'obj', ani_body: 'obj_room', ex_ani: [null, { body: 'obj_room_s' }] },
    23: fixed(set, 'hole_side_wall', 'Static', jaws, { restitution: 0.95, ...smooth }, walls),
    24: lineTool(url, 'place_line', 'tool_head'),
    25: lineTool(url, 'place_mark', 'tool_head2'),
    26: coin(set, 'obj_coin'),
    27: coin(set, 'obj_bomb'),
  } satisfies Record<number, ObjDef>
}

export const smooth = { friction: 0, rolling_friction: 0 }

/** Makes an object a trigger, which reports balls but does not stop them. */
const trigger = (def: ObjDef): ObjDef => (def.sim ? { ...def, sim: { ...def.sim, trigger: 1 } } : def)

/** The objects as the list that a scene needs. Positions that the table does not use hold an empty object. */
export const listed = (parts: Record<number, ObjDef>): ObjDef[] =>
  Array.from({ length: Math.max(...Object.keys(parts).map(Number)) + 1 }, (_, i) => parts[i] ?? {})
