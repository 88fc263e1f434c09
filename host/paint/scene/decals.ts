/*
 * Collects a frame's sprites as quads in world coordinates and draws them with one call per atlas
 * page and kind of place. A frame runs from begin, which empties the batches and reads the camera,
 * through flat, particle and band to end, which uploads them. Each of the three drawing methods
 * looks its picture up and works out a middle, a right and a down vector, which #quad turns into
 * corners for a Layer. Layers and textures are reused from frame to frame; a picture that isn't
 * there is skipped and marks the frame incomplete.
 */
import {
  BufferAttribute,
  BufferGeometry,
  type Camera,
  CustomBlending,
  DoubleSide,
  DynamicDrawUsage,
  Group,
  LinearMipmapLinearFilter,
  Mesh,
  OneFactor,
  OneMinusSrcAlphaFactor,
  ShaderMaterial,
  Texture,
  Vector3,
} from 'three'
import type { FlatPicture, ParticlePicture3D, StripPicture } from '../../scene/types.ts'
import type { Art, Page, Pictures } from '../pictures.ts'

/**
 * Corners arrive in world coordinates and the model matrix is left out, so moving the group
 * wouldn't move its sprites.
 */
const vertex = /* glsl */ `attribute vec2 at; attribute vec4 tone; varying vec2 vAt; varying vec4 vTone;
void main() { vAt = at; vTone = tone; gl_Position = projectionMatrix * viewMatrix * vec4(position, 1.0); }`
// A negative alpha means additive blending; its size is how much the background is darkened, so that gold stays
// gold on a green cloth. Textures and colours are premultiplied.
const fragment = /* glsl */ `varying vec2 vAt; varying vec4 vTone; uniform sampler2D uMap;
void main() {
  vec4 c = texture2D(uMap, vAt); vec3 l = c.rgb * vTone.rgb;
  gl_FragColor = vec4(l, vTone.a < 0.0 ? max(l.r, max(l.g, l.b)) * -vTone.a : c.a * vTone.a);
}`

const START = 64

/** A batch of quads from one atlas page, in one draw call. */
class Layer extends Mesh<BufferGeometry, ShaderMaterial> {
  #capacity = 0
  #count = 0

  constructor(map: Texture, depth: boolean, order: number) {
    super(
      new BufferGeometry(),
      new ShaderMaterial({
        vertexShader: vertex,
        fragmentShader: fragment,
        uniforms: { uMap: { value: map } },
        transparent: true,
        side: DoubleSide,
        depthTest: depth,
        depthWrite: false,
        blending: CustomBlending,
        blendSrc: OneFactor,
        blendDst: OneMinusSrcAlphaFactor,
      }),
    )
    // three caches a geometry's bounds while the quads change each frame, so culling by old bounds
    // could drop visible sprites.
    this.frustumCulled = false
    this.renderOrder = order
  }

  begin(): void {
    this.#count = 0
  }

  /**
   * Doubles the room: 0, 64, 128 quads. Attribute buffers can't change size once uploaded, so a
   * new geometry takes over, along with the quads already written this frame. Quad 1 gets the
   * indices 4, 5, 6, 6, 5, 7.
   */
  #grow(): void {
    const old = this.geometry
    const capacity = Math.max(START, this.#capacity * 2)
    const g = new BufferGeometry()
    const add = (name: string, size: number) => {
      const a = new BufferAttribute(new Float32Array(capacity * 4 * size), size).setUsage(DynamicDrawUsage)
      const before = old.getAttribute(name) as BufferAttribute | undefined
      if (before) a.array.set(before.array)
      g.setAttribute(name, a)
    }
    add('position', 3)
    add('at', 2)
    add('tone', 4)
    const index = new Uint32Array(capacity * 6)
    for (let i = 0; i < capacity; i++)
      index.set(
        [0, 1, 2, 2, 1, 3].map(k => k + i * 4),
        i * 6,
      )
    g.setIndex(new BufferAttribute(index, 1))
    this.geometry = g
    this.#capacity = capacity
    old.dispose()
  }

  /** Corners: upper left, upper right, lower left, lower right. */
  quad(
    corners: readonly Vector3[],
    u0: number,
    v0: number,
    u1: number,
    v1: number,
    tones: readonly number[][],
  ) {
    if (this.#count === this.#capacity) this.#grow()
    const position = this.geometry.getAttribute('position')
    const at = this.geometry.getAttribute('at')
    const tone = this.geometry.getAttribute('tone')
    for (let i = 0; i < 4; i++) {
      const k = this.#count * 4 + i
      const p = corners[i]
      position.setXYZ(k, p.x, p.y, p.z)
      at.setXY(k, i % 2 ? u1 : u0, i < 2 ? v0 : v1)
      const [r, g, b, a] = tones[i % 2]
      tone.setXYZW(k, r!, g!, b!, a!)
    }
    this.#count++
  }

  /**
   * Draws 6 indices per quad, so 3 quads draw 18 and leftovers of a fuller frame stay out. The
   * early return matters: band can create a layer without adding a quad, and that layer has no
   * attributes yet.
   */
  commit(): void {
    this.visible = this.#count > 0
    this.geometry.setDrawRange(0, this.#count * 6)
    if (!this.#count) return
    for (const name of ['position', 'at', 'tone']) this.geometry.getAttribute(name).needsUpdate = true
  }
}

const ORDER = { flat: 1, depth: 7, over: 9 } as const

const SCREEN = 9
/**
 * Blend 0 keeps alpha: [1, 0.5, 0, 0.5] becomes [0.5, 0.25, 0, 0.5]. Other blends put alpha into
 * the colours alone and return a negative number for the shader: -1 darkens the background by the
 * sprite's full brightness, -0.75 by three quarters of it. A missing alpha counts as 1.
 */
function premultiplied(c: readonly number[], blend: number): number[] {
  const a = Math.min(1, c[3] ?? 1)
  return [c[0] * a, c[1] * a, c[2] * a, blend === 0 ? a : blend === SCREEN ? -1 : -0.75]
}

/** All sprites in the 3D scene: marks on the cloth, particles, lightning. */
export class Decals extends Group {
  readonly #pictures: Pictures
  readonly #layers = new Map<string, Layer>()
  readonly #textures = new Map<Page, Texture>()
  readonly #right = new Vector3()
  readonly #up = new Vector3()
  readonly #eye = new Vector3()
  readonly #corners = Array.from({ length: 4 }, () => new Vector3())

  /** True when a sprite of this frame was missing or still loading. */
  incomplete = false

  constructor(pictures: Pictures) {
    super()
    this.#pictures = pictures
  }

  /**
   * Must run before sprites are added, with camera.matrixWorld up to date: particles and bands use
   * the axes and position taken here.
   */
  begin(camera: Camera): void {
    this.incomplete = false
    for (const layer of this.#layers.values()) layer.begin()
    camera.matrixWorld.extractBasis(this.#right, this.#up, new Vector3())
    this.#eye.setFromMatrixPosition(camera.matrixWorld)
  }
  end(): void {
    for (const layer of this.#layers.values()) layer.commit()
  }

  #find(...sprite: Parameters<Pictures['sprite']>): Art | null {
    const art = this.#pictures.sprite(...sprite)
    if (!art) this.incomplete = true
    return art
  }

  #layer(page: Page, where: keyof typeof ORDER): Layer {
    let map = this.#textures.get(page)
    if (!map) {
      map = new Texture(page.bitmap)
      map.flipY = false
      map.premultiplyAlpha = false
      map.minFilter = LinearMipmapLinearFilter
      map.anisotropy = 4
      map.needsUpdate = true
      this.#textures.set(page, map)
    }
    // A page can need up to three layers, as depth test and render order apply to a whole draw
    // call.
    const key = `${map.id} ${where}`
    let layer = this.#layers.get(key)
    if (!layer) {
      layer = new Layer(map, where !== 'over', ORDER[where])
      this.#layers.set(key, layer)
      this.add(layer)
    }
    return layer
  }

  /** Adds a sprite's trimmed quad; offsets are fractions from its centre: -0.5 to 0.5, y down. */
  #quad(layer: Layer, art: Art, middle: Vector3, right: Vector3, down: Vector3, tones: readonly number[][]) {
    // The cut is in page pixels, and art.w * scale is the full width in them. With width 100,
    // scale 0.5, ox 10 and pw 20, x runs from 10 / 50 - 0.5 = -0.3 to 0.1.
    const { page, cut, scale } = art
    const x0 = cut.ox / (art.w * scale) - 0.5
    const y0 = cut.oy / (art.h * scale) - 0.5
    const x1 = x0 + cut.pw / (art.w * scale)
    const y1 = y0 + cut.ph / (art.h * scale)
    // These vectors are reused for every quad, which works because Layer.quad copies their numbers
    // into its buffers at once.
    const at = (i: number, x: number, y: number) =>
      this.#corners[i].copy(middle).addScaledVector(right, x).addScaledVector(down, y)
    const corners = [at(0, x0, y0), at(1, x1, y0), at(2, x0, y1), at(3, x1, y1)]
    layer.quad(
      corners,
      cut.x / page.w,
      cut.y / page.h,
      (cut.x + cut.pw) / page.w,
      (cut.y + cut.ph) / page.h,
      tones,
    )
  }

  /** Draws a picture that lies on the cloth, its top to +x and its right side to -y. */
  flat(mark: FlatPicture, height: number): void {
    const art = this.#find(mark.spl, mark.sprite)
    if (!art) return
    const [x, y] = mark.pos as [number, number]
    const tone = premultiplied(mark.tint, 0)
    const layer = this.#layer(art.page, 'flat')
    const middle = new Vector3(x, y, height)
    const right = new Vector3(0, -art.w * mark.scale, 0)
    const down = new Vector3(-art.h * mark.scale, 0, 0)
    this.#quad(layer, art, middle, right, down, [tone, tone])
  }

  particle(p: ParticlePicture3D): void {
    const art = this.#find(p.spl, p.sprite)
    if (!art) return
    const layer = this.#layer(art.page, p.depth ? 'depth' : 'over')
    const cos = Math.cos(p.turn)
    const sin = Math.sin(p.turn)
    const x = p.flat ? new Vector3(0, -1, 0) : this.#right
    // This axis points down, so a positive turn is clockwise as seen from the camera, or from
    // above if flat.
    const y = p.flat ? new Vector3(-1, 0, 0) : this.#up.clone().negate()
    const right = new Vector3().addScaledVector(x, cos).addScaledVector(y, sin)
    const down = new Vector3().addScaledVector(x, -sin).addScaledVector(y, cos)
    right.multiplyScalar(p.size)
    down.multiplyScalar(p.size * p.aspect)
    const [px, py, pz] = p.pos as [number, number, number]
    const tone = premultiplied(p.tint, p.blend)
    const middle = new Vector3(px, py, pz)
    if (!p.flat && p.depth) {
      // Moved towards the camera and shrunk to match: it looks the same, but doesn't clip into the cloth.
      const far = middle.distanceTo(this.#eye)
      // The shift is half the longer side: size 2 and aspect 1 at distance 10 give 0.9, so the
      // particle moves to distance 9. The floor of 0.5 keeps a near one from passing the eye,
      // where the share would turn negative.
      const share = Math.max(0.5, 1 - (p.size * Math.max(1, p.aspect)) / 2 / far)
      middle.sub(this.#eye).multiplyScalar(share).add(this.#eye)
      right.multiplyScalar(share)
      down.multiplyScalar(share)
    }
    this.#quad(layer, art, middle, right, down, [tone, tone])
  }

  /** Draws a band whose picture repeats along it in its own proportions. */
  band(strip: StripPicture): void {
    const art = this.#find(strip.spl, strip.sprite, strip.frame, strip.loop)
    if (!art) return
    const layer = this.#layer(art.page, strip.depth ? 'depth' : 'over')
    const from = new Vector3(...(strip.from as [number, number, number]))
    const delta = new Vector3(...(strip.to as [number, number, number])).sub(from)
    const length = delta.length()
    const one = (strip.width * art.w) / art.h
    if (length < 1e-3 || !(one > 0)) return
    // At right angles to both the band and the line of sight to its start, so the band turns its
    // face to the camera.
    const down = from.clone().sub(this.#eye).cross(delta).normalize().multiplyScalar(strip.width)
    // Only whole pictures are drawn: length 10 with pictures of 3 gives 3 quads, each stretched to
    // 3.33.
    const count = Math.min(64, Math.max(1, Math.round(length / one)))
    const tone = (share: number) =>
      premultiplied(
        strip.c1.map((c, i) => c + (strip.c2[i] - c) * share),
        strip.blend,
      )
    const right = delta.clone().divideScalar(count)
    // Neighbouring quads share the tone at their joint, so the colour has no steps: of 4 quads,
    // the second goes from 0.25 to 0.5.
    for (let i = 0; i < count; i++) {
      const middle = from.clone().addScaledVector(delta, (i + 0.5) / count)
      this.#quad(layer, art, middle, right, down, [tone(i / count), tone((i + 1) / count)])
    }
  }
}
