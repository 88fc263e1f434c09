import { Mesh, PlaneGeometry, ShaderMaterial } from 'three'

/** Darkness at the upper and lower edge, and how far it reaches, in page widths. */
const TOP = { dark: 0.78, reach: 250 / 750 }
const BOTTOM = { dark: 0.62, reach: 244 / 750 }

const fragment = /* glsl */ `varying float vY; uniform float uHeight;
float fall(float way, float reach) { float k = clamp(1.0 - way / reach, 0.0, 1.0); return k * k * (3.0 - 2.0 * k); }
void main() {
  float y = (0.5 - vY * 0.5) * uHeight;
  float dark = max(${TOP.dark} * fall(y, ${TOP.reach}), ${BOTTOM.dark} * fall(uHeight - y, ${BOTTOM.reach}));
  gl_FragColor = vec4(0.078 * 0.5, 0.055 * 0.5, 0.043 * 0.5, dark);
}`

/** The splash screen's background colour. */
const FADE_COLOR = 'vec3(0.078, 0.055, 0.043)'

/** Full-screen overlay for the scene's fade-in. */
export class FadeOverlay extends Mesh<PlaneGeometry, ShaderMaterial> {
  readonly #opacity = { value: 1 }

  constructor() {
    super(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({
        vertexShader: 'void main() { gl_Position = vec4(position.xy, 0.0, 1.0); }',
        fragmentShader: `uniform float uShare; void main() { gl_FragColor = vec4(${FADE_COLOR}, uShare); }`,
        transparent: true,
        depthTest: false,
        depthWrite: false,
      }),
    )
    this.material.uniforms.uShare = this.#opacity
    this.frustumCulled = false
    this.renderOrder = 11
  }

  /** 1 hides the scene. */
  show(opacity: number): void {
    this.visible = opacity > 0
    this.#opacity.value = opacity
  }
}

/** Darkens the top and bottom of the scene, behind the in-game controls. */
export class Vignette extends Mesh<PlaneGeometry, ShaderMaterial> {
  readonly #height = { value: 1 }

  constructor() {
    super(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({
        vertexShader:
          'varying float vY; void main() { vY = position.y; gl_Position = vec4(position.xy, 0.0, 1.0); }',
        fragmentShader: fragment,
        transparent: true,
        depthTest: false,
        depthWrite: false,
      }),
    )
    this.material.uniforms.uHeight = this.#height
    this.frustumCulled = false
    this.renderOrder = 10
  }

  /** `height`: the view's height over its width. */
  show(on: boolean, height: number): void {
    this.visible = on
    this.#height.value = height
  }
}

/** Fills the depth buffer behind the page, so that a view as wide as the window shades only what lies beside it. */
export class PageMask extends Mesh<PlaneGeometry, ShaderMaterial> {
  constructor() {
    super(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({
        vertexShader:
          'void main() { gl_Position = vec4((modelMatrix * vec4(position, 1.0)).xy, -1.0, 1.0); }',
        fragmentShader: 'void main() { gl_FragColor = vec4(0.0); }',
        colorWrite: false,
      }),
    )
    this.frustumCulled = false
    this.renderOrder = -10
  }

  /** `share`: the page's width over the view's. */
  show(share: number): void {
    this.visible = share < 1
    // Texture filtering reaches a little under the page.
    this.scale.x = share * 0.98
  }
}
