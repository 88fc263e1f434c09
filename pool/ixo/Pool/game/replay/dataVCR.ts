import type { Page } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import type { MoveVO } from '../moves.ts'
import type { RoundLog } from '../rules/types.ts'
import type { VCRStyle } from './vcrStyle.ts'
import type { VideoScript } from './videoScript.ts'

export interface RecordedRound extends RoundLog {
  round: number
  moves: MoveVO[] | null
  /** Number of tricks in the shot, as counted by `checkScripts`. */
  skillNum?: number
}
interface SavedGame {
  rounds?: RecordedRound[]
  bages?: Record<string, number>
}
type VideoStyle = 'GameShow' | 'ComboShow' | 'SkillGame'

/** Names that a round or a whole game may have in a video. */
export const LABELS = {
  LB_NicePos: 'NicePos',
  LB_PowerLuck: 'PowerLuck',
  LB_SpeedPot: 'SpeedPot',
  LB_JustPot: 'JustPot',
  LB_MasterAim: 'MasterAim',
  LB_WallPot: 'WallPot',
  LB_PassPot: 'PassPt',
  LB_OneShootWin: 'OneShootWin',
  LB_Snooker: 'Snooker',
  LB_BadLuck: 'BadLuck',
  LB_SoClose: 'SoClose',
  LB_NoPot: 'NoPot',
  GM_PowerGame: 'PowerGame',
  GM_ComboShow: 'ComboShow',
  GM_SlideWin: 'SlideWin',
  GM_CloseGame: 'CloseGame',
  GM_CounterWin: 'CounterWin',
  GM_LuckyWin: 'LuckyWin',
  GM_BigWinner: 'BigWinner',
  GM_GoldWin: 'GoldWin',
  GM_MasterGame: 'MasterGame',
  GM_OneClear: 'OneClear',
  GM_GameAD: 'GameAD',
} as const

/** One game for one player, shot by shot, for a video. It hands its rounds out as an online match does. */
export class dataVCR {
  readonly page: Page
  /** Null in a mode without videos. */
  readonly styler: VCRStyle | null
  rounds: RecordedRound[] = []
  bages?: Record<string, number>
  videoScript?: VideoScript
  /** The round that is playing; while recording, the one that comes next. */
  curRound = 0
  curRoundInfo: RecordedRound | null = null
  curMoves: MoveVO[] | null = null
  nextMoveId = 0
  roundStartTime = 0

  constructor(readonly ixo: Ixo) {
    this.page = ixo.page
    this.styler = ixo.VCRStyle ? new ixo.VCRStyle(this) : null
  }
  /** Uncalled. */
  ixoClose() {}

  // ------------------------------------------------------------------------------------------------ recording

  /** Uncalled. */
  roundStart() {
    this.curMoves = []
  }
  /** Does nothing while no round is open. Uncalled. */
  submitMove(move: MoveVO) {
    this.curMoves?.push(move)
  }
  /** Records a round, if it is the one that is expected. */
  logicRoundLog(round: number, log: RoundLog) {
    if (round !== this.curRound) return
    this.rounds.push(Object.assign(log, { round, moves: this.curMoves }))
    this.curRound++
  }
  setBages(bages: Record<string, number>) {
    this.bages = bages
  }

  // -------------------------------------------------------------------------------------------------- storage

  saveToVO(vo: SavedGame) {
    vo.rounds = this.rounds
    vo.bages = this.bages
  }
  loadFmVO({ rounds = [], bages = {} }: SavedGame) {
    this.rounds = rounds
    this.bages = bages
    this.curRound = -1
    this.curMoves = null
    this.roundStartTime = 0
  }
  save() {
    const { page } = this
    const vo: SavedGame = {}
    this.saveToVO(vo)
    const text = page.tqz.toJSON(vo)
    page.tqz.DBOut(`dataVCR saved: ${text}`)
    page.setCookie('VCR', 'Save', text, 0)
  }
  /** Uncalled. */
  load() {
    const vo = this.page.tqz.fromJSON<SavedGame>(this.page.getCookie('VCR', 'Save'))
    if (vo && Array.isArray(vo.rounds)) this.loadFmVO(vo)
  }

  // -------------------------------------------------------------------------------------------------- playing

  /** Returns -1 when there is no such round. */
  enterRound(round: number): -1 | undefined {
    const { tqz } = this.page
    const info = this.rounds[round]
    if (!info) {
      tqz.DBOut(`回合数据未加载: ${round}`)
      return -1
    }
    this.curRound = round
    this.curRoundInfo = info
    this.curMoves = info.moves
    this.nextMoveId = 0
    this.roundStartTime = tqz.now()
    return undefined
  }
  /** Uncalled. */
  nextRound() {
    this.enterRound(this.curRound + 1)
  }
  /** Uncalled. */
  getNextMove(): MoveVO | null {
    const move = this.curMoves?.[this.nextMoveId]
    if (move) this.nextMoveId++
    return move ?? null
  }

  // --------------------------------------------------------------------------------------------------- videos

  /** The video styles for which this game has enough good shots. Uncalled. */
  checkScripts(): Partial<Record<VideoStyle, 1>> {
    const { rounds } = this
    for (const one of rounds)
      one.skillNum = one.speedBall + one.stopBall + one.jumpPot + one.passPot + one.wallPot
    return {
      GameShow: 1,
      ...(rounds.some(({ combo }) => combo >= 3) && { ComboShow: 1 }),
      ...(rounds.filter(({ skillNum }) => skillNum).length >= 3 && { SkillGame: 1 }),
    }
  }
  /** Uncalled. */
  genScripts() {
    this.save()
    this.videoScript = this.styler?.scriptGameShow()
    return this.videoScript
  }
}
