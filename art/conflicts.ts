import { execFileSync } from 'node:child_process'
import { MANIFESTS } from './output.ts'

const GENERATED = ['public/pool', 'public/images', MANIFESTS]

const git = (...args: string[]) => execFileSync('git', args, { encoding: 'utf8' })

/** Resets generated files to the checked-out commit, so that the build starts from one consistent state. */
export function discardConflicts(): void {
  const unmerged = git('diff', '--name-only', '--diff-filter=U', '-z').split('\0').filter(Boolean)
  const sources = unmerged.filter(file => !GENERATED.some(folder => file.startsWith(`${folder}/`)))
  if (sources.length) throw new Error(`resolve and "git add" these first: ${sources.join(', ')}`)
  // Staging first lets `restore` remove files that only the other side has.
  stageGenerated()
  git('restore', '--source=HEAD', '--staged', '--worktree', '--', ...GENERATED)
}

export function stageGenerated(): void {
  git('add', '--all', '--', ...GENERATED)
}
