import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'

test.each(['npm alone', 'the whole group'])('the server closes in order when %s is ended', async ended => {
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
  const shell = spawn('sh', ['-c', 'node tools/start.js; exit'], { env, detached: true })
  const [greeting] = await once(shell.stdout, 'data')
  const [, address] = /The game is at http:\/\/(\S+),/.exec(greeting) ?? []
  // This link doesn't answer when it is closed, so the server waits for a second.
  const link = new WebSocket(`ws://${address}/gate`)
  await once(link, 'open')
  link.pause()
  const pid = shell.pid ?? 0
  process.kill(ended === 'npm alone' ? pid : -pid)
  // The shell's output ends with the last process that could write to it.
  await once(shell, 'close')
  expect(readdirSync(env.GAME_DATA)).not.toContain('game.db-wal')
})
