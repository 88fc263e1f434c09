/** A build target: a group of generated files that is rebuilt when one of its sources changes. */
export interface Target {
  name: string
  /** Files and folders that the result depends on, relative to the project's folder. */
  sources: string[]
  /** Anything else that it depends on, such as the characters of all texts. */
  inputs?(): string
  build(out: Output): Promise<void>
}

/** Where a target writes. File names are those that scripts use, relative to `public/pool`. */
export interface Output {
  /**
   * Pictures enter `sheets.json` with their natural size: half their pixels if they are marked as 144 dpi, else one
   * page unit per pixel.
   */
  file(name: string, data: Uint8Array | string): Promise<void>
  /** Skips `build` if its files were last built from the same `inputs` (bytes, or anything that JSON can hold). */
  cached(inputs: unknown[], build: (out: Output) => Promise<void>): Promise<void>
}
