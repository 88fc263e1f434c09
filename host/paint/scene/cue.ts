/*
 * Gives the shape and material of a cue that lies along -x from its tip. `cueGeometry` spins an
 * outline of radii into a solid, and the shader colours it by distance from the tip, so one mesh
 * shows ferrule, wood, rings and wrap without a texture. The caller's light and tint go into the
 * uniforms, and the tint's alpha fades the whole cue.
 */
import { type BufferGeometry, ShaderMaterial, type Vector4 } from 'three'
import { lathe, type Point } from './geometry.ts'
import { type Light, lightGLSL, surfaceVert, toneMapGLSL } from './light.ts'

/** Length from the tip at the origin to the butt at -x. */
const LENGTH = 18.5

/** Radius along the cue, counted from the tip. */
const OUTLINE: Point[] = [
  [0.001, 0],
  [0.07, 0.01],
  [0.098, 0.05],
  [0.1, 0.16],
  [0.103, 0.17],
  [0.106, 0.5],
  [0.11, 0.51],
  [0.15, 6],
  [0.185, 11],
  [0.19, 11.4],
  [0.2, 11.41],
  [0.2, 11.8],
  [0.195, 11.81],
  [0.235, 17.6],
  [0.25, 17.61],
  [0.25, 18.1],
  [0.235, 18.4],
  [0.14, LENGTH],
  [0.001, LENGTH],
]

/**
 * The quarter turn takes +z to -x, so the shader can read the distance from the tip as `-vL.x`,
 * from 0 to 18.5.
 */
export const cueGeometry = (): BufferGeometry => lathe(OUTLINE, 20).rotateY(-Math.PI / 2)

/**
 * The limits of `s`, 0.16, 0.5, 11.4, 11.8, 17.6 and 18.1, match steps in `OUTLINE`; change them
 * together. `turn` counts quarters of a circle, which gives four black points that start at 8 and
 * join at 11.4. `clear` is 0 at alpha 1 and reaches 1, the full glow, at 0.5.
 */
const frag = /* glsl */ `centroid varying vec3 vP, vN; centroid varying vec3 vL; uniform vec4 uTint;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP), r = reflect(-v, n), a; float s = -vL.x, gloss = 0.04, blur = 0.05;
  float turn = atan(vL.z, vL.y) * 0.63661977, grain = sin(s * 3.1 + sin(turn * 9.0) * 2.0) * 0.5 + 0.5;
  if (s < 0.16) { a = vec3(0.03, 0.12, 0.20); gloss = 0.0; }                     // chalked tip
  else if (s < 0.5) a = vec3(0.78, 0.74, 0.64);                                  // ferrule
  else if (s < 11.4) {                                                           // maple, then black points with brass lines
    a = mix(vec3(0.56, 0.38, 0.20), vec3(0.66, 0.47, 0.27), grain);
    float point = (s - 8.0) / 3.4 - abs(fract(turn + 0.5) - 0.5) * 2.0, w = fwidth(point) + 0.01;
    a = mix(a, vec3(0.66, 0.44, 0.18), smoothstep(-0.10 - w, -0.10 + w, point));
    a = mix(a, vec3(0.012, 0.010, 0.010), smoothstep(-w, w, point));
  } else if (s < 11.8 || (s > 17.6 && s < 18.1)) { a = vec3(0.70, 0.48, 0.22); gloss = 0.35; blur = 0.12; }   // brass rings
  else { a = vec3(0.020, 0.017, 0.016) * (0.7 + 0.6 * step(0.5, fract(s * 5.0))); gloss = 0.03; }  // wrap
  float f = pow(1.0 - clamp(dot(n, v), 0.0, 1.0), 5.0);
  vec3 c = a * irradiance(vP, n) * 0.9 + mirror(vP, r, blur) * mix(vec3(1.0), a, step(0.3, gloss)) * (gloss + 0.8 * f);
  // A see-through cue shines, most at its edges: its black butt would look like a shadow on the cloth.
  float edge = 1.0 - clamp(dot(n, v), 0.0, 1.0), clear = smoothstep(1.0, 0.5, uTint.a);
  c += clear * vec3(1.0, 0.58, 0.22) * (0.22 + 0.7 * edge);
  gl_FragColor = vec4(toneMap(c), uTint.a * (1.0 + clear * (0.4 + edge)));
}`

/**
 * Adds the untransformed position to the shared vertex shader, so the markings move with the cue.
 * Both search texts must occur there exactly: `replace` does nothing without a match, and the
 * fragment shader would then lack its `vL`.
 */
export const cueMaterial = (light: Light, tint: { value: Vector4 }) =>
  new ShaderMaterial({
    vertexShader: surfaceVert
      .replace('vN;', 'vN; centroid varying vec3 vL;')
      .replace('vP = w.xyz;', 'vP = w.xyz; vL = position;'),
    fragmentShader: frag,
    uniforms: { ...light, uTint: tint },
    transparent: true,
  })
