/*
 * Turns impacts into sounds. The sound tables of both definitions are searched by group, the name
 * found leads to an entry of the scene's audio list, and the speed sets its volume. `playSound`
 * then drops silent sounds and early repeats, using the start ticks that the World keeps in
 * `played`.
 */
import type { Entity } from './entity.ts'
import type { AudioDef } from './types.ts'
import type { World } from './world.ts'

/** Plays an entry of the scene's sounds, unless it began a moment ago. */
export function playSound(world: World, index: number, volume: number): void {
  const sound = world.vo.audios?.[index]
  if (!sound || !(volume > 0)) return
  const { context, played } = world
  // With `cd_time` 5 and a start at tick 100, tick 104 is refused and 105 plays. A sound without a
  // start counts from minus infinity and passes.
  if (context.tick - (played[index] ?? Number.NEGATIVE_INFINITY) < (sound.cd_time ?? 0)) return
  played[index] = context.tick
  context.ports.playSound(sound.audio, volume)
}

/** Plays one impact sound for a contact: a's sound for b, or else b's for a. */
export function soundContact(a: Entity, b: Entity, speed: number): void {
  if (!playImpact(a, b, speed)) playImpact(b, a, speed)
}

function playImpact(a: Entity, b: Entity, speed: number): boolean {
  const list = a.def.cld_audios
  const group = b.def.cld_audio_grp
  if (!list || group === undefined) return false
  for (let i = 0; i < list.length; i++) {
    const { grp, audios } = list[i]
    if (grp !== group || audios.length === 0) continue
    const { context, vo, soundNames } = a.world
    const name = audios[audios.length > 1 ? Math.floor(context.ports.random() * audios.length) : 0]
    const index = soundNames.get(name!)
    if (index !== undefined) playSound(a.world, index, loudness(vo.audios![index], speed))
    // True means that an entry matched, even if its sound was unknown or refused, so the other
    // side's table is not tried.
    return true
  }
  return false
}

function loudness(sound: AudioDef, speed: number): number {
  const { vol_min: min = 0, vol_max: max = 256, vol_max_speed: full = 0 } = sound
  // Limits 20 and 220 with full speed 4 give 20 + 200 * 0.25 = 70 at speed 1, and 220 from 4 on.
  return min + (max - min) * (full > 0 ? Math.min(1, speed / full) : 1)
}
