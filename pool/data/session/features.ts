/** The player level that unlocks each feature. */
const LEVELS = {
  Quick8Ball: 2,
  Quick9Ball: 4,
  Online: 6,
  QuickSnk: 8,
  PrixDay: 10,
  Date: 12,
  PrixWeek: 16,
  PrixMonth: 20,
}
type Feature = keyof typeof LEVELS
export type FeatureLocks = Record<Feature, { unlock: number; touched: 0 | 1 }>

export const newFeatureLocks = () =>
  Object.fromEntries(
    Object.entries(LEVELS).map(([name, unlock]) => [name, { unlock, touched: 0 }]),
  ) as FeatureLocks

export const touchedNames = (locks: FeatureLocks) =>
  (Object.keys(locks) as Feature[]).filter(name => locks[name].touched)

/** Marks features as used. Names that this version does not know are ignored. */
export function touch(locks: FeatureLocks, names: readonly string[]) {
  for (const name of names) if (Object.hasOwn(locks, name)) locks[name as Feature].touched = 1
}
