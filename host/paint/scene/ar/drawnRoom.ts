/*
 * Builds a living room from two meshes: the inside of one box, whose floor, rug, windows and
 * pictures are computed in its fragment shader, and furniture merged into a single geometry. Each
 * piece is shaped, moved to its place in room coordinates and given a `paint` attribute before
 * merging, so one material covers them all. Both shaders work in these untransformed coordinates,
 * so moving the group does not shift the patterns. They end in the same `finish` step, which
 * applies gamma and then the caller's veil.
 */
import {
  BackSide,
  BoxGeometry,
  type BufferGeometry,
  Color,
  Float32BufferAttribute,
  FrontSide,
  Group,
  type IUniform,
  Mesh,
  ShaderMaterial,
  type Side,
  SphereGeometry,
  type Texture,
} from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'

/** Table units, 30 to a metre; z 0 is the top of the dining table. The walls lie beyond where the player can walk. */
const FLOOR = -22
/**
 * Half the side of the square room. The shader text appends `.0` to this and to `FLOOR`, so both
 * must stay whole numbers: 104 becomes `104.0`, but 104.5 would become the invalid `104.5.0`.
 */
const HALF = 104
const HEIGHT = 92

const vertex = /* glsl */ `attribute vec4 paint; varying vec3 vP, vN; varying vec4 vPaint;
void main() { vP = position; vN = normal; vPaint = paint; gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0); }`

/**
 * `box` is a signed distance, negative within the rectangle. `inside` turns such a distance into
 * coverage that falls from 1 to 0 over about one pixel, which keeps edges smooth near and far.
 */
const common = /* glsl */ `varying vec3 vP, vN; varying vec4 vPaint; uniform sampler2D uWalnut; uniform vec2 uVeil;
const float FLOOR = ${FLOOR}.0, HALF = ${HALF}.0;
float box(vec2 p, vec2 size) { vec2 d = abs(p) - size; return length(max(d, 0.0)) + min(max(d.x, d.y), 0.0); }
float inside(float d) { return clamp(0.5 - d / max(fwidth(d), 1e-4), 0.0, 1.0); }
float grain(vec2 at) { return 0.62 + 1.1 * sqrt(texture2D(uWalnut, at).r); }
// A warm lamp over the dining table, and the evening from the windows.
vec3 light(vec3 n) {
  vec3 l = vec3(0, 0, 50) - vP;
  float lamp = (0.35 + 0.65 * max(dot(n, normalize(l)), 0.0)) / (1.0 + dot(l, l) / 9000.0);
  return vec3(1.0, 0.84, 0.64) * lamp + vec3(0.15, 0.16, 0.19) * (0.8 + 0.3 * n.z);
}
vec4 finish(vec3 c) { return vec4(mix(pow(c, vec3(0.4545)), uVeil.xxx, uVeil.y), 1.0); }`

/**
 * The box's normals point outwards, so -z marks the floor and `light` gets the normal reversed.
 * Floor and wall colours are computed before the choice, which keeps `fwidth` and texture lookups
 * out of a branch where their derivatives are undefined. The rectangles in `floorColor` repeat the
 * places of table, sofa, cabinet and plants in `furniture`; moving a piece means moving its shadow
 * too. Windows repeat at 62 units, so a side wall of 208 gets three, centred at -62, 0 and 62.
 */
const shellFrag = /* glsl */ `${common}
float shadow(vec2 at, vec2 size, float soft) { return 0.35 + 0.65 * smoothstep(-soft, soft, box(vP.xy - at, size)); }
vec3 floorColor() {
  float row = floor(vP.y / 5.0), along = vP.x / 38.0 + fract(row * 0.618), plank = fract(sin(row * 12.9 + floor(along) * 7.7) * 437.5);
  vec3 c = vec3(0.30, 0.18, 0.09) * (0.85 + 0.3 * plank) * grain(vec2(vP.x * 0.012 + plank * 5.0, vP.y * 0.08));
  c *= 1.0 - 0.4 * max(inside(2.44 - abs(mod(vP.y, 5.0) - 2.5)), inside(18.94 - 38.0 * abs(fract(along) - 0.5)));
  float edge = box(vP.xy, vec2(54, 40)) - 2.0;
  vec2 tile = abs(fract(vP.xy / 9.0) - 0.5) * 9.0;
  vec3 cream = vec3(0.50, 0.42, 0.30), rug = mix(vec3(0.06, 0.10, 0.14), cream, 0.22 * inside(abs(tile.x + tile.y - 4.5) - 0.22));
  rug = mix(rug, vec3(0.26, 0.07, 0.045), inside(-7.0 - edge));
  rug = mix(rug, cream, inside(abs(abs(edge + 4.2) - 2.8) - 0.3));
  c = mix(c * (0.6 + 0.4 * smoothstep(0.0, 0.8, edge)), rug, inside(edge));
  return c * shadow(vec2(0), vec2(29, 19), 11.0) * shadow(vec2(90, 0), vec2(14, 36), 5.0) * shadow(vec2(-96, 0), vec2(7, 32), 5.0)
    * shadow(vec2(88, 52), vec2(3), 5.0) * shadow(vec2(-90, -52), vec2(3), 5.0);
}
vec3 wallColor() {
  bool side = abs(vN.y) > 0.5;
  float u = side ? vP.x : vP.y, h = vP.z - FLOOR;
  float panel = box(vec2(mod(u, 20.8) - 10.4, h - 13.5), vec2(8.0, 7.0));
  vec3 c = mix(vec3(0.56, 0.50, 0.40), vec3(0.09, 0.17, 0.14) * (1.0 + 0.6 * inside(abs(panel) - 0.25)), inside(h - 24.0));
  c = mix(c, vec3(0.62, 0.58, 0.50), max(inside(h - 3.0), inside(abs(h - 24.0) - 0.6)));
  // Windows in the side walls, pictures in the end walls.
  vec2 at = side ? vec2(mod(u + 31.0, 62.0) - 31.0, h - 50.0) : vec2(abs(u) - 17.0, h - 46.0);
  float frame = box(at, side ? vec2(17, 22) : vec2(11, 12));
  float hills = at.y + (side ? 11.0 : 3.0) - 2.5 * sin(u * 0.11) - 1.2 * sin(u * 0.29);
  vec3 view = mix(vec3(1.0, 0.58, 0.28), vec3(0.20, 0.32, 0.56), smoothstep(-12.0, 18.0, at.y));
  view = mix(view, vec3(0.05, 0.08, 0.11), inside(hills));
  c = mix(c * (0.7 + 0.3 * smoothstep(1.0, 3.0, frame)), side ? vec3(0.7, 0.66, 0.58) : vec3(0.42, 0.26, 0.08), inside(frame - 1.3));
  float bars = side ? inside(min(abs(at.x), abs(at.y - 7.0)) - 0.45) : 0.0;
  return mix(c, view * (side ? 1.9 : 0.6), inside(frame) * (1.0 - bars));
}
void main() {
  vec3 ground = floorColor(), wall = wallColor(), c = vN.z < -0.5 ? ground : vN.z > 0.5 ? vec3(0.5, 0.47, 0.42) : wall;
  vec3 gap = vec3(HALF - abs(vP.xy), vP.z - FLOOR) + abs(vN) * 99.0;
  c *= 0.6 + 0.4 * smoothstep(0.0, 14.0, min(gap.x, min(gap.y, gap.z)));
  gl_FragColor = finish(c * light(-vN));
}`

/**
 * The paint's fourth value mixes in the wood grain. Light drops to 0.45 at the floor and is full
 * from 18 units up, so the dining table's top, 22 up, is not dimmed.
 */
const furnitureFrag = /* glsl */ `${common}
void main() {
  vec3 c = vPaint.rgb * mix(1.0, grain(vP.xy * vec2(0.014, 0.06) + vP.z * 0.02), vPaint.a);
  gl_FragColor = finish(c * light(normalize(vN)) * (0.45 + 0.55 * smoothstep(0.0, 18.0, vP.z - FLOOR)));
}`

type Paint = readonly [color: string, wood: 0 | 1]
const OAK: Paint = ['#a9825a', 1]
const TEAK: Paint = ['#7a5232', 1]
const SOFA: Paint = ['#a8623c', 0]
const CUSHION: Paint = ['#d8c9a8', 0]
const LEAF: Paint = ['#47733f', 0]

function painted(shape: BufferGeometry, [color, wood]: Paint): BufferGeometry {
  // Merging takes geometries that are either all indexed or all unindexed, and spheres come with
  // an index, so it is removed here.
  const flat = shape.index ? shape.toNonIndexed() : shape
  const paint = [...new Color(color).toArray(), wood]
  const paints = Array.from({ length: flat.attributes.position.count }, () => paint).flat()
  return flat.setAttribute('paint', new Float32BufferAttribute(paints, 4))
}
/** A piece of furniture. `z` is the height of its underside above the floor. */
const block = (paint: Paint, [x, y, z]: number[], [w, d, h]: number[], round = 0.4) =>
  painted(new RoundedBoxGeometry(w, d, h, 2, round).translate(x, y, FLOOR + z + h / 2), paint)

const plant = (x: number, y: number) => [
  block(CUSHION, [x, y, 0], [9, 9, 11], 2.5),
  ...Array.from({ length: 22 }, (_, i) => {
    // From the first leaf to the last, the full length shrinks from 26 to 15.5 units and the lean
    // grows from 0.04 to 0.67 rad.
    const length = 13 - i * 0.25
    // Raised by half its length so that the lower tip sits at the origin. The turns below then
    // pivot at the base, and the move into the pot must come last.
    const leaf = new SphereGeometry(1, 8, 6).scale(0.3, 1.5, length).translate(0, 0, length)
    return painted(
      leaf
        .rotateY(0.04 + i * 0.03)
        .rotateZ(i * 2.4)
        .translate(x, y, FLOOR + 9),
      LEAF,
    )
  }),
]

function furniture(): BufferGeometry {
  // Mirrored pieces, one set for each sign of y. The table legs are 21 high and the top starts at
  // 20.4, so they overlap and leave no gap.
  const pairs = [-1, 1].flatMap(side => [
    ...[-22, 22].map(x => block(OAK, [x, side * 13, 0], [2.4, 2.4, 21])),
    block(SOFA, [90, side * 33, 1], [27, 7, 19], 2.5),
    block(SOFA, [88, side * 14.8, 8], [24, 29, 6], 2),
    block(CUSHION, [93, side * 22, 13], [4.5, 13, 12], 2.2),
    ...[7.6, 22.8].map(y => block(OAK, [-89, side * y, 5], [1, 14.4, 15])),
    block(TEAK, [-96, side * 28, 0], [10, 2, 4]),
  ])
  return mergeGeometries([
    block(OAK, [0, 0, 20.4], [52, 34, 1.6], 0.6),
    block(SOFA, [90, 0, 1], [26, 62, 8], 1.5),
    block(SOFA, [99, 0, 6], [8, 62, 21], 3),
    block(TEAK, [-96, 0, 4], [14, 64, 17]),
    ...pairs,
    ...plant(88, 52),
    ...plant(-90, -52),
  ])
}

/** Stands in for the player's own room on a device without a camera: a living room with a dining table to play on. */
export class DrawnRoom extends Group {
  constructor(walnut: Texture, uVeil: IUniform<number[]>) {
    super()
    // Both materials hold the caller's own `uVeil` object, so a later write to its `value` shows
    // without any call to the room.
    const uniforms = { uWalnut: { value: walnut }, uVeil }
    const material = (fragmentShader: string, side: Side) =>
      new ShaderMaterial({ vertexShader: vertex, fragmentShader, uniforms, side })
    const walls = new BoxGeometry(2 * HALF, 2 * HALF, HEIGHT).translate(0, 0, FLOOR + HEIGHT / 2)
    const shell = new Mesh(walls, material(shellFrag, BackSide))
    // Drawn last of the opaque meshes, to avoid overdraw.
    shell.renderOrder = 1
    this.add(shell, new Mesh(furniture(), material(furnitureFrag, FrontSide)))
  }
}
