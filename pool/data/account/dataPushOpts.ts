/*
 * Keeps the player's push settings, exchanges them with the server and plays a sound for incoming
 * notifications. Reading and changing the settings share one reply handler, which updates `opts`
 * before it tells the listeners of the topic "Opts".
 */
import type { AppData } from '../../ui/app/data.ts'
import { dataObject } from '../dataObject.ts'
import { dataViewHub, type Events } from '../hub/data_viewhub.ts'

/** Notifications that can be muted: 0 is on, 1 off. */
export type PushOption = 'Chat' | 'Invite' | 'Feed' | 'Like' | 'Sound' | 'Vibration'
export type PushOpts = Record<PushOption, number> & { RestTime: string }

interface PushOptsTopics {
  Opts: Events<'GetOpts' | 'SetDone' | 'CantOpts' | 'NTError', dataPushOpts>
}

/** The player's settings for push notifications. */
export class dataPushOpts extends dataViewHub<PushOptsTopics> {
  /**
   * Until the server has replied, everything counts as switched on.
   */
  opts: PushOpts = { Chat: 0, Invite: 0, Feed: 0, Like: 0, Sound: 0, Vibration: 0, RestTime: '' }

  constructor(readonly data: AppData) {
    super(data.page)
    data.appEnv.loadAudio('PushMsg', 'audio/pushmsg.wav')
    // Where the platform has no PushService, nothing is traced and the settings can still be read
    // and changed.
    data.page.tqz.PushService?.startTrace(this.#onPush, this)
  }

  /** A push notification has arrived while the game is visible. */
  #onPush() {
    if (!this.opts.Sound) this.data.appEnv.playAudio('PushMsg')
  }

  getPushOpts() {
    this.data.main.ask('GetPushOpts', {}, 10, reply => this.#onReply('GetOpts', reply), this)
  }
  /** `opts` holds only what the player has changed. */
  setPushOpts(opts: Partial<PushOpts>) {
    this.data.main.ask('SetPushOpts', { opts }, 10, reply => this.#onReply('SetDone', reply), this)
  }
  #onReply(event: 'GetOpts' | 'SetDone', reply: { code: number; opts?: unknown } | null) {
    // Merges what the server returns, not what was asked for, into the same object; a reply
    // without `opts` changes nothing. After code 0 listeners get GetOpts or SetDone, after another
    // code CantOpts, and after no reply NTError.
    if (reply?.code === 0) Object.assign(this.opts, reply.opts)
    this.notifyHubedView('Opts', !reply ? 'NTError' : reply.code === 0 ? event : 'CantOpts', this)
  }
}

declare module '../../ui/app/data.ts' {
  interface AppData {
    pushOpts: dataPushOpts
  }
}
export const atStart = dataObject('pushOpts', {
  after: ['geo'],
  create: data => new dataPushOpts(data),
})
