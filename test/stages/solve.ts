/**
 * Searches a winning line for every stage that has no valid one, and stores it in `lines/`.
 * `npm run solve -- --effort 4 --flawed ZellLife s_1` tries harder, also where a line has a flaw, and only for stages
 * with one of these words in their campaign or code.
 */
import { fork } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { parseArgs } from 'node:util'
import { generate } from '../../tools/scripts.ts'
import type { Line } from './stages.ts'

const { values, positionals: words } = parseArgs({
  allowPositionals: true,
  options: {
    effort: { type: 'string', default: '1' },
    jobs: { type: 'string', default: '3' },
    flawed: { type: 'boolean' },
  },
})

generate()
const { isWon, listStages, storeLine } = await import('./stages.ts')
const stages = await listStages()

if (process.send) {
  process.on('message', (index: number) => {
    const { solver, info } = stages[index]
    process.send?.({ line: solver?.search(info, Number(values.effort)) })
  })
  process.send({})
} else {
  const open = stages.filter(
    stage =>
      stage.solver &&
      (!words.length || words.some(word => `${stage.campaign} ${stage.code}`.includes(word))) &&
      ((values.flawed && stage.line?.flaw) || !isWon(stage)),
  )
  console.log(`${open.length} stages to solve`)
  for (let job = Math.min(Number(values.jobs), open.length); job > 0; job--) startWorker(open)
}

/** A process of its own, which takes stages off the list until none is left. */
function startWorker(open: typeof stages) {
  const worker = fork(fileURLToPath(import.meta.url), process.argv.slice(2))
  let stage: (typeof stages)[number] | undefined
  worker.on('message', ({ line }: { line?: Line | null }) => {
    if (stage) {
      const result = line
        ? `${line.strokes.length} strokes${line.flaw ? `, but with a flaw (${line.flaw}): change the stage, and solve again` : ''}`
        : 'NO LINE'
      console.log(`${stage.campaign} ${stage.code}: ${result}`)
      if (line) storeLine(stage.campaign, stage.code, line)
      else process.exitCode = 1
    }
    stage = open.shift()
    if (stage) worker.send(stages.indexOf(stage))
    else worker.kill()
  })
}
