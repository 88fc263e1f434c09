import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const COMMANDS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge']
/** Below `/Applications` on a Mac. */
const APPS = ['Chromium', 'Google Chrome', 'Microsoft Edge']
/** Below the folders of programs on Windows. */
const PROGRAMS = [
  'Chromium/Application/chrome',
  'Google/Chrome/Application/chrome',
  'Microsoft/Edge/Application/msedge',
]

/** Full path of the browser for tests and benches: the one that CHROMIUM names, or the first that is there. */
export function findBrowser(): string | undefined {
  const { CHROMIUM, PATH = '', LocalAppData = '', ProgramFiles = '' } = process.env
  const programFolders = [ProgramFiles, `${ProgramFiles} (x86)`, LocalAppData]
  const places = [
    ...COMMANDS.flatMap(name => PATH.split(delimiter).map(folder => join(folder, name))),
    ...APPS.map(name => `/Applications/${name}.app/Contents/MacOS/${name}`),
    ...PROGRAMS.flatMap(name => programFolders.map(folder => join(folder, `${name}.exe`))),
  ]
  return CHROMIUM || places.find(existsSync)
}
