/*
 * Builds the surroundings of the table as one Group: a panorama sphere, a floor disc, two sets of
 * furniture and three hanging lamps with additive glows. The GLSL strings are paired with their
 * geometry in the constructor, and the materials share the uniform objects of one Light, so a
 * change of uPower dims wall, floor, lamps and glows together. Opaque meshes come first with the
 * wall last, then the blended floor, then the glows. After construction, only visibility changes,
 * through furnish and seenFrom.
 */
import {
  AdditiveBlending,
  BackSide,
  type BufferGeometry,
  CircleGeometry,
  DoubleSide,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  SphereGeometry,
  type Texture,
} from 'three'
import { FLOOR, furniture, seatingGLSL } from './furniture.ts'
import { lathe, merge, type Point } from './geometry.ts'
import { LAMPS, LAMPS_X } from './lamps.ts'
import { type Light, lightGLSL, surfaceVert, toneMapGLSL } from './light.ts'

/**
 * The lamps are drawn only for a camera below this height. Seen from higher up, as by players, their shades would hide
 * the table or hang behind the score.
 */
const LAMPS_SEEN_BELOW = 8

/**
 * The lookup direction starts at (0, 0, 6), which is also the centre of the sphere, so the picture
 * is undistorted only while the two agree. smoothly gets a 16-texel bicubic filter from four reads
 * placed between texels, which relies on linear filtering of uRoom. With uPower at 0 the wall
 * keeps 40% of its brightness.
 */
const wallFrag = /* glsl */ `centroid varying vec3 vP, vN;
${lightGLSL}
${toneMapGLSL}
vec3 smoothly(vec2 at) {                                       // bicubic filter: lights stay round when magnified
  vec2 size = vec2(textureSize(uRoom, 0)), p = at * size - 0.5, f = fract(p), g = 1.0 - f; p -= f;
  vec2 a = g * g * g / 6.0, b = (4.0 - 6.0 * f * f + 3.0 * f * f * f) / 6.0, c = (4.0 - 6.0 * g * g + 3.0 * g * g * g) / 6.0;
  vec2 l = a + b, h = 1.0 - l, lo = (p - 0.5 + b / l) / size, hi = (p + 1.5 + f * f * f / 6.0 / h) / size;
  return l.y * (l.x * textureLod(uRoom, lo, 0.0).rgb + h.x * textureLod(uRoom, vec2(hi.x, lo.y), 0.0).rgb)
    + h.y * (l.x * textureLod(uRoom, vec2(lo.x, hi.y), 0.0).rgb + h.x * textureLod(uRoom, hi, 0.0).rgb);
}
void main() { gl_FragColor = vec4(toneMap(lit(smoothly(roomAt(normalize(vP - vec3(0, 0, 6))))) * 0.5 * (0.4 + 0.6 * uPower)), 1.0); }`

// Planks from the walnut picture with a dull mirror of the room, and a carpet under the table.
const floorFrag = /* glsl */ `centroid varying vec3 vP, vN; uniform sampler2D uWalnut;
${lightGLSL}
${toneMapGLSL}
${seatingGLSL}
const vec2 CARPET = vec2(34.0, 24.0);                          // half of its size
float line(float at, float half_, float soft) { return smoothstep(half_ + soft, half_ - soft, abs(at)); }
vec3 carpet(vec2 p, float inside, float soft) {                // inside: distance from its edge
  const vec3 WINE = vec3(0.105, 0.013, 0.016), NIGHT = vec3(0.010, 0.024, 0.032), GOLD = vec3(0.27, 0.15, 0.05);
  vec2 cell = abs(fract(p / 5.0) - 0.5) * 5.0;
  vec3 field = mix(WINE, GOLD, 0.20 * line(cell.x + cell.y - 2.5, 0.07, soft) + 0.45 * line(sqrt(cell.x) + sqrt(cell.y), 0.85, soft * 2.0));
  float along = CARPET.x - abs(p.x) < CARPET.y - abs(p.y) ? p.y : p.x;
  float diamond = abs(fract(along / 3.0) - 0.5) * 3.0 + abs(inside - 2.6);
  vec3 border = mix(NIGHT, GOLD, 0.6 * line(diamond - 1.0, 0.08, soft));
  border = mix(border, WINE * 1.5, line(diamond, 0.5, soft));
  vec3 c = mix(field, border, line(inside - 2.6, 1.6, soft));
  return mix(c, GOLD, 0.7 * line(abs(inside - 2.6) - 1.7, 0.11, soft));
}
void main() {
  vec3 v = normalize(cameraPosition - vP), r = reflect(-v, vec3(0, 0, 1));
  float soft = length(fwidth(vP.xy)) * 0.7 + 0.04;
  float row = floor(vP.y / 2.4), board = vP.x / 19.0 + fract(row * 0.618);
  vec2 q = vec2(vP.x * 0.021 + fract(row * 0.618) * 7.0, (fract(vP.y / 2.4) * 0.45 + fract(row * 0.37)));
  vec3 grain = textureGrad(uWalnut, q, dFdx(vP.xy) * vec2(0.021, 0.19), dFdy(vP.xy) * vec2(0.021, 0.19)).rgb;
  float seam = max(line((fract(vP.y / 2.4 + 0.5) - 0.5) * 2.4, 0.04, soft), line((fract(board + 0.5) - 0.5) * 19.0, 0.04, soft));
  vec3 wood = (grain * 0.7 + vec3(0.040, 0.022, 0.010)) * (0.7 + 0.6 * fract(row * 0.73 + floor(board) * 0.41)) * (1.0 - 0.8 * seam);
  vec2 edge = CARPET - abs(vP.xy);
  float inside = min(edge.x, edge.y), onCarpet = smoothstep(-soft, soft, inside);
  vec3 a = mix(wood * (0.55 + 0.45 * smoothstep(0.0, 0.9, -inside)), carpet(vP.xy, inside, soft) * (0.85 + 1.6 * grain.r), onCarpet);

  float far = length(max(abs(vP.xy) - vec2(19.0, 11.0), 0.0)), under = smoothstep(-1.0, 8.0, far);
  vec2 seat = fromSideTable(vP.xy);
  float shadows = smoothstep(2.8, 6.2, length(vec2(abs(seat.x) - CHAIR - 0.6, seat.y))) * (0.35 + 0.65 * smoothstep(2.0, 5.0, length(seat)));
  float e = 0.07 + 0.62 * exp(-0.045 * far) * under + 0.85 * exp(-0.011 * dot(seat, seat));
  float f = 0.04 + 0.96 * pow(1.0 - clamp(v.z, 0.0, 1.0), 5.0);
  vec3 c = a * WARM * e * (0.15 + 0.85 * uPower);
  c += room(r, 4.8) * (0.10 + 0.9 * f) * (0.45 + 2.0 * grain.r) * (1.0 - onCarpet);
  gl_FragColor = vec4(toneMap(c * (0.2 + 0.8 * shadows)), smoothstep(80.0, 58.0, length(vP.xy)));
}`

/**
 * vL keeps the position before instancing, because lampFrag chooses its material by place on the
 * shade. The normal is passed on untransformed, which holds only while the lamps are moved and not
 * rotated.
 */
const lampVert = /* glsl */ `centroid varying vec3 vP, vN, vL;
void main() {
  vL = position; vec4 w = modelMatrix * instanceMatrix * vec4(position, 1.0);
  vP = w.xyz; vN = normal; gl_Position = projectionMatrix * viewMatrix * w;
}`

/**
 * Picks one of three materials from the local radius and height, so these limits must follow the
 * profiles in shade(). A point at radius 1, height 0.05 is glowing disc; radius 2.69, height 0 is
 * brass; radius 2.5, height 0.55 is enamel. With uPower at 0 the disc still shows a faint 0.04 of
 * WARM.
 */
const lampFrag = /* glsl */ `centroid varying vec3 vP, vN, vL;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP); float rad = length(vL.xy), inside = dot(n, v) < 0.0 ? 1.0 : 0.0;
  vec3 c;
  if (vL.z < 0.06 && rad < 2.605) {                              // the bright disc; the bulb is brighter still
    c = WARM * uPower * mix(9.0, 3.0, smoothstep(0.4, 2.5, rad)) + WARM * 0.04;
  } else if (rad > 2.6 && vL.z < 0.14) {                      // brass rim
    vec3 f0 = vec3(0.80, 0.56, 0.27); c = f0 * (0.05 + 0.35 * uPower * smoothstep(0.12, 0.0, vL.z)) + room(reflect(-v, n), 4.0) * f0 * 0.8;
  } else {                                                     // green enamel
    float k = 1.0 - abs(dot(n, v)), f = pow(k, 5.0);
    vec3 a = vec3(0.024, 0.058, 0.034);
    float face = pow(1.0 - k, 1.5);
    c = a * (0.35 + 1.5 * face + 0.5 * smoothstep(1.8, 0.2, vL.z) * uPower) + room(reflect(-v, n), 4.5) * (0.06 + 0.5 * f);
  }
  gl_FragColor = vec4(toneMap(c), 1.0);
}`

// A soft round glow that faces the camera.
const glowVert = /* glsl */ `varying vec2 vQ; varying vec3 vP;
void main() {
  vQ = position.xy; vec4 c = viewMatrix * modelMatrix * instanceMatrix * vec4(0, 0, 0, 1);
  c.xy += position.xy * 10.0; vP = c.xyz; gl_Position = projectionMatrix * c;
}`
/**
 * The glow drops in three linear steps, from 1 at the centre to 0.55 at r = 0.18, 0.12 at 0.5 and
 * 0 at 1. At r = 0.34 it is halfway through the second step, 0.335. In the corners of the quad r
 * exceeds 1 and g turns negative, hence the max, as light must not be subtracted.
 */
const glowFrag = /* glsl */ `varying vec2 vQ; uniform float uPower;
void main() {
  float r = length(vQ), g = r < 0.18 ? mix(1.0, 0.55, r / 0.18) : r < 0.5 ? mix(0.55, 0.12, (r - 0.18) / 0.32) : mix(0.12, 0.0, (r - 0.5) / 0.5);
  float y = -vQ.y, wide = 0.25 + 0.5 * y;                      // smoke in the cone of light
  float haze = smoothstep(wide, wide * 0.4, abs(vQ.x)) * smoothstep(0.0, 0.06, y) * smoothstep(1.0, 0.1, y);
  gl_FragColor = vec4(vec3(1.0, 0.74, 0.44) * (max(g, 0.0) * 0.42 + haze * 0.07) * uPower, 1.0);
}`

/**
 * Points are radius and height. Both profiles meet at radius 2.6, height 0.05, which closes the
 * shade from below; move that point in both or a gap opens. The last outside point carries a rod
 * of radius 0.07 up to height 9.
 */
function shade(): BufferGeometry {
  const outside: Point[] = [
    [2.6, 0.05],
    [2.69, 0],
    [2.71, 0.06],
    [2.66, 0.13],
    [2.5, 0.55],
    [2.2, 1.0],
    [1.75, 1.42],
    [1.2, 1.72],
    [0.66, 1.88],
    [0.5, 2.02],
    [0.34, 2.3],
    [0.12, 2.4],
    [0.07, 2.6],
    [0.07, 9],
  ]
  // The middle bulges down to -0.42 as the bulb. The whole profile stays below 0.06, the height up
  // to which lampFrag lets it glow.
  const disc: Point[] = [
    [0, -0.42],
    [0.3, -0.36],
    [0.46, -0.16],
    [0.5, 0.05],
    [2.6, 0.05],
  ]
  return merge([lathe(outside, 40), lathe(disc, 40)])
}

/** The lounge round the table: panorama, floor, seats, and the three lamps with their glow. */
export class Room extends Group {
  readonly #furniture
  readonly #lamps = new Group()

  constructor(light: Light, walnut: Texture) {
    super()
    const wall = new Mesh(
      new SphereGeometry(120, 48, 24).rotateX(Math.PI / 2).translate(0, 0, 6),
      new ShaderMaterial({
        vertexShader: surfaceVert,
        fragmentShader: wallFrag,
        uniforms: light,
        side: BackSide,
        depthWrite: false,
      }),
    )
    // Drawn last of the opaque meshes, to avoid overdraw.
    wall.renderOrder = 1
    // Planks are 2.4 wide in y and 19 long in x, each row shifted by fract(row * 0.618). Texture
    // coordinates jump between rows, so the shader passes gradients taken from the position, or
    // seams would pick a wrong mip level. The carpet pattern depends on the distance to its
    // nearest edge: at (30, 10) that is min(4, 14) = 4, inside the border band.
    const floor = new Mesh(
      new CircleGeometry(80, 64).translate(0, 0, FLOOR),
      new ShaderMaterial({
        vertexShader: surfaceVert,
        fragmentShader: floorFrag,
        uniforms: { ...light, uWalnut: { value: walnut } },
        transparent: true,
        depthWrite: false,
      }),
    )
    // Blended meshes are drawn after the opaque ones, so the wall is already there for the floor's
    // rim to fade into between radius 58 and 80. The -1 puts the floor before other blended meshes
    // of higher order.
    floor.renderOrder = -1

    // Places one instance per entry of LAMPS_X. The meshes are made for 3 instances, so LAMPS_X
    // has to hold three values.
    const at = (mesh: InstancedMesh) => {
      LAMPS_X.forEach((x, i) => {
        mesh.setMatrixAt(i, new Matrix4().makeTranslation(x, 0, LAMPS.z))
      })
      // glowVert enlarges its quad tenfold on the GPU, which bounds computed from the geometry
      // don't include; culling by them could drop a glow still in view.
      mesh.frustumCulled = false
      return mesh
    }
    const lamps = new ShaderMaterial({
      vertexShader: lampVert,
      fragmentShader: lampFrag,
      uniforms: light,
      side: DoubleSide,
    })
    // Passes the uniform object itself, not its number, so the glow follows later changes of
    // uPower. Without depth writes, overlapping glows add up instead of cutting each other out.
    const glow = new ShaderMaterial({
      vertexShader: glowVert,
      fragmentShader: glowFrag,
      uniforms: { uPower: light.uPower },
      blending: AdditiveBlending,
      transparent: true,
      depthWrite: false,
    })
    const glows = at(new InstancedMesh(new PlaneGeometry(2, 2), glow, 3))
    glows.renderOrder = 8
    this.#lamps.add(at(new InstancedMesh(shade(), lamps, 3)), glows)
    this.#furniture = furniture(light)
    this.furnish(false)
    this.add(wall, floor, this.#furniture.lounge, this.#furniture.palace, this.#lamps)
  }

  /**
   * Exactly one set is visible at a time; both stay in the scene, so switching builds nothing. The
   * constructor starts with the lounge.
   */
  furnish(asPalace: boolean): void {
    this.#furniture.lounge.visible = !asPalace
    this.#furniture.palace.visible = asPalace
  }
  /**
   * Hides shades and glows together, and a height of exactly 8 already hides them. The light on
   * the floor is computed in its shader and stays.
   */
  seenFrom(height: number): void {
    this.#lamps.visible = height < LAMPS_SEEN_BELOW
  }
}
