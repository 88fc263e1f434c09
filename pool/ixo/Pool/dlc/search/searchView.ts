/*
 * Builds the search screen once, as a child of the game's UI box, and changes that box in place
 * until it is closed. While the search runs, its owner sets the count and the info text and starts
 * the waiting sound. `showOpponent` ends that state: rings, sound and cancel button go, and the
 * opponent comes in. The handle of the sound is kept between calls, and both `showOpponent` and
 * `close` give it up.
 */
import type { Item } from '#host/hud/types.ts'
import type { Playing } from '#host/services/types.ts'
import type { ShownUser, UserBox } from '#pool/ui/css/boxes.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import { effectId } from '../../ui/match/scoreEffects.ts'
import { PVP_Chip } from '../../ui/matchResult/chips.ts'
import { RINGS, searchLayout } from './layout.ts'
import { LiveStrip } from './liveStrip.ts'

const RING_TICKS = 150

/** What the player sees and hears of one search. */
export class SearchView {
  readonly box: Item
  readonly strip: LiveStrip
  readonly #appEnv
  #loop: Playing | null = null

  constructor({ appEnv, cssLib, gameUIBox }: uiPoolStart, cancel: () => void) {
    const { main, users } = appEnv.data
    this.#appEnv = appEnv
    this.box = gameUIBox.appendNewChild(searchLayout(cssLib, users.getUserInfo(main.userId), cancel))
    this.strip = new LiveStrip(appEnv, this.box.requireItem('Strip'))
    for (const [i, id] of RINGS.entries()) {
      const ripple = this.box.requireItem(id).requireAni(0)
      ripple.startAniEx([0, 0], 5.5, 0, RING_TICKS)
      // Spreads the starts evenly over one run of 150 ticks: with three rings they would wait 0,
      // 50 and 100 ticks.
      ripple.setPause((i * RING_TICKS) / RINGS.length)
      ripple.setRepeat(-1, 20)
    }
    this.box.fadeIn(10)
  }

  showCount(seconds: number) {
    this.box.requireItem('Count').setText(seconds)
  }
  showInfo(text: string) {
    this.box.requireItem('Info').setText(text)
  }
  playLoop() {
    const { page, sound } = this.#appEnv
    // A second call while the loop plays keeps the first handle; otherwise two loops would sound
    // and one could no longer be stopped.
    this.#loop ??= page.tqz.Audio.playItemEx(sound.items.MatchLoop, -1)
  }
  #stopLoop() {
    if (this.#loop) this.#appEnv.page.tqz.Audio.stop(this.#loop)
    // Cleared so that `close` after `showOpponent` does not stop the same sound twice.
    this.#loop = null
  }
  hideCancel() {
    const button = this.box.requireItem('BtnCancel')
    // Events go off before the fade, so that the fading button takes no more taps.
    button.setUIEvent(0)
    button.fadeOut(10)
  }

  /** The opponent takes the strip's place, and both stakes fly to the middle. */
  showOpponent(user: ShownUser) {
    const { box } = this
    const { effects } = this.#appEnv
    const [own, versus, opponent] = ['Own', 'VS', 'Opponent'].map(id => box.requireItem(id))
    this.strip.collapse()
    for (const id of RINGS) box.requireItem(id).requireAni(0).setRepeat(0, 0)
    opponent.requireItem<UserBox>('Pic').setUser(user)
    opponent.fadeIn(20)
    const chips = effectId(effects, PVP_Chip)
    const centre = [0, 0, 0]
    effects.addEffectOnAt(chips, own, centre, versus, centre, 30)
    effects.addPauseEftOnAt(chips, opponent, centre, versus, centre, 30)
    this.showInfo('')
    this.hideCancel()
    box.requireItem('Count').fadeOut(20)
    this.#stopLoop()
    this.#appEnv.playAudio('MatchEnd')
  }
  /** The box removes itself once it has faded out. */
  close() {
    this.#stopLoop()
    this.box.setUIEvent(0)
    this.box.fadeOut(20)
  }
}
