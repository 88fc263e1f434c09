/*
 * Turns one drawable of a HUD item into pixi display objects. `make` clears the builder's state
 * and `#draw` picks a method by kind; that method gets its texture, lays out a quad, band or
 * shape, and appends the nodes. On the way the builder notes whether an asset is missing, which
 * render textures are shown and which textures the visual owns. Plain pictures become ordinary
 * meshes, while masked, grey, split-video and path ones go through `CustomMeshes`. A text draws
 * its embedded objects by calling `#draw` again, so their nodes and flags land in the same visual.
 */
import { type Container, Graphics, ImageSource, Mesh, MeshGeometry, Texture } from 'pixi.js'
import type { Color, Drawable, DrawablePicture, Rect, Source } from '../../hud/types.ts'
import type { CustomMeshes, MeshMaterial } from './customMeshes.ts'
import { Patch, WHOLE } from './patch.ts'
import { rasterizeText, type TextBitmap, type TextPicture } from './text.ts'
import type { HudTextures, TextureRegion } from './textures.ts'
import type { Videos } from './videos.ts'

type Of<K extends DrawablePicture['kind']> = Extract<DrawablePicture, { kind: K }>

/** Resources from which visuals are built. */
export interface HudResources {
  textures: HudTextures
  videos: Videos
  customMeshes: CustomMeshes
  /** Picture of the 3D view that is bound to this drawable. */
  view(drawable: Drawable): TextureRegion | null
}

/** The display objects built for one drawable. */
export interface Visual {
  readonly picture: DrawablePicture
  readonly nodes: readonly Container[]
  /** True while an asset is missing or still loading. */
  readonly incomplete: boolean
  /** Names of the render textures that the drawable shows. */
  readonly renderTextures: readonly string[]
  /** Textures that the visual owns and must destroy. */
  readonly own: readonly Texture[]
  /** Pixels per unit at which the text was rasterized; 0 without text. */
  readonly textResolution: number
}

/**
 * Packs a colour into 0xRRGGBB, clamping each channel: [1, 0.5, 0] gives 0xff8000. Alpha is left
 * out and travels separately through `opacity`.
 */
function tint(c: Color) {
  const part = (n: number) => Math.round(Math.min(1, Math.max(0, n)) * 255)
  return (part(c[0]) << 16) | (part(c[1]) << 8) | part(c[2])
}
const opacity = (c: Color) => Math.min(1, Math.max(0, c[3] ?? 1))

const isGrey = (shader: string) => shader === 'ImageGray' || shader === 'ImageMskG'

/** Text is rasterized again when it is magnified by more than this. */
const RERASTER_FACTOR = 1.12

/** Destroying a mesh doesn't destroy its geometry and shader. */
export function destroyNode(node: Container): void {
  // Both are read before the node is destroyed, because a destroyed mesh drops its references.
  // Textures stay alive here; those in `own` must be destroyed separately.
  const { geometry, shader } = node instanceof Mesh ? (node as Mesh) : {}
  node.destroy()
  geometry?.destroy(true)
  shader?.destroy()
}

export class VisualBuilder {
  readonly #resources: HudResources
  #nodes: Container[] = []
  #own: Texture[] = []
  #renderTextures: string[] = []
  #incomplete = false
  #textResolution = 0
  #upright = true

  constructor(resources: HudResources) {
    this.#resources = resources
  }

  /** `scale`: device pixels per unit of the item; `upright`: neither turned nor scaled. */
  make(picture: DrawablePicture, add: boolean, scale: number, upright: boolean): Visual {
    this.#upright = upright
    // New arrays, not emptied ones: the visual returned by the previous call still holds the old
    // arrays.
    this.#nodes = []
    this.#own = []
    this.#renderTextures = []
    this.#incomplete = false
    this.#textResolution = 0
    this.#draw(picture, add, scale)
    return {
      picture,
      nodes: this.#nodes,
      own: this.#own,
      renderTextures: this.#renderTextures,
      incomplete: this.#incomplete,
      textResolution: this.#textResolution,
    }
  }

  /** Whether the text is still sharp enough at this scale. */
  static fits(look: Visual, scale: number): boolean {
    // Text rasterized at 2 is kept up to a scale of 2.24. Shrinking it never asks for a new
    // bitmap.
    return look.textResolution === 0 || scale <= look.textResolution * RERASTER_FACTOR
  }

  #draw(picture: DrawablePicture, add: boolean, scale: number): void {
    const { rect } = picture
    // An empty rectangle would show nothing, and `masked` divides by its sides. Text is exempt
    // because its bitmap is measured from its lines, not from `rect`.
    if (picture.kind !== 'text' && (rect.w === 0 || rect.h === 0)) return
    // The list may already hold nodes of an enclosing text, so only those added from here on get
    // this picture's blend mode.
    const before = this.#nodes.length
    switch (picture.kind) {
      case 'image':
        this.#image(picture)
        break
      case 'slices':
        this.#slices(picture)
        break
      case 'box':
        this.#box(picture)
        break
      case 'path':
        this.#path(picture)
        break
      case 'text':
        this.#text(picture, add, scale)
        // Returns instead of breaking: the loop below would also give the text's blend mode to its
        // embedded objects, which set their own.
        return
      case 'value':
        this.#value(picture)
        break
      case 'video':
        this.#video(picture)
    }
    for (const node of this.#nodes.slice(before)) {
      if (add || picture.blend > 0) node.blendMode = 'add'
    }
  }

  #region(source: Source): TextureRegion | null {
    // A source that names nothing is not counted as incomplete, since there is nothing to wait
    // for.
    if (!source.url && !source.sheet) return null
    // Recorded before the lookup, so the visual lists the name even while nothing is published
    // under it.
    if (this.#resources.textures.isRenderTexture(source.url)) this.#renderTextures.push(source.url)
    const region = this.#resources.textures.of(source)
    if (!region) this.#incomplete = true
    return region
  }

  #mesh(patch: Patch, texture: Texture, color: Color): void {
    if (patch.empty) return
    const geometry = new MeshGeometry({
      positions: new Float32Array(patch.positions),
      uvs: new Float32Array(patch.uvs),
      indices: new Uint32Array(patch.indices),
    })
    this.#add(new Mesh({ geometry, texture }), color)
  }
  #add(node: Container, color: Color): void {
    node.tint = tint(color)
    node.alpha = opacity(color)
    this.#nodes.push(node)
  }

  #image(picture: Of<'image'>): void {
    // A bound 3D view wins. The source is then not looked up, so it can't mark the visual
    // incomplete.
    const region = this.#resources.view(picture.drawable) ?? this.#region(picture.source)
    if (!region) return
    const { rect, window, mask: source } = picture
    const grey = isGrey(picture.shader)
    if (!source && !grey) {
      const patch = new Patch()
      patch.window(rect, window, region)
      this.#mesh(patch, region.texture, picture.tint)
      return
    }
    const mask = source ? this.#region(source) : null
    // While its mask is missing, the picture stays hidden rather than showing unmasked.
    if (source && !mask) return
    const meshData = masked(rect, window, region, mask, picture.mask3x3)
    if (meshData.indices.length === 0) return
    const material: MeshMaterial = { texture: region.texture, mask: mask?.texture, grey }
    this.#add(this.#resources.customMeshes.mesh(meshData, material), picture.tint)
  }

  #slices(picture: Of<'slices'>): void {
    const region = this.#region(picture.source)
    if (!region) return
    const patch = new Patch()
    patch.slices(picture.rect, picture.borders, region, picture.inner)
    if (!isGrey(picture.shader)) this.#mesh(patch, region.texture, picture.tint)
    else if (!patch.empty) {
      this.#add(
        this.#resources.customMeshes.mesh(meshDataOf(patch), { texture: region.texture, grey: true }),
        picture.tint,
      )
    }
  }

  #box({ rect, radius, corners, edge, edgeColor, tint: color }: Of<'box'>): void {
    const shape = new Graphics()
    // Shapes with many corners would get a draw call and a shader of their own.
    shape.context.batchMode = 'batch'
    const trace = (inset: number) => {
      // The radius is limited to half the shorter side, then reduced by the inset so that the edge
      // stays parallel to the outer corner. For radius 20 in a 100 by 30 box with an edge of 4,
      // the fill uses 15 and the stroke 13.
      const r = Math.max(0, Math.min(radius, rect.w / 2, rect.h / 2) - inset)
      const [x0, y0] = [rect.x + inset, rect.y + inset]
      const [x1, y1] = [rect.x + rect.w - inset, rect.y + rect.h - inset]
      if (r === 0 || corners === 0) return shape.rect(x0, y0, x1 - x0, y1 - y0)
      if (corners === 15) return shape.roundRect(x0, y0, x1 - x0, y1 - y0, r)
      // Bits of `corners`: 1 top left, 2 top right, 4 bottom left, 8 bottom right. A corner whose
      // bit is unset gets radius 0 and stays sharp.
      const at = (bit: number) => (corners & bit ? r : 0)
      shape.moveTo(x0 + at(1), y0)
      shape.lineTo(x1 - at(2), y0).arcTo(x1, y0, x1, y0 + at(2), at(2))
      shape.lineTo(x1, y1 - at(8)).arcTo(x1, y1, x1 - at(8), y1, at(8))
      shape.lineTo(x0 + at(4), y1).arcTo(x0, y1, x0, y1 - at(4), at(4))
      return shape
        .lineTo(x0, y0 + at(1))
        .arcTo(x0, y0, x0 + at(1), y0, at(1))
        .closePath()
    }
    trace(0).fill({ color: tint(color), alpha: opacity(color) })
    if (edge > 0) {
      // A stroke is centred on its path, so an inset of half its width keeps it inside the
      // rectangle.
      trace(edge / 2).stroke({
        width: edge,
        color: tint(edgeColor),
        alpha: opacity(edgeColor) * opacity(color),
      })
    }
    // Bypasses `#add`: the colours are already in the fill and stroke, and a tint would multiply
    // them again.
    this.#nodes.push(shape)
  }

  #value({ rect, source, ring, share, missing, tint: color }: Of<'value'>): void {
    const region = this.#region(source)
    if (!region) return
    const part = (rest: boolean) => {
      const patch = new Patch()
      if (ring) patch.ring(rect, share, region, rest)
      else {
        // The bar uncovers its texture instead of squeezing it. With share 0.3, x 10 and width
        // 200, the filled part spans 10 to 70 with u from 0 to 0.3, and the rest spans 70 to 210
        // with u from 0.3 to 1.
        const [from, to] = rest ? [share, 1] : [0, share]
        const x = [rect.x + rect.w * from, rect.x + rect.w * to, from, to] as const
        if (to > from) patch.piece(x, [rect.y, rect.y + rect.h, 0, 1], region)
      }
      return patch
    }
    if (missing && opacity(missing) > 0) this.#mesh(part(true), region.texture, missing)
    this.#mesh(part(false), region.texture, color)
  }

  #path(picture: Of<'path'>): void {
    const region = this.#region({ url: picture.url })
    if (!region) return
    // The band's u grows with its length and shifts with `flow`, so it leaves the range 0 to 1.
    // The mode belongs to the source, which other visuals of this image share.
    region.texture.source.addressMode = 'repeat'
    const meshData = ribbon(picture)
    this.#add(this.#resources.customMeshes.mesh(meshData, { texture: region.texture }), picture.tint)
  }

  #video(picture: Of<'video'>): void {
    // This call also applies the playback state and cancels a pending close, so it matters even
    // when it returns null.
    const texture = this.#resources.videos.show(picture)
    if (!texture) {
      this.#incomplete = true
      return
    }
    const area = { w: 1, h: 1, part: WHOLE, at: [0, 0, 1, picture.split ? 0.5 : 1] } as const
    const patch = new Patch()
    patch.window(picture.rect, WHOLE, area)
    if (!picture.split) this.#mesh(patch, texture, picture.tint)
    else {
      // A split video has its picture in the upper half of each frame and its mask in the lower.
      // Odd entries are v, so a picture point at v 0.2 reads its mask at 0.7.
      const masks = patch.uvs.map((n, i) => (i % 2 ? n + 0.5 : n))
      const material: MeshMaterial = { texture, mask: texture, splitAlpha: true }
      this.#add(this.#resources.customMeshes.mesh({ ...meshDataOf(patch), masks }, material), picture.tint)
    }
  }

  #text(picture: TextPicture, add: boolean, scale: number): void {
    const bitmap = rasterizeText(picture, scale)
    if (bitmap) {
      // Stores the requested scale, not `bitmap.scale`, which the size limit may lower. If 4 were
      // wanted and 2 stored, `fits` would reject the text again after every rebuild.
      this.#textResolution = scale
      if (bitmap.incomplete) this.#incomplete = true
      this.#textMesh(picture.rect, bitmap)
      // Must come before the objects are drawn, while the text's mesh is still the last node.
      if (add || picture.blend > 0) this.#nodes.at(-1)!.blendMode = 'add'
    }
    for (const object of picture.objects) {
      const { x, y } = picture.rect
      // Objects are placed relative to the text: one at (20, 5) in a text at (100, 50) is drawn at
      // (120, 55). The copy leaves the picture itself unchanged.
      const rect = { ...object.rect, x: object.rect.x + x, y: object.rect.y + y }
      this.#draw({ ...object, rect }, add, scale)
    }
  }
  #textMesh(rect: Rect, { canvas, x, y, w, h }: TextBitmap): void {
    const source = new ImageSource({ resource: canvas, alphaMode: 'premultiply-alpha-on-upload' })
    const texture = new Texture({ source })
    this.#own.push(texture)
    const patch = new Patch()
    patch.window({ x: rect.x + x, y: rect.y + y, w, h }, WHOLE, { w, h, part: WHOLE, at: WHOLE })
    // White, because the bitmap already contains the text's colours and alpha.
    this.#mesh(patch, texture, [1, 1, 1, 1])
    // Pixel snapping keeps text sharp.
    if (this.#upright) (this.#nodes.at(-1) as Mesh).roundPixels = true
  }
}

const meshDataOf = ({ positions, uvs, indices }: Patch) => ({ positions, uvs, indices })

/** Draws a picture under its mask. The window moves the picture, never the mask. */
function masked(
  rect: Rect,
  window: readonly number[],
  region: TextureRegion,
  mask: TextureRegion | null,
  borders: readonly number[] | undefined,
) {
  const maskPatch = new Patch()
  if (mask && borders) maskPatch.slices(rect, borders, mask)
  else if (mask) maskPatch.window(rect, WHOLE, mask)
  else maskPatch.window(rect, WHOLE, { w: 1, h: 1, part: WHOLE, at: WHOLE })
  const [u, v, w, h] = window
  const { part, at } = region
  // The mask's pieces, cut where the picture ends.
  const all = {
    positions: [] as number[],
    uvs: [] as number[],
    masks: [] as number[],
    indices: [] as number[],
  }
  // Each piece has four corners, eight numbers. The reads below rely on their order: the second
  // corner shares the first one's y, and the third has the opposite y.
  for (let i = 0; i < maskPatch.positions.length; i += 8) {
    const [x0, y0, x1, , , y1] = maskPatch.positions.slice(i, i + 6)
    const [m0, n0, m1, , , n1] = maskPatch.uvs.slice(i, i + 6)
    // Converts a point of the rectangle to picture coordinates. With a window starting at 0.25 and
    // 0.5 wide, the middle of the rectangle maps to 0.5.
    const share = (x: number, y: number) => [u + ((x - rect.x) / rect.w) * w, v + ((y - rect.y) / rect.h) * h]
    const [u0, v0] = share(x0, y0)
    const [u1, v1] = share(x1, y1)
    const piece = new Patch()
    // Interpolates the mask's UVs over the clipped quad.
    piece.piece([x0, x1, u0, u1], [y0, y1, v0, v1], { w: 1, h: 1, part, at: part })
    // Vertices collected so far; the piece's own indices start at 0 and are shifted by this.
    const base = all.positions.length / 2
    for (let k = 0; k < piece.positions.length; k += 2) {
      const [x, y] = [piece.positions[k], piece.positions[k + 1]]
      const [s, t] = [piece.uvs[k], piece.uvs[k + 1]]
      all.positions.push(x, y)
      // Converts from the picture's `part` to the texture's `at`. For a part of 0.2 to 0.8 stored
      // at 0 to 0.5, s = 0.5 becomes 0.25.
      all.uvs.push(
        at[0] + ((s - part[0]) / (part[2] - part[0])) * (at[2] - at[0]),
        at[1] + ((t - part[1]) / (part[3] - part[1])) * (at[3] - at[1]),
      )
      // A clipped piece keeps the matching share of the mask: cut at half its width, a piece with
      // mask u from 0 to 0.4 ends at 0.2.
      all.masks.push(m0 + ((x - x0) / (x1 - x0)) * (m1 - m0), n0 + ((y - y0) / (y1 - y0)) * (n1 - n0))
    }
    all.indices.push(...piece.indices.map(k => k + base))
  }
  return all
}

/** A textured band along the points; alpha changes evenly from one point to the next. */
function ribbon({ rect, points, closed, width, perUnit, flow }: Of<'path'>) {
  // The first point is repeated, not reused, because the closing vertices need a u of their own at
  // the full length.
  const list = closed ? [...points, points[0]] : points
  const meshData = {
    positions: [] as number[],
    uvs: [] as number[],
    colours: [] as number[],
    indices: [] as number[],
  }
  let distance = 0
  list.forEach(([x, y, alpha], i) => {
    // In a closed list the last entry copies the first, so the neighbour before the start is the
    // last but one. An open end uses itself, and thus takes the direction of its only segment.
    const before = list[i - 1] ?? (closed ? list[list.length - 2] : list[i])
    const after = list[i + 1] ?? (closed ? list[1] : list[i])
    const [dx, dy] = [after[0] - before[0], after[1] - before[1]]
    // Coinciding neighbours give length 0; dividing by 1 then yields a zero normal instead of NaN.
    const length = Math.hypot(dx, dy) || 1
    if (i > 0) distance += Math.hypot(x - list[i - 1][0], y - list[i - 1][1])
    const [nx, ny] = [(-dy / length) * (width / 2), (dx / length) * (width / 2)]
    const u = distance * perUnit - flow
    meshData.positions.push(rect.x + x - nx, rect.y + y - ny, rect.x + x + nx, rect.y + y + ny)
    meshData.uvs.push(u, 0, u, 1)
    // Four equal channels for each of the two vertices, so colour and opacity fade together.
    meshData.colours.push(alpha, alpha, alpha, alpha, alpha, alpha, alpha, alpha)
    if (i > 0) {
      const k = i * 2
      // Two triangles join this pair of vertices to the previous one: for i = 1 they are 0, 1, 2
      // and 2, 1, 3.
      meshData.indices.push(k - 2, k - 1, k, k, k - 1, k + 1)
    }
  })
  return meshData
}
