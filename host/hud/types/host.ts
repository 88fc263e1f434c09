import type { Flag, Vec } from './drawable.ts'
import type { FormDesc, HudForm } from './form.ts'
import type { EditPicture, HudPicture } from './picture.ts'

/** Sizes of pictures and characters, which the layout needs. */
export interface Measures {
  /** Natural size of a sprite with its frames, null when the sheet lacks it. */
  sprite(sheet: string, name: string): { w: number; h: number; frames: number; speed: number } | null
  /** Sprites of a sheet in their order, for picture fonts. */
  sprites(sheet: string): readonly string[]
  /** Natural size of a single picture, null when the table lacks it. */
  image(url: string): { w: number; h: number } | null
  /** Advance width of one character in units of the font size. */
  advance(face: 'plain' | 'round', bold: boolean, char: string): number
}

/**
 * Effects of the 3D game. The interface uses them for effects that begin at a point of the table or on an object there.
 */
export interface SceneEffects {
  addEffectDef(def: { name: string; elements: readonly { type: string }[] }): number
  addEffect(id: number, from: Vec, to: Vec): number
  addEffectOn(id: number, thing: object, offset: Vec, second: Vec): number
  getEffectTag(running: number): number
  endEffect(running: number, tag: number): void
}

/** A running recording of a render-to-texture item. */
export type Film = Record<'pause' | 'resume' | 'end' | 'drop', () => void>

/** What the interface needs of the platform. Results come back at the next tick. */
export interface HudPorts {
  /** Starts to film a box. Null without a recorder. */
  startFilm?(box: object, name: string, settings: { fps: number; kbit: number; sound: boolean }): Film | null
  measures: Measures
  /** Asks for a picture; the answer goes to `Hud.loaded`. */
  load(url: string): void
  /** Called when nothing shows this picture any more. */
  unload?(url: string): void
  openVideo(key: number, url: string): void
  /** Volume 256 is the file as it is. */
  playSound(address: string, volume?: number): void
  /** Effects of the newest 3D game, if there is one. */
  sceneEffects?(): SceneEffects | null
  /** Called with an uncaught error of a callback; the tick goes on. */
  report(error: unknown, where: string): void
  now(): number
  random(): number
}

/** Fonts by slot: "c" + slot. An empty family is the same face with traditional characters. */
export interface HudFonts {
  loadFont(slot: number, family: string, size: number): void
  loadSplFont(
    slot: number,
    kind: 1,
    size: number,
    font: { spl: string; segs: readonly { s: string; n: number; img: string }[] },
  ): void
}

export interface Hud {
  addForm(desc: FormDesc): HudForm
  removeForm(form: HudForm): void
  findForm(id: string): HudForm | null
  /** One step of animations, clocks, lists and effects, their callbacks, then layout. */
  tick(): void
  /** From now on, scripts get only `OnCreate` and `OnFree`. */
  silence(): void

  /**
   * Handles a press, in page units. True when an item took it, or a layer blocks it; otherwise it belongs to the 3D
   * scene.
   */
  press(pen: number, x: number, y: number): boolean
  /** Whether the interface has this finger. A drag box may take it from the 3D scene later on. */
  holds(pen: number): boolean
  move(pen: number, x: number, y: number): void
  lift(pen: number, x: number, y: number): void
  cancel(pen: number): void
  wheel(x: number, y: number, notches: number, sideways: boolean): boolean
  pinch(x: number, y: number, factor: number, state: 1 | 2): boolean
  setMultipleTouch(on: Flag): void

  /** What scripts reach as `tqz.font`. */
  readonly font: HudFonts

  /** Events from the painter and the input element. `key` is that of a video's picture. */
  loaded(url: string, ok: boolean, w: number, h: number): void
  videoLoaded(key: number, ok: boolean, frames: number): void
  videoEnded(key: number): void
  editInput(text: string): void
  editReturn(): void
  /** Called when Tab was pressed; -1 with Shift. */
  editTab(step: 1 | -1): void
  editClosed(): void
  keyboard(height: number): void

  picture(): HudPicture
  /** Whether an item that can be seen waits for a picture or a sheet. */
  lacksPictures(): boolean
  editing(): EditPicture | null
}
