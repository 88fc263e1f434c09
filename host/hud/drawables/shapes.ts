/*
 * Draws boxes, animated sprites, stacks of drawables and textured ribbons. Boxes only turn their
 * description into a picture, while sprites and ribbons also take steps on the world's clock and
 * ask for a redraw when something visible has moved. A stack draws nothing of its own: it gives
 * its layers their item and rectangles, passes settings on to them and joins their pictures. A
 * sprite gets its loading from the image class and starts its animation when a picture is shown.
 */
import { HudDrawable } from '../drawable.ts'
import { normalizePath } from '../pictures.ts'
import type {
  BoxDesc,
  Color,
  DrawableDesc,
  DrawablePicture,
  LayeredDesc,
  PathDesc,
  Size,
  SpriteDesc,
} from '../types.ts'
import type { World } from '../world.ts'
import { ImageDrawable } from './picture.ts'

/** "box": a plain rectangle, whose corners can be round. */
export class BoxDrawable extends HudDrawable {
  readonly #radius: number
  /** Round corners, as a sum: 1 top left, 2 top right, 4 bottom left, 8 bottom right. */
  readonly #corners: number
  readonly #edge: number
  readonly #edgeColor: Color

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const { coner = 0, coner_msk = 0, edge_w = 0, edge_color = [0, 0, 0, 1] } = desc as BoxDesc
    this.#radius = coner
    // No mask means all four corners, and bits above 8 are dropped. A mask of 5 rounds the two
    // left corners, 1 + 4.
    this.#corners = coner_msk === 0 ? 15 : coner_msk & 15
    this.#edge = edge_w
    this.#edgeColor = edge_color
  }

  protected draw(): readonly DrawablePicture[] {
    return [
      {
        kind: 'box',
        rect: this.rect(),
        tint: this.tint,
        shader: this.shader,
        blend: this.blend,
        radius: this.#radius,
        corners: this.#corners,
        edge: this.#edge,
        edgeColor: this.#edgeColor,
      },
    ]
  }
}

/** "sprite": an animated picture. */
export class SpriteDrawable extends ImageDrawable {
  readonly #speed: number | undefined
  readonly #loops: boolean
  /**
   * Position in the animation, counted in frames. The fraction is kept, so speeds below 1 work.
   */
  #at = 0

  constructor(world: World, desc: DrawableDesc) {
    const { sprite, frame_speed, loop } = desc as SpriteDesc
    // The base class looks for the name under image, so the sprite's name is handed over there.
    super(world, { ...desc, image: sprite } as DrawableDesc)
    this.#speed = frame_speed
    // Loops unless the description says otherwise.
    this.#loops = loop === undefined || !!loop
  }

  /**
   * Follows the shown picture: only one with several frames and a speed above 0 needs the clock.
   */
  #run() {
    const { clock } = this.world
    if (this.#rate > 0) {
      if (!clock.runs(this)) clock.start(this)
    } else clock.stop(this)
  }
  /**
   * Null while nothing is shown and for a picture from a file, which has no frames.
   */
  get #frames() {
    const { sheet, sprite } = this.source
    return sheet ? this.world.ports.measures.sprite(sheet, sprite!) : null
  }
  get #rate() {
    // A speed in the description goes before the one stored with the sprite.
    const frames = this.#frames
    return frames && frames.frames > 1 ? (this.#speed ?? frames.speed) : 0
  }
  step() {
    const frames = this.#frames
    if (!frames) return
    const before = Math.floor(this.#at)
    this.#at += this.#speed ?? frames.speed
    if (this.#at >= frames.frames) {
      // The remainder keeps the pace even: with 4 frames, 3.5 + 1 goes on at 0.5 instead of 0.
      if (this.#loops) this.#at %= frames.frames
      else {
        // Rests on the last frame and leaves the clock, as nothing will move until another picture
        // is shown.
        this.#at = frames.frames - 1
        this.world.clock.stop(this)
      }
    }
    // At speed 0.25 only every fourth step reaches a new frame, so the others need no redraw.
    if (Math.floor(this.#at) !== before) this.changed()
  }

  protected override shows() {
    // Another picture begins at its first frame, and may have fewer frames than the old position.
    this.#at = 0
    this.#run()
  }
  protected override draw(): readonly DrawablePicture[] {
    const [picture] = super.draw()
    if (picture.kind !== 'image' || !picture.source.sheet) return [picture]
    return [{ ...picture, source: { ...picture.source, frame: Math.floor(this.#at) } }]
  }
}

/** "smart": several drawables over each other, back to front, each in its own rectangle. */
export class LayeredDrawable extends HudDrawable {
  readonly #layers: { drawable: HudDrawable; x: Size; y: Size; w: Size; h: Size }[] = []

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    for (const layer of (desc as LayeredDesc).layers ?? []) {
      const drawable = layer && world.createDrawable(layer)
      // Gaps in the list and layers for which no drawable is created are left out.
      if (!drawable) continue
      drawable.outer = this
      // A layer without its own measures covers the whole item.
      const { smtx = 0, smty = 0, smtw = 'FW', smth = 'FH' } = layer
      this.#layers.push({ drawable, x: smtx, y: smty, w: smtw, h: smth })
    }
  }

  override layers() {
    return this.#layers.map(layer => layer.drawable)
  }
  override attach() {
    for (const { drawable } of this.#layers) {
      // The item has to be set before attaching, because a picture then makes its first request.
      drawable.item = this.item
      drawable.attach()
    }
  }
  /** Natural size of the first layer that has one. */
  override natural(w?: number): readonly [number, number] {
    for (const { drawable } of this.#layers) {
      const size = drawable.natural(w)
      // Only the width decides; a layer that has none, such as a picture of unknown size, is
      // passed over.
      if (size[0] > 0) return size
    }
    return [0, 0]
  }
  protected override placed() {
    // Rules are worked out from the size of the whole stack, and the results are offsets from its
    // corner. At a width of 200, FW-20 gives 180.
    const length = (size: Size) =>
      typeof size === 'number' ? size : this.world.sizeRule(size, this.id || this.type)(this.w, this.h)
    for (const { drawable, x, y, w, h } of this.#layers) {
      drawable.place(this.x + length(x), this.y + length(y), length(w), length(h))
    }
  }
  override setColor(color: Color) {
    super.setColor(color)
    for (const { drawable } of this.#layers) drawable.setColor(color)
  }
  override setShader(name: string) {
    for (const { drawable } of this.#layers) drawable.setShader(name)
  }
  override setFitScale(on: number) {
    for (const { drawable } of this.#layers) drawable.setFitScale(on)
  }
  override tapAt(x: number, y: number) {
    // Goes from front to back, so the topmost layer that takes the tap wins.
    for (const { drawable } of this.#layers.toReversed()) {
      const tap = drawable.tapAt(x, y)
      if (tap) return tap
    }
    return null
  }
  override freed() {
    super.freed()
    // Layers aren't known to the item directly, so they are freed along with the stack.
    for (const { drawable } of this.#layers) drawable.freed()
  }

  protected draw(): readonly DrawablePicture[] {
    return this.#layers.flatMap(({ drawable }) => drawable.pictures(this.flashing))
  }
}

/** "path": a textured ribbon. */
export class PathDrawable extends HudDrawable {
  #url: string
  readonly #points: readonly (readonly number[])[]
  readonly #closed: boolean
  readonly #width: number
  readonly #perUnit: number
  readonly #speed: number
  #flow = 0

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const path = desc as PathDesc
    this.#url = normalizePath(path.tex_url ?? '')
    // The third number of a point isn't used. The fourth is an opacity from 0 to 255, scaled to 0
    // to 1, and counts as full when it is left out.
    this.#points = (path.points ?? []).map(([x, y, , alpha = 255]) => [x, y, alpha / 255])
    this.#closed = !!path.closed
    this.#width = path.line_w ?? 1
    this.#perUnit = path.len_factor ?? 1
    this.#speed = path.u_speed ?? 0
    // A ribbon that doesn't flow takes no steps. The speed can't change later, so this is decided
    // once.
    if (this.#speed !== 0) world.clock.start(this)
  }

  /**
   * Takes effect at once: there is no waiting for the new picture and no OnLoad as with images.
   */
  override setTexURL(address: string) {
    this.#url = normalizePath(address)
    this.changed()
  }
  step() {
    // The texture repeats, so only the fraction counts.
    this.#flow = (this.#flow + this.#speed) % 1
    this.changed()
  }

  protected draw(): readonly DrawablePicture[] {
    // A ribbon needs at least two points to have a length.
    if (!this.#url || this.#points.length < 2) return []
    return [
      {
        kind: 'path',
        rect: this.rect(),
        tint: this.tint,
        shader: this.shader,
        blend: this.blend,
        url: this.#url,
        points: this.#points,
        closed: this.#closed,
        width: this.#width,
        perUnit: this.#perUnit,
        flow: this.#flow,
      },
    ]
  }
}
