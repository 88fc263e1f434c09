import { match } from '#protocol/match.ts'
import type { RequestOf } from '#protocol/message.ts'
import type { Answer, MsgVO } from '../../nt/messages.ts'
import { tcpDataLink } from '../../nt/nt_tcplink.ts'
import type { AppData } from '../../ui/app/data.ts'
import { dataViewHub } from '../hub/data_viewhub.ts'

type Messages = typeof match
export type MatchReply<N extends keyof Messages> = Answer<Messages[N]>

const ST_NONE = 0
const ST_CONNECT = 1
export const ST_ASK = 2
export const ST_DONE = 3
/** Seconds */
const TIMEOUT = 10
/** Requests that are sent before whatever waits in the link's queue. */
const URGENT: readonly (keyof Messages)[] = ['Login', 'Scan', 'StartMatch', 'GiveUpChip']

/** A link of its own to the match server. It never reconnects by itself. */
export abstract class MatchClient<Topics extends object> extends dataViewHub<Topics> {
  readonly matchSvr: string
  matchLink: tcpDataLink<Messages> | null = null
  state = ST_NONE

  constructor(
    readonly data: AppData,
    readonly ixoCodeName: 'Pool' = 'Pool',
  ) {
    super(data.page)
    this.matchSvr = data.ixos[ixoCodeName].matchSvr
  }
  protected abstract connected(): void
  protected abstract failedToConnect(): void

  protected connect() {
    this.matchLink ??= new tcpDataLink(this.data.appEnv, 'MatchLine', this.matchSvr, match)
    this.matchLink.setMsgHandler(this)
    this.state = ST_CONNECT
    this.matchLink.connect()
  }
  OnNtEvent(event: 1 | -1) {
    if (this.state !== ST_CONNECT) return
    if (event === 1) this.connected()
    else this.failedToConnect()
  }
  /** The match server pushes nothing. */
  OnNTMsg() {}
  uiClose() {
    this.matchLink?.disconnect()
    this.matchLink = null
  }

  /** Sends a request. `done` is called once, with null when there is no connection or no reply. */
  protected ask<N extends keyof Messages>(
    msg: N,
    fields: RequestOf<Messages[N]>,
    done: (reply: MatchReply<N> | null, hasTimedOut?: boolean) => void,
  ) {
    const { matchLink: link, data } = this
    if (!link) {
      data.appEnv.form.setFrameout(0, () => done(null), this)
      return
    }
    const vo: MsgVO<Messages, N> = { msg, userId: data.main.userId ?? '', ...fields }
    const answered = (_: string, reply: MatchReply<N> | 'OfflineChk' | undefined) =>
      done(typeof reply === 'object' ? reply : null, reply === 'OfflineChk')
    if (URGENT.includes(msg)) link.sendReq1st(vo, answered, this, TIMEOUT, 1)
    else link.sendReq(vo, answered, this, TIMEOUT)
  }
}
