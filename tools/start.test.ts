import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'

test('the server ends when npm, which has started it, is ended', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'start-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  // The page need not be built for this.
  for (const name of ['npx', 'npm']) {
    writeFileSync(join(folder, name), '#!/bin/sh\n')
    chmodSync(join(folder, name), 0o755)
  }
  const env = {
    ...process.env,
    PATH: folder + delimiter + process.env.PATH,
    npm_lifecycle_event: 'start',
    GAME_DATA: join(folder, 'data'),
    GAME_PORTS: 'web=0',
  }
  const shell = spawn('sh', ['-c', 'node tools/start.js; exit'], { env })
  const [greeting] = await once(shell.stdout, 'data')
  expect(String(greeting)).toContain('The game is at')
  shell.kill()
  // The shell's output ends with the last process that could write to it.
  await once(shell, 'close')
})
