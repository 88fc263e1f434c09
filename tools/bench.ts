/** Prints the figures that the rooms measure: name, blank, number, blank, unit. */
import { existsSync } from 'node:fs'

interface Figure {
  /** Without blanks. */
  name: string
  value: number
  unit: string
}
type Bench = () => Figure[] | Promise<Figure[]>

for (const room of ['host/physics', 'host/hud', 'host/scene', 'host', 'pool', 'server', 'test']) {
  const source = new URL(`../${room}/bench.ts`, import.meta.url)
  if (!existsSync(source)) continue
  const { benches } = (await import(source.href)) as { benches: readonly Bench[] }
  for (const bench of benches)
    for (const { name, value, unit } of await bench())
      console.log(`${name} ${Number(value.toPrecision(4))} ${unit}`)
}
