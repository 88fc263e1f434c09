/** The process that decodes large pictures for the server. */
import { constants, setPriority } from 'node:os'
import sharp from 'sharp'
import { type PictureKind, storedPictures } from './pictures.ts'

export interface Answer {
  pictures: Map<string, Uint8Array> | undefined
  /** Bytes that the process holds now. */
  memory: number
}

sharp.cache(false)
setPriority(constants.priority.PRIORITY_BELOW_NORMAL)
process.on('message', async ({ kind, bytes }: { kind: PictureKind; bytes: Uint8Array }) => {
  const pictures = await storedPictures(kind, bytes)
  process.send!({ pictures, memory: process.memoryUsage.rss() } satisfies Answer)
})
