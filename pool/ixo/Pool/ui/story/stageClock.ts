import type { Drawable, Item, ItemDesc } from '#host/hud/types.ts'
import type { Playing } from '#host/services/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { ROUND_FONT, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { CoinStage } from '../../game/story/stageRecord.ts'
import { pulse } from './pulse.ts'

/** Time left at which the clock counts as run out, ms. */
const TIME_UP = 100
const SIZE = 32

/** The clock's place in the top bar. The clock itself is created for each attempt. */
export const clockLayout = (y: number): ItemDesc => ({
  id: 'HudTime',
  pos: ['FW/2', y],
  w: 400,
  h: SIZE,
  ...MID,
  ui_event: 0,
})

/** The clock of a stage, with the time that is left or used. It starts with `run`, and ticks when little time is left. */
export class StageClock {
  #clock: Drawable | null = null
  #ticking: Playing | null = null

  /** `warnAt`: time left at which the clock starts to tick and flash, ms. */
  constructor(
    readonly ixo: Ixo,
    readonly box: Item,
    readonly warnAt: number,
    readonly onTimeUp: () => void,
  ) {
    ixo.loadAudio('Clock', 'ixo/Pool/audio/clock.wav')
    ixo.loadAudio('Timeout', 'ixo/Pool/audio/wrong.wav')
  }

  /** Prepares the clock for an attempt. It stays hidden if the stage has no time limit and shows no time. */
  reset({ timeLimit = 0, showTime }: Pick<CoinStage, 'timeLimit' | 'showTime'>) {
    const { box } = this
    const { cssLib, txtLib } = this.ixo
    const { 剩余时间, 已用时间 } = txtLib.ZUVOziv
    const down = timeLimit > 0
    this.stop()
    box.clearChildren()
    box.setDisplay(down || !!showTime)
    const face = box.appendNewChild({
      type: 'icon',
      w: 400,
      h: SIZE,
      ...MID,
      obj: {
        type: 'timetext',
        ...(down
          ? { font: ROUND_FONT, style: 'b', prefix: 剩余时间 }
          : { font: cssLib.imgFont['32'], prefix: 已用时间 }),
        font_size: SIZE,
        color: WHITE,
        align_h: 1,
        align_v: 1,
        time: down ? timeLimit : 0,
        time_mode: down ? 1 : 0,
        pause: 1,
      },
      anis: [{ type: 'flash', color: [1, 0.15, 0.1, 1], speed: 2 }],
    })
    const clock = face.requireObj()
    this.#clock = clock
    if (!down) return
    clock.setMark(0, this.warnAt, 1)
    clock.setMark(1, TIME_UP, 2)
    clock.OnValMark = (_, tag) => (tag === 1 ? this.#warn(face) : this.#timeUp())
  }
  #warn(face: Item) {
    const { page, audios } = this.ixo
    this.#ticking ??= page.tqz.Audio.playItemEx(audios.Clock, -1)
    face.requireAni(0).startPlay()
  }
  #timeUp() {
    this.#silence()
    this.ixo.playAudio('Timeout')
    this.box.setDisplay(0)
    this.onTimeUp()
  }
  #silence() {
    this.#ticking?.stop()
    this.#ticking?.release()
    this.#ticking = null
  }

  run() {
    this.#clock?.setPause(0)
    this.#ticking?.resume()
  }
  pause() {
    this.#clock?.setPause(1)
    this.#ticking?.pause()
  }
  stop() {
    this.pause()
    this.#clock?.clearMarks()
    this.#silence()
  }

  /** The time on the clock, ms. */
  get time() {
    return this.#clock?.getTime() ?? 0
  }
  get seconds() {
    return Math.floor(this.time / 1000)
  }
  /** Whether the time has run out, for a clock that counts down. */
  get isUp() {
    return this.time <= TIME_UP
  }
  addSeconds(seconds: number) {
    this.#clock?.addTime(seconds * 1000)
    pulse(this.ixo.appEnv, this.box)
  }
}
