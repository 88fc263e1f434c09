/**
 * How a recorded game is cut into a video. Times are ticks, cameras stand in table units and degrees, and overlays
 * are placed in fractions of the picture.
 */
import type { Color, Flag, Vec } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { RoundLog } from '../rules/types.ts'

export interface VideoScript {
  clips: ClipVO[]
  /** Address of the music, which is not played. */
  music: string
}

/** The phases of a round, in their order. "Shoot" ends when the cue reaches the ball, "Run" when all balls rest. */
export const PHASES = ['Init', 'Aim', 'Shoot', 'Run'] as const
export type Phase = (typeof PHASES)[number]

export interface ClipVO {
  round: number
  phase: Phase
  /** "Run": physics steps after the stroke at which the clip begins. "Shoot": 0 or more plays the stroke anew. */
  startFrame?: number
  /** Length of the clip; by default it ends with its phase. */
  time?: number
  /** The cameras of the clip. The pictures of several stand side by side. */
  cameras: CamVO[]
  objs?: ObjVO[]
  /** Not used. */
  fadeIn?: number
  screen?: string
}

// --------------------------------------------------------------------------------------------------- cameras

interface Orbit {
  /** The point at which the camera looks. */
  pos: V3
  /** Elevation of the camera above that point. */
  angY: number
  dist: number
}
interface PinPos extends Orbit {
  type: 'PinPos'
  /** Heading from the point to the camera. */
  angZ: number
}
/** A camera that turns the short way round, in `time` or by the fraction `angZSpring` of what is left in each tick. */
export interface PinRot extends Orbit {
  type: 'PinRot'
  angZ1: number
  angZ2: number
  time?: number
  angZSpring?: number
  /** The cue turns with the camera. */
  adjustAim?: Flag
}
/** Moves the cue, and not the camera. */
export interface PullCue {
  type: 'PullCue'
  pullPos: number
  time?: number
  pullSpring?: number
}
/** A camera that circles the table. `rotSpeed` is in radians a tick. */
export interface ShowTable {
  type: 'ShowTable'
  rotSpeed?: number
  angY?: number
}
export interface PocketCam {
  type: 'PocketIn' | 'PocketUp' | 'PocketTop'
  pocket: number
  fov?: number
}
/** "OverRun" looks along the table from above; the others keep the pose that they find. */
interface PlainCam {
  type: 'OverRun' | 'UserAim' | 'CircleBall' | 'Shoot1' | 'Shoot2'
}
export type CamVO = (PinPos | PinRot | PullCue | ShowTable | PocketCam | PlainCam) & {
  /** Number of the last clip's camera from whose pose this one starts, counted from 1. */
  useOldCam?: number
  fadeIn?: number
  /** Jumps to its pose instead of gliding there. */
  sharpIn?: Flag
}

// -------------------------------------------------------------------------------------------------- overlays

/** The faded pose, with `pos` as an offset in page units; `style` is the animation's curve. */
export interface FadeVO {
  pos?: Vec
  scale?: number
  alpha?: number
  time?: number
  style?: number
}
/** Alignment: 0 left or top, 1 centre, 2 right or bottom. */
interface Anchored {
  ah: number
  av: number
}
interface Sized {
  w: number
  h: number
}
export type ObjVO = (
  | (Anchored & { type: 'text'; text: string; size: number; color?: Color })
  | (Anchored & { type: 'image'; tex?: string; spl?: string; image?: string })
  | { type: 'user'; userId: string; size: number }
  | (Sized & { type: 'bage' })
  | (Sized & { type: 'video'; video: string; loop?: Flag; playOnLoad?: Flag })
) & {
  pos: Vec
  /**
   * Time from the clip's start to the fade-in. `time` counts to the fade-out; without it the overlay goes with its
   * clip.
   */
  show?: number
  time?: number
  fadeIn?: FadeVO
  fadeOut?: FadeVO
}

// ----------------------------------------------------------------------------------------------------- check

/** Why these clips cannot be played to their end; "" when they can. */
export function faultOfClips(clips: readonly ClipVO[], rounds: readonly RoundLog[]): string {
  for (const [i, clip] of clips.entries()) {
    const fault = faultOfClip(clip, rounds[clip.round])
    if (fault) return `clip ${i}: ${fault}`
  }
  return clips.length ? '' : 'no clips'
}

function faultOfClip({ round, phase, time = 0, cameras }: ClipVO, log: RoundLog | undefined): string {
  const isStill = phase === 'Init' || phase === 'Aim'
  if (!log) return `round ${round} is not recorded`
  if (!PHASES.includes(phase)) return `"${phase}" is no phase`
  if (!isStill && !log.shoot) return `round ${round} has no stroke`
  if (!Number.isFinite(time) || time < 0 || (isStill && !time)) return 'it would never end'
  if (!cameras.length) return 'no camera'
  const stray = cameras.some(cam => 'pocket' in cam && ![0, 1, 2, 3, 4, 5].includes(cam.pocket))
  return stray ? 'no such pocket' : ''
}
