import { randomInt } from 'node:crypto'
import { resolve } from 'node:path'

export const roles = ['gate', 'user', 'match', 'room', 'picture', 'clip', 'web'] as const
export type Role = (typeof roles)[number]

const defaultPorts: Record<Role, number> = {
  gate: 6010,
  user: 6011,
  match: 6012,
  room: 6013,
  picture: 6050,
  clip: 6051,
  web: 10071,
}

export interface Options {
  /** Folder for the database and uploads. With ":memory:" nothing is kept after the end, which is meant for tests. */
  data?: string
  /** Port of each role; 0 takes any free one. */
  ports?: Partial<Record<Role, number>>
  /** Opens only the web port, which takes every role by its path. Meant for a proxy that handles TLS. */
  onePort?: boolean
  /** Whether a proxy names the client's address in `X-Forwarded-For`. By default the same as `onePort`. */
  proxy?: boolean
  /** The server's clock, for times, limits, rates and jobs. Tests replace it. */
  now?: () => number
  /** A clock that is never set, for how long somebody is waited for, ms. Without one, a test's `now` is used. */
  uptime?: () => number
  /** Random whole number below `limit` for racks, seats, bots and quests, never for secrets. Tests replace it. */
  randomInt?: (limit: number) => number
  /** Text messages: "console" prints and keeps them, "off" sends none, and a URL gets {to, text} by POST. */
  sms?: 'console' | 'off' | (string & {})
  /** Ids of users who may publish bulletins. */
  admins?: string[]
  /** The poll of an opponent search at which a bot steps in. */
  botPoll?: number
  maintenance?: boolean
  /** New guest accounts an hour from one address. */
  guestsPerHour?: number
  /** Connections that one address may have open. Not used behind a proxy. */
  connections?: number
  /** Folders of the built game. Each file comes from the first folder that has it. */
  game?: string[]
  /** Writes a line to the log. */
  log?: (line: string) => void
}

export type Settings = Required<Options>

const home = resolve(import.meta.dirname, '..')

export function withDefaults(options: Options): Settings {
  return {
    data: options.data ?? resolve(home, 'data'),
    ports: { ...defaultPorts, ...options.ports },
    onePort: options.onePort ?? false,
    proxy: options.proxy ?? options.onePort ?? false,
    now: options.now ?? Date.now,
    uptime: options.uptime ?? options.now ?? (() => Math.floor(performance.now())),
    randomInt: options.randomInt ?? randomInt,
    sms: options.sms ?? 'console',
    admins: options.admins ?? [],
    botPoll: options.botPoll ?? 4,
    maintenance: options.maintenance ?? false,
    guestsPerHour: options.guestsPerHour ?? 60,
    connections: options.connections ?? 300,
    game: options.game ?? [resolve(home, 'dist'), resolve(home, 'public')],
    log: options.log ?? (() => {}),
  }
}

const yes = (value: string | undefined) =>
  value === undefined ? undefined : /^(1|true|yes|on)$/i.test(value)
const names = (value: string | undefined) => value?.split(',').flatMap(name => name.trim() || [])

function count(name: string, value: string | undefined): number | undefined {
  if (value === undefined || value === '') return undefined
  if (!/^\d+$/.test(value)) throw new Error(`${name} is "${value}", but must be a whole number`)
  return Number(value)
}

function sms(value: string | undefined): string | undefined {
  if (!value || /^(console$|off$|https?:\/\/)/.test(value)) return value || undefined
  throw new Error('GAME_SMS must be "console", "off" or an address that begins with http:// or https://')
}

/** Reads the settings from environment variables: GAME_DATA, GAME_SMS, GAME_PORTS="web=8080,gate=0" and so on. */
export function fromEnvironment(env: NodeJS.ProcessEnv): Options {
  const ports = names(env.GAME_PORTS)?.map(entry => {
    const [role, port] = entry.split('=')
    if (!roles.includes(role as Role))
      throw new Error(`GAME_PORTS names "${role}", not one of ${roles.join(', ')}`)
    return [role, count(`GAME_PORTS ${role}`, port) ?? 0]
  })
  return {
    data: env.GAME_DATA || undefined,
    ports: ports && Object.fromEntries(ports),
    onePort: yes(env.GAME_ONEPORT),
    proxy: yes(env.GAME_PROXY),
    sms: sms(env.GAME_SMS),
    admins: names(env.GAME_ADMINS),
    botPoll: count('GAME_BOTPOLL', env.GAME_BOTPOLL),
    maintenance: yes(env.GAME_MAINTENANCE),
    guestsPerHour: count('GAME_GUESTSPERHOUR', env.GAME_GUESTSPERHOUR),
    connections: count('GAME_CONNECTIONS', env.GAME_CONNECTIONS),
    game: names(env.GAME_GAME),
  }
}
