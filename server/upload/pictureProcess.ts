/** The process that decodes large pictures for the server. */
import { constants, setPriority } from 'node:os'
import sharp from 'sharp'
import { type PictureKind, storedPictures } from './pictures.ts'

sharp.cache(false)
setPriority(constants.priority.PRIORITY_BELOW_NORMAL)
process.on('message', async ({ kind, bytes }: { kind: PictureKind; bytes: Uint8Array }) => {
  process.send!((await storedPictures(kind, bytes)) ?? null)
})
