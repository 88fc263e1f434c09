/** Says why the server cannot start, and ends the process. */
export function cannotStart(error: NodeJS.ErrnoException): never {
  const hint = error.code === 'EADDRINUSE' ? '; choose another port, such as GAME_PORTS=web=8080' : ''
  console.error(`The server cannot start: ${error.message}${hint}`)
  process.exit(1)
}
