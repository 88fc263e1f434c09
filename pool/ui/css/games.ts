/*
 * Builds descriptions of game pictures and captioned game buttons, each holding both the first
 * look and the methods of the item made from it. `OnCreate` looks up the drawables and keeps them
 * on the item. The setters write to those drawables, so they work only once `OnCreate` has run. A
 * picture's address comes from the same function at the start and on later changes, which keeps
 * file names consistent.
 */
import type { Color, DescOf, Drawable, Key, Size, TextRun } from '#host/hud/types.ts'
import { Edits } from './edits.ts'
import { centredButton, label, slices, smart } from './layers.ts'
import { BLACK, PZGM, WHITE } from './style.ts'
import type { Place } from './texts.ts'
import { type Marked, marks } from './unreadMarks.ts'

interface IxoBox extends Marked {
  objPhoto: Drawable
  ixo: string
  mode: string
  setIXO(ixo: string, mode?: string): void
}
/**
 * The four drawables show one caption: at rest, its shadow, pressed and disabled. `_text` holds
 * the plain string that `getText` returns.
 */
export interface GameButton extends Key {
  objTextU: Drawable
  objTextUS: Drawable
  objTextD: Drawable
  objTextG: Drawable
  _text: string
}

/** End of a picture's file name. Each picture lies on the server and in the package in three sizes. */
export const suffix = (size: number) => (size > 128 ? '_256' : size > 64 ? '_128' : '_64')
/** Tint of game buttons: brown on their light art, so that white captions can be read. */
const GAME_BUTTON_TINT = [0.5, 0.36, 0.26, 1]
const GREY = [0.4, 0.4, 0.4, 1]

/** Pictures and buttons of games. */
export class Games extends Edits {
  boxIXOPic(pos: Place, id: string, s: number, ixo: string, mode = ''): DescOf<IxoBox> {
    // An empty `kind` drops its underscore too: code `a` at size 100 gives `images/ixo/a_128.png`,
    // and with kind `b` it gives `images/ixo/a_b_128.png`.
    const address = (code: string, kind: string, size: number) =>
      `${this.ixoPrefix}${code}${kind && `_${kind}`}${suffix(size)}.png`
    return {
      type: 'icon',
      id,
      pos,
      w: s,
      h: s,
      obj: { type: 'image', id: 'ObjPic', tex_url: address(ixo, mode, s) },
      ixo,
      mode,
      ...marks(this, item => [item.getW() - 3, 3]),
      OnCreate(this: IxoBox) {
        this.objPhoto = this.requireObj()
      },
      // Takes the size from the item's present width, not from `s`, so a resized picture gets the
      // file that suits it. Leaving out `kind` clears the former mode.
      setIXO(this: IxoBox, code: string, kind = '') {
        this.ixo = code
        this.mode = kind
        this.objPhoto.setTexURL(address(code, kind, this.getW()))
      },
    }
  }

  /** Uncalled. */
  btnStdGame(pos: Place, id: string, w: Size, text: string, enable: 0 | 1): DescOf<GameButton> {
    // `shader` also picks the tint: an empty one gives the brown, any other the grey. Captions are
    // layered in the order given, so the shadow must come before the text it lies under.
    const stateOf = (smty: number, shader: string, captions: readonly [string, Color, number][]) =>
      smart(
        slices(PZGM, 'btn_bg', [32, 0, 32, 0], { smty, shader, color: shader ? GREY : GAME_BUTTON_TINT }),
        ...captions.map(([id, color, down]) =>
          label(this, 'big', text, color, { id, smtx: 30, smty: down, smtw: 'FW-60' }),
        ),
      )
    return {
      ...centredButton(pos, id, w, 96),
      enable,
      down_scale: 0.95,
      audio_down: 'audio/button2.wav',
      state_up: stateOf(0, '', [
        ['ObjTextUS', BLACK, 2],
        ['ObjTextU', WHITE, 0],
      ]),
      state_down: stateOf(2, '', [['ObjTextD', WHITE, 2]]),
      state_disabled: stateOf(0, 'shader://ImageGray', [['ObjTextG', [0.8, 0.8, 0.8, 1], 0]]),
      _text: text,
      OnCreate(this: GameButton) {
        this.objTextU = this.requireObj('ObjTextU')
        this.objTextUS = this.requireObj('ObjTextUS')
        this.objTextD = this.requireObj('ObjTextD')
        this.objTextG = this.requireObj('ObjTextG')
      },
      setText(this: GameButton, caption: string) {
        this._text = caption
        for (const obj of [this.objTextU, this.objTextUS, this.objTextD, this.objTextG]) obj.setText(caption)
      },
      // The shadow gets only the joined plain text, so nothing else that a run carries can change
      // its look.
      setTextEx(this: GameButton, runs: readonly TextRun[]) {
        this._text = runs.map(run => run.t ?? '').join('')
        for (const obj of [this.objTextU, this.objTextD, this.objTextG]) obj.setTextEx(runs)
        this.objTextUS.setText(this._text)
      },
      getText(this: GameButton) {
        return this._text
      },
    }
  }
}
