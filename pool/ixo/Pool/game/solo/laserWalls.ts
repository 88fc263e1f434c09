/*
 * Puts laser walls on the table and takes them away again. A wall is a visible beam and, if its
 * item asks for `sim` and the table has the group, a static body that balls hit. The wall's own
 * `remove` ends both parts, and `clear` calls it for the whole list.
 */
import type { EffectDef, ObjDef } from '#host/scene/types.ts'
import type { WallItem } from '#pool/data/dlc/coinLayout.ts'
import type { CoinProps } from '../scenes/coinProps.ts'
import type { Collisions } from '../scenes/groups.ts'
import { cushionModel } from '../scenes/parts.ts'
import type { GameEnv, TablePart } from '../table/gameEnv.ts'

/**
 * 'EWall' also brings in `cushionModel` in `laserWallDef`; 'Static' goes without it.
 */
type Group = 'EWall' | 'Static'

interface LaserBody extends TablePart {
  eWall: 1
  bombed: number
}
export interface LaserWall {
  /** Null where balls pass through the beam. */
  body: LaserBody | null
  remove(): void
}

/** The laser walls of a table. */
export class LaserWalls {
  #walls: LaserWall[] = []
  #count = 0

  /** Adds a wall, unless it has no length. On a table without its collision group, only the beam shows. */
  add(
    env: GameEnv,
    props: CoinProps,
    item: WallItem,
    group: Group = 'EWall',
    blue?: EffectDef,
  ): LaserWall | null {
    const { pos1, pos2, sim, bombed } = item
    // Without this check `laserWallDef` would divide by a length of 0 and fill the matrix with
    // NaN.
    if (pos1[0] === pos2[0] && pos1[1] === pos2[1]) return null
    const body = sim && env.cldGrp[group] ? this.#addBody(env, item, group) : null
    const endBeam = props.addBeam(pos1, pos2, bombed, blue)
    const wall = {
      body,
      remove: () => {
        // A second call does nothing, so the beam is not ended twice.
        if (!this.#walls.includes(wall)) return
        // `filter` makes a new array, so the loop in `clear` goes on undisturbed over the old one.
        this.#walls = this.#walls.filter(other => other !== wall)
        endBeam()
        if (!body) return
        body.deadOut = 1
        body.signAsDead()
      },
    }
    this.#walls.push(wall)
    return wall
  }
  clear() {
    for (const wall of this.#walls) wall.remove()
  }

  #addBody(env: GameEnv, item: WallItem, group: Group) {
    const { pos1, pos2, bombed = 0 } = item
    // The number is not reset by `clear`, so names do not repeat within one `LaserWalls`.
    const def = env.game.addObjJSDef({ name: `ewall_${++this.#count}`, ...laserWallDef(env, item, group) })
    // A missing height counts as 0.55: ends [0, 0] and [4, 2] give [2, 1, 0.55].
    const middle = [0, 1, 2].map(i => ((pos1[i] ?? 0.55) + (pos2[i] ?? 0.55)) / 2)
    const body = Object.assign(env.stage.addLargeObj<LaserBody>(def, middle, 0), {
      wall: 1,
      eWall: 1,
      bombed,
    })
    env.stage.commitActiveObjCldInfo(body)
    env.staticSenceObjs.push(body)
    return body
  }
}

/** The body of a laser wall. Its origin is in the middle. */
export function laserWallDef({ cldGrp, cldMsk }: Collisions, { pos1, pos2 }: WallItem, group: Group): ObjDef {
  // The unit vector turns the box along the wall: a step of (3, 4) has length 5 and gives (0.6,
  // 0.8), with (-0.8, 0.6) across it.
  const [dx, dy] = [pos2[0] - pos1[0], pos2[1] - pos1[1]]
  const length = Math.hypot(dx, dy)
  const [ux, uy] = [dx / length, dy / length]
  const [cld_grp, cld_msk] = [cldGrp[group] ?? 0, cldMsk[group] ?? 0]
  return {
    type: 'dyna',
    lgc_cld_grp: cld_grp,
    lgc_cld_msk: cld_msk,
    ...(group === 'EWall' && cushionModel),
    sim: {
      type: 'obj',
      cld_grp,
      cld_msk,
      bt_info: { restitution: 1, friction: 1, rolling_friction: 1 },
      shape: {
        type: 'cmpd',
        subShapes: [
          {
            tm: [ux, uy, 0, -uy, ux, 0, 0, 0, 1, 0, 0, -1],
            shape: { type: 'box', size: [length, 0.5, 1], offset: [0, 0, 0.5] },
          },
        ],
      },
    },
  }
}
