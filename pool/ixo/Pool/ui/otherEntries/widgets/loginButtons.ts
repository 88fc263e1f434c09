import type { Flag, ItemDesc, Key } from '#host/hud/types.ts'
import { centredButton, MID, slices } from '#pool/ui/css/layers.ts'
import { IXOUI, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import { BAR_KEY, pressFeedback } from './ballButtons.ts'
import type { WidgetCss } from './library.ts'
import {
  appear,
  CRUI,
  clipBox,
  endPulse,
  fade,
  flash,
  handle,
  image,
  MOVE,
  part,
  ROTATE,
  roll,
  SCALE,
  setPulse,
  square,
  startPulse,
  text,
} from './parts.ts'

/** A ball or an icon that shows the progress of the login. After the login it expands to a full button. */
export interface LoginButton extends Key {
  logined: Flag
  expanded: Flag
  startLogin(): void
  loginDone(): void
  loginError(info: string): void
  showOffline(info?: string): void
  expand(): void
  moveOut(): void
  setInfo(info: string): void
}

/** How a type of button shows the steps of a login. */
interface LoginLook {
  started(button: Key): void
  done(button: Key): void
  failed?(button: Key): void
  expand(button: Key): void
}

const CENTRE = [0, 0]

const infoLine = ({ scrW, txtSize }: WidgetCss, top: number, display: Flag) =>
  part(
    'HudInfo',
    [0, top],
    scrW - 100,
    txtSize.large,
    text('', txtSize.large, { align_h: 1, fit_scale: 1 }),
    {
      anchor_h: 1,
      display,
    },
  )

const loginStates = (look: LoginLook) => ({
  logined: 0,
  expanded: 0,
  startLogin(this: LoginButton) {
    this.logined = 0
    look.started(this)
    this.requireItem('HudInfo').setDisplay(0)
  },
  loginDone(this: LoginButton) {
    if (this.logined) return
    this.logined = 1
    look.done(this)
    this.requireItem('HudInfo').setDisplay(0)
    this.expand()
  },
  loginError(this: LoginButton, info: string) {
    if (this.logined) return
    look.failed?.(this)
    this.setInfo(info)
  },
  showOffline(this: LoginButton, info?: string) {
    this.logined = 0
    this.setUIEvent(1)
    if (info) this.setInfo(info)
  },
  expand(this: LoginButton) {
    this.expanded = 1
    look.expand(this)
    this.setUIEvent(1)
  },
  moveOut(this: LoginButton) {
    this.fadeOut(20)
  },
  setInfo(this: LoginButton, info: string) {
    const line = this.requireItem('HudInfo')
    line.setText(info)
    line.setDisplay(1)
  },
})

const markFlash = (button: Key) => handle(button.requireItem('HudMark'), 'AdFlash')
const BALL_LOOK: LoginLook = {
  started: button => markFlash(button).startFlash([1, 1, 1, 0.3]),
  done: button => markFlash(button).stop(),
  expand(button) {
    roll(button.requireItem('HudRoot'), [-250, 0], button.requireItem('HudMark'))
    appear(button.requireItem('HudBar'), 10, 0)
    appear(button.requireItem('HudText'), 10, 10)
  },
}

const ICON_LOOK: LoginLook = {
  started(button) {
    button.requireItem('HudIcon').setColor([0.5, 0.5, 0.5, 1])
    setPulse(handle(button, 'AdLogin'), 0.8)
    startPulse(handle(button, 'AdLogin'))
  },
  done(button) {
    button.requireItem('HudIcon').setColor(WHITE)
    endPulse(handle(button, 'AdLogin'))
  },
  failed: button => endPulse(handle(button, 'AdLogin')),
  expand(button) {
    const icon = button.requireItem('HudIcon')
    handle(button.requireItem('HudBG'), 'AdSize').startSize(600, 180, 20)
    roll(icon, [-260, 0], icon)
    appear(button.requireItem('HudText'), 20, 15)
  },
}

export const loginButtons = {
  /** Creates a `LoginButton` with a cue ball. `caption` and `mark` are names of pictures. A tap calls `_OnClick`. */
  boxCRBtnBig(
    this: WidgetCss,
    pos: Place,
    id: string,
    caption: string,
    _icon: string,
    mark: string,
  ): ItemDesc {
    const bar = part('HudBar', [300, 0], 600, 120, slices(IXOUI, 'btn_cx_bg', [20, 8, 20, 0]), {
      anchor_h: 1,
      mirror_x: 1,
      display: 0,
      anis: [fade(20, -500, 1, 1)],
    })
    const face = square('HudIcon', CENTRE, 80, image(IXOUI, 'img_ball_cr_0'), {
      anis: [fade(10, 0, 0.6), SCALE],
      children: [
        square('HudMark', CENTRE, 80, image(CRUI, `img_bigball_${mark}`), {
          anis: [flash(1.5, 0.3, 0), ROTATE],
        }),
      ],
    })
    const ball = square('HudBall', [0, 50], 118, image(CRUI, 'img_crball_dock'), {
      anis: [fade(10, 0, 0.6)],
      children: [
        square('', CENTRE, 120, image(CRUI, 'img_bigball_color')),
        face,
        square('', CENTRE, 120, image(IXOUI, 'img_ball_lit')),
        square('HudLit', CENTRE, 120, image(CRUI, 'img_bigball_lt'), {
          display: 0,
          anis: [flash(0.5, 0.75, 1)],
        }),
      ],
    })
    const title = part('HudText', [70, 15], 650, 70, image(this.txtCxSpl, `txt_cx_${caption}`), {
      display: 0,
      anis: [fade(20, 150), SCALE],
    })
    return {
      ...BAR_KEY,
      ...loginStates(BALL_LOOK),
      id,
      pos,
      anchor_h: 1,
      anis: [fade(20, 100), MOVE],
      children: [
        infoLine(this, 120, 1),
        part('HudRoot', CENTRE, 650, 100, undefined, {
          anchor_h: 1,
          anis: [MOVE],
          children: [clipBox([0, -10], 600, 120, [bar]), ball, title],
        }),
      ],
      OnClick: pressFeedback(1.05),
    }
  },

  /** Creates a `LoginButton` with an icon in a box, disabled at first. With `fadeDit` -1 it comes from the left. */
  BtnAdMainUI(
    this: WidgetCss,
    pos: Place,
    id: string,
    title: string,
    icon: string,
    fadeDit: number,
  ): ItemDesc {
    return {
      ...centredButton(pos, id, 600, 160),
      ...loginStates(ICON_LOOK),
      down_scale: 0.98,
      audio_down: 'audio/click.wav',
      ui_event: 0,
      anis: [fade(20, fadeDit * 300), MOVE, { ...SCALE, id: 'AdLogin' }],
      OnCreate() {
        // The icon has its full size, even if a login ends whose start was never shown.
        const adLogin = handle(this, 'AdLogin')
        setPulse(adLogin, 0.8)
        adLogin.setCurValue([Math.PI / 2, Math.PI / 2, 0])
      },
      children: [
        square('HudBG', CENTRE, 180, slices(IXOUI, 'box_rndbox80', [90, 90, 90, 90]), {
          anis: [{ type: 'size', id: 'AdSize' }],
        }),
        square('HudIcon', CENTRE, 160, image(IXOUI, `icon_150_${icon}`), { anis: [MOVE, ROTATE] }),
        part('HudText', [35, 0], 440, 80, text(title, 72), { ...MID, display: 0, anis: [fade(20, 0, 0.8)] }),
        infoLine(this, 90, 0),
      ],
    }
  },
}
