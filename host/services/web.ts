import { isOwnServer, resolveAddress } from './addresses.ts'
import type { Base } from './base.ts'
import type { Files } from './files.ts'
import type { Callback, Download, HttpRequest } from './types.ts'

interface HttpResponse {
  /** HTTP status; 0 without an answer. */
  status: number
  bytes: Uint8Array<ArrayBuffer>
  type: string
}
/** Fetches a URL within `ms`. It never rejects: a failure gives status 0. */
export type Get = (
  url: string,
  headers: Readonly<Record<string, string>>,
  ms: number,
) => Promise<HttpResponse>

const TIMEOUT_MS = 15_000
const DOWNLOAD_TIMEOUT_MS = 60_000

/** Requests and downloads over HTTP. */
export class Web {
  /** Addresses that were loaded in this session, pictures of the interface among them. */
  readonly seen = new Set<string>()
  #loaded = new Map<string, HttpResponse>()
  /** Files that are still on their way into the device. */
  #saving = new Map<string, Promise<void>>()

  constructor(
    readonly base: Base,
    readonly files: Files,
    readonly get: Get,
  ) {}

  /** Sends a request, but only to the game's own servers. */
  httpGet<T extends object>(
    address: string,
    headers: Readonly<Record<string, string>> | null,
    func: Callback<T, [HttpRequest]>,
    obj: T,
  ): HttpRequest {
    const request = { status: 0, text: '' }
    const { calls, properties } = this.base
    const asked = isOwnServer(address, properties.Server)
      ? this.get(address, headers ?? {}, TIMEOUT_MS)
      : Promise.resolve(NO_RESPONSE)
    asked.then(({ status, bytes }) => {
      request.status = status
      request.text = new TextDecoder().decode(bytes)
      calls.later('the end of a request', func, obj, request)
    })
    return request
  }

  download<T extends object>(
    addresses: readonly string[],
    func: Callback<T, [number, string]>,
    obj: T,
  ): Download {
    let cancelled = false
    const run = async () => {
      for (const address of addresses) {
        const place = resolveAddress(address, url => isOwnServer(url, this.base.properties.Server))
        const response =
          place?.kind === 'web' ? await this.get(place.url, {}, DOWNLOAD_TIMEOUT_MS) : NO_RESPONSE
        if (cancelled) return
        const ok = response.status >= 200 && response.status < 300
        if (ok) this.#loaded.set(address, response)
        this.base.calls.post(() => {
          if (!cancelled) this.base.calls.run('the end of a download', func, obj, ok ? 0 : 1, address)
        })
      }
    }
    run()
    return {
      cancel: () => {
        cancelled = true
      },
    }
  }

  saveFileToTemp(address: string, name: string): 0 | 1 {
    const loaded = this.#loaded.get(address)
    if (loaded) this.files.keep(name, loaded.bytes, loaded.type)
    else if (this.seen.has(address)) this.#saving.set(name, this.#fetchInto(address, name))
    else return 0
    return 1
  }

  async #fetchInto(address: string, name: string) {
    const { status, bytes, type } = await this.get(address, {}, DOWNLOAD_TIMEOUT_MS)
    if (status === 200) this.files.keep(name, bytes, type)
  }

  /** A file of the device, once it is complete; null when it never came. */
  async complete(path: string) {
    await this.#saving.get(path.replace(/^temp:\/\//, ''))
    return this.files.find(path)
  }
}

const NO_RESPONSE: HttpResponse = { status: 0, bytes: new Uint8Array(), type: '' }
