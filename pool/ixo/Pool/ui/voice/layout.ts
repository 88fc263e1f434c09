import type { Item, ItemDesc } from '#host/hud/types.ts'
import { centredButton, MID } from '#pool/ui/css/layers.ts'
import { IXOUI, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

interface VoiceActions {
  /** Handles a press of the talk bar: 0 pressed, 1 released on the bar, 2 released outside of it. */
  talk(msg: number): void
  mute(on: boolean): void
}

const DIM = [1, 1, 1, 0.8]
const BAR = {
  type: 'box',
  color: [0.1, 0.07, 0.05, 0.75],
  coner: 24,
  edge_w: 2,
  edge_color: [0.8, 0.64, 0.36, 0.8],
} as const
/** Width of the talk bar, and of the bar together with the mute switch. */
const BAR_W = 310
const ROW_W = BAR_W + 96

/** Moves the talk bar to the bottom of the page. While the player aims, it is smaller, and above his controls. */
export function placeRow({ scrW, scrH, uiBottomGap }: GameCss, row: Item, isAiming: boolean, above: number) {
  const scale = isAiming ? 0.7 : 1
  const foot = scrH - uiBottomGap
  row.setScale(scale)
  row.setPos(isAiming ? [26 + (scale * ROW_W) / 2, foot - above - 34] : [scrW / 2 - 16, foot - 60])
}

/** The talk bar with the mute switch, and a box that shows the duration of a recording. */
export function voiceLook({ cssLib: css, txtLib }: Ixo, actions: VoiceActions): ItemDesc {
  const { voice } = txtLib
  const line = (id: string, at: number, size: number, text: string, color = WHITE): ItemDesc => ({
    type: 'icon',
    id,
    pos: [0, at],
    w: 'FW-24',
    h: 2.6 * size,
    ...MID,
    ui_event: 0,
    obj: { type: 'text', text, color, font: css.txtFont.mid, font_size: size, align_h: 1, align_v: 1 },
  })
  const face = (image: string) => ({
    type: 'smart' as const,
    layers: [BAR, { type: 'image' as const, spl: IXOUI, image, color: DIM }],
  })
  const talk: ItemDesc = {
    ...centredButton([48, 0], 'BtnTalk', BAR_W, 80),
    state_up: BAR,
    OnClick: actions.talk,
    children: [line('TxtCaption', 0, css.txtSize.big, voice.按住说话, DIM)],
  }
  const mute: ItemDesc = {
    ...centredButton([40 - ROW_W / 2, 0], 'BtnSwitch', 80, 80),
    kind: 2,
    down_scale: 0.95,
    state_up: face('icon_80_audio'),
    state_checked: face('icon_80_mute'),
    OnClick: (msg, on) => {
      if (msg === 1) actions.mute(!!on)
    },
  }
  return {
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      { id: 'VoiceRow', w: ROW_W, h: 80, ...MID, children: [talk, mute] },
      {
        type: 'icon',
        id: 'BoxRecord',
        pos: ['FW/2', css.scrH - css.uiBottomGap - 480],
        w: 300,
        h: 200,
        ...MID,
        display: 0,
        ui_event: 0,
        obj: { ...BAR, coner: 40 },
        children: [
          line('TxtRecording', -62, css.txtSize.mid, voice.正在录制),
          line('TxtTime', -12, css.txtSize.large, voice.秒(0)),
          line('TxtHint', 54, css.txtSize.small, voice.松开发送),
        ],
      },
    ],
  }
}
