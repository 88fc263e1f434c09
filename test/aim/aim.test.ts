/*
 * Drives the aiming state with simulated touches, and checks the shot, the displays and the moves
 * that a match would be sent. `finger` leaves the finger down, so a test can look at the state
 * during a touch, until `lift` ends it; `pull` does both. `struck` gives a shot only while the
 * state that runs it is current, so it is read right after the stroke. Switching to no state and
 * back to `aim` begins a new turn on the same page.
 */
import { expect, test } from 'vitest'
import { Log } from '#pool/ixo/Pool/game/rules/log.ts'
import { type Ball, onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import stAim from '#pool/ixo/Pool/ui/aim/stAim.ts'
import { FULL_POWER, speedOfPull } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import { openAim as open, type Point } from './fixture.ts'

// The columns are the power that the finger draws to, its way to the side, its timing and the
// speed of the shot, where 0 means that none is played. Drawing twice the full distance still
// gives 22, the speed of full power.
test.each([
  ['the full distance', FULL_POWER, 0, {}, 22],
  ['half of it', FULL_POWER / 2, 0, {}, 8.93],
  ['beyond the full distance', 2 * FULL_POWER, 0, {}, 22],
  ['too short', 0, 0, {}, 0],
  ['a little, but at once', 38, 0, { steps: 2, hold: 0 }, 0],
  ['quickly, and not quite straight', 1.2 * FULL_POWER, 60, { steps: 1 }, 22],
  ['away to the side', FULL_POWER / 2, 100, {}, 0],
])('a pull: %s', async (_, power, aside, times, speed) => {
  const { pull, struck, aim, h } = await open()
  const [azimuth, view] = [aim.camAngleZ, aim.camAngleY]
  pull(power, aside, times)
  const shot = struck()
  expect(shot ? Math.hypot(...shot.speed) : 0).toBeCloseTo(speed, 1)
  // Neither the aim nor the view has moved.
  expect([aim.camAngleZ, aim.camAngleY]).toEqual([azimuth, view])
  // A pull that plays nothing must also be undone: the buttons are back, the power display is
  // hidden and the cue lies at its resting distance, 2.5.
  if (shot) return
  h.tick(30)
  expect([aim.uiBox.btnBox, aim.uiBox.boxPowV].map(box => box.getDisplay())).toEqual([1, 0])
  expect(aim.gameEnv.aimObj.getCuePullPos()).toBe(2.5)
})

test('a cancelled touch plays no shot', async () => {
  const { finger, lift, grip, struck, aim, pull } = await open()
  const drawn = grip(300)
  finger([grip(), drawn])
  // Proves that the cue was really drawn. Without this, a touch that missed the cue would pass the
  // test, too.
  expect(aim.gameEnv.aimObj.getCuePullPos()).toBeGreaterThan(10)
  lift(drawn, 'cancel')
  expect(struck()).toBeNull()
  // The cancelled touch must not block the next one.
  pull(FULL_POWER)
  expect(struck()).not.toBeNull()
})

test.each([
  ['the break is free', 0, FULL_POWER],
  ['later strokes stop at the limit', 1, 150],
])('a stage that limits the power: %s', async (_, state, power) => {
  const { ixo, pull, struck } = await open({ rule: { maxHitPow: 150 } })
  // Set after the page has opened, so the limit has to depend on the state at the time of the
  // stroke.
  ixo.gameLogic.curState = state
  pull(FULL_POWER)
  // Without a shot the speed counts as 0, which fails the comparison instead of throwing.
  expect(Math.hypot(...(struck()?.speed ?? []))).toBeCloseTo(speedOfPull(power), 1)
})

/**
 * The first is the cue ball, the others are the balls to aim at.
 */
const spots = [
  [42, 50],
  [50, 50.6],
  [55, 46],
  [58, 53],
  [47, 55],
  [60, 49],
].map(([x, y]) => ({ pos: [x, y, 0.55] }))

test('the aim line predicts the shot', async () => {
  const { h, ixo, aim, finger, lift, pull, ball, struck, pointOf, log } = await open({
    rule: { balls: spots, seed: 3, aimAid: 3 },
  })
  // The table stays as it comes to rest, so each shot has new lines.
  let met: { n: number; pos: number[] } | null = null
  const { cldLog } = ixo.gameLogic
  // Notes the first contact of a shot before the original handles it, so the position is the one
  // at the contact. It has to be a `function`, since `this` is passed on.
  ixo.gameLogic.cldLog = function (kind, a, b) {
    // Number of the ball that was hit. Number 0 is the cue ball, so `||` picks the other one in
    // either order: 0 and 3 give 3, as do 3 and 0. A cushion gives 0.
    const n = kind === Log.ball ? (a as Ball).ballIdx || (b as Ball).ballIdx : 0
    if ((kind === Log.ball || (kind === Log.cushion && (a as Ball).ballIdx === 0)) && !met)
      met = { n, pos: ball(0).getPos() }
    cldLog.call(this, kind, a, b)
  }
  let hits = 0
  for (let shot = 0; shot < 12; shot++) {
    // A tap aims at a ball, then a finger turns the aim a little: full and thin hits, and misses.
    const left = ixo.gameLogic.balls.flatMap((other, n) => (n && onTable(other) ? [pointOf(ball(n))] : []))
    // Those behind the buttons cannot be tapped.
    const free = left.filter(([, y]) => y < 1150)
    // Goes round the balls that are left, so the target changes from shot to shot even as their
    // number shrinks.
    const at = free[shot % free.length]
    h.tap(...at)
    h.tick(60)
    // The sideways way runs through -80, -40, 0, 40 and 80 units. Shot 0 ends at x = 220, shot 2
    // does not turn the aim, and shot 4 ends at x = 380.
    const to: Point = [300 + 40 * ((shot % 5) - 2), 500]
    finger([[300, 500], to])
    lift(to)
    h.tick(60)
    // Kept before the stroke, because the next turn shows another line.
    const shown = aim.gostVO
    met = null
    pull(95 + 25 * shot)
    expect(struck()).toMatchObject({ gostVO: shown })
    // Emptied in place, since the page writes to this same array. Otherwise the "next" of an
    // earlier shot would end the wait at once.
    log.length = 0
    h.until(() => log.includes('next') || log.includes('over'), 60_000)
    if (log.includes('over')) break
    h.until(() => ixo.curState === aim)
    h.tick(60)
    if (!shown) continue
    if (shown.ball) hits++
    // TypeScript does not see that the callback above assigns `met`, and takes it for null here,
    // hence the cast.
    const { n, pos } = met as unknown as { n: number; pos: number[] }
    // Both numbers are 0 when the line ends at a cushion, so this covers that case as well.
    expect(n).toBe(shown.ball)
    expect(Math.hypot(pos[0] - shown.pos[0], pos[1] - shown.pos[1])).toBeLessThan(0.05)
  }
  // Makes sure that enough of the compared lines ended at a ball, and not just at cushions.
  expect(hits).toBeGreaterThan(5)
  expect(h.traps).toEqual([])
})

test('a finger turns the aim finely and never makes it jump', async () => {
  const { h, aim, finger, lift } = await open()
  const start = aim.camAngleZ
  // One unit is a fifth of a thousandth of a radian.
  finger([
    [300, 400],
    [301, 400],
  ])
  expect(start - aim.camAngleZ).toBeCloseTo(1 / 5000, 6)
  lift([301, 400])
  // The next finger comes down elsewhere, before the last move of the first one has had its effect.
  h.input({ kind: 'press', pen: 0, x: 100, y: 400 })
  h.input({ kind: 'move', pen: 0, x: 500, y: 400 })
  h.tick()
  h.input({ kind: 'lift', pen: 0, x: 500, y: 400 })
  h.input({ kind: 'press', pen: 0, x: 600, y: 300 })
  h.tick(10)
  // Still the one unit of the first finger. The move by 400 units would have added 400 / 5000 =
  // 0.08 radians.
  expect(start - aim.camAngleZ).toBeCloseTo(1 / 5000, 6)
})

test('a touch does not move the view, wherever it comes from', async () => {
  const { h, aim, finger, lift } = await open()
  const { stage } = aim.gameEnv
  const touch = () => {
    // Lets a change of view come to rest first, as its own movement would otherwise be measured as
    // that of the touch.
    h.tick(150)
    const before = [...stage.getCurCamPos(), ...stage.getCurCamTgt()]
    finger([
      [375, 300],
      [376, 300],
    ])
    h.tick(60)
    const moved = [...stage.getCurCamPos(), ...stage.getCurCamTgt()].map((n, i) => Math.abs(n - before[i]))
    lift([376, 300])
    return Math.max(...moved)
  }
  expect(touch()).toBeLessThan(0.1)
  // The order matters: each change starts from the view that the one before has left.
  for (const change of [
    () => aim.switchViewAng(),
    () => aim.setCamMode(aim.MOD_JUMP),
    () => aim.setCamMode(aim.MOD_STD),
    () => aim.switchViewAng(),
    () => aim.switchViewAng(),
  ]) {
    change()
    expect(touch()).toBeLessThan(0.1)
  }
})

// Position of the cue ball and angle of the aim. The positions lie at the limits of where the ball
// can be, x from 34.6 to 65.4 and y from 42.6 to 57.4.
test.each([
  [34.6, 50, 0],
  [65.4, 57, 0],
  [34.6, 42.6, Math.PI / 2],
  [65.4, 57.4, 2.5],
])('from above, a cue ball at %d, %d is clear of all controls', async (x, y, azimuth) => {
  const { h, aim, ball, pointOf } = await open()
  ball(0).placeAt([x, y, 0.55])
  aim.camAngleZ = azimuth
  aim.switchViewAng()
  h.tick(150)
  const [px, py] = pointOf(ball(0))
  expect(px > 50 && px < 700 && py > 180 && py < 1180).toBe(true)
})

test('a new player is shown how to aim, then how to strike, and no more', async () => {
  const { h, ixo, aim, finger, lift, grip } = await open()
  // Finds the hands in the picture as drawn, so it tells what the player sees and not what some
  // flag says.
  const hands = () => JSON.stringify(h.hud.picture()).match(/Hand_(Drag|Tap)/g) ?? []
  const turn = () => {
    ixo.switchState(null, 1)
    ixo.switchState(aim, 1, {})
    h.tick(20)
  }
  turn()
  expect(hands()).toEqual([])
  ixo.appEnv.isNewDevice = 1
  turn()
  expect(hands()).toEqual(['Hand_Drag'])
  finger([
    [300, 500],
    [340, 500],
  ])
  lift([340, 500])
  expect(hands()).toEqual([])
  h.tick(100)
  expect(hands()).toEqual(['Hand_Tap'])
  // Nor does one come while the cue is drawn.
  turn()
  finger([
    [300, 500],
    [340, 500],
  ])
  lift([340, 500])
  finger([grip(), grip(220)])
  h.tick(120)
  expect(hands()).toEqual([])
  lift(grip())
  turn()
  h.tick(120)
  expect(hands()).toEqual([])
})

test('the shot clock runs out while the cue is drawn', async () => {
  const { h, ixo, log, aim, moves, finger, lift, grip, struck, ball } = await open({ online: true })
  const [start, drawn] = [grip(), grip(300)]
  h.advance(25_000)
  finger([start, drawn])
  log.length = 0
  h.advance(4000)
  expect(log).toEqual(['wait'])
  expect(moves.slice(-2)).toMatchObject([{ op: 'giveUpTurn' }, { op: 'end', nextUser: 'u2' }])
  // The finger is still down when the time is up. Its lift must neither strike nor send another
  // move.
  const { length } = moves
  lift(drawn)
  h.tick(60)
  expect(struck()).toBeNull()
  expect(moves).toHaveLength(length)

  // The next turn knows nothing of it.
  ixo.switchState(null, 1)
  ixo.switchState(aim, 1, { placeCue: 1 })
  h.tick(60)
  expect(aim.uiBox.boxPowV.getDisplay()).toBe(0)
  expect(aim.gameEnv.aimObj.getCuePullPos()).toBe(2.5)
  // Taken before the tap, so it shows that the new turn has an aim line from the start.
  const { gostVO } = aim
  const above: Point = [start[0], start[1] - 500]
  finger([above])
  lift(above)
  expect(moves.at(-1)).toMatchObject({ op: 'cueAim', cuePos: ball(0).getPos(), noMerge: 1 })
  expect(gostVO).not.toBeNull()
})

test('a turn that ends during a touch leaves no state behind', async () => {
  const { h, ixo, aim, finger, pointOf, ball, lift, log } = await open({ turn: { placeCue: 1 } })
  const at = pointOf(ball(0))
  finger([at, [at[0] + 100, at[1] - 60]])
  ixo.switchState(null, 1)
  expect(log.at(-1)).toBe('hideTimer')
  // The log has not been emptied since the page opened, so this counts the whole turn.
  expect(log.filter(name => name === 'showTopbox')).toHaveLength(1)
  const place = ball(0).getPos()
  h.input({ kind: 'move', pen: 0, x: 100, y: 300 })
  h.tick(10)
  lift([100, 300])
  expect(ball(0).getPos()).toEqual(place)
  ixo.switchState(aim, 1, {})
  h.tick(10)
  expect(aim.gostVO).not.toBeNull()
})

test('the hit point becomes spin', async () => {
  const { h, ixo, aim, moves, pull, struck } = await open({ online: true })
  const ops = () => moves.map(({ op }) => op)
  // The button, then the ball in the dialog: a touch beyond its edge counts as the edge.
  h.tap(640, 1254)
  h.tick(40)
  h.drag([375, 1184], [375, 1240], [375, 1290])
  h.tick(60)
  expect(aim.cuePos.map(n => +n.toFixed(3))).toEqual([0, 1, 0])
  expect(ops()).toEqual(['hitPosBegin', 'hitPos', 'hitPosEnd'])
  const [azimuth] = [aim.camAngleZ]
  pull(FULL_POWER)
  const { speed, trq } = struck()!
  // Backspin: it spins against its direction of travel.
  expect(trq[0] * speed[1] - trq[1] * speed[0]).toBeGreaterThan(100)
  // The angle points from the target back to the cue ball, so the speed is negated to compare
  // them.
  expect(Math.atan2(-speed[1], -speed[0])).toBeCloseTo(azimuth, 9)

  // The dialog of a turn that is over lets the next one alone.
  ixo.switchState(null, 1)
  ixo.switchState(aim, 1, {})
  expect(aim.cuePos).toEqual([0, 0, 0])
  h.tick(60)
  h.tap(640, 1254)
  h.tick(40)
  expect(ixo.appEnv.curPmt).toBe(ixo.dlgCuePos)
  // Drops the moves made by opening the dialog, so that only those caused by the clock remain.
  moves.length = 0
  h.advance(30_000)
  expect(ops()).toEqual(['cuePos', 'hitPosEnd', 'giveUpTurn', 'end'])
  expect(ixo.appEnv.curPmt).toBeNull()
})

test('the cue ball in hand', async () => {
  const { h, aim, moves, finger, lift, ball, pointOf, struck, pull } = await open({
    turn: { placeCue: 1, tabMaxX: 42 },
    online: true,
  })
  // Starts at the present place of the ball, as the drag before has moved it.
  const drag = (dx: number, dy: number) => {
    const at = pointOf(ball(0))
    const end: Point = [at[0] + dx, at[1] + dy]
    finger([at, end])
    lift(end)
    h.tick(60)
  }
  const [x, y] = ball(0).getPos()
  drag(80, -20)
  const placed = ball(0).getPos()
  // A drag to the right lowers y on the table, and one upwards raises x.
  expect(placed[1]).toBeLessThan(y - 1)
  expect(placed[0]).toBeGreaterThan(x)
  const places = moves.filter(({ op }) => op === 'cuePos')
  expect(places.at(0)).toMatchObject({ type: 'key', placeEnd: 0 })
  expect(places.at(-1)).toMatchObject({ type: 'key', placeEnd: 1, pos: placed })
  // Not beyond the line behind which it must lie.
  drag(0, -300)
  // Exactly `tabMaxX`: the ball stops at the line, however far the finger goes on.
  expect(ball(0).getPos()[0]).toBe(42)
  expect(aim.gostVO).not.toBeNull()
  // A pull begins on the ball as well.
  pull(FULL_POWER)
  expect(struck()?.cuePos).toEqual(ball(0).getPos())
})

test('a hand points at a cue ball in hand whenever the player rests and no dialog is open, until he has moved it', async () => {
  const { h, aim, finger, lift, ball, pointOf } = await open({ turn: { placeCue: 1 } })
  const shows = () => JSON.stringify(h.hud.picture()).includes('Hand_Drag')
  aim.appEnv.tell('', 'Somebody talks')
  h.tick(90)
  expect(shows()).toBe(false)
  aim.appEnv.closePmt()
  h.tick(40)
  expect(shows()).toBe(true)

  // Tells whether the hand is seen while the finger is down, and again after it has lifted.
  const touch = (from: Point, to: Point) => {
    finger([from, to])
    const during = shows()
    lift(to)
    h.tick(40)
    return [during, shows()]
  }
  expect(touch([300, 500], [340, 500])).toEqual([false, true])
  aim.setCamMode(aim.MOD_JUMP)
  expect(touch([300, 500], [340, 500])).toEqual([false, false])
  aim.setCamMode(aim.MOD_STD)
  h.tick(60)
  const [x, y] = pointOf(ball(0))
  expect(touch([x, y], [x + 80, y - 20])).toEqual([false, false])
})

test('the cue is back as it was after the cue ball has been carried', async () => {
  const { h, ixo, aim, finger, lift, ball, pointOf } = await open({ turn: { placeCue: 1 } })
  const carry = (meanwhile = () => {}) => {
    const [x, y] = pointOf(ball(0))
    finger([
      [x, y],
      [x + 60, y],
    ])
    meanwhile()
    lift([x + 60, y])
    ixo.dlgCuePos.close()
    h.tick(100)
    // The fourth part of the tint is the opacity: 1 in the normal view, 0.4 in the jump view.
    return h.scenes.views()[0].meshes.find(mesh => mesh.file.endsWith('/cue.x3d'))?.tint[3]
  }
  // As a second finger would.
  expect(carry(() => aim.showCuePosDlg())).toBe(1)
  aim.setCamMode(aim.MOD_JUMP)
  h.tick(100)
  expect(carry()).toBeCloseTo(0.4)
})

test('a cue ball that is off the table comes to a free spot', async () => {
  const { ball, moves, ixo } = await open({ turn: { placeCue: 1, pickUp: 1, tabMaxX: 42 }, online: true })
  const [x, y] = ball(0).getPos()
  expect(x >= 34.6 && x <= 42 && y >= 42.6 && y <= 57.4).toBe(true)
  // One move that is final at once, without any touch by the player.
  expect(moves.map(({ op, type, pickUp, placeEnd }) => [op, type, pickUp, placeEnd])).toEqual([
    ['cuePos', 'key', 1, 1],
  ])
  expect(ixo.curState).toBe(ixo.stAim)
})

test('a pocket is called before the stroke', async () => {
  const { h, ixo, pull, moves, struck } = await open({ online: true })
  ixo.gameLogic.newRndVO.chooseHole = 1
  pull(FULL_POWER)
  expect(ixo.curState).toBe(ixo.stChooseHole)
  // The break sends no ball to a pocket, so the hand points at all pockets in turn.
  const hand = () => ixo.gameUIBox.requireItem('Hand').getPos()
  h.tick(120)
  const first = hand()
  h.tick(90)
  expect(hand()).not.toEqual(first)
  const call = (pocket: number) => {
    // A copy, because `space2Screen` writes its result into the array that it gets. The result is
    // a fraction of the picture, hence the factors below.
    const point = [...ixo.gameEnv.holePos[pocket]]
    ixo.stage.getMajorView().getCamera().space2Screen(point)
    h.tap(point[0] * 750, point[1] * 1334)
  }
  const done = () => h.tap(675, 76)
  done()
  // Without a called pocket, the button does not release the stroke.
  expect(struck()).toBeNull()
  call(4)
  call(5)
  // A tap away from the pockets keeps the last call, and the moves below show that it sends
  // nothing.
  h.tap(375, 700)
  expect(ixo.gameLogic.tgtHole).toBe(5)
  done()
  h.tick(2)
  expect(struck()?.speed).toBeDefined()
  expect(moves.slice(-3).map(({ op, hole }) => [op, hole])).toEqual([
    ['chooseHole', 4],
    ['chooseHole', 5],
    ['chooseHoleDone', 5],
  ])
})

test('the cue is drawn on a bar', async () => {
  const { h, ixo, aim, finger, lift, struck, moves } = await open({ aiming: stAim, online: true })
  const draw = (way: number) => {
    finger([
      [300, 1254],
      [300 + way, 1254],
    ])
    lift([300 + way, 1254])
  }
  draw(4)
  expect(struck()).toBeNull()
  expect(moves.map(({ op }) => op).at(-1)).toBe('hitPowEnd')
  // A table drag turns the aim by a radian in 450 units, one on the ruler in 5000.
  for (const [y, units] of [
    [500, 450],
    [1150, 5000],
  ] as const) {
    const before = aim.camAngleZ
    finger([
      [300, y],
      [390, y],
    ])
    lift([390, y])
    expect(before - aim.camAngleZ).toBeCloseTo(90 / units, 6)
  }
  h.tick(60)
  draw(95)
  expect(Math.hypot(...struck()!.speed)).toBeCloseTo(8.93, 1)

  // A finger that lifts after the end of the turn strikes nothing.
  ixo.switchState(aim, 1, {})
  h.tick(60)
  finger([
    [300, 1254],
    [395, 1254],
  ])
  ixo.switchState(null, 1)
  lift([395, 1254])
  // The lift comes when no state is current, so it must neither start a shot nor mark one as
  // played.
  expect([ixo.curState, aim.isShooted]).toEqual([null, 0])
})

test('the rules choose the first aim, the zone of the cue ball and whether it may jump', async () => {
  const { h, ixo, aim, ball } = await open({ rule: { aimAng: 1 } })
  expect([aim.camAngleZ, aim.uiBox.btnJump.getDisplay()]).toEqual([1, 1])
  Object.assign(ixo.gameLogic, {
    allowsJump: false,
    nearestCueSpot: () => [40, 46],
    firstAim: () => [40, 44, 0],
  })
  ixo.switchState(null, 1)
  ixo.switchState(aim, 1, { placeCue: 1, pickUp: 1 })
  h.tick(30)
  expect(ball(0).getPos().slice(0, 2)).toEqual([40, 46])
  // The aim goes from y = 46 down to y = 44, and the angle points the other way, hence a quarter
  // turn.
  expect([aim.camAngleZ, aim.uiBox.btnJump.getDisplay()]).toEqual([Math.PI / 2, 0])
})

test('where nothing chooses it, the first aim is at the nearest ball that may be struck and is in sight', async () => {
  const { h, ixo, aim } = await open({
    rule: {
      balls: [
        [42, 50],
        [46, 50],
        [50, 50.5],
        [46, 56],
      ].map(([x, y]) => ({ pos: [x, y, 0.55] })),
    },
  })
  ixo.gameLogic.isLegalHitBall = (_, ball) => (ball > 1 ? 1 : 0)
  ixo.switchState(null, 1)
  ixo.switchState(aim, 1, {})
  h.tick(30)
  // Ball 1 is nearest at a distance of 4, but may not be struck. Ball 2 is about 8 away and behind
  // ball 1, while ball 3 is about 7.2 away with a clear path.
  expect(aim.tgtBall?.ballIdx).toBe(3)
})

test('the ruler can turn back an aim that it has turned past the last ball', async () => {
  const { aim, finger, lift, h } = await open()
  const turn = (dx: number) => {
    finger([
      [375, 1250],
      [375 + dx, 1250],
    ])
    lift([375 + dx, 1250])
    h.tick(60)
    return [!!aim.tgtBall, aim.uiBox.boxRuler.getDisplay()]
  }
  let turns = 0
  while (turn(180)[0]) turns++
  expect(turn(0)).toEqual([false, 1])
  // The limit ends the loop even if the aim never finds a ball again. The expectation below then
  // fails.
  for (let n = 0; n <= 2 * turns && !aim.tgtBall; n++) turn(-180)
  expect(turn(0)).toEqual([true, 1])
})

test('a forced guide blocks aiming until its button has been used', async () => {
  const { h, ixo, aim } = await open({ rule: { spinTip: 2 } })
  const turns = () => {
    const before = aim.camAngleZ
    h.drag([300, 500], [340, 500], [380, 500], [380, 500], [380, 500])
    h.tick(10)
    return aim.camAngleZ !== before
  }
  expect(turns()).toBe(false)
  h.tap(640, 1254)
  h.tick(40)
  ixo.dlgCuePos.close()
  h.tick(40)
  expect(turns()).toBe(true)
  expect(h.traps).toEqual([])
})

test('the ruler goes with the jump view and comes back after it, however quickly', async () => {
  const { h, aim } = await open()
  aim.setCamMode(aim.MOD_JUMP)
  // Touches the place of the ruler before any time has passed since the change of view. The tap
  // must not bring back the normal view.
  h.tap(375, 1250)
  expect(aim.camMode).toBe(aim.MOD_JUMP)
  aim.setCamMode(aim.MOD_STD)
  h.tick(60)
  expect(aim.uiBox.boxRuler.getDisplay()).toBe(1)
})

test('a fully drawn cue stays in the picture', async () => {
  const { h, aim, finger, grip } = await open()
  finger([grip(), grip(FULL_POWER)])
  const tip = [...(h.scenes.views()[0].meshes.find(mesh => mesh.file.endsWith('/cue.x3d'))?.pos ?? [])]
  aim.viewCam.space2Screen(tip)
  expect(aim.gameEnv.aimObj.getCuePullPos()).toBeCloseTo(13.9)
  // A fraction of the height, counted from the top: the cue has to stay in the upper four fifths.
  expect(tip[1]).toBeLessThan(0.8)
})
