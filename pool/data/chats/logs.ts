/*
 * Brings the server's logs into the chats by asking for what is later than the times kept in
 * `chats`, and moves those times forward as entries are taken. A push or a login leads to
 * `getChat`, whose reply fills the sessions and may start another `getChat`, a fetch of strangers'
 * lines, or one fetch for each group it names. Entries are applied inside `batchWrites`, so a
 * session that gets many lines is stored once.
 */
import type { chat, LogEntry } from '#protocol/chat.ts'
import type { ChatEntry } from '#protocol/records.ts'
import type { Success } from '../../nt/messages.ts'
import type { dataChatSys } from './dataChats.ts'

type ChatLog = Success<(typeof chat)['GetChat']>

const isLine = (entry: LogEntry): entry is ChatEntry => 'fm' in entry

/** Follows the server's logs: that of the player's chats, that of strangers, and those of groups. */
export class ChatLogs {
  /** The server has announced lines that have not come yet. */
  isPushed: 0 | 1 = 0
  /**
   * Lets a reply see whether another push came while it was on its way: asked at count 3, it finds
   * 4 and leaves `isPushed` at 1.
   */
  #pushes = 0

  constructor(readonly chats: dataChatSys) {}

  pushed() {
    this.isPushed = 1
    this.#pushes++
    this.getChat()
  }

  /**
   * Does nothing until the stored data is loaded, because `sysTime` would still be 0 and the log
   * would be requested from its beginning.
   */
  getChat() {
    const { chats } = this
    if (!chats.loaded) return
    const pushes = this.#pushes
    const { sysTime: time, acstTime } = chats
    chats.dataMain.ask(
      'GetChat',
      { time, acstTime },
      20,
      reply => {
        if (reply?.code === 0) chats.batchWrites(() => this.#takeChat(reply))
        if (pushes === this.#pushes) this.isPushed = 0
      },
      this,
    )
  }
  #takeChat(reply: ChatLog) {
    const { chats } = this
    let hadAll = true
    let hasRead = false
    for (const entry of reply.msg) {
      // Replies may overlap, and bring an entry twice.
      if (entry.time <= chats.sysTime) continue
      // Moves on for entries of an unknown type too, so that they are not requested again.
      chats.sysTime = entry.time
      if (isLine(entry)) {
        // This has to be looked up before `#takeLine`, which creates the missing chat.
        if (!entry.ssnId && !chats.getSsnByUser(chats.otherOf(entry), 1)) hadAll = false
        // With a `reqTime` of 500, a line of time 520 is marked `isNew` and one of 480 is not.
        const ssn = this.#takeLine(entry.time > reply.reqTime ? { ...entry, isNew: 1 } : entry)
        if (ssn.openNum > 0 && entry.fm !== chats.dataMain.userId) hasRead = true
      } else if (entry.type !== 'unknown') chats.getSsnBySsnId(entry.ssnId)?.changeGroup(entry)
    }
    // A long log comes in several replies, so the next part is requested.
    if (reply.time > chats.sysTime) this.pushed()
    // The server learns only from the next request that these lines are no news for the player's other devices.
    else if (hasRead) this.getChat()
    // Whoever is new in the chats may have written before, as a stranger.
    if (!hadAll && reply.acstTime > chats.acstTime) this.getAccosts(() => {})
    this.#countStrangers(reply)
    chats.grpChatTime = reply.grpChatTime
    for (const { chat: ssnId } of reply.grpChats) this.#getGroup(ssnId)
    chats.save()
  }
  /**
   * A session found among the accosts changes lists before the line is added, since a line in the
   * player's own log means that the two now talk.
   */
  #takeLine(entry: ChatEntry) {
    const { chats } = this
    const found = chats.getSsnByLineVO(entry)
    const ssn = found.isAcst ? chats.cvtAcst2Chat(found) : found
    ssn.addNTChat(entry)
    chats.notifyHubedView('ChatMsg', 'ChatMsg', entry)
    return ssn
  }
  #countStrangers({ acstNum, acstTime, acstSnap }: ChatLog) {
    const { chats } = this
    chats.acstNum = acstNum
    // An equal time means that no stranger has written since the last count, so a notice that the
    // player has cleared does not come back.
    if (acstTime === chats.acstHintTime) return
    const num = acstNum - chats.acstVsn
    Object.assign(chats, { newAcstNum: num, acstHintTime: acstTime, acstSnap })
    chats.notifyHubedView('AcstEntry', 'NewAcst', { num })
    chats.notifyHubedView('NewRed', 'num', chats)
  }

  /**
   * Repeats itself while parts remain; `done` runs once, after the last part or the first failure.
   */
  getAccosts(done: (reply: { code: 0 | -1 }) => void) {
    const { chats } = this
    chats.dataMain.ask(
      'GetAcst',
      { acstTime: chats.acstTime },
      20,
      reply => {
        if (reply?.code === 0) chats.batchWrites(() => this.#takeAccosts(reply.msg))
        const hasMore = reply?.code === 0 && reply.msg.length > 0 && chats.acstHintTime > chats.acstTime
        if (hasMore) this.getAccosts(done)
        else done({ code: reply?.code === 0 ? 0 : -1 })
      },
      this,
    )
  }
  #takeAccosts(entries: readonly LogEntry[]) {
    const { chats } = this
    if (entries.every(({ time }) => time <= chats.acstTime)) return
    for (const entry of entries) {
      if (entry.time <= chats.acstTime) continue
      chats.acstTime = entry.time
      if (!isLine(entry)) continue
      // The 1 prevents a new chat here: a sender who is known already gets the line in that chat,
      // anyone else in an accost.
      const known = chats.getSsnByUser(entry.fm, 1)
      const ssn = known ?? chats.getAcstByUser(entry.fm)
      ssn.addNTChat(entry)
    }
    // `liveAcsts` starts with the newest but `acstSnap` ends with it, so A, B, C is kept as C, B,
    // A.
    const snap = chats.liveAcsts.slice(0, 20).flatMap(({ users }) => users[1] ?? [])
    chats.acstSnap = snap.reverse()
    chats.notifyHubedView('AcstEntry', 'NewAcst', { num: snap.length })
    chats.save()
  }

  #getGroup(ssnId: string) {
    const { chats } = this
    chats.dataMain.ask(
      'GetGrpChat',
      { ssnId },
      20,
      reply => {
        if (reply?.code !== 0) return
        const ssn = chats.getSsnBySsnId(ssnId) ?? chats.newGrpChat(ssnId, reply.members, reply.topic)
        chats.batchWrites(() => {
          for (const entry of reply.msg) {
            // Group entries are compared with the session's own `time`, not with `sysTime`.
            if (entry.time <= ssn.time) continue
            if (isLine(entry)) ssn.addNTChat(entry)
            else if (entry.type !== 'unknown') ssn.changeGroup(entry)
          }
        })
      },
      this,
    )
  }
}
