import type { ItemDesc } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { IXOUI, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'

interface VoiceActions {
  /** 0 pressed, 1 released on the bar, 2 slid off it. */
  talk(msg: number): void
  mute(on: boolean): void
}

const DIM = [1, 1, 1, 0.7]
const plate = (color: readonly number[], r: number) => ({ type: 'box', color, coner: r }) as const
const BAR = plate([1, 1, 1, 0.3], 24)

/** The talk bar with its mute switch, and the box that counts the seconds of a recording. */
export function voiceLook({ cssLib: css, txtLib }: Ixo, actions: VoiceActions): ItemDesc {
  const { voice } = txtLib
  const w = css.scrW - 350
  const [x, y] = [css.scrW / 2 + 56, css.scrH - 60 - css.uiBottomGap]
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
  return {
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      { type: 'key', id: 'BtnTalk', pos: [x, y], w, h: 80, ...MID, state_up: BAR, OnClick: actions.talk },
      {
        pos: [x, y],
        w,
        h: 80,
        ...MID,
        children: [
          line('TxtCaption', 0, css.txtSize.big, voice.按住说话, DIM),
          {
            type: 'icon',
            id: 'BoxRecord',
            pos: [-55, -300],
            w: 300,
            h: 200,
            ...MID,
            display: 0,
            ui_event: 0,
            obj: plate([0, 0, 0, 0.5], 40),
            children: [
              line('TxtRecording', -62, css.txtSize.mid, voice.正在录制),
              line('TxtTime', -12, css.txtSize.large, voice.秒(0)),
              line('TxtHint', 54, css.txtSize.small, voice.松开发送),
            ],
          },
          {
            type: 'key',
            id: 'BtnSwitch',
            pos: [-w / 2 - 56, 0],
            w: 80,
            h: 80,
            ...MID,
            kind: 2,
            down_scale: 0.95,
            state_up: face('icon_80_audio'),
            state_checked: face('icon_80_mute'),
            OnClick: (msg, on) => {
              if (msg === 1) actions.mute(!!on)
            },
          },
        ],
      },
    ],
  }
}
