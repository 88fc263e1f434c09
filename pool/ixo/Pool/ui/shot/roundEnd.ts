import type { AdSystem } from '#pool/ui/app/platform/adverts.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match, RoundEndVO, RoundReply } from '../../game/match.ts'
import { screenOf } from '../aim/game.ts'
import { readRound } from './passTurn.ts'

/** Advert service that can reward who watches. */
interface Rewarding extends AdSystem {
  hasRewardedVideo?(): unknown
  showRewardedVideo?(): void
  /** Runs before the video's end is told. */
  onRewarded?: () => void
}

/** Ends the round of a shot online: sends it, and goes on when both sides have the same table. */
export class RoundEnd {
  /** The second chance of a prize contest has been taken in this game. */
  #chanceTaken = false

  constructor(readonly ixo: Ixo) {}

  submit(match: Match) {
    const { ixo } = this
    const { gameLogic, page } = ixo
    if (!match.isHostUser) {
      if (match.isBotGame) match.NT_EndRoundBOT(readRound(ixo))
      screenOf(ixo).enterWaitSyncState?.()
      return
    }
    const end = readRound(ixo)
    if (match.gameInfo?.fastGame) {
      match.NT_EndRound(end)
      screenOf(ixo).enterWaitSyncState?.()
      return
    }
    const ads = page.tqz.AdSystem as Rewarding | undefined
    if (match.gameInfo?.dpaGame) {
      end.score = gameLogic.curScore ?? 0
      const lost = end.gameEnd && !(gameLogic.newRndVO as { gameWin?: 1 }).gameWin
      if (lost && !this.#chanceTaken && ads?.hasRewardedVideo?.()) {
        this.#offerChance(match, end, ads)
        return
      }
    }
    this.#send(match, end)
  }

  #send(match: Match, end: RoundEndVO) {
    this.ixo.appEnv.busy(this.ixo.txtLib.正在提交回合)
    match.NT_EndRound(end, this.#answered, this)
  }
  #answered(reply: RoundReply | string) {
    const { ixo } = this
    const { appEnv, txtLib } = ixo
    const match = ixo.data.game
    if (ixo.deadOut || !match) return
    appEnv.endBusy()
    const { code, info, rank, rank_loc } = typeof reply === 'string' ? ({ code: -1 } as RoundReply) : reply
    if (code) {
      const why = txtLib.提交失败Info(info || appEnv.cssLib.txt.error.网络错误)
      appEnv.tell(txtLib.数据提交失败, why, () => screenOf(ixo).closeGame())
      return
    }
    if (match.gameInfo?.dpaGame && rank !== undefined) match.dpaRank = rank_loc ?? rank
    match.nextRound()
    screenOf(ixo).chooseNewRoundState()
  }

  /** Whoever has lost a prize contest may watch a video and play on, once. */
  #offerChance(match: Match, end: RoundEndVO, ads: Rewarding) {
    const { appEnv, txtLib, gameLogic } = this.ixo
    const { dlgAsk, cssLib } = appEnv
    const answered = (choice: number) => {
      appEnv.createUserFBLogVO('DPAVideoLife', { AskLife: choice === 1 ? 1 : 0 })
      if (choice !== 1) {
        this.#send(match, end)
        return
      }
      this.#chanceTaken = true
      ads.onRewarded = () => {
        end.gameEnd = gameLogic.newRndVO.gameEnd = 0
        end.winner = null
        end.nextState.cheated = 1
      }
      ads.UIOnVideoClose = () => this.#send(match, end)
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
