import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { MID } from '../../css/layers.ts'
import { PZGM, ROUND_FONT, WHITE } from '../../css/style.ts'

export type Outcome = 'win' | 'lose' | 'draw' | 'hiscore'

/** The video of a result. All languages but simplified Chinese have the one with English words. */
export const cupVideo = (outcome: Outcome, { lan }: Pick<CssLib, 'lan'>) =>
  `ixo/Pool/video/${outcome}${lan === 'CN' ? '' : '_en'}.mp4`

/** Rays behind a cup or a winner, hidden until `spinGlow`. */
export const glowLayout = (id: string, size: number): ItemDesc => ({
  type: 'icon',
  id,
  w: size,
  h: size,
  ...MID,
  display: 0,
  blend_mode: 2,
  obj: { type: 'image', spl: PZGM, image: 'img_glow' },
  anis: [
    { type: 'tmfx', id: 'AdRot', mode: 1 },
    { type: 'std', id: 'AdFade', play_mode: 1, ani_time: 20, fade_scale: 0.5, fade_alpha: 0 },
  ],
})
/** `speed`: radians a tick. */
export function spinGlow(glow: Item, speed: number) {
  glow.requireAni(1).fadeIn(20)
  glow.requireAni(0).startAni(2, [0, 0, speed], 0)
}

/** The video of a result, in front of its glow. */
export const cupLayout = (pos: ItemDesc['pos']): ItemDesc => ({
  id: 'BoxCup',
  pos,
  w: 300,
  h: 300,
  ...MID,
  children: [
    glowLayout('ImgGlow', 400),
    { type: 'icon', id: 'Video', w: 640, h: 640, ...MID, obj: { type: 'video', alpha: 1, loop: 0 } },
    {
      type: 'icon',
      id: 'TxtOutcome',
      pos: [0, 75],
      w: 640,
      h: 56,
      ...MID,
      obj: { type: 'text', font: ROUND_FONT, font_size: 56, color: WHITE, align_h: 1, align_v: 1 },
    },
  ],
})
/** Plays the video of a result in its `cupLayout`. `onLoaded` is called before it begins. */
export function playCup(box: Item, outcome: Outcome, { lan, txt }: CssLib, onLoaded = () => {}) {
  const video = box.requireItem('Video').requireObj()
  const words = box.requireItem('TxtOutcome')
  words.setText('')
  video.onVideoLoadDone = () => {
    // A video that has not come in time has no frames. Its words are shown without it.
    const { 结果胜利: win, 结果失败: lose } = txt
    if (!video.getFrameCount()) words.setText({ win, lose, draw: '', hiscore: '' }[outcome])
    onLoaded()
    video.play()
  }
  video.openVideo(cupVideo(outcome, { lan }))
}
