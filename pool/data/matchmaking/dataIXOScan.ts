/*
 * Leads a player from connecting to the match server to a found game, one request per step.
 * `NT_StartScan` connects and logs in, `NT_StartSeek` enters a room, and the caller then repeats
 * `NT_SeekGame` for as long as it gets "Wait", since nothing here polls by itself. Outcomes reach
 * the callbacks as a result name with its data; "NTError" has none, as no reply came.
 */
import type { Callback } from '#host/types.ts'
import type { match } from '#protocol/match.ts'
import type { Position } from '#protocol/records.ts'
import type { Success } from '../../nt/messages.ts'
import type { Events } from '../hub/data_viewhub.ts'
import { MatchClient, type MatchReply, ST_ASK, ST_DONE } from './matchClient.ts'

export type Scan = Success<(typeof match)['Scan']>['scan']
export type FoundGame = NonNullable<Success<(typeof match)['SeekGame']>['game']>
type Coded = { code: number }
export type ScanOutcome = ['Done', { scan: Scan }] | ['Error', Coded] | ['NTError']
export type SeekStart = ['Done' | 'GiftChips' | 'NoChips' | 'Error', Coded] | ['NTError']
export type SeekOutcome = ['Done', { game: FoundGame }] | ['MatchError', Coded] | ['Wait'] | ['NTError']
type PickOutcome = ['Done' | 'Gone' | 'Error', Coded] | ['NTError']

/** A distance limit of this many metres or more counts as none. */
const NO_LIMIT = 1_000_000
/**
 * Comes from the server when a picked player has gone, and is also filled in here when a poll
 * times out.
 */
const NOBODY_THERE = -6
/**
 * Codes that are missing here count as "Error".
 */
const START_RESULTS: Partial<Record<number, 'Done' | 'GiftChips' | 'NoChips'>> = {
  0: 'Done',
  2: 'GiftChips',
  [-3]: 'NoChips',
}

/** Finds the opponent of one live match: logs in, sees who is there, and asks for a game until there is one. */
export class dataIXOScan extends MatchClient<{ Match: Events<'NTError' | 'GiveUpError', dataIXOScan> }> {
  /** [longitude, latitude] */
  userPos: Position | null = null
  /**
   * The room, chips and AR flag are set by `NT_StartSeek` and sent again with each poll, so that
   * call must come first.
   */
  seekRoom = ''
  seekChip = 0
  seekAR: 0 | 1 = 0
  /** Number of polls since the search began. */
  seekCount = 0
  /**
   * Keeps the caller's callback until the login is answered or the connection fails.
   */
  #onLogin: (...outcome: ScanOutcome) => void = () => {}

  NT_StartScan<T extends object>(position: Position | null, func: Callback<T, ScanOutcome>, obj: T) {
    this.userPos = position
    this.#onLogin = (...outcome) => func.apply(obj, outcome)
    this.connect()
  }
  protected connected() {
    const { userId, userToken: token } = this.data.main
    const fields = { userId: userId ?? '', token, geoPos: this.userPos ?? undefined }
    // Leaving the connecting state makes `OnNtEvent` ignore later link events; from here on a
    // failure shows as a null reply.
    this.state = ST_ASK
    this.ask('Login', fields, reply => this.#onLogin(...this.#scanned(reply)))
  }
  protected failedToConnect() {
    this.#onLogin('NTError')
    this.notifyHubedView('Match', 'NTError', this)
  }
  /**
   * Needs the link that `NT_StartScan` opened. Without one the callback gets "NTError", though not
   * within this call.
   */
  NT_Scan<T extends object>(func: Callback<T, ScanOutcome>, obj: T) {
    this.state = ST_ASK
    this.ask('Scan', {}, reply => func.apply(obj, this.#scanned(reply)))
  }
  #scanned(reply: MatchReply<'Scan'> | null): ScanOutcome {
    if (!reply) return ['NTError']
    if (reply.code === 0) return ['Done', reply]
    // A refusal ends the connection but keeps the link object, which `connect` would use again;
    // `uiClose` lets go of it.
    this.matchLink?.disconnect()
    return ['Error', reply]
  }

  /** Begins the search. "GiftChips" offers support chips: another call takes them, `giveUpChip` declines them. */
  NT_StartSeek<T extends object>(
    room: string,
    chip: number,
    func: Callback<T, SeekStart>,
    obj: T,
    AR?: 0 | 1,
  ) {
    this.seekRoom = room
    this.seekChip = chip
    this.seekAR = AR ? 1 : 0
    this.seekCount = 0
    this.ask('StartSeek', { chip, room, isAR: this.seekAR }, reply =>
      func.apply(obj, reply ? [START_RESULTS[reply.code] ?? 'Error', reply] : ['NTError']),
    )
  }
  NT_SeekGame<T extends object>(metres: number, func: Callback<T, SeekOutcome>, obj: T) {
    const { seekChip: chip, seekRoom: room, seekAR: isAR } = this
    // -1 stands for no limit: 1,000,000 metres becomes -1, while 500 stays 500.
    const maxDis = metres >= NO_LIMIT ? -1 : metres
    // The count goes up after it is read, so the first poll sends 0 and the second 1, whatever the
    // answers are.
    this.ask('SeekGame', { chip, room, maxDis, isAR, count: this.seekCount++ }, (reply, hasTimedOut) => {
      // A timeout means that no opponent was found, and gives "MatchError" with -6; other missing
      // replies are "NTError".
      if (!reply) func.apply(obj, hasTimedOut ? ['MatchError', { code: NOBODY_THERE }] : ['NTError'])
      else if (reply.code === 0 && reply.game) func.call(obj, 'Done', { game: reply.game })
      else func.apply(obj, reply.code === 1 ? ['Wait'] : ['MatchError', reply])
    })
  }
  /** Uncalled. */
  NT_PickPlayer<T extends object>(oppId: string, func: Callback<T, PickOutcome>, obj: T) {
    this.ask('PickPlayer', { oppId }, reply => {
      if (!reply) func.call(obj, 'NTError')
      else func.call(obj, reply.code === 0 ? 'Done' : reply.code === NOBODY_THERE ? 'Gone' : 'Error', reply)
    })
  }
  giveUpChip<T extends object>(func: Callback<T, [result: 'GiveUpDone' | 'GiveUpError']>, obj: T) {
    // Read before the request, because the link may have changed by the time the answer comes.
    const failure = this.matchLink ? 'GiveUpError' : 'NTError'
    this.ask('GiveUpChip', {}, reply => {
      // Even a refusal closes the connection. Without a reply the topic is told as well as the
      // callback.
      if (reply) this.matchLink?.disconnect()
      else this.notifyHubedView('Match', failure, this)
      if (reply?.code === 0) this.state = ST_DONE
      func.call(obj, reply?.code === 0 ? 'GiveUpDone' : 'GiveUpError')
    })
  }
  /** Calls back only when the server has agreed. */
  NT_CancelSeek<T extends object>(func: Callback<T>, obj: T) {
    // A refusal, a timeout and a missing link all leave the caller without a call. The link stays
    // open even after consent.
    this.ask('CancelSeek', {}, reply => reply?.code === 0 && func.call(obj))
  }
}
