import type { Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { dataSubGame } from '#pool/data/story/dataSubGame.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { cardFace, cardWidth, savedMark } from './cardLayout.ts'
import { STRIP_H } from './layout.ts'

/** The stage map, as its cards use it. */
export interface CardOwner {
  readonly listBox: ScrollBox
  /** The first stage that the last game has unlocked; 0 for none. */
  unlockedGameIdx: number
  OnStartNext(stage: dataSubGame): void
  OnStageClick(card: StageCard): void
  updateStarRate(): void
}

/** Ticks */
const FADE = 10
const PAN = 300
const PAN_DELAY = 60

const fade = (fade_scale: number) => [{ type: 'std', play_mode: 1, fade_scale }]

/** A stage in the strip. The chosen one is "hot": a larger card stands in its place. */
export class StageCard {
  /** The strip's item, once `describe`'s result was added. */
  uiBox!: Item
  #button!: Item
  /** Built when the stage is first chosen. */
  #hotCard: Item | null = null
  #isHot = false

  constructor(
    readonly owner: CardOwner,
    readonly stage: dataSubGame,
  ) {}

  describe(): ItemDesc {
    const card = this
    const { stage } = this
    const w = cardWidth(stage)
    const button: ItemDesc = {
      type: 'key',
      id: 'BtnStage',
      w: w - 20,
      h: 185,
      ...MID,
      enable: !stage.locked,
      down_scale: 0.95,
      audio_up: 'audio/button2.wav',
      anis: fade(1.2),
      children: cardFace(stage, 'small'),
      ...onTap(() => this.owner.OnStageClick(this)),
    }
    return {
      pos: [w / 2, STRIP_H / 2],
      w,
      h: 226,
      ...MID,
      children: [button],
      OnCreate() {
        card.uiBox = this
        card.#button = this.requireItem('BtnStage')
        stage.addHubView('StoryGame', this, event => card.OnStageNotify(event))
      },
    }
  }

  /** `random`, from 0 to 1, chooses the edge to which the picture pans. */
  setHot(isHot: boolean, random = 0) {
    if (isHot === this.#isHot) return
    this.#isHot = isHot
    this.owner.listBox.setItemHover(this.stage.stageIdx, isHot, 1)
    if (!isHot) {
      this.#hotCard?.fadeOut(FADE)
      this.#button.fadeIn(FADE)
      return
    }
    this.#hotCard ??= this.uiBox.appendNewChild({ id: 'HudHot', ...MID, display: 0, anis: fade(0.8) })
    this.#drawHot(this.#hotCard)
    this.#button.fadeOut(FADE)
    this.#hotCard.fadeIn(FADE)
    // A picture beside the stage's number has no room to pan.
    if (this.stage.def.picture) return
    const picture = this.#hotCard.requireItem('Picture')
    const [u, v, w, h] = picture.getTexUVWH()
    const edges = [
      [u, 0],
      [0, v],
      [1 - w, v],
      [u, 1 - h],
    ]
    picture
      .startUVWHAni([...edges[Math.floor(random * edges.length)], w, h], PAN, EASE.out)
      .setPause(PAN_DELAY)
  }
  showSaved(isSaved: boolean) {
    this.#hotCard?.requireItem('HudSaved').setDisplay(isSaved)
  }

  OnStageNotify(event: HubEvent<dataSubGame, 'StoryGame'>) {
    const { owner, stage } = this
    if (event === 'WinGame') return
    if (event === 'StartNext') {
      owner.OnStartNext(stage)
      return
    }
    if (event === 'Unlock') owner.unlockedGameIdx ||= stage.stageIdx
    this.#button.setEnable(!stage.locked)
    fill(this.#button, cardFace(stage, 'small'))
    if (this.#hotCard && this.#isHot) {
      const isSaved = !!this.#hotCard.requireItem('HudSaved').getDisplay()
      this.#drawHot(this.#hotCard)
      this.showSaved(isSaved)
    }
    owner.updateStarRate()
  }
  #drawHot(hotCard: Item) {
    fill(hotCard, [...cardFace(this.stage, 'hot'), savedMark(this.stage)])
  }
}

function fill(item: Item, children: readonly ItemDesc[]) {
  item.clearChildren()
  for (const child of children) item.appendNewChild(child)
}
