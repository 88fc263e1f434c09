/** Types, lint, and the directions of imports between folders; reports all faults at once. */
import { spawn } from 'node:child_process'
import { roomFaults } from './rooms.ts'
import { generate } from './scripts.ts'

const run = (command: string, ...args: string[]) =>
  new Promise<boolean>(done => {
    const shell = process.platform === 'win32'
    const child = spawn('npx', [command, ...args], { stdio: ['ignore', 'pipe', 'pipe'], shell })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) stream.on('data', data => (output += data))
    // Output waits for the end, so lines of the two parallel commands don't mix, and a passing
    // command prints nothing. A null code, from a killed process, counts as failure.
    child.on('close', code => {
      if (code !== 0) console.error(output.trim())
      done(code === 0)
    })
  })

generate()
/**
 * Both start before the synchronous room check, so they work while it blocks this process.
 */
const others = [run('tsc', '--noEmit'), run('biome', 'check', '--diagnostic-level=warn')]
const faults = roomFaults()
for (const fault of faults) console.error(fault)
const clean = (await Promise.all(others)).every(Boolean) && faults.length === 0
process.exit(clean ? 0 : 1)
