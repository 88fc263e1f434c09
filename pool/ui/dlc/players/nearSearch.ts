import { dataNearPlayer } from '#pool/data/nearby/dataNearPlayer.ts'
import type { AppEnv } from '../../app/app_env.ts'

/** A search for nearby players with the player's saved gender filter. */
export function newNearSearch({ data, page }: AppEnv) {
  const search = new dataNearPlayer(data)
  const gender = page.getCookie('QEV', `NearPlayerGender_${data.main.userId}`)
  if (gender === 'M' || gender === 'F') search.gender = gender
  return search
}
