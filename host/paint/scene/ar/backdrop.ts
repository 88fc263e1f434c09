/*
 * Paints what lies behind the AR scene: a drawn living room, or a full-screen veil when the view
 * is see-through, plus a plane at surface height that carries dots or a shadow. The constructor
 * builds the three meshes around one set of uniform holders; `show` then writes the values and
 * switches the meshes. The room gets the veil's holder too, so one write covers either background
 * alike.
 */
import { Group, Mesh, NoBlending, PlaneGeometry, ShaderMaterial, type Texture } from 'three'
import type { ViewPicture } from '../../../scene/types.ts'
import { surfaceVert } from '../light.ts'
import { DrawnRoom } from './drawnRoom.ts'

/** Colour and opacity of what lies over the room, by cover mode. */
const VEILS = { 1: [0, 0.45], 2: [0, 0], 3: [1, 0.35] } as const

/** Shader of the real surface: dots that wander while it is sought, then the table's soft shadow. */
const surfaceFrag = /* glsl */ `centroid varying vec3 vP, vN; uniform float uTime, uShadow;
float hash(vec2 p) { return fract(sin(dot(p, vec2(12.99, 78.23))) * 43758.5); }
void main() {
  if (uTime > 0.0) {
    vec2 cell = floor(vP.xy / 2.5), at = vec2(hash(cell), hash(cell + 7.0));
    vec2 p = fract(vP.xy / 2.5) - 0.5 - 0.3 * vec2(sin(uTime * 0.9 + at.x * 6.3), cos(uTime * 0.7 + at.y * 6.3));
    gl_FragColor = vec4(1.0, 0.85, 0.5, smoothstep(0.09, 0.04, length(p)) * step(0.35, at.x) * smoothstep(26.0, 12.0, length(vP.xy * vec2(0.8, 1.2))));
  } else {
    float edge = length(max(abs(vP.xy) - vec2(19.5, 11.2), 0.0));
    gl_FragColor = vec4(0.0, 0.0, 0.0, uShadow * 0.6 * pow(smoothstep(4.5, 0.0, edge), 2.0));
  }
}`

/** What lies behind the scene in AR: the drawn room or the real one, the cover over it, and the surface. */
export class Backdrop extends Group {
  /**
   * Shared by reference with the materials: change `value`, since a new holder object would not
   * reach them. `uVeil` holds grey level and opacity.
   */
  readonly #uniforms = { uVeil: { value: [0, 0] }, uTime: { value: 0 }, uShadow: { value: 0 } }
  readonly #room: DrawnRoom
  readonly #veil: Mesh
  readonly #surface: Mesh

  constructor(walnut: Texture) {
    super()
    const uniforms = this.#uniforms
    this.#room = new DrawnRoom(walnut, uniforms.uVeil)
    this.#veil = new Mesh(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({
        vertexShader: 'void main() { gl_Position = vec4(position.xy, 0.0, 1.0); }',
        fragmentShader: 'uniform vec2 uVeil; void main() { gl_FragColor = vec4(uVeil.xxx, 1.0) * uVeil.y; }',
        uniforms,
        blending: NoBlending,
        depthTest: false,
        depthWrite: false,
      }),
    )
    // The vertex shader ignores the camera and fills the screen, so culling by the plane's place
    // in the world would drop the veil while it is needed.
    this.#veil.frustumCulled = false
    this.#veil.renderOrder = -2
    this.#surface = new Mesh(
      new PlaneGeometry(66, 44),
      new ShaderMaterial({
        vertexShader: surfaceVert,
        fragmentShader: surfaceFrag,
        uniforms,
        transparent: true,
        depthWrite: false,
      }),
    )
    this.#surface.renderOrder = -1
    this.add(this.#room, this.#veil, this.#surface)
  }

  show({ backdrop, seeThrough, surfaceZ }: ViewPicture, hasTable: boolean): void {
    this.visible = !!backdrop
    if (!backdrop) return
    const { uVeil, uTime, uShadow } = this.#uniforms
    uVeil.value = [...VEILS[backdrop]]
    // The shader draws dots while time is above 0, so 1 is added to count even a clock at 0. The
    // other modes give 0 and get the shadow branch.
    uTime.value = backdrop === 1 ? 1 + performance.now() / 1000 : 0
    uShadow.value = hasTable ? 1 : 0
    this.#veil.visible = seeThrough
    this.#room.visible = !seeThrough
    this.#room.position.z = surfaceZ
    // Lifted by 0.03 because the drawn table top lies exactly at `surfaceZ`, and two planes at
    // equal depth would flicker.
    this.#surface.position.z = surfaceZ + 0.03
  }
}
