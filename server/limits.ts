import { MINUTE, SECOND } from './time.ts'

/**
 * Limits on what one player, link or address may use. Sizes are in bytes, times in ms. Two more limits are settings,
 * since a school needs higher ones: `guestsPerHour` and `connections`.
 */
export const limits = {
  link: {
    /** Messages a second, and how many may come at once. The game sends some dozens when it starts. */
    rate: 200,
    burst: 2000,
    /** Largest message before the login. A login takes a few hundred bytes. */
    anonymousMessage: 16 * 1024,
    /** Largest number of fields in a message, far above that of a long round. Small ones take long to read. */
    fields: 25_000,
    /**
     * Largest number of fragments in a message. Browsers send 256 KB in at most 16, and each one costs extra memory.
     */
    fragments: 64,
    /** Size of all waiting messages above which the server stops reading from the link. */
    queued: 256 * 1024,
    /** Size of the data that the client has not read yet, above which his further messages wait. */
    unsent: 256 * 1024,
    /** Size of the unread data above which the client is disconnected. */
    maxUnsent: 4 << 20,
    /** Time for the client to confirm the end of a link before the connection is cut. */
    closing: 3 * SECOND,
  },

  /** A client who reads nothing of a download for this long is disconnected, so that he does not keep the file open. */
  idleDownload: MINUTE,
  /** Longest list in a reply, characters. Writing it takes some ms. For more, clients ask again from the last entry. */
  reply: 256 * 1024,
  /** Longest request of a kind that is carried out only once, characters. Real ones are never longer. */
  deduplicated: 64 * 1024,

  password: {
    /** Wrong passwords for one account from one address within `window`. After them, none is checked for a while. */
    wrong: 5,
    /** Wrong passwords for all accounts from one address within `window`. */
    wrongFromAddress: 100,
    window: 10 * MINUTE,
    /** Password hashes that may wait for one address: as many as are finished before their clients give up. */
    waiting: 50,
  },
  /** Phone numbers that an address may look up in an hour, so that nobody finds players' numbers by trying. */
  phoneNumbers: 1000,
  /**
   * Codes by text message a day: for one phone number, for one number from one address, and from one address in all.
   * `tries` is the number of wrong answers to a code.
   */
  codes: { number: 5, fromAddress: 3, address: 50, tries: 5 },

  upload: {
    /** Uploads a day for one player. */
    perDay: 200,
    /**
     * Longest time between two blocks of an upload, and from its last block until it is stored. On a slow network a long
     * clip takes minutes.
     */
    time: MINUTE,
    picture: 15_000_000,
    /** Largest sound clip: the longest one with a single channel. */
    clip: 12_000_000,
    clipSeconds: 125,
    /** Free space on the disk below which uploads are refused, so that the database can still be written. */
    freeDisk: 1_000_000_000,
  },
  /** Limits for the process that decodes a picture. A small file can be made to take hours, or all memory. */
  decoding: {
    /** The game scales larger pictures down before it uploads them. */
    pixels: 16_777_216,
    /** Limit on the CPU time. On a busy machine, the same work takes longer by the clock. */
    cpuTime: 20 * SECOND,
    /** The largest real pictures take 230 MB. */
    memory: 300 << 20,
  },
  /** Bytes a day that may be stored for uploads, rounds of matches and chat lines. Other data has limits of its own. */
  storage: {
    player: 100_000_000,
    address: 1_000_000_000,
    /**
     * Share of the daily bytes for uploads, and for chat lines and new matches. The rest is for ending running matches.
     */
    share: { upload: 0.9, other: 0.95 },
  },

  match: {
    /** Largest size of all states and moves of a match, as JSON. Each player has his share of it. */
    size: { live: 4 << 20, turn: 12 << 20, contest: 4 << 20 },
    /** Largest number of rounds, far above that of a long match: a snooker frame may take 200 slow strokes. */
    rounds: 2000,
    /** Largest number of moves in a round. */
    moves: 1000,
    /**
     * How far a move may be ahead of the first missing one. Gaps are filled and sent to everybody, so they stay small.
     */
    gap: 20,
    /** Largest number of players and spectators in a running match. Each move goes to all of them. */
    links: 100,
  },
  /** Live matches that a player may be in: the one that he plays, and others that he has left and that end soon. */
  liveMatches: 3,
  /**
   * How often a player, and all players at one address, may leave matches right after they were made. Above that, they
   * find only bots for a while. A match counts as three if the opponent was in its room already.
   */
  leavings: { window: 5 * MINUTE, player: 3, address: 30 },
  /** Links of the same role that a player keeps when he opens another: in match rooms, and if he wants a second one. */
  olderLinks: { rooms: 60, second: 3 },
  lobby: {
    /** Open invitations that a player may have sent, and received. He receives more only with a bid. */
    invites: 20,
    /** Received invitations that are listed, with those that came with a bid. */
    listed: 1000,
    invitesADay: 200,
    /** Running turn-based games of a player. */
    turnGames: 50,
    /** Finished games that are listed. */
    overGames: 30,
  },
  /** Gems that a player can get from others in a day. Otherwise one could collect the gems of many new accounts. */
  gemsFromPlayers: 100,
  giftsADay: 10,
  story: { stages: 1000, stories: 60 },

  chat: {
    /** Longest texts, characters. A greeting is a line to a stranger, a topic the name of a group. */
    text: 2000,
    greeting: 100,
    topic: 60,
    /** Largest number of members in a group. */
    members: 50,
    /** What a player may write in a day: new groups, lines, and bytes of their texts. */
    newGroups: 20,
    lines: 1500,
    bytes: 300_000,
    /** Greetings a day to one stranger, and number of strangers who get any. */
    greetings: 3,
    strangers: 20,
  },
  /** Largest chat log after the hourly clean-up: lines, and bytes of all lines. */
  chatLog: { lines: 2000, size: 512 * 1024 },

  /** Notes, comments and likes that a player may write in a day. */
  notes: { notes: 50, comments: 300, lauds: 1000 },
  /**
   * Largest number of comments on a note: `shown` without those of players whom the author has blocked, `all` with them.
   * They are skipped each time he reads the rest, which must not take long.
   */
  comments: { shown: 1000, all: 5000 },
  /** Largest number of likes that is shown and counted for a note. Counting more would take long. */
  lauds: 10_000,

  /**
   * Players whom one player can like, be liked by and block, his changes of these lists in a day, and entries in his log
   * of all changes.
   */
  relations: { likes: 1000, fans: 10_000, blocked: 500, changesADay: 500, logged: 500 },
  /** Largest number of nearby players that can be listed, over all pages. */
  near: 500,
  /** Pushes a minute from one player to another, for actions that he can repeat as often as he likes. */
  pushes: 20,
}
