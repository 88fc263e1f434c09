/*
 * Shows one famous match at a time in a small panel. A clip is loaded first and the panel appears
 * when the load is done, while a still picture appears at once. The current stage links the steps:
 * the load callback and the full video both read it, and hiding clears it.
 */
import type { Drawable, Item } from '#host/hud/types.ts'
import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import { stagePicture } from './pictures.ts'

/** The clip or picture of a famous match, which leads to its full video. */
export class MiniVideo {
  readonly #video: Drawable
  #stage: dataSubGame | null = null

  constructor(
    readonly appEnv: AppEnv,
    readonly panel: Item,
  ) {
    this.#video = panel.requireItem('ObjVideo').requireObj()
    this.#video.onVideoLoadDone = () => {
      // The load may end after `hide`, or after a stage without a clip was chosen; the panel then
      // stays as it is.
      if (!this.#stage?.def.miniVideo) return
      panel.setDisplay(1)
      this.#video.play()
    }
  }

  /** Shows the clip or picture of a famous match, and nothing for other stages. */
  show(stage: dataSubGame) {
    // Comes first, so that a stage without clip or picture leaves the panel hidden and the last
    // clip paused.
    this.hide()
    const { isClassic, miniVideo, miniPic, info, videoUrl } = stage.def
    if (!isClassic) return
    const { panel } = this
    const picture = panel.requireItem('ObjMiniPic')
    this.#stage = stage
    panel.requireItem('TxtVideoInfo').setText(info)
    panel.requireItem('ObjVideo').setDisplay(!!miniVideo)
    panel.requireItem('IconVideoPlay').setDisplay(!!videoUrl)
    picture.setDisplay(!miniVideo)
    if (miniVideo) this.#video.openVideo(this.appEnv.page.genPageURL(`video/${miniVideo}.mp4`))
    else if (miniPic) {
      picture.setTexURL(stagePicture(miniPic))
      panel.setDisplay(1)
    }
  }
  hide() {
    this.#stage = null
    this.#video.pause()
    this.panel.setDisplay(0)
  }

  openFullVideo() {
    const { appEnv } = this
    const stage = this.#stage
    if (!stage?.def.videoUrl) return
    const { codeName, stageIdx, gameInfo } = stage
    appEnv.createUserFBLogVO('OnMiniVideoClk', { groupId: gameInfo?.groupId, stage: codeName, stageIdx })
    appEnv.page.tqz.shellExec(stage.def.videoUrl)
    this.#video.pause()
  }
}
