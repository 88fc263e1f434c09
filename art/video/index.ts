/*
 * Renders each film of FILMS in Chinese and in English and stores it as an MP4. The frames are
 * first made as SVG text, which also goes to `out.cached` with the filter and the flags, as what
 * the video depends on. Then `encode` turns them into PNGs in a temporary folder and has ffmpeg
 * join them.
 */
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { type Graphic, svg } from '../draw/svg.ts'
import { installPackages, run } from '../programs.ts'
import type { Output } from '../target.ts'
import { FILMS, frameOf, SIDE } from './results.ts'

const FPS = 30
const SECONDS = 2
/** Browsers play no transparent MP4, so a frame has its colours above and its opacity, as grey, below. */
const STACK =
  '[0]split[colour][alpha];[alpha]alphaextract,format=rgb24[grey];[colour]format=rgb24[rgb];[rgb][grey]vstack'
/**
 * One thread and `-bitexact` keep the output the same for the same frames.
 */
const ENCODING = '-c:v libx264 -threads 1 -crf 24 -pix_fmt yuv420p -movflags +faststart -bitexact'.split(' ')

async function encode(frames: readonly string[]): Promise<Uint8Array> {
  await installPackages('making videos', ['ffmpeg'], ['/usr/bin/ffmpeg'])
  const folder = await mkdtemp(join(tmpdir(), 'video-'))
  try {
    await Promise.all(
      frames.map(async (frame, i) =>
        writeFile(join(folder, `${i}.png`), await sharp(Buffer.from(frame)).png().toBuffer()),
      ),
    )
    const file = join(folder, 'video.mp4')
    // `-r` before `-i` sets the rate at which the images are read. At ffmpeg's default of 25, the
    // 60 frames would last 2.4 s.
    await run(
      'ffmpeg',
      '-r',
      String(FPS),
      '-i',
      join(folder, '%d.png'),
      '-filter_complex',
      STACK,
      ...ENCODING,
      file,
    )
    // Without `await`, the folder would be removed before the file is read.
    return await readFile(file)
  } finally {
    await rm(folder, { recursive: true })
  }
}

const framesOf = (at: (time: number) => Graphic) =>
  Array.from({ length: FPS * SECONDS }, (_, i) => svg(SIDE, SIDE, at(i / FPS), 1))

export async function build(out: Output) {
  for (const [name, film] of Object.entries(FILMS))
    for (const lang of ['cn', 'en'] as const) {
      const frames = framesOf(time => frameOf(film, lang, time))
      const file = `ixo/Pool/video/${name}${lang === 'en' ? '_en' : ''}.mp4`
      await out.cached([file, frames, STACK, ENCODING], async to => to.file(file, await encode(frames)))
    }
}
