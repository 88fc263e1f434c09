import { type Camera, Group, Mesh, Quaternion, SphereGeometry, Vector3, Vector4 } from 'three'
import type { MeshPicture, StripPicture } from '../../scene/types.ts'
import { AimOverlay, type Shape } from './aimOverlay.ts'
import type { Light } from './light.ts'
import { glassMaterial } from './propMaterials.ts'
import { fromMiddle, type TableLayout } from './tableLayouts.ts'

export type Sign = readonly [mesh: MeshPicture, shape: Shape]

interface Aiming {
  /** Transparent balls. */
  ghosts: readonly MeshPicture[]
  signs: readonly Sign[]
  strips: readonly StripPicture[]
  holes: TableLayout['holes']
  /** Radius of a ball. */
  radius: number
}

/** A line that ends within this distance of a pocket's rim highlights the pocket. */
const POCKET_REACH = 0.5
/** Length of the cue ball's deflection line when it keeps all its speed. */
const DEFLECTION_LENGTH = 6

const distance = (a: readonly number[], b: readonly number[]) => Math.hypot(a[0] - b[0], a[1] - b[1])

/** Aiming aids: lines, arrows, ghost balls, and the highlight of the target pocket. */
export class Hints extends Group {
  readonly #light: Light
  readonly #overlay = new AimOverlay()
  readonly #ghosts: { mesh: Mesh; tint: Vector4 }[] = []

  constructor(light: Light) {
    super()
    this.#light = light
    this.add(this.#overlay)
  }

  show({ ghosts, signs, strips, holes, radius }: Aiming, camera: Camera): void {
    const overlay = this.#overlay
    overlay.begin(camera)
    this.#setGhosts(ghosts, radius)
    const light = (point: readonly number[]) => {
      const hole = holes.find(([x, y, r]) => distance(point, [x, y]) < r + POCKET_REACH)
      if (hole) overlay.pocket(...hole)
    }
    for (const [mesh, shape] of signs) {
      // A ghost ball replaces the ring at the same position.
      if (ghosts.some(ghost => distance(ghost.pos, mesh.pos) < radius / 2)) continue
      this.#sign(mesh, shape)
      // An arrow without a ring calls its pocket.
      const ringed = signs.some(([{ pos }, other]) => other === 'ring' && distance(pos, mesh.pos) < 0.01)
      if (shape === 'head' && !ringed) light(fromMiddle(mesh.pos))
    }
    for (const strip of strips) {
      const placed = { ...strip, from: fromMiddle(strip.from), to: fromMiddle(strip.to) }
      if (ghosts.some(({ pos }) => distance(pos, strip.from) < 0.01))
        overlay.line(deflectionLine(placed, radius))
      else if (overlay.line(placed)) light(placed.to)
    }
    overlay.end()
  }

  #sign(mesh: MeshPicture, shape: Shape): void {
    const turn = new Quaternion(...(mesh.rot as [number, number, number, number]))
    const [sx, sy] = shape === 'grid' ? [32, 16] : [1, 1]
    const long = new Vector3((mesh.scale[0] * sx) / 2, 0, 0).applyQuaternion(turn)
    const wide = new Vector3(0, (mesh.scale[1] * sy) / 2, 0).applyQuaternion(turn)
    const place = new Vector3(...(fromMiddle(mesh.pos) as [number, number, number]))
    this.#overlay.sign(shape, mesh, place, [long, wide])
  }

  #setGhosts(list: readonly MeshPicture[], radius: number): void {
    while (this.#ghosts.length < list.length) {
      const tint = new Vector4()
      const mesh = new Mesh(new SphereGeometry(1, 32, 20), glassMaterial(this.#light, { value: tint }))
      mesh.renderOrder = 5
      this.add(mesh)
      this.#ghosts.push({ mesh, tint })
    }
    this.#ghosts.forEach(({ mesh, tint }, i) => {
      const picture = list[i]
      mesh.visible = !!picture
      if (!picture) return
      mesh.position.set(...(fromMiddle(picture.pos) as [number, number, number]))
      mesh.scale.setScalar(radius * picture.scale[0])
      tint.set(...(picture.tint as [number, number, number, number]))
    })
  }
}

/** The line starts at the ghost ball's rim and fades out. */
function deflectionLine(strip: StripPicture, radius: number): StripPicture {
  const { from, to } = strip
  const speed = distance(from, to)
  const at = (far: number) => from.map((n, i) => n + ((to[i] - n) / speed) * far)
  return {
    ...strip,
    from: at(radius),
    to: at(radius + DEFLECTION_LENGTH * Math.sqrt(speed)),
    c1: [1, 1, 1, 1],
    c2: [1, 1, 1, 0],
  }
}
