/*
 * Builds the tree of HUD items with which a player aims and strikes in AR, and hands back its root
 * with the items that aiming needs attached as fields. Presses and drags go straight to the
 * handlers passed in, and no game state is kept here. For a pull, the drag box moves an invisible
 * bar, and the bar's distance from `BAR_REST` is what the handlers receive. The layers start
 * hidden, so the code that owns the box has to fade them in when a turn allows it. The standpoint
 * items and the button tip are separate builders that other layouts can use too.
 */
import type { DragBox, Item, ItemDesc, Vec } from '#host/hud/types.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { fade, flowLook, powerRing, roundButton, spinButton } from '../aim/buttons.ts'
import { addPlaceTip, handLook, startSway, tipLabel } from '../aim/tipLayout.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

/** Resting position of the invisible item that the finger drags. */
export const BAR_REST = [60, 2]
/** Size of the area in which the player pulls the cue. */
const PULL = { w: 160, h: 470 }

/** The controls of aiming in AR. */
export type ARBox = ReturnType<typeof buildARControls>

/**
 * What the controls call. The handlers decide whether a press counts, because the items themselves
 * do not know the state of the turn.
 */
interface ARHandlers {
  jump(): void
  back(): void
  spin(): void
  /**
   * One button both lifts the cue ball and puts it down. `ARAiming` picks the action by whether
   * `placeDelta` is set.
   */
  moveCue(): void
  resetAR(): void
  /**
   * `ARAiming` ignores this while its timer is stopped. The `drag` and `dragEnd` that follow then
   * do nothing either, since they need `isShooting`.
   */
  dragStart(): void
  /** `pull`: how far the cue is pulled back. `aside`: how far the finger has moved to one side. */
  drag(pull: number, aside: number): void
  /**
   * Gets the final pull, without the sideways part. `ARAiming` strikes from `WEAKEST_PULL` on and
   * otherwise cancels, which puts the bar back at rest.
   */
  dragEnd(pull: number): void
}

/** Positions of the controls at which the lesson points. */
export const moveButtonAt = ({ scrW, scrH, uiBottomGap }: GameCss): Vec => [
  scrW - 90,
  scrH - 220 - uiBottomGap,
]
/**
 * Lies 15 units above the middle of the drag area, which reaches 470 up from the foot. Change it
 * together with `PULL`.
 */
export const pullAreaAt = ({ scrW, scrH, uiBottomGap }: GameCss): Vec => [scrW / 2, scrH - 250 - uiBottomGap]

const bigButton = (id: string, image: string, pos: Vec, onClick: () => void, slide: number) =>
  roundButton(id, image, onClick, {
    pos,
    w: 150,
    h: 150,
    down_scale: 0.95,
    down_scale_speed: 0.3,
    state_up: { type: 'image', spl: PZGM, image },
    state_disabled: undefined,
    anis: [fade(10, slide, 0)],
  })

/** A text on a dark background, so that it can be read in front of any room. */
const caption = (
  id: string,
  textId: string,
  pos: Vec,
  ani: NonNullable<ItemDesc['anis']>[number],
): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w: 700,
  h: 40,
  anchor_h: 1,
  ui_event: 0,
  obj: { type: 'text', id: textId, font_size: 30, align_h: 1, color: [1, 1, 1, 0.9] },
  anis: [ani],
})

const layer = (id: string, ani: ReturnType<typeof fade>, children: ItemDesc[]): ItemDesc => ({
  id,
  w: 'FW',
  h: 'FH',
  display: 0,
  anis: [ani],
  children,
})

/** The button to place the table again, and the hint that the cue ball is not visible. */
export function standpointItems({ scrW, scrH, uiBottomGap }: GameCss, resetAR: () => void): ItemDesc[] {
  // Heights are measured up from here, clear of the gap at the bottom. With `scrH` 1334 and a gap
  // of 34, the foot is 1300 and the button is placed at 1222.
  const foot = scrH - uiBottomGap
  return [
    layer('BoxResetAR', fade(10, 80, 0), [
      bigButton('BtnResetAR', 'btn_resetar', [scrW - 90, foot - 78], resetAR, -50),
    ]),
    caption('HudDisTip', 'TxtDisTip', [scrW / 2, foot - 480], {
      type: 'flash',
      color: [1, 1, 1, 0.5],
      speed: 1,
      play: 1,
    }),
  ]
}

/** A hand that points at a button, hidden. */
export function addButtonTip(ixo: Ixo, button: Item, words: '跳球瞄准' | '大师瞄准'): Item {
  const label = tipLabel(ixo, words, [70, -150])
  // The tip is a child of the button, so it needs no position of its own on the screen.
  const tip = button.appendNewChild(handLook({ hand: 'still', down: 1, pos: [0, -40], label }))
  startSway(tip, [30, -18], [0, 0])
  return tip
}

/** Builds the hidden controls of aiming in AR, below those of the screen. */
export function buildARControls(ixo: Ixo, on: ARHandlers) {
  const css = ixo.cssLib
  const foot = css.scrH - css.uiBottomGap
  const middle = css.scrW / 2
  // Gives the pull first, then the sideways move, so y comes before x. A bar at [75, 132] gives
  // [130, 15]. It uses `box`, which is assigned further down, so it must not run before the
  // building is done.
  const pulled = () => {
    const [x, y] = box.dragBar.getPos()
    return [y - BAR_REST[1], x - BAR_REST[0]] as const
  }
  // `BtnJump` and `BtnBack` share one position, so only one of them should be shown at a time.
  const root = ixo.gameUIBox.appendNewChild({
    id: 'UICntBox',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      layer('BtnBox', fade(10, 0, 0), [
        roundButton('BtnJump', 'btn_jump', on.jump, { pos: [75, foot - 200], anis: [fade(20, 0, 0, 0.75)] }),
        roundButton('BtnBack', 'btn_back', on.back, { pos: [75, foot - 200], anis: [fade(20, 80, 0)] }),
        bigButton('BtnMovCue', 'btn_movecue', moveButtonAt(css), on.moveCue, -50),
      ]),
      layer('BoxCue', fade(10, 0, 250), [
        {
          type: 'dragbox',
          id: 'PowerDragBox',
          pos: [middle - PULL.w / 2, foot - PULL.h],
          ...PULL,
          audio_x_gap: 30,
          factor_x: 0.5,
          factor_y: 1.5,
          min_dy: 0,
          OnDragStart: on.dragStart,
          // Spreading works with the two parameters of `drag` because `as const` makes the result
          // a pair instead of an array of any length.
          OnDraging: () => on.drag(...pulled()),
          OnDragEnd: () => on.dragEnd(pulled()[0]),
        },
        { id: 'PowerCue', pos: BAR_REST, display: 0 },
        {
          type: 'icon',
          id: 'HudDragTip',
          pos: [middle, foot - 380],
          w: 100,
          h: 340,
          ui_event: 0,
          obj: flowLook(
            [
              [0, 0, 0, 0],
              [0, 110, 0, 255],
              [0, 180, 0, 255],
              [0, 340, 0, 0],
            ],
            100,
          ),
          anis: [{ type: 'flash', color: [1, 1, 1, 0.5], speed: 1, play: 1 }],
        },
        caption('HudDragTxtTip', 'TxtDragTxtTip', [middle, foot - 405], {
          type: 'tmfx',
          id: 'AdAni',
          mode: 'pos',
        }),
        powerRing('BoxPower', 'BarPower', 240, [middle, foot - 365]),
      ]),
      layer('BoxCuePos', fade(10, -50, 0), [spinButton([75, foot - 78], 120, on.spin)]),
      ...standpointItems(css, on.resetAR),
    ],
  })
  // Looked up ahead of the others because `addButtonTip` needs it inside the same object literal.
  const btnJump = root.requireItem('BtnJump')
  // `Object.assign` adds the fields to the root item itself, so `box` and `root` are the same
  // object.
  const box = Object.assign(root, {
    btnJump,
    btnBox: root.requireItem('BtnBox'),
    btnBack: root.requireItem('BtnBack'),
    btnMovCue: root.requireItem('BtnMovCue'),
    boxCue: root.requireItem('BoxCue'),
    dragBox: root.requireItem<DragBox>('PowerDragBox'),
    dragBar: root.requireItem('PowerCue'),
    hudDragTxtTip: root.requireItem('HudDragTxtTip'),
    txtDragTxtTip: root.requireObj('TxtDragTxtTip'),
    boxPow: root.requireItem('BoxPower'),
    barPow: root.requireObj('BarPower'),
    boxCuePos: root.requireItem('BoxCuePos'),
    btnCuePos: root.requireItem('BtnCuePos'),
    cueMark: root.requireItem('CueMark'),
    jumpMark: root.requireItem('JumpMark'),
    boxResetAR: root.requireItem('BoxResetAR'),
    hudDisTip: root.requireItem('HudDisTip'),
    jumpTip: addButtonTip(ixo, btnJump, '跳球瞄准'),
    placeTip: addPlaceTip(ixo, root),
  })
  // Without this link the bar would stay at rest and `pulled` would have no movement to measure.
  box.dragBox.setDragObj(box.dragBar)
  // Unlike the layers, a caption is not created hidden, and this one sits directly under the root.
  box.hudDisTip.setDisplay(0)
  return box
}
