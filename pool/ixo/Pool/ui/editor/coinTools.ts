/*
 * Turns a selected coin into rows of controls for the object panel, and carries out what those
 * controls and the pointer ask for. `rows` reads the coin's design and hands out closures; those
 * that change the design pass a new one to `#redesign`, which puts it into the coin's slot. A drag
 * goes another way: it holds the coins at shifted places, and `endDrag` must follow to start them
 * again. `selectsAll` decides in `#group` whether a drag or a turn reaches one coin or all.
 */
import type { MoverRecord, V3 } from '#host/scene/types.ts'
import {
  type CoinDesign,
  type EditCoin,
  moverOf,
  transformed,
  withMover,
} from '../../game/editor/editCoins.ts'
import { defaultMover, getArcPoint, getRotatePos, shiftPoint } from '../../game/editor/movers.ts'
import { angleField, numberField, placeRow, pointField, pointText, short } from './fields.ts'
import type { Cell, Row } from './objectPanel.ts'
import type { stEditTab } from './stEditTab.ts'
import { type EditorTexts, editorTexts } from './texts.ts'

/**
 * Pairs of the `coinType` stored in a design and the key of its title in the editor's texts.
 */
const TYPES = [
  ['coin', '金币'],
  ['bomb', '炸弹'],
  ['block', '塞子'],
] as const
const MOVERS = [
  ['path', 'P'],
  ['circle', 'C'],
  ['2pos', '2P'],
] as const
/**
 * Number of waypoint rows shown for a path. Points beyond the fifth get no field, but editing the
 * others keeps them.
 */
const PATH_POINTS = 5

const choice = (id: string, title: string, click: () => void, checked = false): Cell => ({
  kind: 'button',
  id,
  title,
  checked,
  click,
})
const heading = (title: string): Row => [{ kind: 'text', id: title, title }]

/** Tools for the selected coin, or for all coins: drag, change type, turn, copy and set in motion. */
export class CoinTools {
  /** Dragging and turning apply to all coins. */
  selectsAll = false
  /**
   * Centre and angle (radians) of the next turn. They belong to the tools and not to a coin, so
   * they stay the same when another coin is selected.
   */
  readonly rotateInfo: { center: V3; angle: number } = { center: [42, 50], angle: Math.PI / 2 }
  /** The last position of the pointer during a drag. */
  #dragPoint: V3 | null = null

  constructor(private readonly editor: stEditTab) {}

  get #coins() {
    return this.editor.logic.editCoins
  }
  #group(coin: EditCoin) {
    return this.selectsAll ? this.#coins.all() : [coin]
  }

  /** Moves a coin to the pointer, or all coins as far as the pointer moves. They stand still until `endDrag`. */
  drag(coin: EditCoin, to: V3) {
    // A single coin is measured from its own place, so it lands on the pointer wherever it was
    // gripped. All coins are measured from the pointer's last place, so the first call of a drag
    // shifts them by zero.
    const from = this.selectsAll ? (this.#dragPoint ?? to) : coin.design.savePos
    const shift = (point: V3) => shiftPoint(point, to[0] - from[0], to[1] - from[1])
    for (const each of this.#group(coin)) this.#coins.hold(each, transformed(each.design, shift))
    this.#dragPoint = to
  }
  endDrag() {
    // Without this, the next drag of all coins would begin with a jump from the place where this
    // one ended.
    this.#dragPoint = null
    for (const coin of this.#coins.all()) this.#coins.start(coin)
  }

  /**
   * The test shot is reset before the coin changes, so every edit that comes through here ends it.
   */
  #redesign(coin: EditCoin, design: CoinDesign) {
    this.editor.testShot.reset()
    this.#coins.put(coin.coinIdx, design)
  }
  #rotate(coin: EditCoin) {
    const { center, angle } = this.rotateInfo
    const turn = (point: V3) => getRotatePos(point, center, angle)
    // An angle of 0 would change nothing, so it is skipped and the test shot is not reset.
    if (angle)
      for (const each of this.#group(coin)) this.#redesign(each, transformed(each.design, turn, angle))
  }
  /** Copies a coin into the first free slot, if there is one. */
  #duplicate({ design }: EditCoin) {
    const slot = Array.from({ length: this.editor.logic.coinNum }).findIndex((_, n) => !this.#coins.at(n))
    if (slot < 0) return
    // The copy gives up the `coinId` of its source record, so that two coins do not carry the same
    // one. The position is copied too, so the new coin lies on the old one until it is moved.
    const { coinId: _, ...source } = design.source ?? {}
    this.#coins.put(slot, { ...design, source: design.source && source })
    this.editor.OnCoinClick(slot)
  }

  /** The rows that the object panel shows for a coin. */
  rows(coin: EditCoin): Row[] {
    const { design } = coin
    const { rotateInfo, editor } = this
    const txt = editorTexts(editor.ixo.page)
    const z = editor.logic.ballRadius
    const mover = moverOf(design)
    const setMover = (to?: MoverRecord) => this.#redesign(coin, withMover(design, to))
    return [
      placeRow(design.savePos, editor.digits, savePos => this.#redesign(coin, { ...design, savePos })),
      heading(txt.类型),
      TYPES.map(([coinType, title]) =>
        choice(
          coinType,
          txt[title],
          () => this.#redesign(coin, { ...design, coinType }),
          coinType === design.coinType,
        ),
      ),
      [
        pointField('point', txt.旋转圆心, rotateInfo.center, (x, y) => {
          rotateInfo.center = [x, y]
        }),
        angleField('angle', txt.旋转角度, rotateInfo.angle, angle => {
          rotateInfo.angle = angle
        }),
      ],
      [choice('rotate', txt.旋转, () => this.#rotate(coin))],
      [
        choice('multiple', txt.全选, () => this.#toggleAll(), this.selectsAll),
        choice('duplicate', txt.复制, () => this.#duplicate(coin)),
      ],
      heading('Mover'),
      MOVERS.map(([type, title]) => {
        // A click on the active mover passes undefined to `withMover`. A click on another takes
        // the settings the design holds for that type, and the defaults only if there are none.
        const isOn = type === design.curMover
        return choice(
          type,
          title,
          () => setMover(isOn ? undefined : (design.movers[type] ?? defaultMover(type, z))),
          isOn,
        )
      }),
      ...(mover ? moverRows(txt, mover, design.savePos, setMover) : []),
    ]
  }
  /**
   * Changes the reach of drags and turns only. Type, position and mover edits still go to the one
   * coin whose rows are shown.
   */
  #toggleAll() {
    this.selectsAll = !this.selectsAll
  }
}

function moverRows(txt: EditorTexts, mover: MoverRecord, home: V3, set: (mover: MoverRecord) => void): Row[] {
  // Each edit passes on a copy of the mover with one field replaced; the record that the rows were
  // built from stays as it is.
  const change = (name: string) => (value: unknown) => set({ ...mover, [name]: value })
  const read = (name: string) => Number(mover[name] ?? 0)
  const plain = (name: string) => numberField(name, name, short(read(name)), change(name))
  const angle = (name: string, title = name) => angleField(name, title, read(name), change(name))
  if (mover.type === 'circle') {
    // The title also shows the point that the angle gives on the circle, worked out from the
    // coin's place and the radius.
    const onArc = (name: string) => [
      angle(name, `${name}:${pointText(getArcPoint(home, mover.radius, read(name)))}`),
    ]
    return [
      [plain('track'), plain('radius')],
      [angle('speed_ang')],
      ...['init_ang', 'min_ang', 'max_ang'].map(onArc),
      [plain('start')],
    ]
  }
  if (mover.type === '2pos') {
    const end = (name: 'pos1' | 'pos2', i: number) => [
      pointField(name, `${txt.目标点}${i + 1}`, mover[name], (x, y) => change(name)([x, y, home[2]])),
    ]
    return [
      [plain('track'), angle('init_ang')],
      [angle('speed_ang'), plain('start')],
      end('pos1', 0),
      end('pos2', 1),
    ]
  }
  // A point after the last one is added at the end of the list.
  const waypoint = (_: unknown, i: number) => [
    pointField(`point${i + 1}`, `${txt.目标点}${i + 1}`, mover.points[i], (x, y) =>
      change('points')([...mover.points.slice(0, i), [x, y, home[2]], ...mover.points.slice(i + 1)]),
    ),
  ]
  // With two points, rows 3 to 5 are empty, and a point typed into any of them becomes the third,
  // because `slice` stops at the end of the list. So the path never gets gaps.
  return [
    [plain('track'), plain('speed')],
    [plain('hit_range'), plain('tgt_point')],
    [plain('dit'), plain('start')],
    ...Array.from({ length: PATH_POINTS }, waypoint),
  ]
}
