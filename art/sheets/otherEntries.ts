/*
 * Writes the captions and room buttons for each language, then three short video clips that are
 * the same for all. The sheets go through `writeSheet`. For a clip, a cloth with balls is drawn
 * once as a still picture, and `ffmpeg` moves a smaller frame across it, so the motion is that of
 * a camera and the balls themselves lie still.
 */
import { execFileSync } from 'node:child_process'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import sharp from 'sharp'
import { box } from '../draw/buttons.ts'
import { group, svg } from '../draw/svg.ts'
import { cloth, lyingBall } from '../draw/table.ts'
import { type SheetSource, still, writeSheet } from '../sheet.ts'
import type { Output } from '../target.ts'
import { type Lang, title, words } from '../text/words.ts'

/**
 * The inner keys are used twice, to find the text and to form the sprite's name, so they must be
 * the same in each language.
 */
const WORDS = {
  cn: { offline: '离线游戏', online: '在线游戏', room: '玩家对战', contest: '大奖赛' },
  en: { offline: 'Offline games', online: 'Online games', room: 'VS players', contest: 'Grand Prix' },
  tw: { offline: '離線遊戲', online: '在線遊戲', room: '玩家對戰', contest: '大獎賽' },
}

const captions = (lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/crui_${lang}.spl`,
  sprites: (['offline', 'online'] as const).map(name =>
    still(`txt_main_${name}`, 500, 50, words(WORDS[lang][name], 250, 39, 42, { lang })),
  ),
})

/**
 * 'cn' has the bare name `hui.spl`, the others add their language, as in `hui_en.spl`. The index
 * picks the ball: 8 for 'room', 9 for 'contest'.
 */
const roomFaces = (lang: Lang): SheetSource => ({
  file: `ixo/Pool/images/${lang === 'cn' ? 'hui' : `hui_${lang}`}.spl`,
  sprites: (['room', 'contest'] as const).map((name, i) =>
    still(
      `btnr_${name}`,
      450,
      342,
      group(
        box(450, 342, 30),
        lyingBall(8 + i, 225, 95, 130),
        title(WORDS[lang][name], 225, 215, 52, { lang }),
      ),
    ),
  ),
})

/** The cloth that the clips fly over, and the part of it that a frame shows. */
const CLOTH = { w: 900, h: 1950 }
/**
 * Must stay smaller than `CLOTH`: the difference, 150 by 326, is all the room the flight has.
 */
const FRAME = { w: 750, h: 1624 }
/**
 * Sets both the length of the clip and the pace of the flight, so the frame arrives just as the
 * clip ends.
 */
const SECONDS = 6
/** Each clip's balls (number, x, y), and where its flight goes from and to, as shares of the room around the frame. */
const CLIPS: Record<string, { balls: [number, number, number][]; x: [number, number]; y: [number, number] }> =
  {
    video: {
      balls: [
        [8, 190, 520],
        [0, 700, 1180],
        [3, 250, 1480],
      ],
      x: [0, 1],
      y: [0, 0.6],
    },
    video_alpha: {
      balls: [
        [9, 720, 480],
        [2, 170, 900],
        [0, 640, 1500],
      ],
      x: [1, 0.3],
      y: [1, 0],
    },
    video2: {
      balls: [
        [1, 160, 1250],
        [5, 740, 820],
        [0, 300, 420],
      ],
      x: [0.2, 0.8],
      y: [0.2, 1],
    },
  }

/** Needs `ffmpeg`. */
async function writeClips(out: Output) {
  const folder = await mkdtemp(join(tmpdir(), 'clips-'))
  const [picture, clip] = [join(folder, 'cloth.png'), join(folder, 'clip.mp4')]
  // Writes a formula for `ffmpeg`, where `t` is the time in seconds. For the height of 'video' it
  // is 326 times a share rising from 0 to 0.6: 0 at the start, 97.8 after 3 seconds, 195.6 at the
  // end. The brackets around the difference allow for a negative one, as when a flight runs from 1
  // to 0.3.
  const along = ([from, to]: [number, number], room: number) =>
    `${room}*(${from}+(${to - from})*t/${SECONDS})`
  for (const [name, { balls, x, y }] of Object.entries(CLIPS)) {
    const { w, h } = CLOTH
    const table = group(cloth(w, h, w / 2, h * 0.45, h * 0.6), ...balls.map(ball => lyingBall(...ball, 190)))
    const drawing = svg(w, h, table, 1)
    // The key holds the whole text of the drawing and the flight's settings, so moving a ball or a
    // flight gives a new key.
    await out.cached([name, drawing, x, y, FRAME, SECONDS], async out => {
      // All clips use the same two temporary files, so they must be made one after another; `-y`
      // lets `ffmpeg` replace the last clip.
      await sharp(Buffer.from(drawing)).toFile(picture)
      const flight = `crop=${FRAME.w}:${FRAME.h}:${along(x, w - FRAME.w)}:${along(y, h - FRAME.h)},scale=376:812`
      // Split at the spaces, so no single option may contain one. `yuv420p` needs even sides,
      // which 376 and 812 are, and `+faststart` puts the index first so that playing can begin
      // early.
      const options = `-t ${SECONDS} -c:v libx264 -crf 26 -pix_fmt yuv420p -movflags +faststart`.split(' ')
      // Runs without a shell, so the brackets and stars of `flight` need no quoting, and it throws
      // if `ffmpeg` fails. `-loop 1` repeats the picture without end; only `-t` stops it.
      execFileSync('ffmpeg', [
        ...'-v error -y -loop 1 -r 30 -i'.split(' '),
        picture,
        '-vf',
        flight,
        ...options,
        clip,
      ])
      await out.file(`ixo/Pool/video/${name}.mp4`, await readFile(clip))
    })
  }
  await rm(folder, { recursive: true })
}

export async function build(out: Output) {
  for (const lang of ['cn', 'en', 'tw'] as const) {
    await writeSheet(captions(lang), out)
    await writeSheet(roomFaces(lang), out)
  }
  await writeClips(out)
}
