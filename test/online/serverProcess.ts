/** The real server as a process that a test can kill. Arguments: its folder, its port, the time. Messages set the time. */
import { startServer } from '#server/index.ts'

const [data, port, start] = process.argv.slice(2)
let now = Number(start)
process.on('message', time => {
  now = Number(time)
})
process.on('disconnect', () => process.exit())
const server = await startServer({
  data,
  onePort: true,
  ports: { web: Number(port) },
  now: () => now,
  sms: 'off',
})
process.send?.(server.addr('web'))
