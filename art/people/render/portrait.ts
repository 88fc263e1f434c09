/*
 * Renders pictures by cutting them into bands of rows and sharing these among a few worker
 * threads. All shots go into one queue, from which a worker takes its next band after delivering
 * the last. Bands may finish in any order, since each is copied to its own place in the picture.
 */
import { Worker } from 'node:worker_threads'
import sharp, { type Sharp } from 'sharp'
import type { RenderJob } from './worker.ts'

const THREADS = 3
const ROWS_PER_JOB = 24
/** Worker threads do not inherit the TypeScript loader in Node 20. */
const START = `import('tsx/esm/api').then(({ register }) => {
  register()
  return import('${new URL('./worker.ts', import.meta.url)}')
})`

interface Shot {
  shows: RenderJob['shows']
  /** Pixels to a side. */
  size: number
}

/** Renders portraits of one person on a transparent background, in worker threads. */
export async function renderPortraits(name: string, shots: Shot[]): Promise<Sharp[]> {
  const pictures = shots.map(({ size }) => Buffer.alloc(size * size * 4))
  // A size of 100 gives five bands, the last one covering rows 96 to 99.
  const orders = shots.flatMap(({ shows, size }, shot) =>
    Array.from({ length: Math.ceil(size / ROWS_PER_JOB) }, (_, i) => ({
      shot,
      order: {
        shows,
        size,
        from: i * ROWS_PER_JOB,
        to: Math.min(size, (i + 1) * ROWS_PER_JOB),
      } satisfies RenderJob,
    })),
  )
  // The queue is touched on the main thread alone, so no band is handed out twice. A worker that
  // finds it empty is terminated, which settles its promise.
  const runWorker = () =>
    new Promise<void>((done, fail) => {
      const worker = new Worker(START, { eval: true, workerData: name })
      let at: (typeof orders)[number] | undefined
      const next = () => {
        at = orders.shift()
        if (at) worker.postMessage(at.order)
        else void worker.terminate().then(() => done())
      }
      worker.on('error', fail)
      worker.on('message', ({ from, colours }: { from: number; colours: Float32Array }) => {
        // A worker holds one order at a time, so the current order is the one this message
        // answers.
        const { size } = at!.order
        const picture = pictures[at!.shot]
        for (let i = 0; i < colours.length; i++) picture[from * size * 4 + i] = Math.round(colours[i] * 255)
        next()
      })
      next()
    })
  await Promise.all(Array.from({ length: THREADS }, runWorker))
  return shots.map(({ size }, i) => sharp(pictures[i], { raw: { width: size, height: size, channels: 4 } }))
}

/** Lays a picture on a disc of light in a colour. */
export async function onBackground(picture: Sharp, size: number, colour: string): Promise<Sharp> {
  const light = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}"><defs>
<radialGradient id="g" cy=".42" r=".8"><stop stop-color="#fff" stop-opacity=".14"/><stop offset=".45" stop-color="${colour}" stop-opacity="0"/><stop offset="1" stop-color="#140e0b" stop-opacity=".8"/></radialGradient>
</defs><rect width="${size}" height="${size}" fill="${colour}"/><rect width="${size}" height="${size}" fill="url(#g)"/></svg>`
  const input = await picture.png().toBuffer()
  // Encoding first fixes the composite: sharp would otherwise apply a caller's later resize before
  // it.
  return sharp(await sharp(Buffer.from(light)).composite([{ input }]).removeAlpha().png().toBuffer())
}
