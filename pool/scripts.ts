/**
 * Everything that the game loads by path while it runs: each file with a default export or with `imports`.
 * `tools/scripts.ts` writes the table; `npm run check` brings it up to date.
 */
import type { ScriptPath } from './generated/scripts.ts'

export { type ScriptPath, scripts } from './generated/scripts.ts'

/** Names of the scripts whose path begins with `Prefix` and ends with `Suffix`, without the two. */
export type ScriptName<
  Prefix extends string,
  Suffix extends string = '',
  Path = ScriptPath,
> = Path extends `${Prefix}${infer Name}${Suffix}` ? Name : never
