import { four, set, triple } from './space.ts'
import type {
  BonePicture,
  FlatPicture,
  MeshPicture,
  ParticlePicture3D,
  ShadowPicture,
  StripPicture,
} from './types.ts'

/** Records that are used again for every picture; `list` holds those of the present one. */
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
    if (this.#count === this.#all.length) this.#all.push(this.#make())
    const one = this.#all[this.#count]
    this.list[this.#count++] = one
    return one
  }
  /** Drops what the last picture had and this one has not. */
  close() {
    if (this.list.length !== this.#count) this.list.length = this.#count
  }
}

/** Everything that views of one code see. */
export class Drawing {
  /** The picture for which it was made. */
  stamp = 0
  /** Room to work in: ends and direction of the line that is drawn. */
  readonly from = triple()
  readonly to = triple()
  readonly way = triple()
  readonly turn = four(0, 0, 0, 1)
  readonly meshes = new Pool<MeshPicture>(() => ({
    key: 0,
    file: '',
    pos: triple(),
    rot: four(),
    scale: triple(),
    tint: four(),
    bones: [],
  }))
  readonly bones = new Pool<BonePicture>(() => ({
    id: 0,
    hidden: false,
    scale: triple(),
    turn: triple(),
    offset: triple(),
  }))
  readonly flats = new Pool<FlatPicture>(() => ({
    spl: '',
    sprite: '',
    pos: triple(),
    scale: 1,
    tint: four(),
  }))
  readonly shadows = new Pool<ShadowPicture>(() => ({ file: '', pos: triple(), alpha: 1 }))
  readonly strips = new Pool<StripPicture>(() => ({
    from: triple(),
    to: triple(),
    width: 0,
    c1: four(),
    c2: four(),
    spl: '',
    sprite: '',
    frame: 0,
    loop: true,
    blend: 0,
    depth: true,
  }))
  readonly particles = new Pool<ParticlePicture3D>(() => ({
    pos: triple(),
    size: 0,
    aspect: 1,
    turn: 0,
    spl: '',
    sprite: '',
    tint: four(),
    blend: 0,
    flat: false,
    depth: true,
  }))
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
    mesh.bones.length = 0
    set(mesh.scale, 1, 1, 1)
    return mesh
  }
}
