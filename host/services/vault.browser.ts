import type { Database } from './disk.browser.ts'
import { fromJSON } from './json.ts'
import type { Change } from './store.ts'

/** Fields of the session's records that would log somebody in. */
const SECRETS = ['userToken', 'pswdMD5', 'secret']

/** Encrypts secrets on their way to the disk. */
export interface Vault {
  seal(change: Change): Promise<Change>
  unseal(change: Change): Promise<Change>
}

/**
 * The device's key is stored in the database as non-extractable. Pages served over plain HTTP have no Web Crypto;
 * there the records stay unencrypted.
 */
export async function openVault(db: Database): Promise<Vault> {
  const { subtle } = crypto
  if (!subtle) return { seal: async change => change, unseal: async change => change }
  let key = await db.get('keys', 'device')
  if (!key) {
    key = await subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
    await db.put('keys', key, 'device')
  }
  const deviceKey = key

  const encrypt = async (text: unknown) => {
    if (typeof text !== 'string' || !text) return text
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const bytes = await subtle.encrypt({ name: 'AES-GCM', iv }, deviceKey, new TextEncoder().encode(text))
    return { sealed: [hex(iv), hex(new Uint8Array(bytes))] }
  }
  const decrypt = async (value: unknown) => {
    const sealed = (value as { sealed?: [string, string] } | null)?.sealed
    if (!sealed) return value
    try {
      const [iv, bytes] = sealed.map(unhex) as [Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>]
      return new TextDecoder().decode(await subtle.decrypt({ name: 'AES-GCM', iv }, deviceKey, bytes))
    } catch {
      // The record was encrypted on another device, so it counts as absent.
      return undefined
    }
  }
  return {
    seal: change => eachSecret(change, encrypt),
    unseal: change => eachSecret(change, decrypt),
  }
}

async function eachSecret(change: Change, transform: (value: unknown) => Promise<unknown>): Promise<Change> {
  const { table, group, value } = change
  if (table !== 'records' || group !== 'QEV' || typeof value !== 'string') return change
  const fields = fromJSON<unknown[]>(value)
  if (!Array.isArray(fields)) return change
  for (const field of fields) {
    if (typeof field !== 'object' || field === null) continue
    const record = field as Record<string, unknown>
    for (const name of SECRETS) if (name in record) record[name] = await transform(record[name])
  }
  return { ...change, value: JSON.stringify(fields) }
}

const hex = (bytes: Uint8Array) => Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')
const unhex = (text: string) => Uint8Array.from(text.match(/../g) ?? [], pair => Number.parseInt(pair, 16))
