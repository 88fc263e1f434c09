import type { ChatEntry } from '#protocol/records.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'
import type { dataChatSsn } from './dataChatSsn.ts'

/** A line as it is stored, and as the server's logs bring it. */
export interface LineVO extends Omit<ChatEntry, 'to' | 'ssnId' | 'topic' | 'isNew'> {
  /** The offer in this line has been used up, like an invitation that was answered. */
  disabled?: 0 | 1
  sending?: 0 | 1
  sendError?: 0 | 1
  sendTime?: number
  /** Path on this device: a small copy of a picture, or the clip. */
  local?: string
  /** JSON of the file to upload. */
  _fileObj?: string
}
type LineType = LineVO['type']

/** What each kind of line has beside the common fields. */
const FIELDS = {
  text: ['text'],
  game: ['text', 'ixo', 'bidChip', 'gameMsg', 'rule', 'round', 'gameId'],
  gift: ['text', 'ixo', 'bidChip'],
  photo: ['obj', 'local', '_fileObj'],
  voice: ['obj', 'local', '_fileObj', 'voice_time'],
} as const satisfies Record<LineType, readonly (keyof LineVO)[]>

const fieldsOf = (type: LineType, from: Partial<LineVO>): Partial<LineVO> =>
  Object.fromEntries(FIELDS[type].map(name => [name, from[name]]))

interface ChatLineTopics {
  /** The line's sending state has changed. */
  Line: { Update: dataChatLine }
}

/** One line of a chat. */
export class dataChatLine extends dataViewHub<ChatLineTopics> {
  fmUserId: string
  type: LineType
  /** ms by the server's clock; by the device's clock until the server has the line. */
  time: number
  /** Identifies the line on all devices of its sender. */
  seqId: string | undefined
  disabled: 0 | 1
  sending: 0 | 1
  /** The last try to send the line has failed, as far as this device knows. */
  sendError: 0 | 1
  /** When the line was last sent, ms by the device's clock; 0 once the server's log has it. */
  sendTime: number
  /** Page of the store that holds the line. */
  saveDBSeg = 0

  text?: string
  ixo?: LineVO['ixo']
  bidChip?: number
  gameMsg?: string
  rule?: LineVO['rule']
  round?: number
  gameId?: string
  /** Name of the picture or clip on the server; none before it has been uploaded. */
  obj?: string
  /** s */
  voice_time?: number
  local?: string
  _fileObj?: string

  constructor(
    readonly ssn: dataChatSsn,
    vo: LineVO,
  ) {
    super(ssn.page)
    this.fmUserId = vo.fm
    this.type = vo.type
    this.time = vo.time
    this.seqId = vo.seqId
    this.disabled = vo.disabled ? 1 : 0
    // A line that was being sent when the app closed has failed.
    this.sendError = vo.sendError || vo.sending ? 1 : 0
    this.sending = 0
    this.sendTime = vo.sendTime ?? 0
    Object.assign(this, fieldsOf(vo.type, vo))
    if (vo.type === 'game' || vo.type === 'gift') this.bidChip ??= 0
  }

  /** The record to store. */
  getLineVO(): LineVO {
    const { fmUserId: fm, type, time, seqId, disabled, sending, sendTime, sendError } = this
    return { time, fm, type, seqId, disabled, sending, sendTime, sendError, ...fieldsOf(type, this) }
  }
  /** Rewrites the line's entry in the store. */
  save() {
    this.ssn.saveChat(this)
  }
  setDisable(disabled: 0 | 1) {
    this.disabled = disabled
  }

  /** Marks the line as being sent. */
  start(now: number) {
    this.sending = 1
    this.sendError = 0
    this.sendTime = now
    this.changed()
  }
  /** Sending has ended, with or without an error. */
  end(sendError: 0 | 1) {
    this.sending = 0
    this.sendError = sendError
    this.changed()
  }
  /** Called when the server's log has the line: it was sent, even if the reply was lost. */
  attachVO({ time, obj }: LineVO) {
    this.time = time
    this.sendTime = 0
    // The file may have been uploaded several times: the log names the copy that the line was sent with.
    if (obj) this.obj = obj
    this.end(0)
  }
  /** Stores the line and notifies its views. */
  changed() {
    this.save()
    this.notifyHubedView('Line', 'Update', this)
  }
}
