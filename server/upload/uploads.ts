import { execFile } from 'node:child_process'
import { appendFile, readFile, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Field } from '#protocol/frame.ts'
import { type UploadAnswer, type UploadFrame, uploadFrame } from '#protocol/upload.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import type { Link } from '../link.ts'
import { log } from '../requests.ts'
import { randomName } from '../secrets.ts'
import { SlowWork } from '../slowWork.ts'
import { playerOf } from '../tokens.ts'
import { storedClip } from './clips.ts'
import { endingsOf, type PictureKind } from './pictures.ts'

interface Upload {
  id: string
  kind: PictureKind | 'wav'
  began: number
  /** Folder for the uploaded bytes, and then for the files that are made from them. */
  folder: string
  size: number
  timeout: NodeJS.Timeout
  /** Name under which the upload is stored; "" until it is complete. */
  name: string
}
type Begin = Extract<UploadFrame, { name: 'Image' | 'File' }>
type Block = Extract<UploadFrame, { name: 'Block' }>

/** Bytes that a file takes on the disk, which only has whole blocks. */
const diskSize = (bytes: number) => Math.ceil(bytes / 4096) * 4096

/** Decodes and stores uploads, one at a time for all links. */
export class UploadWork {
  readonly #work = new SlowWork(1)

  constructor(readonly context: ServerContext) {}

  /** Stores an upload and returns its name. */
  store({ kind, folder, began }: Upload, link: Link): Promise<string> {
    // Read now, since a login on another device can end this one.
    const { ip, player } = link
    const owner = { ip, player }
    return this.#work.run(link, async () => {
      const { files, storageQuota, store } = this.context
      const [from, to] = [join(folder, 'upload'), join(folder, 'stored')]
      if (kind === 'wav') await writeClip(from, `${to}.wav`)
      else await writePictures(kind, from, to)
      const endings = endingsOf(kind)
      const written = await Promise.all(endings.map(ending => stat(to + ending)))
      const size = written.reduce((sum, file) => sum + diskSize(file.size), 0)
      if (!storageQuota.take(owner, size, limits.storage.share.upload)) throw new Error('no more today')
      const name = `${kind}/${randomName(20)}`
      try {
        // The entry comes first. If the server stops before all files are stored, the clean-up then finds and removes
        // them.
        this.context.transaction(() => store.files.add(name, player, kind, Math.floor(began)))
        for (const ending of endings) await files.put(name + ending, to + ending)
      } catch (error) {
        storageQuota.take(owner, -size)
        throw error
      }
      return name
    })
  }
}

async function writeClip(from: string, to: string) {
  const clip = storedClip(await readFile(from))
  if (!clip) throw new Error('no clip')
  await writeFile(to, clip)
}

async function writePictures(kind: PictureKind, from: string, to: string) {
  const script = ['--require', 'tsx/cjs', '--eval', 'require("./decode.ts")']
  await promisify(execFile)(process.execPath, [...script, kind, from, to], {
    cwd: import.meta.dirname,
    timeout: limits.upload.time,
    killSignal: 'SIGKILL',
  }).catch(({ stderr, signal }) => {
    throw new Error(`no picture: ${stderr.trim() || signal}`)
  })
}

/** Handles the uploads of one link, one after the other. The protocol has no refusal, so the link is closed instead. */
export function takeUploads(
  context: ServerContext,
  work: UploadWork,
  link: Link,
): (fields: Field[]) => void | Promise<void> {
  let upload: Upload | undefined
  const reply = (...answer: UploadAnswer) => link.send(answer)
  const discard = () => {
    if (!upload) return
    clearTimeout(upload.timeout)
    context.files.drop(upload.folder)
    upload = undefined
  }
  const refuse = (why: string) => {
    if (link.open) log(context, link, why, 'refused', 0)
    link.close(1008)
  }
  link.socket.once('close', discard)

  function begin({ name, id, kind }: Begin) {
    discard()
    const today = context.today()
    const { daily } = context.store
    if (
      (name === 'Image') !== (link.role === 'picture') ||
      daily.get(link.player, today, 'files') >= limits.upload.perDay
    )
      return refuse(name)
    context.transaction(() => daily.count(link.player, today, 'files'))
    const timeout = setTimeout(() => refuse('time'), limits.upload.time)
    upload = { id, kind, began: context.now(), folder: context.files.begin(), size: 0, timeout, name: '' }
  }

  async function add(to: Upload, { id, count, bytes }: Block) {
    to.size += bytes.length
    to.timeout.refresh()
    const most = to.kind === 'wav' ? limits.upload.clip : limits.upload.picture
    const hasRoom = (await context.files.free()) >= limits.upload.freeDisk
    if (count !== bytes.length || to.size > most || !hasRoom) return refuse('Block')
    await appendFile(join(to.folder, 'upload'), bytes)
    reply('BlockACK', id, bytes.length)
  }

  async function end(ended: Upload) {
    ended.name = await work.store(ended, link)
    clearTimeout(ended.timeout)
    context.files.drop(ended.folder)
    reply('FileDone', ended.id, ended.name)
  }

  function take(frame: UploadFrame): void | Promise<void> {
    if (frame.name === 'Login') {
      // An upload that has begun counts for this player, so nobody else can log in on the link.
      if (upload && !upload.name) return refuse('Login')
      const { userId, token } = frame
      return context.transaction(() => context.bindLink(link, playerOf(context, userId, token).id, token))
    }
    if (link.player === '') return refuse(frame.name)
    if (frame.name === 'Image' || frame.name === 'File') return begin(frame)
    // The game names the sizes it wants, but they depend on the kind of picture, and are stored already.
    if (frame.name === 'SaveSize') return
    // "ResizeDone" asks for the name of a stored upload. All other frames belong to one that is not stored yet.
    const isLast = frame.name === 'ResizeDone'
    if (upload?.id !== frame.id || isLast !== (upload.name !== '')) return refuse(frame.name)
    if (frame.name === 'Block') return add(upload, frame)
    if (frame.name === 'End') return end(upload)
    reply('ResizeDone', frame.id, upload.name)
  }

  return async fields => {
    // After the link has closed, nothing would remove the files of a new upload.
    if (!link.open) return
    try {
      await take(uploadFrame(fields))
    } catch (error) {
      refuse(String(error))
    }
  }
}
