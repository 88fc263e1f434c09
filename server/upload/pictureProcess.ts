/** The process that decodes pictures for the server. */
import { constants, setPriority } from 'node:os'
import sharp from 'sharp'
import { type PictureKind, storedPictures } from './pictures.ts'

export interface Answer {
  pictures: Map<string, Uint8Array> | undefined
  /** Bytes that the process holds now. */
  memory: number
}

/** The largest pictures take 75 MB. One that takes more is given up with the process. */
const MAX_MEMORY = process.memoryUsage.rss() + (88 << 20)
// A process that exits by itself waits until the picture is decoded.
setInterval(() => process.memoryUsage.rss() > MAX_MEMORY && process.kill(process.pid, 'SIGKILL'), 20)
// The server has ended, perhaps by force.
process.on('disconnect', () => process.exit())

sharp.cache(false)
setPriority(constants.priority.PRIORITY_BELOW_NORMAL)
let blocks: Uint8Array[] = []
/** Blocks of one upload, and its kind at the end. */
process.on('message', async (message: Uint8Array | PictureKind) => {
  if (typeof message !== 'string') return blocks.push(message)
  const bytes = Buffer.concat(blocks)
  blocks = []
  // The blocks would stay in memory until it is done.
  globalThis.gc?.()
  const pictures = await storedPictures(message, bytes)
  globalThis.gc?.()
  process.send!({ pictures, memory: process.memoryUsage.rss() } satisfies Answer)
})
