/*
 * Builds the description of a contest tile, a large button that holds the emblem and a box with
 * the name and a line of state text. The two operations are spread into the same description and
 * work on the finished item through `this`. `showInit` plays the entrance: the tile moves to its
 * place while its parts fade in one after another. `setBtnEnable` switches the button and shows
 * the state.
 */
import type { Item, ItemDesc, Key } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { IXOUI } from '#pool/ui/css/style.ts'
import { button, emblem, label } from './roomLayout.ts'

const SIZE = 300
/** Each part that fades in when the tile appears: its id, then delay and duration in ticks. */
const ENTRANCE = [
  ['BtnRoom', 20, 10],
  ['HudToken', 50, 30],
  ['BoxInfo', 60, 30],
  ['TxtName', 80, 30],
  ['TxtState', 80, 30],
] as const

export interface RoomTile extends Item {
  setBtnEnable(enable: boolean, state: string): void
  showInit(): void
}

const fading = (scale = 1) => ({ type: 'std', play_mode: 1, fade_scale: scale, fade_alpha: 0 }) as const

/** A square tile for the contest of a period, 1 to 3; the tab shows cards. Uncalled. */
export function boxDPARoom(
  [x, y]: readonly [number, number],
  period: number,
  name: string,
  tap: () => void,
): ItemDesc {
  // `label` sets its own position for the middle of a button, so `pos` must come after the spread.
  // The x stays the same: 22 - 260 / 2 = -108.
  const line = (id: string, top: number, text: string, size: number): ItemDesc => ({
    ...label(id, 260, text, size),
    pos: [-108, top],
    anis: [fading()],
  })
  const tile = button('BtnRoom', [0, 0], [SIZE, SIZE], tap, {
    down_scale: 0.98,
    audio_up: '',
    audio_down: 'audio/button6.wav',
    state_up: { type: 'image', spl: IXOUI, image: 'img_room_bg' },
    anis: [fading(0.5)],
    children: [
      { ...emblem(period), id: 'HudToken', w: 220, h: 220, anis: [fading()] },
      {
        type: 'icon',
        id: 'BoxInfo',
        pos: [0, 132],
        w: 260,
        h: 120,
        ...MID,
        obj: { type: '3x3', spl: IXOUI, image: 'box_rndbox20mx', size3x3: [32, 32, 32, 32] },
        anis: [fading()],
        children: [line('TxtName', -24, name, 32), line('TxtState', 22, '- - - - -', 28)],
      },
    ],
  })
  // Both methods look up parts through `this`, so they have to be called on the item itself and
  // not be passed on as bare functions.
  const operations: Pick<RoomTile, 'setBtnEnable' | 'showInit'> & ThisType<Item> = {
    setBtnEnable(enable, state) {
      this.requireItem<Key>('BtnRoom').setEnable(enable)
      this.requireItem('HudToken').setColor([1, 1, 1, enable ? 1 : 0.5])
      this.requireItem('TxtState').setText(state)
    },
    showInit() {
      // The tile starts at a fifth of its offset: one that belongs at [300, 100] sets out from
      // [60, 20].
      this.setPos([0.2 * x, 0.2 * y])
      this.requireAni(0).setPause(30)
      this.requireAni(0).startAniEx([x, y], 1, 1, 10)
      // Each id listed in ENTRANCE needs an item below the tile whose first animation is a fade,
      // as the `anis` above provide.
      for (const [id, pause, ticks] of ENTRANCE) {
        const part = this.requireItem(id)
        part.setDisplay(0)
        part.requireAni(0).setPause(pause)
        part.fadeIn(ticks)
      }
    },
  }
  return { pos: [x, y], w: SIZE, h: SIZE, ...MID, anis: [{ type: 'std' }], children: [tile], ...operations }
}
