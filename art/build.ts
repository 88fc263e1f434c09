/** `npm run art`: builds the targets whose sources have changed. `README.md` lists the options. */
import { parseArgs } from 'node:util'
import { discardConflicts, stageGenerated } from './conflicts.ts'
import { hashOf, SourceHasher } from './hash.ts'
import { findMissing } from './missing.ts'
import { BuiltTarget } from './output.ts'
import { writeSizes } from './sizes.ts'
import { targets } from './targets.ts'

/** Named targets are built from scratch; without names, whatever is out of date. */
async function build(names: string[], accept: boolean): Promise<void> {
  const unknown = names.filter(name => !targets.some(target => target.name === name))
  // A single misspelt name stops the run before any target is hashed or built, even if the other
  // names are valid.
  if (unknown.length) throw new Error(`unknown art target: ${unknown.join(', ')}`)
  const hasher = new SourceHasher()
  const isForced = names.length > 0
  for (const target of targets) {
    if (isForced && !names.includes(target.name)) continue
    // A target without `inputs` contributes an empty string here, so its hash depends on its
    // sources alone.
    const sources = hashOf(await hasher.hash(target.sources), target.inputs?.() ?? '')
    const built = new BuiltTarget(target)
    // Accepting takes precedence over building, and names still narrow which targets it applies
    // to.
    if (accept) built.accept(sources)
    else if (isForced || !built.isCurrent(sources)) {
      const start = performance.now()
      await built.build(sources, !isForced)
      console.log(`${target.name}: ${((performance.now() - start) / 1000).toFixed(1)} s`)
    }
  }
  await writeSizes()
}

const { values: options, positionals: names } = parseArgs({
  allowPositionals: true,
  options: { list: { type: 'boolean' }, accept: { type: 'boolean' }, resolve: { type: 'boolean' } },
})
if (options.list) {
  for (const [name, script] of [...(await findMissing())].sort()) console.log(`${name}  (${script})`)
} else {
  // This must come before the build: it throws while a source file is still unmerged, and it
  // resets the generated files, which would discard fresh output if it ran later.
  if (options.resolve) discardConflicts()
  await build(names, options.accept ?? false)
  // Reached only when the build succeeds; after an error, whatever was newly generated stays
  // unstaged.
  if (options.resolve) stageGenerated()
}
