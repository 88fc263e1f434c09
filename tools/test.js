// Installs what is missing, then runs types, lint and all tests.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { installPackages, run } from './install.js'

// This comes first because `installBrowser` imports tsx, which is a package itself.
installPackages()
const lacking = await installBrowser()
// A machine that checks every change may leave nothing out.
const isGap = lacking.length > 0 && !!process.env.CI

/**
 * A failure here is only kept for the count, so the tests still run after a lint error.
 */
const checks = run('npm', ['run', '--silent', 'check'])
const folder = mkdtempSync(join(tmpdir(), 'tests-'))
const results = join(folder, 'results.json')
const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${results}`]
/**
 * The name is that of the project in `vitest.config.ts`; the other projects still run.
 */
const projects = lacking.length ? ['--project=!browser'] : []
const tests = run('npx', ['vitest', 'run', ...reporters, ...projects])

/**
 * These zeros stand if the results can't be read or parsed.
 */
let counts = { numPassedTests: 0, numFailedTests: 0, numFailedTestSuites: 0, numPendingTests: 0 }
try {
  counts = JSON.parse(readFileSync(results, 'utf8'))
} catch {
  console.error('The tests ended without a result.')
}
rmSync(folder, { recursive: true })
/**
 * The runner's own exit code counts only if the sum is 0: 2 failed tests and a failed check give
 * 3, while a crash without results gives 1.
 */
const failed = counts.numFailedTests + (checks ? 1 : 0) + (isGap ? 1 : 0) || (tests ? 1 : 0)
const skipped = counts.numPendingTests ? `, ${counts.numPendingTests} skipped` : ''
if (checks) console.log('Types, lint or imports have errors: see above.')
if (lacking.length) {
  console.log('Left out: test/browser, which needs Chromium, Chrome or Edge, and a Chinese font.')
  console.log(`On Debian: sudo apt-get install ${lacking.join(' ')}`)
}
console.log(`${counts.numPassedTests} passed, ${failed} failed${skipped}`)
process.exit(failed ? 1 : 0)

/** Tests of the page need a browser and a Chinese font. Returns the packages that are missing and can't be installed. */
async function installBrowser() {
  // Node needs this hook before it can import the `.ts` file below.
  const { register } = await import('tsx/esm/api')
  register()
  const { findBrowser } = await import('../test/browser/find.ts')
  // Gives null if the command can't be started, so a missing `fc-list` counts as a missing font.
  const find = (command, ...args) => spawnSync(command, args, { encoding: 'utf8' }).stdout
  const missing = []
  if (!findBrowser()) missing.push('chromium')
  // Other systems bring Chinese fonts.
  if (process.platform === 'linux' && !find('fc-list', ':lang=zh')) missing.push('fonts-noto-cjk')
  // Only root installs, and only with apt-get. Windows has no `getuid`, so it returns here too.
  if (!missing.length || process.getuid?.() !== 0 || !find('apt-get', '--version')) return missing
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  const install = ['install', '-y', '-q', '--no-install-recommends', ...missing]
  const isDone = run('apt-get', ['update', '-q'], { env }) === 0 && run('apt-get', install, { env }) === 0
  return isDone ? [] : missing
}
