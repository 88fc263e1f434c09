import type { Page } from '#host/types.ts'
import type { DataField } from '../../data/dataObject.ts'
import type { AppEnv } from './app_env.ts'

/** Every data object by its name. Its file declares the field and makes it with `dataObject`. */
export interface AppData {
  page: Page
  appEnv: AppEnv
}

/** Makes all data objects, each one after those that its `after` names. */
export function makeData(appEnv: AppEnv) {
  const { data, dataRecipes } = appEnv
  const made = new Set<DataField>()
  const make = (field: DataField, waiting: readonly DataField[]) => {
    if (made.has(field)) return
    const chain = [...waiting, field]
    if (waiting.includes(field)) throw new Error(`data objects wait for each other: ${chain.join(' after ')}`)
    const recipe = dataRecipes.get(field)
    if (!recipe) throw new Error(`no file makes the data object "${field}"`)
    for (const earlier of recipe.after ?? []) make(earlier, chain)
    Object.assign(data, { [field]: recipe.create(data) })
    made.add(field)
    recipe.init?.(data)
  }
  for (const field of dataRecipes.keys()) make(field, [])
  data.main.setMsgUnit('SysMsg', appEnv.NT_OnSysMsg, appEnv)
}
