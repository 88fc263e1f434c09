import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { hashOf } from './hash.ts'
import type { Output, Target } from './target.ts'

export const POOL = 'public/pool'
export const MANIFESTS = 'art/built'

/** What a target was last built from, and what came out. */
interface Manifest {
  sources: string
  /** For each file the hash of its content, then those of the inputs of the cached steps that made it. */
  files: Record<string, string[]>
}

export function writeIfChanged(path: string, data: Uint8Array | string): void {
  if (existsSync(path) && readFileSync(path).equals(Buffer.from(data))) return
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, data)
}

/** The generated files of one target, with their manifest. */
export class BuiltTarget {
  readonly #target: Target
  readonly #folder: string
  readonly #manifestPath: string
  readonly #last: Manifest

  constructor(target: Target, folder = POOL, manifests = MANIFESTS) {
    this.#target = target
    this.#folder = folder
    this.#manifestPath = `${manifests}/${target.name}.json`
    this.#last = existsSync(this.#manifestPath)
      ? JSON.parse(readFileSync(this.#manifestPath, 'utf8'))
      : { sources: '', files: {} }
  }

  /** Checks the files' content too: a merge may have taken them from another branch than the manifest. */
  isCurrent(sources: string): boolean {
    return this.#last.sources === sources && Object.keys(this.#last.files).every(name => this.#isIntact(name))
  }

  /** Records the files as built from these sources without building them. */
  accept(sources: string): void {
    this.#save({ sources, files: this.#last.files })
  }

  async build(sources: string, useCache: boolean): Promise<void> {
    const files: Manifest['files'] = {}
    const last = Object.entries(this.#last.files)
    const output = (steps: string[]): Output => ({
      file: async (name, data) => {
        writeIfChanged(`${this.#folder}/${name}`, data)
        files[name] = [hashOf(Buffer.from(data)), ...steps]
      },
      cached: async (inputs, build) => {
        const step = hashOf(...inputs)
        const made = last.filter(([, hashes]) => hashes.includes(step, 1))
        if (!useCache || !made.length || !made.every(([name]) => this.#isIntact(name)))
          return build(output([step, ...steps]))
        for (const [name, hashes] of made)
          files[name] = [...hashes.slice(0, hashes.indexOf(step, 1) + 1), ...steps]
      },
    })
    await this.#target.build(output([]))
    for (const [name] of last) if (!(name in files)) rmSync(`${this.#folder}/${name}`, { force: true })
    this.#save({ sources, files })
  }

  #isIntact(name: string): boolean {
    const path = `${this.#folder}/${name}`
    return existsSync(path) && hashOf(readFileSync(path)) === this.#last.files[name][0]
  }

  #save({ sources, files }: Manifest): void {
    const rows = Object.keys(files)
      .sort()
      .map(name => `${JSON.stringify(name)}:${JSON.stringify(files[name])}`)
    writeIfChanged(this.#manifestPath, `{"sources":"${sources}","files":{\n${rows.join(',\n')}\n}}\n`)
  }
}
