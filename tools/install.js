// Plain JavaScript: this runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

const root = new URL('..', import.meta.url)

/** Runs a command in the project's folder; its output goes to the terminal. */
export function run(command, args, options = {}) {
  // On Windows npm is a script, which only a shell can run.
  const shell = process.platform === 'win32'
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: 'inherit', shell, ...options })
  if (error) console.error(`${command}: ${error.message}`)
  return status ?? 1
}

/** Installs the packages that package.json names, unless they are all there. */
export function installPackages() {
  const { dependencies, devDependencies } = JSON.parse(readFileSync(new URL('package.json', root), 'utf8'))
  const missing = Object.entries({ ...dependencies, ...devDependencies }).some(([name, version]) => {
    try {
      const found = readFileSync(new URL(`node_modules/${name}/package.json`, root), 'utf8')
      return JSON.parse(found).version !== version
    } catch {
      return true
    }
  })
  if (!missing) return
  console.log('Installing packages …')
  if (run('npm', ['install', '--no-audit', '--no-fund', '--loglevel=error']) !== 0) process.exit(1)
}
