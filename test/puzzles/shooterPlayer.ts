import { type Cell, Grid } from '#host/scene/ballField/grid.ts'
import type { V3 } from '#host/scene/types.ts'
import { LOSE_LINE } from '#pool/ixo/Pool/game/puzzles/fieldLogic.ts'
import { COLUMNS, Code, type Piece } from '#pool/ixo/Pool/game/puzzles/pieces.ts'
import type { TopBar } from '#pool/ixo/Pool/game/puzzles/shooter/game_env_puz.ts'
import { BLAST_RANGE, LAUNCHER } from '#pool/ixo/Pool/game/puzzles/shooter/lgc_puz.ts'
import type { Puzzle } from './fixture.ts'

interface Ball extends Cell {
  code: number
}

/** Aims that are tried, on each side of straight ahead, and the widest in radians. */
const AIMS = 70
const WIDEST = 1.2
/** Ticks that the player looks before each shot. */
const LOOK = 30
const MOST_SHOTS = 300
const DIAMETER = 1.1

const pairs = (n: number) => (n * (n - 1)) / 2

/** A scripted player of the ball shooter. It sees what a person sees, and takes the best shot without looking ahead. */
export class ShooterPlayer {
  readonly #grid: Grid<Ball>
  /** How many balls fall when these go; many aims hit the same group. */
  readonly #loose = new Map<string, number>()

  /** It leaves the star alone while `wantsMore`. */
  constructor(
    readonly puzzle: Puzzle,
    readonly wantsMore: () => boolean,
  ) {
    const def = puzzle.ixo.gameEnv.gameVO.stage.puz_map
    if (!def) throw new Error('the scene has no ball field')
    this.#grid = new Grid(def)
  }

  playToEnd() {
    const { puzzle } = this
    for (let shot = 0; shot < MOST_SHOTS && !puzzle.screen.gameOver; shot++) {
      puzzle.h.tick(LOOK)
      puzzle.shootAt(this.bestAim())
    }
  }

  /** A point to touch. */
  bestAim(): V3 {
    const ball = this.puzzle.ixo.lgcPuz.aimBall
    if (!ball) throw new Error('no ball is ready')
    this.#readField()
    const aims = Array.from({ length: 2 * AIMS + 1 }, (_, i) => {
      const angle = ((i - AIMS) / AIMS) * WIDEST
      const way = [-Math.cos(angle), Math.sin(angle)]
      return { way, worth: this.#worth(ball, way) }
    })
    // Of equal shots one with a margin on both sides.
    const safe = (i: number) =>
      aims[i].worth + 0.01 * Math.min(aims[i - 1]?.worth ?? 0, aims[i + 1]?.worth ?? 0)
    const { way } = aims[aims.reduce((best, _, i) => (safe(i) > safe(best) ? i : best), 0)]
    return [LAUNCHER[0] + 7 * way[0], LAUNCHER[1] + 7 * way[1]]
  }

  #readField() {
    const { field } = this.puzzle
    this.#loose.clear()
    this.#grid.lines.length = 0
    for (let line = 0; line < field.getLineNum(); line++) {
      this.#grid.addLine()
      for (let col = 0; col < COLUMNS; col++) {
        const code = field.getBallAt(col, line)?.puz_color
        if (code) this.#grid.put({ col, line, code })
      }
    }
  }

  /** Where the ball stops, in the field's own coordinates, and whether it has passed through the star. */
  #fly(ball: Piece, [dx, dy]: V3) {
    const { gameEnv } = this.puzzle.ixo
    const [starX, starY] = this.puzzle.field.getBallAt(4, 0)?.getPos() ?? [0, 0]
    let [x, y] = LAUNCHER
    let star = false
    for (let bounce = 0; bounce < 12; bounce++) {
      const length = 50 * ball.rayTest([x, y, 0], [x + 50 * dx, y + 50 * dy, 0], 0, gameEnv.cldMsk.RayTest)
      const along = Math.min(Math.max((starX - x) * dx + (starY - y) * dy, 0), length)
      star ||= starX > 34 && Math.hypot(x + along * dx - starX, y + along * dy - starY) < DIAMETER
      x += length * dx
      y += length * dy
      if (!ball.getRayHitObj<TopBar>()?.wall || ball.laser) break
      dy = -dy
    }
    return { x: x - starX + this.#grid.xOf(0), y, star, onTable: x }
  }

  #worth(ball: Piece, way: V3): number {
    const grid = this.#grid
    const { x, y, star, onTable } = this.#fly(ball, way)
    if (star) return this.wantsMore() ? -1e6 : 1e6
    if (ball.laser) return -Math.abs(way[1] - 0.15)
    const { curCombo } = this.puzzle.ixo.lgcPuz
    if (ball.bomb) {
      const isHit = (it: Ball) =>
        it.code !== Code.star && Math.hypot(grid.xOf(it.line) - x, grid.yOf(it) - y) < BLAST_RANGE
      const hit = grid.all().filter(isHit)
      return this.#clearing(hit, hit.length, curCombo)
    }
    const cell = grid.landingCell(x, y)
    if (!cell) return -1e6
    const added = { ...cell, code: ball.puz_color }
    const group = [...grid.flood([added], other => other.code === added.code).keys()]
    if (group.length >= 3) return this.#clearing(group.slice(1), pairs(group.length), curCombo + 1)
    // A miss: beside its own colour, far from the launcher and the middle, and in nobody's way.
    const covered = grid.neighbours(cell).filter(other => other.code !== added.code).length
    const danger = onTable > LOSE_LINE - 3 ? 100 : 0
    return 4 * group.length - 0.25 * onTable + 0.3 * Math.abs(y - 50) - 0.5 * covered - danger
  }

  #clearing(gone: readonly Ball[], points: number, combo: number) {
    const grid = this.#grid
    const key = gone.map(({ col, line }) => line * COLUMNS + col).join()
    let loose = this.#loose.get(key)
    if (loose === undefined) {
      for (const ball of gone) grid.remove(ball)
      loose = grid.loose().length
      for (const ball of gone) grid.put(ball)
      this.#loose.set(key, loose)
    }
    return 10 + 2 * (gone.length + loose) + (points + pairs(loose)) * Math.max(combo, 1)
  }
}
