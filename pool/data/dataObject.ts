import type { Page } from '#host/types.ts'
import type { AppData } from '../ui/app/data.ts'

export type DataField = Exclude<keyof AppData, 'page' | 'appEnv'>

/** How the start makes one field of `appEnv.data`. */
export interface DataRecipe<T = unknown> {
  /** Data objects that are created before this one, and hear logins and pushes before it. */
  after?: readonly DataField[]
  create(data: AppData): T
  /** Runs as soon as the field is set. */
  init?(data: AppData): void
}

/** The `atStart` of a data object's file. */
export function dataObject<F extends DataField>(field: F, recipe: DataRecipe<AppData[F]>) {
  const register = ({ appEnv: { dataRecipes } }: Page) => {
    if (dataRecipes.has(field)) throw new Error(`two files make the data object "${field}"`)
    dataRecipes.set(field, recipe)
  }
  return Object.assign(register, { field })
}
