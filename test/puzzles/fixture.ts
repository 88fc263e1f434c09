import type { Headless } from '#host/headless.ts'
import type { V3 } from '#host/scene/types.ts'
import { MiniStage } from '#pool/data/dlc/miniGames/miniStage.ts'
import { parseMap } from '#pool/data/dlc/puzzles/stages.ts'
import type { Ixo } from '#pool/ixo/Pool/game/ixo.ts'
import type { PuzzleRule } from '#pool/ixo/Pool/game/puzzles/puzzleStage.ts'
import { GameUI } from '#pool/ixo/Pool/game/screen.ts'
import { miniGameOf } from '#pool/ixo/Pool/ui/miniGame/miniGameScreen.ts'
import { openGame } from '#pool/ui/app/games.ts'
import { tapReady } from '../ar/fixture.ts'

const ON_A_SURFACE = ['Pux', 'Dif', 'Tap_AR']

/** Gives the scripts random numbers apart from the host's own, which every particle draws from. */
export function seedScripts({ tqz }: Headless, seed: number) {
  const random = new tqz.TQZRandom(seed)
  Object.assign(tqz, { random: () => (random.getValue() % 16_384) / 16_384 })
}

/** A puzzle that is being played with a finger. */
export class Puzzle {
  constructor(
    readonly h: Headless,
    readonly ixo: Ixo,
  ) {}

  /** Opens a stage and closes the rule talk. The `seed` decides what the rules draw from then on. */
  static open(h: Headless, stage: { mode: string }, seed = 1) {
    openGame(h.page.appEnv, `${stage.mode}_Story`, stage, 'uiGameUIClass')
    return Puzzle.begin(h, stage.mode, seed)
  }
  /** The same for a stage that is opening. */
  static begin(h: Headless, mode: string, seed = 1) {
    const { appEnv } = h.page
    if (ON_A_SURFACE.includes(mode)) tapReady(h)
    h.until(() => appEnv.curPmt === appEnv.dlgTalk, 10_000)
    seedScripts(h, seed)
    const screen = appEnv.getTopAppUI()
    if (!(screen instanceof GameUI)) throw new Error('no game has opened')
    h.tick(40)
    appEnv.dlgTalk.closeDlg(1)
    h.until(() => screen.ixo.curState)
    h.tick(60)
    return new Puzzle(h, screen.ixo)
  }

  get screen() {
    return miniGameOf(this.ixo)
  }
  get field() {
    return this.ixo.stage.getPuzMap()
  }

  /** A finger at a point of the cloth. */
  touch(kind: 'press' | 'move' | 'lift' | 'cancel', [x, y]: V3) {
    const point = [x, y, 0]
    const { page } = this.h
    this.ixo.stage.getMajorView().getCamera().space2Screen(point)
    this.h.input({ kind, pen: 0, x: point[0] * page.getW(), y: point[1] * page.getH() })
    this.h.tick()
  }
  tap(point: V3) {
    this.touch('press', point)
    this.touch('lift', point)
  }
  /** Shoots, and waits until the next ball may be shot or the game is over. */
  shootAt(point: V3) {
    const { lgcPuz } = this.ixo
    this.tap(point)
    this.h.until(() => this.screen.gameOver || lgcPuz.aimBall, 20_000)
    this.h.tick(3)
  }

  /** Waits until the stage's screen has gone. */
  leave() {
    this.h.page.appEnv.closePmt()
    this.screen.closeGame()
    this.h.until(() => this.ixo.deadOut)
  }
}

/** A stage for a test; `map` is in the notation of the real ones. */
export const testStage = (h: Headless, mode: string, map: string | null, rule: PuzzleRule = {}) =>
  new MiniStage<PuzzleRule>(h.page, {
    codeName: 'test',
    mode,
    host: 'XiaoLi',
    showTime: 1,
    rule: { ...rule, ...(map && { map: parseMap(map) }) },
  })

/** Ball sets that deal these colours in order, and then the last one for ever. */
export const dealing = (...colours: number[]) =>
  colours.map((color, i) => ({ num: i + 1, balls: [{ color, rate: 1 }] }))
