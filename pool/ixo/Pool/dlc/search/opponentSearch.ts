import type { Handle } from '#host/types.ts'
import {
  dataIXOScan,
  type FoundGame,
  type ScanOutcome,
  type SeekOutcome,
  type SeekStart,
} from '#pool/data/matchmaking/dataIXOScan.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import { openGame } from '#pool/ui/app/games.ts'
import type { Position } from '#protocol/records.ts'
import type { uiPoolStart } from '../../ui/entry/uiPoolStart.ts'
import type { Room } from '../online/rooms.ts'
import { SearchView } from './searchView.ts'

export interface SearchVO {
  game: '8Ball'
  roomInfo: Room
  /** Face to face: the opponent is near by, and both play in AR. */
  AR?: 0 | 1
}

/** Search radius in metres. It grows tenfold before each poll. */
const BASE_RANGE = 100_000
const AR_RANGE = 800
const DESKTOP_POSITION: Position = [30, 30]
const COUNT_FROM = 10
/** ms */
const FIRST_POLL = 1000
const POLL_EVERY = 2000
const NAME_WAIT = 5000
const ENTER_DELAY = 2500
const CANCEL_WAIT = 1500

/** One search, from the player's position to the start of the match. Nothing of it runs after `close`. */
export class OpponentSearch {
  readonly appEnv
  readonly txt
  readonly dataScan: dataIXOScan
  readonly view: SearchView
  seekRange = BASE_RANGE
  phase: 'locating' | 'seeking' | 'cancelling' | 'found' = 'locating'
  deadOut: 0 | 1 = 0
  /** Timer of the next step. There is never more than one. */
  #stepTimer: Handle | null = null
  #countTimer: Handle | null = null

  constructor(
    readonly entry: uiPoolStart,
    readonly initVO: SearchVO,
  ) {
    const { appEnv, cssLib } = entry
    this.appEnv = appEnv
    this.txt = cssLib.txt
    this.dataScan = new dataIXOScan(appEnv.data)
    this.view = new SearchView(entry, () => this.doCancel())
    this.view.showCount(COUNT_FROM)
    this.#stepTimer = appEnv.form.setFrameout(50, this.#fetchMatch, this)
  }
  close() {
    this.deadOut = 1
    this.dataScan.uiClose()
    this.view.close()
    for (const timer of [this.#stepTimer, this.#countTimer]) this.appEnv.form.clearTimeout(timer)
  }
  #next(ms: number, step: () => void) {
    const { form } = this.appEnv
    form.clearTimeout(this.#stepTimer)
    this.#stepTimer = form.setTimeout(ms, step, this)
  }
  #quit() {
    if (!this.deadOut) this.entry.closeSubUI()
  }
  #ask(title: string, info: string, [btn1, btn2]: readonly string[], yes: () => void, no: () => void) {
    const func = (choice: number) => this.deadOut || (choice === 1 ? yes() : no())
    this.appEnv.showPmt(this.appEnv.dlgAsk, { title, info, btn1, btn2, func, funcObj: this })
  }

  /** Without the code of the match, the player would lose his stake to an opponent who waits for him. */
  #fetchMatch() {
    const { appEnv } = this
    // A match against a person has the same code.
    const address = appEnv.page.genPageURL(`ixo/Pool/game/${this.#modeOf(true)}`)
    const goOn = (error: string | null) => {
      if (this.deadOut) return
      if (!error) return this.#locate()
      this.#quit()
      appEnv.tellLoadError()
    }
    appEnv.page.fetchCode(address, goOn, this)
  }
  #modeOf(bot: boolean) {
    const { game, AR } = this.initVO
    return `${game}_${bot ? 'Bot' : 'Online'}${AR ? 'AR' : ''}`
  }

  // --------------------------------------------------------------------------------------- position and scan

  #locate() {
    const { data, page } = this.appEnv
    data.geo.resetGeoPos((...[result, fix]) => {
      if (result === 'Done' && fix.status === 1) this.startScan(fix.pos)
      else if (page.tqz.System.getProperty('DeviceType') === 'PC') this.startScan(DESKTOP_POSITION)
      else this.#askForPosition()
    }, this)
  }
  #askForPosition() {
    const { Match, 确定, 暂不 } = this.txt
    const goOn = () => (this.initVO.AR ? this.#quit() : this.#next(333, () => this.startScan(null)))
    // A browser cannot open the system settings: there, both buttons do the same.
    const openSettings = () => (this.appEnv.page.tqz.shellExec('app-settings:') ? this.#quit() : goOn())
    this.#ask(Match.定位失败, Match.定位失败Info, [确定, 暂不], openSettings, goOn)
  }
  /** A countdown that is only for show: the search goes on at 0. */
  updateTime(seconds: number) {
    this.view.showCount(seconds)
    if (seconds)
      this.#countTimer = this.appEnv.form.setTimeout(1000, () => this.updateTime(seconds - 1), this)
  }
  startScan(position: Position | null) {
    this.updateTime(COUNT_FROM)
    this.dataScan.NT_StartScan(position, this.OnScanData, this)
  }
  /** Brings more players into the strip. Uncalled. */
  scanMore() {
    this.dataScan.NT_Scan(this.OnScanData, this)
  }
  OnScanData(...[result, reply]: ScanOutcome) {
    if (this.deadOut) return
    if (result !== 'Done') return this.#fail(reply?.code)
    this.view.strip.showScanData(reply.scan)
    if (this.phase === 'locating') this.startSeek()
  }

  // ----------------------------------------------------------------------------------------------------- seek

  startSeek() {
    const { roomInfo, AR } = this.initVO
    this.phase = 'seeking'
    this.seekRange = BASE_RANGE
    this.dataScan.NT_StartSeek(roomInfo.name, roomInfo.chip, this.OnSeekStart, this, AR)
    this.view.playLoop()
  }
  OnSeekStart(...[result, reply]: SeekStart) {
    const { Match } = this.txt
    if (this.deadOut || this.phase !== 'seeking') return
    if (result === 'Done') this.#next(FIRST_POLL, this.seekGame)
    else if (result === 'GiftChips') this.OnGiftChips()
    else if (result === 'NoChips') this.#end(Match.筹码不足, Match.不足Info)
    else this.#fail(reply?.code)
  }
  seekGame() {
    this.seekRange = this.initVO.AR ? AR_RANGE : this.seekRange * 10
    this.dataScan.NT_SeekGame(this.seekRange, this.OnSeekGame, this)
  }
  OnSeekGame(...[result, reply]: SeekOutcome) {
    if (this.deadOut) return
    // A game that was found while the player cancelled is played: its stake has been taken.
    if (result === 'Done') this.getOpntInfo(reply.game)
    else if (this.phase !== 'seeking') return
    else if (result === 'Wait') this.#next(POLL_EVERY, this.seekGame)
    else this.#fail(reply?.code)
  }
  doCancel() {
    if (this.phase === 'locating') this.#quit()
    if (this.phase !== 'seeking') return
    this.phase = 'cancelling'
    this.view.hideCancel()
    this.#next(CANCEL_WAIT, this.#quit)
    this.dataScan.NT_CancelSeek(() => this.phase === 'cancelling' && this.#quit(), this)
  }
  /** `code` is the server's refusal; none when no reply has come. */
  #fail(code?: number) {
    const { Match, StartMatch, NextMatch } = this.txt
    const reasons: Partial<Record<number, string>> = {
      [-1]: StartMatch.登录信息错误,
      [-2]: StartMatch.没找到房间,
      [-4]: StartMatch.筹码太多,
      [-5]: NextMatch.不在等待列表,
      [-6]: NextMatch.找不到对手,
    }
    if (code === undefined) this.#end(Match.网络错, Match.网错Info)
    else this.#end(Match.没对手, reasons[code] ?? Match.没对手Info)
  }
  #end(title: string, info: string) {
    // Leaves the search at once: nobody must be paired with a player who reads that it has failed.
    this.dataScan.uiClose()
    this.appEnv.tell(title, info, () => this.#quit())
  }

  // -------------------------------------------------------------------------------------------- support chips

  OnGiftChips() {
    const { Match, 是, 否 } = this.txt
    const info = this.appEnv.page.tqz.AdSystem?.hasRewardedVideo?.() ? Match.支援Info : Match.免费支援Info
    const decline = () => this.#declineSupport()
    this.#ask(Match.获得支援, info, [是, 否], () => this.#takeSupport(), decline)
  }
  #takeSupport() {
    const { AdSystem } = this.appEnv.page.tqz
    if (!AdSystem?.hasRewardedVideo?.()) return this.startSeek()
    let isRewarded = false
    AdSystem.onRewarded = () => {
      isRewarded = true
      if (!this.deadOut) this.startSeek()
    }
    AdSystem.UIOnVideoClose = () => isRewarded || this.deadOut || this.#declineSupport()
    this.appEnv.createUserFBLogVO('VSVideoChip')
    AdSystem.showRewardedVideo?.()
  }
  #declineSupport() {
    this.appEnv.busy(this.txt.正在加载)
    this.dataScan.giveUpChip(() => {
      this.appEnv.endBusy()
      this.#quit()
    }, this)
  }

  // ------------------------------------------------------------------------------------------- the found game

  getOpntInfo(game: FoundGame) {
    const { main, users } = this.appEnv.data
    const opponent = users.getUserInfo(game.users.find(id => id !== main.userId) ?? game.users[0])
    this.phase = 'found'
    this.view.showOpponent(opponent)
    const introduce = () => this.OnOpntInfo(game, opponent)
    if (!opponent.isUpdating) return introduce()
    opponent.addHubView('Item', this, introduce)
    this.#next(NAME_WAIT, introduce)
  }
  OnOpntInfo(game: FoundGame, opponent: dataUserInfo) {
    opponent.removeHubView('Item', this)
    this.view.showInfo(opponent.userName)
    this.#next(ENTER_DELAY, () => this.enterGame(game))
  }
  enterGame({ gameId, bot }: FoundGame) {
    const quit = () => this.#quit()
    const start = { gameId, isAR: this.initVO.AR, round: 0 }
    openGame(this.appEnv, this.#modeOf(!!bot), start, 'uiGameUIClass', quit, quit)
  }
}
