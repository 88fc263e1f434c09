/*
 * Builds the HUD tree of the map editor as plain data and keeps no state of its own. Each key
 * reports its press through the `EditorActions` that the caller passes in, so choosing, scrolling
 * and file work happen there. Tool keys come from one table, and all keys share one round shape.
 */
import type { Color, ItemDesc, Size } from '#host/hud/types.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { ROUND_FONT, WHITE } from '#pool/ui/css/style.ts'
import { Code } from '../../game/puzzles/pieces.ts'
import type { GameCss } from '../css/cssPoolGame.ts'

/** Code of the piece that a press adds. Null removes a piece. */
export type Tool = number | null

interface EditorActions {
  /**
   * `buttonId` is the id of the pressed key, so that the receiver can tell which key now holds the
   * tool.
   */
  choose(tool: Tool, buttonId: string): void
  move(step: number): void
  /**
   * `save`, `load` and `close` are handed over as bare functions, so they must work without
   * `this`.
   */
  save(): void
  load(): void
  close(): void
}

const LIGHT: Color = [0.8, 0.8, 0.8, 1]
const GREY: Color = [0.5, 0.5, 0.5, 1]
const RED: Color = [1, 0, 0, 1]
const GREEN: Color = [0.2, 0.6, 0.1, 1]
/**
 * The index sets both id and place: `Code.stone`, at index 7, becomes `BtnColor8`, first in the
 * second row.
 */
const TOOLS: readonly (readonly [code: number, colour: Color, label?: string])[] = [
  [1, [0.2, 0.5, 1, 1]],
  [2, RED],
  [3, [0, 1, 0, 1]],
  [4, [1, 0.8, 0, 1]],
  [5, [1, 0, 1, 1]],
  [6, [1, 0.5, 0, 1]],
  [7, [0.7, 0.9, 0.9, 1]],
  [Code.stone, LIGHT],
  [Code.bubble, GREY],
  [Code.up, GREY, 'U'],
  [Code.down, GREY, 'D'],
  [Code.coin, GREY, 'C'],
]
const PER_ROW = 7
/**
 * Distance between centres, which leaves a gap of 10 between discs.
 */
const PITCH = 90
const SIZE = 80
/** How far the scroll buttons move the field, in table units. */
const SCROLL = 2

/**
 * The letter is black only if `color` is the `LIGHT` array itself; an equal copy gets a white one.
 */
function button(id: string, pos: readonly Size[], color: Color, text: string, tapped: () => void): ItemDesc {
  const disc = { type: 'box', color, coner: SIZE / 2 } as const
  const letter = { type: 'text', text, font: ROUND_FONT, font_size: 40, align_h: 1, align_v: 1 } as const
  const place = { w: SIZE, h: SIZE, ...MID }
  return {
    type: 'key',
    id,
    pos,
    ...place,
    down_scale: 0.9,
    audio_down: 'audio/button2.wav',
    state_up: disc,
    children: [
      {
        type: 'icon',
        ...place,
        ui_event: 0,
        obj: { ...letter, color: color === LIGHT ? [0, 0, 0, 1] : WHITE },
      },
    ],
    ...onTap(tapped),
  }
}

/** The buttons of the map editor. Tools are at the top; scrolling, files and the exit are at the bottom. */
export function editorLayout({ uiTopGap, uiBottomGap }: GameCss, actions: EditorActions): ItemDesc {
  const top = (row: number) => 50 + row * PITCH + uiTopGap
  // Rows count upwards from the bottom edge. The sum is made before the text, so the gap is
  // subtracted too.
  const bottom = (row: number) => `FH-${50 + row * PITCH + uiBottomGap}`
  const tool = (id: string, pos: readonly Size[], code: Tool, colour: Color, label = '') =>
    button(id, pos, colour, label, () => actions.choose(code, id))
  return {
    id: 'HudEdit',
    w: 'FW',
    h: 'FH',
    display: 0,
    children: [
      {
        type: 'icon',
        id: 'HudCur',
        pos: [50, top(0)],
        w: SIZE + 14,
        h: SIZE + 14,
        ...MID,
        ui_event: 0,
        obj: { type: 'box', color: WHITE, coner: SIZE / 2 + 7 },
      },
      ...TOOLS.map((look, i) =>
        tool(`BtnColor${i + 1}`, [50 + (i % PER_ROW) * PITCH, top(Math.floor(i / PER_ROW))], ...look),
      ),
      tool('BtnDel', ['FW-50', top(1)], null, RED, 'X'),
      button('BtnU', [50, bottom(1)], GREEN, 'U', () => actions.move(-SCROLL)),
      button('BtnD', [50, bottom(0)], GREEN, 'D', () => actions.move(SCROLL)),
      button('BtnSave', [160, bottom(0)], LIGHT, 'S', actions.save),
      button('BtnLoad', [250, bottom(0)], LIGHT, 'L', actions.load),
      button('BtnClose', ['FW-50', bottom(0)], RED, 'X', actions.close),
    ],
  }
}
