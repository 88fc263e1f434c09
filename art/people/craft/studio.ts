/*
 * Renders one person's pictures by cutting them into bands of rows, which three worker threads
 * take from one shared queue. Their answers are written into a buffer per picture, and sharp wraps
 * these at the end. A separate step lays such a picture on a coloured ground.
 */
import { Worker } from 'node:worker_threads'
import sharp, { type Sharp } from 'sharp'
import type { Order } from './hand.ts'

const HANDS = 3
const BAND = 24
/** Node 20 does not pass on to threads that it reads TypeScript. */
const START = `import('tsx/esm/api').then(({ register }) => {
  register()
  return import('${new URL('./hand.ts', import.meta.url)}')
})`

export interface Shot {
  shows: Order['shows']
  /** Pixels to a side. */
  size: number
}

/** Takes pictures of one person on clear ground; a few threads share the rows. */
export async function photograph(name: string, shots: Shot[]): Promise<Sharp[]> {
  const pictures = shots.map(({ size }) => Buffer.alloc(size * size * 4))
  // The last band may be shorter: a size of 100 gives five bands, the last from 96 to 100.
  const orders = shots.flatMap(({ shows, size }, shot) =>
    Array.from({ length: Math.ceil(size / BAND) }, (_, i) => ({
      shot,
      order: { shows, size, from: i * BAND, to: Math.min(size, (i + 1) * BAND) } satisfies Order,
    })),
  )
  const hand = () =>
    new Promise<void>((done, fail) => {
      const worker = new Worker(START, { eval: true, workerData: name })
      // The one order this worker is busy with. The next is sent only after the answer has come,
      // so an answer belongs to this order.
      let at: (typeof orders)[number] | undefined
      const next = () => {
        at = orders.shift()
        if (at) worker.postMessage(at.order)
        else void worker.terminate().then(() => done())
      }
      worker.on('error', fail)
      worker.on('message', ({ from, colours }: { from: number; colours: Float32Array }) => {
        const { size } = at!.order
        const picture = pictures[at!.shot]
        // Colours must lie in 0 to 1, as a Buffer keeps only the low eight bits: 1.01 would become
        // 258 and be stored as 2.
        for (let i = 0; i < colours.length; i++) picture[from * size * 4 + i] = Math.round(colours[i] * 255)
        next()
      })
      // This first order is sent before the thread has loaded; it waits in the port until the
      // thread listens.
      next()
    })
  await Promise.all(Array.from({ length: HANDS }, hand))
  return shots.map(({ size }, i) => sharp(pictures[i], { raw: { width: size, height: size, channels: 4 } }))
}

/** Lays a picture on a disc of light in a colour. */
export async function onGround(picture: Sharp, size: number, colour: string): Promise<Sharp> {
  const light = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}"><defs>
<radialGradient id="g" cy=".42" r=".8"><stop stop-color="#fff" stop-opacity=".14"/><stop offset=".45" stop-color="${colour}" stop-opacity="0"/><stop offset="1" stop-color="#140e0b" stop-opacity=".8"/></radialGradient>
</defs><rect width="${size}" height="${size}" fill="${colour}"/><rect width="${size}" height="${size}" fill="url(#g)"/></svg>`
  const input = await picture.png().toBuffer()
  return sharp(await sharp(Buffer.from(light)).composite([{ input }]).removeAlpha().png().toBuffer())
}
