import { type BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, ShaderMaterial } from 'three'
import { lathe, merge, type Point } from './geometry.ts'
import { type Light, lightGLSL, toneMapGLSL } from './light.ts'

export const FLOOR = -9
/** Where a side table stands between two armchairs: at the table's ends, and two along each side. */
const END_X = 47
const SIDE = { x: 19, y: 35 }
/** Distance from a side table to its armchairs. */
const CHAIR = 9.5

/** Position relative to the nearest side table: along its chairs, and away from the billiard table. */
export const seatingGLSL = /* glsl */ `
const float CHAIR = ${CHAIR.toFixed(1)};
vec2 fromSideTable(vec2 p) {
  p = abs(p);
  vec2 end = vec2(p.y, p.x - ${END_X}.0), side = p - vec2(${SIDE.x}, ${SIDE.y});
  return dot(end, end) < dot(side, side) ? end : side;
}`

const MATERIALS = { leather: 0, wood: 1, brass: 2, shade: 3 }
type Part = [shape: BufferGeometry, material: keyof typeof MATERIALS]

const vertex = /* glsl */ `attribute float material; centroid varying vec3 vP, vN; flat varying int vMaterial;
void main() {
  vP = position; vN = normal; vMaterial = int(material + 0.5);
  gl_Position = projectionMatrix * viewMatrix * vec4(position, 1.0);
}`

// Lit by the small lamp on the side table, and a little by the billiard table's.
const fragment = /* glsl */ `centroid varying vec3 vP, vN; flat varying int vMaterial;
${lightGLSL}
${toneMapGLSL}
${seatingGLSL}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP); if (dot(n, v) < 0.0) n = -n;
  vec2 q = fromSideTable(vP.xy), s = sign(vP.xy);
  bool end = q.x == abs(vP.y);
  vec3 l = vec3(-(end ? q.yx : q) * s, 1.5 - vP.z); float d2 = dot(l, l); l *= inversesqrt(d2);
  vec3 far = normalize(vec3(0, 0, 30) - vP);
  float near = 46.0 / (d2 + 24.0), low = smoothstep(-11.0, -3.0, vP.z);
  float e = (max(dot(n, l) * 0.8 + 0.2, 0.0) * near + 0.30 * max(dot(n, far), 0.0) + 0.05) * low;
  float shine = pow(max(dot(n, normalize(l + v)), 0.0), 30.0) * near + 0.3 * pow(max(dot(n, normalize(far + v)), 0.0), 24.0);
  vec3 a = vMaterial == 0 ? vec3(0.17, 0.026, 0.016) : vMaterial == 1 ? vec3(0.11, 0.04, 0.016) : vec3(0.16, 0.08, 0.02);
  vec3 c = WARM * (a * e + shine * low * 0.07);
  if (vMaterial == 3) c = vec3(1.0, 0.36, 0.07) * (0.12 + 0.75 * smoothstep(3.2, 0.6, vP.z)) * (0.5 + 0.7 * dot(n, v));
  gl_FragColor = vec4(toneMap(c * (0.25 + 0.75 * uPower)), 1.0);
}`

const profile = (...numbers: number[]) =>
  Array.from({ length: numbers.length / 2 }, (_, i): Point => [numbers[2 * i], numbers[2 * i + 1]])

/** A round club chair that is open towards -y: its rolled back sinks to the seat there. */
function armchair(): Part[] {
  const back = lathe(
    profile(3.6, -9, 4.2, -6, 4.7, -2.4, 4.7, -1.6, 4.2, -1.1, 3.5, -1.3, 3.1, -2.2, 2.9, -5.5),
    24,
  )
  const { position } = back.attributes
  for (let i = 0; i < position.count; i++) {
    const front = -position.getY(i) / Math.hypot(position.getX(i), position.getY(i))
    const sunk = Math.min(Math.max((front - 0.35) / 0.45, 0), 1)
    const height = 1 - 0.08 * (front + 1) - 0.42 * sunk * sunk * (3 - 2 * sunk)
    position.setZ(i, FLOOR + (position.getZ(i) - FLOOR) * height)
  }
  back.computeVertexNormals()
  const cushion = lathe(profile(3.3, -6, 3.5, -5.2, 3.1, -4.5, 1.8, -4.2, 0, -4.2), 16).translate(0, -0.5, 0)
  return [
    [back, 'leather'],
    [cushion, 'leather'],
  ]
}

const sideTable = (): Part => [
  lathe(profile(1.9, -9, 0.4, -8.4, 0.35, -3.4, 3.1, -3.2, 3.1, -2.8, 3, -2.8, 0, -2.8), 20),
  'wood',
]
/** An oil lamp with an open bowl of amber glass, in which some stages light a flame. */
const lamp = (): Part[] => [
  [lathe(profile(0.9, -2.8, 0.2, -2.4, 0.45, -1.4, 0.12, 0.6), 8), 'brass'],
  [lathe(profile(0, 0.2, 0.9, 0.35, 1.55, 0.9, 1.9, 1.7), 20), 'shade'],
  [lathe(profile(1.85, 1.65, 2.05, 1.7, 2.05, 1.85, 1.85, 1.85), 20), 'brass'],
]

/** A pillar of red lacquer with a gilt collar, on a drum. It stands back from its place, out of the camera's reach. */
const pillar = (): Part[] => {
  const parts: Part[] = [
    [lathe(profile(3.1, -9, 3.1, -8.5, 2.6, -8.4, 2.9, -7.6, 2.4, -6.7, 1.8, -6.6), 20), 'wood'],
    [lathe(profile(2.1, -6.7, 2.2, -6.2, 2.05, -5.2, 1.8, -5.1), 20), 'brass'],
    [lathe(profile(1.9, -5.2, 1.85, 10, 1.7, 50), 20), 'leather'],
  ]
  for (const [shape] of parts) shape.translate(0, 3, 0)
  return parts
}
const lantern = (): Part[] => [
  [lathe(profile(1.1, -2.8, 0.3, -2.3, 0.3, -1, 1.1, -0.6), 12), 'brass'],
  [lathe(profile(1, -0.6, 1.9, 0.2, 2.1, 1.1, 1.8, 2, 0.9, 2.7, 0, 2.7), 16), 'shade'],
]

/** What stands round the billiard table, in one draw call: armchairs and lamps, or pillars and lanterns. */
export function furniture(light: Light) {
  const material = new ShaderMaterial({
    vertexShader: vertex,
    fragmentShader: fragment,
    uniforms: light,
    side: DoubleSide,
  })
  return {
    lounge: new Mesh(arrange(armchair, lamp), material),
    palace: new Mesh(arrange(pillar, lantern), material),
  }
}

/** Six side tables, each between two `flank`s. */
function arrange(flank: () => Part[], lamp: () => Part[]): BufferGeometry {
  const places = [-1, 1].flatMap(s => [
    [s * END_X, 0, (-s * Math.PI) / 2],
    [s * SIDE.x, SIDE.y, 0],
    [s * SIDE.x, -SIDE.y, Math.PI],
  ])
  const parts = places.flatMap(([x, y, turn]) => {
    const chairs = [-1, 1].flatMap(side =>
      flank().map(
        ([shape, material]): Part => [shape.rotateZ(-0.4 * side).translate(side * CHAIR, 0, 0), material],
      ),
    )
    // At the ends a lamp would shine through the seats and the logo.
    const group = [sideTable(), ...chairs, ...(y ? lamp() : [])]
    for (const [shape] of group) shape.rotateZ(turn).translate(x, y, 0)
    return group
  })
  const materials = parts.flatMap(([{ attributes }, material]) =>
    Array<number>(attributes.position.count).fill(MATERIALS[material]),
  )
  return merge(parts.map(([shape]) => shape)).setAttribute(
    'material',
    new Float32BufferAttribute(materials, 1),
  )
}
