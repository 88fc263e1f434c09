import type { Handler } from './types.ts'
import type { SceneContext } from './world.ts'

/** Runs a function of a script on its owner. An error in it is reported, and the tick goes on. */
export function run<T, A extends unknown[], R>(
  context: SceneContext,
  where: string,
  func: Handler<T, A, R>,
  owner: T,
  ...args: A
): R | undefined {
  try {
    return func?.call(owner, ...args)
  } catch (error) {
    context.ports.report(error, where)
    return undefined
  }
}

/** The same for all that scripts hear only until the page is left. */
export const notify: typeof run = (context, ...call) => (context.silent ? undefined : run(context, ...call))
