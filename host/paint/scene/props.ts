import {
  type BufferGeometry,
  Color,
  CylinderGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  FrontSide,
  Group,
  Mesh,
  type ShaderMaterial,
  Shape,
  SphereGeometry,
  type Texture,
  TorusGeometry,
  Vector4,
} from 'three'
import { cueGeometry, cueMaterial } from './cue.ts'
import { lathe, merge, toZUp, V } from './geometry.ts'
import type { Light } from './light.ts'
import { glassMaterial, solidMaterial } from './propMaterials.ts'

/** A piece with its colour; `metal` 0 to 1, or just below 0 for cloth, which reflects nothing. */
export type Tinted = readonly [shape: BufferGeometry, colour: string, metal?: number]

export function tinted(parts: readonly Tinted[]): BufferGeometry {
  const joined = merge(parts.map(([shape]) => shape))
  const tone = parts.flatMap(([shape, colour, metal = 0]) => {
    const { r, g, b } = new Color(colour)
    return Array.from({ length: shape.attributes.position.count }, () => [r, g, b, metal]).flat()
  })
  joined.setAttribute('tone', new Float32BufferAttribute(tone, 4))
  return joined
}

export const ball = (r: number, x = 0, y = 0, z = 0) => new SphereGeometry(r, 24, 16).translate(x, y, z)

/** The disc of a coin. It stands on its edge and faces x, as coins turn about z. */
const onEdge = (r: number, h: number, sides = 40) => new CylinderGeometry(r, r, h, sides).rotateZ(Math.PI / 2)

/** A star with five points, standing upright on both faces of a coin. */
function star(r: number, h: number): BufferGeometry {
  const shape = new Shape(
    Array.from({ length: 10 }, (_, i) => {
      const reach = i % 2 ? r * 0.42 : r
      return V(Math.sin((i * Math.PI) / 5) * reach, Math.cos((i * Math.PI) / 5) * reach)
    }),
  )
  const bevel = { bevelThickness: 0.03, bevelSize: 0.03, bevelSegments: 2 }
  const body = new ExtrudeGeometry(shape, { depth: h, ...bevel }).translate(0, 0, -h / 2)
  return toZUp(body).rotateZ(Math.PI / 2)
}

const GOLD = '#ffb52e'

const coin = (): BufferGeometry =>
  tinted([
    [onEdge(0.62, 0.12), GOLD, 1],
    [new TorusGeometry(0.62, 0.08, 10, 40).rotateY(Math.PI / 2), '#ffd070', 1],
    [star(0.4, 0.14), '#ffe9a8', 1],
  ])

const coinBase = (): BufferGeometry =>
  tinted([[toZUp(new CylinderGeometry(0.34, 0.42, 0.08, 28)).translate(0, 0, -0.5), '#c08a3a', 1]])

const bomb = (): BufferGeometry =>
  tinted([
    [ball(0.6), '#16161c', 0.25],
    [toZUp(new CylinderGeometry(0.17, 0.17, 0.18, 16)).translate(0, 0, 0.62), '#6a6f78', 1],
    [new TorusGeometry(0.16, 0.035, 8, 14, 2.4).rotateX(Math.PI / 2).translate(0.16, 0, 0.7), '#c79a5a'],
    [ball(0.08, 0.28, 0, 0.85), '#ff7a2a'],
  ])

const block = (): BufferGeometry =>
  tinted([
    [
      lathe(
        [
          [0.001, 0.7],
          [0.55, 0.7],
          [0.66, 0.64],
          [0.7, 0.54],
          [0.7, -0.55],
          [0.001, -0.55],
        ],
        40,
      ),
      '#a9b2bd',
      1,
    ],
    [new TorusGeometry(0.7, 0.035, 8, 40).translate(0, 0, 0.2), '#e0a040', 1],
  ])

const bowl = (): BufferGeometry =>
  tinted([
    [
      lathe(
        [
          [0.001, 0],
          [0.9, 0],
          [0.5, 0.4],
          [0.28, 1.2],
          [0.24, 6.4],
          [0.7, 6.9],
          [1.2, 7.6],
          [1.05, 7.6],
          [0.001, 7.1],
        ],
        24,
      ),
      '#7a5228',
      1,
    ],
  ])

/** Places of the four fires round a room, on its floor; bones 201 to 204 lie in the bowls. */
const FIRES = [
  [-27, -19],
  [-27, 19],
  [27, -19],
  [27, 19],
] as const

/** Render order of transparent props: after marks and shadows on the cloth. */
const TRANSPARENT_ORDER = 4

/** A small scene object, with its movable parts by bone. */
export class Prop extends Group {
  readonly tint = { value: new Vector4(1, 1, 1, 1) }
  constructor(readonly own = new Vector4(1, 1, 1, 1)) {
    super()
  }

  readonly bones = new Map<number, Mesh>()

  /** Multiplies the prop's own colours by a tint. */
  show(tint: readonly number[]): void {
    const [r, g, b, a] = tint as [number, number, number, number]
    this.tint.value.set(this.own.x * r, this.own.y * g, this.own.z * b, this.own.w * a)
    const clear = this.tint.value.w < 1
    for (const child of this.children) {
      child.renderOrder = clear ? TRANSPARENT_ORDER : 0
      const { material } = child as Mesh<BufferGeometry, ShaderMaterial>
      // Double-sided meshes keep writing depth, or their inside would show.
      if (material.side === FrontSide) material.depthWrite = !clear
    }
  }

  part(shape: BufferGeometry, material: Mesh['material'], bone?: number): this {
    const mesh = new Mesh(shape, material)
    this.add(mesh)
    if (bone !== undefined) this.bones.set(bone, mesh)
    return this
  }
}

export type Make = (light: Light, walnut: Texture) => Prop

export function solid(parts: Record<number, () => BufferGeometry>): Make {
  return light => {
    const prop = new Prop()
    const material = solidMaterial(light, prop.tint)
    for (const [bone, shape] of Object.entries(parts)) prop.part(shape(), material, Number(bone))
    return prop
  }
}

function cue(thin: number): Make {
  return light => {
    const prop = new Prop()
    const shape = cueGeometry().scale(1, thin, thin)
    return prop.part(shape, cueMaterial(light, prop.tint))
  }
}

/** What makes each prop, by the name of its file without folder and ending. */
export const PROPS: Readonly<Record<string, Make>> = {
  cue: cue(1),
  cuesnk: cue(0.82),
  obj_coin: solid({ 1: coin, 2: coinBase }),
  obj_bomb: solid({ 1: bomb }),
  obj_block: solid({ 1: block }),
  obj_shield: light => {
    const prop = new Prop(new Vector4(0.35, 0.7, 1, 0.3))
    const wall = toZUp(new CylinderGeometry(1, 1, 1.1, 40, 1, true))
    const rims = [-0.55, 0.55].map(z => new TorusGeometry(1, 0.035, 8, 40).translate(0, 0, z))
    return prop.part(merge([wall, ...rims]), glassMaterial(light, prop.tint))
  },
  fires: light => {
    const prop = new Prop()
    const material = solidMaterial(light, prop.tint)
    for (const [x, y] of FIRES) prop.part(bowl().translate(x, y, 0), material)
    return prop
  },
}
