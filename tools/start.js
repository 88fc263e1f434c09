// Installs what is missing, builds the game, and serves it with the game server on one port.
import { existsSync } from 'node:fs'
import { installPackages, run } from './install.js'

// A service manager ends npm, which ends only the shell between the two.
const parent = process.ppid
if (process.env.npm_lifecycle_event === 'start') {
  const watch = setInterval(() => {
    if (process.ppid === parent) return
    clearInterval(watch)
    process.kill(process.pid, 'SIGTERM')
  }, 200)
}
installPackages()
if (!existsSync(new URL('../public/pool/sheets.json', import.meta.url))) {
  console.log('Drawing pictures, this takes a while once …')
  if (run('npm', ['run', '--silent', 'art']) !== 0) process.exit(1)
}
if (run('npx', ['vite', 'build', '--logLevel', 'warn']) !== 0) process.exit(1)
// Players come straight to this port unless the owner has asked for one port himself, as he does behind a proxy.
if (process.env.GAME_ONEPORT === undefined) {
  process.env.GAME_ONEPORT = '1'
  process.env.GAME_PROXY ??= '0'
}
const { register } = await import('tsx/esm/api')
register()
await import('../server/main.ts')
