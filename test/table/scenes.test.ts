/*
 * Pins down the numbers and positions that the scene builders of the tables produce: collision
 * masks, pocket positions, and which object stands in which slot of a scene. Game code addresses
 * objects by slot, as the last two tests do with addLargeObj, so a shifted list would put the
 * wrong mesh on the table. Those two also load scenes into a real table, once to apply one
 * repeatedly and once to shoot balls at a shielded pocket.
 */
import { describe, expect, test } from 'vitest'
import { backgroundScene } from '#pool/ixo/Pool/game/scenes/backgroundScene.ts'
import { setting } from '#pool/ixo/Pool/game/scenes/fixture.ts'
import { collisions } from '#pool/ixo/Pool/game/scenes/groups.ts'
import { poolPockets, snookerPockets } from '#pool/ixo/Pool/game/scenes/pockets.ts'
import { type PoolSetting, poolScene } from '#pool/ixo/Pool/game/scenes/poolScene.ts'
import { snookerScene } from '#pool/ixo/Pool/game/scenes/snookerScene.ts'
import { openTable } from './fixture.ts'

test('masks of the tables', () => {
  // Object.values makes the order of the groups part of the check, so a group that is moved
  // changes the list as much as a changed mask does.
  const masks = (kind: Parameters<typeof collisions>[0]) => Object.values(collisions(kind).cldMsk)
  expect(masks('standard')).toEqual([
    708, 836, 34671, 836, 48, 596, 623, 1, 14, 35951, 33801, 516, 4608, 3951, 516,
  ])
  expect(masks('plain')).toEqual([708, 836, 1903, 836, 48, 596, 623, 1, 14, 1135, 1033, 516])
  // Snooker differs from the plain table in the second mask alone: 772 is 836 without the bit 64.
  expect(masks('snooker')).toEqual([708, 772, 1903, 836, 48, 596, 623, 1, 14, 1135, 1033, 516])
  expect(masks('puzzle')).toEqual([724, 836, 3695, 836, 33, 596, 623, 1, 2058, 3183, 1033, 516, 773])
})

test('pockets', () => {
  const pool = poolPockets()
  // Pockets count along y first, then x: 0 is (34, 42), 1 is (34, 58), 2 is (50, 42), and so on to
  // 5 at (66, 58).
  expect(pool.holePos).toEqual([34, 50, 66].flatMap(x => [42, 58].map(y => [x, y, 0.55])))
  // These points lie further out than holePos: a corner moves by 1 in x and y, a middle pocket by
  // 1 in y only.
  expect([pool.holeCPos[4], pool.holeCPos[3]]).toEqual([
    [67, 41, 0.55],
    [50, 59, 0.55],
  ])
  // The normal of pocket 5 points from its corner towards the middle of the table, with length 1.
  expect(pool.holeNms[5].map(n => n.toFixed(4))).toEqual(['-0.7071', '-0.7071', '0.0000'])
  // On the snooker table the middle pockets lie 0.18 further out than the corners.
  expect(snookerPockets().holePos.map(([, y]) => y)).toEqual([42, 58, 41.82, 58.18, 42, 58])
})

describe('scenes name their objects by position', () => {
  const names = (scene: { objs: { name?: string }[] }, ...numbers: number[]) =>
    numbers.map(i => scene.objs[i].name)
  const pool = (more: Partial<PoolSetting>) => poolScene(setting('standard', more))
  // Slots that pool and snooker share. They pair with the names in parts by index, so both lists
  // must change together. The cue ball has slot 6 and ball 15 has slot 21, which is 6 + 15.
  const fixed = [0, 1, 2, 3, 4, 6, 21, 22, 23, 24, 25, 26, 27]
  const parts = [
    'table',
    'ball_test',
    'table_surface',
    'table_holes',
    'room_floor',
    'ball_cue',
    'ball_15',
    'room',
    'hole_side_wall',
    'place_line',
    'place_mark',
    'obj_coin',
    'obj_bomb',
  ]

  test('pool', () => {
    const scene = pool({})
    expect(names(scene, ...fixed)).toEqual(parts)
    expect(names(scene, 28, 29, 30, 31, 32, 33, 34)).toEqual([
      'obj_block',
      'ball_red',
      'ball_green',
      'user_mark',
      '8ball_mark',
      'ball_mark',
      'hole_shield',
    ])
    // The blue ball takes the slot that obj_block has otherwise.
    expect(names(pool({ blueBall: true }), 28)).toEqual(['ball_blue'])
    expect(pool({ kind: 'gravity' }).objs.length).toBe(31)
    const table = (more: Partial<PoolSetting>) =>
      pool(more).anis?.find(mesh => mesh.name === 'obj_table')?.x3d
    expect([
      table({ kind: 'tap', initVO: 1 }),
      table({ kind: 'tap' }),
      table({ fastDevice: 0 }),
      table({ initVO: { x3dTableH: 'own.x3d' } }),
    ]).toEqual([
      'pool://ixo/Pool/mesh/objs/table2.x3d',
      'pool://ixo/Pool/mesh/gdw/goldwing.x3d',
      'pool://ixo/Pool/mesh/objs/pool_table.x3d',
      'pool://own.x3d',
    ])
  })

  test('snooker', () => {
    const scene = snookerScene(setting('snooker'))
    // Slot 21 and its name leave together, which keeps the remaining pairs aligned.
    expect(names(scene, ...fixed.filter(i => i !== 21))).toEqual(parts.filter(name => name !== 'ball_15'))
    expect(names(scene, 7, 8, 13, 14, 28, 31, 32)).toEqual([
      'ball_red',
      'ball_yellow',
      'ball_black',
      undefined,
      'obj_block',
      'snk_mark',
      'spot_mark',
    ])
  })

  test('the background, which the host can apply repeatedly', () => {
    const scene = backgroundScene(setting('standard'))
    expect([scene.anis?.length, scene.objs.length]).toEqual([38, 43])
    expect(names(scene, 0, 6, 21, 28, 31, 34, 35, 42)).toEqual([
      'table',
      'ball_cue',
      'ball_15',
      'obj_block',
      'snk_mark',
      'snktable',
      'snkball_cue',
      'snkball_07',
    ])
    const { game } = openTable()
    // The rounds share one game, so the second and third meet the objects that the one before has
    // left.
    for (let i = 0; i < 3; i++) {
      game.applyFrom(scene)
      for (let k = 0; k < 43; k++) game.getStage().addLargeObj(k, [50, 50, 0], 0)
    }
  })
})

test('a shield keeps the cue ball out of a pocket and lets object balls drop', () => {
  // Shoots the ball in slot def from (50, 54) straight at the upper middle pocket, with slot 34,
  // the shield, placed there. Slot 6 is the cue ball and 7 an object ball. Tells whether the ball
  // fell below the table in that half.
  const drop = (def: number) => {
    const { game, ball, scenes } = openTable()
    const stage = game.getStage()
    const shield = stage.addLargeObj(34, [50, 59, 0.55], 0)
    stage.commitActiveObjCldInfo(shield)
    const one = ball(def, 50, 54)
    one.cueShoot([0, 5, 0], [0, 0, 0])
    for (let i = 0; i < 300; i++) scenes.tick()
    // It may come back and drop on the other side.
    const [, y, z] = one.getPos()
    return z < 0 && y > 50
  }
  expect([drop(6), drop(7)]).toEqual([false, true])
})
