/*
 * Loads and shows pictures for images and nine-slice frames. A setter turns its arguments into a
 * source and asks the picture store for its address; the answer comes either at once or later
 * through arrived, and both ways show the source and report OnLoad with 1 or 0. Only the last
 * request counts, and until it is settled the previous source is still drawn. Subclasses read the
 * source and window when they draw and can react to a new picture in the shows method.
 */
import { HudDrawable } from '../drawable.ts'
import { normalizePath, type PictureWaiter } from '../pictures.ts'
import type {
  Animation,
  DrawableDesc,
  DrawablePicture,
  InnerSliceDesc,
  PictureSource,
  Rect,
  Size,
  Source,
} from '../types.ts'
import type { World } from '../world.ts'

/**
 * Part of the picture to draw: left, top, width and height, as shares of the whole.
 */
type Window = readonly [number, number, number, number]
const WHOLE: Window = [0, 0, 1, 1]
/**
 * Means no picture and is compared by identity, so another empty object would be taken for a
 * picture.
 */
const EMPTY: Source = {}

/** A drawable with a picture. The old picture stays until the new one has loaded. */
export abstract class PictureDrawable extends HudDrawable implements PictureWaiter {
  protected source: Source = EMPTY
  protected window: Window = WHOLE
  /** The description's picture. It is requested once the drawable has its item. */
  #first: PictureSource | null
  /**
   * The request that is still loading, or null. Replacing or clearing it is how an older request
   * is called off.
   */
  #wanted: { source: Source; address: string } | null = null

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const from = desc as PictureSource
    const { tex_u = 0, tex_v = 0, tex_uw = 1, tex_vh = 1 } = from
    this.window = [tex_u, tex_v, tex_uw, tex_vh]
    this.#first = from
  }
  override attach() {
    const from = this.#first
    // Cleared first, so attaching again doesn't bring the description's picture back over a later
    // one.
    this.#first = null
    if (from?.tex_url) this.setTexURL(from.tex_url)
    else if (from?.spl) this.setSplImage(from.spl, from.image ?? '')
  }

  override setSplImage(sheet: string, name: string) {
    const path = normalizePath(sheet ?? '')
    // The address is that of the sheet, not of the sprite, because the sheet is what gets loaded.
    this.#want(path && name ? { sheet: path, sprite: name } : EMPTY, path)
  }
  override setSprite(name: string) {
    // A sheet that is still loading goes before the one on show, so a sprite named right after
    // setSplImage is looked for in the new sheet. Without any sheet the call does nothing.
    const sheet = this.#wanted?.source.sheet ?? this.source.sheet
    if (sheet) this.setSplImage(sheet, name)
  }
  override setTexURL(address: string) {
    const url = normalizePath(address ?? '')
    this.#want(url ? { url } : EMPTY, url)
  }

  #want(source: Source, address: string) {
    // Sprites are looked up in the measures, which don't depend on the sheet being loaded, so an
    // unknown name fails without a request.
    const isAbsent = source.sheet && !this.world.ports.measures.sprite(source.sheet, source.sprite!)
    if (isAbsent)
      this.world.reportMisuse(`no sprite "${source.sprite}" in ${source.sheet}`, this.id || this.type)
    if (source === EMPTY || isAbsent) {
      // Without this a picture still on its way would later replace the emptiness that was asked
      // for.
      this.#wanted = null
      this.#show(EMPTY)
      this.#notify(0, false)
      return
    }
    const answer = this.world.pictures.want(address, this)
    if (answer === 'coming') {
      this.#wanted = { source, address }
      // With nothing on show, the size comes from the picture that is loading, so the layout can
      // already use it.
      if (this.source === EMPTY) this.resized()
      return
    }
    // A picture that is there at once also calls off an earlier request that is still loading.
    this.#wanted = null
    this.#show(answer === 'there' ? source : EMPTY)
    this.#notify(answer === 'there' ? 1 : 0, false)
  }

  /**
   * Tells whether an address still matters here: as the shown file, or as the request in progress.
   * A dead drawable or one whose item is freed needs none.
   */
  uses(address: string) {
    return (
      !this.deadOut && !this.item?.freed && (this.source.url === address || this.#wanted?.address === address)
    )
  }
  arrived(address: string, ok: boolean) {
    // Ignores results of replaced requests. After b.png and then c.png were asked for, the arrival
    // of b.png finds c.png here and changes nothing.
    if (this.#wanted?.address !== address || this.deadOut) return
    const { source } = this.#wanted
    // Must come before the source is shown: after a failure the natural size would otherwise still
    // be that of the wanted picture.
    this.#wanted = null
    this.#show(ok ? source : EMPTY)
    this.#notify(ok ? 1 : 0, true)
  }
  #show(source: Source) {
    this.source = source
    // Subclasses are told before the size is worked out again, with the new source already in
    // place.
    this.shows()
    this.resized()
  }
  /** Called when another picture is shown. */
  protected shows() {}
  #notify(ok: 0 | 1, now: boolean) {
    this.world.clock.report(this, 'OnLoad', () => this.world.call(this, 'OnLoad', ok), now)
  }

  /** Natural size of the picture that is shown, or without one of the picture that is loading. */
  override natural(): readonly [number, number] {
    const source = this.source === EMPTY && this.#wanted ? this.#wanted.source : this.source
    if (source.url) return this.world.pictures.size(source.url)
    const size = source.sheet ? this.world.ports.measures.sprite(source.sheet, source.sprite!) : null
    return size ? [size.w, size.h] : [0, 0]
  }
  override getTexW() {
    return this.natural()[0]
  }
  override getTexH() {
    return this.natural()[1]
  }
  override setTexUVWH(u: number, v: number, w: number, h: number) {
    this.window = [u, v, w, h]
    this.changed()
  }
  override getTexUVWH() {
    return [...this.window]
  }
  override startUVAni(...run: number[]): Animation {
    const [u1, v1, u2, v2, curve, time, count, every] = run
    // Only the corner of the window moves; its width and height stay as they are at the start of
    // the animation.
    const [, , w, h] = this.window
    return this.world.kinds.animateUv(this, {
      from: [u1, v1, w, h],
      to: [u2, v2, w, h],
      curve,
      time,
      count,
      every,
    })
  }
  override startUVWHAni(to: readonly number[], time: number, curve: number): Animation {
    return this.world.kinds.animateUv(this, { to, curve, time, count: 1, every: 0 })
  }

  protected common() {
    return { rect: this.rect(), tint: this.tint, shader: this.shader, blend: this.blend }
  }
  protected get empty() {
    return this.source === EMPTY
  }
}

/** "image", "mskimg" */
export class ImageDrawable extends PictureDrawable {
  readonly #mask?: Source
  readonly #mask3x3?: readonly number[]

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    // Mask fields are ignored for other types, including sprites, which are built on this class.
    if (desc.type !== 'mskimg') return
    if (desc.msk_url) this.#mask = { url: normalizePath(desc.msk_url) }
    else if (desc.msk_spl) this.#mask = { sheet: normalizePath(desc.msk_spl), sprite: desc.msk_image }
    this.#mask3x3 = desc.msk3x3
  }

  /** Draws the image even without a source, since a 3D view may be bound to this drawable. */
  protected draw(): readonly DrawablePicture[] {
    const picture: DrawablePicture = {
      ...this.common(),
      kind: 'image',
      source: this.source,
      drawable: this,
      window: this.window,
    }
    return [this.#mask ? { ...picture, mask: this.#mask, mask3x3: this.#mask3x3 } : picture]
  }
}

/** "3x3", "inner3x3" */
export class NineSliceDrawable extends PictureDrawable {
  readonly #borders: readonly number[]
  /**
   * Null for a plain "3x3", which has no inner window; the setters below then do nothing.
   */
  #inner: { x: Size; y: Size; w: Size; h: Size } | null = null

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const { size3x3, inner_x, inner_y, inner_w, inner_h } = desc as InnerSliceDesc
    this.#borders = size3x3 ?? [0, 0, 0, 0]
    if (desc.type !== 'inner3x3') return
    // By default the window is centred on the item and has no size.
    this.#inner = { x: inner_x ?? 'FW/2', y: inner_y ?? 'FH/2', w: inner_w ?? 0, h: inner_h ?? 0 }
  }

  override setInnerPos(pos: readonly number[]) {
    if (!this.#inner) return
    this.#inner = { ...this.#inner, x: pos[0], y: pos[1] }
    this.changed()
  }
  override setInnerW(w: number) {
    if (!this.#inner) return
    this.#inner = { ...this.#inner, w }
    this.changed()
  }
  override setInnerH(h: number) {
    if (!this.#inner) return
    this.#inner = { ...this.#inner, h }
    this.changed()
  }

  /**
   * Numbers are taken as they are; rules are worked out from the present size, so FW/2 is 100 at a
   * width of 200.
   */
  #length(size: Size) {
    return typeof size === 'number' ? size : this.world.sizeRule(size, this.id || this.type)(this.w, this.h)
  }
  #innerRect(): Rect | undefined {
    if (!this.#inner) return undefined
    const w = this.#length(this.#inner.w)
    const h = this.#length(this.#inner.h)
    // x and y give the centre, so half the size is taken off: centre 100 and width 20 start at 90.
    return { x: this.#length(this.#inner.x) - w / 2, y: this.#length(this.#inner.y) - h / 2, w, h }
  }

  protected draw(): readonly DrawablePicture[] {
    // Unlike an image, a frame without a picture isn't drawn at all.
    if (this.empty) return []
    const inner = this.#innerRect()
    const picture: DrawablePicture = {
      ...this.common(),
      kind: 'slices',
      source: this.source,
      borders: this.#borders,
      window: this.window,
    }
    return [inner ? { ...picture, inner } : picture]
  }
}
