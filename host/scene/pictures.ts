/** What the painter reads of the 3D game after each tick. */
import type { Drawable, TextureBox } from '../hud/types.ts'
import type { V3 } from './records.ts'

/**
 * One view to draw. All records live as long as the scene and change in place; a list holds just what is
 * drawn now. Draw the backdrop, solid meshes, marks, shadows, transparent meshes (alpha below 1), then strips
 * and particles against the depth, at last those without a depth test.
 */
export interface ViewPicture {
  /** Views with the same key are the same view, so poses of two ticks may be blended. */
  key: number
  /**
   * What shows the view: a drawable of the interface, a render-to-texture item, or the layer behind the whole
   * interface. Null: it is only published.
   */
  target: Drawable | TextureBox | 'layer' | null
  /** Address under which other items show the picture, as "PoolView://PoolCam". */
  publish?: string
  maxW: number
  maxH: number
  eye: number[]
  at: number[]
  up: number[]
  /** Field of view across the width, radians. */
  fov: number
  near: number
  far: number
  sun: SunPicture
  /** Fraction of full light that the lamps give at present. */
  lamps: number
  /** AR cover. 1: a surface is sought, no scene; 2: room and scene; 3: a white veil between them. */
  backdrop?: 1 | 2 | 3
  /** AR: the real room lies behind the page, so the view is transparent around the scene. */
  seeThrough: boolean
  /** AR: height of the surface on which the scene rests. */
  surfaceZ: number
  meshes: MeshPicture[]
  flats: FlatPicture[]
  shadows: ShadowPicture[]
  strips: StripPicture[]
  particles: ParticlePicture3D[]
}

export interface SunPicture {
  /** Unit direction towards the light. */
  dit: V3
  ambient: number
  specular: number
}
export interface MeshPicture {
  /** Meshes with the same key are the same object in the next tick. */
  key: number
  file: string
  pos: number[]
  rot: number[]
  scale: number[]
  tint: number[]
  /** Bones whose pose differs from that in the file. */
  bones: BonePicture[]
}
/** Pose of a bone in its own space: scale, then turn about x, y, z (radians), then offset. */
export interface BonePicture {
  id: number
  hidden: boolean
  scale: number[]
  turn: number[]
  offset: number[]
}
/** Picture flat on the cloth, lowest first; its top points to +x, its right side to -y. */
export interface FlatPicture {
  spl: string
  sprite: string
  pos: number[]
  /** Table units that one page unit of the sprite covers. */
  scale: number
  tint: number[]
}
export interface ShadowPicture {
  file: string
  pos: number[]
  alpha: number
}
/** A band that turns its flat side to the camera. */
export interface StripPicture {
  from: number[]
  to: number[]
  width: number
  c1: number[]
  c2: number[]
  /**
   * Sheet and sprite of a picture that repeats along the band in its own proportions. Both are empty for a plain
   * colour.
   */
  spl: string
  sprite: string
  /** Frame of an animated sprite, counted from 0. */
  frame: number
  /** False when the last frame of an animated sprite stays. */
  loop: boolean
  /** 0 normal, 1 additive, 9 screen */
  blend: number
  depth: boolean
}
export interface ParticlePicture3D {
  pos: number[]
  /** Width in table units; the height is `aspect` times that. */
  size: number
  aspect: number
  /** Radians. */
  turn: number
  spl: string
  sprite: string
  tint: number[]
  /** 0 normal, 1 additive, 9 screen */
  blend: number
  /** True when the particle lies on the cloth instead of facing the camera. */
  flat: boolean
  depth: boolean
}
