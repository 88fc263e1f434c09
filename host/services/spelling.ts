/** Sort keys of Chinese names. The dictionary is large: it comes with the first script that needs it. */
export class Spelling {
  #pinyin: ((text: string) => string) | null = null

  /** `loadCode` loads code that the build has put into a file with this name. */
  constructor(readonly loadCode = <T>(_name: string, get: () => Promise<T>) => get()) {}

  async load() {
    if (this.#pinyin) return
    const { pinyin } = await this.loadCode('spelling', () => import('pinyin-pro'))
    this.#pinyin = text => pinyin(text, { toneType: 'none', separator: '', nonZh: 'consecutive' })
  }

  /** Each Chinese character becomes its pinyin in lower case, all else stays. */
  readonly spell = (text: string) => this.#pinyin?.(text) ?? text
}
