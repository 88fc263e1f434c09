import { defineConfig } from 'vitest/config'
import { generate } from './tools/scripts.ts'

generate()

// The test runner tells failures with it, and Node 20 lacks it.
Object.assign(Map, { groupBy })
function groupBy<K, T>(entries: Iterable<T>, keyOf: (entry: T, index: number) => K) {
  const groups = new Map<K, T[]>()
  let index = 0
  for (const entry of entries) {
    const key = keyOf(entry, index++)
    const group = groups.get(key)
    if (group) group.push(entry)
    else groups.set(key, [entry])
  }
  return groups
}

const inBrowser = 'test/browser/**/*.test.ts'
const alone = '**/memory.test.ts'

export default defineConfig({
  test: {
    env: { TZ: 'Asia/Shanghai' },
    testTimeout: 120_000,
    hookTimeout: 60_000,
    // A busy machine fails no test.
    expect: { poll: { timeout: 20_000 } },
    projects: [
      {
        extends: true,
        // Nothing keeps state in modules, so the many scripts are read once for all files.
        test: {
          name: 'logic',
          isolate: false,
          include: ['**/*.test.ts'],
          exclude: ['**/node_modules/**', inBrowser, alone],
        },
      },
      // What has run before in the same process changes how code is compiled, and what that leaves in memory.
      { extends: true, test: { name: 'alone', include: [alone] } },
      // These share one browser and one server of the built pages. It draws by software, slowly on a busy machine.
      {
        extends: true,
        test: {
          name: 'browser',
          include: [inBrowser],
          globalSetup: 'test/browser/setup.ts',
          testTimeout: 300_000,
        },
      },
    ],
  },
})
