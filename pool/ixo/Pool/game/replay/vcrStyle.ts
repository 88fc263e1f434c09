import type { V3 } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import type { dataVCR, RecordedRound } from './dataVCR.ts'
import type { CamVO, ClipVO, Phase, VideoScript } from './videoScript.ts'

type Shot = RecordedRound & Required<Pick<RecordedRound, 'shoot'>>

const MUSIC = 'res://res/music/111.mp3'
const CENTRE: V3 = [50, 50, 0]
/** Ticks of a clip that has no length of its own. */
const STILL = 60
const AFTER_POT = 20
const OVER_RUN: CamVO = { type: 'OverRun', useOldCam: 1 }

const degrees = (x: number, y: number) => (Math.atan2(y, x) * 180) / Math.PI
const heading = (from: V3, to: V3) => degrees(to[0] - from[0], to[1] - from[1])
const above = ([x, y]: V3): V3 => [x, y, 5]
const startPos = ({ initState }: Shot, ball: number) => initState.balls.find(({ idx }) => idx === ball)?.pos
const cuePos = (r: Shot) => r.shoot.pos ?? startPos(r, 0) ?? CENTRE
/** Heading of a camera that looks along the stroke. */
const behind = ({ shoot: { speed } }: Shot) => degrees(-speed[0], -speed[1])
function lastPot({ ballDrops }: Shot) {
  const last = ballDrops.at(-1)
  return last && last.time + AFTER_POT
}

/** A camera that turns from `angZ1` until it stands behind the cue ball. */
const takeAim = (r: Shot, angZ1: number, time: number): CamVO => ({
  type: 'PinRot',
  pos: above(cuePos(r)),
  angZ1,
  angZ2: behind(r),
  angY: 30,
  dist: 20,
  time,
  adjustAim: 1,
  sharpIn: 1,
})
const pullCue = (r: Shot, time: number): CamVO => ({
  type: 'PullCue',
  pullPos: r.cueDragPos,
  time,
  sharpIn: 0,
  useOldCam: 1,
  fadeIn: 10,
})
const closeUp = (pos: V3, angZ: number): CamVO => ({
  type: 'PinPos',
  pos,
  angZ,
  angY: 20,
  dist: 20,
  useOldCam: 1,
})

/** Cuts video scripts from a recorded game. A `script…` walks the rounds; each `gen…` appends the clips of one step. */
export class VCRStyle {
  clips: ClipVO[] = []

  constructor(readonly dataVCR: dataVCR) {}

  // --------------------------------------------------------------------------------------------------- scripts

  /** The plain style, which has no clips. Uncalled. */
  genScript() {}

  /** A video of the first shot, the shots that scored, and the last shot with the cup. */
  scriptGameShow() {
    return this.#script((first, middle, last) => {
      this.genStartShow1(first)
      this.genAim1(first)
      this.genPullCue1(first)
      this.genShoot1(first)
      this.genRun1(first)
      for (const r of middle.filter(({ goodRound }) => goodRound)) {
        this.genPullCue2(r)
        this.genShoot1(r)
        this.genRun2(r)
      }
      this.genPullCue2(last)
      this.genShoot1(last)
      this.genRunEnd1(last)
    })
  }
  /** A video of the first shot, then of all strokes, all contacts and all pots. */
  scriptComboShow() {
    return this.#script((first, middle, last) => {
      this.genStartShow1(first)
      this.genShoot1(first)
      this.genRun1(first)
      for (const r of middle) this.genShoot1(r)
      for (const r of middle) this.genCldBall1(r)
      for (const r of middle) this.genPot1(r)
      this.genEnd1(last)
    })
  }
  /** Uncalled. */
  scriptMasterGame() {
    return this.scriptComboShow()
  }

  /** A game without a stroke gives no clips. */
  #script(build: (first: Shot, middle: Shot[], last: Shot) => void): VideoScript {
    const shots = this.dataVCR.rounds.filter((r): r is Shot => !!r.shoot)
    this.clips = []
    if (shots.length) build(shots[0], shots.slice(1, -1), shots[shots.length - 1])
    return { clips: this.clips, music: MUSIC }
  }
  #add({ round }: Shot, phase: Phase, camera: CamVO, more: Partial<ClipVO>) {
    this.clips.push({ round, phase, screen: 'One', cameras: [camera], ...more })
  }

  // ----------------------------------------------------------------------------------------------------- steps

  genStartShow1(r: Shot) {
    this.#add(r, 'Init', { type: 'ShowTable' }, { time: 20, fadeIn: 0 })
  }
  /** Adds five random views of the table. Uncalled. */
  genStartShow2(r: Shot) {
    const between = (min: number, max: number) => min + this.dataVCR.page.tqz.random() * (max - min)
    for (let i = 0; i < 5; i++) {
      const pose = { pos: CENTRE, angZ: between(0, 360), angY: between(20, 60), dist: between(20, 30) }
      this.#add(
        r,
        'Init',
        { type: 'PinPos', ...pose, fadeIn: 10, useOldCam: 0, sharpIn: 1 },
        { time: 30, fadeIn: 0 },
      )
    }
  }
  genAim1(r: Shot) {
    this.#add(r, 'Aim', takeAim(r, heading(CENTRE, cuePos(r)), 20), { time: 50, fadeIn: 0 })
  }
  genPullCue1(r: Shot) {
    this.#add(r, 'Aim', pullCue(r, 20), { time: 30, fadeIn: 0 })
  }
  genPullCue2(r: Shot) {
    this.#add(r, 'Aim', takeAim(r, behind(r), 3), { time: 10, fadeIn: 10 })
    this.#add(r, 'Aim', pullCue(r, 10), { time: 15, fadeIn: 10 })
  }
  genShoot1(r: Shot) {
    this.#add(r, 'Shoot', { ...OVER_RUN, sharpIn: 0, fadeIn: 10 }, { fadeIn: 10 })
  }
  /** Adds the run of a shot, until the last pot or until the balls rest. */
  genRun1(r: Shot) {
    this.#add(r, 'Run', OVER_RUN, { time: lastPot(r) })
  }
  /** Adds a close view of the ball that is hit first, at its place in that round: by now it may have left the table. */
  genRun2(r: Shot) {
    const ball = r.hitBall_1st && startPos(r, r.hitBall_1st.ball)
    const camera = ball ? closeUp(above(ball), heading(ball, cuePos(r))) : OVER_RUN
    this.#add(r, 'Run', camera, { time: 210, fadeIn: 10 })
  }
  /** Adds a view back at the cue ball. The steps below use it, too. */
  genRun3(r: Shot) {
    const [x, y] = r.shoot.speed
    this.#add(r, 'Aim', closeUp(cuePos(r), degrees(x, y)), { time: STILL, fadeIn: 0 })
  }
  readonly genCldBall1 = this.genRun3
  readonly genCldBall2 = this.genRun3
  readonly genPot1 = this.genRun3
  readonly genPot2 = this.genRun3
  readonly genEnd1 = this.genRun3
  readonly genEnd2 = this.genRun3

  /** Adds the last run, with the cup and the badges over it. */
  genRunEnd1(r: Shot) {
    const { page } = this.dataVCR
    const language = page.tqz.System.getProperty('Language')
    const video = page.genURL(`ixo/Pool/video/win${language === 'EN' || language === 'TW' ? '_en' : ''}.mp4`)
    const show = lastPot(r) ?? r.runtime
    this.#add(r, 'Run', OVER_RUN, {
      time: r.runtime + 100,
      fadeIn: 0,
      objs: [
        { type: 'video', pos: [0.1, 0.1, 0], w: 0.8, h: 0.6, video, show },
        { type: 'bage', pos: [0.05, 0.5, 0], w: 0.9, h: 0.4, show: show + 50, time: 500 },
      ],
    })
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    /** Only there in modes with videos. */
    VCRStyle?: typeof VCRStyle
  }
}
export default (ixo: Ixo) => {
  ixo.VCRStyle ??= VCRStyle
}
