import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import type { TestProject } from 'vitest/node'
import { findBrowser } from './find.ts'

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the one browser of all tests listens. */
    browser: string
    /** Address of the built pages. */
    pages: string
    /** Folder of the built pages. */
    built: string
  }
}

/** Software rendering is the same on every machine. */
export const SOFTWARE = [
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
  '--no-sandbox',
]
/** Microphone and camera are fake devices. */
const ARGS = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream', ...SOFTWARE]

/** Builds the pages and starts one server and one browser for all tests that need them. */
export default async function setup(project: TestProject) {
  const outDir = await mkdtemp(join(tmpdir(), 'pages-'))
  const rolldownOptions = { input: ['index.html', 'test.html'] }
  await build({
    logLevel: 'warn',
    build: { outDir, emptyOutDir: true, copyPublicDir: true, minify: false, rolldownOptions },
  })
  const server = await preview({
    build: { outDir },
    preview: { port: 0, host: '127.0.0.1' },
    logLevel: 'warn',
  })
  const browser = await chromium.launchServer({
    executablePath: findBrowser() ?? 'chromium',
    args: ARGS,
  })
  project.provide('browser', browser.wsEndpoint())
  project.provide('built', outDir)
  project.provide('pages', server.resolvedUrls!.local[0]!)
  return async () => {
    await browser.close()
    await server.close()
    await rm(outDir, { recursive: true })
  }
}
