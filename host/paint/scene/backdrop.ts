/*
 * Stands a plain room behind the scene: a sky sphere seen from within, a floor disc and a block
 * below the table. One fragment shader serves the three meshes and picks its colours by `uPart`,
 * while light, veil and time are holders shared by their materials. `show` changes just those
 * holders and the block's height, so nothing is rebuilt between modes.
 */
import {
  BackSide,
  BoxGeometry,
  CircleGeometry,
  FrontSide,
  Group,
  Mesh,
  ShaderMaterial,
  SphereGeometry,
} from 'three'
import { surfaceVert } from './light.ts'

const FLOOR = -12
/** The pedestal under the table; its top is a little lower than the cloth. */
const BLOCK = { w: 30, d: 14, top: -1.6 }

/**
 * Between 60 and 150 units from the centre the floor fades into the sky colour, so the rim of the
 * disc at 170 does not show. The veil is mixed in after the light, so dimming does not darken it.
 */
const fragment = /* glsl */ `centroid varying vec3 vP, vN; uniform float uLight, uVeil, uTime; uniform int uPart;
float hash(vec2 p) { return fract(sin(dot(p, vec2(12.99, 78.23))) * 43758.5); }
void main() {
  vec3 c = mix(vec3(0.80, 0.81, 0.80), vec3(0.60, 0.63, 0.65), smoothstep(-20.0, 70.0, vP.z));
  if (uPart == 1) {                                            // pale floor with a fine grid
    vec2 g = abs(fract(vP.xy / 5.0) - 0.5) * 5.0, w = fwidth(vP.xy) * 1.2; float far = length(vP.xy);
    float line = max(smoothstep(2.5 - w.x - 0.05, 2.5, g.x), smoothstep(2.5 - w.y - 0.05, 2.5, g.y));
    vec3 ground = vec3(0.74, 0.75, 0.74) * (1.0 - 0.35 * exp(-0.004 * dot(vP.xy * vec2(0.6, 1.0), vP.xy)));
    c = mix(ground - line * 0.13, c, smoothstep(60.0, 150.0, far));
    if (uTime > 0.0) {                                         // scanning for a surface: drifting dots
      vec2 cell = floor(vP.xy / 4.0), at = vec2(hash(cell), hash(cell + 7.0));
      vec2 p = fract(vP.xy / 4.0) - 0.5 - 0.3 * vec2(sin(uTime * 0.9 + at.x * 6.3), cos(uTime * 0.7 + at.y * 6.3));
      c += vec3(0.9, 0.7, 0.2) * smoothstep(0.07, 0.03, length(p)) * step(0.55, at.x) * smoothstep(70.0, 20.0, far);
    }
  } else if (uPart == 2) c = vec3(0.66, 0.67, 0.67) * (0.72 + 0.22 * vN.z + 0.08 * vN.x);
  gl_FragColor = vec4(mix(c * uLight, vec3(1.0), uVeil), 1.0);
}`

/** Backdrop of the AR mode: a plain room in place of the camera image. */
export class Backdrop extends Group {
  readonly #light = { value: 1 }
  readonly #veil = { value: 0 }
  readonly #time = { value: 0 }
  readonly #block: Mesh

  constructor() {
    super()
    // Part 0 is the sky: the viewer is inside the sphere, so its back faces are the ones to draw.
    const material = (part: number) =>
      new ShaderMaterial({
        vertexShader: surfaceVert,
        fragmentShader: fragment,
        uniforms: { uLight: this.#light, uVeil: this.#veil, uTime: this.#time, uPart: { value: part } },
        side: part === 0 ? BackSide : FrontSide,
      })
    const sky = new Mesh(new SphereGeometry(180, 32, 16).rotateX(Math.PI / 2), material(0))
    const floor = new Mesh(new CircleGeometry(170, 48).translate(0, 0, FLOOR), material(1))
    const height = BLOCK.top - FLOOR
    this.#block = new Mesh(new BoxGeometry(BLOCK.w, BLOCK.d, height), material(2))
    this.#block.position.z = FLOOR + height / 2
    this.add(sky, floor, this.#block)
  }

  /** Mode 1: the room alone, scanning for a surface; 2: with the scene; 3: a white veil, as a transition. */
  show(mode: 1 | 2 | 3, seconds: number, top: number | undefined): void {
    this.#light.value = mode === 1 ? 0.5 : 1
    this.#veil.value = mode === 3 ? 0.35 : 0
    // The shader scans while time is above 0; the added 1 makes that hold when `seconds` is 0.
    this.#time.value = mode === 1 ? seconds + 1 : 0
    // Stretches the block with its foot kept on the floor. Without `top` the scale is 1 and the
    // centre -6.8; a top of 0 gives 12 / 10.4, about 1.15, and a centre of -6.
    this.#block.scale.z = ((top ?? BLOCK.top) - FLOOR) / (BLOCK.top - FLOOR)
    this.#block.position.z = (FLOOR + (top ?? BLOCK.top)) / 2
  }
}
