import { Balls } from './balls.ts'
import { newBages } from './records.ts'
import type { Bages, HitType, LogicListener, Player, RndVO } from './types.ts'

/** Sounds of the scene at full volume. */
const FOUL = 6
const TURN = 7

/** The players of a game, whose turn it is, and the fouls that end it. */
export abstract class Turns extends Balls {
  players: Player[] = []
  curPlayer!: Player
  waitPlayer!: Player
  curPlayerIdx = -1
  curHitType: HitType = -1
  curCombo = 0

  newRndVO!: RndVO
  playerBages: Bages[] = [newBages(), newBages()]
  listener: LogicListener | null = null

  /** A text has told of a foul in this shot. */
  protected foulMarked = false
  /** The sound of the new turn is due. */
  protected playerSwitched = false

  setPlayer(index: number) {
    this.curPlayerIdx = index ? 1 : 0
    this.curPlayer = this.players[this.curPlayerIdx]!
    this.waitPlayer = this.players[1 - this.curPlayerIdx]!
    this.curHitType = this.curPlayer.hitBallType
    this.showMarks()
  }

  switchPlayer() {
    const leaving = this.playerBages[this.curPlayerIdx]
    if (leaving) leaving.lostBallRight = 1
    this.curCombo = 0
    for (const bages of this.playerBages) bages.curCombo = 0
    this.setPlayer(1 - this.curPlayerIdx)
    if (!this.curPlayer.network) this.playerSwitched = true
  }

  /** The mark of the player who shoots lies on the cloth. */
  protected showMarks() {
    const old = this.waitPlayer?.markObj
    if (old?.getDisplay()) old.fadeOut()
    this.curPlayer.markObj?.fadeIn()
  }

  commitSwitch() {
    if (this.playerSwitched) this.gameEnv.game.playAudio(TURN, 256)
    this.playerSwitched = false
  }

  /** The first foul of a shot is the one that players hear of. */
  markFoul(text: string) {
    if (this.foulMarked) return
    this.foulMarked = true
    this.gameEnv.game.playAudio(FOUL, 256)
    this.ixo.uiGameUI.showInfo(text)
    this.newRndVO.legal = 0
    this.playerBages[this.curPlayerIdx]!.allLegal = 0
    if (this.curPlayerIdx) this.listener?.OnAIFoul?.()
    else this.listener?.OnUserFoul?.()
  }
}
