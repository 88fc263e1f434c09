import { ExternalSource, ImageSource, type WebGLRenderer as PixiRenderer, Texture } from 'pixi.js'
import { NoColorSpace, type WebGLRenderer, WebGLRenderTarget } from 'three'
import type { ViewPicture } from '../scene/types.ts'
import { softwareContext } from './canvas2d.ts'
import { ChangeDetector } from './changeDetector.ts'
import type { Changes } from './hud/items.ts'
import { PAGE_W, type PagePainter } from './hud/page.ts'
import type { TextureRegion } from './hud/textures.ts'
import type { SceneRenderer } from './scene/renderer.ts'

/** Frames without a draw after which a view's texture is freed. */
const MAX_IDLE_FRAMES = 600
/** Length of the scene's fade-in, ms. */
const FADE_IN_TIME = 500
/** Name of the texture that is shown beside the page. */
const WIDE = 'wide'

/** A 3D view's render target, shared by three.js and PixiJS. */
interface ViewTexture {
  target: WebGLRenderTarget
  source: ExternalSource
  region: TextureRegion
  detector: ChangeDetector
  /** True when a sprite was missing at the last draw. */
  incomplete: boolean
  /** Frames since the view was last active. */
  idleFrames: number
  /** Opacity of the fade overlay at the last draw. */
  fade: number
}

/** A texture of one dark pixel. */
function placeholder(): TextureRegion {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 1
  const g = softwareContext(canvas)
  g.fillStyle = '#140e0b'
  g.fillRect(0, 0, 1, 1)
  const texture = new Texture({ source: new ImageSource({ resource: canvas }) })
  return { texture, w: PAGE_W, h: PAGE_W, part: [0, 0, 1, 1], at: [0, 0, 1, 1] }
}

/** Draws 3D views into textures that the interface shows without a copy. */
export class ViewTextures {
  readonly #three: WebGLRenderer
  readonly #pixi: PixiRenderer
  readonly #page: PagePainter
  /** Textures by their published names, so that each new scene takes over those of the last one. */
  readonly #entries = new Map<string | number, ViewTexture>()

  /** Shown for every view until the shader warm-up is done. */
  #placeholder: TextureRegion | null = null
  #fadeStart = Number.NEGATIVE_INFINITY
  /** True when the fade-in had ended at the last draw. */
  fadedIn = false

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

  #open(w: number, h: number): ViewTexture {
    const target = new WebGLRenderTarget(w, h, {
      samples: 4,
      generateMipmaps: false,
      colorSpace: NoColorSpace,
    })
    const resource = this.#glTexture(target)
    this.#pixi.resetState()
    const source = new ExternalSource({ resource, renderer: this.#pixi, width: w, height: h })
    const region: TextureRegion = {
      texture: new Texture({ source }),
      w: PAGE_W,
      h: (PAGE_W * h) / w,
      part: [0, 0, 1, 1],
      at: [0, 0, 1, 1],
    }
    return {
      target,
      source,
      region,
      detector: new ChangeDetector(),
      incomplete: false,
      idleFrames: 0,
      fade: 0,
    }
  }

  #rebind(entry: ViewTexture): void {
    const { target, source } = entry
    const texture = this.#glTexture(target)
    this.#pixi.resetState()
    source.updateGPUTexture(texture, target.width, target.height)
    entry.detector.invalidate()
  }

  /** Shows the dark placeholder for the view, and restarts the fade-in. */
  showPlaceholder(view: ViewPicture): void {
    this.#placeholder ??= placeholder()
    this.#page.bind(view.target, this.#placeholder, view.publish)
    this.#fadeStart = Number.POSITIVE_INFINITY
  }

  /** Draws the view if it has changed, and adds its targets to `changed`. `scale`: pixels per page unit. */
  draw(sceneRenderer: SceneRenderer, view: ViewPicture, scale: number, changed: Changes): void {
    const size = this.#page.sizeOf(view.target, view.publish)
    if (!size) return
    const fit = Math.min(1, view.maxW / (size[0] * scale) || 1, view.maxH / (size[1] * scale) || 1)
    const w = Math.max(1, Math.round(size[0] * scale * fit))
    const h = Math.max(1, Math.round(size[1] * scale * fit))
    const entry = this.#entry(view.publish ?? view.key, w, h)
    if (!this.#render(sceneRenderer, view, entry)) return
    if (view.target) changed.add(view.target)
    if (view.publish) changed.add(view.publish)
    this.#page.bind(view.target, entry.region, view.publish)
  }

  /** Draws what lies beside a view whose picture takes `share` of the width; null when that has not changed. */
  drawWide(
    sceneRenderer: SceneRenderer,
    view: ViewPicture,
    [w, h]: readonly [number, number],
    share: number,
  ) {
    const entry = this.#entry(WIDE, w, h)
    return this.#render(sceneRenderer, view, entry, share) ? entry.region.texture : null
  }

  #entry(name: string | number, w: number, h: number): ViewTexture {
    let entry = this.#entries.get(name)
    if (!entry) {
      entry = this.#open(w, h)
      this.#entries.set(name, entry)
    } else if (entry.target.width !== w || entry.target.height !== h) {
      entry.target.setSize(w, h)
      this.#rebind(entry)
    }
    entry.idleFrames = 0
    return entry
  }

  /** Draws the view into its texture; false when that is up to date. */
  #render(sceneRenderer: SceneRenderer, view: ViewPicture, entry: ViewTexture, share = 1): boolean {
    this.#fadeStart = Math.min(this.#fadeStart, performance.now())
    const fade = Math.max(0, 1 - (performance.now() - this.#fadeStart) / FADE_IN_TIME)
    this.fadedIn = fade === 0
    // Backdrop 1 is animated, so it is redrawn in every frame.
    if (!entry.detector.changed(view, 'target') && view.backdrop !== 1 && fade === entry.fade) return false
    entry.fade = fade
    this.#three.resetState()
    sceneRenderer.draw(view, entry.target, fade, share)
    entry.incomplete = sceneRenderer.incomplete
    if (sceneRenderer.isLoadingBackdrop) entry.detector.invalidate()
    return true
  }

  /** Frees idle views that nothing shows: the menus' during a game, and the other way round. */
  releaseIdle(): void {
    for (const [name, entry] of this.#entries) {
      if (++entry.idleFrames < MAX_IDLE_FRAMES || !this.#page.release(entry.region)) continue
      this.#entries.delete(name)
      entry.region.texture.destroy(true)
      entry.target.dispose()
    }
  }

  /** Recreates all textures after a context loss. */
  restore(): void {
    for (const entry of this.#entries.values()) this.#rebind(entry)
  }
  /** Invalidates the views that were missing a sprite. */
  onAssetLoaded(): void {
    for (const entry of this.#entries.values()) if (entry.incomplete) entry.detector.invalidate()
  }

  free(): void {
    for (const { target, region } of this.#entries.values()) {
      region.texture.destroy(true)
      target.dispose()
    }
  }
}
