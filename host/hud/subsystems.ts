import type { EditPicture, Hud, HudEffects, ParticlePicture } from './types.ts'
import type { TouchEnds } from './world.ts'

/** Routes fingers, mouse and wheel; `touch/index.ts` exports `createTouches`. Page units. */
export interface Touches
  extends TouchEnds,
    Pick<Hud, 'press' | 'holds' | 'move' | 'lift' | 'cancel' | 'wheel' | 'pinch' | 'setMultipleTouch'> {}

/** Those of one form; `effects/index.ts` makes them. They step by the world's clock. */
export interface Effects extends HudEffects {
  /** The same list as before when there are no particles. */
  particles(): readonly ParticlePicture[]
  free(): void
}

/** The edit box that has the keyboard; `edit.ts` exports `createEditing`. */
export interface Editing {
  input(text: string): void
  returned(): void
  tabbed(step: 1 | -1): void
  closed(): void
  keyboard(height: number): void
  picture(): EditPicture | null
}
