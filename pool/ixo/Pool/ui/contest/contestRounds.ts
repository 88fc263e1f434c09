import type { AdSystem } from '#pool/ui/app/platform/adverts.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RoundEndVO, RoundReply } from '../../game/match.ts'

/** What a prize contest adds to the end of a round. Its screen calls this from the two hooks of the same names. */
export class ContestRounds {
  /** The second chance has been taken in this game. */
  #chanceTaken = false

  constructor(readonly ixo: Ixo) {}

  beforeRoundSent(end: RoundEndVO, send: () => void) {
    const { gameLogic, page } = this.ixo
    const ads = page.tqz.AdSystem
    end.score = gameLogic.curScore ?? 0
    const lost = end.gameEnd && !gameLogic.newRndVO.gameWin
    if (lost && !this.#chanceTaken && ads?.hasRewardedVideo?.()) this.#offerSecondChance(end, send, ads)
    else send()
  }
  roundAccepted({ rank, rank_loc }: RoundReply) {
    const match = this.ixo.data.game
    if (match && rank !== undefined) match.dpaRank = rank_loc ?? rank
  }

  /** Offers a player who has lost to watch a video and play on. That is possible once in a game. */
  #offerSecondChance(end: RoundEndVO, send: () => void, ads: AdSystem) {
    const { appEnv, txtLib, gameLogic } = this.ixo
    const { dlgAsk, cssLib } = appEnv
    const answered = (choice: number) => {
      appEnv.createUserFBLogVO('DPAVideoLife', { AskLife: choice === 1 ? 1 : 0 })
      if (choice !== 1) {
        send()
        return
      }
      this.#chanceTaken = true
      ads.onRewarded = () => {
        end.gameEnd = gameLogic.newRndVO.gameEnd = 0
        end.winner = gameLogic.newRndVO.winner = null
        end.nextState.cheated = 1
      }
      ads.UIOnVideoClose = send
      ads.showRewardedVideo?.()
    }
    appEnv.showPmt(dlgAsk, {
      title: txtLib.AD反悔,
      info: txtLib.AD反悔Info,
      btn1: cssLib.txt.是,
      btn2: cssLib.txt.否,
      func: answered,
      funcObj: this,
    })
  }
}
