/**
 * A table to look at and to play on. `&camera=` one of `CAMERAS`, `&snooker`: the other table.
 *
 * A touch on the cloth aims there. One that begins at the cue ball pulls the cue, and strikes when it ends.
 */
import type { AimTool, Game, Placed, V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import { setting } from '#pool/ixo/Pool/game/scenes/fixture.ts'
import { poolScene } from '#pool/ixo/Pool/game/scenes/poolScene.ts'
import { snookerScene } from '#pool/ixo/Pool/game/scenes/snookerScene.ts'
import { addTableParts } from '../table/fixture.ts'

interface CameraPreset {
  /** From the middle of the table. */
  eye: V3
  at: V3
  /** Across the width, degrees. */
  field: number
  /** Both count from the cue ball, along the aim. */
  follows?: true
  /** The table rests; the picture is half as high again as wide, in place of the whole page. */
  wide?: true
}

const CAMERAS: Record<string, CameraPreset> = {
  play: { eye: [-9, 0, 7.5], at: [7, 0, -1], field: 40, follows: true },
  lounge: { eye: [-31, -17.4, 9.2], at: [-0.6, 0.5, 2.7], field: 60, wide: true },
  above: { eye: [-3, 0, 46], at: [0, 0, 0], field: 40 },
  pocket: { eye: [9.5, 3.4, 4.4], at: [16.2, 8.6, 0.2], field: 50 },
  low: { eye: [-5, 0.7, 2.2], at: [6, 0, 0.4], field: 40, follows: true },
}

/** Definition, x, y from the middle of the table; the cue ball first. */
type BallLayout = readonly (readonly [def: number, x: number, y: number])[]

const BALLS: BallLayout = [
  [6, -10.2, -3.2],
  [7, -12.6, 1.6],
  [15, -6.2, -5.6],
  [19, -8.7, 5.2],
  [14, -4, -0.6],
  [21, -1.6, 2.3],
  [13, -1, 5.5],
  [8, 3.05, 4.25],
  [20, 1.9, 0.3],
  [9, 1.2, -4.6],
  [12, 5.2, -0.7],
  [18, 6.5, -0.95],
  [10, 8.2, 1.1],
  [16, 10.1, 5.8],
  [17, 13.6, 1.25],
  [11, 12, -5],
]

const baulk = -9.6
const SNOOKER: BallLayout = [
  [6, baulk - 1.5, -1.1],
  [8, baulk, -2.8],
  [9, baulk, 2.8],
  [10, baulk, 0],
  [11, 0, 0],
  [12, 8, 0],
  [13, 13.1, 0],
  ...[0, 1, 2, 3, 4].flatMap(row =>
    Array.from({ length: row + 1 }, (_, k) => [7, 8.85 + row * 0.69, (k - row / 2) * 0.8] as const),
  ),
]

const asked = (name: string) =>
  typeof location === 'object' ? new URLSearchParams(location.search).get(name) : null

export default (page: Page) => {
  const preset = CAMERAS[asked('camera') ?? 'play']
  const kind = asked('snooker') === null ? 'standard' : 'snooker'
  page.init = () => {
    const { form } = page
    const game = form.createGame('vek')
    const picture = form.getLayer('base').addHud({
      w: page.getW(),
      h: preset.wide ? page.getW() / 1.5 : page.getH(),
      obj: { type: 'image', tex_v: 1, tex_vh: -1 },
    })
    const start = () => {
      const stage = game.getStage()
      game.getSimFeild().initSim()
      stage.addLargeObj(22, [50, 50, -9], 0)
      addTableParts(game, kind)
      if (kind === 'snooker') {
        stage.addLargeObj(31, [50 + baulk, 49.9, 0.08], 0).setColor([1, 1, 1, 0.5])
        for (const [, x, y] of SNOOKER.slice(1, 7))
          stage.addLargeObj(32, [50 + x, 50 + y, 0.08], 0).setColor([1, 1, 1, 0.5])
      }
      const balls = (kind === 'snooker' ? SNOOKER : BALLS).map(([def, x, y]) => {
        const ball = stage.addActiveObj(def, [50 + x, 50 + y, kind === 'snooker' ? 0.395 : 0.55], 0)
        stage.commitActiveObjCldInfo(ball)
        return ball
      })
      const view = stage.getMajorView()
      view.getCamera().setViewAngle((preset.field * Math.PI) / 180)
      view.setActive(1)
      view.bind2GraphicImg(picture.getObj())
      const show = (from: V3, [wx, wy]: V3) => {
        const [eye, at] = [preset.eye, preset.at].map(([x, y, z]) => [
          from[0] + x * wx - y * wy,
          from[1] + x * wy + y * wx,
          z,
        ])
        view.getCamera().placeAtAndViewAt(eye, at, [0, 0, 1])
      }
      show([50, 50], [1, 0])
      if (!preset.wide) play(game, balls, preset.follows && show)
    }
    const scene = kind === 'snooker' ? snookerScene(setting(kind)) : poolScene(setting(kind))
    const { stage } = scene
    // The picture of the menus has no shade under controls.
    const view = preset.wide ? { ...stage.view, tex_url: 'ShowView://PoolCam' } : stage.view
    game.applyFrom({ ...scene, stage: { ...stage, view }, OnResLoaded: start })
    form.setDisplay(1)
  }
}

const PULL = 2.5
const MAX_PULL = 13.9
/** Speed of the stroke with the longest pull. */
const MAX_SPEED = 22

/** Aims at a ball, and then where the player says. `turned` gets where the cue ball lies and where it is aimed. */
function play(game: Game, balls: readonly Placed[], turned?: (from: V3, way: V3) => void) {
  const [cue, , , , , , , , , first] = balls
  const stage = game.getStage()
  const aim = stage.addLargeObj<AimTool>(1, [50, 50, -5], 0)
  let way: V3 = [1, 0, 0]
  let pull = 0

  aim.setColideCallback(function (struck) {
    const contact = this.getColidePos()
    const normal = this.getColideNormal()
    const into = -(way[0] * normal[0] + way[1] * normal[1])
    const isBall = balls.includes(struck)
    const run = [-into * normal[0], -into * normal[1], 0]
    // The cue ball rebounds from a cushion, but passes its speed on to a ball.
    const share = isBall ? 1 : 2
    const on = [way[0] - share * run[0], way[1] - share * run[1], 0]
    if (isBall) {
      this.addSeg(struck.getPos(), run, 2 + 8 * into, 0, 0)
      this.setSegFade(1)
    }
    cue.setGost(struck, contact, on, isBall ? run : [0, 0, 0], normal)
  })
  const aimAt = (x: number, y: number) => {
    const [cx, cy] = cue.getPos()
    const far = Math.hypot(x - cx, y - cy)
    if (far > 0) way = [(x - cx) / far, (y - cy) / far, 0]
    aim.setAim(cue.getPos(), way, 50, 0, 1)
  }
  const turn = () => {
    cue.endPlace()
    aim.setDisplay(1)
    aim.setCuePullAng(0.2, 1)
    aim.setCuePullPos(PULL, 1)
    const [x, y] = first.getPos()
    aimAt(x, y + 0.4)
    turned?.(cue.getPos(), way)
  }
  const strike = () => {
    const speed = (MAX_SPEED * pull) / (MAX_PULL - PULL)
    aim.startCueShoot(0.55, () => {
      aim.cueFadeOut(0.1)
      cue.cueShoot([way[0] * speed, way[1] * speed, 0], [0, 0, 0])
    })
  }
  stage.getTouchBox().setOnGndEvent((msg, x, y) => {
    const [cx, cy] = cue.getPos()
    const away = Math.hypot(x - cx, y - cy)
    if (msg === 0) pull = away < 1.5 ? 0.1 : 0
    if (!pull) aimAt(x, y)
    else if (msg === 1) {
      pull = Math.min(MAX_PULL - PULL, Math.max(0.1, 2 * away))
      aim.setCuePullPos(PULL + pull, 0)
    } else if (msg === 2) strike()
    return 1
  })
  game.getSimFeild().setObjMotionOverallCallback(moving => {
    if (moving) return
    // A cue ball that dropped comes back to its place.
    if (cue.getPos()[2] < 0) cue.resetPose([40, 50, 0.55])
    turn()
  })
  turn()
}
