import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { cannotStart } from './cannotStart.ts'
import { startServer } from './index.ts'
import { rotatingLog } from './log.ts'
import { fromEnvironment, withDefaults } from './settings.ts'

async function start() {
  const options = fromEnvironment(process.env)
  const { data, onePort } = withDefaults(options)
  if (data !== ':memory:') {
    mkdirSync(data, { recursive: true })
    // Folder for SQLite's temporary files. The usual one may be small, or in memory.
    process.env.SQLITE_TMPDIR ??= data
  }
  const log = data === ':memory:' ? undefined : rotatingLog(join(data, 'server.log'))
  const server = await startServer({ ...options, log })
  console.info(
    `The game is at http://${server.addr('web')}${onePort ? ', all server roles on this port' : ''}`,
  )
  return server
}

const server = await start().catch(cannotStart)

let closing = false
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, async () => {
    // When a service manager ends a whole group of processes, the server gets more than one signal.
    if (closing) return
    closing = true
    await server.close()
    process.exit(0)
  })
}
