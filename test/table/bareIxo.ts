import { createHeadless } from '#host/headless.ts'
import ixoEnv from '#pool/ixo/Pool/game/ixo.ts'
import { AppEnv } from '#pool/ui/app/app_env.ts'
import { newRecord } from '#pool/ui/app/modules.ts'
import { AppGameFrm } from '#pool/ui/table/app_game.ts'

/** An empty mode on a page that has the menus' table and no scripts. */
export async function openBareIxo() {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({}) } })
  const appEnv = new AppEnv(h.page)
  appEnv.gameFrame = new AppGameFrm(appEnv)
  appEnv.gameFrame.showGame('8Ball')
  const ixo = ixoEnv(newRecord(appEnv, 'Pool', 'Test'))
  return { h, ixo }
}
