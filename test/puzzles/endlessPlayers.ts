import type { FieldBall, V3 } from '#host/scene/types.ts'
import { AR_SCALE } from '#pool/ixo/Pool/game/ar/arStart.ts'
import type { Puzzle } from './fixture.ts'

/** Scripted players of the two puzzles that have no end. */

/** A chain of three or more that ends with no ball of its colour left beside it. */
function chainFrom(puzzle: Puzzle, first: FieldBall): FieldBall[] {
  const chain = [first]
  for (const ball of chain) {
    const around = [-1, 0, 1].flatMap(dx =>
      [-1, 0, 1].map(dy => puzzle.field.getBallAt(ball.getGridX() + dx, ball.getGridY() + dy)),
    )
    const next = around.find(other => other?.puz_color === first.puz_color && !chain.includes(other))
    if (next) chain.push(next)
  }
  return chain
}
/** Pops the longest chain that it sees, and gives its length; 0 when there is none. */
export function popChain(puzzle: Puzzle): number {
  const balls = Array.from({ length: 49 }, (_, i) => puzzle.field.getBallAt(i % 7, Math.floor(i / 7)))
  const chains = balls.map(ball => (ball ? chainFrom(puzzle, ball) : []))
  const chain = chains.reduce((best, one) => (one.length > best.length ? one : best))
  const popped = chain.length < 3 ? [] : chain
  for (const ball of popped) {
    puzzle.tap(ball.getPos())
    puzzle.h.tick(15)
  }
  puzzle.h.tick(90 + 5 * popped.length)
  return popped.length
}

/** Carries the device to a point; it faces -y all the while. */
export function carryTo({ h, ixo }: Puzzle, [x, y, z]: V3) {
  const view = ixo.stage.getMajorView()
  const [eyeX, eyeY, eyeZ] = view.getCamera().getPos()
  view.getARObj()?.fakeMove([eyeZ - z, eyeX - x, y - eyeY].map(way => way / AR_SCALE))
  h.tick(45)
}
/** Picks the odd figure or another one, and steps back. */
export function pickFigure(puzzle: Puzzle, isDiff: boolean) {
  const [x, y] = puzzle.ixo.lgcDif.figures.find(figure => figure.isDiff === isDiff)?.getPos() ?? []
  carryTo(puzzle, [x, y + 1.5, 1])
  carryTo(puzzle, [50, 62, 7])
}
