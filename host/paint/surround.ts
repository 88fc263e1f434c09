import { Container, Graphics, Mesh, MeshGeometry } from 'pixi.js'
import type { HudPicture } from '../hud/types.ts'
import type { ViewPicture } from '../scene/types.ts'
import { PAGE_W } from './hud/page.ts'
import { MENUS, PLAY, type SceneRenderer } from './scene/renderer.ts'
import { ShadeStrip } from './shadeStrip.ts'
import type { SpriteEnds } from './spriteEnds.ts'
import type { ViewTextures } from './viewTextures.ts'

/** Menus darken the table under their rows. The scene beside them is darkened by this much, to match. */
const MENU_SHADE = 0.35
/** Colour of the sides until there is a scene: that of the splash screen. */
const INK = 0x140e0b

/**
 * In a wide window the scene goes on to the left and right of the page. It is drawn in front of the page, so it also
 * hides items that stick out of the page. Lengths are page units, from the page's upper left corner.
 */
export class Surround extends Container {
  readonly #ground = new Graphics()
  readonly #scene = new Mesh({ geometry: new MeshGeometry({}) })
  readonly #strips: readonly ShadeStrip[]
  #margin = 0
  #pageH = 0
  /** The last view of the table. It stays when the view has stopped, as its picture does on the page. */
  #table: ViewPicture | null = null
  /** The page whose shades the strips show, and how much darker the sides are than it. */
  #page: HudPicture | null = null
  #dark = 0

  constructor(
    readonly textures: ViewTextures,
    ends: SpriteEnds,
  ) {
    super()
    this.#strips = [new ShadeStrip('left', ends), new ShadeStrip('right', ends)]
    this.addChild(this.#ground, this.#scene, ...this.#strips)
    this.visible = this.#scene.visible = false
  }

  /** `margin`: width of each side; with 0 nothing is drawn or allocated. */
  resize(margin: number, pageH: number): void {
    this.#margin = margin
    this.#pageH = pageH
    this.visible = margin > 0
    // The scene's texture is freed while there is no margin.
    if (!margin) this.#scene.visible = false
    this.#page = null
    if (margin) for (const strip of this.#strips) strip.resize(margin, pageH)
    this.#ground.clear().rect(-margin, 0, margin, pageH).rect(PAGE_W, 0, margin, pageH).fill(INK)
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

  /** A sprite whose shade the sides lacked may have come. */
  onAssetLoaded(): void {
    this.#page = null
  }

  /**
   * Brings the sides up to date; true when they look different now. `renderer` is null until the scene can be drawn.
   * `scale`: pixels of the scene per page unit.
   */
  update(
    renderer: SceneRenderer | null,
    hud: HudPicture,
    views: readonly ViewPicture[],
    scale: number,
  ): boolean {
    if (!this.visible) return false
    this.#table = views.findLast(({ publish }) => publish === PLAY || publish === MENUS) ?? this.#table
    const table = this.#table
    this.#ground.visible = !table?.seeThrough
    const width = PAGE_W + 2 * this.#margin
    const size = [Math.round(width * scale), Math.round(this.#pageH * scale)] as const
    const texture = renderer && table && this.textures.drawWide(renderer, table, size, PAGE_W / width)
    if (texture) {
      this.#scene.texture = texture
      this.#scene.visible = true
    }
    const dark = table?.publish === PLAY ? 0 : MENU_SHADE
    // An unchanged page is the same object.
    if (hud === this.#page && dark === this.#dark) return !!texture
    this.#page = hud
    this.#dark = dark
    const changed = this.#strips.map(strip => strip.update(hud, dark)).some(Boolean)
    return changed || !!texture
  }
}
