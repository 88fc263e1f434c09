import { GlLimitsSystem, WebGLRenderer as PixiRenderer } from 'pixi.js'
import { LinearSRGBColorSpace, WebGLRenderer } from 'three'
import type { HudPicture } from '../hud/types.ts'
import type { ViewPicture } from '../scene/types.ts'
import type { Fonts } from './fonts.ts'
import { GpuFence } from './gpuFence.ts'
import type { Changes } from './hud/items.ts'
import { PAGE_W, PagePainter } from './hud/page.ts'
import { Videos } from './hud/videos.ts'
import type { Pictures } from './pictures.ts'
import { SceneRenderer } from './scene/renderer.ts'
import { loadSceneTextures } from './sceneTextures.ts'
import { SpriteEnds } from './spriteEnds.ts'
import { Surround } from './surround.ts'
import { ViewTextures } from './viewTextures.ts'

interface PainterOptions {
  /** Arguments of the first `resize`. */
  size: Readonly<Parameters<Painter['resize']>>
  pictures: Pictures
  fonts: Fonts
  /** With a splash screen the HUD comes first: the 3D scene is built after it, and fades in once warmed up. */
  splashGone?: Promise<void>
  /** Downloads a file. Fails only when there is no such file, however long the network is away. */
  download(address: string): Promise<Response>
  /** Loads code that the build has put into a file with this name, however long the network is away. */
  loadCode: LoadCode
  /** Called with true when a lost graphics context does not come back in time, and with false when it comes back. */
  onGraphicsLost(isLost: boolean): void
  report(error: unknown, where: string): void
}

export type LoadCode = <T>(name: string, get: () => Promise<T>) => Promise<T>

export interface Painter {
  /** Sets the size of the page, and the width of the canvas on either side of it, in device pixels. */
  resize(w: number, h: number, margin: number): void
  /** Runs a few steps of the shader warm-up. Until it is done, views show a dark placeholder. */
  warmUp(views: readonly ViewPicture[]): void
  /** Whether the last HUD frame lacked assets that are still loading. */
  isLoading(): boolean
  /** Whether the page lacks the table, or a picture whose sheet has loaded. */
  lacksPictures(): boolean
  /** Marks the end of the GPU commands issued so far, for `isIdle`. */
  insertFence(): void
  /** Whether the GPU has finished all commands before the last fence. */
  isIdle(): boolean
  /** Draws a frame if anything has changed since the last one. Returns whether it did. */
  draw(hud: HudPicture, views: readonly ViewPicture[]): boolean

  picture(address: string, done: (ok: boolean, w: number, h: number) => void): void
  freePicture(address: string): void
  /** Loads a mesh or a sheet. Sounds succeed at once: the sound service loads them. */
  part(address: string, done: (ok: boolean) => void): void
  video(key: number, address: string, done: (ok: boolean, frames: number) => void): void
  /** Hands over each new picture of a render-to-texture item, until the returned function is called. */
  film(box: object, onPicture: (picture: ImageData) => void): () => void
  /** `tell` is called when a video has played to its end. */
  onVideoEnded(tell: (key: number) => void): void
  free(): void
}

/** Device pixel ratio from which the canvas needs no antialiasing. */
const NO_ANTIALIAS_RATIO = 3
/** Cap on the canvas resolution. */
const MAX_PIXELS_PER_UNIT = 2
/** Cap on the 3D scene's pixel ratio; text keeps the full resolution. */
const MAX_SCENE_PIXEL_RATIO = 2
/** Cap on the resolution of the scene beside the page, pixels. */
const MAX_SURROUND_HEIGHT = 1080

/** Longest wait of a scene for its files, ms. Later ones are drawn as soon as they come. */
const PART_TIMEOUT = 15_000
/** Browsers give a lost graphics context back within this time, or not at all, ms. */
const RESTORE_TIMEOUT = 4000

/** Meshes that are warmed up between two HUD frames. */
const WARM_UPS_PER_FRAME = 3
/** Textures per sprite batch. Shaders for more take long to compile. */
const MAX_BATCH_TEXTURES = 4

class BatchLimits extends GlLimitsSystem {
  override contextChange() {
    super.contextChange()
    this.maxBatchableTextures = Math.min(this.maxBatchableTextures, MAX_BATCH_TEXTURES)
  }
}
class HudRenderer extends PixiRenderer {
  constructor() {
    super()
    const systems = this.config.systems.map(one =>
      one.name === 'limits' ? { ...one, value: BatchLimits as typeof one.value } : one,
    )
    this.config = { ...this.config, systems }
  }
}

/** Converts the size of the page and its margin from screen pixels to canvas pixels, whose number is capped. */
function capped(w: number, h: number, margin: number) {
  const fine = Math.min(1, (MAX_PIXELS_PER_UNIT * PAGE_W) / w)
  return [w, h, margin].map(n => Math.round(n * fine))
}

/**
 * Linux's software renderer, in which anisotropic filtering makes a frame take up to half a minute. WebKit does not
 * name its renderer.
 */
const mayBeLlvmpipe = (gl: WebGL2RenderingContext) =>
  /llvmpipe/.test(gl.getParameter(gl.RENDERER)) ||
  (navigator.vendor.startsWith('Apple') && navigator.userAgent.includes('Linux'))

/** Draws the 3D views and the interface on one canvas with one WebGL context. */
export async function createPainter(canvas: HTMLCanvasElement, options: PainterOptions): Promise<Painter> {
  const { report, pictures, fonts, splashGone } = options
  const fadeIn = !!splashGone
  let [w, h, margin] = capped(...options.size)
  // The canvas gets its size before it has a context. Later, each change makes three.js and PixiJS wait for the GPU.
  canvas.width = w + 2 * margin
  canvas.height = h
  const context = canvas.getContext('webgl2', {
    // In AR the real room shows through.
    alpha: true,
    // High-density screens need no antialiasing, and it would take 90 MB there. The 3D scene has its own.
    antialias: devicePixelRatio < NO_ANTIALIAS_RATIO,
    depth: true,
    stencil: true,
    powerPreference: 'high-performance',
  })
  if (!context) throw new Error('this browser has no WebGL 2')
  const surfaces = loadSceneTextures(pictures, fonts)

  // three.js owns the context; PixiJS shares it.
  const three = new WebGLRenderer({ canvas, context })
  three.outputColorSpace = LinearSRGBColorSpace
  three.autoClear = false
  if (mayBeLlvmpipe(context)) three.capabilities.getMaxAnisotropy = () => 1
  // The check blocks until the shader has compiled.
  three.debug.checkShaderErrors = import.meta.env.DEV
  const pixi = new HudRenderer()
  await pixi.init({ canvas, context, width: canvas.width, height: h, skipExtensionImports: true })

  const videos = new Videos(options.download)
  const page = new PagePainter(pixi, pictures, videos)
  const viewTextures = new ViewTextures(three, pixi, page)
  const surround = page.stage.addChild(new Surround(viewTextures, new SpriteEnds(pictures)))
  const resizePage = () => {
    const scale = w / PAGE_W
    page.resize(w + 2 * margin, h, scale)
    surround.resize(margin / scale, h / scale)
  }
  const onArrived = () => {
    page.onAssetLoaded()
    viewTextures.onAssetLoaded()
    surround.onAssetLoaded()
  }
  pictures.onLoaded = onArrived
  fonts.ready.then(onArrived, () => {})
  document.fonts.addEventListener('loadingdone', onArrived)
  resizePage()
  if (splashGone) {
    pixi.resetState()
    page.warmUp(splashGone)
    context.flush()
  }
  let lost = false
  const fence = new GpuFence(context)
  let warmedUp = !fadeIn
  /** True when the fade-in has ended. Until then, the last views are drawn even if they are no longer active. */
  let fadedIn = false
  let lastViews: readonly ViewPicture[] = []
  const wanted = (views: readonly ViewPicture[]) => {
    if (fadedIn) return views
    if (views.length > 0) lastViews = [...views]
    return lastViews
  }
  /** Null until its textures have loaded. The HUD does not wait for it. */
  let sceneRenderer: SceneRenderer | null = null
  const sceneRendererReady = Promise.all([surfaces, splashGone]).then(
    ([found]) => {
      sceneRenderer = new SceneRenderer(three, found, options)
      return sceneRenderer
    },
    error => {
      report(error, 'surfaces of the table')
      return null
    },
  )

  const onLost = (event: Event) => {
    event.preventDefault()
    if (!lost) report(new Error('the graphics context was lost'), 'painter')
    lost = true
    setTimeout(() => lost && options.onGraphicsLost(true), RESTORE_TIMEOUT)
  }
  const onRestored = () => {
    lost = false
    options.onGraphicsLost(false)
    viewTextures.restore()
    resizePage()
  }
  canvas.addEventListener('webglcontextlost', onLost)
  canvas.addEventListener('webglcontextrestored', onRestored)

  return {
    resize(...size) {
      ;[w, h, margin] = capped(...size)
      if (canvas.width === w + 2 * margin && canvas.height === h) return
      canvas.width = w + 2 * margin
      canvas.height = h
      resizePage()
    },
    warmUp(views) {
      const view = wanted(views).find(({ meshes }) => meshes.length > 0)
      if (warmedUp || !sceneRenderer || !view || !fence.signaled) return
      three.resetState()
      for (let i = 0; i < WARM_UPS_PER_FRAME && !warmedUp; i++) warmedUp = !sceneRenderer.warmUp(view)
      fence.insert()
    },
    isLoading: () => page.incomplete && (pictures.busy || document.fonts.status === 'loading'),
    lacksPictures: () => !sceneRenderer || page.lacksPictures,
    insertFence: () => fence.insert(),
    isIdle: () => fence.signaled,
    draw(hud, views) {
      if (lost) return false
      let dirty = page.update(hud)
      const seeThrough = views.some(view => view.seeThrough)
      const changed: Changes = new Set()
      const scale = (w / PAGE_W) * Math.min(1, MAX_SCENE_PIXEL_RATIO / devicePixelRatio)
      for (const view of wanted(views)) {
        if (sceneRenderer && warmedUp) viewTextures.draw(sceneRenderer, view, scale, changed)
        else if (fadeIn) viewTextures.showPlaceholder(view)
      }
      const wideScale = Math.min(scale, MAX_SURROUND_HEIGHT / ((h * PAGE_W) / w))
      if (surround.update(warmedUp ? sceneRenderer : null, hud, views, wideScale)) dirty = true
      viewTextures.releaseIdle()
      if (changed.size > 0 || page.dirty) dirty = true
      if (!dirty) return false
      pixi.resetState()
      page.render(changed, fadedIn || lastViews.length === 0, seeThrough)
      fadedIn ||= viewTextures.fadedIn
      return true
    },
    film: (box, onPicture) => page.film(box, onPicture),
    picture(address, done) {
      pictures.load(address).then(got => (got ? done(true, got.w, got.h) : done(false, 0, 0)))
    },
    freePicture(address) {
      page.textures.freePicture(address)
    },
    part(address, done) {
      const load = async () => {
        if (address.endsWith('.x3d')) return (await sceneRendererReady)?.prepare(address) ?? false
        return !address.endsWith('.spl') || (await pictures.load(address)) !== null
      }
      const late = new Promise<boolean>(give => setTimeout(give, PART_TIMEOUT, false))
      Promise.race([load(), late]).then(done, () => done(false))
    },
    video: (key, address, done) => videos.open(key, address, done),
    onVideoEnded(tell) {
      videos.onEnded = tell
    },
    free() {
      document.fonts.removeEventListener('loadingdone', onArrived)
      canvas.removeEventListener('webglcontextlost', onLost)
      canvas.removeEventListener('webglcontextrestored', onRestored)
      videos.free()
      page.free()
      viewTextures.free()
      pictures.free()
      three.dispose()
    },
  }
}
