import type { Handler } from './types.ts'
import type { SceneContext } from './world.ts'

/** Calls a script's function on its owner. Errors are reported, and the tick goes on. */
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

/** Like `run`, but does nothing once the page is being left. */
export const notify: typeof run = (context, ...call) => (context.silent ? undefined : run(context, ...call))
