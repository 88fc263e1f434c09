/*
 * Collects flat marks for one frame and draws them as instances of a single square, each shaped in
 * the fragment shader. A frame runs in a fixed order: begin empties the list and stores the eye
 * position, then line, pocket and sign each fill one slot across all instanced attributes, and end
 * publishes the count and uploads the data. The slot counter is the state they share, and line
 * also needs the stored eye. The shape numbers link the methods to the branches of the shader.
 */
import {
  type Camera,
  CustomBlending,
  DynamicDrawUsage,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  OneFactor,
  OneMinusSrcAlphaFactor,
  PlaneGeometry,
  ShaderMaterial,
  Vector3,
} from 'three'
import type { MeshPicture, StripPicture } from '../../scene/types.ts'

/** Shapes drawn as signed distance fields, so that they stay sharp at any size. */
const SHAPES = {
  line: 0,
  dashes: 1,
  dot: 2,
  ring: 3,
  head: 4,
  slimHead: 5,
  cue: 6,
  grid: 7,
  pocket: 8,
} as const
export type Shape = keyof typeof SHAPES

/**
 * The square's corners are at -1 and 1, so aLong and aWide are half extents: a corner lies at
 * aMiddle ± aLong ± aWide. Colour blends from aFrom at the -x end to aTo at the +x end. The depth
 * shift applies to shapes from 2 up, so lines and dashes keep their true depth.
 */
const vertex = /* glsl */ `
attribute vec3 aMiddle, aLong, aWide; attribute vec4 aFrom, aTo; attribute vec4 aShape;   // shape, length, width, light added
varying vec2 vQ; varying vec4 vColor; flat varying vec4 vShape;
void main() {
  vQ = position.xy; vShape = aShape; vColor = mix(aFrom, aTo, position.x * 0.5 + 0.5);
  gl_Position = projectionMatrix * viewMatrix * vec4(aMiddle + aLong * position.x + aWide * position.y, 1.0);
  if (aShape.x > 1.5) gl_Position.z -= 0.02 * gl_Position.w / max(gl_Position.w, 1.0);    // marks show over the cushions
}`

/**
 * The branches test the numbers in SHAPES literally, so both must change together. fwidth gives
 * the size of a pixel in local coordinates, which keeps edges about a pixel soft at any zoom.
 * Dashes are measured in scene units along the length: a period of 1.06 with 0.62 lit and 0.44
 * dark. The output is premultiplied; the light value lowers only alpha, so at 0.5 it is k * 0.675
 * and more of the background stays, which brightens the result.
 */
const fragment = /* glsl */ `varying vec2 vQ; varying vec4 vColor; flat varying vec4 vShape;
float box(vec2 p, vec2 b) { vec2 d = abs(p) - b; return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0); }
float head(vec2 p, float wide) {                              // an arrow head with a notch, pointing to +x
  p.y = abs(p.y); vec2 n = normalize(vec2(wide, 1.9));
  return max(dot(p - vec2(0.95, 0.0), n), dot(vec2(-0.42, 0.0) - p, normalize(vec2(1.0, 0.55))));
}
void main() {
  int shape = int(vShape.x + 0.5); vec2 p = vQ; float a, glow = 0.0, w = length(fwidth(p)) * 0.7 + 1e-4;
  if (shape < 2) {                                            // a thin core in a soft light; width is the core's share
    float x = (p.x * 0.5 + 0.5) * vShape.y, v = abs(p.y), core = vShape.z, soft = fwidth(p.y) + 1e-4;
    a = smoothstep(core + soft, core - soft, v);
    glow = pow(max(1.0 - v, 0.0), 3.0) * 0.42;
    if (shape == 1) { float d = abs(fract(x / 1.06) - 0.5) * 1.06 - 0.31, s = fwidth(x) + 0.02; a *= smoothstep(s, -s, d); glow *= 0.25; }
    float ends = smoothstep(0.0, 0.12, min(x, vShape.y - x)); a *= ends; glow *= ends;
  } else if (shape == 2) a = smoothstep(0.96 + w, 0.96 - w, length(p));
  else if (shape == 3) { float d = abs(length(p) - 0.86) - 0.07; a = smoothstep(w, -w, d); glow = 0.22 * smoothstep(0.14, 0.0, d); }
  else if (shape == 4) a = smoothstep(w, -w, head(p, 0.98));
  else if (shape == 5) a = smoothstep(w, -w, head(p * vec2(1.0, 1.5), 0.98));
  else if (shape == 6) a = smoothstep(w, -w, box(p, vec2(0.98, 0.05 + 0.05 * (0.5 - p.x * 0.5))));
  else if (shape == 8) {                                      // a ring of light that fills the pocket
    float r = length(p); a = smoothstep(w, -w, abs(r - 0.6) - 0.055);
    glow = r < 0.6 ? 0.2 + 0.9 * r * r : 0.6 * pow(smoothstep(1.0, 0.6, r), 2.0);
  } else {                                                    // squares of one unit, a brighter border
    vec2 u = p * vec2(16.0, 8.0), d = abs(fract(u - 0.5) - 0.5), s = fwidth(u), e = vec2(16.0, 8.0) - abs(u);
    vec2 l = smoothstep(s * 1.5, s * 0.2, d); a = max(l.x, l.y) * 0.45;
    a = max(a, smoothstep(0.16, 0.08, min(e.x, e.y)));
  }
  vec3 c = shape == 0 ? mix(vColor.rgb, vec3(1.0), 0.5 * a) : vColor.rgb;
  float k = vColor.a * max(a, glow);
  gl_FragColor = vec4(c * k, k * (1.0 - vShape.w * 0.65));
}`

/**
 * Components per instance. The keys must match the attribute names in the vertex shader.
 */
const FIELDS = { aMiddle: 3, aLong: 3, aWide: 3, aFrom: 4, aTo: 4, aShape: 4 } as const
/**
 * Marks per frame. Further ones are dropped, because writing past the arrays would throw.
 */
const CAPACITY = 512

/** Height of lines over the cloth. */
const LIFT = 0.06
/** Radius of a line's glow, in line widths. */
const REACH = 2.2

/** Anything below this height (about the balls' centres) is drawn on the cloth. */
const CENTRES = 0.6
/**
 * A height of 0.3 becomes 0.06, while 0, negative heights and anything from 0.6 up stay as they
 * are.
 */
const onCloth = (z: number) => (z > 0 && z < CENTRES ? LIFT : z)

const IVORY = [1, 0.97, 0.88]
const AMBER = [1, 0.824, 0.478]
/** Fractions of a line's width that shine: half of it, or all of a dash. */
const CORE = 0.25
const DASH = 0.5
/** Radius of the ring in its own square, and what it leaves free round a pocket. */
const RING = 0.6
const FREE = 0.08
/** Height of the ring round a pocket: over the rails, which would hide half of it. */
const RIM = 1.15

/** Aim lines, dashes, arrows and rings, in one instanced draw call. */
export class AimOverlay extends Mesh<InstancedBufferGeometry, ShaderMaterial> {
  /**
   * Marks written since begin, and at the same time the index of the next free slot.
   */
  #count = 0
  /**
   * This vector and the next are scratch space that each line overwrites, which saves allocations.
   */
  readonly #side = new Vector3()
  readonly #direction = new Vector3()
  readonly #eye = new Vector3()

  constructor() {
    const g = new InstancedBufferGeometry()
    const plane = new PlaneGeometry(2, 2)
    g.index = plane.index
    g.setAttribute('position', plane.attributes.position!)
    for (const [name, size] of Object.entries(FIELDS)) {
      const a = new InstancedBufferAttribute(new Float32Array(CAPACITY * size), size)
      g.setAttribute(name, a.setUsage(DynamicDrawUsage))
    }
    // The blend factors expect the premultiplied colour from the shader. Without depth writes,
    // overlapping marks do not cut holes into each other's soft edges.
    super(
      g,
      new ShaderMaterial({
        vertexShader: vertex,
        fragmentShader: fragment,
        transparent: true,
        depthWrite: false,
        blending: CustomBlending,
        blendSrc: OneFactor,
        blendDst: OneMinusSrcAlphaFactor,
      }),
    )
    // Culling would test the bounds of the bare square, which say nothing about where the
    // instances are.
    this.frustumCulled = false
    this.renderOrder = 6
  }

  /**
   * Reads the camera's world matrix, which must be up to date by now.
   */
  begin(camera: Camera): void {
    this.#count = 0
    this.#eye.setFromMatrixPosition(camera.matrixWorld)
  }

  #write(name: keyof typeof FIELDS, ...values: number[]): void {
    const a = this.geometry.getAttribute(name) as InstancedBufferAttribute
    a.array.set(values, this.#count * a.itemSize)
  }

  /** Draws a line; true when it is dashed, as the path of an object ball is. */
  line(strip: StripPicture): boolean {
    if (this.#count === CAPACITY) return false
    const [x1, y1, z1] = strip.from as [number, number, number]
    const [x2, y2, z2] = strip.to as [number, number, number]
    // A jump's line rises.
    const flat = Math.abs(z1 - z2) < 0.01 && z1 > 0
    const direction = this.#direction.set(x2 - x1, y2 - y1, flat ? 0 : z2 - z1)
    const length = direction.length()
    // A line without length has no direction from which to derive its side.
    if (length < 1e-3) return false
    const middle = [(x1 + x2) / 2, (y1 + y2) / 2, flat ? onCloth(z1) : (z1 + z2) / 2] as const
    const side = this.#side
    // A flat line is widened within the cloth's plane. Any other is widened at right angles to
    // both itself and the view, so that it turns its broad side to the eye.
    if (flat) side.set(-direction.y, direction.x, 0)
    else side.copy(this.#eye).sub({ x: middle[0], y: middle[1], z: middle[2] }).cross(direction)
    side.normalize().multiplyScalar(strip.width * REACH)

    // The scripts' default colour becomes ivory, or amber dashes for an object ball's path.
    const usual = strip.c1[2] > 0.9 && strip.c1[0] < 0.6
    // The end has less than half the start's opacity. Together with the default colour, or a start
    // with more green than red, this makes the line dashed.
    const fading = strip.c2[3] < strip.c1[3] * 0.5
    const tone = usual ? (fading ? AMBER : IVORY) : strip.c1
    const end = usual ? tone : strip.c2
    const dashed = fading && (usual || strip.c1[1] > strip.c1[0])
    const strength = dashed ? 2 : usual ? 1.7 : 1
    this.#write('aMiddle', ...middle)
    this.#write('aLong', direction.x / 2, direction.y / 2, direction.z / 2)
    this.#write('aWide', side.x, side.y, side.z)
    this.#write('aFrom', tone[0], tone[1], tone[2], Math.min(1, strip.c1[3] * strength))
    // Keeps the far end of a dashed line visible. With opacities 0.5 and 0, the start becomes 0.5
    // * 2 = 1 and the end max(0, 0.4) * 2 = 0.8.
    const last = dashed ? Math.max(strip.c2[3], strip.c1[3] * 0.8) : strip.c2[3]
    this.#write('aTo', end[0], end[1], end[2], Math.min(1, last * strength))
    // The quad reaches REACH widths to either side, so the core is given as a share of that. For a
    // solid line, 0.25 / 2.2 of the reach is a quarter of the width on each side, half of it in
    // total.
    const core = (dashed ? DASH : CORE) / REACH
    const light = dashed ? 0 : usual ? 0.2 : strip.blend
    this.#write('aShape', dashed ? SHAPES.dashes : SHAPES.line, length, core, light)
    // Advances only once all attributes are written, so an early return leaves no half-filled
    // slot.
    this.#count++
    return dashed
  }

  /** A ring of light round a pocket. */
  pocket(x: number, y: number, radius: number): void {
    if (this.#count === CAPACITY) return
    // The shader draws the ring at 0.6 of the square's half size, the value of RING. A radius of 1
    // gives a reach of 1.8 and a ring at 1.08, which is the radius plus FREE.
    const reach = (radius + FREE) / RING
    this.#write('aMiddle', x, y, RIM)
    this.#write('aLong', reach, 0, 0)
    this.#write('aWide', 0, reach, 0)
    this.#write('aFrom', ...AMBER, 1)
    this.#write('aTo', ...AMBER, 1)
    this.#write('aShape', SHAPES.pocket, 1, 1, 0.5)
    this.#count++
  }

  /** A flat sign in its own plane, one unit across before it is scaled. */
  sign(shape: Shape, mesh: MeshPicture, place: Vector3, axes: readonly [Vector3, Vector3]): void {
    // The axes run from the centre to the edges of the sign, so their lengths are half its size.
    if (this.#count === CAPACITY) return
    const [long, wide] = axes
    this.#write('aMiddle', place.x, place.y, onCloth(place.z))
    this.#write('aLong', long.x, long.y, long.z)
    this.#write('aWide', wide.x, wide.y, wide.z)
    const [r, g, b, a] = mesh.tint as [number, number, number, number]
    const tone = b > 0.9 && r < 0.6 ? IVORY : [r, g, b]
    // Strengthens faint tints up to full opacity: 0.5 becomes 0.8, and anything from 0.625 up
    // becomes 1.
    const alpha = Math.min(1, a * 1.6)
    this.#write('aFrom', tone[0], tone[1], tone[2], alpha)
    this.#write('aTo', tone[0], tone[1], tone[2], alpha)
    this.#write('aShape', SHAPES[shape], 1, 1, 0)
    this.#count++
  }

  /**
   * Slots past the count still hold marks of earlier frames; instanceCount keeps them from being
   * drawn.
   */
  end(): void {
    this.visible = this.#count > 0
    this.geometry.instanceCount = this.#count
    for (const name of Object.keys(FIELDS)) this.geometry.getAttribute(name).needsUpdate = true
  }
}
