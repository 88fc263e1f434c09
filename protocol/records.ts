import {
  type Check,
  CheckError,
  type Checked,
  choice,
  code,
  decimal,
  either,
  integer,
  isJsonSafe,
  list,
  number,
  object,
  opaque,
  optional,
  orElse,
  passthrough,
  table,
  text,
} from './check.ts'
import { flag, ixo, time, userId } from './message.ts'

/** [latitude, longitude] in degrees; the match server has them the other way round. */
export const position: Check<[number, number]> = (value, field) => {
  if (!Array.isArray(value) || value.length !== 2)
    throw new CheckError(field, 'latitude and longitude are wanted')
  return [decimal(-90, 90)(value[0], `${field}[0]`), decimal(-180, 180)(value[1], `${field}[1]`)]
}
export type Position = [number, number]

export const gameId = code(/^[A-Za-z0-9]{16}$/, 'the id of a match')
/** Name of a stored picture or clip: its kind, "/", 20 letters and digits. */
export const fileName = code(/^(avt|wal|cht|nte|wav)\/[A-Za-z0-9]{20}$/, 'the name of an uploaded file')

const userFields = {
  userId,
  userName: text(40),
  photo: text(100),
  gender: text(1),
  birthday: text(10),
  intro: text(20),
  activeTime: time,
  infoTime: time,
}

/** What is known of any player. */
export const userShape = {
  ...userFields,
  loc: text(5),
  distance: optional(position),
  quorl: number,
  quickHiScore: number,
  tabDecal: text(20),
  phoneId: optional(text(40)),
  facebookId: optional(text(40)),
}
export const userRecord = object(userShape)
export type UserRecord = Checked<typeof userRecord>

/** A place of the photo album, 1 to 23, and the picture in it. */
export const albumPhoto = object({ id: integer(1, 23), url: fileName })
export type AlbumPhoto = Checked<typeof albumPhoto>

const medals = table(/^\w{1,40}$/, object({ codeName: text(40), num: number }), 100)
export type Medals = Checked<typeof medals>

export const profileShape = {
  ...userFields,
  albumPhotos: list(albumPhoto, 23),
  hobby: text(20),
  curResidence: text(20),
  school: text(100),
  company: text(100),
  occupation: text(100),
  birthplace: text(100),
  playPlace: text(100),
  maritalStatus: text(100),
  medals,
  newMarks: optional(list(text(20), 100)),
}
const profile = object(profileShape)
export type Profile = Checked<typeof profile>

/** What an invitation asks for: the kind of game, the aiming aid and the module that shows it. */
export const inviteRule = object({
  mode: choice('8Ball', '9Ball', 'Snk'),
  aimAid: choice(0, 2),
  uiIXO: ixo,
})
export type InviteRule = Checked<typeof inviteRule>

const rule = object({
  mode: text(20),
  aimAid: number,
  uiIXO: ixo,
  freeMaster: number,
  roundNum: optional(number),
  roundSeed: optional(number),
})
export type Rule = Checked<typeof rule>

/** A running game in the lobby's list. */
export const session = object({
  gameId,
  ixo,
  time,
  round: number,
  curUser: userId,
  opponent: userId,
  mode: text(20),
  rule,
  /** Only of a live match. */
  stake: optional(number),
})
export type Session = Checked<typeof session>

export const overGame = object({
  gameId,
  ixo,
  time,
  round: number,
  winner: text(64),
  opponent: userId,
  mode: text(20),
})
export type OverGame = Checked<typeof overGame>

const invitation = object({
  frm: userId,
  to: userId,
  ixo,
  time,
  mode: text(20),
  rule: inviteRule,
  bidChip: number,
})
export type Invitation = Checked<typeof invitation>

export const invitations = {
  bdyInvite: list(invitation, 1000),
  acstInvite: list(invitation, 1000),
  outInvite: list(invitation, 1000),
}

/** An online match as both its players and watchers get it, always complete. */
export const matchShape = {
  gameId,
  gameSvr: text(300),
  users: list(userId, 2, 1),
  fastGame: flag,
  dpaGame: optional(choice(1)),
  dpaGameTag: optional(text(20)),
  rule,
  chip: number,
  curChipNum: number,
  curGemNum: number,
  useMasterNum: list(number, 2, 1),
  useMasterRound: list(number, 2, 1),
  onlineFlag: list(flag, 2, 1),
  bot: flag,
  dizzyBot: flag,
  isAR: flag,
  round: number,
  lastAckRound: number,
  endTime: time,
  winner: text(64),
  /** In a running live match: how long the player who asks may still stay idle, ms. */
  timeLeft: optional(number),
}
const matchRecord = object(matchShape)
export type MatchRecord = Checked<typeof matchRecord>

const numbers = (count: number) => list(number, count, count)
const pocket = integer(0, 5)
const noFields = {}

/** The moves of a round and the fields that each has beside the common ones. The computer sends fewer. */
const moveFields = {
  cueAim: { angZ: number, angY: number, dist: number, cuePos: optional(numbers(3)) },
  cuePos: { pos: numbers(3), pickUp: optional(number), placeEnd: optional(number) },
  cuePosDone: { pos: numbers(3) },
  aimMode: { mode: choice('Std', 'Master', 'Jump') },
  hitPosBegin: noFields,
  hitPos: { pos: numbers(2) },
  hitPosEnd: { pos: numbers(2) },
  hitPowBegin: { pow: optional(number) },
  hitPow: { pow: number },
  hitPowEnd: { pow: optional(number) },
  shootCue: {
    speed: numbers(3),
    trq: numbers(3),
    cuePos: optional(numbers(3)),
    gostVO: optional(opaque(2000)),
  },
  giveUpTurn: noFields,
  chooseHole: { hole: pocket },
  chooseHoleDone: { hole: pocket },
  /** Stands for a move that was lost; to be skipped. */
  none: noFields,
}
type MoveName = keyof typeof moveFields

const moveHead = {
  type: optional(choice('key', 'fx')),
  /** ms since the round began. */
  time: number,
  _gem: optional(number),
  showFX: optional(number),
}
const moveChecks = Object.fromEntries(
  Object.entries(moveFields).map(([op, fields]) => [op, object({ ...moveHead, ...fields })]),
)

export interface Move {
  op: MoveName
  type?: 'key' | 'fx'
  time: number
  _gem?: number
  showFX?: number
  moveId?: number
  [field: string]: unknown
}

/** A move keeps all its fields: clients compare what they get with what they sent. */
export const move: Check<Move> = (value, field) => {
  const op = (value as { op?: unknown } | null | undefined)?.op
  if (typeof op !== 'string' || !Object.hasOwn(moveChecks, op))
    throw new CheckError(`${field}.op`, 'no such move')
  moveChecks[op](value, field)
  if (!isJsonSafe(value)) throw new CheckError(field, 'finite numbers are wanted')
  return value as Move
}

/** A round of a match. What the table looks like is in `initState`, which only the rule logic reads. */
export const roundEntry = passthrough(
  object({
    round: number,
    user: userId,
    initState: opaque(64 * 1024),
    isSynced: orElse(flag, 0),
    moves: optional(list(move, 2000)),
    curMoves: optional(list(move, 2000)),
  }),
)
export type RoundEntry = Checked<typeof roundEntry>

/** A player's place in a contest. */
export const rankEntry = object({ userId, score: number, gameId, loc: text(5) })
export type RankEntry = Checked<typeof rankEntry>

const chatHead = {
  time,
  fm: text(64),
  to: either(userId, list(userId, 50)),
  ssnId: optional(text(64)),
  topic: optional(text(60)),
  seqId: optional(text(64)),
  isNew: optional(flag),
}

/** An entry of a chat log. */
export const chatEntry = object({
  ...chatHead,
  type: choice('text', 'photo', 'voice', 'game', 'gift'),
  text: optional(text(2000)),
  obj: optional(fileName),
  voice_time: optional(number),
  ixo: optional(ixo),
  bidChip: optional(number),
  gameMsg: optional(text(20)),
  rule: optional(passthrough(object({ mode: text(20) }))),
  round: optional(number),
  gameId: optional(gameId),
})
export type ChatEntry = Checked<typeof chatEntry>

const reward = object({
  type: choice('gem', 'chip', 'quorl'),
  num: number,
  code: optional(text(40)),
  ex: optional(number),
})
export type Reward = Checked<typeof reward>

export const gift = object({
  _id: text(40),
  /** 0 from the system, 1 from a player, 7 the daily sign-in. */
  type: choice(0, 1, 7),
  title: text(40),
  userId: either(userId, choice(0)),
  userName: text(40),
  headUrl: text(100),
  endtime: time,
  flag: number,
  rewards: list(reward, 20),
  infoEx: optional(opaque(1000)),
})
export type Gift = Checked<typeof gift>

export const note = object({
  _id: text(40),
  type: choice('note', 'game'),
  userId,
  time,
  text: text(500),
  pic: optional(list(fileName, 9)),
  geoPos: optional(position),
  cmnt: number,
  laudnum: number,
  ixo: optional(ixo),
  mode: optional(text(20)),
  gameId: optional(gameId),
  round: optional(number),
  users: optional(list(userId, 2, 1)),
})
export type Note = Checked<typeof note>

export const comment = object({ id: text(40), userId, text: text(200), to: optional(userId), time })
export type Comment = Checked<typeof comment>

export const bulletin = object({
  id: text(40),
  title: text(100),
  titleColor: text(20),
  pic: text(100),
  url: text(300),
  time,
})
export type Bulletin = Checked<typeof bulletin>
