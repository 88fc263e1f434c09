/**
 * The 3D game as the game's scripts see it, and what the painter reads of it.
 *
 * Placed objects are open. A script that adds members of its own to one says so with a type:
 * `interface Coin extends Placed { coin: 1; coinIdx: number }` and `stage.addActiveObj<Coin>(26, pos, 0)`.
 */

import type { Drawable } from '../hud/types.ts'
import type { ARTracker } from './ar/tracker.ts'
import type { WalkControls } from './ar/walkControls.ts'
import type { ViewPicture } from './pictures.ts'
import type {
  Ani3DRecord,
  Color,
  EffectDef,
  Flag,
  MarkDef,
  MoverRecord,
  ObjDef,
  Quat,
  SceneVO,
  V3,
} from './records.ts'

export type * from './pictures.ts'
export type * from './records.ts'

/** A script's callback. It runs with the object that was handed over beside it as `this`. */
export type Handler<T, A extends unknown[], R = void> = ((this: T, ...args: A) => R) | null | undefined
/** What a touch handler returns: 1 when it takes the touch. */
export type Answer = unknown

// -------------------------------------------------------------------------------------------- game object

export interface Game {
  applyFrom(vo: SceneVO): void
  getStage(): Stage
  getSimFeild(): SimFeild
  getEffects(): Effects
  /** Simulation steps since the game object was made. */
  getTimer(): number
  /** Simulation steps a tick: 0 freezes, 1 is normal. */
  setUpdateTime(steps: number): void
  getUpdateTime(): number
  /** Plays a sound of the scene. Volume 256 is the file as it is. */
  playAudio(index: number, volume: number): void
  addObjJSDef(def: ObjDef): number
  addMarkJSDef(mark: MarkDef): number
  OnShootBallDrop?(): void
}

export interface SimFeild {
  initSim(): void
  /** Forgets speeds, contacts and reports that are due; poses stay. */
  resetSim(): void
  setSimTimer(tick: number): void
  /** The callback gets object 1, object 2, the point of contact, and the unit normal from object 2 to object 1. */
  setObjColideCallback<T>(fn: Handler<T, ContactReport>, obj?: T): void
  /** The callback gets 1 when the first watched body moves, and 0 when none does any more. */
  setObjMotionOverallCallback<T>(fn: Handler<T, [moving: 0 | 1]>, obj?: T): void
  getMoveObjNum(): number
  resetMotionCounter(): void
}
export type ContactReport = [
  obj1: Placed,
  obj2: Placed,
  px: number,
  py: number,
  pz: number,
  nx: number,
  ny: number,
  nz: number,
]

// ------------------------------------------------------------------------------------------------- stage

export interface Stage extends CamOps {
  addLargeObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T
  addActiveObj<T extends Placed = Placed>(def: number, pos: V3, turn: number): T
  /** Adds the object's body to the simulation. */
  commitActiveObjCldInfo(obj: Placed): void
  submitStaticCldInfo(): void
  commitStaticCldInfo(): void
  getMajorView(): View
  getExView(index: number): View | null
  getTouchBox(): TouchBox
  getPuzMap(): PuzMap
  /** Has the main camera follow this ball until another goal is set. */
  setTraceObj(ball: Placed | null): void
}

export interface Placed {
  OnInit?(): void
  OnFree?(): void

  getPos(out?: number[]): number[]
  setPos(pos: V3): void
  setDisplay(on: Flag): void
  getDisplay(): 0 | 1
  setColor(color: Color): void
  getBodyNode(): Node3D | null
  /** Removes the object for good; `OnFree` runs inside the call. */
  signAsDead(): void
  addNewMover(record: MoverRecord): Mover
  getMoverByIdx(index: number): Mover | null
  removeMover(mover: Mover): void

  /** Takes the object out of the simulation until `endTest`, except for its own tests. */
  startTest(): void
  endTest(): void
  /** Moves the object's sphere along a line, and returns the free fraction of the distance, 0 to 1. */
  rayTest(from: V3, to: V3, group: number, mask: number): number
  getRayHitObj<T extends Placed = Placed>(): T | null
  posTest(pos: V3, group: number, mask: number): 0 | 1

  /** 0 takes the body out of the simulation, 1 puts it in again, last in rank. */
  holdOffSim(on: Flag): void
  resetPose(pos: V3): void
  /** Fills both lists with the exact pose. */
  getSimPoseState(pos: number[], rot: number[]): void
  setSimPoseState(pos: V3, rot: Quat): void
  setSimStop(on: Flag): void
  setMotionWatch(on: Flag): void
  setCldGrpMsk(group: number, mask: number): void
  getSpeed(): number
  getVSpeed(out?: number[]): number[]
  setVSpeed(speed: V3): void
  startHoleDrop(target: V3, rate: number): void
  stopHoleDrop(speed: V3, ticks: number): void
  startPlace(): void
  placeAt(pos: V3): void
  endPlace(): void
  /** Strikes the ball. `speed` is in table units a beat; `spin` is an angular impulse. */
  cueShoot(speed: V3, spin: V3): void
  /** Tells what the aim line has shown: struck object, contact centre, paths of cue ball and ball, normal. */
  setGost(obj: Placed | null, centre: V3, cueWay: V3, ballWay: V3, normal: V3): void
  gostOff(): void

  setMark(mark: MarkDef): void
  fadeIn(): void
  fadeOut(): void
}

export interface Mover {
  readonly type: string
  /** Turns the mover round. */
  colideBack(): void
}

export interface Node3D {
  findBone(id: number): Node3D | null
  setDisplay(on: Flag): void
  newAni(record: Ani3DRecord): Ani3D
}

export interface Ani3D {
  setCurValue(value: V3): void
  getCurValue(out?: number[]): number[]
  setMinLimit(channel: 0, value: V3): void
  setMaxLimit(channel: 0, value: V3): void
  setFilter(filter: number | string): void
  startAni(kind: number, value: V3, ticks: number): void
  stop(): void
  OnAniDone?(): void
}

// ------------------------------------------------------------------------------------------------- tools

/** A tool that draws lines. Marks at their ends: 0 none, 1 ringed arrow, 2 arrow head, 3 cue marker. */
export interface LineTool extends Placed {
  addSeg(start: V3, dir: V3, length: number, startMark: number, endMark: number): void
  removeSeg(index: number): void
  /** All `setSeg…` operations act on the line that was added last. */
  setSegColor(color: Color): void
  setSegEndColor(color: Color): void
  setSegAddBlend(on: Flag): void
  setSegFade(on: Flag): void
  setSegStartMark(mark: number): void
  setSegEndMark(mark: number): void
  setSegMarkSize1(size: number): void
  setSegMarkSize2(size: number): void
  /** 1: starts of lines count from the tool's own place. */
  setPosMode(mode: number): void
  /** Turns the lines about z, in radians a tick. */
  setRotate(turn: number): void
}

export type Colide = (this: AimTool, obj: Placed, depth: number) => void

export interface AimTool extends LineTool {
  setShowAimLine(on: Flag): void
  /** 0 flat, 1 jump */
  setAimMode(mode: number): void
  setAim(pos: V3, dir: V3, length: number, extra: number, now: Flag): void
  setColideCallback(fn: Colide | null): void
  getColidePos(out?: number[]): number[]
  getColideNormal(out?: number[]): number[]
  getTestDit(out?: number[]): number[]
  setCuePullAng(angle: number, now: Flag): void
  setCuePullPos(distance: number, now: Flag): void
  getCuePullPos(): number
  setCueAlpha(alpha: number): void
  setBallSpeed(speed: number): void
  setShootCueAcc(acc: number): void
  startCueShoot(distance: number, fn: (this: AimTool) => void): void
  /** Fades the tool out. `rate` is the fraction of its alpha that goes in a tick. */
  cueFadeOut(rate: number): void
}

// ------------------------------------------------------------------------------------- views and touches

export interface CamOps {
  setTgtCamPos(pos: V3): void
  setTgtCamTgt(pos: V3): void
  setCurCamPos(pos: V3): void
  setCurCamTgt(pos: V3): void
  getCurCamPos(out?: number[]): number[]
  getCurCamTgt(out?: number[]): number[]
  /** Fraction of the distance that the camera glides in a tick. */
  setCamSpring(share: number): void
}

export interface View extends CamOps {
  getCamera(): Camera
  setActive(on: Flag): void
  bind2GraphicImg(img: Drawable | null): void
  setRenderSize(w: number, h: number): void
  startCamShow(centre: V3, distance: number, azimuth: number, elevation: number, speed: number): void
  stopCamShow(): void
  getARObj(): ARObj | null
  setARCover(mode: number): void
  getCamFilteredPos(pos: V3): number[]
}

export interface Camera {
  placeAtAndViewAt(pos: V3, at: V3, up: V3): void
  /** Sets the field of view across the width, radians. */
  setViewAngle(angle: number): void
  getPos(out?: number[]): number[]
  /** Returns the unit direction of view. */
  getDit(out?: number[]): number[]
  /**
   * Overwrites the point with its place on the page, in fractions from the top left, and its depth.
   * Returns the table units that a page unit spans there.
   */
  space2Screen(point: number[]): number
}

export interface ARObj {
  /** Seeks a surface in front of the device. This never fails: without a camera the room is drawn. */
  start(): void
  /** Frees the camera; the pose stays. */
  stop(): void
  /** The camera's pose, column-major: metres, y up, the table's centre at the origin. */
  getCameraVTM(out: number[]): number[]
  /** A `TQZ3DMatrix` from the device's start to the table. */
  setCameraOffsetTM(matrix: { readonly values: readonly number[] }): void
  /** Walks the untracked camera: metres down, right and back. */
  fakeMove(way: V3): void
  fakeRotUp(angle: number): void
  fakeRotRight(angle: number): void
}

/** Messages: 0 press, 1 move, 2 release, 3 cancel. */
export interface TouchBox {
  setOnPenEvent<T>(fn: Handler<T, [msg: number, x: number, y: number, way: number], Answer>, obj?: T): void
  setOnGndEvent<T>(
    fn: Handler<T, [msg: number, x: number, y: number, z: number, way: number], Answer>,
    obj?: T,
  ): void
  setOnRayEvent<T>(
    fn: Handler<T, [msg: number, eye: number[], direction: number[], way: number], Answer>,
    obj?: T,
  ): void
  /** Page units of sideways travel between two sounds. */
  setAudioXGap(units: number): void
}

// ----------------------------------------------------------------------------------------------- effects

export interface Effects {
  addEffectDef(def: EffectDef): number
  /** Id of the newest definition of that name, -1 if there is none. */
  getEffectDef(name: string): number
  /** Number of the running effect, -1 if nothing started. */
  addEffect(id: number, from: V3, to: V3): number
  addEffectOn(id: number, target: Placed | Node3D, offset: V3, second: V3): number
  addEffectOnAt(id: number, a: Placed, offsetA: V3, b: Placed, offsetB: V3): number
  getEffectTag(run: number): number
  endEffect(run: number, tag: number): void
  clearEffects(): void
}

// -------------------------------------------------------------------------------------------- ball field

export interface PuzMap {
  addLineWithBalls(cells: readonly ({ readonly def_id: number } | null)[]): void
  getLineNum(): number
  getBallAt(col: number, line: number): FieldBall | null
  initBallAt(col: number, line: number, cell: { readonly def_id: number }): FieldBall
  removeBallAt(col: number, line: number): void
  getBallAtPos(x: number, y: number): FieldBall | null
  initBallAtPos(x: number, y: number, cell: { readonly def_id: number }): FieldBall | null
  removeBallAtPos(x: number, y: number): void
  setCurPos(pos: number): void
  setTgtPos(pos: number): void
  getTgtPos(): number
  applySpeed(speed: V3): void
  addBall(ball: FieldBall): void
  checkPopAt(ball: FieldBall): number
  checkHover(): number
  getBallsByRange(x: number, y: number, range: number): number
  getPopBallAt(index: number): FieldBall
  getMaxBallPos(): number
  startHoverDrop(): void
  setTopBarObj(obj: Placed): void
  setOnGndEvent<T>(fn: Handler<T, [msg: number, x: number, y: number], Answer>, obj?: T): void
}
export interface FieldBall extends Placed {
  colorType: number
  puz_color: number
  popDeep: number
  getGridX(): number
  getGridY(): number
  popOut(ticks: number): void
  dropOut(): void
  puzShoot(speed: V3): void
  tgtMoveTo(pos: V3, rate: number): void
}

// ------------------------------------------------------------------------------------------- the entrance

export type Bones = Readonly<Record<number, V3>>

export interface Playing {
  stop(): void
}

export interface Light {
  /** 0 dims the lamps, as behind a result. */
  setEnable(on: Flag): void
  /** The lamps give no more than this fraction of their light, 0 to 1. */
  setPower(share: number): void
}

/** Requests of the 3D game to the machine around it. */
export interface ScenePorts {
  /** Volume 256 plays the file as it is. */
  playSound(address: string, volume: number, loop?: boolean): Playing | null
  /** An error of a callback, or a file that is missing; the tick goes on. */
  report(error: unknown, where: string): void
  /** Asks for a mesh, a sheet or a sound; the answer goes to `Scenes.loaded`. */
  load(url: string): void
  random(): number
  /** Numbered bones of a mesh and their places in it, so that a game without a picture knows them too. */
  bones(mesh: string): Bones | null
  /** The device's camera and sensors, for one AR scene. Without them the room is drawn. */
  createARTracker?(): ARTracker
  pageW: number
  pageH: number
}

export interface Scenes {
  /** Sun and camera of the layer that shows the scene. */
  readonly light: Light
  readonly camera: Camera
  createGame(): Game
  freeGame(game: Game): void
  /** Runs the newest game: its steps, tools and effects, then its cameras. */
  tick(): void
  /** From now on, scripts get only `OnInit` and `OnFree`. */
  silence(): void
  loaded(url: string, ok: boolean): void

  /** Handles a press that no interface item took, in page units. True when the scene's handlers took it. */
  press(x: number, y: number): boolean
  move(x: number, y: number): boolean
  lift(x: number, y: number): boolean
  cancel(x: number, y: number): boolean
  /** Gets the input that nothing else takes, while AR runs. */
  walkControls(): WalkControls | null

  /** The newest game: the one that runs and is drawn. */
  current(): Game | null
  /** Views of the newest game that are to be drawn. */
  views(): readonly ViewPicture[]
}
