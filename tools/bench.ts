/** Prints the figures that the rooms measure: name, blank, number, blank, unit. */
import { existsSync } from 'node:fs'

export interface Bench {
  /** Without blanks. */
  name: string
  unit: string
  run(): number | Promise<number>
}

const SOURCES = ['physics', 'hud', 'scene', 'services']
  .map(room => `host/${room}/bench.ts`)
  .concat('pool/bench.ts')

for (const source of SOURCES) {
  const url = new URL(`../${source}`, import.meta.url)
  if (!existsSync(url)) continue
  const { benches } = (await import(url.href)) as { benches: readonly Bench[] }
  for (const { name, unit, run } of benches)
    console.log(`${name} ${Number((await run()).toPrecision(4))} ${unit}`)
}
