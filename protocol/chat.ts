import {
  type Check,
  type Checked,
  choice,
  either,
  list,
  number,
  object,
  optional,
  orElse,
  text,
  userText,
} from './check.ts'
import { message, time, userId } from './message.ts'
import { bulletin, chatEntry } from './records.ts'

const since = { time: orElse(time, 0), acstTime: orElse(time, 0) }

/** A group has a new topic, or `members` have joined or left it. */
const groupEvent = object({
  time,
  type: choice('topic', 'addMember', 'delMember'),
  ssnId: text(64),
  topic: optional(text(60)),
  members: optional(list(userId, 50)),
})
export type GroupEvent = Checked<typeof groupEvent>
/** An entry that this version cannot read. Its time is kept, so that the log goes on after it. */
const unknownEntry: Check<{ time: number; type: 'unknown' }> = (value, field) => ({
  ...object({ time })(value, field),
  type: 'unknown',
})
const logEntry = either(chatEntry, either(groupEvent, unknownEntry))
export type LogEntry = Checked<typeof logEntry>
const entries = list(logEntry, 2000)

export const chat = {
  /** A line to one player (`to`), or to a group (`ssnId`, with `topic` and `to` when the group may be new). */
  Chat: message(
    {
      ...since,
      seqId: text(64, 1),
      type: text(20),
      text: optional(userText(100_000)),
      obj: optional(text(100)),
      voice_time: orElse(number, 0),
      to: optional(either(text(64), list(text(64), 100))),
      ssnId: optional(text(100)),
      topic: optional(userText(200)),
    },
    {},
    { authErrorCode: -1 },
  ),
  /** Part of a chat log. `time` is that of the newest line. If `msg` ends before it, there is more. */
  GetChat: message(since, {
    msg: entries,
    time,
    reqTime: time,
    acstNum: number,
    acstTime: time,
    acstSnap: list(userId, 20),
    grpChatTime: time,
    grpChats: list(object({ chat: text(64) }), 1000),
  }),
  /** What strangers have written. A long log comes in parts: `acstTime` of "GetChat" is that of its newest line. */
  GetAcst: message({ acstTime: orElse(time, 0) }, { msg: entries }),
  GetGrpChat: message({ ssnId: text(100) }, { members: list(userId, 50), topic: text(60), msg: entries }),
}

const bulletinId = { infoId: text(40) }
const bulletins = list(bulletin, 1000)

export const news = {
  GetBulletins: message({}, { bulletin: object({ time, list: bulletins, edList: optional(bulletins) }) }),
  NewBulletin: message({ title: userText(100, 1), pic: text(100), url: text(300) }, {}, { deduplicate: 1 }),
  PublishBulletin: message(bulletinId, {}),
  DelBulletin: message(bulletinId, {}),
}
