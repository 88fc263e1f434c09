/** The game with reload at each change, and the game server beside it. */
import { createServer } from 'vite'
import { startServer } from '../server/index.ts'

await startServer()
const pages = await createServer()
await pages.listen()
pages.printUrls()
pages.bindCLIShortcuts({ print: true })
