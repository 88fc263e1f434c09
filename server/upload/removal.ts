import type { ServerContext } from '../context.ts'
import { endingsOf, type PictureKind } from './pictures.ts'

/** Deletes all files of an upload, and then its entry in the database. */
async function removeUpload(context: ServerContext, name: string) {
  const kind = name.split('/')[0] as PictureKind | 'wav'
  await Promise.all(endingsOf(kind).map(ending => context.files.delete(name + ending)))
  context.transaction(() => context.store.files.delete(name))
}

/** Deletes pictures of a player that are no longer shown in his profile or in a note. */
export function discardPictures(context: ServerContext, player: string, names: readonly string[]) {
  const { files, notes, users } = context.store
  const { photo, album } = users.getOrThrow(player)
  const isShown = (name: string) =>
    name === photo || album.some(({ url }) => url === name) || notes.showPicture(name)
  // Chat pictures are kept, since the other player's chat log shows them, too.
  const isUnused = (name: string) => !name.startsWith('cht/') && files.isOf(name, player) && !isShown(name)
  const unused = names.filter(isUnused)
  for (const name of unused) files.release(name)
  if (unused.length > 0) context.afterCommit(() => void removeReleased(context))
}

/** Deletes the uploads that are marked for deletion. If this fails, the hourly clean-up tries again. */
export async function removeReleased(context: ServerContext) {
  // The running call will delete these uploads as well.
  if (context.isRemoving) return
  context.isRemoving = true
  const next = () => context.store.files.released()
  try {
    for (let some = next(); some.length > 0; some = next())
      for (const { name } of some) await removeUpload(context, name)
  } catch (error) {
    context.settings.log(`deleted pictures were left: ${error}`)
  } finally {
    context.isRemoving = false
  }
}
