import { createHeadless, type HeadlessOptions } from '#host/headless.ts'
import { muPuzzles } from '#pool/ixo/Pool/dlc/stageMap/muPuzzles.ts'
import { uiVovStory } from '#pool/ixo/Pool/ui/coinTable/uiVovStory.ts'
import { scripts } from '#pool/scripts.ts'

/** The whole app, with the stage map as its first menu. */
export async function openMap({ cookies, ...options }: Partial<HeadlessOptions> = {}) {
  const h = await createHeadless({
    scripts,
    ...options,
    cookies: { ...cookies, QEVStart: { CurMode: 'Puzzle' } },
  })
  h.until(() => h.page.appEnv.uiPoolStart?.curMode, 5000)
  h.tick(60)
  const { appEnv } = h.page
  const map = appEnv.uiPoolStart?.curModUI
  if (!(map instanceof muPuzzles)) throw new Error('the stage map is not shown')
  const screen = () => {
    const top = appEnv.getTopAppUI()
    return top instanceof uiVovStory ? top : null
  }
  return {
    h,
    map,
    wallet: appEnv.data.offlineGame,
    screen,
    isAiming: () => screen()?.ixo.curState?.name === 'stAim',
    /** By its place on the page; `aside` moves the finger to the right. */
    tap(id: string, aside = 0) {
      const [x, y] = map.uiBox.requireItem(id).local2Scr([aside, 0])
      h.tap(x, y)
    },
  }
}
