import type { FileRecord } from '#host/services/types.ts'
import type { Callback } from '#host/types.ts'
import { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import type { UploadReport } from '#pool/nt/nt_upload.ts'
import type { AppData } from '#pool/ui/app/data.ts'
import type { RoomPush } from '#protocol/push.ts'
import type { GameInfo, MatchReply, MatchTopics } from '../match.ts'
import { RoomLink, type RoomListener, type RoomRecord } from './roomLink.ts'

/** An online match as far as it needs no rounds: its record, the way into its room, who is there, talk and early ends. */
export abstract class MatchRoom extends dataViewHub<MatchTopics> implements RoomListener {
  deadOut: 0 | 1 = 0
  gameInfo: GameInfo | null = null
  onlineFlag: (0 | 1)[] = []
  oppoentUserId: string | null = null
  isBotGame: 0 | 1 = 0
  isDizzyBot: 0 | 1 = 0
  lastAckRound = -1
  readonly gameDLink: RoomLink
  #sendingVoice = false

  abstract OnPushMsg(push: RoomPush): void
  abstract OnReconnected(record: RoomRecord): void

  constructor(
    readonly data: AppData,
    readonly ixoCodeName: string,
    readonly gameId: string,
  ) {
    super(data.page)
    this.gameDLink = new RoomLink(data, this)
  }

  get ixoSys() {
    return this.data.ixos.Pool
  }
  protected get tqz() {
    return this.data.page.tqz
  }
  protected get txt() {
    return this.data.appEnv.cssLib.txt
  }
  protected get isLive() {
    return !!this.gameInfo?.fastGame
  }
  protected failure(code = -1): MatchReply {
    return { code, info: this.txt.error.网络错误 }
  }

  // --------------------------------------------------------------------------------------- entering and leaving

  /** Finds the room and logs in. `func` is called once. */
  enterGame<T extends object>(func: Callback<T, [reply: MatchReply]>, obj: T) {
    this.ixoSys.NT_GetGameInfo(
      this.gameId,
      found => {
        if (this.deadOut) return
        if (found.code !== 0) func.call(obj, found)
        else
          this.gameDLink.open(found.gameSvr, reply => {
            if (reply?.code === 0) this.#takeRecord(reply)
            func.call(obj, reply ?? this.failure())
          })
      },
      this,
    )
  }
  #takeRecord(record: RoomRecord) {
    const { userId } = this.data.main
    const { users } = record
    this.gameInfo = record
    this.onlineFlag = record.onlineFlag
    this.lastAckRound = record.lastAckRound
    this.oppoentUserId = users[users[0] === userId ? 1 : 0] ?? null
    // A player who only watches must not play the bot.
    this.isBotGame = users[0] === userId ? record.bot : 0
    this.isDizzyBot = record.dizzyBot
  }
  ixoClose() {
    this.deadOut = 1
    this.gameDLink.close()
  }
  OnLost() {
    this.setOnline(this.data.main.userId ?? '', 0)
  }
  OnGone(reply: MatchReply) {
    this.notifyHubedView('Game', 'Gone', reply)
  }
  /** Marks the match as over, after its last shot or early. */
  markEnded(winner: string | null) {
    const { gameInfo } = this
    if (gameInfo && !gameInfo.endTime) Object.assign(gameInfo, { endTime: this.tqz.now(), winner })
  }

  get isCut() {
    const seat = this.gameInfo?.users.indexOf(this.data.main.userId ?? '') ?? -1
    return this.onlineFlag[seat] === 0
  }
  protected setOnline(userId: string, on: 0 | 1) {
    const idx = this.gameInfo?.users.indexOf(userId)
    if ((idx !== 0 && idx !== 1) || this.onlineFlag[idx] === on) return
    this.onlineFlag[idx] = on
    this.notifyHubedView('User', on ? 'Online' : 'Offline', { userId, idx })
  }
  protected forceEnd(winner: string) {
    if (this.gameInfo?.endTime) return
    this.markEnded(winner)
    this.notifyHubedView('GameEnd', 'ForceEnd', { winner })
  }

  /** Asks the server how the match stands. */
  resync() {
    this.gameDLink.resync()
  }
  /** Uncalled. */
  NT_Break() {
    this.gameDLink.break()
  }

  // ------------------------------------------------------------------------------------ chat, voice, early end

  NT_GameChat(textId: number, text: string) {
    this.gameDLink.ask('IXOGameChat', { textId, text }, 10, () => {})
  }
  /** Sends a voice clip, one at a time. It ends in "SendDone" or "SendError". `time` is in seconds. */
  NT_SendVoice(file: FileRecord, time: number) {
    if (this.#sendingVoice) return
    this.#sendingVoice = true
    const end = (event: 'SendDone' | 'SendError') => {
      this.#sendingVoice = false
      this.notifyHubedView('Voice', event)
    }
    const func = (...[result, fileURL]: UploadReport) => {
      if (result === 'NTError') end('SendError')
      else if (result === 'FileDone')
        this.gameDLink.ask('IXOGameVoice', { fileURL, time }, 5, reply =>
          end(reply?.code === 0 ? 'SendDone' : 'SendError'),
        )
    }
    const upload = { kind: 'wav', func, funcObj: this } as const
    this.data.tcpFile.sendFile(Object.assign(new this.tqz.TQZFileObj(file), upload))
  }

  /** Warns that the win is about to be claimed. */
  NT_AboutKickWin() {
    this.gameDLink.send('IXOGameAboutKickWin', {})
  }
  NT_ForceEnd<T extends object>(
    reason: 'SURRENDER' | 'KICKTIMEOUT',
    func?: Callback<T, [event: string, reply: MatchReply]> | null,
    obj?: T,
  ) {
    this.gameDLink.ask('IXOGameForceEnd', { reason }, 10, reply => {
      if (obj) func?.call(obj, reply ? 'DONE' : 'NTError', reply ?? this.failure())
    })
  }
}
