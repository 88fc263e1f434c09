// Installs what is missing, then runs types, lint and all tests.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages, run } from './install.js'

installPackages()
installBrowser()

const checks = run('npm', ['run', '--silent', 'check'])
const folder = mkdtempSync(join(tmpdir(), 'tests-'))
const results = join(folder, 'results.json')
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`]
const tests = run('npx', ['vitest', 'run', ...reporters])

let counts = { numPassedTests: 0, numFailedTests: 0, numFailedTestSuites: 0, numPendingTests: 0 }
try {
  counts = JSON.parse(readFileSync(results, 'utf8'))
} catch {
  console.error('The tests ended without a result.')
}
rmSync(folder, { recursive: true })
const failed = counts.numFailedTests + (checks ? 1 : 0) || (tests ? 1 : 0)
const skipped = counts.numPendingTests ? `, ${counts.numPendingTests} skipped` : ''
if (checks) console.log('Types, lint or imports have errors: see above.')
console.log(`${counts.numPassedTests} passed, ${failed} failed${skipped}`)
process.exit(checks || tests ? 1 : 0)

/** Tests of the page need Chromium and Chinese letters. */
function installBrowser() {
  const has = (command, ...args) => spawnSync(command, args, { encoding: 'utf8' })
  const missing = []
  // The tests need the browser's full path.
  const chromium = process.env.CHROMIUM || has('sh', '-c', 'command -v chromium').stdout?.trim()
  if (chromium) process.env.CHROMIUM = chromium
  else missing.push('chromium')
  if (!has('fc-list', ':lang=zh', 'family').stdout?.includes('CJK')) missing.push('fonts-noto-cjk')
  if (!missing.length) return
  if (process.getuid?.() === 0 && has('apt-get', '--version').status === 0) {
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
    const install = ['install', '-y', '-q', '--no-install-recommends', ...missing]
    if (run('apt-get', ['update', '-q'], { env }) === 0 && run('apt-get', install, { env }) === 0) return
  }
  console.error(`Please install ${missing.join(' and ')}, as with: sudo apt-get install ${missing.join(' ')}`)
  process.exit(1)
}
