import { ExternalSource, ImageSource, type WebGLRenderer as PixiRenderer, Texture } from 'pixi.js'
import { NoColorSpace, type WebGLRenderer, WebGLRenderTarget } from 'three'
import type { ViewPicture } from '../scene/types.ts'
import { Fingerprint } from './fingerprint.ts'
import type { Changes } from './hud/items.ts'
import { PAGE_W, type PagePainter } from './hud/page.ts'
import type { Skin } from './hud/skins.ts'
import type { Stage } from './scene/stage.ts'

/** Pictures drawn by the page, after which a view that has rested gives its memory back. */
const KEPT = 600
/** Time in which the table comes out of the dark, ms. */
const DAWN = 500

/** A 3D view's picture, as both renderers know it. */
interface Screen {
  target: WebGLRenderTarget
  source: ExternalSource
  skin: Skin
  print: Fingerprint
  /** It lacked a picture. */
  waits: boolean
  /** Pictures of the page since it was last to be drawn. */
  rests: number
  /** How much night was over it. */
  dark: number
}

/** One dark pixel. */
function night(): Skin {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  const g = canvas.getContext('2d')!
  g.fillStyle = '#140e0b'
  g.fillRect(0, 0, 1, 1)
  const texture = new Texture({ source: new ImageSource({ resource: canvas }) })
  return { texture, w: PAGE_W, h: PAGE_W, part: [0, 0, 1, 1], at: [0, 0, 1, 1] }
}

/** Draws 3D views into textures that the interface shows without a copy. */
export class Screens {
  readonly #three: WebGLRenderer
  readonly #pixi: PixiRenderer
  readonly #page: PagePainter
  /** By published name, so that each new scene takes over the textures of the last one. */
  readonly #screens = new Map<string | number, Screen>()

  /** Stands for every view until the table can be drawn. */
  #night: Skin | null = null
  #dawn = Number.NEGATIVE_INFINITY
  /** The last view was drawn in full light. */
  isDay = false

  constructor(three: WebGLRenderer, pixi: PixiRenderer, page: PagePainter) {
    this.#three = three
    this.#pixi = pixi
    this.#page = page
  }

  #glTexture(target: WebGLRenderTarget): WebGLTexture {
    this.#three.resetState()
    this.#three.initRenderTarget(target)
    const { __webglTexture } = this.#three.properties.get(target.texture) as { __webglTexture: WebGLTexture }
    return __webglTexture
  }

  #open(w: number, h: number): Screen {
    const target = new WebGLRenderTarget(w, h, {
      samples: 4,
      generateMipmaps: false,
      colorSpace: NoColorSpace,
    })
    const resource = this.#glTexture(target)
    this.#pixi.resetState()
    const source = new ExternalSource({ resource, renderer: this.#pixi, width: w, height: h })
    const skin: Skin = {
      texture: new Texture({ source }),
      w: PAGE_W,
      h: (PAGE_W * h) / w,
      part: [0, 0, 1, 1],
      at: [0, 0, 1, 1],
    }
    return { target, source, skin, print: new Fingerprint(), waits: false, rests: 0, dark: 0 }
  }

  #renew(screen: Screen): void {
    const { target, source } = screen
    const texture = this.#glTexture(target)
    this.#pixi.resetState()
    source.updateGPUTexture(texture, target.width, target.height)
    screen.print.forget()
  }

  /** Shows the view as it is in the dark. */
  hide(view: ViewPicture): void {
    this.#night ??= night()
    this.#page.bind(view.target, this.#night, view.publish)
    this.#dawn = Number.POSITIVE_INFINITY
  }

  /** Draws the view when it has changed; tells where it shows. `scale`: pixels to a page unit. */
  draw(stage: Stage, view: ViewPicture, scale: number, changed: Changes): void {
    const size = this.#page.sizeOf(view.target, view.publish)
    if (!size) return
    const fit = Math.min(1, view.maxW / (size[0] * scale) || 1, view.maxH / (size[1] * scale) || 1)
    const w = Math.max(1, Math.round(size[0] * scale * fit))
    const h = Math.max(1, Math.round(size[1] * scale * fit))
    let screen = this.#screens.get(view.publish ?? view.key)
    if (!screen) {
      screen = this.#open(w, h)
      this.#screens.set(view.publish ?? view.key, screen)
    } else if (screen.target.width !== w || screen.target.height !== h) {
      screen.target.setSize(w, h)
      this.#renew(screen)
    }
    screen.rests = 0
    // A searched room moves by itself.
    this.#dawn = Math.min(this.#dawn, performance.now())
    const dark = Math.max(0, 1 - (performance.now() - this.#dawn) / DAWN)
    this.isDay = dark === 0
    if (!screen.print.changed(view, 'target') && view.backdrop !== 1 && dark === screen.dark) return
    screen.dark = dark
    this.#three.resetState()
    stage.draw(view, screen.target, dark)
    screen.waits = stage.waits
    if (view.target) changed.add(view.target)
    if (view.publish) changed.add(view.publish)
    this.#page.bind(view.target, screen.skin, view.publish)
  }

  /** Drops views that have rested for long and that nothing shows: those of menus during a game, and the other way round. */
  tidy(): void {
    for (const [name, screen] of this.#screens) {
      if (++screen.rests < KEPT || !this.#page.release(screen.skin)) continue
      this.#screens.delete(name)
      screen.skin.texture.destroy(true)
      screen.target.dispose()
    }
  }

  /** All textures anew, after the context was lost. */
  restore(): void {
    for (const screen of this.#screens.values()) this.#renew(screen)
  }
  /** A picture has come: views that lacked one are drawn again. */
  arrived(): void {
    for (const screen of this.#screens.values()) if (screen.waits) screen.print.forget()
  }

  free(): void {
    for (const { target, skin } of this.#screens.values()) {
      skin.texture.destroy(true)
      target.dispose()
    }
  }
}
