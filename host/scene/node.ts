/*
 * Holds the pose of a model and of those bones that scripts have asked for. Scripts find bones and
 * add animations; each tick `step` advances the animations, rebuilds the pose from them and goes
 * on to the bones. The picture reads the result through the static methods, which hand out the
 * live records and not copies.
 */
import { NodeAnimation } from './animation.ts'
import type { Entity } from './entity.ts'
import type { Ani3D, Ani3DRecord, Bones, Flag, Node3D, V3 } from './types.ts'
import { set, vec3 } from './vectors.ts'

/** A model or one of its bones, with its animations. */
export class ModelNode implements Node3D {
  readonly #owner: Entity
  readonly #table: Bones | null
  readonly #bones: ModelNode[] = []
  readonly #animations: NodeAnimation[] = []
  readonly #part: NodePose

  constructor(owner: Entity, table: Bones | null, id = 0, place: V3 = vec3()) {
    this.#owner = owner
    this.#table = table
    this.#part = {
      id,
      place,
      hidden: false,
      scale: vec3(1, 1, 1),
      turn: vec3(),
      offset: vec3(),
    }
  }

  static part(node: ModelNode): NodePose {
    return node.#part
  }
  static owner(node: ModelNode): Entity {
    return node.#owner
  }
  static bones(node: ModelNode): readonly ModelNode[] {
    return node.#bones
  }
  /** Runs one tick of the node's own animations and those of its bones. */
  static step(node: ModelNode) {
    const animations = node.#animations
    for (let i = 0; i < animations.length; i++) animations[i].step()
    pose(node.#part, animations)
    for (let i = 0; i < node.#bones.length; i++) ModelNode.step(node.#bones[i])
  }

  findBone(id: number): Node3D | null {
    const place = this.#table?.[id]
    if (!place) return null
    // Asking twice for an id gives the same node, so its animations add to one pose. A bone made
    // here shares the table and can be searched in turn.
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
    const animation = new NodeAnimation(this.#owner, record)
    // On a dead owner the caller still gets an animation to hold, but this node does not step it.
    if (!this.#owner.dead) this.#animations.push(animation)
    return animation
  }
}

export interface NodePose {
  readonly id: number
  /** Place of the bone in the mesh. */
  readonly place: V3
  hidden: boolean
  readonly scale: number[]
  readonly turn: number[]
  readonly offset: number[]
}

function pose(part: NodePose, animations: readonly NodeAnimation[]) {
  // Starts from rest each tick, so nothing of the last tick's pose carries over. `hidden` is left
  // as `setDisplay` set it.
  set(part.scale, 1, 1, 1)
  set(part.turn, 0, 0, 0)
  set(part.offset, 0, 0, 0)
  for (let i = 0; i < animations.length; i++) animations[i].apply(part.scale, part.turn, part.offset)
}
