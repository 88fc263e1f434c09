import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, GMXS, WHITE } from '#pool/ui/css/style.ts'
import type { SoloSnooker } from '../../game/snooker/soloSnooker.ts'
import { MAXIMUM } from '../../game/snooker/table.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import { handLook, startSway } from '../aim/tipLayout.ts'
import { SnookerRows } from '../match/bars/snookerRows.ts'
import { topLine } from '../story/layout.ts'

const BUTTON = [50, 50]
const BEAT_Y = 200
/** Time for which the line about beaten players stays, ms. */
const BEAT_STAY = 1500
/** Distance from which the line slides in from the left, and to which it leaves on the right. */
const BEAT_SLIDE = 375
const USED_UP = [1, 0.3, 0.25, 1]
const SHADOW = { shader: 'shader://FontShdow2', shadow_color: [0, 0, 0, 0.5] }

/** What these screens add to the top bar. */
export const breakLayout = (undo: () => void): ItemDesc[] => [
  topLine('HudScore', 48, 56, { style: 'b' }),
  { id: 'BoxAllBall', pos: ['FW/2', 115], w: 360, h: 24, ...MID },
  roundButton('BtnUndo', 'btn_undo', undo, {
    pos: BUTTON,
    down_scale: 0.95,
    children: [{ ...topLine('HudUndo', 0, 36, { style: 'b', align_h: 0 }), pos: [106, 0], w: 100 }],
  }),
  roundButton('BtnRefill', 'btn_undoplay', undo, { pos: BUTTON, down_scale: 0.95, display: 0 }),
  {
    ...topLine('DefeatBox', BEAT_Y, 34, SHADOW),
    w: 'FW',
    h: 60,
    display: 0,
    anis: [fade(20, 0, 0), { type: 'tmfx', mode: 'scale' }],
  },
  { ...handLook({ hand: 'still', pos: [80, 90] }), id: 'ImgUndoTip' },
]

/** The score, the ball bar, the undo button with its hint, and a line that says how many players have been beaten. */
export class BreakHud {
  readonly rows: SnookerRows
  #canRefill = false
  #beatTimer: Handle = 0

  constructor(
    private readonly logic: SoloSnooker,
    private readonly box: Item,
  ) {
    this.rows = new SnookerRows(logic, box.requireItem('BoxAllBall'))
    startSway(box.requireItem('ImgUndoTip'), [-30, -18], [0, 0])
    box.requireItem('BtnReset').setDisplay(0)
  }

  /** `canRefill`: the player can get new undos after he has used all. */
  update(canRefill: boolean) {
    const { box, logic } = this
    const count = Math.max(logic.undoCount, 0)
    this.#canRefill = canRefill && !count
    this.rows.show()
    box.requireItem('HudScore').setText(`${logic.playerScores[0]} / ${MAXIMUM}`)
    box.requireItem('HudUndo').setText(count)
    box.requireItem('HudUndo').setColor(count ? WHITE : USED_UP)
    box.requireItem('BtnUndo').setEnable(count ? 1 : 0)
  }
  showUndo(on: boolean) {
    this.box.requireItem('BtnUndo').setDisplay(on && !this.#canRefill)
    this.box.requireItem('BtnRefill').setDisplay(on && this.#canRefill)
  }
  showUndoTip(on: boolean) {
    this.box.requireItem('ImgUndoTip').setDisplay(on)
  }

  showBeaten(percent: number) {
    const { ixoForm, txtLib } = this.logic.ixo
    const line = this.box.requireItem('DefeatBox')
    line.setTextEx([
      { obj: { type: 'image', spl: GMXS, image: 'icon_80_defeat2' }, ow: 52, oh: 52, dw: 64, av: 1 },
      { t: ` ${txtLib.结算激励2_1}`, av: 1 },
      { t: `${percent}%`, font_size: 44, av: 1 },
      { t: txtLib.结算激励2_2, av: 1 },
    ])
    const slide = line.requireAni(0)
    const leave = () => {
      slide.setFadePos([BEAT_SLIDE, 0])
      slide.fadeOut(0, EASE.brake)
    }
    slide.OnFadeDone = shown => shown && line.requireAni(1).startAni(4, [1.3, 1.3, 1.3], 10)
    slide.setFadePos([-BEAT_SLIDE, 0])
    slide.fadeIn(0, EASE.brake)
    ixoForm.clearTimeout(this.#beatTimer)
    this.#beatTimer = ixoForm.setTimeout(BEAT_STAY, leave, this)
  }
}
