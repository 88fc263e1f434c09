import type { EditPicture, Hud, HudEffects, ParticlePicture } from './types.ts'
import type { TouchEnds } from './world.ts'

/** Routes fingers, mouse and wheel, in page units; `touch/index.ts` exports `createTouches`. */
export interface Touches
  extends TouchEnds,
    Pick<Hud, 'press' | 'holds' | 'move' | 'lift' | 'cancel' | 'wheel' | 'pinch' | 'setMultipleTouch'> {}

/** The effects of one form. `effects/index.ts` makes them, and the world's clock steps them. */
export interface Effects extends HudEffects {
  /** Particles to draw. Without any, it is always the same list. */
  particles(): readonly ParticlePicture[]
  free(): void
}

/**
 * Passes events of the browser's text input to the edit box that has the keyboard; `edit.ts` exports `createEditing`.
 */
export interface Editing {
  input(text: string): void
  returned(): void
  tabbed(step: 1 | -1): void
  closed(): void
  keyboard(height: number): void
  picture(): EditPicture | null
}
