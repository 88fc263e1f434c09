/*
 * Puts together the interface of one page and returns the object through which the host drives it.
 * One world is shared by forms, touches, editing and effects. The host reports input, loaded
 * pictures and clips, calls `tick` to move time and layout on, and reads the result with
 * `picture`. That gives back the same object as long as nothing it compares has changed, so the
 * host can tell by identity whether to draw again.
 */
import { animateUv, animationKinds } from './animation/index.ts'
import { drawableKinds } from './drawables/index.ts'
import { createEditing, EditItem } from './edit.ts'
import { createEffects } from './effects/index.ts'
import { Form } from './form.ts'
import type { HudItem } from './item.ts'
import { itemKinds } from './items/index.ts'
import { layerPicture, offscreenPictures } from './picture.ts'
import { normalizePath } from './pictures.ts'
import { DragBox } from './touch/dragbox.ts'
import { createTouches } from './touch/index.ts'
import type { Hud, HudPicture, HudPorts, ItemPicture } from './types.ts'
import { World } from './world.ts'

/**
 * One shared empty list, so that hidden layers and missing particles compare as equal from one
 * picture to the next.
 */
const NONE: readonly never[] = []

/** The 2D interface of one page, `w` by `h` units large. */
export function createHud(ports: HudPorts, w: number, h: number): Hud {
  const world = new World(ports, w, h, {
    items: { ...itemKinds, dragbox: DragBox, edit: EditItem },
    animations: animationKinds,
    drawables: drawableKinds,
    animateUv,
  })
  // Touches keep this very array, so forms are added and removed in place; a new array would leave
  // touches with the old list.
  const forms: Form[] = []
  const touches = createTouches(world, forms)
  world.touches = touches
  const editing = createEditing(world)
  const isSeen = (item: HudItem): boolean => {
    if (!item.visible) return false
    // Climbs to the topmost item, which must be the root of a shown layer in a shown form. Items
    // that hang in no layer therefore don't count as seen.
    if (item.parent) return isSeen(item.parent)
    return forms.some(
      ({ shown, layers }) => shown && layers.some(layer => layer.shown && layer.root === item),
    )
  }
  let last: HudPicture = { layers: [], offscreen: NONE, particles: NONE }

  return {
    addForm(desc) {
      const form = new Form(world, desc)
      // Set before the form joins the list, because `picture` asks every listed form for its
      // particles.
      form.effects = createEffects(world, form)
      forms.push(form)
      return form
    },
    removeForm(form) {
      const at = forms.indexOf(form as Form)
      // A form that was already removed is ignored, so it isn't freed twice.
      if (at < 0) return
      // Leaves the list before it is freed, so its `OnFree` callback can no longer find it here.
      forms.splice(at, 1)
      ;(form as Form).free()
    },
    findForm: id => forms.find(form => form.id === id) ?? null,

    tick() {
      // The order matters: callbacks run at the new time, and layout follows them so that it takes
      // in what they changed.
      world.clock.move()
      world.clock.runCallbacks()
      world.layout()
      world.clock.end()
    },

    silence() {
      world.silent = true
    },

    press: (pen, x, y) => touches.press(pen, x, y),
    holds: pen => touches.holds(pen),
    move: (pen, x, y) => touches.move(pen, x, y),
    lift: (pen, x, y) => touches.lift(pen, x, y),
    cancel: pen => touches.cancel(pen),
    wheel: (x, y, notches, sideways) => touches.wheel(x, y, notches, sideways),
    pinch: (x, y, factor, state) => touches.pinch(x, y, factor, state),
    setMultipleTouch: on => touches.setMultipleTouch(on),
    font: world.fonts,

    loaded: (url, ok, w, h) => world.pictures.loaded(normalizePath(url), ok, w, h),
    // An answer for a clip that is no longer known is dropped.
    videoLoaded: (key, ok, frames) => world.clips.get(key)?.loaded(ok, frames),
    videoEnded: key => world.clips.get(key)?.ended(),
    editInput: text => editing.input(text),
    editReturn: () => editing.returned(),
    editTab: step => editing.tabbed(step),
    editClosed: () => editing.closed(),
    keyboard: height => editing.keyboard(height),
    editing: () => editing.picture(),

    lacksPictures: () => world.pictures.areMissed(isSeen),
    picture() {
      const roots: HudItem[] = []
      const layers = forms.flatMap(form =>
        form.layers.map(layer => {
          const shown = form.shown && layer.shown
          // Only shown roots are gathered, and `offscreenPictures` works from these.
          if (shown) roots.push(layer.root)
          const items: readonly ItemPicture[] = shown ? layerPicture(layer.root) : NONE
          return { name: layer.name, scene: layer.sort === 2, shown, items }
        }),
      )
      const offscreen = offscreenPictures(world.published, roots)
      const flying = forms.map(form => form.effects.particles())
      const particles = flying.find(list => list.length > 0) ? flying.flat() : NONE
      // Particles now or in the last picture always make a new one, so the picture in which they
      // vanish counts as a change too. The rest is compared by identity, which relies on
      // `layerPicture` returning the same list for an unchanged layer.
      const same =
        last.particles.length === 0 &&
        particles.length === 0 &&
        offscreen.length === last.offscreen.length &&
        offscreen.every((box, i) => box === last.offscreen[i]) &&
        layers.length === last.layers.length &&
        layers.every((layer, i) => {
          const old = last.layers[i]
          return layer.name === old.name && layer.shown === old.shown && layer.items === old.items
        })
      if (!same) last = { layers, offscreen, particles }
      return last
    },
  }
}
