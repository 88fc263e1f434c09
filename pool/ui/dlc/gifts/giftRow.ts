import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { appendRow } from '../../lists/lazyList.ts'
import { sceneRow } from '../../lists/rowParts.ts'

/** Tells the player that he has got a reward. */
export function celebrate(appEnv: AppEnv) {
  appEnv.dlgNotify.showNotify(appEnv.cssLib.txt.tips.领取成功)
  appEnv.loadAudio('GiftSound', 'audio/ge_gem.wav')
  appEnv.playAudio('GiftSound')
}

/** A row of the gift box that draws itself anew when its state changes. */
export abstract class GiftRow {
  readonly #row: Item

  constructor(
    readonly appEnv: AppEnv,
    box: ScrollBox,
    id: string,
    h: number,
  ) {
    this.#row = appendRow(box, { ...sceneRow(h, []), id })
  }
  /** Lets hubs drop the row once its screen is closed. */
  get deadOut() {
    return this.#row.deadOut
  }
  protected draw(children: readonly ItemDesc[]) {
    if (this.deadOut) return
    this.#row.clearChildren()
    for (const child of children) this.#row.appendNewChild(child)
  }
}
