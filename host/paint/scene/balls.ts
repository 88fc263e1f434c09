/*
 * Draws a list of balls with one instanced mesh and their shadows with another, both placed by
 * their vertex shaders. `show` takes the list: it enlarges the instance buffers if needed, then
 * copies positions, rotations and colours into them. The first 22 balls also go into uniform
 * arrays, from which the ball shader works out occlusion and reflections of neighbours. Both
 * meshes read the same `aBall` attribute and radius holder, so a shadow follows its ball without a
 * second copy.
 */
import {
  type BufferAttribute,
  type BufferGeometry,
  Color,
  DynamicDrawUsage,
  Group,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  MultiplyBlending,
  PlaneGeometry,
  RingGeometry,
  ShaderMaterial,
  type Texture,
  Vector4,
} from 'three'
import { lampsGLSL } from './lamps.ts'
import { type Light, lightGLSL, toneMapGLSL } from './light.ts'

/** Most balls that take part in ambient occlusion and reflections. */
const NEIGHBOURS = 22

/**
 * All balls in one draw call, their shadows in another. No ball has a picture of its own: stripe, disc and dots are
 * drawn in the shader, only the numbers come from a small atlas.
 */
const ballVert = /* glsl */ `
attribute vec4 aBall, aSpin, aTint;                        // centre and number (-1 is a plain ball); rotation; colour, size
centroid varying vec3 vP, vN, vL; varying vec3 vColor; flat varying vec4 vB;
uniform float uRadius;
void main() {                                              // bends a disc into the visible cap of the sphere
  vec3 e = cameraPosition - aBall.xyz; float d = length(e), R = uRadius * aTint.w, r = length(position.xy); e /= d;
  vec3 u = normalize(abs(e.z) < 0.9 ? cross(vec3(0, 0, 1), e) : cross(vec3(1, 0, 0), e)), v = cross(e, u);
  float turn = r * acos(min(R / d, 1.0)); vec2 q = position.xy / max(r, 1e-4) * sin(turn);
  vN = e * cos(turn) + u * q.x + v * q.y; vB = aBall; vColor = aTint.rgb;
  vL = vN + 2.0 * cross(aSpin.xyz, cross(aSpin.xyz, vN) - aSpin.w * vN);
  vP = aBall.xyz + vN * R; gl_Position = projectionMatrix * viewMatrix * vec4(vP, 1.0);
}`

/**
 * `paint` chooses by the number: below 0 one colour, 0 the dotted cue ball, above 8 a stripe with
 * ivory caps. Digits come from a 4 by 4 atlas: 9 reads column 1 and row 3 - 2 = 1, counted from v
 * = 0. In `main` a ball skips itself by comparing centres, ignores neighbours more than about 9.5
 * units off and reflects the nearest one its ray hits.
 */
const ballFrag = /* glsl */ `
centroid varying vec3 vP, vN, vL; varying vec3 vColor; flat varying vec4 vB;
uniform sampler2D uDigits; uniform vec4 uBalls[${NEIGHBOURS}]; uniform vec3 uColors[${NEIGHBOURS}]; uniform int uCount;
uniform float uRadius;
${lightGLSL}
${toneMapGLSL}
vec3 paint(vec3 l) {
  vec3 ivory = vec3(0.86, 0.80, 0.66);
  if (vB.w < -0.5) return vColor;
  if (vB.w < 0.5) {                                          // cue ball: six red dots show the spin
    vec3 a = abs(l); float d = length(l - sign(l) * step(vec3(max(a.x, max(a.y, a.z))), a)), w = fwidth(d);
    return mix(vec3(0.60, 0.02, 0.02), ivory, smoothstep(0.13 - w, 0.13 + w, d)) * vColor;
  }
  float w = fwidth(l.z) + 0.004, d = length(l.yz), v = fwidth(d) + 0.003;
  vec3 c = vB.w > 8.5 ? mix(vColor, ivory, smoothstep(0.56 - w, 0.56 + w, abs(l.z))) : vColor;
  c = mix(ivory * 1.04, c, smoothstep(0.50 - v, 0.50 + v, d));
  if (d > 0.5) return c;
  vec2 q = vec2(l.x > 0.0 ? l.y : -l.y, l.z) / 0.86 + 0.5, cell = vec2(mod(vB.w, 4.0), 3.0 - floor(vB.w / 4.0));
  return mix(c, vec3(0.012), texture2D(uDigits, (clamp(q, 0.02, 0.98) + cell) / 4.0, -0.6).r);
}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP), r = reflect(-v, n), alb = paint(normalize(vL));
  float ao = 1.0, near = 1e3, R2 = uRadius * uRadius; int hit = -1;
  for (int i = 0; i < ${NEIGHBOURS}; i++) {                  // ambient occlusion and reflections of neighbours
    if (i >= uCount) break;
    vec3 o = uBalls[i].xyz - vP; float d2 = dot(o, o), b = dot(o, r), h = b * b - d2 + R2;
    if (distance(uBalls[i].xyz, vB.xyz) < 0.1 || d2 > 90.0) continue;
    ao *= 1.0 - clamp(dot(n, o) * inversesqrt(d2), 0.0, 1.0) * R2 / d2 * 0.9;
    if (b > 0.0 && h > 0.0 && b - sqrt(h) < near) { near = b - sqrt(h); hit = i; }
  }
  float up = clamp(vP.z / (2.0 * uRadius), 0.0, 1.0);
  vec3 under = irradiance(vec3(vB.xy + n.xy * 1.6, 0.0), vec3(0, 0, 1));
  vec3 bounce = uCloth * under * (0.5 - 0.5 * n.z) * smoothstep(0.0, 0.75, up) * 0.55;
  // Fill light from the viewer where the lamps don't reach: a ball at a rail is seen from its unlit side.
  vec3 lamps = irradiance(vP, n), fill = WARM * uPower * 0.32 * max(dot(n, v), 0.0) * smoothstep(1.0, 0.1, lamps.r) * up;
  vec3 c = alb * ((lamps + fill) * ao * 0.92 + bounce), m = mirror(vP, r, 0.006 + min(0.1, length(fwidth(n)) * 0.3));
  if (hit >= 0) {
    vec3 q = vP + r * near, k = normalize(q - uBalls[hit].xyz);
    m = uColors[hit] * irradiance(q, k) * 0.9 + uCloth * 0.15 * (0.5 - 0.5 * k.z) + mirror(q, reflect(r, k), 0.05) * 0.05;
  } else if (r.z < 0.0) m *= smoothstep(0.0, 0.9, up);
  float f = 0.045 + 0.955 * pow(1.0 - clamp(dot(n, v), 0.0, 1.0), 5.0);
  c = mix(c, m, f * 0.92) + mirror(vP, r, 0.16) * 0.035 * ao;  // sharp coat over a soft lobe
  if (vB.z < 0.0) c *= smoothstep(-1.6, 0.2, vP.z);            // down in a pocket
  gl_FragColor = vec4(toneMap(c), 1.0);
}`

/**
 * A flat quad around the ball, with a half-width of 2.6 for radius 0.55 and about 2.16 for 0.395.
 * The height of 0.012 keeps it clear of the plane z = 0 that it darkens.
 */
const shadowVert = /* glsl */ `attribute vec4 aBall; varying vec2 vQ; varying vec3 vC; uniform float uRadius;
void main() {
  vQ = position.xy * 2.6 * (uRadius / 0.55 * 0.6 + 0.4); vC = aBall.xyz;
  gl_Position = projectionMatrix * viewMatrix * vec4(aBall.xy + vQ, 0.012, 1.0);
}`

/**
 * Yields a factor for the colour below; 1 leaves it alone. It combines the share of three lamps
 * that the ball leaves uncovered with the sky light it blocks. At radius 0.55 there is no shadow
 * for centres below 0.35, a full one from 0.5 to 1.05, and none again from 6.55 up.
 */
const shadowFrag = /* glsl */ `varying vec2 vQ; varying vec3 vC; uniform float uRadius;
${lampsGLSL}
void main() {
  vec3 p = vec3(vC.xy + vQ, 0.0), o = vC - p; float d2 = dot(o, o), R = uRadius, lit = 0.0, all = 0.0;
  for (int i = -1; i <= 1; i++) {                            // the fraction of each lamp that the ball hides
    vec3 l = lamp(i) - p; float l2 = dot(l, l); l *= inversesqrt(l2);
    float w = smoothstep(0.36, 0.80, l.z) * l.z * l.z / l2, b = dot(o, l), off = sqrt(max(d2 - b * b, 0.0));
    float pen = 2.07 / sqrt(l2) * max(b, 0.0) + 0.02, s = b > 0.0 ? 1.0 - smoothstep(R - pen, R + pen, off) : 0.0;
    lit += w * (1.0 - s); all += w;
  }
  float sky = 1.0 - o.z * inversesqrt(d2) * R * R / d2 * 0.95;
  float k = mix(1.0, lit / max(all, 1e-4), 0.90) * mix(1.0, sky, 0.75);
  k = mix(k, 1.0, smoothstep(1.7, 2.6, length(vQ)));
  k = mix(1.0, k, smoothstep(R + 6.0, R + 0.5, vC.z) * smoothstep(R - 0.2, R - 0.05, vC.z));
  gl_FragColor = vec4(vec3(k), 1.0);
}`

export interface Ball {
  pos: readonly number[]
  /**
   * Unit quaternion as x, y, z, w. The shader applies its inverse to carry the surface normal into
   * the ball's own frame, where the markings are painted.
   */
  rot: readonly number[]
  /** Number on the ball, 1 to 15; 0 for the cue ball with its dots, -1 for a plain ball. */
  number: number
  /**
   * Covers a plain ball whole and a striped one in its band; on the cue ball it multiplies ivory
   * and dots.
   */
  colour: Color
  /**
   * Factor on the shared radius for the drawn sphere alone; shadow, occlusion and reflections use
   * the radius without it.
   */
  size: number
}

export class Balls extends Group {
  /**
   * Number of instances the buffers can hold. At 0 the instance attributes do not exist yet; the
   * first list with a ball in it creates them.
   */
  #capacity = 0
  /**
   * The uniforms hold this very array, so `show` writes into its vectors and must not replace it.
   */
  readonly #centre = Array.from({ length: NEIGHBOURS }, () => new Vector4(0, 0, -99, 0))
  readonly #colours = Array.from({ length: NEIGHBOURS }, () => new Color(0))
  readonly #count = { value: 0 }
  readonly #radius = { value: 0.55 }
  /**
   * A unit disc with 8 rings, which the vertex shader turns to the camera and bends by up to
   * acos(radius / distance), the limit of what can be seen of a sphere. At a distance of 10 radii
   * that is about 84 degrees.
   */
  readonly #ball = this.#body(new RingGeometry(0, 1, 64, 8))
  readonly #shadow = this.#body(new PlaneGeometry(2, 2))

  constructor(light: Light, digits: Texture) {
    super()
    const uniforms = {
      ...light,
      uDigits: { value: digits },
      uBalls: { value: this.#centre },
      uColors: { value: this.#colours },
      uCount: this.#count,
      uRadius: this.#radius,
    }
    const balls = new Mesh(
      this.#ball,
      new ShaderMaterial({ vertexShader: ballVert, fragmentShader: ballFrag, uniforms }),
    )
    const shadows = new Mesh(
      this.#shadow,
      new ShaderMaterial({
        vertexShader: shadowVert,
        fragmentShader: shadowFrag,
        uniforms: { uRadius: this.#radius },
        blending: MultiplyBlending,
        premultipliedAlpha: true,
        transparent: true,
        depthWrite: false,
      }),
    )
    shadows.renderOrder = 2
    // The shaders place the instances, so three's bounds describe a unit shape at the origin and
    // would cull balls that are in view.
    for (const mesh of [balls, shadows]) mesh.frustumCulled = false
    this.add(balls, shadows)
  }

  #body(shape: BufferGeometry): InstancedBufferGeometry {
    const g = new InstancedBufferGeometry()
    g.index = shape.index
    g.setAttribute('position', shape.attributes.position!)
    return g
  }

  #grow(count: number): void {
    // Twice the need and at least 16, so that a slowly growing list seldom reallocates: 17 balls
    // get room for 34. Old contents are not carried over, since `show` refills the buffers
    // straight after.
    this.#capacity = Math.max(16, count * 2)
    const add = (names: readonly string[]) =>
      names.map(name => {
        const a = new InstancedBufferAttribute(new Float32Array(this.#capacity * 4), 4)
        return [name, a.setUsage(DynamicDrawUsage)] as const
      })
    // Frees the GPU buffers of the old size.
    this.#ball.dispose()
    this.#shadow.dispose()
    // Must follow the disposal: three frees the attributes a geometry holds at that moment, so
    // replacing them first would leave the old buffers behind.
    for (const [name, a] of add(['aBall', 'aSpin', 'aTint'])) {
      this.#ball.setAttribute(name, a)
      if (name === 'aBall') this.#shadow.setAttribute(name, a)
    }
  }

  show(list: readonly Ball[], radius: number): void {
    this.visible = list.length > 0
    if (list.length > this.#capacity) this.#grow(list.length)
    this.#ball.instanceCount = this.#shadow.instanceCount = list.length
    this.#count.value = Math.min(NEIGHBOURS, list.length)
    this.#radius.value = radius
    const [ball, spin, tint] = ['aBall', 'aSpin', 'aTint'].map(
      name => this.#ball.getAttribute(name) as BufferAttribute | undefined,
    )
    // Holds when the list is empty and no buffers have been made yet.
    if (!ball || !spin || !tint) return
    list.forEach((b, i) => {
      ball.setXYZW(i, b.pos[0], b.pos[1], b.pos[2], b.number)
      spin.setXYZW(i, b.rot[0], b.rot[1], b.rot[2], b.rot[3])
      tint.setXYZW(i, b.colour.r, b.colour.g, b.colour.b, b.size)
      // Balls from the 23rd on are still drawn and are shaded by the first 22, but do not occlude
      // others or show up in their reflections.
      if (i < NEIGHBOURS) {
        this.#centre[i].set(b.pos[0], b.pos[1], b.pos[2], b.number)
        this.#colours[i].copy(b.colour)
      }
    })
    for (const a of [ball, spin, tint]) a.needsUpdate = true
  }
}
