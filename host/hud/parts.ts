import type { Form } from './form.ts'
import type { Kinds } from './kinds.ts'
import type { EditPicture, Hud, HudEffects, ParticlePicture } from './types.ts'
import type { TouchEnds, World } from './world.ts'

/** Routes fingers, mouse and wheel; `touch/index.ts` exports `createTouches`. Page units. */
export interface Touches
  extends TouchEnds,
    Pick<Hud, 'press' | 'holds' | 'move' | 'lift' | 'cancel' | 'wheel' | 'pinch' | 'setMultipleTouch'> {}

/** One manager for each form; `effects/index.ts` exports `createEffects`. It steps by the world's clock. */
export interface Effects extends HudEffects {
  /** The same list as before when nothing flies. */
  particles(): readonly ParticlePicture[]
  free(): void
}

/** The edit box that has the keyboard; `edit.ts` exports `createEditing`. */
export interface Editing {
  input(text: string): void
  returned(): void
  closed(): void
  keyboard(height: number): void
  picture(): EditPicture | null
}

/** What is built beside the tree and joined to it by `index.ts`. */
export interface Parts {
  /** "dragbox", "edit" */
  items: Kinds['items']
  /** "std", "tmfx", "flash", "link", "size" */
  motions: Kinds['motions']
  slideWindow: Kinds['slideWindow']
  effects(world: World, form: Form): Effects
  /** `forms` is the living list, back to front. */
  touches(world: World, forms: readonly Form[]): Touches
  editing(world: World): Editing
}
