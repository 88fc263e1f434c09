/** The game with reload at each change, and the game server beside it. */
import { createServer } from 'vite'
import { cannotStart } from '../server/cannotStart.ts'
import { startServer } from '../server/index.ts'
import { fromEnvironment, roles } from '../server/settings.ts'

const start = async () => startServer({ ...fromEnvironment(process.env), onePort: true, proxy: false })
const server = await start().catch(cannotStart)
// The page calls the address that it came from, so Vite hands the server's paths on.
const target = `http://${server.addr('web')}`
const proxy = {
  [`^/(${roles.join('|')})$`]: { target, ws: true },
  '^/(status|images/|sound/|news/)': { target },
}
const pages = await createServer({ server: { proxy } })
await pages.listen()
pages.printUrls()
pages.bindCLIShortcuts({ print: true })
