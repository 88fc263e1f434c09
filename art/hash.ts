import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { transform } from 'esbuild'

/** A short hash of bytes and JSON values. */
export function hashOf(...values: unknown[]): string {
  const hash = createHash('sha256')
  for (const value of values)
    hash.update(value instanceof Uint8Array ? value : JSON.stringify(value)).update('\0')
  return hash.digest('hex').slice(0, 12)
}

/** Comments, types, formatting and imports do not count, so editing them or moving a file rebuilds nothing. */
export async function hashCode(source: string): Promise<string> {
  const { code } = await transform(source, { loader: 'ts', minifyWhitespace: true, legalComments: 'none' })
  return hashOf(code.replace(/\bimport\b[\w$\s{},*]+from"[^"]+";/g, ''))
}

function filesIn(path: string): string[] {
  if (statSync(path).isDirectory()) return readdirSync(path).flatMap(name => filesIn(`${path}/${name}`))
  return path.endsWith('.test.ts') ? [] : [path]
}

/** Hashes files and folders by content. Each file is read once, however many targets use it. */
export class SourceHasher {
  #known = new Map<string, Promise<string>>()

  async hash(paths: string[]): Promise<string> {
    const hashes = await Promise.all(paths.flatMap(filesIn).map(file => this.#hashFile(file)))
    return hashOf(hashes.sort())
  }

  #hashFile(file: string): Promise<string> {
    const hash =
      this.#known.get(file) ??
      (file.endsWith('.ts')
        ? hashCode(readFileSync(file, 'utf8'))
        : Promise.resolve(hashOf(readFileSync(file))))
    this.#known.set(file, hash)
    return hash
  }
}
