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
import { lathe, merge, type Point } from './geometry.ts'
import { type Light, lightGLSL, surfaceVert, toneMapGLSL } from './light.ts'

const FLOOR = -9
const LAMPS_X = [-9.5, 0, 9.5]
const LAMP_Z = 14
/** Seen from higher up the shades would hide the table. */
const LAMPS_SEEN_BELOW = 12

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
void main() { gl_FragColor = vec4(toneMap(lit(smoothly(roomAt(normalize(vP - vec3(0, 0, 6))))) * 0.35 * (0.4 + 0.6 * uPower)), 1.0); }`

// Planks from the walnut picture, lit by what the table leaves over, with a dull mirror of the room.
const floorFrag = /* glsl */ `centroid varying vec3 vP, vN; uniform sampler2D uWalnut;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 v = normalize(cameraPosition - vP), r = reflect(-v, vec3(0, 0, 1));
  float row = floor(vP.y / 2.4), seam = abs(fract(vP.y / 2.4) - 0.5);
  vec2 q = vec2(vP.x * 0.021 + fract(row * 0.618) * 7.0, (fract(vP.y / 2.4) * 0.45 + fract(row * 0.37)));
  vec3 a = texture2D(uWalnut, q).rgb * (0.75 + 0.5 * fract(row * 0.73)) * smoothstep(0.5, 0.475, seam);
  float far = length(max(abs(vP.xy) - vec2(20.0, 12.0), 0.0)), under = smoothstep(0.0, 9.0, far);
  float f = 0.04 + 0.96 * pow(1.0 - clamp(v.z, 0.0, 1.0), 5.0);
  vec3 c = a * WARM * (0.01 + 0.30 * exp(-0.055 * far) * under) * uPower + a * 0.01;
  c += room(r, 4.8) * (0.10 + 0.9 * f) * (0.45 + 2.0 * a.r) * (0.3 + 0.7 * under);
  gl_FragColor = vec4(toneMap(c), smoothstep(78.0, 46.0, length(vP.xy)));
}`

const lampVert = /* glsl */ `centroid varying vec3 vP, vN, vL;
void main() {
  vL = position; vec4 w = modelMatrix * instanceMatrix * vec4(position, 1.0);
  vP = w.xyz; vN = normal; gl_Position = projectionMatrix * viewMatrix * w;
}`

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
const glowFrag = /* glsl */ `varying vec2 vQ; uniform float uPower;
void main() {
  float r = length(vQ), g = r < 0.18 ? mix(1.0, 0.55, r / 0.18) : r < 0.5 ? mix(0.55, 0.12, (r - 0.18) / 0.32) : mix(0.12, 0.0, (r - 0.5) / 0.5);
  float y = -vQ.y, wide = 0.25 + 0.5 * y;                      // smoke in the cone of light
  float haze = smoothstep(wide, wide * 0.4, abs(vQ.x)) * smoothstep(0.0, 0.06, y) * smoothstep(1.0, 0.1, y);
  gl_FragColor = vec4(vec3(1.0, 0.74, 0.44) * (max(g, 0.0) * 0.42 + haze * 0.07) * uPower, 1.0);
}`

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
  const disc: Point[] = [
    [0, -0.42],
    [0.3, -0.36],
    [0.46, -0.16],
    [0.5, 0.05],
    [2.6, 0.05],
  ]
  return merge([lathe(outside, 40), lathe(disc, 40)])
}

/** The lounge round the table: panorama, floor, and the three lamps with their glow. */
export class Room extends Group {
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
    floor.renderOrder = -1

    const at = (mesh: InstancedMesh) => {
      LAMPS_X.forEach((x, i) => {
        mesh.setMatrixAt(i, new Matrix4().makeTranslation(x, 0, LAMP_Z))
      })
      mesh.frustumCulled = false
      return mesh
    }
    const lamps = new ShaderMaterial({
      vertexShader: lampVert,
      fragmentShader: lampFrag,
      uniforms: light,
      side: DoubleSide,
    })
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
    this.add(wall, floor, this.#lamps)
  }

  seenFrom(height: number): void {
    this.#lamps.visible = height < LAMPS_SEEN_BELOW
  }
}
