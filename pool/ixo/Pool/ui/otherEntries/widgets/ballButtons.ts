import type { Color, DescOf, DrawableDesc, Flag, Item, ItemDesc, Key } from '#host/hud/types.ts'
import { slices, smart } from '#pool/ui/css/layers.ts'
import { EASE, IXOUI, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import type { WidgetCss } from './library.ts'
import {
  appear,
  CRUI,
  clipBox,
  fade,
  flash,
  GRAY,
  handle,
  image,
  MOVE,
  part,
  ROTATE,
  SCALE,
  scaleTo,
  shader,
  square,
  text,
} from './parts.ts'

/** A button that consists of a bar with a ball at one end. */
export interface BallButton extends Key {
  color: Color
  isGray: Flag
  /** Set by the owner, and called on a tap. */
  _OnClick?(): void
  /** Shows the parts one after the other, beginning after `time` ticks. */
  show(time: number): void
  /** A grey button cannot be tapped. */
  setGray(gray: Flag): void
}
export interface ChallengeButton extends BallButton {
  locked: Flag
  isAR: Flag
  /** A locked button still calls `_OnClick`. */
  setLock(lock: Flag): void
  /** Sets whether the button has an AR badge. This changes with the next `show`. */
  setAR(isAR: Flag): void
}

/** The end of the bar at which the ball is. */
type Side = 'left' | 'right'
type Args = [pos: Place, id: string, text: string, icon: string, color: Color, mark: string]
type ChallengeArgs = [...Args, ball?: string]

export const BAR_KEY = { type: 'key', w: 650, h: 100, audio_down: 'audio/click.wav' } as const
const CENTRE = [0, 0]
const GROW = fade(10, 0, 0.6)

const ballIcon = (size: number, obj: DrawableDesc) =>
  square('HudIcon', CENTRE, size, obj, { anis: [GROW, SCALE, MOVE] })
/** A text with the caption, which stays hidden, since the visible caption is a picture. */
const hiddenCaption = (words: string, end: number) =>
  part('HudLabel', [0, 0], 650 - end, 100, text(words, 70, { id: 'ObjText', align_h: 2 }), { display: 0 })

/** Lets the ball grow, and its icon drop onto it. */
function showBall(button: Item, time: number) {
  appear(button.requireItem('HudBall'), 10, time)
  const icon = button.requireItem('HudIcon')
  const [adMove, adSize] = [handle(icon, 'AdMove'), handle(icon, 'AdSize')]
  icon.setPos([0, -25])
  adSize.setCurValue([1, 0.7, 1])
  adMove.startAniEx(CENTRE, 1, 1, 10, EASE.overshoot)
  adSize.startAni(1, [1, 1, 1], 4)
  for (const animation of [adMove, adSize]) animation.setPause(time + 10)
}

/** Handles a press. `captionScale` is the size of the caption while the button is pressed. */
export const pressFeedback = (captionScale: number) =>
  function OnClick(this: Item & { _OnClick?(): void }, msg: number) {
    scaleTo(this.requireItem('HudIcon'), msg === 0 ? 1.2 : 1, 4)
    scaleTo(this.requireItem('HudText'), msg === 0 ? captionScale : 1, 5)
    if (msg === 1) this._OnClick?.()
  }

/** Lets a button become grey. `greyed` are the ids of the parts that lose their colours. */
const greying = (...greyed: string[]) => ({
  isGray: 0 as Flag,
  setGray(this: BallButton, gray: Flag) {
    this.isGray = gray
    this.setUIEvent(!gray)
    this.requireItem('HudColor').setColor(gray ? GRAY : this.color)
    for (const id of greyed) this.requireItem(id).setShader(shader(gray))
  },
})

/** Frame, caption and ball of a challenge button. `isPlain` leaves out the token, the badge and the frame's fade. */
function challengeLook(css: WidgetCss, side: Side, mark: string, ball: string, isPlain = false) {
  const isLeft = side === 'left'
  const token = square('HudToken', isLeft ? [415, 26] : [-50, 26], 96, image(IXOUI, `img_cx_icon_${mark}`))
  const badge = square('HudAR', CENTRE, 124, image(IXOUI, 'img_arball', { color: [1, 1, 1, 0.8] }), {
    anis: [fade(20), flash(1, 0.3, 1)],
  })
  const highlight = isLeft
    ? slices(IXOUI, 'btn_cx_ltr', [20, 0, 24, 0])
    : slices(IXOUI, 'btn_cx_lt', [24, 0, 10, 0])
  const children = [
    clipBox([0, -20], 600, 140, [
      part('HudFrame', [0, 5], 600, 132, slices(IXOUI, 'btn_cx_bg', [25, 20, 20, 20]), {
        ...(isLeft && { mirror_x: 1, pos: [300, 5], anchor_h: 1 }),
        anis: isPlain ? [] : [isLeft ? fade(20, -500) : fade(10)],
      }),
      part('HudText', [isLeft ? 75 : 160, 40], 550, 60, image(css.txtCxSpl, `txt_cx_${mark}`), {
        anis: [fade(20, isLeft ? 500 : -500), SCALE],
        children: isPlain ? [] : [token],
      }),
    ]),
    square(
      'HudBall',
      [isLeft ? 0 : 600, 50],
      124,
      image(CRUI, 'img_crball_dock', { color: [0.3, 1, 0.3, 0.1] }),
      {
        anis: [GROW, SCALE],
        children: [
          square('HudColor', CENTRE, 124, image(IXOUI, `img_ball_bg_${ball}`)),
          ballIcon(60, image(IXOUI, `img_ball_cr_${ball}`)),
          square('', CENTRE, 126, image(IXOUI, 'img_ball_lit')),
          ...(isPlain ? [] : [badge]),
        ],
      },
    ),
  ]
  return { ...BAR_KEY, state_down: smart({ ...highlight, smtw: 600 }), children }
}

function challengeButton(
  css: WidgetCss,
  side: Side,
  ...[pos, id, , , color, mark, ball]: ChallengeArgs
): DescOf<ChallengeButton> {
  const look = challengeLook(css, side, mark, ball || mark)
  const chain = image(IXOUI, 'img_lock', { color: [0.85, 0.85, 0.85, 1] })
  const lock = part('HudLock', [side === 'left' ? 60 : 65, -22], 469, 145, chain, {
    anis: [fade(10, side === 'left' ? -20 : 20)],
  })
  return {
    ...look,
    ...greying('HudText'),
    id,
    pos,
    color,
    locked: 0,
    isAR: 0,
    children: [...look.children, lock],
    OnClick: pressFeedback(1),
    show(this: ChallengeButton, time: number) {
      showBall(this, time)
      appear(this.requireItem('HudText'), 10, time + 30)
      appear(this.requireItem('HudFrame'), 20, time + 30)
      for (const [mark, on] of [
        ['HudLock', this.locked],
        ['HudAR', this.isAR],
      ] as const) {
        if (on) appear(this.requireItem(mark), 10, time + 35)
        else this.requireItem(mark).setDisplay(0)
      }
    },
    setLock(this: ChallengeButton, locked: Flag) {
      this.locked = locked
      this.requireItem('HudColor').setColor(locked ? GRAY : this.color)
      for (const tinted of ['HudText', 'HudToken']) this.requireItem(tinted).setColor(locked ? GRAY : WHITE)
      this.requireItem('HudLock').setDisplay(locked)
    },
    setAR(this: ChallengeButton, isAR: Flag) {
      this.isAR = isAR
    },
  }
}

/** The glowing line behind the bar of a menu button. Each point is x and alpha; the first is at the ball. */
const trail = (points: readonly (readonly [number, number])[], alpha: number): DrawableDesc => ({
  type: 'path',
  tex_url: 'ixo/Pool/images/path_btn.png',
  points: points.map(([x, pointAlpha]) => [x, 55, 0, pointAlpha]),
  line_w: 70,
  len_factor: 0.015,
  u_speed: 0.005,
  color: [0.7, 0, 1, alpha],
  blend_mode: 2,
})

function menuButton(
  css: WidgetCss,
  side: Side,
  ...[pos, id, caption, , color, mark]: Args
): DescOf<BallButton> {
  const isLeft = side === 'left'
  const dx = isLeft ? -500 : 500
  const glow = isLeft
    ? trail(
        [
          [0, 255],
          [100, 255],
          [200, 128],
          [500, 0],
        ],
        0.4,
      )
    : trail(
        [
          [600, 255],
          [500, 255],
          [300, 100],
          [100, 0],
        ],
        0.3,
      )
  const bar = slices(CRUI, isLeft ? 'btn_main_body2' : 'btn_main_body', [0, 5, 2, 0])
  return {
    ...BAR_KEY,
    ...greying('HudText', 'HudBar'),
    id,
    pos,
    color,
    children: [
      clipBox([isLeft ? 50 : 0, 0], 600, 100, [
        part('HudTrk', [0, 0], 600, 100, glow, { anis: [fade(10)] }),
        part('HudBar', [isLeft ? 0 : 80, 10], 500, 80, bar, { anis: [fade(20, dx, 1, 1)] }),
        part('HudText', [isLeft ? 50 : 45, 25], 500, 50, image(css.txtCrSpl, `txt_main_${caption}`), {
          anis: [fade(20, dx), SCALE],
        }),
      ]),
      square('HudBall', [isLeft ? 50 : 600, 50], 100, image(CRUI, 'img_crball_dock'), {
        anis: [GROW, SCALE],
        children: [
          square('HudColor', CENTRE, 100, image(CRUI, 'img_crball_color', { color })),
          ballIcon(55, image(CRUI, `img_crball_${mark}`)),
          square('', CENTRE, 100, image(CRUI, 'img_crball_shdw', { color: [1, 0.5, 0.5, 0.8] })),
          square('HudLit', CENTRE, 100, image(CRUI, 'img_crball_lt'), {
            anis: [flash(0.5, 0.75, 1), ROTATE],
          }),
        ],
      }),
      ...(isLeft ? [] : [hiddenCaption(caption, 110)]),
    ],
    OnClick: pressFeedback(1.1),
    show(this: BallButton, time: number) {
      const sway = handle(this.requireItem('HudLit'), 'AdRot')
      sway.setCurValue([0, 0, 0])
      sway.setMinLimit(0, [0, 0, -0.15])
      sway.setMaxLimit(0, [0, 0, 0.15])
      sway.setFilter(1)
      sway.startAni(2, [0, 0, 0.02])
      showBall(this, time)
      appear(this.requireItem('HudBar'), 10, time + 20)
      appear(this.requireItem('HudText'), 10, time + 30)
      appear(this.requireItem('HudTrk'), 10, time + 50)
    },
  }
}

export const ballButtons = {
  /** Creates a `ChallengeButton`. `mark` is the name of its caption and token, and of the ball if `ball` is missing. */
  btnCRX(this: WidgetCss, ...args: ChallengeArgs) {
    return challengeButton(this, 'right', ...args)
  },
  btnCRXR(this: WidgetCss, ...args: ChallengeArgs) {
    return challengeButton(this, 'left', ...args)
  },
  /** Creates only the look of a large challenge button. The owner adds `OnClick`. */
  btnCRXBig(this: WidgetCss, ...[pos, id, caption, , , mark]: Args): ItemDesc {
    const look = challengeLook(this, 'left', mark, mark, true)
    return { ...look, id, pos, children: [...look.children, hiddenCaption(caption, 120)] }
  },
  /** Creates a `BallButton` with a glowing trail. */
  boxCRBtn(this: WidgetCss, ...args: Args) {
    return menuButton(this, 'right', ...args)
  },
  boxCRBtnR(this: WidgetCss, ...args: Args) {
    return menuButton(this, 'left', ...args)
  },
}
