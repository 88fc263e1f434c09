import type { V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { moveCamera } from '../aim/camera.ts'

/** Number of the extra view that is drawn into the recording box. */
export const FILM_VIEW = 1

/** Lets the camera of the film glide to a position, or jump there. */
export function aimFilmView({ stage }: Ixo, pos: V3, target: V3, now?: 0 | 1) {
  const view = stage.getExView(FILM_VIEW)
  if (view) moveCamera(view, pos, target, now)
}

/** A random file name that no film on this device has yet. */
export function newFilmName({ tqz }: Page): string {
  for (;;) {
    const filename = `pool_${Math.floor(tqz.random() * 10_000)}.mp4`
    if (!new tqz.TQZFileObj({ value: `temp://${filename}`, filename }).getSize()) return filename
  }
}
