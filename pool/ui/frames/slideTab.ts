import type { ItemDesc, Slider, TextureBox } from '#host/hud/types.ts'
import { BAR_SPEED, BARS } from './bars.ts'
import { uiPadUITab } from './uiPadUITab.ts'

/** A tab page that comes in over another of its kind in upright bars. Beside any other page it is simply shown. */
export abstract class SlideTab extends uiPadUITab {
  r2tBox!: TextureBox
  #slide: { slider: Slider; before: SlideTab } | null = null

  protected newSlideBox(desc: ItemDesc): TextureBox {
    this.r2tBox = this.newBox<TextureBox>({ type: 'r2tex', use_r2tex: 0, ui_event: 1, ...desc })
    return this.r2tBox
  }

  override _onTabSwitchOut(next: uiPadUITab | null, from: number, to: number) {
    this.OnSlideDone()
    if (!(next instanceof SlideTab)) super._onTabSwitchOut(next, from, to)
  }
  override _onTabSwitchIn(before: uiPadUITab | null, from: number, to: number) {
    super._onTabSwitchIn(before, from, to)
    if (!(before instanceof SlideTab)) return
    this.grpUI?.OnTabSlideStart()
    const box = this.r2tBox
    box.toFront()
    box.setUIEvent(0)
    before.r2tBox.setUIEvent(0)
    before.r2tBox.setUseR2Tex(1)
    box.setUseR2Tex(2)
    const slider = this.appEnv.allocSlider('BarSlider', box, before.r2tBox)
    Object.assign(slider, BARS, { kind: to > from ? 0 : 1, OnSlideDone: () => this.OnSlideDone() })
    this.#slide = { slider, before }
    slider.startSlideIn(BAR_SPEED)
  }

  /** Ends the slide. Called at its end, and when the next switch cuts it short. */
  OnSlideDone() {
    if (!this.#slide) return
    const { slider, before } = this.#slide
    this.#slide = null
    this.appEnv.recycleSlider(slider, this.r2tBox)
    this.r2tBox.setUIEvent(1)
    this.r2tBox.setUseR2Tex(0)
    before.r2tBox.setUseR2Tex(0)
    before.r2tBox.setDisplay(0)
    this.grpUI?.OnTabSlideDone()
  }
}
