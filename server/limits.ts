import { MINUTE, SECOND } from './time.ts'

/**
 * What one player, link or address may take, so that others have theirs. Sizes are in bytes, times in ms. Two more are
 * settings, since a school needs more: `guestsPerHour` and `connections`.
 */
export const limits = {
  link: {
    /** Messages a second, and how many may come at once: a game that is opened sends some dozens. */
    rate: 200,
    burst: 2000,
    /** A message before the login. A login has some hundred bytes. */
    anonymousMessage: 16 * 1024,
    /** Of a message. Browsers send 512 KB in 16 at most, and each one takes memory beside its bytes. */
    fragments: 64,
    /** With so much waiting to be handled no more is read. */
    queued: 256 * 1024,
    /** With so much that the client has not fetched, nothing more is handled for him; with the second he is cut off. */
    unsent: 256 * 1024,
    maxUnsent: 4 << 20,
    /** What a client has to answer the end of his link. */
    closing: 3 * SECOND,
  },

  /** Who fetches nothing of a file for so long is cut off, so that he does not keep it open. */
  idleDownload: MINUTE,
  /** Characters of one reply, which takes some ms to write; whoever needs more asks on after the last entry that he has got. */
  reply: 256 * 1024,
  /** A request that is done only once. None of the game is longer. */
  deduplicated: 64 * 1024,

  password: {
    /** Wrong ones for an account from one address, and from an address for any, until further ones are refused unchecked. */
    wrong: 5,
    wrongFromAddress: 100,
    window: 10 * MINUTE,
    /** Hashes that wait for one address: as many as are done before their clients give up. */
    waiting: 50,
  },
  /** Phone numbers an hour for which an address asks, so that nobody finds those of players by trying. */
  phoneNumbers: 1000,
  /** Codes by text message on a day: for a number, for it from one address, and for an address; and wrong answers to one. */
  codes: { number: 5, fromAddress: 3, address: 50, tries: 5 },

  upload: {
    /** Files of a player on a day. */
    perDay: 200,
    /** Between two of its blocks, and from the last one until it is stored. On a slow network a long clip takes minutes. */
    time: MINUTE,
    picture: 15_000_000,
    /** Enough for the longest time on one channel. */
    clip: 12_000_000,
    clipSeconds: 125,
    /** With less room on the disk nothing is taken, so that the database can be written. */
    freeDisk: 1_000_000_000,
  },
  /** Of the process that decodes a picture: small files can be made that take hours, or all memory. */
  decoding: {
    /** The page scales larger pictures down before it sends them. */
    pixels: 16_777_216,
    /** Of the processor: on a busy machine it takes longer by the clock. */
    cpuTime: 20 * SECOND,
    /** The largest honest pictures take 230 MB. */
    memory: 300 << 20,
  },
  /** Stored on a day: uploads, rounds of matches and chat lines. What else there is has limits of its own. */
  storage: {
    player: 100_000_000,
    address: 1_000_000_000,
    /** How much of it may be taken by uploads, and before a match begins, so that those who play can end theirs. */
    share: { upload: 0.9, other: 0.95 },
  },

  match: {
    /** States and moves as JSON. */
    size: { live: 4 << 20, turn: 12 << 20, contest: 4 << 20 },
    /** Several times a very long game: a snooker frame may take 200 slow strokes. */
    rounds: 2000,
    /** Moves of one round, and how far one may come before those that are missing: each is filled, and told to everybody. */
    moves: 1000,
    gap: 20,
    /** Players and watchers while it runs: each move goes to all of them. */
    links: 100,
  },
  /** Live matches that a player may be in: the one that he plays, and others that he has left and that end soon. */
  liveMatches: 3,
  /**
   * Who leaves other players' matches at their start finds only bots for a while, and in the end his address too: a match that
   * the other one has entered counts for three.
   */
  leavings: { window: 5 * MINUTE, player: 3, address: 30 },
  /** Older links that a player keeps when he opens another one of the same role: in matches, and of two that he wants. */
  olderLinks: { rooms: 60, second: 3 },
  /** Invitations that wait, those of a day, games by turns, and finished games that are listed. */
  lobby: { invites: 20, invitesADay: 200, turnGames: 50, overGames: 30, listed: 1000 },
  /** That a player can get from others in a day, by bids and gifts: new accounts cost nothing. */
  gemsFromPlayers: 100,
  giftsADay: 10,
  story: { stages: 1000, stories: 60 },

  chat: {
    /** Characters. */
    text: 2000,
    greeting: 100,
    topic: 60,
    members: 50,
    /** On a day. */
    newGroups: 20,
    lines: 1500,
    bytes: 300_000,
    greetings: 3,
    strangers: 20,
  },
  /** What the hourly clean-up leaves of a chat log. */
  chatLog: { lines: 2000, size: 512 * 1024 },

  /** On a day. */
  notes: { notes: 50, comments: 300, lauds: 1000 },
  /** Of a note, and with those of players whom its author has blocked: he has to be shown the others quickly. */
  comments: { shown: 1000, all: 5000 },
  /** Likes of a note that are shown and counted: to count more would take long. */
  lauds: 10_000,

  relations: { likes: 1000, fans: 10_000, blocked: 500, logged: 500 },
  /** Players around a point that can be paged through. */
  near: 500,
  /** Pushes in a minute from one player to another, for what he can do again and again. */
  pushes: 20,
}
