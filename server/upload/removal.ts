import type { ServerContext } from '../context.ts'
import { pictureTags } from './pictures.ts'

/** Deletes an upload in all its sizes, and then its entry. */
export async function removeUpload(context: ServerContext, name: string) {
  const [kind = ''] = name.split('/')
  const endings = kind === 'wav' ? ['.wav'] : pictureTags(kind).map(tag => `${tag}.jpg`)
  await Promise.all(endings.map(ending => context.files.delete(name + ending)))
  await context.mainThread.run('', () => context.transaction(() => context.store.files.delete(name)))
}

/** Deletes those of a player's pictures that neither his profile nor a note of his shows any more. */
export function discardPictures(context: ServerContext, player: string, names: readonly string[]) {
  const { files, notes, users } = context.store
  const { photo, album } = users.getOrThrow(player)
  for (const name of new Set(names)) {
    // A chat picture stays: the line that shows it is in somebody else's log, too.
    if (name.startsWith('cht/') || !files.isOf(name, player)) continue
    if (name === photo || album.some(({ url }) => url === name) || notes.showPicture(name)) continue
    files.release(name)
    // What fails here is left to the hourly clean-up.
    const failed = (error: unknown) => context.settings.log(`${name} was not deleted: ${error}`)
    const client = { ip: '', player, open: true }
    context.afterCommit(
      () => void context.removals.run(client, () => removeUpload(context, name)).catch(failed),
    )
  }
}
