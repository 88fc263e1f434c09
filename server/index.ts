import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { account } from '#protocol/account.ts'
import { chat, news } from '#protocol/chat.ts'
import { gate } from '#protocol/gate.ts'
import { gifts, quest, signIn } from '#protocol/gifts.ts'
import { contests, lobby } from '#protocol/lobby.ts'
import { match } from '#protocol/match.ts'
import { notes } from '#protocol/notes.ts'
import { people, relations } from '#protocol/people.ts'
import { room } from '#protocol/room.ts'
import { story } from '#protocol/story.ts'
import { ipOf } from './addresses.ts'
import { addBots } from './bots.ts'
import { ServerContext } from './context.ts'
import { Files } from './files.ts'
import { accountSecurity } from './gate/account.ts'
import { logins } from './gate/login.ts'
import { type Sms, SmsCodes } from './gate/sms.ts'
import { startJobs } from './jobs.ts'
import { Link } from './link.ts'
import { Search } from './match/search.ts'
import { Passwords } from './passwords.ts'
import { Ports } from './ports.ts'
import { handleRequest, type Services, services } from './requests.ts'
import { Rooms } from './room/rooms.ts'
import { type Options, type Role, withDefaults } from './settings.ts'
import { Store } from './store/index.ts'
import { SECOND } from './time.ts'
import { takeUploads, UploadWork } from './upload/uploads.ts'
import { accounts } from './user/account.ts'
import { chats } from './user/chat.ts'
import { prizeContests } from './user/contests.ts'
import { calendar, giftBox, quests } from './user/gifts.ts'
import { lobbies } from './user/lobby.ts'
import { bulletins } from './user/news.ts'
import { noteBoard } from './user/notes.ts'
import { lookUps } from './user/people.ts'
import { friendships } from './user/relations.ts'
import { storyProgress } from './user/story.ts'
import { Web } from './web/web.ts'

export type { Options, Role } from './settings.ts'

export interface GameServer {
  /** Address to which the game connects for a role: host and port, and the role's path if all share one port. */
  addr(role: Role): string
  /** The newest text messages. */
  mailbox: readonly Sms[]
  /** Closes all links, waits for messages that are being handled, and closes the database. */
  close(): Promise<void>
}

/** Starts all server roles in this process. Several may run side by side, each with its own data. */
export async function startServer(options: Options = {}): Promise<GameServer> {
  const settings = withDefaults(options)
  const inMemory = settings.data === ':memory:'
  if (!inMemory) mkdirSync(settings.data, { recursive: true })
  const store = new Store(inMemory ? ':memory:' : join(settings.data, 'game.db'), settings.now)
  const files = new Files(inMemory ? mkdtempSync(join(tmpdir(), 'files-')) : join(settings.data, 'files'))
  const numbers: Partial<Record<Role, number>> = {}
  const context = new ServerContext(settings, store, files, numbers)
  context.transaction(() => addBots(context))

  const mailbox: Sms[] = []
  const web = new Web(context, mailbox)
  const rooms = new Rooms(context)
  const search = new Search(context)
  const uploads = new UploadWork(context)
  const requests = requestServices(context, mailbox, rooms, search)
  const links = new Set<Link>()
  const addressOf = (request: IncomingMessage) => ipOf(request, settings.proxy)

  const ports = new Ports(settings, numbers, {
    onRequest: (request, response) =>
      context.mainThread.share(addressOf(request), () => web.answer(request, response)),

    onLink(socket, request, role, byPath) {
      const link = new Link(socket, request, role, byPath, addressOf(request), context)
      const known = requests[role]
      link.onFrame = known
        ? fields => handleRequest(context, known, link, fields)
        : takeUploads(context, uploads, link)
      link.onClose = () => {
        links.delete(link)
        leave(link)
      }
      links.add(link)
    },
  })

  /**
   * Takes the player of an ended link out of his search and his match. On a full disk this is tried again every second,
   * so that no opponent waits in vain.
   */
  function leave(link: Link, tries = 100) {
    try {
      context.transaction(() => {
        search.leave(link)
        rooms.leave(link)
      })
    } catch (error) {
      settings.log(`fault when a link ended: ${(error as Error).stack}`)
      if (tries > 1) return void setTimeout(() => isClosing || leave(link, tries - 1), SECOND).unref()
    }
    context.unbindLink(link)
    context.flushPushes()
  }

  let isClosing = false
  async function close() {
    isClosing = true
    stopJobs()
    for (const link of links) link.close(1001)
    // Clients that don't answer are cut, so that the server can end.
    const cut = setTimeout(() => {
      ports.cut()
      for (const link of links) link.terminate()
    }, SECOND)
    await ports.close()
    clearTimeout(cut)
    // Messages that are still being handled need the database.
    for (let waits = 0; links.size > 0 && waits < 100; waits++) await sleep(10)
    store.close()
    if (inMemory) rmSync(files.folder, { recursive: true, force: true })
  }

  const stopJobs = startJobs(context, rooms, search)
  try {
    await ports.open()
  } catch (error) {
    await close()
    throw error
  }
  return {
    addr: role =>
      settings.onePort && role !== 'web' ? `localhost:${numbers.web}/${role}` : `localhost:${numbers[role]}`,
    mailbox,
    close,
  }
}

/** The messages that each role answers. The upload roles are missing, since they handle frames of their own. */
function requestServices(
  context: ServerContext,
  mailbox: Sms[],
  rooms: Rooms,
  search: Search,
): Partial<Record<Role, Services>> {
  const passwords = new Passwords(context)
  const codes = new SmsCodes(context, mailbox)
  return {
    gate: new Map(
      services(gate, { ...logins(context, passwords), ...accountSecurity(context, passwords, codes) }),
    ),
    user: new Map([
      ...services(account, accounts(context, passwords)),
      ...services(people, lookUps(context)),
      ...services(relations, friendships(context)),
      ...services(lobby, lobbies(context)),
      ...services(story, storyProgress(context)),
      ...services(chat, chats(context)),
      ...services(news, bulletins(context)),
      ...services(gifts, giftBox(context)),
      ...services(quest, quests(context)),
      ...services(signIn, calendar(context)),
      ...services(contests, prizeContests(context)),
      ...services(notes, noteBoard(context)),
    ]),
    match: new Map(services(match, search.requests())),
    room: new Map(services(room, rooms.requests())),
  }
}
