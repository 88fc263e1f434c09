/** `npm run solve:147 -- [word]` finds a maximum break for each 147 stage whose line no longer is one. */
import { writeFileSync } from 'node:fs'
import { seededRandom } from '../table/fixture.ts'
import { open147Table } from './fixture.ts'
import { LAYOUTS, LINES_FILE, lineText, playLine, readLines } from './lines.ts'
import { Solver } from './solver.ts'

/**
 * Beam widths in the order tried; the first line found ends the search. A repeated width is not
 * wasted, because the solver goes on drawing from the same random sequence and so tries other
 * strokes.
 */
const WIDTHS = [1, 1, 2, 2, 4, 4, 8, 16]
const word = new RegExp(process.argv[2] ?? '')
const table = await open147Table()
const solver = new Solver(table, seededRandom(147))

for (const [code, layout] of Object.entries(LAYOUTS)) {
  if (!word.test(code) || playLine(table, code) === 147) continue
  const start = performance.now()
  const line = WIDTHS.reduce<ReturnType<Solver['solve']>>(
    (found, width) => found ?? solver.solve(layout, width),
    null,
  )
  console.log(
    code,
    line ? `${line.length} strokes` : 'NOT SOLVED',
    `${((performance.now() - start) / 1000).toFixed()} s`,
  )
  // The file is read again and written after each stage, so lines already found survive if a long
  // run is stopped.
  if (line)
    writeFileSync(LINES_FILE, `${JSON.stringify({ ...readLines(), [code]: lineText(line) }, null, 2)}\n`)
}
