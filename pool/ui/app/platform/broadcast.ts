import type { Callback, Tqz } from '#host/types.ts'

/** Live broadcast of the screen; missing on platforms without it. */
interface ReplayBroadcast {
  isOnLive?: 0 | 1
  request(): void
  start(options: { camera: readonly number[]; mute: 0 | 1 }): void
  stop(): void
  onRequestDone?(status: 0 | 1): void
  onBroadcastError?(code: number): void
}
declare module '#host/services/types.ts' {
  interface Tqz {
    readonly ReplayBroadcast?: ReplayBroadcast
  }
}

type StopCallback = Callback<object, ['Stop', null]>

/** Starts and stops the broadcast, and tells whoever started it when it has ended, for whatever reason. */
export class Broadcast {
  #onStop: (() => unknown) | null = null

  constructor(readonly tqz: Tqz) {}

  /** Returns 1 when a broadcast was requested, 0 when there is no such service, and nothing while one is running. */
  start(func: StopCallback, obj: object): 0 | 1 | undefined {
    const service = this.tqz.ReplayBroadcast
    if (!service) return 0
    if (service.isOnLive) return undefined
    this.#onStop = () => func.call(obj, 'Stop', null)
    service.isOnLive = 1
    service.onBroadcastError = () => this.#ended(service)
    service.onRequestDone = status => {
      if (status) service.start({ camera: [0, 0, 100, 100], mute: 0 })
      else this.#ended(service)
    }
    service.request()
    return 1
  }
  stop() {
    const service = this.tqz.ReplayBroadcast
    if (!service) return
    service.stop()
    this.#ended(service)
  }
  #ended(service: ReplayBroadcast) {
    service.isOnLive = 0
    this.#onStop?.()
  }
}
