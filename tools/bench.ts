/**
 * Prints the figures of every file named `bench.ts` or `….bench.ts`: name, blank, number, blank, unit, and its limit if
 * it has one.
 * `npm run bench -- physics starts` runs only benches with one of these words in their file's path or their name.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { generate } from './scripts.ts'

interface Figure {
  /** Name of the figure, without blanks. */
  name: string
  value: number
  unit: string
  /** Limits that must hold. */
  atMost?: number
  atLeast?: number
}
type Bench = () => Figure[] | Promise<Figure[]>

generate()
const files = ['host', 'pool', 'server', 'test']
  .flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(file => join(folder, file)),
  )
  .filter(file => /\bbench\.ts$/.test(file) && /^export const benches\b/m.test(readFileSync(file, 'utf8')))
  .sort()
const words = process.argv.slice(2).map(word => word.toLowerCase())
const isWanted = (title: string) => !words.length || words.some(word => title.toLowerCase().includes(word))

function limitOf({ value, atMost = Infinity, atLeast = -Infinity }: Figure) {
  const limit = atMost < Infinity ? `at most ${atMost}` : atLeast > -Infinity ? `at least ${atLeast}` : ''
  return limit && ` (${limit}${value <= atMost && value >= atLeast ? '' : ': MISSED'})`
}

const titles: string[] = []
for (const file of files) {
  const { benches }: { benches: readonly Bench[] } = await import(pathToFileURL(file).href)
  for (const bench of benches) {
    const title = `${file} ${bench.name}`
    titles.push(title)
    if (!isWanted(title)) continue
    for (const figure of await bench())
      console.log(`${figure.name} ${Number(figure.value.toPrecision(4))} ${figure.unit}${limitOf(figure)}`)
  }
}
if (!titles.some(isWanted)) {
  console.error(`No bench matches "${words.join(' ')}". There are:\n${titles.join('\n')}`)
  process.exit(1)
}
