import { Color, type IUniform, type Texture } from 'three'
import { lampsGLSL } from './lamps.ts'

/**
 * The one light model of the table: three round lamps over the bed, the cloth as a green bounce, a blurred panorama
 * for the rest. Every material calls it, so highlights sit where the lamps are, without shadow or environment maps.
 * Lengths are table units, z up, origin in the middle of the bed.
 */
export const lightGLSL = /* glsl */ `
uniform sampler2D uRoom;      // panorama out of focus, elevation -12 to 33 degrees
uniform vec3 uCloth;          // linear
uniform float uPower;         // of the lamps
const vec3 WARM = vec3(1.0, 0.80, 0.56);
${lampsGLSL}

vec3 irradiance(vec3 p, vec3 n) {
  float e = 0.0;
  for (int i = -1; i <= 1; i++) {
    vec3 l = lamp(i) - p;
    float d2 = dot(l, l); l *= inversesqrt(d2);
    float cone = smoothstep(0.36, 0.80, l.z);                 // the shade cuts the light off sideways
    float wrap = clamp((dot(n, l) + 0.28) / 1.28, 0.0, 1.0);  // wrap lighting: a soft terminator, as from an area light
    e += cone * wrap * wrap * l.z * 215.0 / d2;
  }
  vec3 fill = mix(vec3(0.030, 0.022, 0.022), vec3(0.075, 0.058, 0.048), n.z * 0.5 + 0.5);
  return WARM * e * uPower + fill * (0.35 + 0.65 * uPower);
}
vec2 roomAt(vec3 d) { return vec2(atan(d.y, d.x) * 0.15915494 + 0.5, clamp(asin(clamp(d.z, -1.0, 1.0)) * 1.2732395 + 0.26667, 0.005, 0.995)); }
vec3 lit(vec3 c) { return c * (1.0 + 2.5 * max(c.r, max(c.g, c.b))); }   // expands the 8-bit panorama's highlights
vec3 room(vec3 d, float lod) { return lit(textureLod(uRoom, roomAt(d), lod).rgb); }
// What a mirror at p sees along d; blur is the tangent of the half angle of the reflected cone.
vec3 mirror(vec3 p, vec3 d, float blur) {
  vec3 c = room(d, 2.0 + blur * 13.0) * 1.5;
  if (d.z > 0.02) {
    float t = (LZ - p.z) / d.z, s = 0.10 + blur * t, dim = LR * LR / ((LR + s) * (LR + s));
    vec2 q = p.xy + d.xy * t;
    for (int i = -1; i <= 1; i++) {
      float r = length(q - lamp(i).xy);
      c += WARM * uPower * dim * (5.0 * smoothstep(LR + s, LR - s, r) + 14.0 * smoothstep(0.9 + s, 0.5 - s, r));
      c += vec3(0.16, 0.09, 0.035) * smoothstep(LR + 0.9 + s, LR + 0.5 - s, r);
    }
  } else if (d.z < -0.02) {
    vec2 q = p.xy - d.xy * p.z / d.z, k = smoothstep(vec2(17.2, 9.2), vec2(16.2, 8.2), abs(q));
    c = mix(c, uCloth * irradiance(vec3(q, 0.0), vec3(0, 0, 1)) * 0.32, k.x * k.y);
  }
  return c;
}`

/**
 * Tone mapping: a filmic curve, then sRGB. The HUD shows view textures unchanged, so every material applies it
 * itself.
 */
export const toneMapGLSL = /* glsl */ `
vec3 toneMap(vec3 c) {
  const mat3 IN = mat3(0.59719, 0.07600, 0.02840, 0.35458, 0.90834, 0.13383, 0.04823, 0.01566, 0.83777);
  const mat3 OUT = mat3(1.60475, -0.10208, -0.00327, -0.53108, 1.10813, -0.07276, -0.07367, -0.00605, 1.07602);
  c = IN * c / 0.6;
  c = (c * (c + 0.0245786) - 0.000090537) / (c * (0.983729 * c + 0.4329510) + 0.238081);
  c = clamp(OUT * c, 0.0, 1.0);
  return mix(pow(c, vec3(0.41666)) * 1.055 - 0.055, c * 12.92, vec3(lessThanEqual(c, vec3(0.0031308))));
}`

/** Centroid sampling keeps varyings inside the triangle; otherwise reflections sparkle at silhouettes. */
export const surfaceVert = /* glsl */ `centroid varying vec3 vP, vN;
void main() {
  vec4 w = modelMatrix * vec4(position, 1.0);
  vP = w.xyz; vN = mat3(modelMatrix) * normal; gl_Position = projectionMatrix * viewMatrix * w;
}`

/** Shared by all materials that the lamps light. */
export type Light = {
  uRoom: IUniform<Texture>
  uCloth: IUniform<Color>
  uPower: IUniform<number>
}

export const makeLight = (room: Texture): Light => ({
  uRoom: { value: room },
  uCloth: { value: new Color('#0a5a4c') },
  uPower: { value: 1 },
})
