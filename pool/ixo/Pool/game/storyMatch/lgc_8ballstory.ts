import { lgc8Ball } from '../eightBall/lgc_8ball.ts'
import type { Ixo } from '../ixo.ts'
import type { Shot } from '../rules/pool.ts'
import { type StoryPoints, scoreStoryShot } from './storyScore.ts'

/** 8-ball against a character: the match has a score. */
class lgc8BallStory extends lgc8Ball {
  protected override readonly soloBadge = null
  protected override readonly markHeight = 0.08
  protected override readonly points: StoryPoints = {
    pots: pots => pots,
    computerPot: 1,
    several: 0,
    bank: 20,
    pass: 20,
    fast: pots => 5 * pots,
    stop: 10,
  }
  curScore = 0
  /** Number of strokes since the turn last passed. */
  curShoot = 0

  override initGame() {
    super.initGame()
    this.curScore = this.curShoot = 0
  }
  override logCueShoot(...stroke: Parameters<lgc8Ball['logCueShoot']>) {
    super.logCueShoot(...stroke)
    this.curShoot++
  }
  override switchPlayer() {
    super.switchPlayer()
    this.curShoot = 0
  }

  /**
   * For the shot after one that has potted balls of both groups: the ball that it hits first decides the groups, even in a foul.
   */
  protected override judgeOpen(shot: Shot) {
    const { firstHit, firstDrop, cushions } = shot
    if (firstHit >= 0) {
      this.setHitType(firstHit)
      this.curState = this.st_hitBall
    }
    this.checkFouls(shot, [firstHit < 0, '白球打空'], [firstDrop < 0 && !cushions, '力度太轻2'])
    return firstDrop >= 0 && !!this.isLegalDropBall(this.curHitType, firstDrop)
  }

  protected override scoreShot(shot: Shot) {
    const { newRndVO: vo, points } = this
    scoreStoryShot(this, shot, points)
    // The pop-ups show what each trick has paid.
    vo.idrtScore &&= points.bank
    vo.passScore &&= points.pass
    vo.speedBallScore &&= points.fast(shot.fast)
    vo.stopBallScore &&= points.stop * shot.stop
  }
}

export default (ixo: Ixo) => ixo.addLogic('lgc8Ball', new lgc8BallStory(ixo))
