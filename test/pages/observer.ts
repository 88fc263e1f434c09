/** The older playback for observers shows a game of 8-ball. The page stands in for both shooters and hands it their moves. */
import type { Page } from '#host/types.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { PlayedMove } from '#pool/ixo/Pool/game/moves.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { START_DISTANCE, START_ELEVATION } from '#pool/ixo/Pool/ui/aim/camera.ts'
import installObserver from '#pool/ixo/Pool/ui/playback/stAimOB.ts'
import * as edition from '#pool/qev_kestrom.ts'

/** Ticks from one move to the next. */
const GAP = 30
const SPEED = 22

/** Aims full at the first ball that may be hit, pulls the cue and strikes. */
function turnOf({ gameLogic }: Ixo): PlayedMove[] {
  const { cueBall, balls, curHitType } = gameLogic
  const target = gameLogic
    .getTgtHitBalls(curHitType)
    .map(n => balls[n])
    .find(onTable)
  const cuePos = cueBall.getPos()
  const [x, y] = target?.getPos() ?? [50, 50]
  const way = Math.atan2(y - cuePos[1], x - cuePos[0])
  const aim = (off: number) => ({
    op: 'cueAim',
    angZ: way + Math.PI + off,
    angY: START_ELEVATION,
    dist: START_DISTANCE,
  })
  return [
    ...[0.3, -0.1, 0].map(aim),
    { op: 'hitPowBegin' },
    ...[150, 300].map(pow => ({ op: 'hitPow', pow })),
    { op: 'shootCue', cuePos, speed: [SPEED * Math.cos(way), SPEED * Math.sin(way), 0], trq: [0, 0, 0] },
  ]
}

/** Takes each turn from the aiming state. */
function observe(ixo: Ixo) {
  installObserver(ixo)
  const { stAimOB, gameLogic } = ixo
  stAimOB.init()
  let moves: PlayedMove[] = []
  const step = () => {
    if (ixo.curState === ixo.stAim) {
      ixo.switchState(stAimOB, 1, {})
      // These shooters call no pocket.
      gameLogic.newRndVO.chooseHole = 0
      moves = turnOf(ixo)
    } else if (ixo.curState === stAimOB) {
      const move = moves.shift()
      if (move) stAimOB.execMove(move)
    }
    ixo.ixoForm.setFrameout(moves.length ? GAP : 1, step, ixo)
  }
  step()
}

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  appEnv.showFirstUI = () =>
    appEnv.openGame('8Ball_OB', { rule: { aimAid: 2, ai: 0 }, OnGameEnvLoaded: ({ ixo }) => observe(ixo) })
}
