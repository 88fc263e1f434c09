import { Container, Graphics, Mesh, MeshGeometry } from 'pixi.js'
import type { HudPicture } from '../hud/types.ts'
import type { ViewPicture } from '../scene/types.ts'
import { PAGE_W } from './hud/page.ts'
import { MENUS, PLAY, type SceneRenderer } from './scene/renderer.ts'
import { ShadeStrip } from './shadeStrip.ts'
import { type Veil, veilOf } from './veil.ts'
import type { ViewTextures } from './viewTextures.ts'

/** Opacity of the veil from which on the page counts as hiding the table. */
const OPAQUE = 0.97
/** Menus darken the table under their rows. The scene beside them is darkened by this much, to match. */
const MENU_SHADE = 0.35
/** Colour of the sides until there is a scene: that of the splash screen. */
const INK = 0x140e0b

/** A view of the bar across the empty room, for pages that show no table. */
const LOUNGE_VIEW: ViewPicture = {
  key: 0,
  target: null,
  maxW: 0,
  maxH: 0,
  eye: [50, 50, 12.5],
  at: [142, 89, 24],
  up: [0, 0, 1],
  fov: 0.42,
  near: 1,
  far: 400,
  sun: { dit: [0, 0, 1], ambient: 0.6, specular: 1 },
  lamps: 0.6,
  seeThrough: false,
  surfaceZ: 0,
  meshes: [
    {
      key: 0,
      file: 'room.x3d',
      pos: [50, 50, -9],
      rot: [0, 0, 0, 1],
      scale: [1, 1, 1],
      tint: [1, 1, 1, 1],
      bones: [],
    },
  ],
  flats: [],
  shadows: [],
  strips: [],
  particles: [],
}

/**
 * In a wide window the scene goes on to the left and right of the page. It is drawn in front of the page, so it also
 * hides items that stick out of the page. Lengths are page units, from the page's upper left corner.
 */
export class Surround extends Container {
  readonly #ground = new Graphics()
  readonly #scene = new Mesh({ geometry: new MeshGeometry({}) })
  readonly #veil = new Graphics()
  readonly #strips = [new ShadeStrip('left'), new ShadeStrip('right')]
  #margin = 0
  #pageH = 0
  /** Width of the strips in which the page's shades end. */
  #stripW = 0
  /** The last view of the table. It stays when the view has stopped, as its picture does on the page. */
  #table: ViewPicture | null = null
  #veilKey = ''
  /** The page whose shades the strips show. */
  #page: HudPicture | null = null

  constructor(readonly textures: ViewTextures) {
    super()
    this.addChild(this.#ground, this.#scene, this.#veil, ...this.#strips)
    this.visible = this.#scene.visible = false
  }

  /** `margin`: width of each side; with 0 nothing is drawn or allocated. */
  resize(margin: number, pageH: number): void {
    this.#margin = margin
    this.#pageH = pageH
    this.visible = margin > 0
    // The scene's texture is freed while there is no margin.
    if (!margin) this.#scene.visible = false
    this.#veilKey = ''
    if (margin) for (const strip of this.#strips) this.#stripW = strip.resize(margin, pageH)
    this.#sides(this.#ground).fill(INK)
    const corners = [-margin, PAGE_W].flatMap(x => [
      [x, 0],
      [x + margin, 0],
      [x + margin, pageH],
      [x, pageH],
    ])
    const { geometry } = this.#scene
    geometry.positions = new Float32Array(corners.flat())
    geometry.uvs = new Float32Array(
      corners.flatMap(([x, y]) => [(x + margin) / (PAGE_W + 2 * margin), 1 - y / pageH]),
    )
    geometry.indices = new Uint32Array([0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7])
  }
  #sides(shape: Graphics, from = 0): Graphics {
    const w = this.#margin - from
    const h = this.#pageH
    return shape
      .clear()
      .rect(-this.#margin, 0, w, h)
      .rect(PAGE_W + from, 0, w, h)
  }

  /** Brings the sides up to date; true when they look different now. `scale`: pixels of the scene per page unit. */
  update(renderer: SceneRenderer, hud: HudPicture, views: readonly ViewPicture[], scale: number): boolean {
    if (!this.visible) return false
    this.#table = views.findLast(({ publish }) => publish === PLAY || publish === MENUS) ?? this.#table
    const veil = veilOf(hud, PAGE_W, this.#pageH)
    const table = veil[3] < OPAQUE ? this.#table : null
    this.#ground.visible = !table?.seeThrough
    const width = PAGE_W + 2 * this.#margin
    const size = [Math.round(width * scale), Math.round(this.#pageH * scale)] as const
    const texture = this.textures.drawWide(renderer, table ?? LOUNGE_VIEW, size, PAGE_W / width)
    if (texture) {
      this.#scene.texture = texture
      this.#scene.visible = true
    }
    const shade = table?.publish === PLAY ? 0 : MENU_SHADE
    const [r, g, b, a] = table ? veil : [0, 0, 0, 0]
    const beside: Veil = [r * (1 - shade), g * (1 - shade), b * (1 - shade), 1 - (1 - a) * (1 - shade)]
    const veilChanged = this.#showVeil(beside)
    const page = table ? hud : null
    // An unchanged page is the same object.
    if (!veilChanged && page === this.#page) return !!texture
    this.#page = page
    const stripChanged = this.#strips.map(strip => strip.update(page, beside)).some(Boolean)
    return veilChanged || stripChanged || !!texture
  }

  #showVeil([r, g, b, alpha]: Veil): boolean {
    const key = [r, g, b, alpha].join()
    if (key === this.#veilKey) return false
    this.#veilKey = key
    const color = [r, g, b].map(n => (alpha ? Math.min(n / alpha, 1) : 0))
    this.#sides(this.#veil, this.#stripW).fill({ color, alpha })
    return true
  }
}
