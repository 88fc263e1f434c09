/*
 * Builds the foot of a chat and keeps its height right while the text grows, the keyboard moves or
 * the more panel opens. Event handlers only record what has changed, in `#textH`, `#keyboardH` and
 * `#isPanelOpen`, and then call `#layOut`, which works out every position from these fields. The
 * bar is as tall as the screen and is slid up or down, so that just its upper part shows. Typed
 * text goes to the chat session, and presses of the talk key go to the recorder.
 */
import type { Edit, Item, ItemDesc } from '#host/hud/types.ts'
import { label, MID, onTap, slices, smart } from '../../css/layers.ts'
import { GOLD, IXOUI, WHITE } from '../../css/style.ts'
import { FIELD_TEXT, fieldFrame } from '../../forms/fieldLook.ts'
import { paragraph } from './bubble.ts'
import { MorePanel, PANEL_H } from './morePanel.ts'
import type { uiChat } from './uiChat.ts'

const FIELD_X = 105
/** Space around the text field; `PADDING` is the space around the text in it. */
const MARGIN = 22
/**
 * Used above and below the text: the least text height of 44 gives a field of 76.
 */
const PADDING = 16
/** Least height of the text. One that is higher than `MAX_TEXT_H` scrolls inside its field. */
const MIN_TEXT_H = 44
const MAX_TEXT_H = 330
/**
 * Length of the slide when the panel or the keyboard moves the bar.
 */
const LIFT_TICKS = 10
/** Kinds of the on-screen keyboard. */
const TEXT = 0
const EMOJI = 1
const SEND_KEY = 3

/** The foot of a chat: the text field or the talk key, and the more panel. It grows upwards and follows the keyboard. */
export class InputLine {
  readonly edit: Edit
  readonly #bar: Item
  readonly #cover: Item
  readonly #panel: MorePanel
  #isPanelOpen = false
  #keyboardH = 0
  #imeType = TEXT
  #textH = MIN_TEXT_H

  constructor(
    readonly ui: uiChat,
    parent: Item,
  ) {
    // Shared by the cover and the panel, so both close the panel in the same way.
    const close = () => this.#showPanel(false)
    const { titleH, uiTopGap } = ui.appEnv.cssLib
    const top = titleH + uiTopGap
    // Catches taps on the chat above the bar while the panel or keyboard is up. It is added before
    // the bar and starts below the title, which stays usable.
    this.#cover = parent.appendNewChild({
      id: 'CloseBg',
      pos: [0, top],
      w: 'FW',
      h: `FH-${top}`,
      display: 0,
      ui_event: 1,
      ...onTap(close),
    })
    // The order matters from here: the edit and the panel's box are looked up inside the bar, and
    // `#layOut` needs the bar, the cover and the edit. It also calls `ui.keepFree`, so that must
    // work while this constructor is still running.
    this.#bar = parent.appendNewChild(this.#describe())
    this.edit = this.#item<Edit>('EdInput')
    this.#panel = new MorePanel(ui, this.#item('BoxFace'), close)
    this.#layOut(0)
  }
  #item<T extends Item = Item>(id: string) {
    return this.#bar.requireItem<T>(id)
  }

  #describe(): ItemDesc {
    const css = this.ui.appEnv.cssLib
    const { scrW, scrH, chatBoxH, txt } = css
    // Only a screen keyboard has a page of emojis.
    const hasEmojiKey = this.ui.page.tqz.System.getProperty('ScreenKeyboard') === '1'
    // The field gives up 90 for the emoji key. On a screen 750 wide it is 450 wide and ends at
    // 555, and the key, centred at 608, starts at 563. Without the key it ends at 645.
    const fieldW = scrW - (hasEmojiKey ? 300 : 210)
    // These act at the press: it ends the typing, and the line sinks with the keyboard before the finger is lifted.
    const key = (id: string, x: number, icon: string, press: () => void): ItemDesc => ({
      type: 'key',
      id,
      pos: [x, -chatBoxH / 2],
      w: 90,
      h: 100,
      ...MID,
      down_scale: 0.95,
      audio_down: 'audio/button4.wav',
      children: [
        {
          type: 'icon',
          id: 'Icon',
          w: 84,
          h: 84,
          ...MID,
          obj: { type: 'image', spl: IXOUI, image: `icon_80_${icon}` },
        },
      ],
      // Phase 0 is the press; the later phases are ignored.
      OnClick: phase => phase === 0 && press(),
    })
    const talkLook = (text: string, isDown: boolean) =>
      smart(
        {
          type: 'box',
          color: isDown ? [0.09, 0.42, 0.33, 1] : [0.24, 0.18, 0.13, 1],
          coner: 24,
          edge_w: 2,
          edge_color: GOLD,
        },
        label(css, 'big', text, WHITE),
      )
    // Lies in `Controls`, whose top is the lower edge of the line, so a negative y reaches up into
    // the line. It starts hidden and takes the field's place in talk mode.
    const talk: ItemDesc = {
      type: 'key',
      id: 'BtnTalk',
      pos: [FIELD_X, MARGIN - chatBoxH],
      w: fieldW,
      h: chatBoxH - 2 * MARGIN,
      display: 0,
      state_up: talkLook(txt.chat.按住说话, false),
      state_down: talkLook(txt.chat.松开结束, true),
      // Gets every phase, unlike the other keys, since the recorder must know of the release as
      // well as the press.
      OnClick: phase => this.ui.recorder.onBtnTalk(phase),
    }
    const edit: ItemDesc = {
      type: 'edit',
      id: 'EdInput',
      pos: [24, PADDING],
      w: fieldW - 48,
      h: MIN_TEXT_H,
      ...FIELD_TEXT,
      wrap: 1,
      auto_resize: 1,
      return_key_type: SEND_KEY,
      OnEditUpdate: () => this.#send(),
      // The text height is kept between 44 and 330: a reported 20 gives 44, 100 gives 104 and 400
      // gives 330. The bar jumps to its new height without a slide, so it keeps up with the
      // typing.
      OnEditBoxSize: (_, h) => {
        this.#textH = Math.min(MAX_TEXT_H, Math.max(MIN_TEXT_H, h + 4))
        this.#layOut(0)
      },
      // The keyboard takes the panel's place. The flag is cleared directly, as `#follow` lays
      // everything out anyway. The key's icon shows the kind that a press would switch to, and the
      // key is missing where there is no screen keyboard.
      OnShowKeyBoard: (height, kind) => {
        this.#imeType = kind
        this.#isPanelOpen = false
        this.#bar
          .findItemById('BtnFace')
          ?.requireItem('Icon')
          .requireObj()
          .setSprite(kind === EMOJI ? 'icon_80_text' : 'icon_80_emoji')
        this.#follow(height)
      },
      OnKeyBoardSize: height => this.#follow(height),
      OnHideKeyBoard: () => this.#follow(0),
    }
    // The frame is larger than the edit inside it, so a tap on its border starts the typing too.
    const field: ItemDesc = {
      ...fieldFrame(fieldW, 0),
      id: 'BoxInput',
      pos: [FIELD_X, MARGIN],
      clip: 1,
      ui_event: 1,
      children: [edit],
      ...onTap(() => this.edit.startEdit()),
    }
    const belowField: ItemDesc[] = [
      key('BtnVoice', 52, 'voice', () => this.#setTalking(true)),
      { ...key('BtnKeyboard', 52, 'text', () => this.#setTalking(false)), display: 0 },
      talk,
      ...(hasEmojiKey ? [key('BtnFace', scrW - 142, 'emoji', () => this.#switchKeyboard())] : []),
      key('BtnObj', scrW - 52, 'game', () => this.#showPanel(!this.#isPanelOpen)),
      { id: 'BoxFace', w: scrW, h: PANEL_H, clip: 1 },
    ]
    return {
      type: 'icon',
      id: 'InputLine',
      w: scrW,
      h: scrH,
      obj: slices(IXOUI, 'box_chat_bg', [0, 12, 0, 12]),
      ui_event: 1,
      // Does nothing: a tap on the bar's background has no effect of its own.
      OnClick() {},
      anis: [{ type: 'std' }],
      children: [field, { id: 'Controls', w: scrW, h: PANEL_H, children: belowField }],
    }
  }

  /**
   * `#showPanel` turns to the page of buttons, so the games page must be chosen after it.
   */
  showGames() {
    this.#showPanel(true)
    this.#panel.showPage('games', 1)
  }
  /** Shows a strip above the line until it is tapped. */
  showNote(text: string) {
    const { appEnv } = this.ui
    // The width leaves 15 on each side, and the strip is 20 taller than the text for 10 above and
    // below. As a child of the bar it moves along with it.
    const { h, at } = paragraph(appEnv, 'TxtNote', text, appEnv.cssLib.scrW - 30, { size: 22 })
    const strip: Item = this.#bar.appendNewChild({
      type: 'icon',
      id: 'NoteBar',
      pos: [0, -h - 20],
      w: 'FW',
      h: h + 20,
      display: 0,
      ui_event: 1,
      obj: { type: 'box', color: [0.2, 0.18, 0.16, 0.85] },
      anis: [{ type: 'std', play_mode: 1, fade_alpha: 0 }],
      children: [at(15, 10)],
      ...onTap(() => strip.fadeOut(20)),
    })
    strip.fadeIn(10)
  }
  /** Uncalled. */
  hideNote() {
    this.#bar.findItemById('NoteBar')?.fadeOut(10)
  }

  /**
   * The field is emptied even when there is nothing to send. An empty text sends no line.
   */
  #send() {
    const text = this.edit.getText()
    this.edit.setText('')
    if (text) this.ui.chatSsn.sendText(text)
  }
  /**
   * The displays are switched first because `#layOut`, reached through `#showPanel`, reads whether
   * the field is shown to choose the height.
   */
  #setTalking(on: boolean) {
    for (const id of ['BtnTalk', 'BtnKeyboard']) this.#item(id).setDisplay(on)
    for (const id of ['BoxInput', 'BtnVoice']) this.#item(id).setDisplay(!on)
    this.#showPanel(false)
  }
  /**
   * Leaves talk mode first, as the field must be visible to be typed in. `#imeType` is updated
   * when the keyboard reports itself, not here.
   */
  #switchKeyboard() {
    this.#setTalking(false)
    this.edit.startEdit(this.#imeType === EMOJI ? TEXT : EMOJI)
  }
  #showPanel(on: boolean) {
    this.#isPanelOpen = on
    // Each opening starts at the buttons, whatever page was left open.
    if (on) this.#panel.showPage('buttons', 1)
    this.#layOut(LIFT_TICKS)
  }
  #follow(keyboardH: number) {
    this.#keyboardH = keyboardH
    this.#layOut(LIFT_TICKS)
  }

  /**
   * The only place that sets the bar's height and position. Keyboard and panel share the same
   * room, so the larger counts, not the sum. With a text of 44 the line is 120 high; a keyboard of
   * 500 makes `h` 620 if the panel and bottom gap need less than 500.
   */
  #layOut(ticks: number) {
    const { ui } = this
    // The keyboard may still report a change after the chat or the bar is gone.
    if (ui.deadOut || this.#bar.deadOut) return
    const { scrH, uiBottomGap } = ui.appEnv.cssLib
    const field = this.#item('BoxInput')
    // In talk mode a long draft doesn't count, so the talk key gets a line of the least height
    // while `#textH` keeps the draft's size.
    const fieldH = (field.getDisplay() ? this.#textH : MIN_TEXT_H) + 2 * PADDING
    const lineH = fieldH + 2 * MARGIN
    const h = lineH + Math.max(this.#keyboardH, uiBottomGap + (this.#isPanelOpen ? PANEL_H : 0))
    this.edit.setH(this.#textH)
    field.setH(fieldH)
    this.#item('Controls').setPos([0, lineH])
    this.#item('BoxFace').setDisplay(this.#isPanelOpen)
    this.#cover.setDisplay(this.#isPanelOpen || this.#keyboardH > 0)
    // This is the bar's one animation, from `anis`. A slide still under way is stopped first, or
    // it could pull the bar away from the new position.
    const move = this.#bar.requireAni(0)
    move.stop()
    if (ticks) move.startAniEx([0, scrH - h], 1, 1, ticks)
    else this.#bar.setPos([0, scrH - h])
    // The chat is told the final height at once, even while the bar is still sliding.
    ui.keepFree(h)
  }
}
