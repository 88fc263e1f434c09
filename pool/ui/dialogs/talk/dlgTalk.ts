import type { Item, ScrollBox, TextRun } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import type { ScoreReply } from '#pool/data/lobby/requests.ts'
import { textIn } from '#pool/txt/language.ts'
import type { Answered, PromptDialog } from '../../app/prompt/prompt.ts'
import type { CssLib } from '../../css/app_css.ts'
import type { AskButton } from '../../css/buttons.ts'
import { EASE } from '../../css/style.ts'
import { TINTS } from '../../css/veil.ts'
import { CLOSE_TICKS, Popup } from '../popup.ts'
import { playCup, spinGlow } from './cup.ts'
import { scoreRows } from './scores.ts'
import { BUTTON_X, RANKS_W, stOverOffline, talkLayout } from './talkLayout.ts'

/** The answer: 1, 0 and 2 for the three buttons, -1 for a tap beside them. */
type TalkResult = -1 | 0 | 1 | 2
const RESULTS = { Btn1: 1, Btn2: 0, Btn3: 2 } as const
const BUTTONS = ['Btn1', 'Btn2', 'Btn3'] as const
const RESULT_Y = -100
/** How far the picture in the result's video reaches from its centre, with a gap above it. */
const CUP = { above: 250, below: 105 }

interface TalkVO extends Answered<[result: TalkResult, param: unknown]> {
  /** Code of the stage; also the character's name when `pic` is absent. */
  codeName: string
  pic?: string
  /** Text of the box at the top. */
  info?: string
  infoEx?: readonly TextRun[]
  /** What the character says. */
  talk?: string
  talkEx?: readonly TextRun[]
  /** The text table with the buttons' captions, when it is not the app's. */
  btnTexts?: object
  /** Keys of the buttons' captions in the text table. */
  btn1?: string
  btn2?: string
  btn3?: string
  /** Result of the stage: 1 won, -1 lost. */
  gameResult?: -1 | 0 | 1
  gameResultSound?: string
  /** Whether the second and the third star have been earned. */
  starVO?: readonly unknown[]
  /** Badges that the stage has brought; `ixo` lays them out. */
  bages?: object
  ixo?: { utBages: { addBages(list: Item, bag: object): void } }
  /** With 1, the dialog shows the friends' best scores. */
  showRank?: 0 | 1
  funcParam?: unknown
  /** Called when the dialog disappears, also when another one replaces it. */
  OnLeave?(): void
}

/** A character of the story speaks; after a stage the dialog plays its result first. */
class dlgTalk extends Popup<[result: TalkResult, param: unknown], TalkVO> {
  readonly name = 'dlgTalk'
  isWinner: 0 | 1 = 0
  /** 1 while badges wait for the end of the video. Until then taps beside the buttons don't count. */
  needAddBages: 0 | 1 = 0
  hudResult: Item | null = null

  protected layout(css: CssLib) {
    return talkLayout(css, button => {
      if (button) this.closeDlg(RESULTS[button])
      // The buttons slide away, so the second tap of a double tap lands beside them.
      else if (!this.needAddBages && !this.closing) this.closeDlg(-1)
    })
  }

  protected override fadeIn() {
    this.fade.OnFadeDone = shown => {
      if (shown) this.#startTalk()
    }
    this.fade.fadeIn(20, EASE.linear)
    this.uiBox.requireItem('Talk').requireAni(0).fadeIn(23, EASE.linear)
  }
  protected override fadeOut() {
    this.fade.fadeOut(CLOSE_TICKS)
    this.uiBox.requireItem('Talk').requireAni(0).fadeOut(23, EASE.linear)
    const ranks = this.uiBox.requireItem('HudRank')
    if (ranks.getDisplay()) ranks.requireAni(0).fadeOut(10, EASE.linear)
    this.#dropResult()
  }
  #dropResult() {
    if (this.hudResult) this.uiBox.requireItem('BoxBg').removeChild(this.hudResult)
    this.hudResult = null
  }

  protected fill(vo: TalkVO) {
    this.isWinner = 0
    this.needAddBages = vo.bages && vo.gameResult ? 1 : 0
    this.#dropResult()
    this.#showCharacter(vo)
    this.#showTexts(vo)
    this.#showButtons(vo)
    this.uiBox.requireItem<ScrollBox>('HudRank').clearItems()
    this.uiBox.requireItem('HudRank').setDisplay(0)
    this.uiBox.requireItem<ScrollBox>('BoxBage').clearItems()
    this.uiBox.requireItem('Veil').setDisplay(vo.gameResult ? 1 : 0)
    if (vo.gameResult) this.#showResult(vo)
    const { ixos } = this.appEnv.data
    if (vo.showRank) ixos.Pool.NT_GetOfflineScore(vo.codeName, this.OnScores, this)
  }
  override leave(_next?: PromptDialog | null) {
    super.leave()
    this.#dropResult()
    this.dlgVO.OnLeave?.()
    if (this.isWinner && this.page.tqz.random() > 0.5) this.page.tqz.AdSystem?.popup?.()
  }

  /** Shows the character's picture as soon as it has loaded. */
  #showCharacter({ pic, codeName, showRank, bages }: TalkVO) {
    const girl = this.uiBox.requireItem('HudGirl')
    // On a short page the full size would cover the lower row of badges.
    const besideBadges = Math.min(384, this.appEnv.cssLib.scrH / 2 - 427)
    const size = bages ? besideBadges : showRank ? 384 : 512
    girl.setDisplay(0)
    girl.setW(size)
    girl.setH(size)
    girl.requireObj().OnLoad = ok => girl.setDisplay(ok)
    girl.setTexURL(this.page.genURL(`ixo/Pool/images/Story/${pic ?? codeName}_512.png`))
  }
  #showTexts({ info, infoEx, talk, talkEx }: TalkVO) {
    const note = this.uiBox.requireItem('TxtInfo')
    if (info) note.setText(info)
    else if (infoEx) note.setTextEx(infoEx)
    this.uiBox.requireItem('BoxInfo').setDisplay(info || infoEx ? 1 : 0)

    const line = this.uiBox.requireItem('TxtTalk')
    if (talk || !talkEx) line.setText(talk)
    else line.setTextEx(talkEx)
    line.requireObj().setDisplay(0)
  }
  #startTalk() {
    const line = this.uiBox.requireItem('TxtTalk').requireObj()
    line.setDisplay(1)
    line.setReadSpeed(1.5)
    line.startRead()
  }
  #showButtons(vo: TalkVO) {
    const txt = vo.btnTexts ?? this.appEnv.cssLib.txt
    const alone = vo.btn1 && !vo.btn2 && !vo.btn3
    for (const id of BUTTONS) {
      const name = vo[id === 'Btn1' ? 'btn1' : id === 'Btn2' ? 'btn2' : 'btn3']
      const button = this.uiBox.requireItem(id)
      button.setText(name && textIn(txt, name))
      button.setDisplay(name && !(this.needAddBages && id !== 'Btn3') ? 1 : 0)
      button.setPos([id === 'Btn1' && alone ? 0 : BUTTON_X[id], button.getPos()[1] ?? 0])
    }
  }

  #showResult({ gameResult, gameResultSound, starVO = [], showRank }: TalkVO) {
    const { tqz } = this.page
    const { cssLib } = this.appEnv
    if (gameResultSound) tqz.Audio.play(`audio/${gameResultSound}.wav`)
    const w = cssLib.scrW - (showRank ? RANKS_W : 0)
    const panel = this.uiBox.requireItem('BoxBg').appendNewChild(stOverOffline([0, RESULT_Y, 0], w))
    this.hudResult = panel
    const won = gameResult === 1
    this.isWinner = won ? 1 : 0
    this.uiBox.requireItem('Tint').setColor(won ? TINTS.gold : TINTS.red)
    const showStars = () => {
      this.#fitCup(panel.requireItem('BoxCup'))
      if (!won) return
      for (const i of [1, 2, 3]) {
        const star = panel.requireItem(`Star${i}`)
        if (i > 1 && !starVO[i - 2]) star.setShader('shader://ImageGray')
        star.requireAni(0).fadeIn(0, EASE.overshoot)
      }
    }
    panel.requireItem('Video').requireObj().onVideoPlayDone = () => {
      spinGlow(panel.requireItem('ImgGlow'), 0.01 + tqz.random() * 0.01)
      if (this.needAddBages) this.addBages()
    }
    playCup(panel, won ? 'win' : 'lose', cssLib, showStars)
  }
  /** On a short page the cup shrinks towards its caption, so that it stays below the list of stars. */
  #fitCup(cup: Item) {
    const info = this.uiBox.requireItem('BoxInfo')
    if (!info.getDisplay()) return
    const [x, y] = cup.getPos()
    const room = RESULT_Y + y + CUP.below - info.getPos()[1] - info.getH()
    const scale = Math.min(Math.max(room / (CUP.above + CUP.below), 0.5), 1)
    cup.setScale(scale)
    cup.setPos([x, y + CUP.below * (1 - scale)])
  }
  /** Lays out the badges that the stage has brought, and shows the first two buttons again. */
  addBages() {
    const { bages, ixo, btn1, btn2 } = this.dlgVO
    this.needAddBages = 0
    if (btn1) this.uiBox.requireItem<AskButton>('Btn1').adFade.fadeIn(0, EASE.overshoot)
    if (btn2) this.uiBox.requireItem<AskButton>('Btn2').adFade.fadeIn(0, EASE.overshoot)
    if (!bages) return
    this.page.tqz.DBOut(`Will add bages: ${this.page.tqz.toJSON(bages)}`)
    ixo?.utBages.addBages(this.uiBox.requireItem('BoxBage'), bages)
  }

  OnScores(msg: string, reply: ScoreReply | null) {
    const { appEnv } = this
    if (
      msg !== 'Done' ||
      !reply ||
      reply.game !== this.dlgVO.codeName ||
      appEnv.curPmt !== this ||
      this.closing
    )
      return
    const { scrW, scrH, topGap, uiTopGap } = appEnv.cssLib
    const list = this.uiBox.requireItem<ScrollBox>('HudRank')
    const info = this.uiBox.requireItem('BoxInfo')
    const top = info.getDisplay() ? info.getH() : 0
    list.clearItems()
    list.addItems(scoreRows(appEnv, reply))
    list.setTopSpace(30, 0)
    list.setH(scrH - top - this.uiBox.requireItem('BoxTalk').getH() - topGap - 10)
    list.setPos([scrW - RANKS_W, top + topGap - 10 + uiTopGap])
    list.requireAni(0).fadeIn(10)
  }

  closeDlg(result: TalkResult) {
    this.close(result, this.dlgVO.funcParam)
  }
  /** Answers for the back key: "Cancel" where there is such a button, else "OK". */
  goBack() {
    if (!this.needAddBages && !this.closing) this.closeDlg(this.dlgVO.btn2 === '取消' ? 0 : 1)
  }
}

declare module '../../app/app_env.ts' {
  interface AppEnv {
    dlgTalk: dlgTalk
  }
}
export default ({ appEnv }: Page) => {
  appEnv.dlgTalk = new dlgTalk(appEnv.page)
  appEnv.addLiveState(appEnv.dlgTalk)
}
