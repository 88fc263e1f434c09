import { onTestFinished } from 'vitest'
import type { HeadlessOptions } from '#host/headless.ts'
import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { testPlayer, testServer } from '#pool/data/fixture.ts'
import { imports } from '#pool/qev_kestrom.ts'
import { scripts } from '#pool/scripts.ts'

/** A test page, headless, on a server of its own unless it is `offline`. */
export async function openPage(
  start: (page: Page) => void,
  options: Partial<HeadlessOptions> = {},
  offline = false,
) {
  const server = offline ? null : await testServer()
  const more = { ...scripts, qev_kestrom: async () => ({ imports, default: start }) }
  const { h } = await testPlayer(server, { ...options, more })
  onTestFinished(() => server?.close())
  const { appEnv } = h.page
  /** Ids lie one inside the other. */
  const item = <T extends Item = Item>(ids: string) =>
    ids.split(' ').reduce((box, id) => box.requireItem(id), appEnv.uiFrmBox) as T
  return {
    h,
    appEnv,
    item,
    screen: () => appEnv.getTopAppUI()?.constructor.name,
    /** `at` is counted like a child's place. */
    tap(ids: string, at = [0, 0]) {
      const [x, y] = item(ids).local2Scr(at)
      h.tap(x, y)
      h.tick(30)
    },
  }
}
