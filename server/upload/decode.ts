/**
 * Turns an upload into the pictures to store. It runs in a process of its own, whose time and memory are limited, since
 * a file can be made to use up both.
 */
import { constants, setPriority } from 'node:os'
import sharp from 'sharp'
import { limits } from '../limits.ts'
import { copies, MAX_SIDE, type PictureKind } from './pictures.ts'

/** Turns a picture upright on a white background, and encodes it again, so that no metadata is left. */
async function decode(kind: PictureKind, upload: string, target: string) {
  sharp.block({ operation: ['VipsForeignLoad'] })
  const formats = ['Jpeg', 'Png', 'Webp', 'Nsgif']
  sharp.unblock({ operation: formats.map(format => `VipsForeignLoad${format}`) })
  const { data, info } = await sharp(upload, { limitInputPixels: limits.decoding.pixels, failOn: 'error' })
    .rotate()
    .flatten({ background: 'white' })
    .resize({ width: MAX_SIDE, height: MAX_SIDE, fit: 'inside', withoutEnlargement: true })
    .toColourspace('srgb')
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  const { width, height, channels } = info
  const picture = () => sharp(data, { raw: { width, height, channels } })
  await picture().jpeg({ quality: 88 }).toFile(`${target}.jpg`)
  for (const [tag, size] of copies[kind])
    await picture().resize(size(info)).jpeg({ quality: 85 }).toFile(`${target}${tag}.jpg`)
}

setPriority(constants.priority.PRIORITY_BELOW_NORMAL)
// Kills the process when it exceeds a limit. A normal exit would first wait until the picture is decoded.
setInterval(() => {
  const { user, system } = process.cpuUsage()
  const { cpuTime, memory } = limits.decoding
  if ((user + system) / 1000 > cpuTime || process.memoryUsage.rss() > memory)
    process.kill(process.pid, 'SIGKILL')
}, 10)
const [kind, upload, target] = process.argv.slice(1)
decode(kind as PictureKind, upload, target).then(
  () => process.exit(),
  (error: Error) => {
    console.error(error.message)
    process.exit(1)
  },
)
