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

/** Extra views of the stage that serve as cameras. */
const VIEWS = [1, 2, 3, 4]
/** Ticks for which a clip stays beneath the next one. */
const OVERLAP = 30

/** The making of one video: plays its clips one after the other while the box is recorded. */
export class VideoRun {
  readonly table: RoundPlayer
  readonly allCamViews: VCRCamView[]
  /** Those that no clip holds; first in, first out. */
  readonly freeCamViews: VCRCamView[]
  curClipIdx = -1
  curClip: VCRClip | null = null
  oldClip: VCRClip | null = null
  isDone = false
  readonly #fname: string
  /** Of overlays that may outlast their clips. */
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
  /** Gives everything back. A video that is not complete is not saved. */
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

  /** The recording pauses until the table is ready. At most two clips are alive. */
  nextClip() {
    const clipVO = this.clips[++this.curClipIdx]
    this.oldClip?.clipEnd()
    this.hudVCR.recordPuase()
    this.oldClip = this.curClip
    // Better a hard cut than a clip without a picture.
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

  /** Returns its fade-out when that is left to its clip. */
  addOverlay(obj: ObjVO) {
    const { ixo, hudVCR } = this
    const setting = { ixo, bages: this.dataVCR.bages ?? {}, w: hudVCR.getW(), h: hudVCR.getH() }
    const fadeOut = showOverlay(hudVCR.requireItem('BoxObj'), obj, setting)
    if (!fadeOut || !obj.time || obj.time < 0) return fadeOut
    this.#timers.after(obj.time, fadeOut)
    return null
  }
}
