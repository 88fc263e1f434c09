/** What one client may take of the server. Daily limits stand with the requests that they hold for. */

import { MINUTE, SECOND } from './time.ts'

export const LINK = {
  /** Messages a second, and how many may come at once: a game that is opened sends some dozens. */
  rate: 200,
  burst: 2000,
  /** Bytes of a message before the login; a login has some hundred. */
  anonymousMessage: 16 * 1024,
  /** Fragments of a message. Browsers send 512 KB in 16 at most, and each one takes memory beside its bytes. */
  fragments: 64,
  /** With so many bytes waiting to be handled no more are read. */
  queued: 256 * 1024,
  /** With so many bytes that the client has not fetched, nothing more is handled for him; with the second he is cut off. */
  unsent: 256 * 1024,
  maxUnsent: 4 << 20,
  /** A link that was closed is cut when the client has not answered that, ms. */
  closing: 3 * SECOND,
}

/** Who fetches nothing of an answer for so long is cut off, so that he keeps no file open; ms. */
export const MAX_IDLE = MINUTE

export const UPLOAD = {
  /** Files of a player. */
  perDay: 200,
  /** From its first byte until it is stored, ms. */
  time: MINUTE,
  /** Bytes; those of a clip are enough for the longest time on one channel. */
  picture: 15_000_000,
  clip: 12_000_000,
  clipSeconds: 125,
  /** With fewer bytes free on the disk nothing is taken, so that the database can be written. */
  freeDisk: 1_000_000_000,
}

/** Of the process that decodes a picture. Small files can be made that take hours, or all memory. */
export const DECODING = {
  /** The page scales larger pictures down before it sends them. */
  pixels: 16_777_216,
  /** ms */
  time: 20 * SECOND,
  /** Bytes; the largest honest pictures take 230 MB. */
  memory: 300 << 20,
}

/** Password hashes that may wait for one address: as many as are done before their clients give up. */
export const MAX_HASHES_WAITING = 50
