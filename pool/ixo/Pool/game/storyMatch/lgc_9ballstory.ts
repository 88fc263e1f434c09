import type { Ixo } from '../ixo.ts'
import { lgc9Ball } from '../nineBall/lgc_9ball.ts'
import type { Shot } from '../rules/pool.ts'
import type { PocketLog } from '../rules/types.ts'
import { type StoryPoints, scoreStoryShot } from './storyScore.ts'

/**
 * 9-ball against a character. His pots lower the match's score, and there is a badge for potting all balls in order.
 */
class lgc9BallStory extends lgc9Ball {
  protected override readonly soloBadge = null
  protected override readonly points: StoryPoints = {
    pots: () => 1,
    computerPot: -5,
    several: 1,
    bank: 1,
    pass: 1,
    fast: () => 1,
    stop: 1,
  }
  curScore = 0

  override initGame() {
    super.initGame()
    this.curScore = 0
  }
  protected override newBages() {
    return super.newBages().map((bages, seat) => ({ ...bages, byOrder: seat ? 0 : 1 }))
  }
  /** Shows no mark on the cloth until the turn passes. */
  protected override showMarks() {
    if (this.curRound >= 0) super.showMarks()
  }

  protected override judgePot(log: PocketLog, shot: Shot) {
    if (shot.seat || log.ball !== shot.firstHit) this.playerBages[0].byOrder = 0
    return super.judgePot(log, shot)
  }
  protected override scoreShot(shot: Shot) {
    scoreStoryShot(this, shot, this.points)
  }
}

export default (ixo: Ixo) => ixo.addLogic('lgc9Ball', new lgc9BallStory(ixo))
