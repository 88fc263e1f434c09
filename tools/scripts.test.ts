/*
 * Gives findScripts small sources from memory and checks the paths it derives, or its error when
 * two files collide.
 */
import { expect, test } from 'vitest'
import { findScripts } from './scripts.ts'

const SCRIPT = 'export default () => {}'
const pathsOf = (files: Record<string, string>) => [...findScripts(new Map(Object.entries(files))).keys()]

// For example, ui/dlc/settings/uiSet.ts matches the folder ui/dlc/, so settings drops out. The
// last two have no path: one has its export only inside a comment, the other lies in ui/ outside
// ui/dlc/.
test.each([
  ['qev.ts', 'export { imports, install as default }', ['qev']],
  ['ui/dlc/settings/uiSet.ts', SCRIPT, ['ui/dlc/uiSet']],
  ['ixo/Pool/game/ai/aim/aiAimCue.ts', SCRIPT, ['ixo/Pool/game/ai/aiAimCue']],
  ['ixo/Pool/game/nine/9Ball.ts', 'export const imports = mode({})', ['ixo/Pool/game/9Ball']],
  ['ui/dlc/settings/title.ts', '/**\n * export default …\n */\nexport const title = 1', []],
  ['ui/app/app_env.ts', SCRIPT, []],
])('the script path of %s', (file, text, paths) => {
  expect(pathsOf({ [file]: text })).toEqual(paths)
})

test('two files with one script path are refused', () => {
  expect(() => pathsOf({ 'ui/dlc/a/uiSet.ts': SCRIPT, 'ui/dlc/b/uiSet.ts': SCRIPT })).toThrow(
    'pool/ui/dlc/a/uiSet.ts and pool/ui/dlc/b/uiSet.ts are both the script "ui/dlc/uiSet"',
  )
})
