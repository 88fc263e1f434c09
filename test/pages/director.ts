/**
 * Plays a coin table by its stored line, stores the game, and lets the director film it. `&style=Combo` takes the other
 * style, and `&style=Sampler` the cameras and overlays that no style uses.
 */
import type { Page } from '#host/types.ts'
import { threeBalls } from '#pool/data/dlc/coinTables/threeBalls.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import { dataVCR } from '#pool/ixo/Pool/game/replay/dataVCR.ts'
import type { ClipVO } from '#pool/ixo/Pool/game/replay/videoScript.ts'
import { MOD_STD } from '#pool/ixo/Pool/ui/aim/camera.ts'
import { cueOffset, strokeOf } from '#pool/ixo/Pool/ui/aim/stroke.ts'
import * as edition from '#pool/qev_kestrom.ts'
import { IXOUI } from '#pool/ui/css/style.ts'
import lines from '../stages/lines/ZellLife.json' with { type: 'json' }

/**
 * One key for three lookups: the strokes in ZellLife.json, the rule in `threeBalls` and the
 * `codeName` of the game. Another stage must exist in both tables.
 */
const STAGE = '3_1_003'

/**
 * One clip of the table before play, with a user, a sliding text and an image on top, then three
 * clips of the first round's run. Those three differ just in the pocket camera they open with, and
 * each ends on 'OverRun'.
 */
export const SAMPLER: ClipVO[] = [
  {
    round: 0,
    phase: 'Init',
    time: 60,
    cameras: [{ type: 'ShowTable', angY: 40, sharpIn: 1 }],
    objs: [
      { type: 'user', pos: [0.2, 0.15], size: 30, userId: 'Ch15' },
      {
        type: 'text',
        pos: [0.5, 0.9],
        size: 36,
        ah: 1,
        av: 1,
        text: STAGE,
        fadeIn: { pos: [-200, 0], time: 20 },
      },
      { type: 'image', pos: [1, 1], ah: 2, av: 2, spl: IXOUI, image: 'icon_100_back', show: 20, time: 50 },
    ],
  },
  ...(['PocketIn', 'PocketUp', 'PocketTop'] as const).map(
    (type): ClipVO => ({
      round: 0,
      phase: 'Run',
      startFrame: 20,
      time: 60,
      cameras: [
        { type, pocket: 0, sharpIn: 1 },
        { type: 'OverRun', sharpIn: 1 },
      ],
    }),
  ),
]

/** Opens the stage and plays it; at the result `done` gets the mode, with the game read back from storage. */
export function playAndStore(page: Page, done: (ixo: Ixo, stored: dataVCR) => void) {
  // A copy, because `play` shifts strokes off the list. The imported lines are shared, so a second
  // call would otherwise find them used up.
  const strokes: { angle: number; power: number; spin?: number[] }[] = [...lines[STAGE].strokes]
  // Polls the game: it strikes if the game is aiming, then calls itself again after 10 frames
  // until the result is there.
  const play = (ixo: Ixo) => {
    const { gameLogic, curState, data } = ixo
    // `shift` runs just while the game is aiming, so no stroke is lost while balls roll. Once the
    // list is empty this gives undefined and the function goes on waiting.
    const stroke = curState === ixo.stAim && strokes.shift()
    if (stroke) {
      const { angle, power, spin = [0, 0] } = stroke
      const { ballRadius, cueBall } = gameLogic
      const view = { camMode: MOD_STD, camAngleZ: angle + Math.PI, camAngleY: 0, ballRadius } as const
      // The drag is logged before the state changes. It scales with the power: 0.5 gives an offset
      // for 190.
      gameLogic.logDragCueEnd(cueOffset(380 * power))
      const shot = strokeOf(view, 0, [...spin, 0], power)
      ixo.switchState(ixo.stShootRun, 1, { ...shot, cuePos: cueBall.getPos(), fastShoot: 1 })
    }
    // `curState` was read before the stroke, so a call that has just struck still waits here. The
    // result state alone isn't enough; the record must have its `bages` too.
    if (curState !== ixo.stOverXS || !data.dataVCR?.bages) {
      ixo.ixoForm.setFrameout(10, () => play(ixo), ixo)
      return
    }
    // Saves the record, then loads it into a new object, so `done` sees what storage gives back
    // and not what was still in memory.
    data.dataVCR.save()
    data.dataVCR = new dataVCR(ixo)
    data.dataVCR.load()
    done(ixo, data.dataVCR)
  }
  page.appEnv.openGame('Vov_Story', {
    codeName: STAGE,
    rule: threeBalls[STAGE],
    showCoin: 1,
    // A constant 1, so this check doesn't depend on which balls fell.
    checkWin: () => 1,
    OnGameEnvLoaded: ({ ixo }) => play(ixo),
  })
}

export const imports = (page: Page) => edition.imports(page)
export default (page: Page) => {
  edition.default(page)
  // Set after `edition.default`, so that this start takes the place of the usual first screen.
  page.appEnv.showFirstUI = () =>
    playAndStore(page, (ixo, stored) => {
      // The script must be in place before the switch to `stVCRMaker` below. Without a known style
      // `genScripts` makes it.
      const style = new URLSearchParams(location.search).get('style')
      if (style === 'Sampler') stored.videoScript = { clips: SAMPLER, music: '' }
      else if (style === 'Combo') stored.videoScript = stored.styler?.scriptComboShow()
      else stored.genScripts()
      ixo.switchState(ixo.stVCRMaker)
    })
}
