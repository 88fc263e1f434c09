/** `npm run clips -- [pattern]` films the first shots of each famous position's maximum break, for the stage map. */
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { build, preview } from 'vite'
import { FAMOUS } from '#pool/data/dlc/snooker/famous.ts'
import { findBrowser } from '../test/browser/find.ts'
import { lineOf } from '../test/snooker/lines.ts'

const FOLDER = 'public/pool/video'
const SIZE = { width: 300, height: 168 }
const FPS = 20
const FRAMES = 5 * FPS
/** Ticks from one frame to the next: the film runs a little faster than the game. */
const TICKS_A_FRAME = 5
/** A blank picture compresses to fewer characters than this. */
const BLANK = 10_000
const pattern = new RegExp(process.argv[2] ?? '')

const outDir = `.cache/clips-${process.pid}`
await build({
  logLevel: 'error',
  build: { outDir, copyPublicDir: true, rolldownOptions: { input: ['test.html'] } },
})
const server = await preview({ logLevel: 'error', build: { outDir }, preview: { port: 0 } })
const browser = await chromium.launch({
  executablePath: findBrowser() ?? 'chromium',
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader'],
})
try {
  const page = await browser.newPage({ viewport: SIZE })
  const run = <T>(code: string) => page.evaluate<T>(`{ const { clip } = host.running.page; ${code} }`)
  await page.goto(`${server.resolvedUrls?.local[0]}test.html?page=clip147`)
  await page.waitForFunction('window.host && (host.tick(6), host.running.page.clip?.isReady())', null, {
    polling: 20,
    timeout: 120_000,
  })
  // Shaders are compiled and the table fades in while frames are drawn.
  for (let i = 0; i < 30; i++) {
    await run('host.tick(6); host.draw()')
    await page.waitForTimeout(30)
  }
  /** Draws a frame. Null when nothing has changed: such a frame is not drawn, and leaves a blank picture. */
  async function capture() {
    const picture = await run<string>("host.draw(); document.querySelector('canvas').toDataURL('image/png')")
    return picture.length > BLANK ? Buffer.from(picture.split(',')[1], 'base64') : null
  }
  mkdirSync(FOLDER, { recursive: true })

  for (const code of Object.keys(FAMOUS).filter(code => pattern.test(code))) {
    const strokes = lineOf(code)
    const frames: Buffer[] = []
    await run(`clip.lay('${code}'); host.tick(30)`)
    while (frames.length < FRAMES) {
      const next = frames.length > FPS / 4 && !(await run('clip.isRunning()')) && strokes.shift()
      if (next) await run(`clip.strike(${next.angle}, ${next.power}, ${next.spin?.[1]})`)
      await run(`host.tick(${TICKS_A_FRAME - 1}); clip.holdCamera(); host.tick(1)`)
      const frame = (await capture()) ?? frames.at(-1)
      if (!frame) throw new Error('the table is not drawn')
      frames.push(frame)
    }
    const options = `-v error -y -f image2pipe -r ${FPS} -i - -s ${SIZE.width}x${SIZE.height} -c:v libx264 -crf 24 -pix_fmt yuv420p -movflags +faststart`
    execFileSync('ffmpeg', [...options.split(' '), `${FOLDER}/${code}.mp4`], { input: Buffer.concat(frames) })
    console.log(code)
  }
} finally {
  await browser.close()
  await server.close()
  execFileSync('rm', ['-r', outDir])
}
