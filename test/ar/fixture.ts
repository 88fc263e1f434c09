import type { Headless } from '#host/headless.ts'
import type { Item } from '#host/hud/types.ts'
import type { V3 } from '#host/scene/types.ts'
import type { AimVO } from '#pool/ixo/Pool/game/ai/types.ts'
import { AR_SCALE } from '#pool/ixo/Pool/game/ar/arStart.ts'
import { arEnvOf } from '#pool/ixo/Pool/game/ar/game_env_ar.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { ARAiming } from '#pool/ixo/Pool/ui/ar/arAiming.ts'
import { pullAreaAt } from '#pool/ixo/Pool/ui/ar/controls.ts'
import { uiARStart } from '#pool/ui/dlc/ar/uiARStart.ts'

export function tap(h: Headless, item: Item) {
  const [x, y] = item.local2Scr([0, 0])
  h.tap(x, y)
}

/** Waits until the start prompt has settled. */
export function promptOf(h: Headless): uiARStart {
  const top = () => h.page.appEnv.getTopAppUI()
  h.until(() => top() instanceof uiARStart, 10_000)
  h.tick(40)
  return top() as uiARStart
}
export function tapReady(h: Headless) {
  tap(h, promptOf(h).uiBox.requireItem('BtnStart'))
  h.until(() => h.page.appEnv.getTopAppUI() instanceof GameUI)
  h.tick(40)
  return (h.page.appEnv.getTopAppUI() as GameUI).ixo
}

/** A player who walks round an AR table in the drawn room, and plays with a finger. */
export class Walker {
  constructor(
    readonly h: Headless,
    readonly ixo: Ixo,
  ) {}

  /** Confirms the prompt, and waits for the first state. */
  static start(h: Headless) {
    const ixo = tapReady(h)
    h.until(() => ixo.curState, 10_000)
    h.tick(30)
    return new Walker(h, ixo)
  }

  get aim(): ARAiming {
    if (this.ixo.stAim instanceof ARAiming) return this.ixo.stAim
    throw new Error('this is no AR game')
  }
  get eye() {
    return this.ixo.stage.getCurCamPos()
  }

  /** Goes to a point of the table's plane, and faces an azimuth. */
  stand([x, y]: V3, facing: number) {
    const { arObj } = arEnvOf(this.ixo).ar
    const [aheadX, aheadY] = this.ixo.stage.getMajorView().getCamera().getDit()
    arObj?.fakeRotRight(Math.atan2(aheadY, aheadX) - facing)
    const [dx, dy] = [(x - this.eye[0]) / AR_SCALE, (y - this.eye[1]) / AR_SCALE]
    const [cos, sin] = [Math.cos(facing), Math.sin(facing)]
    arObj?.fakeMove([0, dx * sin - dy * cos, -dx * cos - dy * sin])
    this.h.tick(20)
  }
  /** Stands at this azimuth from the cue ball, and looks at it. */
  standAround(azimuth: number, distance = 22) {
    const [x, y] = this.ixo.gameLogic.cueBall.getPos()
    this.stand([x + distance * Math.cos(azimuth), y + distance * Math.sin(azimuth)], azimuth + Math.PI)
  }

  /** Draws the cue so far, with the finger `aside`, and holds it; the result lets go. */
  pull(pull: number, aside = 0) {
    const { h } = this
    const [x, middle] = pullAreaAt(this.ixo.cssLib)
    const y = middle - 150
    h.input({ kind: 'press', pen: 0, x, y })
    h.tick(2)
    h.input({ kind: 'move', pen: 0, x, y })
    const end = { pen: 0, x: x + aside, y: y + pull / 1.5 }
    h.input({ kind: 'move', ...end })
    h.tick(12)
    return () => {
      h.input({ kind: 'lift', ...end })
      h.tick(3)
    }
  }
  /** Walks behind the shot that the computer would play, and plays it. */
  playBestShot(pull = 170) {
    const { gameLogic: logic, aiAimCue } = this.ixo
    const found: AimVO[] = []
    new aiAimCue(logic, {
      hitBallType: logic.curHitType,
      setAIAim: aims => void found.push(...aims),
    }).startAI()
    this.h.until(() => found.length, 20_000)
    this.standAround(found[0].aimAng)
    this.pull(pull)()
  }
}
