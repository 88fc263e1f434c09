import type { Placed, V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import type { CoinLayout } from '#pool/data/dlc/coinLayout.ts'
import type { Ixo } from '../ixo.ts'
import { Log } from '../rules/log.ts'
import { rackCoinTable } from '../rules/racks.ts'
import type { ContactKind, GostVO, RoundEntry } from '../rules/types.ts'
import { flashSpark, touchLightning } from '../solo/hitEffects.ts'
import type { ShotReport } from '../solo/shotReport.ts'
import { SoloLogic } from '../solo/soloLogic.ts'
import { placeShields } from './shields.ts'

/** Physics steps between two flashes of a shield. */
const FLASH_GAP = 10

/** Coin tables and the quick challenge: clear the table, collect coins on the way, and keep off the bombs. */
export class lgcVov extends SoloLogic {
  readonly name: string = 'lgcVov'
  readonly fastShoot = 1
  shields: Placed[] = []
  /** The game is a series of `roundNum` random tables, each with one ball more. */
  isDPAGame: 0 | 1 = 0
  curTabSet = 0
  /** When a shield last flashed in this shot; null while none has acted. */
  #shieldTime: number | null = null
  /** x of the rack's apex. Each new rack shifts it a little from where the last one was. */
  #apex = 57

  override initGame(isReset = 0) {
    super.initGame(isReset)
    this.curTabSet = 0
  }
  override clearBalls() {
    super.clearBalls()
    this.clearShields()
  }

  // --------------------------------------------------------------------------------------------------- set-up

  protected override layTable(entry: RoundEntry) {
    if (this.isDPAGame) this.layTableSet(this.curTabSet, this.layout.roundSeed)
    else super.layTable(entry)
  }
  protected override layWalls(layout: CoinLayout) {
    super.layWalls(layout)
    this.shieldNum = this.gameEnv.cldGrp.Shield ? Math.max(layout.shield ?? 0, 0) : 0
    if (this.shieldNum) this.shields = placeShields(this.stage)
  }
  protected override rack(random: TQZRandom) {
    const { balls, apex } = rackCoinTable(random, this.#apex)
    for (const { ball, x, y } of balls) this.ballSet.putBall(ball, [x, y, this.ballRadius], ball > 0)
    this.#apex = apex
    this.breakShot = 1
  }
  clearShields() {
    for (const shield of this.shields.splice(0)) shield.signAsDead()
  }

  // ----------------------------------------------------------------------------------------------------- shot

  override otherBodies() {
    return [...super.otherBodies(), ...this.shields]
  }
  override logCueShoot(speed: V3, tqr: V3, cuePos?: V3 | null, gostVO?: GostVO | null) {
    super.logCueShoot(speed, tqr, cuePos, gostVO)
    this.#shieldTime = null
  }
  override cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    if (kind === Log.shield && obj2) this.#flashShield(obj1.getPos(), obj2.getPos())
    else super.cldLog(kind, obj1, obj2)
  }
  #flashShield(ball: V3, shield: V3) {
    if (this.#shieldTime !== null && this.shotTime - this.#shieldTime <= FLASH_GAP) return
    this.#shieldTime = this.shotTime
    this.props.play(touchLightning, ball, shield)
    for (const pos of [ball, shield]) this.props.play(flashSpark, pos)
    this.ixo.uiGameUI.getShield()
  }

  protected override endsStage(shot: ShotReport) {
    const cleared = super.endsStage(shot)
    if (!cleared || !this.isDPAGame || ++this.curTabSet >= (this.layout.roundNum ?? 0)) return cleared
    this.initRound0({ round: 0, initState: { seed: 0 } })
    return false
  }
  protected override runBonus() {
    return this.isDPAGame ? 0 : super.runBonus()
  }
  /** A shot uses up one charge of the shields, however often they have acted. */
  protected override scoreShot(shot: ShotReport, earned: number) {
    if (this.#shieldTime !== null) {
      this.newRndVO.useShield = 1
      if (--this.shieldNum <= 0) this.clearShields()
    }
    return super.scoreShot(shot, earned)
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    lgcVov: lgcVov
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcVov', new lgcVov(ixo))
