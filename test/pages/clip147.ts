/** A 147 stage without its interface, seen from the side: `tools/clips.ts` films it. */

import type { Page } from '#host/types.ts'
import { FAMOUS } from '#pool/data/dlc/snooker/famous.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { SnookerLayout } from '#pool/ixo/Pool/game/snooker/position.ts'
import { MOD_STD } from '#pool/ixo/Pool/ui/aim/camera.ts'
import { strokeOf } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import * as edition from '#pool/qev_kestrom.ts'

const LAYOUTS: Readonly<Record<string, SnookerLayout>> = FAMOUS
const EYE = [51.5, 36, 18]
const TARGET = [51.5, 49, 0]

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  const { appEnv } = page
  // Filled by `OnGameEnvLoaded`. `isReady` copes with its absence; the other calls need it and
  // have to wait until `isReady` is true.
  let ixo: Ixo
  const clip = {
    isReady: () => !!ixo?.curState,
    isRunning: () => !!ixo.curState,
    lay(code: string) {
      ixo.switchState(null, 1)
      // After the shot is judged the game goes to no state instead of the next turn, so
      // `isRunning` turns false and the film can end.
      ixo.uiGameUI.shotJudged = () => ixo.switchState(null, 1)
      ixo.gameUIBox.setDisplay(0)
      ixo.lgc147.initRound({ round: 0, initState: LAYOUTS[code] })
      ixo.gameEnv.aimObj.setDisplay(0)
    },
    strike(angle: number, power: number, draw: number) {
      const { ballRadius, cueBall } = ixo.lgc147
      // `strokeOf` takes its direction from a camera view, so the wanted angle is turned by half a
      // circle.
      const view = { camMode: MOD_STD, camAngleZ: angle + Math.PI, camAngleY: 0, ballRadius } as const
      const stroke = strokeOf(view, 0, [0, draw, 0], power)
      ixo.switchState(ixo.stShootRun, 1, { ...stroke, cuePos: cueBall.getPos(), fastShoot: 1 })
    },
    holdCamera() {
      const { stage } = ixo.gameEnv
      // Sets both target and current values, so the camera stands there at once with nothing left
      // to move towards.
      stage.setTgtCamPos(EYE)
      stage.setCurCamPos(EYE)
      stage.setTgtCamTgt(TARGET)
      stage.setCurCamTgt(TARGET)
    },
  }
  Object.assign(page, { clip })
  // The stage opens with the first layout; `lay` then puts down the one to be filmed.
  appEnv.showFirstUI = () =>
    appEnv.openGame('147_Story', {
      rule: Object.values(LAYOUTS)[0],
      OnGameEnvLoaded(env) {
        ixo = env.ixo
      },
    })
}
