import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { fade, part } from '../widgets/parts.ts'

const CLIPS = ['ixo/Pool/video/video.mp4', 'ixo/Pool/video/video_alpha.mp4', 'ixo/Pool/video/video2.mp4']
/** Frames before the end of a clip at which the next one is opened, and ticks for the fade between them. */
const OVERLAP = 10
const FADE_TICKS = 20

/** Plays the clips in `cover` again and again, with two video players in turn. A clip that does not load ends this. */
export function addVideoWall(page: Page, cover: Item) {
  const screen = { type: 'video', loop: 0, alpha: 0, speed_factor: 2 } as const
  const players = ['Video', 'Video2'].map(id =>
    cover.appendNewChild(part(id, [0, 0], 'FW', 'FH', screen, { anis: [fade(60)] })),
  )
  let played = 0
  const openNext = () => players[played % 2].openVideo(page.genURL(CLIPS[played++ % CLIPS.length]))
  for (const player of players) {
    const video = player.requireObj()
    video.onVideoLoadDone = () => {
      const frames = video.getFrameCount()
      if (frames === 0) return
      video.setMarkedFrame(Math.max(1, frames - OVERLAP))
      player.fadeIn(FADE_TICKS)
      video.play()
    }
    video.onMarkedFrame = () => {
      player.fadeOut(FADE_TICKS)
      openNext()
    }
  }
  openNext()
}
