import type { V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import { moveCamera } from '../aim/camera.ts'

/** The extra view that is drawn into the recording box. */
export const FILM_VIEW = 1

/** Lets its camera glide to a pose, or jump there. */
export function aimFilmView({ stage }: Ixo, pos: V3, target: V3, now?: 0 | 1) {
  const view = stage.getExView(FILM_VIEW)
  if (view) moveCamera(view, pos, target, now)
}

/** A name that no film on this device has. */
export function newFilmName({ tqz }: Page): string {
  for (;;) {
    const filename = `pool_${Math.floor(tqz.random() * 10_000)}.mp4`
    if (!new tqz.TQZFileObj({ value: `temp://${filename}`, filename }).getSize()) return filename
  }
}
