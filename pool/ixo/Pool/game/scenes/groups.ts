/** Collision groups and masks of a table, and its sound groups. */

export type GroupName =
  | 'Ground'
  | 'Static'
  | 'DynamicObj'
  | 'Hole'
  | 'FallBall'
  | 'Floor'
  | 'EdTest'
  | 'GndTest'
  | 'RayTest'
  | 'CueBall'
  | 'CueGost'
  | 'Coin'
/** Groups that only some kinds of tables have. */
type ExtraName = 'Shield' | 'S8Ball' | 'EWall' | 'PuzBall'
/**
 * The extra names are optional, so code that reads one needs a fallback, as `collisions` has with
 * 0.
 */
export type Groups = Record<GroupName, number> & Partial<Record<ExtraName, number>>
export type SoundGroups = Omit<Groups, 'Floor'> & { Test: number }

/** `standard` has shields and laser walls, `puzzle` has the balls of a field; snooker cushions ignore editor tests, and so do those of `alternate`, which has no coins. */
export type TableKind = 'standard' | 'plain' | 'snooker' | 'puzzle' | 'alternate'

/**
 * `cldGrp` holds the bit of a group itself and `cldMsk` the bits of the groups that it meets.
 * `sndGrp` holds small indexes, not bits, so it must not be mixed into a mask.
 */
export interface Collisions {
  cldGrp: Groups
  cldMsk: Groups
  sndGrp: SoundGroups
}

/**
 * Each value is a single bit, so that masks can be joined with OR. `CueBall` and `CueGost` share
 * 512, so a mask that names one lets in both.
 */
const groups: Groups = {
  Ground: 1,
  Static: 2,
  DynamicObj: 4,
  Hole: 8,
  FallBall: 16,
  Floor: 32,
  EdTest: 64,
  GndTest: 128,
  RayTest: 256,
  CueBall: 512,
  CueGost: 512,
  Coin: 1024,
}
/**
 * Apart from `Test`, each index is the exponent of the group's bit: `Coin` is 1024, or 2 to the
 * 10th, and gets 10.
 */
const sounds: SoundGroups = {
  Ground: 0,
  Static: 1,
  DynamicObj: 2,
  Hole: 3,
  FallBall: 4,
  Test: 5,
  EdTest: 6,
  GndTest: 7,
  RayTest: 8,
  CueBall: 9,
  CueGost: 9,
  Coin: 10,
}
/**
 * These entries override the shared ones. `Shield` and `PuzBall` both use 2048, which works
 * because no kind has both. In `alternate`, a `Coin` group of 0 takes coins out of every mask.
 */
const extras = {
  standard: {
    groups: { Shield: 2048, S8Ball: 4096, EWall: 32768 },
    sounds: { Shield: 11, S8Ball: 12, EWall: 15 },
  },
  puzzle: { groups: { PuzBall: 2048 }, sounds: { PuzBall: 11 } },
  plain: { groups: {}, sounds: {} },
  snooker: { groups: {}, sounds: {} },
  alternate: { groups: { Coin: 0 }, sounds: {} },
}

const masks: Record<GroupName, readonly (keyof Groups)[]> = {
  Ground: ['DynamicObj', 'EdTest', 'GndTest', 'CueBall'],
  Static: ['DynamicObj', 'EdTest', 'RayTest', 'CueBall'],
  DynamicObj: [
    'Ground',
    'Static',
    'DynamicObj',
    'Hole',
    'Floor',
    'EdTest',
    'RayTest',
    'CueBall',
    'Coin',
    'EWall',
  ],
  Hole: ['DynamicObj', 'EdTest', 'CueBall', 'RayTest'],
  FallBall: ['FallBall', 'Floor'],
  Floor: ['FallBall', 'CueBall', 'DynamicObj', 'EdTest'],
  EdTest: ['Ground', 'Static', 'DynamicObj', 'Hole', 'Floor', 'EdTest', 'CueBall'],
  GndTest: ['Ground'],
  RayTest: ['Static', 'DynamicObj', 'Hole'],
  CueBall: ['Ground', 'Static', 'DynamicObj', 'Hole', 'Floor', 'EdTest', 'Coin', 'Shield', 'EWall'],
  CueGost: ['Ground', 'Hole', 'Coin', 'EWall'],
  Coin: ['CueBall', 'DynamicObj'],
}
const standardMasks: Partial<Record<keyof Groups, readonly (keyof Groups)[]>> = {
  Shield: ['CueBall', 'S8Ball'],
  S8Ball: [
    'Ground',
    'Static',
    'DynamicObj',
    'Hole',
    'Floor',
    'EdTest',
    'RayTest',
    'CueBall',
    'Coin',
    'Shield',
  ],
  EWall: ['CueBall', 'DynamicObj'],
}
/**
 * A list here replaces the one in `masks` whole, so shared members have to be spread in again.
 * `EWall` may stay among them, as it adds 0 on a table without laser walls.
 */
const puzzleMasks: typeof standardMasks = {
  Ground: [...masks.Ground, 'FallBall'],
  DynamicObj: [...masks.DynamicObj.filter(name => name !== 'RayTest'), 'PuzBall'],
  FallBall: ['Ground', 'Floor'],
  RayTest: ['Static', 'Hole', 'PuzBall'],
  CueBall: [...masks.CueBall, 'PuzBall'],
  PuzBall: ['DynamicObj', 'Ground', 'CueBall', 'RayTest'],
}
const special: Record<TableKind, typeof standardMasks> = {
  standard: standardMasks,
  puzzle: puzzleMasks,
  snooker: { Static: ['DynamicObj', 'RayTest', 'CueBall'] },
  alternate: { Static: ['DynamicObj', 'RayTest', 'CueBall'] },
  plain: {},
}

export function collisions(kind: TableKind): Collisions {
  const cldGrp: Groups = { ...groups, ...extras[kind].groups }
  const cldMsk = {} as Groups
  // A group that this kind of table lacks adds nothing to a mask.
  for (const [name, members] of Object.entries({ ...masks, ...special[kind] }) as [
    keyof Groups,
    string[],
  ][]) {
    // `Coin` gives 512 | 4 = 516. `DynamicObj` gives 1903 on a plain table, where `EWall` adds 0,
    // and 34671 on a standard one.
    cldMsk[name] = members.reduce((mask, member) => mask | (cldGrp[member as GroupName] ?? 0), 0)
  }
  return { cldGrp, cldMsk, sndGrp: { ...sounds, ...extras[kind].sounds } }
}
