/*
 * Checks which edits change a code hash, and which files a build makes again. The build test works
 * in a temporary folder, where each run starts from the manifest and files that the run before it
 * left. The names in `made` show which cached steps really ran.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { expect, onTestFinished, test } from 'vitest'
import { hashCode } from './hash.ts'
import { BuiltTarget } from './output.ts'
import type { Output } from './target.ts'

test('only a change of code changes the hash of a source', async () => {
  const hash = await hashCode(`import { a } from './a.ts'\nexport const b = a + 1`)
  expect(await hashCode(`import { a } from '../x.ts'\n/** Why. */\nexport const b: number = a+1`)).toBe(hash)
  expect(await hashCode(`import { a } from './a.ts'\nexport const b = a + 2`)).not.toBe(hash)
})

test('a build makes changed and damaged files only, and removes dropped ones', async () => {
  const root = mkdtempSync(`${tmpdir()}/art-`)
  onTestFinished(() => rmSync(root, { recursive: true }))
  const run = async (files: Record<string, string>) => {
    const made: string[] = []
    const build = async (out: Output) => {
      for (const [name, text] of Object.entries(files))
        await out.cached([name, text], out => {
          made.push(name)
          return out.file(name, text)
        })
    }
    // A new `BuiltTarget` for each run reads the manifest from disk, as a separate process would.
    const built = new BuiltTarget({ name: 'test', sources: [], build }, `${root}/out`, root)
    const sources = Object.values(files).join()
    if (!built.isCurrent(sources)) await built.build(sources, true)
    return made
  }
  expect(await run({ a: '1', b: '2', c: '3' })).toEqual(['a', 'b', 'c'])
  // The step for `a` has the same inputs and an intact file, so only `b` runs; `c` is no longer
  // named and gets deleted.
  expect(await run({ a: '1', b: '4' })).toEqual(['b'])
  expect(readdirSync(`${root}/out`)).toEqual(['a', 'b'])
  // The sources stay `1,4`, so only the check of the file's content can trigger this rebuild.
  writeFileSync(`${root}/out/a`, 'from another branch')
  expect(await run({ a: '1', b: '4' })).toEqual(['a'])
  expect(readFileSync(`${root}/out/a`, 'utf8')).toBe('1')
})
