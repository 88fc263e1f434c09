import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  FrontSide,
  Group,
  Mesh,
  type ShaderMaterial,
  Shape,
  SphereGeometry,
  TorusGeometry,
  Vector4,
} from 'three'
import { cueGeometry, cueMaterial } from './cue.ts'
import { lathe, merge, toZUp, V } from './geometry.ts'
import type { Light } from './light.ts'
import { glassMaterial, solidMaterial } from './propMaterials.ts'

/** A piece with its colour; `metal` 0 to 1. */
type Tinted = readonly [shape: BufferGeometry, colour: string, metal?: number]

function tinted(parts: readonly Tinted[]): BufferGeometry {
  const joined = merge(parts.map(([shape]) => shape))
  const tone = parts.flatMap(([shape, colour, metal = 0]) => {
    const { r, g, b } = new Color(colour)
    return Array.from({ length: shape.attributes.position.count }, () => [r, g, b, metal]).flat()
  })
  joined.setAttribute('tone', new Float32BufferAttribute(tone, 4))
  return joined
}

const ball = (r: number, x = 0, y = 0, z = 0) => new SphereGeometry(r, 24, 16).translate(x, y, z)

/** Lies on its edge and faces x, as it turns about z. */
const onEdge = (r: number, h: number, sides = 40) => new CylinderGeometry(r, r, h, sides).rotateZ(Math.PI / 2)

/** Five points, standing upright on both faces of a coin. */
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

const bird = (): BufferGeometry =>
  tinted([
    [ball(1.2).scale(1, 0.95, 0.98).translate(0, 0, 1.2), '#2f8fb8'],
    [ball(0.86, 0.42, 0, 0.95), '#f3e6c8'],
    [ball(0.2, 0.98, 0.36, 1.68), '#ffffff'],
    [ball(0.2, 0.98, -0.36, 1.68), '#ffffff'],
    [ball(0.1, 1.14, 0.35, 1.7), '#141018'],
    [ball(0.1, 1.14, -0.35, 1.7), '#141018'],
    [new ConeGeometry(0.2, 0.5, 14).rotateZ(-Math.PI / 2).translate(1.4, 0, 1.4), '#f0a030'],
    [ball(0.5).scale(0.9, 0.3, 0.6).translate(-0.1, 1.12, 1.15), '#236f96'],
    [ball(0.5).scale(0.9, 0.3, 0.6).translate(-0.1, -1.12, 1.15), '#236f96'],
  ])

/** The bird's optional accessories, by bone. */
const BIRD_ACCESSORIES: Record<number, () => BufferGeometry> = {
  101: () =>
    tinted([
      [toZUp(new CylinderGeometry(0.5, 0.55, 0.5, 24)).translate(0, 0, 2.6), '#2a2030'],
      [toZUp(new CylinderGeometry(0.82, 0.82, 0.08, 24)).translate(0, 0, 2.34), '#2a2030'],
    ]),
  102: () => tinted([[new TorusGeometry(1, 0.16, 10, 30).translate(0.12, 0, 0.75), '#c8302a']]),
  103: () =>
    tinted([
      [new TorusGeometry(0.27, 0.05, 8, 20).rotateY(Math.PI / 2).translate(1.16, 0.36, 1.68), '#201820'],
      [new TorusGeometry(0.27, 0.05, 8, 20).rotateY(Math.PI / 2).translate(1.16, -0.36, 1.68), '#201820'],
    ]),
  104: () =>
    tinted([
      [ball(0.24).scale(0.5, 1, 0.7).translate(1.22, 0.24, 0.72), '#d8a020'],
      [ball(0.24).scale(0.5, 1, 0.7).translate(1.22, -0.24, 0.72), '#d8a020'],
    ]),
  105: () =>
    tinted(
      [-1, 0, 1].map(
        (i): Tinted => [
          ball(0.16)
            .scale(1, 0.6, 2)
            .translate(i * 0.18, 0, 2.5),
          '#e86a28',
        ],
      ),
    ),
  106: () =>
    tinted(
      [1, -1].map((s): Tinted => [new BoxGeometry(0.6, 0.1, 0.14).translate(-0.1, s * 1.27, 1.2), '#f0d060']),
    ),
  107: () =>
    tinted(
      [-1, 0, 1].map(
        (i): Tinted => [
          ball(0.3)
            .scale(1.6, 0.5, 0.4)
            .translate(-1.35, i * 0.22, 1),
          '#c8302a',
        ],
      ),
    ),
  108: () => tinted([1, -1].map((s): Tinted => [ball(0.14, 1.02, s * 0.62, 1.34), '#f08a9a'])),
  109: () =>
    tinted(
      [1, -1].map((s): Tinted => [new BoxGeometry(0.5, 0.3, 0.12).translate(0.25, s * 0.4, 0.05), '#f0a030']),
    ),
  110: () => tinted([0, 1, 2].map((i): Tinted => [ball(0.08, 1.24, 0, 1.05 - i * 0.24), '#2a2030'])),
}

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

  /** Multiplied with its own colours. */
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

type Make = (light: Light) => Prop

function solid(parts: Record<number, () => BufferGeometry>): Make {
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

/** By the name of the file, without folder and ending. */
export const PROPS: Readonly<Record<string, Make>> = {
  cue: cue(1),
  cuesnk: cue(0.82),
  obj_coin: solid({ 1: coin, 2: coinBase }),
  obj_bomb: solid({ 1: bomb }),
  obj_block: solid({ 1: block }),
  obj_bird: solid({ 0: bird, ...BIRD_ACCESSORIES }),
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
