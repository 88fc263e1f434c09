import { GlLimitsSystem, WebGLRenderer as PixiRenderer } from 'pixi.js'
import { LinearSRGBColorSpace, WebGLRenderer } from 'three'
import type { HudPicture } from '../hud/types.ts'
import type { ViewPicture } from '../scene/types.ts'
import type { Files } from './files.ts'
import { Films } from './hud/films.ts'
import type { Changes } from './hud/items.ts'
import { PAGE_W, PagePainter } from './hud/page.ts'
import { Stage } from './scene/stage.ts'
import { Screens } from './screens.ts'
import { openSurfaces } from './surfaces.ts'
import { Work } from './work.ts'

interface PainterOptions {
  files: Files
  /** Settles when the browser knows the game's fonts. */
  typefaces: Promise<void>
  /** Where a film of the game is fetched; none for what cannot be. */
  urlOf(address: string): string | null
  /** The interface does not wait for the table, which comes out of the dark when the graphics card knows it. */
  gently: boolean
  report(error: unknown, where: string): void
}

export interface Painter {
  /** Device pixels of the page, which the canvas fills. */
  resize(w: number, h: number): void
  /** Lets the graphics card learn some more things that the views show. Until it knows them all they lie in the dark. */
  learn(views: readonly ViewPicture[]): void
  /** The interface was last drawn without pictures that are on their way. */
  lacks(): boolean
  /** From now on `isIdle` tells whether the graphics card has done all that it was given so far. */
  watch(): void
  isIdle(): boolean
  /** Draws when anything has changed since the last time; true when it did. */
  draw(hud: HudPicture, views: readonly ViewPicture[]): boolean

  picture(address: string, done: (ok: boolean, w: number, h: number) => void): void
  /** A mesh or a sheet. Sounds count as there: others play them. */
  part(address: string, done: (ok: boolean) => void): void
  video(key: number, address: string, done: (ok: boolean, frames: number) => void): void
  /** `tell` is called when a clip has come to its end. */
  onVideoEnded(tell: (key: number) => void): void
  free(): void
}

/** Device pixels to a CSS pixel from which on edges look smooth by themselves. */
const FINE = 3
/** Pixels to a page unit beyond which no eye sees more. */
const FINEST = 2
/** The scene has no more device pixels than this to a CSS pixel; letters have all that there are. */
const FINEST_SCENE = 2

/** Things that the graphics card learns between two pictures of the interface. */
const LESSONS = 3
/** Textures that one call draws from. Shaders for more take graphics cards long to learn. */
const TEXTURES = 4

class FewTextures extends GlLimitsSystem {
  override contextChange() {
    super.contextChange()
    this.maxBatchableTextures = Math.min(this.maxBatchableTextures, TEXTURES)
  }
}
class Interface extends PixiRenderer {
  constructor() {
    super()
    const systems = this.config.systems.map(one =>
      one.name === 'limits' ? { ...one, value: FewTextures as typeof one.value } : one,
    )
    this.config = { ...this.config, systems }
  }
}

/** Draws the 3D views and the interface on one canvas with one WebGL context. */
export async function createPainter(canvas: HTMLCanvasElement, options: PainterOptions): Promise<Painter> {
  const { report, files, typefaces, gently } = options
  const context = canvas.getContext('webgl2', {
    alpha: false,
    // The finest screens need none, and it would take 90 MB there. The 3D scene has its own.
    antialias: devicePixelRatio < FINE,
    depth: true,
    stencil: true,
    powerPreference: 'high-performance',
  })
  if (!context) throw new Error('this browser has no WebGL 2')
  const surfaces = openSurfaces(files, typefaces)

  // three.js comes first and owns the context; PixiJS is its guest.
  const three = new WebGLRenderer({ canvas, context })
  three.outputColorSpace = LinearSRGBColorSpace
  three.autoClear = false
  // Looking for them means waiting for the graphics card.
  three.debug.checkShaderErrors = import.meta.env.DEV
  const pixi = new Interface()
  let [w, h] = [canvas.width, canvas.height]
  await pixi.init({ canvas, context, width: w, height: h, skipExtensionImports: true })

  const films = new Films()
  const page = new PagePainter(pixi, files, films)
  const screens = new Screens(three, pixi, page)
  const onArrived = () => {
    page.arrived()
    screens.arrived()
  }
  files.onArrived = onArrived
  typefaces.then(onArrived)
  document.fonts.addEventListener('loadingdone', onArrived)
  page.resize(w, h, w / PAGE_W)
  let lost = false
  const work = new Work(context)
  let learned = !gently
  /** The table has been seen in full light. Until then views that have come to rest are drawn all the same. */
  let seen = false
  let awake: readonly ViewPicture[] = []
  const wanted = (views: readonly ViewPicture[]) => {
    if (seen) return views
    if (views.length > 0) awake = [...views]
    return awake
  }
  /** The 3D scene comes when its surfaces are there; the interface does not wait for it. */
  let stage: Stage | null = null
  const staged = surfaces.then(
    found => {
      stage = new Stage(three, found, files, report)
      return stage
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
  }
  const onRestored = () => {
    lost = false
    screens.restore()
    page.resize(w, h, w / PAGE_W)
  }
  canvas.addEventListener('webglcontextlost', onLost)
  canvas.addEventListener('webglcontextrestored', onRestored)

  return {
    resize(width, height) {
      const fine = Math.min(1, (FINEST * PAGE_W) / width)
      w = Math.round(width * fine)
      h = Math.round(height * fine)
      if (canvas.width === w && canvas.height === h) return
      canvas.width = w
      canvas.height = h
      page.resize(w, h, w / PAGE_W)
    },
    learn(views) {
      const view = wanted(views).find(({ meshes }) => meshes.length > 0)
      if (learned || !stage || !view || !work.done) return
      three.resetState()
      for (let i = 0; i < LESSONS && !learned; i++) learned = !stage.learn(view)
      work.given()
    },
    lacks: () => page.waits && (files.busy || document.fonts.status === 'loading'),
    watch: () => work.given(),
    isIdle: () => work.done,
    draw(hud, views) {
      if (lost) return false
      let news = page.update(hud)
      const changed: Changes = new Set()
      const scale = (w / PAGE_W) * Math.min(1, FINEST_SCENE / devicePixelRatio)
      for (const view of wanted(views)) {
        if (stage && learned) screens.draw(stage, view, scale, changed)
        else if (gently) screens.hide(view)
      }
      screens.tidy()
      if (changed.size > 0 || page.fresh) news = true
      if (!news) return false
      pixi.resetState()
      page.render(changed, seen || awake.length === 0)
      seen ||= screens.isDay
      return true
    },
    picture(address, done) {
      files.load(address).then(got => (got ? done(true, got.w, got.h) : done(false, 0, 0)))
    },
    part(address, done) {
      if (address.endsWith('.x3d')) {
        staged.then(there => there?.prepare(address) ?? false).then(done, () => done(false))
      } else if (address.endsWith('.spl')) files.load(address).then(got => done(got !== null))
      else done(true)
    },
    video(key, address, done) {
      const url = options.urlOf(address)
      if (url) films.open(key, url, done)
      else done(false, 0)
    },
    onVideoEnded(tell) {
      films.onEnded = tell
    },
    free() {
      document.fonts.removeEventListener('loadingdone', onArrived)
      canvas.removeEventListener('webglcontextlost', onLost)
      canvas.removeEventListener('webglcontextrestored', onRestored)
      films.free()
      page.free()
      screens.free()
      files.free()
      three.dispose()
    },
  }
}
