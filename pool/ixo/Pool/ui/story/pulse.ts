import type { Item } from '#host/hud/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'

function play({ effects }: AppEnv, name: string, item: Item) {
  effects.addEffectOn(effects.getEffectDef(name), item, [0, 0, 0], 0)
}
/** Enlarges a counter for a moment, because its number has changed. */
export const pulse = (appEnv: AppEnv, item: Item) => play(appEnv, 'pusher-scale2', item)
/** Shakes the picture of the table. */
export const shakeTable = (appEnv: AppEnv) => play(appEnv, 'pusher-scale3', appEnv.gameFrame.gameHud)
/** Shows that the cue ball has left the table. */
export function showCueBallLost(appEnv: AppEnv) {
  appEnv.sfxFlash.show(null, null, [0.7, 0, 0, 0.3])
  shakeTable(appEnv)
}
