/*
 * Runs a campaign match between the player in the first seat and a character in the second.
 * `showStage` fills in both players, runs the stage's own start hook and lets the character greet,
 * after the rules if those are to be shown. After each shot `chooseNewRoundState` queues the
 * awards and waits for them before it hands the turn to the player or the computer.
 * `showOverState` turns the winner into stars, a stored score and a result.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import { PZUI } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { MatchStage } from '../../game/story/stageRecord.ts'
import { roundButton } from '../aim/buttons.ts'
import { PoolBars } from '../match/bars/poolBars.ts'
import { turnOf } from '../match/states.ts'
import { markSeat } from '../match/top.ts'
import { playersLayout } from '../match/topLayout.ts'
import { earnedAwards } from '../story/awards.ts'
import { keepStageScore } from '../story/bestScore.ts'
import { ScoreQueue } from '../story/scoreQueue.ts'
import { StoryScreen } from '../story/storyScreen.ts'

/** x position of the head string. */
const HEAD_STRING = 42

/** A match against a character of a campaign, who explains the rules, and comments on shots and on the result. */
class uiStoryGame extends StoryScreen<MatchStage> {
  protected readonly logName = 'VS'
  /** The pop-ups change no score, since none is shown. */
  readonly #popups = new ScoreQueue(this.ixo, this.uiBox, () => {})
  /**
   * Field initialisers run right after the parent constructor, and these read `uiBox`, so the page
   * must be available by then.
   */
  readonly #bars = new PoolBars(this.ixo, {
    boxAllBall: this.item('BoxAllBall'),
    boxLBalls: this.item('BoxLBalls'),
    boxRBalls: this.item('BoxRBalls'),
  })

  // ------------------------------------------------------------------------------------------------------ HUD

  protected topItems(): ItemDesc[] {
    return [
      ...playersLayout(this.ixo.cssLib),
      {
        ...roundButton('BtnChat', 'btn_help', () => this.showChat(), { pos: [50, 50], down_scale: 0.95 }),
        state_up: { type: 'image', spl: PZUI, image: 'btn_help' },
        state_disabled: undefined,
      },
    ]
  }
  protected override menuImage() {
    return 'btn_back'
  }
  override hideButtons() {
    super.hideButtons()
    // Has to follow the call to `super`, because the base class turns the speed button on when it
    // hides the others.
    this.hideSpeedButton()
    this.item('BtnChat').setDisplay(0)
  }
  override showButtons() {
    super.showButtons()
    this.item('BtnChat').setDisplay(1)
  }
  override showMenu() {
    this.askToQuit(() => this.closeGame())
  }

  // ---------------------------------------------------------------------------------------------------- start

  protected override loadTable() {
    this.ixo.gameEnv.init(this.startVO.gameEnvInitVO)
  }
  protected override seatUsers() {
    return [this.ownUser(), this.startVO.aiUser]
  }
  protected override showStage() {
    const { startVO } = this
    super.showStage()
    for (const id of ['PveStageNum', 'BtnReset']) this.item(id).setDisplay(0)
    // Seats count from 0 and the ids from 1: seat 0 fills `PicP1` and `P1Name`, seat 1 fills
    // `PicP2` and `P2Name`.
    this.seatUsers().forEach((user, seat) => {
      this.uiBox.requireItem<RoundUserBox>(`PicP${seat + 1}`).setUser(user)
      this.item(`P${seat + 1}Name`).setText(user.userName)
    })
    // The hook is optional and runs when both players are on the page but before the greeting.
    startVO.OnStartGame?.(this, this.ixo.gameLogic)
    // The dialog would hide the character's greeting, so that comes afterwards.
    const greet = () => startVO.showTalk('start')
    if (startVO.rule.startShow) this.showChat(greet)
    else greet()
  }
  protected override enterPlay() {
    // A rule that leaves these out counts as 0. With `showLine` set, `tabMaxX` becomes 42, the
    // head string; without it, 0.
    const { placeCue = 0, showLine = 0 } = this.startVO.rule
    super.enterPlay({ placeCue, pickUp: 0, showLine, tabMaxX: showLine ? HEAD_STRING : 0 })
  }

  // ---------------------------------------------------------------------------------------- from shot to shot

  override roundStart() {
    markSeat(this.uiBox, this.ixo.gameLogic.curPlayerIdx)
    this.#bars.show()
    super.roundStart()
  }
  override ballDroped(ball: number) {
    this.#bars.ballDroped(ball)
  }
  /**
   * The order matters: `begin` opens the queue, the awards are added, and `whenDone` comes last,
   * since its callback starts the next turn.
   */
  override chooseNewRoundState() {
    const { ixo } = this
    const { newRndVO: vo, curCombo, curPlayer } = ixo.gameLogic
    const popups = this.#popups
    popups.begin()
    // A missing score counts as 0, so only a shot that gained points can earn awards.
    if ((vo.shotScore ?? 0) > 0)
      for (const award of earnedAwards(ixo.txtLib.ZUVOziv, vo, curCombo)) popups.add(award)
    this.roundStart()
    // Leaves the current state at once, so that nobody can aim until the pop-ups are over.
    ixo.switchState(null, 1)
    popups.whenDone(() => {
      // Back to one step of the table in a tick, in case the last shot was sped up.
      ixo.gameEnv.game.setUpdateTime(1)
      // `curPlayer` and `vo` were read before the wait, so the turn follows from this shot
      // whatever happens during the pop-ups.
      ixo.switchState(curPlayer.isAI ? ixo.stAimRP : ixo.stAim, 0, turnOf(vo))
    })
  }

  // ------------------------------------------------------------------------------------------------------ end

  override showOverState({ winner }: { winner?: string | null }) {
    const { ixo, appEnv } = this
    const { aiUser, subGame, hiScore, codeName } = this.startVO
    // Only the character's own id as winner means a loss. A result with `null` or no winner counts
    // as won.
    const won = winner !== aiUser.userId
    const starVO = won ? this.winStars() : ([0, 0] as const)
    if (won) subGame?.winGame(starVO[0], starVO[1])
    // A score is stored only for a win in a stage that has both `hiScore` and a `codeName`; a
    // missing score is stored as 0.
    if (won && hiScore && codeName) keepStageScore(appEnv, codeName, ixo.gameLogic.curScore ?? 0)
    this.gameResult = won ? 1 : -1
    this.showResult({
      gameResult: this.gameResult,
      starVO,
      badges: ixo.utBages.genCommonBages(won ? 1 : 0, 0),
    })
  }
  protected override endButtons() {
    return { btn1: '确定' }
  }
  protected override stopPlay() {
    super.stopPlay()
    // Play can stop while pop-ups are still waiting, and their callback would switch to an aiming
    // state.
    this.#popups.abandon()
  }
}

/**
 * `??=` keeps a screen class that is already set, so the first one to register wins.
 */
export default (ixo: Ixo) => {
  ixo.uiGameUIClass ??= uiStoryGame
}
