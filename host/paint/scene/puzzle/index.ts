import { PlaneGeometry, ShaderMaterial, type Texture } from 'three'
import { type Light, lightGLSL, surfaceVert, toneMapGLSL } from '../light.ts'
import { solidMaterial } from '../propMaterials.ts'
import { type Make, Prop, solid } from '../props.ts'
import { BIRD, BIRD_CENTRE } from './bird.ts'
import { type Fittings, gridTray, shooterFittings } from './fittings.ts'

/** The meshes of the puzzles. This module is fetched when a scene first names one of them. */

export { Marbles } from './marbles.ts'

/** Walnut under a satin coat. The grain runs across the table, but along it on the tray's two sides. */
const woodFrag = /* glsl */ `centroid varying vec3 vP, vN; uniform sampler2D uWalnut;
${lightGLSL}
${toneMapGLSL}
void main() {
  vec3 n = normalize(vN), r = reflect(normalize(vP - cameraPosition), n);
  vec2 q = abs(vP.x) < 4.32 ? vP.xy : vP.yx;
  vec3 a = texture2D(uWalnut, q * vec2(0.0588, 0.2273) + 0.3).rgb;
  gl_FragColor = vec4(toneMap(a * (irradiance(vP, n) * 0.85 + mirror(vP, r, 0.3) * 0.25)), 1.0);
}`
const woodMaterial = (light: Light, walnut: Texture) =>
  new ShaderMaterial({
    vertexShader: surfaceVert,
    fragmentShader: woodFrag,
    uniforms: { ...light, uWalnut: { value: walnut } },
  })

/** A soft round shadow on a quad. */
const shadowMaterial = () =>
  new ShaderMaterial({
    vertexShader: /* glsl */ `varying vec2 vQ;
void main() { vQ = uv * 2.0 - 1.0; gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0); }`,
    fragmentShader: /* glsl */ `varying vec2 vQ;
void main() { gl_FragColor = vec4(0.0, 0.0, 0.0, 0.55 * smoothstep(1.0, 0.15, length(vQ))); }`,
    transparent: true,
  })

const fitted =
  (build: () => Fittings): Make =>
  (light, walnut) => {
    const prop = new Prop()
    const { wood, rest } = build()
    return prop.part(wood, woodMaterial(light, walnut)).part(rest, solidMaterial(light, prop.tint))
  }

export const PUZZLE_PROPS: Readonly<Record<string, Make>> = {
  obj_bird: (light, walnut) => {
    const bird = solid(BIRD)(light, walnut)
    // The lamps stand right above it and leave its front dim.
    bird.own.set(1.5, 1.5, 1.5, 1)
    return bird.part(new PlaneGeometry(3.6, 3.6).translate(0, 0, 0.03 - BIRD_CENTRE), shadowMaterial())
  },
  obj_shooter: fitted(shooterFittings),
  obj_tray: fitted(gridTray),
}
