/** A GL fence, which tells whether the GPU has finished the commands issued before it. */
export class GpuFence {
  readonly #gl: WebGL2RenderingContext
  #fence: WebGLSync | null = null

  constructor(gl: WebGL2RenderingContext) {
    this.#gl = gl
  }

  /** Inserts the fence after all commands issued so far. */
  insert(): void {
    const gl = this.#gl
    gl.deleteSync(this.#fence)
    this.#fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0)
    gl.flush()
  }

  get signaled(): boolean {
    const gl = this.#gl
    if (!this.#fence || gl.isContextLost()) return true
    if (gl.getSyncParameter(this.#fence, gl.SYNC_STATUS) !== gl.SIGNALED) return false
    gl.deleteSync(this.#fence)
    this.#fence = null
    return true
  }
}
