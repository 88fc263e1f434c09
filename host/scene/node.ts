import { Motion3D } from './motion.ts'
import { set, triple } from './space.ts'
import type { Thing } from './thing.ts'
import type { Ani3D, Ani3DRecord, Bones, Flag, Node3D, V3 } from './types.ts'

/** A model or one of its bones: what animations make of it. */
export class ModelNode implements Node3D {
  readonly #owner: Thing
  readonly #table: Bones | null
  readonly #bones: ModelNode[] = []
  readonly #motions: Motion3D[] = []
  readonly #part: Part

  constructor(owner: Thing, table: Bones | null, id = 0, place: V3 = triple()) {
    this.#owner = owner
    this.#table = table
    this.#part = {
      id,
      place,
      hidden: false,
      scale: triple(1, 1, 1),
      turn: triple(),
      offset: triple(),
    }
  }

  static part(node: ModelNode): Part {
    return node.#part
  }
  static owner(node: ModelNode): Thing {
    return node.#owner
  }
  static bones(node: ModelNode): readonly ModelNode[] {
    return node.#bones
  }
  /** One tick of its own animations and those of its bones. */
  static step(node: ModelNode) {
    const motions = node.#motions
    for (let i = 0; i < motions.length; i++) motions[i].step()
    pose(node.#part, motions)
    for (let i = 0; i < node.#bones.length; i++) ModelNode.step(node.#bones[i])
  }

  findBone(id: number): Node3D | null {
    const place = this.#table?.[id]
    if (!place) return null
    let bone = this.#bones.find(one => one.#part.id === id)
    if (!bone) {
      bone = new ModelNode(this.#owner, this.#table, id, place)
      this.#bones.push(bone)
    }
    return bone
  }
  setDisplay(on: Flag) {
    if (!this.#owner.dead) this.#part.hidden = !on
  }
  newAni(record: Ani3DRecord): Ani3D {
    const motion = new Motion3D(this.#owner, record)
    if (!this.#owner.dead) this.#motions.push(motion)
    return motion
  }
}

export interface Part {
  readonly id: number
  /** In the mesh. */
  readonly place: V3
  hidden: boolean
  readonly scale: number[]
  readonly turn: number[]
  readonly offset: number[]
}

function pose(part: Part, motions: readonly Motion3D[]) {
  set(part.scale, 1, 1, 1)
  set(part.turn, 0, 0, 0)
  set(part.offset, 0, 0, 0)
  for (let i = 0; i < motions.length; i++) motions[i].apply(part.scale, part.turn, part.offset)
}
