/*
 * Builds the shader material for each kind of table surface. One vertex shader serves all of them;
 * the fragment shader is joined from a shared opening, the snippet of the piece and a closing that
 * tone-maps the result. The opening starts main() and leaves the normal, view ray, reflection and
 * light in short variables, which a snippet reads before it must set the colour c. Shading works
 * on world positions compared with layout dimensions, so the table's bed has to be centred on the
 * world origin.
 */
import { Color, DoubleSide, ShaderMaterial, type Texture, Vector2, Vector3 } from 'three'
import { type Light, lightGLSL, toneMapGLSL } from './light.ts'
import type { TableLayout } from './tableLayouts.ts'

/**
 * Piece is derived from this list and the snippets are a Record over it, so a new name does not
 * compile until it has a snippet.
 */
export const PIECES = ['cloth', 'wood', 'metal', 'leather', 'pearl'] as const
export type Piece = (typeof PIECES)[number]

export interface TableParts {
  /**
   * Uniforms by name. They are spread into each material, which shares the uniform objects, so a
   * changed value reaches every piece.
   */
  light: Light
  /**
   * Read only through its red channel, as the uneven grain of every piece but wood.
   */
  nap: Texture
  walnut: Texture
}

/**
 * With RIMS, pocket.x is the index of a hole, and a value below -0.5 marks a vertex that belongs
 * to none. Scaling is about the hole's centre; under z = 0 just the vertical scale is dropped,
 * while x and y still follow uRims. Normals ignore the scaling.
 */
const vertex = /* glsl */ `centroid varying vec3 vP, vN;
#ifdef RIMS
attribute vec3 pocket; varying vec2 vSeam; uniform vec3 uRims[6], uHoles[6];   // pocket, then how far along its roll and round it
#endif
void main() {
  vec3 p = position;
#ifdef RIMS   // a rim jumps when a ball drops; what lies below the cloth stays
  vSeam = pocket.yz;
  if (pocket.x > -0.5) { int i = int(pocket.x + 0.5); vec3 s = uRims[i]; if (p.z < 0.0) s.z = 1.0; p = uHoles[i] + (p - uHoles[i]) * s; }
#endif
  vec4 w = modelMatrix * vec4(p, 1.0);
  vP = w.xyz; vN = mat3(modelMatrix) * normal; gl_Position = projectionMatrix * viewMatrix * w;
}`

/**
 * pocket() gives the distance to the nearest hole's edge, negative inside. It folds all quadrants
 * into one with abs: on the pool table (0, -9.4) becomes (0, 9.4), 0.1 from the middle hole's
 * centre, giving 0.1 - 1.23 = -1.13. Normals that face clearly away are flipped, since both sides
 * are drawn. As aa stops at 0.4, f keeps at least 1 - 2.2 * 0.4 = 0.12 of itself.
 */
const head = /* glsl */ `centroid varying vec3 vP, vN; uniform sampler2D uMap; uniform vec2 uNose; uniform vec3 uCorner, uMiddle;
${lightGLSL}
${toneMapGLSL}
float pocket(vec2 p) { p = abs(p); return min(length(p - uCorner.xy) - uCorner.z, length(p - uMiddle.xy) - uMiddle.z); }
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP), c; if (dot(n, v) < -0.25) n = -n;
  vec3 r = reflect(-v, n), e = irradiance(vP, n);
  float k = 1.0 - clamp(dot(n, v), 0.0, 1.0), f = pow(k, 5.0);
  float aa = min(0.4, length(fwidth(n)) * 0.7); f *= 1.0 - 2.2 * aa;   // bent edges a pixel wide must not sparkle`

/**
 * Snippets run inside main(), so their locals must not redeclare the opening's n, v, c, r, e, k, f
 * or aa. Example for cloth: at a hole's edge pocket() is 0 and the light falls to 0.55, and it is
 * full again 0.9 further out. The brass grooves lie at 1.05 - 0.11 = 0.94 and 1.05 + 0.11 = 1.16
 * from that edge.
 */
const shading: Record<Piece, string> = {
  // Fibres, large uneven tone, shade under the noses and round the holes, light caught by the nap.
  cloth: /* glsl */ `
  vec2 q = abs(n.z) > 0.6 ? vP.xy : abs(n.x) > abs(n.y) ? vP.yz : vP.xz;
  float t = texture2D(uMap, q / 5.0).r, broad = texture2D(uMap, vP.xy / 61.0 + 0.3).r - 0.5;
  if (vP.z < 0.02 && n.z > 0.9) {
    vec2 d = uNose - abs(vP.xy);
    e *= mix(1.0, smoothstep(-0.55, 1.3, min(d.x, d.y)), 0.62) * (0.55 + 0.45 * smoothstep(0.0, 0.9, pocket(vP.xy)));
  } else if (vP.z < 0.0) e *= smoothstep(-0.5, 0.05, vP.z) * 0.6;
  c = uCloth * (1.0 + (t - 0.5) * 1.5 + broad * 0.45) * e * (0.9 + 0.5 * dot(e, vec3(0.33)));
  c += (uCloth * 0.6 + 0.03) * e * k * k * k * 0.55 * (0.7 + t * 0.6);`,
  // Walnut under lacquer; the grain runs along each rail.
  wood: /* glsl */ `
  bool end = abs(vP.x) > uCorner.x + 0.9; vec2 q = end ? vP.yx : vP.xy; if (abs(n.z) < 0.5) q = end ? vP.yz : vP.xz;
  vec2 at = q * vec2(0.0588, 0.2273) + vec2(end ? 0.37 : 0.0, sign(end ? vP.x : vP.y) * 0.21);
  vec3 a = texture2D(uMap, at).rgb * uWood;
  float pore = (a.r - texture2D(uMap, at + vec2(0.0, 0.006)).r) * 0.12;
  // The rail's top is slightly crowned, which draws a lamp's reflection out to a streak along the grain.
  float crown = pore + (end ? vP.x - sign(vP.x) * 19.25 : vP.y - sign(vP.y) * 11.05) * 0.26 * step(0.9, n.z);
  r = normalize(r + (end ? vec3(crown, 0, 0) : vec3(0, crown, 0)));
  if (vP.z < -0.55) e += WARM * uPower * (0.16 + 0.55 * max(dot(n, normalize(vec3(v.xy, 0.5))), 0.0));   // light from the room
  vec3 coat = mirror(vP, r, 0.05 + aa) * mix(vec3(1.0, 0.72, 0.45) * (0.3 + 6.0 * a.r), vec3(1.0), f);
  c = a * e * 0.9 + coat * (0.035 + 0.7 * f) + a * mirror(vP, r, 0.35) * 0.12;`,
  // Brass, turned on a lathe round its pocket: domed, with two grooves and a sheen in spokes. Black inside the pocket.
  metal: /* glsl */ `
  vec3 f0 = vec3(0.84, 0.46, 0.12);
  float d = pocket(vP.xy), top = smoothstep(0.9, 0.98, n.z) * step(1.02, vP.z), soft = fwidth(d) + 0.015;
  vec2 away = normalize(abs(vP.xy) - (abs(vP.x) > 8.0 ? uCorner.xy : uMiddle.xy)) * sign(vP.xy);
  float toGroove = abs(d - 1.05) - 0.11, groove = top * smoothstep(0.03 + soft, 0.03 - soft, abs(toGroove));
  n = normalize(n + vec3(away * top * (0.30 * d - 0.36), 0.0)); r = reflect(-v, n);
  float brushed = texture2D(uMap, vec2(d * 0.5, 0.3)).r - 0.5;
  vec3 halfway = normalize(v + normalize(vec3(0, 0, LZ) - vP));
  float spokes = top * pow(abs(dot(away, normalize(halfway.xy))), 14.0);
  float sky = smoothstep(-0.1, 1.0, r.z);
  c = f0 * (e * 0.07 + uPower * (0.02 + 0.06 * sky * sky + 0.62 * spokes * smoothstep(3.6, 0.6, d) * (1.0 + brushed)) + 0.01);
  c += mirror(vP, r, 0.14 + aa) * mix(f0, vec3(1.0), f) * 0.45 * (1.0 + brushed);
  c += f0 * e * 0.4 * step(abs(vP.z - 1.01), 0.002);             // inlay
  c *= (1.0 - 0.75 * groove) * (1.0 - 0.97 * step(vP.z, 0.87) * step(d, 0.24));`,
  // Black leather, darker with depth; a seam of light thread runs along the roll.
  leather: /* glsl */ `
  float g = texture2D(uMap, vP.xy * 0.55 + vP.z * 0.3).r, deep = smoothstep(-1.6, 0.7, vP.z);
  vec2 q = vec2(fract(vSeam.x * 30.0) - 0.5, vSeam.y - SEAM), w = fwidth(vSeam) * vec2(30.0, 1.0) + 0.01;
  float thread = smoothstep(0.30 + w.x, 0.30 - w.x, abs(q.x)) * smoothstep(0.022 + w.y, 0.022 - w.y, abs(q.y));
  c = (vec3(0.022, 0.017, 0.015) * (0.6 + g * 0.8) * e + mirror(vP, r, 0.30) * (0.025 + 0.35 * f)) * deep * deep;
  c = mix(c, vec3(0.36, 0.25, 0.13) * e * 0.6, thread);`,
  pearl: /* glsl */ `
  float h = dot(r, vec3(4.2, 3.0, 2.4)) + texture2D(uMap, vP.xy * 0.2).r * 5.0;
  c = (vec3(0.80, 0.78, 0.72) + 0.10 * cos(h + vec3(0.0, 2.1, 4.2))) * e * 0.8 + mirror(vP, r, 0.05) * (0.05 + 0.95 * f);
  if (vP.z > 1.02) {                                           // a cube of chalk in its paper
    vec3 paper = mix(vec3(0.02, 0.13, 0.22), vec3(0.62, 0.56, 0.42), step(abs(vP.z - 1.13), 0.04));
    c = (vP.z > 1.31 ? vec3(0.05, 0.30, 0.44) : paper) * (e + 0.06) * 1.1;
  }`,
}

/** The cushion noses of all tables are close to these lines: near enough for their shadow. */
const NOSE = new Vector2(16.22, 8.19)

/**
 * `rims` needs six vectors in the order of frame.holes. The array itself becomes the uniform, so
 * changing its vectors moves the leather without a new material.
 */
export function pieceMaterial(
  piece: Piece,
  frame: TableLayout,
  parts: TableParts,
  wood: string,
  rims: Vector3[],
) {
  // Relies on the order of holes: 5 and 3 are the corner and middle with positive x and y, the
  // quadrant into which pocket() folds.
  const [corner, middle] = [frame.holes[5], frame.holes[3]]
  // Only leather defines RIMS and SEAM, so its geometry must carry the pocket attribute. The other
  // fragment shaders declare vSeam without using it, which still links though their vertex shader
  // does not write it.
  return new ShaderMaterial({
    vertexShader: vertex,
    fragmentShader: `uniform vec3 uWood; varying vec2 vSeam;${head}${shading[piece]}
  gl_FragColor = vec4(toneMap(c), 1.0);
}`,
    defines: piece === 'leather' ? { RIMS: 1, SEAM: 0.25 } : {},
    uniforms: {
      ...parts.light,
      uMap: { value: piece === 'wood' ? parts.walnut : parts.nap },
      uWood: { value: new Color(wood) },
      uNose: { value: NOSE },
      uCorner: { value: new Vector3(...corner) },
      uMiddle: { value: new Vector3(...middle) },
      uRims: { value: rims },
      uHoles: { value: frame.holes.map(([x, y]) => new Vector3(x, y, 0)) },
    },
    side: DoubleSide,
  })
}
