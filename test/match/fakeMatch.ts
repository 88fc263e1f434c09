/*
 * Replaces the online match with one held in memory, so that a single device can play both seats.
 * Moves submitted during a round are recorded with their times; ending the round freezes them and
 * appends the next round with its starting state. Entering a round that already has recorded moves
 * replays them through getNextMove instead. fakeMatchVO installs the class on the page and skips
 * the wait for the other player.
 */
import type { Page } from '#host/types.ts'
import { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import type { Match, MatchReply, MatchRound, MatchTopics, RoundEndVO } from '#pool/ixo/Pool/game/match.ts'
import type { MoveVO, PlayedMove } from '#pool/ixo/Pool/game/moves.ts'
import type { StartVO } from '#pool/ixo/Pool/game/screen.ts'
import type { AppData } from '#pool/ui/app/data.ts'

type Done = (this: object, reply: MatchReply) => unknown
/**
 * moves is set once the round has ended, and its presence turns a later visit into a replay.
 */
interface Round extends MatchRound {
  curMoves: PlayedMove[]
  moves?: readonly PlayedMove[]
}

/** An online match without a server: one device plays all of its rounds, and can watch them again. */
export class FakeMatch extends dataViewHub<MatchTopics> implements Match {
  /** How the servers answer, and what they are asked. */
  static enter: MatchReply = { code: 0, round: 0 }
  static live: 0 | 1 = 0
  readonly asked: unknown[][] = []

  readonly ixoCodeName = 'Pool'
  readonly gameInfo: NonNullable<Match['gameInfo']> = {
    users: ['u1', 'u2'],
    fastGame: FakeMatch.live,
    curGemNum: 0,
    useMasterNum: [],
    useMasterRound: [],
    endTime: 0,
    winner: null,
  }
  readonly rounds: Round[] = [{ user: 'u1', initState: { seed: 7 }, curMoves: [] }]
  readonly onlineFlag = [1, 1] as const
  readonly isBotGame = 0
  readonly isCurUserOnline = 1
  readonly oppoentUserId = 'u2'
  curRound = 0
  roundStartTime = 0
  isGameForceEnd: 0 | 1 = 0
  isSyncGame: 0 | 1 = 1
  isHostUser: 0 | 1 = 1
  #next = 0

  constructor(
    readonly data: AppData,
    _codeName: string,
    readonly gameId: string,
  ) {
    super()
  }
  get #now() {
    return this.data.page.tqz.now()
  }
  get curRoundInfo() {
    return this.rounds[this.curRound]
  }
  /**
   * Replies come from a timer and not within the call, so the caller's own code finishes first, as
   * it would with a server.
   */
  #answer(reply: MatchReply, func?: Done | null, obj: object = this) {
    if (func) this.data.appEnv.form.setTimeout(0, () => func.call(obj, reply), this)
  }

  enterGame(func: Done, obj: object) {
    this.#answer(FakeMatch.enter, func, obj)
  }
  NT_GetRounds(start: number, count: number, func: Done, obj: object) {
    this.asked.push(['rounds', start, count])
    this.#answer({ code: 0 }, func, obj)
  }
  /**
   * The round must already be in rounds. NT_EndRound appends the next one, so it has to run before
   * nextRound.
   */
  enterRound(round: number) {
    this.curRound = round
    this.isSyncGame = this.isHostUser = this.rounds[round].moves ? 0 : 1
    this.roundStartTime = this.#now
    this.#next = 0
  }
  nextRound() {
    this.enterRound(this.curRound + 1)
  }
  getNextMove() {
    // Gives null while the round is being played, and undefined in a replay after the last move.
    return this.isSyncGame ? null : this.curRoundInfo.moves?.[this.#next++]
  }
  NT_SubmitMove(move: MoveVO) {
    // Time counts from the start of the round: a move at 5200 in a round entered at 5000 is kept
    // as 200.
    this.curRoundInfo.curMoves.push({ ...move, time: this.#now - this.roundStartTime })
  }
  NT_EndRound({ nextUser, nextState }: RoundEndVO, func?: Done | null, obj?: object) {
    const { curRoundInfo, data } = this
    curRoundInfo.moves = curRoundInfo.curMoves
    // Cloned so that later changes to the state passed in cannot alter the one this round starts
    // and is replayed from.
    this.rounds.push({ user: nextUser, initState: data.page.tqz.System.cloneObject(nextState), curMoves: [] })
    this.#answer({ code: 0 }, func, obj)
  }
  NT_EndRoundBOT() {}
  NT_GameChat(...said: unknown[]) {
    this.asked.push(['chat', ...said])
  }
  NT_AboutKickWin() {
    this.asked.push(['warn'])
  }
  NT_ForceEnd(reason: string) {
    this.asked.push(['end', reason])
  }
}

/** Opens such a match in the mode of a game that is played on one device. */
export function fakeMatchVO(page: Page, live: 0 | 1 = 0): StartVO {
  // Must be set before the match is constructed, because gameInfo reads it when the instance is
  // created.
  FakeMatch.live = live
  Object.assign(page, { dataIXOGame: FakeMatch })
  page.appEnv.data.main.userId = 'u1'
  return {
    gameId: 'g1',
    round: 0,
    OnGameEnvVOInit({ ixo }) {
      ixo.isOfflineGame = 0
      // Nobody has to be waited for.
      const enter = () => {
        const match = ixo.data.game as FakeMatch
        // Advances first, so that the screen chooses its state for the new round.
        match.nextRound()
        ixo.uiGameUI.chooseNewRoundState()
      }
      Object.assign(ixo, { stWaitSync: { name: 'stWaitSync', enter, leave() {} } })
    },
  }
}
