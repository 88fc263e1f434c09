/*
 * Plays a short match, stores its recording and replays it through scripts of clips and cameras.
 * Each test stores a game of its own, and `direct` can then run several scripts on it, one after
 * the other. The results are read from the run, from the balls in `gameLogic`, which the replay
 * moves, and from the device calls that a save leaves behind.
 */
import { expect, test } from 'vitest'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { dataVCR } from '#pool/ixo/Pool/game/replay/dataVCR.ts'
import type { CamVO, ClipVO } from '#pool/ixo/Pool/game/replay/videoScript.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { openMatchPage } from '../match/fixture.ts'
import { playAndStore, SAMPLER } from '../pages/director.ts'

/** A won game of three shots, each of which pots a ball. */
async function storedGame() {
  const h = await openMatchPage()
  const found: [Ixo, dataVCR][] = []
  h.tick(60)
  playAndStore(h.page, (...both) => found.push(both))
  h.until(() => found.length, 120_000)
  const [[ixo, vcr]] = found
  /** Enters the director, and waits for the first clip. */
  function direct(clips: ClipVO[]) {
    // Leaving the state first lets a test call this again while an earlier run is still in place.
    // The script has to be set before the state is entered: a refused one leaves `run` empty.
    ixo.switchState(null, 1)
    vcr.videoScript = { clips, music: '' }
    ixo.switchState(ixo.stVCRMaker, 1)
    const { run } = ixo.stVCRMaker
    if (!run) throw new Error('the script was refused')
    h.until(() => run.allCamViews[0].hudBox.getDisplay())
    return run
  }
  const saved = () => h.device.filter(({ name }) => /save|give/i.test(name))
  return { h, ixo, vcr, direct, saved }
}
const clip = (phase: ClipVO['phase'], more: Partial<ClipVO> = {}): ClipVO => ({
  round: 0,
  phase,
  cameras: [{ type: 'OverRun' }],
  ...more,
})
const near = (values: readonly number[]) => values.map(n => expect.closeTo(n, 2))

test('the game show replays every shot as it was played, and is saved once', async () => {
  const { h, ixo, vcr, direct, saved } = await storedGame()
  const clips = vcr.genScripts()?.clips ?? []
  expect(clips.map(({ round, phase }) => `${phase}${round}`).join(' ')).toBe(
    'Init0 Aim0 Aim0 Shoot0 Run0 Aim1 Aim1 Shoot1 Run1 Aim2 Aim2 Shoot2 Run2',
  )
  // The close-up finds a ball that has long been potted.
  const struck = vcr.rounds[1].initState.balls.find(({ idx }) => idx === vcr.rounds[1].hitBall_1st?.ball)
  // Index 8 is `Run1`. The expected place is read from the start of round 1, since the live table
  // no longer has the ball there.
  expect(clips[8].cameras[0]).toMatchObject({ type: 'PinPos', pos: [struck?.pos[0], struck?.pos[1], 5] })
  const run = direct(clips)
  const ballsLeft: number[] = []
  h.until(() => {
    // Overwritten at each check, so what stays for a round is the count at its end. The 1 taken
    // off is the cue ball.
    ballsLeft[run.table.curRound] = ixo.gameLogic.balls.filter(onTable).length - 1
    return run.isDone
  }, 60_000)
  expect(ballsLeft).toEqual([2, 1, 0])
  await expect.poll(() => saved().length).toBe(1)
  expect([run.freeCamViews.length, h.traps]).toEqual([4, []])
})

test('the other styles and all kinds of overlays play to their end', async () => {
  const { h, vcr, direct } = await storedGame()
  for (const clips of [vcr.styler?.scriptComboShow().clips ?? [], SAMPLER]) {
    const run = direct(clips)
    h.until(() => run.isDone, 60_000)
    h.tick(20)
    expect(run.hudVCR.requireItem('BoxObj').firstChild).toBeNull()
  }
  expect(h.traps).toEqual([])
})

test('a run begins at its start frame, goes on over a cut, and is not waited for once it is over', async () => {
  const { h, ixo, vcr, direct } = await storedGame()
  const frames = [20, 150, 45, 5000]
  // From 20 the clip runs for 10 frames, so 150 is a jump ahead, while 45 and the later 5 lie
  // behind what was already shown and need the shot again from an earlier point. The last clip
  // names no start frame and plays the shot to its end.
  const run = direct([
    clip('Shoot'),
    ...frames.map(startFrame => clip('Run', { startFrame, time: startFrame < 5000 ? 10 : 0 })),
    clip('Run', { startFrame: 5, time: 10 }),
    clip('Run'),
  ])
  const starts: number[] = []
  // Set after `direct` has waited for the `Shoot` clip, so the first start noted is that of the
  // first `Run`.
  run.OnClipStart = () => starts.push(ixo.game.getTimer() - run.table.runPhaseStartFrame)
  h.until(() => run.isDone, 120_000)
  expect(starts.slice(0, 5)).toEqual([...frames, 5])
  // Shot 0 played to its end must leave the balls where round 1 found them.
  const table = ixo.gameLogic.balls.filter(onTable).map(ball => ball.getPos())
  expect(table).toEqual(vcr.rounds[1].initState.balls.map(({ pos }) => near(pos)))
})

test('cameras stand where their types say', async () => {
  const { h, direct } = await storedGame()
  const pin = { pos: [50, 50, 0], angY: 0, dist: 10 }
  // With `dist` 10 around [50, 50], an angle of 90 puts the camera at [50, 60]. Halfway from 170
  // to -170 it is at 180, so [40, 50]: the turn takes the short way. After 30 ticks of a 20-tick
  // turn it rests at the end angle, and without a `time` it stays at `angZ1`.
  const cases: [CamVO, ticks: number, camPos: number[]][] = [
    [{ type: 'PinPos', ...pin, angZ: 90 }, 0, [50, 60, 0]],
    [{ type: 'PinRot', ...pin, angZ1: 170, angZ2: -170, time: 20 }, 10, [40, 50, 0]],
    [{ type: 'PinRot', ...pin, angZ1: 90, angZ2: 0, time: 20 }, 30, [60, 50, 0]],
    [{ type: 'PinRot', ...pin, angZ1: 90, angZ2: 0 }, 30, [50, 60, 0]],
    [{ type: 'OverRun' }, 0, [27.5, 50, 30.31]],
    [{ type: 'PocketIn', pocket: 5 }, 0, [67.414, 59.414, 1]],
    [{ type: 'PocketTop', pocket: 2 }, 0, [50, 46.7, 15]],
  ]
  for (const [camera, ticks, camPos] of cases) {
    const run = direct([clip('Aim', { time: 60, cameras: [camera] })])
    h.tick(ticks)
    expect(run.allCamViews[0].camPos, camera.type).toEqual(near(camPos))
  }
})

test('a script that cannot end is refused; leaving gives the table back and saves nothing', async () => {
  const { h, ixo, direct, saved } = await storedGame()
  const { appEnv } = h.page
  // In order: no clips, an `Aim` without a time, a round past the last one (the game has 0 to 2),
  // and a clip without cameras.
  const wrong = [[], [clip('Aim')], [clip('Run', { round: 3 })], [clip('Run', { cameras: [] })]]
  for (const clips of wrong) {
    // Closes the message of the previous script, so that the one found below belongs to this one.
    appEnv.closePmt()
    expect(() => direct(clips)).toThrow('refused')
    expect(appEnv.curPmt).toBe(appEnv.dlgInfo)
  }
  const run = direct(SAMPLER)
  h.until(() => ixo.game.getUpdateTime() > 1)
  ixo.switchState(null, 1)
  expect([ixo.game.getUpdateTime(), run.freeCamViews.length]).toEqual([0, 4])
  h.tick(600)
  expect([run.curClipIdx, saved(), h.traps]).toEqual([1, [], []])
})
