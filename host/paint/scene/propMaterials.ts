/*
 * Makes the two shader materials for props, one for glass and one for solid parts. Both keep the
 * caller's light uniforms and tint object by reference, so a later change to the tint's vector
 * shows without a new material. The solid one gets its tone attribute by text replacement in
 * surfaceVert, so both searched strings must stay there: replace changes nothing, and raises no
 * error, when it finds no match.
 */
import { DoubleSide, ShaderMaterial, type Vector4 } from 'three'
import { type Light, lightGLSL, surfaceVert, toneMapGLSL } from './light.ts'

/**
 * Alpha grows towards the silhouette. With a tint alpha of 0.3 it is 0.3 * 0.5 = 0.15 where the
 * surface faces the camera, and 0.3 * 3.22 = 0.97 where k reaches 1.
 */
const fragment = /* glsl */ `centroid varying vec3 vP, vN; uniform vec4 uTint;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP); if (dot(n, v) < 0.0) n = -n;
  float k = 1.0 - clamp(dot(n, v), 0.0, 1.0), rim = pow(k, 2.2) + 0.7 * smoothstep(0.62, 0.80, k);
  vec3 r = reflect(-v, n), m = toneMap(mirror(vP, r, 0.07));
  float a = uTint.a * (0.5 + 1.6 * rim), shine = smoothstep(0.72, 1.0, dot(m, vec3(0.3, 0.5, 0.2))) * step(0.5, r.z);
  gl_FragColor = vec4(uTint.rgb, clamp(a + shine * 0.7, 0.0, 1.0));
}`

/** Glass with a Fresnel rim: ghost balls, shields, bubbles. */
export const glassMaterial = (light: Light, tint: { value: Vector4 }) =>
  new ShaderMaterial({
    vertexShader: surfaceVert,
    fragmentShader: fragment,
    uniforms: { ...light, uTint: tint },
    transparent: true,
    depthWrite: false,
  })

/**
 * The sign of the metal value switches the mirror term: step gives 0 for -0.01 and 1 from 0 up.
 */
const solid = /* glsl */ `centroid varying vec3 vP, vN; varying vec4 vTone; uniform vec4 uTint;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 n = normalize(vN), v = normalize(cameraPosition - vP); if (dot(n, v) < -0.1) n = -n;
  vec3 r = reflect(-v, n), a = vTone.rgb * uTint.rgb, e = irradiance(vP, n);
  float metal = vTone.a, f = pow(1.0 - clamp(dot(n, v), 0.0, 1.0), 5.0), aa = min(0.3, length(fwidth(n)) * 0.5);
  vec3 c = a * e * mix(0.9, 0.5, metal) + mirror(vP, r, mix(0.05, 0.14, metal) + aa) * mix(vec3(0.04 + 0.8 * f), a * 0.9, metal) * step(0.0, metal);
  gl_FragColor = vec4(toneMap(c), uTint.a);
}`

/** Material of props; colour and metalness are vertex attributes. */
export const solidMaterial = (light: Light, tint: { value: Vector4 }) =>
  new ShaderMaterial({
    vertexShader: surfaceVert
      .replace('vN;', 'vN; attribute vec4 tone; varying vec4 vTone;')
      .replace('vP = w.xyz;', 'vP = w.xyz; vTone = tone;'),
    fragmentShader: solid,
    uniforms: { ...light, uTint: tint },
    transparent: true,
    side: DoubleSide,
  })
