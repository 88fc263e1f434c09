/** Limits on what one client may use. Daily limits are defined beside the requests that they are for. */

import { MINUTE, SECOND } from './time.ts'

export const LINK = {
  /** Messages a second, and how many may come at once. The game sends some dozens when it starts. */
  rate: 200,
  burst: 2000,
  /** Largest message before the login, bytes. A login takes a few hundred. */
  anonymousMessage: 16 * 1024,
  /**
   * Largest number of fragments in a message. Browsers send 512 KB in at most 16, and each fragment costs extra memory.
   */
  fragments: 64,
  /** Bytes in the queue of a link above which the server stops reading from it. */
  queued: 256 * 1024,
  /**
   * With this many bytes that the client has not read, his further messages wait. Above `maxUnsent` he is disconnected.
   */
  unsent: 256 * 1024,
  maxUnsent: 4 << 20,
  /** Time for the client to confirm the end of a link before the connection is cut, ms. */
  closing: 3 * SECOND,
}

/** A client who reads nothing of a response for this long is disconnected, so that he keeps no file open; ms. */
export const MAX_IDLE = MINUTE

export const UPLOAD = {
  /** Uploads a day for one player. */
  perDay: 200,
  /** Time from an upload's first byte until it is stored, ms. */
  time: MINUTE,
  /** Largest uploads, bytes. The longest clip could have 24 MB, but the game records at a lower sample rate. */
  picture: 15_000_000,
  clip: 12_000_000,
  clipSeconds: 125,
  /** Free bytes on the disk below which uploads are refused, so that the database can still be written. */
  freeDisk: 1_000_000_000,
}

/** Limits for the process that decodes a picture. A small file can be made to take hours, or all memory. */
export const DECODING = {
  /** The game scales larger pictures down before it uploads them. */
  pixels: 16_777_216,
  /** ms */
  time: 20 * SECOND,
  /** Bytes. The largest real pictures take 230 MB. */
  memory: 300 << 20,
}

/** Password hashes that may wait for one address: as many as are finished before their clients give up. */
export const MAX_HASHES_WAITING = 50
