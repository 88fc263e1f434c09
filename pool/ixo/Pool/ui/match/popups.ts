import type { Animation, Color, Drawable, Item } from '#host/hud/types.ts'
import { EASE, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import { scoreEffects } from './scoreEffects.ts'

/** Time between two pop-ups in ms, and distance between them in HUD units. */
export const POPUP_GAP = 500
const STEP = 50

interface ScoreHud extends Item {
  objText: Drawable
  adIn: Animation
  adOut: Animation
}

interface PopOptions {
  /** Set for a penalty. */
  red?: unknown
  color?: Color
  /** Time for which the pop-up does not move, ms. */
  stay?: number
  /** Distance of the first pop-up below the middle of the page. */
  below?: number
  /** Ticks in which the pop-up floats away. */
  fade?: number
  /** `leaving` is called when the pop-up starts to float away, and `gone` when it has disappeared. */
  leaving?(): void
  gone?(): void
}

/** Shows the points of a shot as lines in the middle of the page, one after the other. */
export class ScorePopups {
  /** Number of pop-ups in the present series. */
  waitFX = 0
  /** Items that are free for the next pop-ups. */
  freeScoreHuds: ScoreHud[] = []
  readonly #effects: readonly number[]

  constructor(
    readonly ixo: Ixo,
    readonly uiBox: Item,
  ) {
    const { appEnv } = ixo
    this.#effects = scoreEffects(appEnv.effects)
    for (const n of [1, 2, 3, 4]) appEnv.loadAudio(`Score${n}`, `audio/score${n}.wav`)
    appEnv.loadAudio('Error', 'ixo/Pool/audio/wrong.wav')
  }

  /** Queues a pop-up. `func` is called when it has disappeared; `red` marks a penalty. */
  addScoreHud(text: string, func?: (() => unknown) | null, red?: unknown) {
    const slot = this.waitFX++
    const gone = () => {
      func?.()
      this.waitFX = Math.max(0, this.waitFX - 1)
    }
    this.ixo.ixoForm.setTimeout(slot * POPUP_GAP, () => this.pop(text, slot, { red, gone }), this)
  }

  /** Shows a pop-up at once. `slot` is its place in the series. */
  pop(text: string, slot: number, options: PopOptions) {
    const { red, color = WHITE, stay, below = 0, fade = 30, leaving, gone } = options
    const { appEnv, ixoForm } = this.ixo
    const [w, h] = appEnv.scrSize
    const hud = this.freeScoreHuds.pop() ?? this.#newHud()
    const place = [w / 2, h / 2 + below + slot * STEP]
    const leave = () => {
      hud.adOut.fadeOut(fade, EASE.linear)
      leaving?.()
    }
    hud.objText.setText(text)
    hud.objText.setColor(color)
    hud.setPos(place)
    hud.adIn.setFadeInPos(place)
    hud.adIn.OnFadeDone = () => (stay ? ixoForm.setTimeout(stay, leave, this) : leave())
    hud.adOut.OnFadeDone = shown => {
      if (shown) return
      this.freeScoreHuds.push(hud)
      gone?.()
    }
    appEnv.playAudio(red ? 'Error' : `Score${Math.min(slot, 3) + 1}`)
    appEnv.sfxFlash.show(null, null, [1, 1, 1, 0.3])
    hud.adIn.fadeIn(0, EASE.overshoot)
    for (const id of this.#effects) appEnv.effects.addEffectOn(id, hud, [0, 0, 0], 0)
  }

  #newHud() {
    const { imgFont, txtSize } = this.ixo.cssLib
    const fade = { type: 'std', play_mode: 1, fade_alpha: 0 }
    const hud = this.uiBox.appendNewChild<ScoreHud>({
      type: 'icon',
      w: 'FW',
      h: txtSize.large,
      anchor_h: 1,
      anchor_v: 1,
      display: 0,
      ui_event: 0,
      obj: { type: 'text', font: imgFont['40'], font_size: 40, align_h: 1, align_v: 1 },
      anis: [
        { ...fade, id: 'AdIn', ani_time: 20, fade_scale: 0.5 },
        { ...fade, id: 'AdOut', fade_pos: [0, -100] },
      ],
    })
    return Object.assign(hud, {
      objText: hud.requireObj(),
      adIn: hud.requireAni(0),
      adOut: hud.requireAni(1),
    })
  }

  /** Shows everything that a shot has earned, in a fixed order. */
  showEarned(vo: RndVO, combo: number) {
    const { ZUVOziv: t } = this.ixo.txtLib
    const add = (points: number | undefined, text: (points: number) => string) => {
      if (points && points > 0) this.addScoreHud(text(points))
    }
    if (vo.shotScore && vo.shotScore > 0) {
      add(vo.ballScore, points => t.落袋奖励(vo.dropBallNum ?? 0, points))
      add(vo.coinScore, points => t.金币奖励(vo.coinNum ?? 0, points))
      add(vo.idrtScore, t.反弹奖励)
      add(vo.passScore, t.组合奖励)
      add(vo.multiBall, () => t.一杆多球(vo.multiBallScore ?? 0))
      add(vo.justBallScore, t.慢球奖励)
      add(vo.stopBallScore, t.千钧一发)
      add(vo.speedBallScore, t.快球奖励)
      add(vo.comboScore, () => t.连杆奖励2(combo))
    }
    for (const text of this.ixo.gameLogic.extraPopups()) this.addScoreHud(text)
  }
}
