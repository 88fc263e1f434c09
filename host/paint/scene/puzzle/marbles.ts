/*
 * Draws the balls of the puzzles as instanced quads, with one mesh for the shadows and one for the
 * balls, both on the same geometry. For each view the renderer calls reset and then put once per
 * ball, which writes position, tint and look into the next free instance. The look is a pair of
 * list indices, and the shaders compare them with defines made from the same lists. The fragment
 * shader works out the sphere's normal, sign, finish and edge for each pixel.
 */
import {
  Color,
  DynamicDrawUsage,
  Group,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
} from 'three'
import type { MeshPicture } from '../../../scene/types.ts'
import { type Light, lightGLSL, toneMapGLSL } from '../light.ts'
import { MIDDLE } from '../tableLayouts.ts'

const RADIUS = 0.57
/** Most balls that are drawn: more than a full field has in sight. */
const CAPACITY = 512

/**
 * The position in this list is the sign's code. signDistance draws every sign without a branch of
 * its own as the down arrow, so a new entry needs a branch there.
 */
const SIGNS = [
  'none',
  'dot',
  'heart',
  'triangle',
  'diamond',
  'cross',
  'square',
  'ring',
  'star',
  'up',
  'down',
] as const
/**
 * The last else in ballFrag stands for laser, so a new finish needs its own branch before it.
 */
const FINISHES = ['resin', 'stone', 'glass', 'gold', 'bomb', 'laser'] as const
type Look = readonly [colour: string, sign: (typeof SIGNS)[number], finish: (typeof FINISHES)[number]]

/** Each colour has a sign of its own, for players who cannot tell colours apart. */
const LOOKS: Readonly<Record<string, Look>> = {
  blue: ['#2f7dff', 'dot', 'resin'],
  red: ['#d8101c', 'heart', 'resin'],
  green: ['#12a63c', 'triangle', 'resin'],
  yellow: ['#ffcc0a', 'diamond', 'resin'],
  pink: ['#c52cd0', 'cross', 'resin'],
  orange: ['#ff650a', 'square', 'resin'],
  sky: ['#74e0e6', 'ring', 'resin'],
  stone: ['#6f6860', 'none', 'stone'],
  empty: ['#cfe8f5', 'none', 'glass'],
  up: ['#8fe0c0', 'up', 'glass'],
  down: ['#c0a0f0', 'down', 'glass'],
  star: ['#ffd760', 'star', 'glass'],
  coin: ['#ffb52e', 'star', 'gold'],
  bomb: ['#121218', 'none', 'bomb'],
  power: ['#ff2a1a', 'none', 'laser'],
}
const CODED = new Map(
  Object.entries(LOOKS).map(([name, [colour, sign, finish]]) => [
    `marble_${name}`,
    { colour: new Color(colour), sign: SIGNS.indexOf(sign), finish: FINISHES.indexOf(finish) },
  ]),
)
/**
 * Gives STAR the value 8 and LASER the value 5, for example. Both lists share one set of names, so
 * a name used in both would keep only its finish code. Upper case keeps DOT apart from the GLSL
 * function dot.
 */
const defines = Object.fromEntries(
  [SIGNS, FINISHES].flatMap(names => names.map((name, i) => [name.toUpperCase(), i])),
)

/**
 * The look is passed flat because interpolation could turn a 7 into 6.999, which int() would cut
 * to 6.
 */
const attributes = /* glsl */ `attribute vec4 aBall, aTint; attribute vec2 aLook; // centre, radius; colour, alpha; sign, finish
varying vec2 vQ; flat varying vec4 vBall, vTint; flat varying vec2 vLook;`

/**
 * The first row of the view matrix is the camera's right in world space. From it and the direction
 * to the camera come three perpendicular axes, so each quad faces the camera's position. vQ is
 * measured in ball radii: the silhouette is at length 1, and the quad reaches 1.08 to leave room
 * for the smoothed edge. The 1.9 must match the radius at which the halo in ballFrag fades to 0,
 * or the quad's border would show.
 */
const ballVert = /* glsl */ `${attributes}
flat varying mat3 vAxes;
void main() {
  vec3 right = vec3(viewMatrix[0][0], viewMatrix[1][0], viewMatrix[2][0]), eye = normalize(cameraPosition - aBall.xyz);
  vec3 up = normalize(cross(eye, right));
  vAxes = mat3(cross(up, eye), up, eye);
  vQ = position.xy * (int(aLook.y) == LASER || int(aLook.x) == STAR ? 1.9 : 1.08);   // room for a halo
  vBall = aBall; vTint = aTint; vLook = aLook;
  gl_Position = projectionMatrix * viewMatrix * vec4(aBall.xyz + vAxes * vec3(vQ * aBall.w, 0.0), 1.0);
}`

/**
 * A point q in the disc has the height z = sqrt(1 - q²) towards the camera: at r = 0.6, z is 0.8
 * and rim 0.2. Beyond the silhouette q is held on the edge and cover takes alpha to 0. Glass runs
 * from alpha 0.1 in the middle to 0.95 at the rim, before shine is added. The output is
 * premultiplied, so the halo, which adds colour but no alpha, brightens what is behind it instead
 * of covering it.
 */
const ballFrag = /* glsl */ `varying vec2 vQ; flat varying vec4 vBall, vTint; flat varying vec2 vLook; flat varying mat3 vAxes;
${lightGLSL}
${toneMapGLSL}
float star(vec2 p) {
  const vec2 a = vec2(0.809017, -0.587785), b = vec2(-0.809017, -0.587785);
  p.x = abs(p.x); p -= 2.0 * max(dot(a, p), 0.0) * a; p -= 2.0 * max(dot(b, p), 0.0) * b;
  return dot(vec2(abs(p.x), p.y - 0.74), vec2(0.9, 0.436)) - 0.03;
}
float signDistance(int sign, vec2 p) {                          // below 0 inside
  vec2 a = abs(p);
  if (sign == DOT) return length(p) - 0.27;
  if (sign == HEART) return length(vec2(p.x, (p.y + 0.12 - 0.46 * sqrt(a.x + 0.004)) * 1.2)) - 0.33;
  if (sign == TRIANGLE) return max(a.x * 0.866 + p.y * 0.5, -p.y) - 0.21;
  if (sign == DIAMOND) return a.x * 0.81 + a.y * 0.59 - 0.25;
  if (sign == CROSS) return max(max(a.x, a.y) - 0.36, min(a.x, a.y) - 0.115);
  if (sign == SQUARE) return length(max(a - 0.2, 0.0)) - 0.06;
  if (sign == RING) return abs(length(p) - 0.28) - 0.085;
  if (sign == STAR) return star(p);
  if (sign == NONE) return 1.0;
  return max(abs((sign == UP ? p.y : -p.y) + a.x - 0.2) * 0.7 - 0.12, a.x - 0.45);
}
float grain(vec2 p) {
  vec2 i = floor(p), f = smoothstep(0.0, 1.0, p - i);
  vec4 h = fract(sin(dot(i, vec2(12.9, 78.2)) + vec4(0.0, 12.9, 78.2, 91.1)) * 437.5);
  return mix(mix(h.x, h.y, f.x), mix(h.z, h.w, f.x), f.y);
}
void main() {
  int sign = int(vLook.x), finish = int(vLook.y);
  float r = length(vQ), px = fwidth(vQ.x), cover = smoothstep(1.0 + px, 1.0 - px, r);
  vec2 q = vQ / max(1.0, r); float z = sqrt(max(1.0 - dot(q, q), 0.0)), rim = 1.0 - z;
  float d = signDistance(sign, q), mark = smoothstep(px, -px, d), gloss = 1.0, alpha = 1.0;
  vec3 n = vAxes * vec3(q, z), p = vBall.xyz + n * vBall.w, colour = vTint.rgb, glow = vec3(0.0);
  // The light is taken nearer to the lamps than the ball is, so that colours read in the table's corners too.
  p.xy *= 0.55;
  if (finish == RESIN) colour = mix(colour, sign == DIAMOND || sign == RING ? colour * colour * 0.4 : colour * 0.7 + 0.3, mark);
  else if (finish == STONE) {
    colour *= 0.45 + 0.6 * grain(q * 3.0 + vBall.y * 7.0) + 0.4 * grain(q * 9.0); gloss = 0.1;
  } else if (finish == GOLD) colour *= 0.6 + 0.7 * mark + 0.5 * smoothstep(0.8, 0.88, r);
  else if (finish == GLASS) {
    alpha = max(0.1 + 0.85 * rim * rim, mark);
    glow = colour * mark * (0.35 - 2.2 * d);
  } else if (finish == BOMB) {
    float angle = atan(q.y, q.x), blast = smoothstep(px, -px, r - 0.3 - 0.24 * abs(fract(angle * 1.2732) * 2.0 - 1.0));
    glow = mix(vec3(2.2, 1.3, 0.2), vec3(1.2, 0.1, 0.01), smoothstep(0.05, 0.4, r)) * blast + vec3(0.5, 0.07, 0.01) * rim * rim * rim;
  } else glow = colour * 1.3 + vec3(2.6, 2.0, 1.7) * smoothstep(0.62, 0.0, r);
  vec3 mirrored = reflect(-vAxes[2], n);
  vec3 c = colour * (irradiance(p, n) * vec3(0.5, 0.58, 0.74) + 0.07 * uPower) * (0.5 + 0.5 * z) + glow;
  c += colour * 0.3 * uPower * smoothstep(0.45, 0.95, r) * smoothstep(0.2, -0.9, q.y);   // light that has passed through
  vec3 shine = mirror(p, mirrored, 0.05) * (0.035 + 0.35 * pow(rim, 4.0)) * gloss;
  shine += 0.55 * uPower * gloss * smoothstep(0.2, 0.06, length((q - vec2(-0.42, 0.52)) * mat2(0.7, 0.9, -0.55, 1.1)));
  alpha = min(1.0, alpha + dot(shine, vec3(0.5))) * cover;
  float halo = finish == LASER || (sign == STAR && finish == GLASS) ? pow(smoothstep(1.9, 0.3, r), 2.0) * 0.8 : 0.0;
  gl_FragColor = vec4(toneMap(c + shine) * alpha + sqrt(vTint.rgb) * halo * (1.0 - alpha), alpha) * vTint.a;
}`

/**
 * The shadow lies flat just above the cloth and ignores the ball's height. Its quad reaches 1.45
 * radii from a centre that is shifted by (0.2, 0.08) radii.
 */
const shadowVert = /* glsl */ `${attributes}
void main() {
  vQ = position.xy; vTint = aTint; vLook = aLook;
  gl_Position = projectionMatrix * viewMatrix * vec4(aBall.xy + (vQ * 1.45 + vec2(0.2, 0.08)) * aBall.w, 0.03, 1.0);
}`

/**
 * Black needs no multiplication by alpha, so this output already suits premultiplied blending.
 */
const shadowFrag = /* glsl */ `varying vec2 vQ; flat varying vec4 vTint; flat varying vec2 vLook;
void main() { gl_FragColor = vec4(0.0, 0.0, 0.0, smoothstep(1.0, 0.4, length(vQ)) * vTint.a * (int(vLook.y) == GLASS ? 0.12 : 0.7)); }`

/**
 * The balls of the puzzles, a few hundred of them in two draw calls. Each is an impostor: a quad that faces the camera
 * and is shaded as a sphere.
 */
export class Marbles extends Group {
  /**
   * Must stay above the three attributes: fields are initialised in order, and #attribute adds
   * each buffer to this geometry.
   */
  readonly #quads = new InstancedBufferGeometry()
  readonly #ball = this.#attribute('aBall', 4)
  readonly #tint = this.#attribute('aTint', 4)
  readonly #look = this.#attribute('aLook', 2)

  constructor(light: Light) {
    super()
    const { index, attributes } = new PlaneGeometry(2, 2)
    this.#quads.setIndex(index).setAttribute('position', attributes.position)
    const passes = [
      [shadowVert, shadowFrag],
      [ballVert, ballFrag],
    ]
    passes.forEach(([vertexShader, fragmentShader], pass) => {
      // Without depth writes, the clear corners of a quad cannot hide a ball behind it. Balls that
      // overlap on screen are therefore painted in the order of the put calls, though still tested
      // against the depth of solid things.
      const blend = { transparent: true, premultipliedAlpha: true, depthWrite: false }
      const material = new ShaderMaterial({
        vertexShader,
        fragmentShader,
        uniforms: light,
        defines,
        ...blend,
      })
      const mesh = new Mesh(this.#quads, material)
      // The bounds come from the shared quad alone and know nothing of the instances' places, so
      // culling could drop balls that are in sight.
      mesh.frustumCulled = false
      // Shadows get 2 and balls 3, so no shadow darkens a ball. See-through props follow at 4.
      mesh.renderOrder = 2 + pass
      this.add(mesh)
    })
    // A new instanced geometry has an infinite instance count, and put needs a count that starts
    // at 0.
    this.reset()
  }
  #attribute(name: string, size: number) {
    const attribute = new InstancedBufferAttribute(new Float32Array(CAPACITY * size), size)
    this.#quads.setAttribute(name, attribute.setUsage(DynamicDrawUsage))
    return attribute
  }

  /**
   * Old values stay in the buffers; the count alone decides what is drawn.
   */
  reset() {
    this.#quads.instanceCount = 0
    this.visible = false
  }
  /**
   * A name without a look, or a ball beyond the capacity, is dropped silently.
   */
  put(name: string, { pos, scale, tint }: MeshPicture) {
    const look = CODED.get(name)
    const i = this.#quads.instanceCount
    if (!look || i === CAPACITY) return
    const { r, g, b } = look.colour
    this.#ball.setXYZW(i, pos[0] - MIDDLE[0], pos[1] - MIDDLE[1], pos[2], RADIUS * scale[0])
    this.#tint.setXYZW(i, r * tint[0], g * tint[1], b * tint[2], tint[3])
    this.#look.setXY(i, look.sign, look.finish)
    // This only marks the buffers as changed; three.js uploads them at the next render, however
    // many balls were put before.
    this.#ball.needsUpdate = this.#tint.needsUpdate = this.#look.needsUpdate = true
    this.#quads.instanceCount++
    this.visible = true
  }
}
