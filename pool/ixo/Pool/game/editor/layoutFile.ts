/** Layout files: one statement that assigns a record. They are read as data, and never run. */
import type { MoverRecord, Quat, V3 } from '#host/scene/types.ts'
import type { Tqz } from '#host/services/types.ts'
import {
  type Check,
  CheckError,
  choice,
  decimal,
  integer,
  list,
  number,
  object,
  optional,
} from '#protocol/check.ts'

export type LayoutRecord = Record<string, unknown>

/** The differences between the files of the two editors. */
export interface LayoutForm {
  readonly ballNum: number
  readonly coinNum: number
  /** Field for the number of a ball; `rotKey` is the field for an object's rotation. */
  readonly ballKey: 'ballId' | 'idx'
  readonly rotKey: 'rotq' | 'rot'
}

/** A ball or a coin of a file. */
interface Entry {
  slot: number
  pos: V3
  rot?: Quat
  mover?: MoverRecord
  /** Everything that the file says of the object, with the fields that the editor does not know. */
  source: LayoutRecord
}

/** Longest file, in characters. The fullest table needs a tenth of it. */
const MAX_LENGTH = 300_000
const MAX_FIELDS = 200
const MAX_DEPTH = 12
/** No coordinate, speed or angle may be larger. */
export const MAX_NUMBER = 100_000
/** Settings with which the game calculates, so they must be numbers. */
const NUMERIC =
  'aimBall aimAid aimAng shield isOST jumpTip spinTip limitGemNum masterTip lgcState undoCount'.split(' ')

const isRecord = (value: unknown): value is LayoutRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const amount = decimal(-MAX_NUMBER, MAX_NUMBER)
const maybe = optional(amount)
const point = list(amount, 3, 2)
const MOVERS = {
  circle: object({ radius: amount, speed_ang: amount, init_ang: maybe, min_ang: maybe, max_ang: maybe }),
  '2pos': object({ pos1: point, pos2: point, speed_ang: amount, init_ang: maybe }),
  path: object({ points: list(point, 64, 1), speed: amount, hit_range: maybe, tgt_point: maybe, dit: maybe }),
}
const anyMover = object({ type: choice('circle', '2pos', 'path'), start: maybe })
function checkMover(value: unknown, field: string): asserts value is MoverRecord {
  MOVERS[anyMover(value, field).type](value, field)
}
const rotation: Check<Quat> = (value, field) => {
  const rot = list(decimal(-1.01, 1.01), 4, 4)(value, field)
  if (Math.hypot(...rot) < 0.5) throw new CheckError(field, 'a rotation is wanted')
  return rot
}

/** Checks a list of balls or coins. An entry without a number takes its place in the list as its number. */
function entries(value: unknown, field: string, idKey: string, rotKey: string, count: number): Entry[] {
  const taken = new Set<number>()
  return list(item => item, count)(value, field).map((source, i) => {
    const at = `${field}[${i}]`
    if (!isRecord(source)) throw new CheckError(at, 'a record is wanted')
    const slot = integer(0, count - 1)(source[idKey] ?? i, `${at}.${idKey}`)
    if (taken.has(slot)) throw new CheckError(at, `number ${slot} is listed twice`)
    taken.add(slot)
    const pos = point(source.pos, `${at}.pos`)
    const entry = { slot, pos, rot: optional(rotation)(source[rotKey], `${at}.${rotKey}`), source }
    const { mover } = source
    if (!mover) return entry
    checkMover(mover, `${at}.mover`)
    return { ...entry, mover }
  })
}

const isTooDeep = (value: unknown, depth = 0): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (depth > MAX_DEPTH || Object.values(value).some(inner => isTooDeep(inner, depth + 1)))

/** The balls and coins of a layout. Throws a `CheckError` that says what is wrong with it. */
export function checkLayout(record: unknown, { ballNum, coinNum, ballKey, rotKey }: LayoutForm) {
  if (!isRecord(record)) throw new CheckError('', 'a layout is wanted')
  if (Object.keys(record).length > MAX_FIELDS || isTooDeep(record))
    throw new CheckError('', 'it has too many fields')
  const [otherKey, otherGame] = ballKey === 'idx' ? ['ballId', 'pool'] : ['idx', 'snooker']
  const { balls, coins, aimDit } = record
  if (Array.isArray(balls) && balls.some(ball => isRecord(ball) && otherKey in ball && !(ballKey in ball)))
    throw new CheckError('balls', `this is a layout of the ${otherGame} editor`)
  for (const name of NUMERIC) if (typeof record[name] !== 'boolean') optional(number)(record[name], name)
  return {
    balls: entries(balls, 'balls', ballKey, rotKey, ballNum),
    coins: entries(coins ?? [], 'coins', 'coinId', rotKey, coinNum),
    aimDit: optional(point)(aimDit, 'aimDit'),
  }
}

/** The source without quoted texts and comments. */
const withoutTexts = (source: string) => source.replace(/"(?:[^"\\\n]|\\.)*"|\/\/.*|\/\*[\s\S]*?\*\//g, '')
/** Whether the file contains a function call. It may stand beside the record, and is never run. */
export const hasCall = (source: string) => /\w\s?\(/.test(withoutTexts(source))

/** The record in a file's text. Throws a `CheckError` that says why there is none. */
export function parseLayout({ fromSource }: Pick<Tqz, 'fromSource'>, text: string): LayoutRecord {
  if (!text.trim() || text.length > MAX_LENGTH) throw new CheckError('file', 'it is empty, or far too large')
  const record = fromSource(text)
  if (isRecord(record)) return record
  const bare = withoutTexts(text)
  if (bare.split('{').length > bare.split('}').length) throw new CheckError('file', 'it is cut short')
  if (hasCall(text)) throw new CheckError('file', 'it contains a call; only data is read')
  throw new CheckError('file', 'it is not a record of numbers, texts and lists')
}

/** A field a line, indented with tabs; a list of plain values stays on its line. */
export const formatLayout = (record: LayoutRecord) => `__SubGame.rule = ${format(record, '')};`

function format(value: unknown, indent: string): string {
  const deeper = `${indent}\t`
  const block = (open: string, lines: string[], close: string) =>
    `${open}\n${lines.map(line => deeper + line).join(',\n')}\n${indent}${close}`
  if (Array.isArray(value)) {
    const items = value.map(item => format(item, deeper))
    return value.some(isRecord) ? block('[', items, ']') : `[${items.join(', ')}]`
  }
  if (!isRecord(value)) return JSON.stringify(value) ?? 'null'
  const fields = Object.entries(value).filter(([, field]) => field !== undefined)
  const lines = fields.map(([name, field]) => `${JSON.stringify(name)}: ${format(field, deeper)}`)
  return lines.length ? block('{', lines, '}') : '{}'
}
