import { type ChildProcess, spawn } from 'node:child_process'
import type { Answer } from './pictureProcess.ts'
import type { PictureKind } from './pictures.ts'

/** After so long without a picture the process ends, ms. */
const IDLE = 30_000
/** No honest picture takes longer, ms. */
const TIMEOUT = 20_000
/** Decoding leaves memory behind: a process that holds more than this is not used again, bytes. */
const MAX_MEMORY = 120 << 20

type Pictures = Answer['pictures']

/**
 * Turns uploads into the pictures to store, one at a time, in a process of its own: it gives its memory back. It goes on
 * when the player has gone: to start another one would keep all others waiting.
 */
export class PictureDecoder {
  #process: ChildProcess | undefined
  #idle: NodeJS.Timeout | undefined

  /** Nothing when it is no usable picture. */
  async decode(kind: PictureKind, blocks: Uint8Array[]): Promise<Pictures> {
    clearTimeout(this.#idle)
    // It may have been ended from outside.
    if (!this.#process?.connected) this.#process = this.#start()
    const running = this.#process
    let timeout: NodeJS.Timeout | undefined
    try {
      return await new Promise<Pictures>(done => {
        timeout = setTimeout(() => {
          this.end()
          done(undefined)
        }, TIMEOUT)
        running.once('message', answer => {
          const { pictures, memory } = answer as Answer
          if (memory > MAX_MEMORY) this.end()
          done(pictures)
        })
        running.once('exit', () => {
          if (this.#process === running) this.#process = undefined
          done(undefined)
        })
        void send(running, blocks, kind)
      })
    } finally {
      clearTimeout(timeout)
      running.removeAllListeners('message').removeAllListeners('exit')
      this.#idle = setTimeout(() => this.end(), IDLE).unref()
    }
  }

  end() {
    clearTimeout(this.#idle)
    this.#process?.kill('SIGKILL')
    this.#process = undefined
  }

  #start(): ChildProcess {
    // All this costs little time and saves much memory. As the main module it would need a thread that loads it.
    const flags = ['--require', 'tsx/cjs', '--expose-gc', '--no-opt', '--no-sparkplug']
    const decoder = spawn(process.execPath, [...flags, '--eval', 'require("./pictureProcess.ts")'], {
      cwd: import.meta.dirname,
      stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
      serialization: 'advanced',
      env: { ...process.env, MALLOC_ARENA_MAX: '1', MALLOC_MMAP_THRESHOLD_: '65536', VIPS_CONCURRENCY: '1' },
    })
    // The server may end without waiting for it.
    decoder.unref()
    decoder.channel?.unref()
    decoder.on('error', () => {})
    return decoder
  }
}

/** Block by block, so that others have their turns in between. */
async function send(to: ChildProcess, blocks: Uint8Array[], kind: PictureKind) {
  for (let block = blocks.shift(); block && to.connected; block = blocks.shift())
    await new Promise<unknown>(done => to.send(block, done))
  if (to.connected) to.send(kind)
}
