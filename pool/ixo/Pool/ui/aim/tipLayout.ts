import type { Color, Drawable, Item, ItemDesc, Vec } from '#host/hud/types.ts'
import { EASE, PZGM, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { AimBox } from './types.ts'

const hands = {
  slide: { type: 'sprite', spl: PZGM, sprite: 'Hand_Drag', loop: 1 },
  tap: { type: 'sprite', spl: PZGM, sprite: 'Hand_Tap', loop: 1 },
  still: { type: 'image', spl: PZGM, image: 'img_hand_tap' },
} as const
const HAND = 200
/** Position of the fingertip in the picture of the hand. */
const FINGER = { x: 78, y: 66 }

interface HandLook {
  hand: keyof typeof hands
  /** The point at which the finger points. */
  pos?: Vec
  /** 1: the hand comes from above. */
  down?: 0 | 1
  ani?: 'link' | 'std'
  label?: ItemDesc
}
const sway = { type: 'tmfx', id: 'AdMove', mode: 'pos' }

/** A pointing hand whose origin is its fingertip. */
export const handLook = ({ hand, pos = [0, 0], down = 0, ani, label }: HandLook): ItemDesc => ({
  pos,
  display: 0,
  ui_event: 0,
  anis: [sway, { type: 'std', play_mode: 1, fade_alpha: 0 }, ...(ani ? [{ type: ani, id: 'AdWay' }] : [])],
  children: [
    {
      type: 'icon',
      id: 'ImgTap',
      pos: [-FINGER.x, down ? FINGER.y - HAND : -FINGER.y],
      w: HAND,
      h: HAND,
      mirror_y: down,
      obj: hands[hand],
    },
    ...(label ? [label] : []),
  ],
})

/** Moves a tip back and forth for as long as it exists. */
export function startSway(tip: Item, from: Vec, to: Vec, speed = 0.06) {
  const move = tip.requireAni(0)
  move.setFilter(1)
  move.setMinLimit(0, from)
  move.setMaxLimit(0, to)
  move.startAni(2, [speed, speed, 0], 0)
}
/** The animation of a hand that was made with `ani`. */
export const travelAni = (tip: Item) => tip.requireAni(2)

/** Darkens the screen, except for a window. */
export const maskLook = (w: number, h: number): ItemDesc => ({
  type: 'icon',
  id: 'MaskBox',
  w: 2 * w,
  h: 2 * h,
  display: 0,
  ui_event: 0,
  obj: {
    type: 'inner3x3',
    id: 'MaskObj',
    spl: PZGM,
    image: 'inner3x3',
    size3x3: [40, 40, 40, 40],
    inner_x: 160,
    inner_y: 100,
    inner_w: 100,
    inner_h: 100,
    color: [0, 0, 0, 0.6],
  },
  anis: [{ type: 'std', play_mode: 1, ani_time: 10, fade_alpha: 0 }],
})

/** A light bulb that flies to a button, to point it out. */
const bulbLook: ItemDesc = {
  type: 'icon',
  id: 'HudGuideLight',
  pos: ['FW/2', 'FH/2'],
  w: 288,
  h: 288,
  anchor_h: 1,
  anchor_v: 1,
  display: 0,
  ui_event: 0,
  obj: { type: 'image', spl: UIXS, image: 'lightbulb_192' },
  anis: [
    { type: 'std', play_mode: 1, pos_mode: 0, ani_time: 0, fade_scale: 0.4, fade_alpha: 0 },
    { type: 'flash', id: 'AdFlash', speed: 2, color: [1, 1, 1, 0.3] },
  ],
}

/** The control or action that a tip explains. */
export type TipName = 'spin' | 'jump' | 'master' | 'acc' | 'drag' | 'aim' | 'power'
export interface TipItems extends Partial<Record<TipName, Item>> {
  aim: Item
  power: Item
  place: Item
  dragText: Item
  guideBox: Item
  /** The mask around a button, whose window is moved. */
  guideObj: Drawable
  bulb: Item
}

type TipText =
  '精细瞄准' | '摆球提示' | '大师瞄准' | '跳球瞄准' | '调整视角' | '加塞提示' | '力度调节' | '调整角度'

export const tipLabel = ({ txtLib }: Ixo, key: TipText, pos: Vec, color: Color = WHITE): ItemDesc => ({
  type: 'icon',
  pos,
  w: 300,
  h: 32,
  anchor_h: 1,
  anchor_v: 1,
  ui_event: 0,
  anis: [sway],
  obj: { type: 'text', text: txtLib[key], font: 'c11', font_size: 32, align_h: 1, align_v: 1, color },
})

/** Offset from the middle of the cue ball to the fingertip, so that the hand does not cover the ball. */
const BELOW_BALL = [0, 45]
/** Adds the hand that points at a cue ball in hand. It is hidden until `showPlaceTip`. */
export function addPlaceTip(ixo: Ixo, parent: Item): Item {
  const label = tipLabel(ixo, '摆球提示', [0, -120], [1, 1, 1, 0.8])
  const tip = parent.appendNewChild(handLook({ hand: 'slide', ani: 'link', label }))
  startSway(tip, [0, 10], [0, 0])
  return tip
}
/** Fades in the hand at the cue ball, and lets it follow the ball on the screen. */
export function showPlaceTip({ gameEnv, gameLogic, appEnv }: Ixo, tip: Item) {
  travelAni(tip).setCamera(gameEnv.stage.getMajorView().getCamera(), ...appEnv.scrSize)
  travelAni(tip).startAni(gameLogic.cueBall, BELOW_BALL)
  tip.fadeIn(10, EASE.inOut)
}

/** Adds a label above a ruler that is always shown, to the left of the cue. */
export function labelRuler(ixo: Ixo, ruler: Item) {
  const label = ruler.appendNewChild({
    ...tipLabel(ixo, '精细瞄准', [ruler.getW() / 4, -12], [1, 1, 1, 0.9]),
    anis: [sway, { type: 'flash', color: [1, 1, 1, 0.5], speed: 0.5, play: 1 }],
  })
  startSway(label, [-30, 0], [30, 0], 0.03)
}

/** Builds all tips on the controls, hidden. Their texts are pictures, one for each character. */
export function buildTips(ixo: Ixo, uiBox: AimBox): TipItems {
  const { scrW, scrH } = ixo.cssLib
  const { boxRuler, btnCuePos, btnJump, btnMaster } = uiBox
  const words = (key: TipText, pos: Vec, color?: Color) => tipLabel(ixo, key, pos, color)
  const hand = (look: HandLook, parent: Item = uiBox) => parent.appendNewChild(handLook(look))
  const atButton = (button: Item, label: TipText, aside = 30) => {
    const tip = hand({ hand: 'still', down: 1, ani: 'link', label: words(label, [20, -150]) })
    travelAni(tip).startAni(button, [0, -40])
    startSway(tip, [aside, -18], [0, 0])
    return tip
  }

  const place = addPlaceTip(ixo, uiBox)
  const ruler = boxRuler.getW()
  const acc = hand({ hand: 'slide', pos: [0, 40], down: 1, label: words('精细瞄准', [20, -150]) }, boxRuler)
  // With a power bar, the hand moves around the middle of the ruler; otherwise from the middle to the end.
  const [from, to] = btnMaster ? [ruler / 2 - 30, ruler / 2 + 30] : [ruler / 2, ruler]
  startSway(acc, [from, 0], [to, 0], 0.03)

  const drag = hand({ hand: 'slide', pos: [400, 400], ani: 'std' })
  travelAni(drag).startAniEx([400, 600], 1, 0, 50)
  travelAni(drag).setRepeat(-1, 50)
  const dragText = uiBox.appendNewChild({ ...words('调整视角', [420, 350]), display: 0 })
  startSway(dragText, [0, -10], [0, 10])
  const power = hand({ hand: 'tap', ani: 'std', label: words('力度调节', [150, -20]) })
  const aim = hand({ hand: 'slide', ani: 'std', label: words('调整角度', [20, 150]) })

  const guideBox = uiBox.appendNewChild(maskLook(scrW, scrH))
  return {
    place,
    acc,
    drag,
    dragText,
    power,
    aim,
    guideBox,
    guideObj: guideBox.requireObj('MaskObj'),
    spin: atButton(btnCuePos, '加塞提示', btnMaster ? 30 : -30),
    jump: atButton(btnJump, '跳球瞄准'),
    ...(btnMaster && { master: atButton(btnMaster, '大师瞄准') }),
    bulb: uiBox.appendNewChild(bulbLook),
  }
}
