/*
 * Turns stored users into the records that clients receive, and measures distances on the globe. A
 * short record and a full profile share the same head fields. Both compare the user with the asker
 * and add private fields only for the player himself.
 */
import type { Position, Profile, UserRecord } from '#protocol/records.ts'
import type { ServerContext } from './context.ts'
import { medalsOf } from './medals.ts'
import type { User } from './store/users.ts'

/** The region under which a player appears in rankings. */
export function locOf(user: Readonly<User>): string {
  return /^[A-Z]{2}$/.test(user.residence) ? user.residence : user.region || 'World'
}

/** The middle of the map field that a player is in; undefined when he does not share his position. */
export function positionOf({ lat, lon }: Pick<User, 'lat' | 'lon'>): Position | undefined {
  // Compared with null because 0 is a valid latitude and longitude.
  return lat === null || lon === null ? undefined : [lat, lon]
}

const headOf = (user: Readonly<User>) => ({
  userId: user.id,
  userName: user.name,
  photo: user.photo,
  gender: user.gender,
  birthday: user.birthday,
  intro: user.intro,
  activeTime: user.activeTime,
  infoTime: user.infoTime,
})

export function userRecord(user: Readonly<User>, asker: string): UserRecord {
  const own = user.id === asker
  // Despite its name this is a pair of latitude and longitude. Without a shared position the field
  // is left out altogether.
  const distance = positionOf(user)
  return {
    ...headOf(user),
    loc: locOf(user),
    ...(distance && { distance }),
    quorl: 0,
    quickHiScore: user.quickHi,
    tabDecal: user.decal,
    ...(own && { phoneId: user.phone ?? '', facebookId: '' }),
  }
}

export function profile(context: ServerContext, user: Readonly<User>, asker: string): Profile {
  // Details that the player hasn't filled in go out as empty strings, so these fields are always
  // present.
  const {
    school = '',
    company = '',
    occupation = '',
    birthplace = '',
    playPlace = '',
    maritalStatus = '',
  } = user.more
  return {
    ...headOf(user),
    albumPhotos: user.album,
    hobby: user.hobby,
    curResidence: user.residence,
    school,
    company,
    occupation,
    birthplace,
    playPlace,
    maritalStatus,
    medals: medalsOf(context, user),
    ...(user.id === asker && { newMarks: user.marks }),
  }
}

const RADIAN = Math.PI / 180

/** Degrees of arc between two points of the globe. */
function arc([lat1, lon1]: Position, [lat2, lon2]: Position): number {
  // Halved here because the haversine formula takes the sine of half of each difference.
  const [dLat, dLon] = [((lat2 - lat1) / 2) * RADIAN, ((lon2 - lon1) / 2) * RADIAN]
  const h = Math.sin(dLat) ** 2 + Math.cos(lat1 * RADIAN) * Math.cos(lat2 * RADIAN) * Math.sin(dLon) ** 2
  // Rounding can lift the root just above 1, for which asin gives NaN. For 90 degrees along the
  // equator h is 0.5, asin gives 45 degrees, and doubled that is 90.
  return (2 * Math.asin(Math.min(1, Math.sqrt(h)))) / RADIAN
}

/**
 * Uses the mean radius of the earth in metres, so one degree is about 111,195 metres.
 */
export const metres = (a: Position, b: Position) => arc(a, b) * RADIAN * 6_371_000
