import type { Field } from '#protocol/frame.ts'
import { BLOCK_BYTES, type UploadAnswer, type UploadFrame, uploadFrame } from '#protocol/upload.ts'
import type { ServerContext } from '../context.ts'
import type { Link } from '../link.ts'
import { log } from '../requests.ts'
import { randomName } from '../secrets.ts'
import { MINUTE } from '../time.ts'
import { playerOf } from '../tokens.ts'
import { MAX_CLIP_BYTES, storedClip } from './clips.ts'
import { MAX_PICTURE_BYTES, storedPictures } from './pictures.ts'

const MAX_PER_DAY = 200

interface Upload {
  id: string
  kind: 'avt' | 'wal' | 'cht' | 'nte' | 'wav'
  began: number
  blocks: Uint8Array[]
  size: number
  /** Name under which it is stored, from its end on. */
  name: string
}

/** What is stored for an upload, by the endings of the files' names; nothing when it is unusable. */
async function filesOf(kind: Upload['kind'], bytes: Uint8Array): Promise<[string, Uint8Array][]> {
  if (kind === 'wav') {
    const clip = storedClip(bytes)
    return clip ? [['.wav', clip]] : []
  }
  return [...((await storedPictures(kind, bytes)) ?? [])].map(([tag, picture]) => [`${tag}.jpg`, picture])
}

/** Takes the uploads of one link, one at a time. Whatever is refused ends the link: there is no answer for it. */
export function takeUploads(context: ServerContext, link: Link): (fields: Field[]) => void | Promise<void> {
  let upload: Upload | undefined
  const reply = (...answer: UploadAnswer) => link.send(answer)
  const refuse = (why: string) => {
    log(context, link, why, 'refused', 0)
    upload = undefined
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
    const { id, kind, began } = ended
    const { player } = link
    const bytes = Buffer.concat(ended.blocks)
    ended.blocks = []
    const name = `${kind}/${randomName(20)}`
    const stored = await filesOf(kind, bytes)
    if (stored.length === 0) return refuse(kind)
    // Listed first: what a crash leaves half written is removed as an unused one.
    context.transaction(() => context.store.files.add(name, player, kind, Math.floor(began)))
    for (const [ending, content] of stored) await context.files.put(name + ending, content)
    ended.name = name
    reply('FileDone', id, name)
  }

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
