import type { dataChatLine } from './dataChatLine.ts'
import type { dataChatSsn } from './dataChatSsn.ts'

/** s */
const TIMEOUT = { text: 15, file: 60 }

/** Sends a line that is in its session already. `full` adds members and topic, for a group new to the server. */
export function sendLine(ssn: dataChatSsn, line: dataChatLine, full = ssn.chatNum <= 1) {
  const { chatSys } = ssn
  const { dataMain, page, sysTime: time, acstTime } = chatSys
  const { type, text, obj, voice_time = 0 } = line
  if (ssn.isAcst) chatSys.cvtAcst2Chat(ssn)
  const others = ssn.users.slice(1)
  const to = others.length > 1 ? ssn.users : others[0]
  const address = ssn.ssnId ? { ssnId: ssn.ssnId, ...(full && { to, topic: ssn.topic }) } : { to }
  line.seqId ??= chatSys.nextSeqId()
  const vo = { time, acstTime, seqId: line.seqId, type, text, obj, voice_time, ...address }
  line.start(page.tqz.now())
  dataMain.ask(
    'Chat',
    vo,
    type === 'text' ? TIMEOUT.text : TIMEOUT.file,
    reply => {
      if (reply?.code === 1 && !full) {
        sendLine(ssn, line, true)
        return
      }
      // The log may have confirmed the line already.
      if (line.sending) line.end(reply?.code === 0 ? 0 : 1)
      if (!reply) return
      const { code, info } = reply
      if (code !== 0) ssn.notifyHubedView('List', 'SendError', { chat: line, code, info })
      chatSys.NT_GetChatLog()
    },
    ssn,
  )
}
