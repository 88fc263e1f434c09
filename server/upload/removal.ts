import type { ServerContext } from '../context.ts'
import { endingsOf, type PictureKind } from './pictures.ts'

/** Deletes an upload in all its sizes, and then its entry. */
async function removeUpload(context: ServerContext, name: string) {
  const kind = name.split('/')[0] as PictureKind | 'wav'
  await Promise.all(endingsOf(kind).map(ending => context.files.delete(name + ending)))
  context.transaction(() => context.store.files.delete(name))
}

/** Deletes those of a player's pictures that neither his profile nor a note of his shows any more. */
export function discardPictures(context: ServerContext, player: string, names: readonly string[]) {
  const { files, notes, users } = context.store
  const { photo, album } = users.getOrThrow(player)
  const isShown = (name: string) =>
    name === photo || album.some(({ url }) => url === name) || notes.showPicture(name)
  // A chat picture stays: the line that shows it is in somebody else's log, too.
  const isUnused = (name: string) => !name.startsWith('cht/') && files.isOf(name, player) && !isShown(name)
  const unused = names.filter(isUnused)
  for (const name of unused) files.release(name)
  if (unused.length > 0) context.afterCommit(() => void removeReleased(context))
}

/** Deletes the uploads that have been released, one by one. What fails is left to the hourly clean-up. */
export async function removeReleased(context: ServerContext) {
  // Whoever is at it finds these too.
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
