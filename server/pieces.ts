import type { ServerContext } from './context.ts'

/** Runs `piece`, each time in a turn and a transaction of its own, until it has changed nothing: nobody waits for the whole. */
export async function inPieces(context: ServerContext, piece: () => number) {
  const next = () => context.transaction(piece)
  while ((await context.mainThread.run('', next)) > 0);
}
