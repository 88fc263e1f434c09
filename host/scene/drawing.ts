/*
 * Collects what is to be drawn into lists of reusable records, so that a steady picture needs no
 * new objects. A frame runs in the order `clear`, any number of `next` calls, then `close`; before
 * `close` a list may still end in records of the frame before. Records come back with their old
 * values, so whoever takes one must set each field it relies on.
 */
import type {
  BonePicture,
  FlatPicture,
  MeshPicture,
  ParticlePicture3D,
  ShadowPicture,
  StripPicture,
} from './types.ts'
import { set, vec3, vec4 } from './vectors.ts'

/** Object pool, reused in every frame; `list` holds this frame's records. */
export class Pool<T> {
  readonly list: T[] = []
  readonly #all: T[] = []
  readonly #make: () => T
  #count = 0

  constructor(make: () => T) {
    this.#make = make
  }
  clear() {
    this.#count = 0
  }
  next(): T {
    // The pool grows only when all records are in use. After a frame with three records, a frame
    // with two overwrites entries 0 and 1, `close` cuts the list to 2, and the third record waits
    // in `#all`.
    if (this.#count === this.#all.length) this.#all.push(this.#make())
    const one = this.#all[this.#count]
    this.list[this.#count++] = one
    return one
  }
  /** Trims `list` to this frame's records. */
  close() {
    if (this.list.length !== this.#count) this.list.length = this.#count
  }
}

/** Draw lists for all views with the same `code`. */
export class Drawing {
  /** The frame for which the lists were made. */
  stamp = 0
  /** Scratch vectors for the line that is drawn. */
  readonly from = vec3()
  readonly to = vec3()
  readonly direction = vec3()
  readonly turn = vec4(0, 0, 0, 1)
  readonly meshes = new Pool<MeshPicture>(() => ({
    key: 0,
    file: '',
    pos: vec3(),
    rot: vec4(),
    scale: vec3(),
    tint: vec4(),
    bones: [],
  }))
  readonly bones = new Pool<BonePicture>(() => ({
    id: 0,
    hidden: false,
    scale: vec3(),
    turn: vec3(),
    offset: vec3(),
  }))
  readonly flats = new Pool<FlatPicture>(() => ({
    spl: '',
    sprite: '',
    pos: vec3(),
    scale: 1,
    tint: vec4(),
  }))
  readonly shadows = new Pool<ShadowPicture>(() => ({ file: '', pos: vec3(), alpha: 1 }))
  readonly strips = new Pool<StripPicture>(() => ({
    from: vec3(),
    to: vec3(),
    width: 0,
    c1: vec4(),
    c2: vec4(),
    spl: '',
    sprite: '',
    frame: 0,
    loop: true,
    blend: 0,
    depth: true,
  }))
  readonly particles = new Pool<ParticlePicture3D>(() => ({
    pos: vec3(),
    size: 0,
    aspect: 1,
    turn: 0,
    spl: '',
    sprite: '',
    tint: vec4(),
    blend: 0,
    flat: false,
    depth: true,
  }))
  /**
   * Field initialisers run in order, so this must stay below the pools. A pool left out here would
   * never be cleared or trimmed.
   */
  readonly #pools = [this.meshes, this.bones, this.flats, this.shadows, this.strips, this.particles]

  clear() {
    for (let i = 0; i < this.#pools.length; i++) this.#pools[i].clear()
  }
  close() {
    for (let i = 0; i < this.#pools.length; i++) this.#pools[i].close()
  }

  mesh(key: number, file: string): MeshPicture {
    const mesh = this.meshes.next()
    mesh.key = key
    mesh.file = file
    // Only bones and scale are reset here; position, rotation and tint are still those of an
    // earlier use.
    mesh.bones.length = 0
    set(mesh.scale, 1, 1, 1)
    return mesh
  }
}
