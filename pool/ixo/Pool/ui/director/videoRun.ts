import type { TextureBox } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { dataVCR } from '../../game/replay/dataVCR.ts'
import type { ClipVO, ObjVO } from '../../game/replay/videoScript.ts'
import { newFilmName } from '../playback/filmView.ts'
import { FrameTimers } from './frameTimers.ts'
import { showOverlay } from './overlays.ts'
import { RoundPlayer } from './roundPlayer.ts'
import { VCRCamView } from './vcrCamView.ts'
import { VCRClip } from './vcrClip.ts'

/** Numbers of the stage's extra views that are used as cameras. */
const VIEWS = [1, 2, 3, 4]
/** Ticks for which a clip stays visible below the next one. */
const OVERLAP = 30

/** Makes one video: plays its clips one after the other, and records them. */
export class VideoRun {
  readonly table: RoundPlayer
  readonly allCamViews: VCRCamView[]
  /** Cameras that no clip uses. The one that has been free longest is taken first. */
  readonly freeCamViews: VCRCamView[]
  curClipIdx = -1
  curClip: VCRClip | null = null
  oldClip: VCRClip | null = null
  isDone = false
  readonly #fname: string
  /** Timers for overlays that can stay longer than their clip. */
  readonly #timers: FrameTimers

  constructor(
    readonly ixo: Ixo,
    readonly dataVCR: dataVCR,
    readonly clips: readonly ClipVO[],
    readonly hudVCR: TextureBox,
  ) {
    this.#fname = newFilmName(ixo.page)
    this.#timers = new FrameTimers(ixo.ixoForm)
    this.table = new RoundPlayer(ixo, dataVCR, {
      beforeLayout: () => this.oldClip?.freezeClip(),
      phaseEnded: () => this.curClip?.phaseEnd(),
    })
    const views = VIEWS.flatMap(index => ixo.stage.getExView(index) ?? [])
    this.allCamViews = views.map(view => new VCRCamView(ixo, view, hudVCR.requireItem('BoxView')))
    this.freeCamViews = [...this.allCamViews]
  }

  start() {
    this.hudVCR.recordStart(this.#fname, 30, 10_240, 1)
    this.nextClip()
  }
  /** Stops the recording, and frees everything. An unfinished video is not saved. */
  stop() {
    const { hudVCR } = this
    this.#end()
    this.table.stop()
    this.#timers.cancel()
    for (const { camView } of this.allCamViews) camView.bind2GraphicImg(null)
    for (const id of ['BoxView', 'BoxObj']) hudVCR.requireItem(id).clearChildren()
  }
  #end() {
    this.isDone = true
    this.hudVCR.recordEnd()
    this.oldClip?.clipEnd()
    this.curClip?.clipEnd()
  }

  // ----------------------------------------------------------------------------------------------------- clips

  /** Starts the next clip. The recording pauses until the table is ready. No more than two clips exist at a time. */
  nextClip() {
    const clipVO = this.clips[++this.curClipIdx]
    this.oldClip?.clipEnd()
    this.hudVCR.recordPuase()
    this.oldClip = this.curClip
    // If no camera is free, the old clip ends at once, since the new one needs a picture.
    if (!this.freeCamViews.length) this.oldClip?.clipEnd()
    const clip = new VCRClip(this, clipVO)
    this.curClip = clip
    this.table.enterRound(clipVO, () => clip.OnRoundReady())
    this.oldClip?.clipFadeOut(OVERLAP)
  }
  OnClipStart() {
    this.hudVCR.recordResume()
  }
  OnClipEnd(clip: VCRClip) {
    if (clip !== this.curClip || this.isDone) return
    if (this.curClipIdx < this.clips.length - 1) this.nextClip()
    else this.#save()
  }
  #save() {
    const { ixo } = this
    const { tqz } = ixo.page
    const saved = (ok: 0 | 1) => {
      if (!ok && !ixo.deadOut) ixo.appEnv.inform(ixo.txtLib.录像失败)
    }
    tqz.DBOut('Record end!')
    this.#end()
    tqz.System.saveVideoToPhotosAlbum(`temp://${this.#fname}`, saved, this)
  }

  /** Adds an overlay. If it ends with its clip, a function that fades it out is returned. */
  addOverlay(obj: ObjVO) {
    const { ixo, hudVCR } = this
    const setting = { ixo, bages: this.dataVCR.bages ?? {}, w: hudVCR.getW(), h: hudVCR.getH() }
    const fadeOut = showOverlay(hudVCR.requireItem('BoxObj'), obj, setting)
    if (!fadeOut || !obj.time || obj.time < 0) return fadeOut
    this.#timers.after(obj.time, fadeOut)
    return null
  }
}
