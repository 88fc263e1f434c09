/*
 * Fills the summary box of the 147 challenge with a heading and one to three lines that appear one
 * after another. show147Summary picks the lines from the outcome, appends them, and sets their
 * texts before measuring them, since the shared left edge depends on a text width. Each line then
 * runs on its own timer, counted from the delay that the caller passes in.
 */
import type { DescOf, Item, ItemDesc, TextRun } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, GMXS, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { fade } from '../aim/buttons.ts'
import type { StageOverVO } from '../match/result.ts'
import { SCORE, text } from './layout.ts'
import { fadeLater } from './star.ts'

const WORDS = 34
/**
 * Font size of the figures, larger than the words around them so that they stand out within a
 * line.
 */
const NUMBER = 44
/** Ticks between the appearance of two lines. */
const STEP = 10

/** How far a player of the 147 challenge has come. */
interface DefeatInfo {
  score: number
  leftBalls: number
  /** Percentage of players that he has beaten, and that he would have beaten with one more pot. */
  rate: number | string
  nextRate: number | string
}

/** A line of text beside a picture, which appears letter by letter. */
interface DefeatLine extends Item {
  setTextEx(runs: readonly TextRun[]): void
  getTextW(): number
  show(pause: number): void
}

/**
 * Both items take about the same place. show147Summary displays one of them: the logo for a win
 * with both stars, otherwise the score.
 */
const HEADING: readonly ItemDesc[] = [
  text('ObjDefeatScore', 92, { pos: [0, -126], obj: SCORE }),
  {
    type: 'icon',
    id: 'HudKing',
    pos: [0, -130],
    w: 300,
    h: 120,
    ...MID,
    obj: { type: 'image', spl: GMXS, image: '147_logo_s' },
  },
]

/**
 * Icon and text start hidden, so a line stays invisible until show is called.
 */
function boxDefeatLine(ixo: Ixo, pos: readonly number[], image: string): DescOf<DefeatLine> {
  const { cssLib, ixoForm, page } = ixo
  const textOf = (line: Item) => line.requireItem('Text')
  return {
    pos,
    // Wide enough for the longest text.
    w: 740,
    h: 50,
    children: [
      {
        type: 'icon',
        id: 'Icon',
        pos: [30, 'FH/2'],
        w: 48,
        h: 48,
        anchor_h: 1,
        anchor_v: 1,
        display: 0,
        obj: { type: 'image', spl: GMXS, image },
        anis: [fade(10, 0, 0), { type: 'tmfx', mode: 'scale' }],
      },
      {
        type: 'icon',
        id: 'Text',
        pos: [66, 0],
        w: 'FW-40',
        h: 'FH',
        display: 0,
        obj: {
          type: 'text',
          color: WHITE,
          font: cssLib.txtFont.large,
          font_size: WORDS,
          align_v: 1,
          shader: 'shader://FontShdow2',
          shadow_color: [0, 0, 0, 0.5],
        },
      },
    ],
    setTextEx(this: Item, runs: readonly TextRun[]) {
      textOf(this).setTextEx(runs)
    },
    // Gives the width of the text alone, without the icon and its margin.
    getTextW(this: Item) {
      return textOf(this).getTextW()
    },
    // The fade is the icon's animation 0, which fadeLater uses, and the scaling is animation 1, so
    // their order in `anis` matters. Both wait `pause` ticks, as does the timer for the text,
    // which keeps picture, sound and letters together.
    show(this: Item, pause: number) {
      const icon = this.requireItem('Icon')
      const pop = icon.requireAni(1)
      fadeLater(icon, 0, EASE.out, pause)
      pop.setPause(pause)
      pop.startAni(4, [1.3, 1.3, 1.3], 10)
      const speak = () => {
        page.tqz.Audio.play(page.genPageURL('audio/mainui.wav'), { volume: 40 })
        const label = textOf(this)
        label.setDisplay(1)
        label.requireObj().setReadSpeed(1)
        label.requireObj().startRead()
      }
      ixoForm.setFrameout(pause, speak, this)
    },
  }
}

/** Shows how far a player of the 147 challenge has come. The challenge's screen calls this from `fillSummary`. */
export function show147Summary(ixo: Ixo, box: Item, delay: number, vo: StageOverVO, defeatInfo: DefeatInfo) {
  const { gameResult, starVO } = vo
  const { txtLib: t } = ixo
  const { score, leftBalls, rate, nextRate } = defeatInfo
  const runs = (before: string, number: string | number, after: string): TextRun[] => [
    { t: before, font_size: WORDS },
    { t: String(number), font_size: NUMBER },
    { t: after, font_size: WORDS },
  ]
  // Needs a win and both stars; a win with one of them gets the ordinary line and the score.
  const king = gameResult === 1 && starVO[0] && starVO[1]
  // Shared by a loss, where it is the second of three lines, and by any other result short of both
  // stars, where it stands alone.
  const beaten = ['2', runs(t.结算激励2_1, `${rate}%`, t.结算激励2_2)] as const
  const lines: readonly (readonly [string, TextRun[]])[] =
    gameResult === -1
      ? [
          ['1', runs(t.结算激励1_1, leftBalls, t.结算激励1_2)],
          beaten,
          ['3', runs(t.结算激励3_1, `${nextRate}%`, t.结算激励3_2)],
        ]
      : king
        ? [['2', [{ t: t.结算激励4, font_size: WORDS }]]]
        : [beaten]
  for (const child of HEADING) box.appendNewChild(child)
  const list = box.appendNewChild({ id: 'HudList' })
  // Lines are 50 apart, at -70, -20 and 30.
  const items = lines.map(([n, words], i) => {
    const line = list.appendNewChild<DefeatLine>(boxDefeatLine(ixo, [0, -70 + 50 * i], `icon_80_defeat${n}`))
    line.setTextEx(words)
    return line
  })
  const points = box.requireItem('ObjDefeatScore')
  points.setDisplay(king ? 0 : 1)
  // A win with the first star shows 147 in place of the score passed in.
  points.setText(gameResult === 1 && starVO[0] ? 147 : score)
  box.requireItem('HudKing').setDisplay(king ? 1 : 0)
  // Centres the block on its last line: a text 400 wide gives x = -230. All lines share this x, so
  // their pictures stand in one column. Each case above has at least one line, so there is always
  // a last one.
  const x = -items[items.length - 1].getTextW() / 2 - 30
  for (const [i, line] of items.entries()) {
    line.setPos([x, line.getPos()[1]])
    // With a delay of 8, three lines start after 8, 18 and 28 ticks.
    line.show(delay + STEP * i)
  }
}
