import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'

/** Runs a program and returns its output. */
export function run(program: string, ...args: string[]): Promise<string> {
  return new Promise((done, fail) =>
    execFile(program, args, { timeout: 300_000, maxBuffer: 1 << 26 }, (error, out, said) =>
      error ? fail(new Error(`${program} failed: ${said.slice(-500) || error.message}`)) : done(out + said),
    ),
  )
}

/** Installs Debian packages that only a rebuild needs, unless `files` are there. */
export async function installPackages(
  purpose: string,
  packages: readonly string[],
  files: readonly string[],
) {
  if (files.every(existsSync)) return
  try {
    await run('apt-get', 'update', '-qq')
    await run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', ...packages)
  } catch (error) {
    throw new Error(`${purpose} needs the Debian packages ${packages.join(', ')}`, { cause: error })
  }
}
