import type { Callback, Handle } from '#host/types.ts'
import type { AppData } from '../../ui/app/data.ts'
import type { Events } from '../hub/data_viewhub.ts'
import { MatchClient, type MatchReply, ST_ASK, ST_DONE } from './matchClient.ts'

type Reply = MatchReply<'NextMatch'>
interface MatcherTopics {
  Match: Events<'MatchDone' | 'GiftChips' | 'NoChips' | 'MatchError', Reply> & {
    NTError: dataIXOMatch
    GiveUpDone: MatchReply<'GiveUpChip'>
    GiveUpError: MatchReply<'GiveUpChip'> | dataIXOMatch
  }
}
/** ms */
const POLL_EVERY = 2000

/** Asks for any opponent in a room, without a scan, and polls until there is a game. No screen uses it. */
export class dataIXOMatch extends MatchClient<MatcherTopics> {
  matchTimer: Handle | null = null

  constructor(
    data: AppData,
    ixoCodeName: 'Pool',
    readonly roomName: string,
  ) {
    super(data, ixoCodeName)
  }

  /** The fields that say who wants to play, and in which room. */
  get #entry() {
    const { userId, userToken: token } = this.data.main
    return { userId: userId ?? '', token, ixo: this.ixoCodeName, room: this.roomName }
  }
  /** Uncalled. */
  NT_StartMatch() {
    this.connect()
  }
  protected connected() {
    this.startMatch()
  }
  protected failedToConnect() {
    this.notifyHubedView('Match', 'NTError', this)
  }
  /** Asks for a match. Called again after "GiftChips", it takes the support chips. */
  startMatch() {
    this.state = ST_ASK
    this.ask('StartMatch', this.#entry, reply => {
      if (reply?.code === 1) this.notifyHubedView('Match', 'GiftChips', reply)
      else if (reply?.code === -3) this.#end('NoChips', reply)
      else this.#polled(reply)
    })
  }
  matchAgain() {
    if (this.matchLink) this.ask('NextMatch', {}, reply => this.#polled(reply))
  }
  #polled(reply: Reply | null) {
    if (!reply) this.notifyHubedView('Match', 'NTError', this)
    else if (reply.code !== 0) this.#end('MatchError', reply)
    else if (reply.gameSvr) this.#end('MatchDone', reply)
    else {
      this.#stopPolling()
      this.matchTimer = this.data.appEnv.form.setTimeout(POLL_EVERY, this.matchAgain, this)
    }
  }
  #end(event: 'MatchDone' | 'NoChips' | 'MatchError', reply: Reply) {
    this.uiClose()
    if (event === 'MatchDone') this.state = ST_DONE
    this.notifyHubedView('Match', event, reply)
  }
  #stopPolling() {
    this.data.appEnv.form.clearTimeout(this.matchTimer)
    this.matchTimer = null
  }

  /** Uncalled. */
  giveUpChip() {
    const hadLink = !!this.matchLink
    this.ask('GiveUpChip', this.#entry, reply => {
      if (!reply) return this.notifyHubedView('Match', hadLink ? 'GiveUpError' : 'NTError', this)
      this.uiClose()
      if (reply.code === 0) this.state = ST_DONE
      this.notifyHubedView('Match', reply.code === 0 ? 'GiveUpDone' : 'GiveUpError', reply)
    })
  }
  /** Does not call back when an opponent was found meanwhile: the topic then has "MatchDone". Uncalled. */
  NT_CancelMatch<T extends object>(func: Callback<T>, obj: T) {
    if (!this.matchLink) return
    this.#stopPolling()
    this.ask('CancelMatch', {}, reply => {
      if (reply?.code === 1 && reply.gameSvr) return this.#end('MatchDone', reply)
      if (reply?.code === 0) this.uiClose()
      if (reply?.code === 0 || reply?.code === 1) func.call(obj)
    })
  }
  override uiClose() {
    this.#stopPolling()
    super.uiClose()
  }
}
