import type { ClipVO } from '../../game/replay/videoScript.ts'
import { FrameTimers } from './frameTimers.ts'
import type { VCRCamView } from './vcrCamView.ts'
import type { VideoRun } from './videoRun.ts'

/** Plays one clip of a video script: its cameras, its length and its overlays. */
export class VCRClip {
  /** The cameras in the order of the clip's list. There are fewer if the director had no more. */
  camViews: VCRCamView[]
  clipOut = false
  #isStarted = false
  /** Functions that fade out the overlays of this clip. */
  #overlays: (() => void)[] = []
  readonly #timers: FrameTimers

  constructor(
    readonly run: VideoRun,
    readonly clipVO: ClipVO,
  ) {
    this.#timers = new FrameTimers(run.ixo.ixoForm)
    this.camViews = run.freeCamViews.splice(0, clipVO.cameras.length)
  }

  /** Called when the table shows the clip's round and phase. */
  OnRoundReady() {
    const { run, camViews } = this
    const { cameras, time, objs = [] } = this.clipVO
    for (const [i, view] of camViews.entries()) {
      const { useOldCam = 0 } = cameras[i]
      view.setColumn(i, camViews.length)
      view.resetCam(cameras[i], run.oldClip?.camViews[useOldCam - 1])
    }
    this.#isStarted = true
    // A phase that has ended already will not be reported again.
    if (time || run.table.isPhaseOver) this.#timers.after(time ?? 0, () => run.OnClipEnd(this))
    run.OnClipStart()
    this.#overlays = objs.flatMap(obj => run.addOverlay(obj) ?? [])
  }
  phaseEnd() {
    if (this.#isStarted && !this.clipVO.time) this.run.OnClipEnd(this)
  }

  /** Stops the cameras while the table changes. The pictures keep their last frame. */
  freezeClip() {
    for (const view of this.camViews) view.freezeCam()
  }
  /** Ends the clip after some ticks, in which the next clip fades in above it. */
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
