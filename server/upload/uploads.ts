import type { Field } from '#protocol/frame.ts'
import { BLOCK_BYTES, type UploadAnswer, type UploadFrame, uploadFrame } from '#protocol/upload.ts'
import type { ServerContext } from '../context.ts'
import type { Link } from '../link.ts'
import { log } from '../requests.ts'
import { randomName } from '../secrets.ts'
import { SlowWork } from '../slowWork.ts'
import { SHARE } from '../storageQuota.ts'
import { MINUTE } from '../time.ts'
import { playerOf } from '../tokens.ts'
import { MAX_CLIP_BYTES, storedClip, totalLength } from './clips.ts'
import { PictureDecoder } from './decoder.ts'
import { MAX_PICTURE_BYTES, type PictureKind } from './pictures.ts'

const MAX_PER_DAY = 200

/** A file takes whole blocks of the disk. */
const diskSize = (bytes: number) => Math.ceil(bytes / 4096) * 4096

/** With less room on the disk nothing is taken, so that the database can be written. */
const MIN_FREE_BYTES = 1_000_000_000

interface Upload {
  id: string
  kind: PictureKind | 'wav'
  began: number
  blocks: Uint8Array[]
  size: number
  /** Name under which it is stored, from its end on. */
  name: string
}

/** What all upload links share: one picture is decoded, and one upload written, at a time. */
export class UploadWork {
  readonly decoder = new PictureDecoder()
  readonly #work = new SlowWork(1, 1000)

  constructor(readonly context: ServerContext) {}

  /** Stores an upload and gives its name, or nothing when it is unusable or there is no room for it. */
  store({ kind, blocks, began }: Upload, link: Link): Promise<string | undefined> {
    // A login elsewhere may end this one meanwhile.
    const { ip, player } = link
    const owner = { ip, player }
    return this.#work.run(link, async () => {
      const { files, storageQuota, store } = this.context
      const stored = await this.#filesOf(kind, blocks, link)
      const size = stored.reduce((sum, [, pieces]) => sum + diskSize(totalLength(pieces)), 0)
      if (size === 0 || !link.open || (await files.free()) < MIN_FREE_BYTES) return undefined
      if (!storageQuota.take(owner, size, SHARE.upload)) return undefined
      const name = `${kind}/${randomName(20)}`
      try {
        // Listed first: what a crash leaves half written is removed as an unused one.
        this.context.transaction(() => store.files.add(name, player, kind, Math.floor(began)))
        for (const [ending, pieces] of stored) await files.put(name + ending, pieces)
      } catch (error) {
        storageQuota.take(owner, -size)
        throw error
      }
      return name
    })
  }

  /** What is stored for an upload, by the endings of the files' names; nothing when it is unusable. */
  async #filesOf(kind: Upload['kind'], blocks: Uint8Array[], link: Link): Promise<[string, Uint8Array[]][]> {
    if (kind === 'wav') {
      const clip = await this.context.mainThread.run(link.ip, () => storedClip(blocks))
      blocks.length = 0
      return clip ? [['.wav', clip]] : []
    }
    const pictures = await this.decoder.decode(kind, blocks)
    return [...(pictures ?? [])].map(([tag, picture]) => [`${tag}.jpg`, [picture]])
  }
}

/** Takes the uploads of one link, one at a time. Whatever is refused ends the link: there is no answer for it. */
export function takeUploads(
  context: ServerContext,
  work: UploadWork,
  link: Link,
): (fields: Field[]) => void | Promise<void> {
  let upload: Upload | undefined
  const reply = (...answer: UploadAnswer) => link.send(answer)
  const refuse = (why: string) => {
    log(context, link, why, 'refused', 0)
    // It may still wait to be stored.
    if (upload) upload.blocks.length = 0
    upload = undefined
    link.uploadSize = 0
    link.close(1008)
  }

  function begin(frame: Extract<UploadFrame, { name: 'Image' | 'File' }>) {
    const fits = (frame.name === 'Image') === (link.role === 'picture')
    const today = context.today()
    if (!fits || context.store.daily.get(link.player, today, 'files') >= MAX_PER_DAY)
      return refuse(frame.name)
    context.transaction(() => context.store.daily.count(link.player, today, 'files'))
    upload = { id: frame.id, kind: frame.kind, began: context.now(), blocks: [], size: 0, name: '' }
  }

  async function end(ended: Upload) {
    const name = await work.store(ended, link)
    if (!name) return refuse(ended.kind)
    link.uploadSize = 0
    ended.name = name
    reply('FileDone', ended.id, name)
  }

  // Whoever has gone leaves nothing in the queue.
  link.socket?.once('close', () => {
    if (upload) upload.blocks.length = 0
  })

  link.onWatch = () => {
    if (upload && !upload.name && context.now() - upload.began > MINUTE) refuse('time')
  }

  return fields => {
    let frame: UploadFrame
    try {
      frame = uploadFrame(fields)
    } catch {
      return refuse('frame')
    }
    if (frame.name === 'Login') {
      // What one player has begun counts for him.
      if (upload && !upload.name) return refuse('Login')
      try {
        const { userId, token } = frame
        context.transaction(() => context.bindLink(link, playerOf(context, userId, token).id, token))
        return
      } catch {
        return refuse('Login')
      }
    }
    if (link.player === '') return refuse(frame.name)
    if (frame.name === 'Image' || frame.name === 'File') return begin(frame)

    if (!upload || frame.id !== upload.id) return refuse(frame.name)
    switch (frame.name) {
      case 'Block': {
        // Only the last block may be short: each one keeps its whole message in memory.
        if (upload.size !== upload.blocks.length * BLOCK_BYTES) return refuse('Block')
        upload.size += frame.bytes.length
        // With the whole message, which stays as long as its bytes.
        link.uploadSize += frame.bytes.buffer.byteLength
        const most = upload.kind === 'wav' ? MAX_CLIP_BYTES : MAX_PICTURE_BYTES
        if (frame.count !== frame.bytes.length || upload.size > most || upload.name) return refuse('Block')
        upload.blocks.push(frame.bytes)
        return reply('BlockACK', frame.id, frame.bytes.length)
      }
      case 'End':
        return upload.name ? refuse('End') : end(upload)
      case 'SaveSize':
        // The kind tells which sizes are stored; they are by now.
        return
      case 'ResizeDone':
        return upload.name ? reply('ResizeDone', frame.id, upload.name) : refuse('ResizeDone')
    }
  }
}
