import type { Color, Flag, Vec } from './drawable.ts'
import type { Item } from './item.ts'

export interface AnimationDesc {
  /** One of "std", "tmfx", "flash", "link" and "size". */
  type: string
  id?: string
  play_mode?: number
  ani_time?: number
  ani_mode?: number
  ani_spring?: number
  ani_gap?: number
  pos_mode?: number
  fade_pos?: Vec
  fade_scale?: number | Vec
  fade_alpha?: number
  tgt_pos?: Vec
  tgt_scale?: number | Vec
  tgt_alpha?: number
  mode?: number | string
  value?: Vec
  color?: Color
  speed?: number
  play?: Flag
  spring?: number
  OnAniDone?(this: Animation): void
  OnFadeDone?(this: Animation, show: 0 | 1): void
}

/** Operations of all kinds of animations. Those that a kind lacks do nothing. */
export interface Animation {
  readonly type: string
  readonly id?: string
  readonly owner: Item | null
  setPause(ticks: number): void
  /** Runs `count` times in all, or with -1 without end. `every` is the number of ticks from start to start. */
  setRepeat(count: number, every: number): void
  stop(): void
  hold(): void
  release(): void
  alloc(): void
  OnAniDone?(): void
  OnFadeDone?(show: 0 | 1): void

  fadeIn(time?: number, curve?: number): void
  fadeOut(time?: number, curve?: number): void
  playFadeIn(): void
  playFadeOut(): void
  setFadeInPos(pos: Vec): void
  setFadeOutPos(pos: Vec): void
  setFadePos(offset: Vec): void
  /** 0 no, 1 in, 2 out */
  isFading(): 0 | 1 | 2

  startAniEx(
    target: Vec | null | undefined,
    scale: number | Vec,
    alpha: number,
    time?: number,
    curve?: number,
  ): void
  setAniSpring(spring: number): void
  startPlay(): void
  setAniTgtPos(pos: Vec): void

  /** Arguments for "tmfx": (kind, value, ticks); for "flash": (0, colour, speed); for "link": (target, offset). */
  startAni(kind: number, value: Vec, ticks?: number): void
  startAni(target: Item | object, offset?: Vec): void
  setCurValue(value: Vec): void
  getCurValue(): number[]
  setFilter(filter: number | string): void
  setMinLimit(channel: 0, value: Vec): void
  setMaxLimit(channel: 0, value: Vec): void
  startFlash(color: Color): void

  /** Lets a link follow a point of the 3D scene, shown by this camera on a w by h picture. */
  setCamera(camera: SceneCamera | null, w?: number, h?: number, offset?: Vec): void
  setSpring(share: number): void
  setMinPos(pos: Vec): void
  setMaxPos(pos: Vec): void

  startSize(w: number, h: number, time: number, curve?: number): void
}

/**
 * The part of a scene camera that links need. `space2Screen` replaces the point by its place in fractions of the
 * picture.
 */
export interface SceneCamera {
  space2Screen(point: number[]): number
}
