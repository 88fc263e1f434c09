/*
 * Answers the chat requests of a player: it stores lines sent to one player or to a group, and
 * returns the logs of friends, strangers and groups. A sent line first moves the sender's read
 * time, then is dropped if its `seqId` is known, and goes to `sayTo` or `sayToGroup` depending on
 * `ssnId`. Both let `content` check and count the line before anything is written to a log.
 * `refuse` ends a request at once, so the order of the checks decides which code the client sees.
 */
import type { chat } from '#protocol/chat.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { ChatEntry } from '#protocol/records.ts'
import { countGreeting, isStranger, writeLine } from '../chatLines.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import type { Link } from '../link.ts'
import { invalidField, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { CHAT, type Group, STRANGERS } from '../store/lines.ts'
import { ACTIVITY } from '../store/playerData.ts'

/** Bytes that a line takes beside its text, with the members of its group. */
const LINE_HEAD = 500
type Said = RequestOf<typeof chat.Chat>
type Content = Pick<ChatEntry, 'type' | 'text' | 'obj' | 'voice_time'>

export function chats(context: ServerContext): Handlers<typeof chat> {
  const { users, lines, relations, files } = context.store

  /** Stores up to which time the player's devices have read a log, and returns that. */
  function seen(player: string, log: 'chatSeen' | 'acstSeen', time: number): number {
    const user = users.getOrThrow(player)
    // The cap stops a client whose clock runs ahead from storing a read time beyond the store's
    // own `lastTime`. A stored time also never moves back, so a device that lags behind gets the
    // later time of another device.
    const reached = Math.min(time, context.store.lastTime)
    if (reached <= user[log]) return user[log]
    return users.change(player, { [log]: reached })[log]
  }

  /**
   * Checks what a line says, and counts it for the player's daily limits. All `copies` of it count as stored. Pictures
   * and clips must be his own uploads.
   */
  function content(link: Link, { type, text, obj, voice_time }: Said, copies: number): Content {
    const { player } = link
    const bytes = Buffer.byteLength(text ?? '')
    // A player can write fewer lines a day than a log keeps, so that he cannot push all others out of it.
    context.countToday(player, ACTIVITY.chat, limits.chat.lines)
    // Bytes and characters differ: "你好" has a length of 2 for the text limit below, but counts 6
    // bytes here.
    context.countToday(player, 'chat bytes', limits.chat.bytes, bytes)
    // A line of 6 bytes to a group of three counts as 3 * (6 + 500) = 1518 bytes.
    context.countStorage(link, copies * (bytes + LINE_HEAD), limits.storage.share.other)
    if (type === 'text') {
      if (!text) refuse(-7, 'noText')
      if (text.length > limits.chat.text) invalidField('tooLong')
      return { type, text }
    }
    if (type !== 'photo' && type !== 'voice') refuse(-8, 'unknown')
    const kind = type === 'photo' ? 'cht/' : 'wav/'
    // The prefix ties the upload to the type, so a clip cannot be sent as a photo. A missing `obj`
    // is refused here too.
    if (!obj?.startsWith(kind) || !files.isOf(obj, player)) refuse(-7, 'noText')
    files.use(obj)
    return type === 'photo' ? { type, obj } : { type, obj, voice_time }
  }

  // Extra rules for a line to a stranger. It takes the result of `content`, which has already
  // refused an empty text, so `text` is set once the type is known to be text.
  function greet(player: string, to: string, said: Content) {
    if (said.type !== 'text') refuse(-8, 'friendsOnly')
    if (said.text!.length > limits.chat.greeting) refuse(-9, 'tooLong')
    const limit = countGreeting(context, player, to)
    if (limit) refuse(limit === 'greetings' ? -10 : -12, 'greetings')
  }

  function sayTo(link: Link, said: Said) {
    const { player } = link
    const to = typeof said.to === 'string' ? said.to : invalidField()
    if (to === player) refuse(-4, 'self')
    if (!users.get(to)) refuse(-5, 'noUser')
    if (relations.blocks(to, player)) refuse(-6, 'blocked')
    // Two copies count, one for each of the two players.
    const what = content(link, said, 2)
    if (isStranger(context, player, to)) greet(player, to, what)
    // Comes after `greet`, so that a refused greeting is not noted as written.
    lines.noteWritten(player, to)
    writeLine(context, player, to, { ...what, seqId: said.seqId }, said.seqId)
  }

  /** The group that a line belongs to. The first line that names topic and members creates it. */
  function groupOf(player: string, { ssnId = '', topic, to }: Said): Group | undefined {
    const known = lines.group(ssnId)
    if (known) return known.members.includes(player) ? known : refuse(-14, 'noMember')
    if (topic === undefined || to === undefined) return undefined
    // The sender comes first and duplicates vanish: player `a` with `to` as `['b', 'a', 'b']`
    // gives `['a', 'b']`. A single id works like a list of one.
    const members = [...new Set([player, ...[to].flat()])]
    if (!/^[\w-]{6,64}$/.test(ssnId) || topic.length > limits.chat.topic) invalidField()
    if (members.length < 2 || members.length > limits.chat.members) invalidField()
    // Only the creator must be a friend of each member; the members need not know each other.
    // Later lines to a known group skip this check.
    if (members.some(id => id !== player && !relations.friends(player, id))) refuse(-13, 'friendsOnly')
    context.countToday(player, 'groups', limits.chat.newGroups)
    const group = { ssnId, topic, members }
    lines.addGroup(group)
    return group
  }

  function sayToGroup(link: Link, said: Said) {
    const { player } = link
    const group = groupOf(player, said)
    // The client sends the line once more, with topic and members.
    if (!group) return { code: 1 }
    const { ssnId, topic, members } = group
    // In a group of two, `to` is the other player's id, otherwise the whole member list with the
    // sender. Only the first form can be refused for a block; in larger groups the loop below
    // silently skips a member who blocks the sender.
    const to = members.length === 2 ? members.find(id => id !== player)! : members
    if (typeof to === 'string' && relations.blocks(to, player)) refuse(-6, 'blocked')
    // The time is taken once, so all copies of the line carry the same one.
    const head = { time: context.store.uniqueTime(), fm: player, to, ssnId, topic, seqId: said.seqId }
    const entry = { ...head, ...content(link, said, members.length) }
    for (const member of members) {
      if (!users.get(member) || relations.blocks(member, player)) continue
      lines.add(member, CHAT, entry, member === player ? said.seqId : null)
      if (member !== player) context.push(member, { unit: 'Chat', msg: 'Update' })
    }
  }

  const isNew = (entries: ChatEntry[], since: number) =>
    entries.map(entry => (entry.time > since ? { ...entry, isNew: 1 as const } : entry))

  return {
    Chat(said, link) {
      const { player } = link
      seen(player, 'chatSeen', said.time)
      if (lines.wasSent(player, said.seqId)) return
      return said.ssnId === undefined ? sayTo(link, said) : sayToGroup(link, said)
    },

    // Lines are listed from the time this device sent, but strangers are counted from the stored
    // read time, which may be later if another device has read further. Group lines are in the
    // `CHAT` log too, so `msg` carries them.
    GetChat: ({ time, acstTime }, { player }) => ({
      reqTime: seen(player, 'chatSeen', time),
      msg: lines.after(player, CHAT, time),
      time: lines.newest(player, CHAT),
      acstNum: lines.senders(player, STRANGERS, seen(player, 'acstSeen', acstTime)).length,
      acstTime: lines.newest(player, STRANGERS),
      acstSnap: lines.senders(player, STRANGERS, 0).slice(-20),
      grpChatTime: 0,
      grpChats: [],
    }),

    // With 100 from the device and 300 already stored as read, a line of time 200 is sent without
    // `isNew`, and one of time 400 with it.
    GetAcst: ({ acstTime }, { player }) => ({
      msg: isNew(lines.after(player, STRANGERS, acstTime), seen(player, 'acstSeen', acstTime)),
    }),

    GetGrpChat({ ssnId }, { player }) {
      const group = lines.group(ssnId)
      if (!group?.members.includes(player)) refuse(-14, 'noMember')
      const msg = lines.ofGroup(player, ssnId)
      return {
        members: group.members,
        topic: group.topic,
        msg: isNew(msg, users.getOrThrow(player).chatSeen),
      }
    },
  }
}
