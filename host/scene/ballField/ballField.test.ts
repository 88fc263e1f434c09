/*
 * Plays the ball field through its script interface on a small stage and checks groups, loose
 * balls, landing, scrolling, recoil and settling. Each string given to open becomes one line of
 * cells, where a digit is a colour and a dot an empty cell. Ball positions are compared as column
 * and line.
 */
import { expect, test } from 'vitest'
import { ballEx } from '#pool/ixo/Pool/game/scenes/balls.ts'
import { openScene, sceneOf } from '../fixture.ts'
import type { FieldBall, ObjDef } from '../types.ts'

/** Object n has colour n + 1. */
const objs = [1, 2].map(
  (puz_color): ObjDef => ({
    type: 'field_ball',
    ani_body: 'ball',
    ex_attr: { puz_color },
    ex_physics: ballEx,
    sim: { cld_grp: 4, cld_msk: 4, bt_info: { mass: 5 }, shape: { type: 'ball', r: 0.55 } },
  }),
)
const puz_map = {
  first_x: 34.6,
  first_y: 43.6,
  ball_z: 0.55,
  line_gap: 1.2,
  col_gap: 1.6,
  stagger: 0.8,
  shown_x: 33,
  solid_x: 34,
}

function open(...rows: string[]) {
  const scene = openScene({ objs, stage: { ...sceneOf().stage, puz_map } })
  const field = scene.stage.getPuzMap()
  for (const row of rows)
    field.addLineWithBalls([...row].map(c => (c === '.' ? null : { def_id: Number(c) - 1 })))
  const found = (count: number) =>
    Array.from({ length: count }, (_, i) => field.getPopBallAt(i)).map(ball =>
      [ball.getGridX(), ball.getGridY()].join(),
    )
  const at = (col: number, line: number) => field.getBallAt(col, line) as FieldBall
  return { ...scene, field, found, at }
}

test('a group follows staggered neighbours, and what hung on it is loose once it pops', () => {
  const { field, found, at, run, scenes } = open('1211', '.1.1', '2..2')
  expect(found(field.checkPopAt(at(1, 1)))).toEqual(['1,1', '0,0'])
  expect([at(0, 0).popDeep, field.checkHover()]).toEqual([1, 0])
  at(1, 1).popOut(5)
  expect(found(field.checkHover())).toEqual(['0,2'])
  at(0, 2).dropOut()
  // One tick more than a fall takes. The popped ball needs 5 + 8 = 13 ticks, so of eight balls six
  // are left.
  run(41)
  expect(scenes.views()[0].meshes).toHaveLength(6)
})

test('a fired ball sticks beside the one it hits; balls behind the bar are neither drawn nor hit', () => {
  const { field, game, stage, run, scenes, errors } = open('1111', '..2', '..2')
  const lost: unknown[] = []
  game.OnShootBallDrop = () => lost.push(1)
  game.getSimFeild().setObjColideCallback(fired => field.addBall(fired as FieldBall))
  const fire = (y: number) => {
    const ball = stage.addActiveObj<FieldBall>(0, [58, y, 0.55], 0)
    ball.puzShoot([-20, 0, 0])
    run(60)
    return ball
  }
  const stuck = fire(47.2)
  expect([stuck.getGridX(), stuck.getGridY()]).toEqual([3, 3])
  expect(stuck.getPos().map(v => v.toFixed(2))).toEqual(['38.20', '47.60', '0.55'])
  field.setCurPos(-2.4)
  field.setTgtPos(-2.4)
  expect([scenes.views()[0].meshes.length, field.getMaxBallPos()]).toEqual([3, expect.closeTo(35.8)])
  // The only ball in this path is the hidden one at 32.2, so nothing catches the shot and it never
  // gets a cell.
  expect(fire(43.6).getGridY()).toBe(-1)
  run(3000)
  expect([lost, errors]).toEqual([[1], []])
})

test('the field recoils and comes back', () => {
  const { field, at, run } = open('1')
  field.applySpeed([-3.5, 0, 0])
  run(6)
  expect(at(0, 0).getPos()[0]).toBeLessThan(34.2)
  run(200)
  // Exact equality holds because the spring snaps to its target once it is almost at rest.
  expect(at(0, 0).getPos()[0]).toBe(34.6)
})

test('balls settle down to the last line that ever held one', () => {
  const { field, at } = open('12', '.1', '.2', '')
  field.removeBallAt(1, 2)
  field.startHoverDrop()
  expect([0, 1, 2].map(line => [0, 1].map(col => at(col, line)?.puz_color ?? 0))).toEqual([
    [0, 0],
    [0, 2],
    [1, 1],
  ])
})
