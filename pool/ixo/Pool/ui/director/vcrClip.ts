import type { ClipVO } from '../../game/replay/videoScript.ts'
import { FrameTimers } from './frameTimers.ts'
import type { VCRCamView } from './vcrCamView.ts'
import type { VideoRun } from './videoRun.ts'

/** Plays one clip of a video script: its cameras, its length and its overlays. */
export class VCRClip {
  /** In the order of the clip's cameras; fewer when the director has run out of them. */
  camViews: VCRCamView[]
  clipOut = false
  #isStarted = false
  /** Fade-outs of the overlays that go with the clip. */
  #overlays: (() => void)[] = []
  readonly #timers: FrameTimers

  constructor(
    readonly run: VideoRun,
    readonly clipVO: ClipVO,
  ) {
    this.#timers = new FrameTimers(run.ixo.ixoForm)
    this.camViews = run.freeCamViews.splice(0, clipVO.cameras.length)
  }

  /** The table shows the clip's round and phase. */
  OnRoundReady() {
    const { run, camViews } = this
    const { cameras, time, objs = [] } = this.clipVO
    for (const [i, view] of camViews.entries()) {
      const { useOldCam = 0 } = cameras[i]
      view.setColumn(i, camViews.length)
      view.resetCam(cameras[i], run.oldClip?.camViews[useOldCam - 1])
    }
    this.#isStarted = true
    // A phase that is over will not end again.
    if (time || run.table.isPhaseOver) this.#timers.after(time ?? 0, () => run.OnClipEnd(this))
    run.OnClipStart()
    this.#overlays = objs.flatMap(obj => run.addOverlay(obj) ?? [])
  }
  phaseEnd() {
    if (this.#isStarted && !this.clipVO.time) this.run.OnClipEnd(this)
  }

  /** Its pictures keep their last frame while the table changes. */
  freezeClip() {
    for (const view of this.camViews) view.freezeCam()
  }
  /** It stays this long beneath the next clip. */
  clipFadeOut(ticks: number) {
    this.#timers.cancel()
    this.#timers.after(ticks, () => this.clipEnd())
  }
  clipEnd() {
    if (this.clipOut) return
    this.clipOut = true
    this.#timers.cancel()
    for (const view of this.camViews) view.closeCamView()
    this.run.freeCamViews.push(...this.camViews.splice(0))
    for (const fadeOut of this.#overlays) fadeOut()
  }
}
