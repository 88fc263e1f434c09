import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { MedalDef } from '#pool/data/medals/data_defMedals.ts'
import { textIn } from '#pool/txt/language.ts'
import type { Medals } from '#protocol/records.ts'
import { screen } from '../../app/screens.ts'
import { centredButton, MID, onTap } from '../../css/layers.ts'
import { EASE, GOLD, SAND, UI, UIXS, WHITE } from '../../css/style.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'
import { gridRows } from '../../lists/grid.ts'
import { NAME, textLine } from '../../lists/rowParts.ts'
import { medalPicture } from '../me/strips.ts'

const MIN_CELL_W = 160
const CELL_H = 210
const PICTURE = 140
const PICTURE_Y = -28
const MAX_COUNT = 999
/**
 * Times of the gleam that runs over the medals, in ticks: the wait before it starts, the delays from cell to cell and
 * from row to row, and the time until a medal gleams again.
 */
const GLEAM = { first: 50, cell: 15, row: 56.25, every: 280 }
/** How a header comes in: from this far to the right, after a pause, in so many ticks. */
const SLIDE = { from: 100, pause: 30, ticks: 20 }

/** Every medal by category: in colour and with its count where a player holds it, else grey. */
class uiMedal extends uiPadUIPage<Medals> {
  protected _createUI() {
    return this.newPage({ title: this.txt.uiMineTab.勋章 })
  }
  override _OnFrmShowed() {
    const { scrW } = this.css
    const columns = Math.floor(scrW / MIN_CELL_W)
    const categories: MedalDef[][] = []
    for (const medal of Object.values(this.appEnv.def_medals)) {
      if (medal.cat) categories.push([])
      categories.at(-1)?.push(medal)
    }
    this.listBox.addItems(
      categories.flatMap((medals, i) => {
        const cells = medals.map((medal, index) => this.#cell(medal, scrW / columns, gleam(index, columns)))
        return [this.#header(i + 1), ...gridRows(cells, columns, scrW / columns, CELL_H)]
      }),
    )
  }

  #header(number: number): ItemDesc {
    const text = textIn(this.txt.uiMineTab, `勋章类型${number}`)
    const line = { type: 'image', spl: UIXS, image: 'img_line_r' } as const
    const header: ItemDesc = {
      w: 'FW',
      h: 'FH',
      display: 0,
      anis: [{ type: 'std', play_mode: 1, pos_mode: 1, fade_pos: [SLIDE.from, 0, 0], fade_alpha: 0 }],
      OnCreate(this: Item) {
        this.fadeIn(SLIDE.ticks)
        this.requireAni(0).setPause(SLIDE.pause)
      },
      children: [
        textLine('', [26, 50], 300, text, NAME),
        { type: 'icon', pos: [320, 50], w: 'FW-340', h: 4, obj: line },
      ],
    }
    return { w: 'FW', h: 100, children: [header] }
  }
  #cell(medal: MedalDef, w: number, gleamOn: (picture: string) => ItemDesc): ItemDesc {
    const count = Math.max(0, this.initVO[medal.codeName]?.num ?? 0)
    const isCounted = count > 0 && medal.type !== 'swich'
    const address = medalPicture(this.appEnv, medal.codeName)
    const shader = count ? 'shader://Image' : 'shader://ImageGray'
    const place = { type: 'icon', pos: [0, PICTURE_Y], w: PICTURE, h: PICTURE, ...MID } as const
    // The name is light, so the ribbon below it is a dark shade of its colour.
    const ribbon = count ? medal.color.map((part, i) => (i < 3 ? part * 0.42 : part)) : [0.2, 0.18, 0.16, 1]
    const countText = count > MAX_COUNT ? `x${MAX_COUNT}+` : `x${count}`
    return {
      ...centredButton([0, 0], medal.codeName, w, CELL_H),
      down_scale: 0.95,
      audio_down: count ? 'audio/button6.wav' : 'audio/button2.wav',
      children: [
        { ...place, alpha: count ? 1 : 0.5, obj: { type: 'image', tex_url: address, shader } },
        { ...place, alpha: count ? 1 : 0.3, ...gleamOn(address) },
        {
          type: 'icon',
          pos: [0, 66],
          w: w - 2,
          h: 46,
          ...MID,
          obj: { type: 'image', spl: UI, image: 'ui_medal_riband', color: ribbon },
        },
        textLine('', [-68, 62], 136, medal.name, {
          size: 22,
          align: 1,
          shrink: true,
          color: count ? WHITE : SAND,
        }),
        ...(isCounted
          ? [
              textLine('Count', [w / 2 - 106, 20], 100, countText, {
                ...NAME,
                size: 28,
                color: GOLD,
                align: 2,
              }),
            ]
          : []),
      ],
      ...onTap(() => this.appEnv.tell(isCounted ? `${medal.name} (${count})` : medal.name, medal.info)),
    }
  }
}

/** A light that sweeps over a medal now and then. It goes through the rows in turn, every second one backwards. */
function gleam(index: number, columns: number) {
  const [row, column] = [Math.floor(index / columns), index % columns]
  const isBackwards = row % 2 === 1
  const turn = isBackwards ? columns - 1 - column : column
  const pause = GLEAM.first + Math.floor(row * GLEAM.row + turn * GLEAM.cell)
  const [tex_u, tex_uw] = isBackwards ? [2, -1] : [1, 1]
  return (picture: string): ItemDesc => ({
    blend_mode: 2,
    obj: { type: 'mskimg', tex_url: 'images/img_bagelit.png', msk_url: picture, tex_u, tex_uw },
    OnCreate(this: Item) {
      this.startUVAni(tex_u, 0, tex_u - 2, 0, EASE.out, 30, -1, GLEAM.every).setPause(pause)
    },
  })
}

declare module '../../app/screens.ts' {
  interface Screens {
    uiMedal: Medals
  }
}
export default screen('uiMedal', uiMedal)
