import { isOwnServer, resolveAddress } from './addresses.ts'
import type { Store, StoredFile } from './store.ts'

/** Folder of the package. The build adds a content hash to its name. */
export const PACKAGE = `/pool${import.meta.env.ART}/`

/** Turns the game's addresses into URLs that the browser can fetch. */
export class Urls {
  #store: Store
  #server: string
  /** The local file that stands for an address, else the address. */
  localOf: (address: string) => string = address => address
  #made = new Map<string, { file: StoredFile; url: string }>()

  /** `server` is the property of that name. */
  constructor(store: Store, server: string) {
    this.#store = store
    this.#server = server
  }

  /** URL of an address; null for one that cannot be fetched. */
  of(address: string): string | null {
    const place = resolveAddress(this.localOf(address), url => isOwnServer(url, this.#server))
    if (place?.kind === 'package') return PACKAGE + encodeURI(place.path)
    if (place?.kind === 'web') return place.url
    return place?.kind === 'device' ? this.#ofFile(place.name) : null
  }

  #ofFile(name: string) {
    const file = this.#store.files.get(name)
    const made = this.#made.get(name)
    if (made && made.file.bytes === file?.bytes) return made.url
    if (made) URL.revokeObjectURL(made.url)
    this.#made.delete(name)
    if (!file) return null
    const url = URL.createObjectURL(new Blob([file.bytes], { type: file.type }))
    this.#made.set(name, { file, url })
    return url
  }
}
