import type { Flag, Size, Vec } from './drawable.ts'
import type { Item, ItemDesc } from './item.ts'

export interface Layer {
  readonly name: string
  addHud<T extends Item = Item>(item: ItemDesc | Item): T
  addHudItem<T extends Item = Item>(item: ItemDesc | Item): T
  removeHudItem(item: Item): void
  setDisplay(on: Flag): void
  getDisplay(): 0 | 1
  setUIEvent(on: Flag): void
  getW(): number
  getH(): number
}

export interface LayerDesc {
  name: string
  /** 0 for a layer of items, 2 for the 3D scene. */
  sort: number
  event: Flag
}

/** The interface's own effects; ids count up from 0 in the order of registration. */
export interface HudEffects {
  addEffectDef(def: EffectDesc | readonly EffectDesc[]): number
  getEffectDef(name: string): number
  addEffectOn(id: number, item: Item | object, offset?: Vec, rot?: number | Vec): number
  addPauseEftOn(id: number, item: Item | object, offset: Vec, rot: number | Vec, ticks: number): number
  addEffectOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec, ticks?: number): number
  addPauseEftOnAt(id: number, from: Item, fromOffset: Vec, to: Item, toOffset: Vec, ticks: number): number
  addEffect(id: number, from: Vec, to: Vec): number
  getEffectTag(running: number): number
  endEffect(running: number, tag: number): void
  clearEffects(): void
}
export interface EffectDesc {
  name: string
  pos_mode?: number
  elements: readonly { type: string; readonly [field: string]: unknown }[]
}

export interface FormDesc {
  type: '3dform'
  id: string
  x?: Size
  y?: Size
  w?: Size
  h?: Size
  top_form?: Flag
  hud_size?: Vec
  layers?: readonly LayerDesc[]
  /** The page that the form belongs to. */
  page?: object
  OnFree?(): void
}

/** The interface's side of a form; timers and the 3D game join it in `host/types.ts`. */
export interface HudForm {
  readonly id: string
  getLayer(name: string): Layer
  getLayerById(index: number): Layer
  getEffects(): HudEffects
  setDisplay(on: Flag): void
  setUseCallbackFilter(on: Flag): void
  addCallbackFilter(item: Item): void
  clearCallbackFilters(): void
}
