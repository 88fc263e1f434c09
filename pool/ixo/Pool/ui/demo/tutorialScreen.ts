import type { Handle } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../../game/ixo.ts'
import { GameUI, type StartVO, type TutorialVO } from '../../game/screen.ts'
import { roundButton } from '../aim/buttons.ts'
import { askYesNo } from '../askYesNo.ts'
import { Banner } from '../match/banner.ts'
import { cameraLayout, infoLayout } from '../match/layout.ts'
import { HintBox } from './hintBox.ts'

/** The lessons after the first one, in their order. */
const FURTHER = ['stDemoAim2', 'stDemoNote', 'stDemoAim3', 'stDemoBot'] as const
/** Pause between two lessons, ms. */
const PAUSE = 500

/** Base of the tutorials' screens: a table with a back button, and an overlay for the lessons. */
export abstract class TutorialScreen extends GameUI {
  declare readonly startVO: TutorialVO
  curDemo: 'stDemoAim' | (typeof FURTHER)[number] = 'stDemoAim'
  #nextTimer: Handle = 0
  readonly #banner: Banner
  #hints: HintBox | null = null

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    const { uiBox } = this
    ixo.gameUIBox = uiBox
    ixo.camBox = uiBox.requireItem('CamBox')
    ixo.camImg = uiBox.requireObj('CamImg')
    this.#banner = new Banner(uiBox.requireItem('InfoFrm'), ixo.ixoForm)
  }
  protected _createUI() {
    const css = this.ixo.cssLib
    const pos = [css.scrW - 60, 90 + css.uiTopGap]
    return this.newBox({
      id: 'UIBox',
      children: [
        roundButton('BtnMenu', 'btn_back', () => this.showMenu(), { pos, display: 0 }),
        cameraLayout('CamBox', 'CamImg', ['FW/2', 20 + css.uiTopGap], 'FW/2', 'FW/3'),
        infoLayout(css),
      ],
    })
  }
  /** The overlay is built at its first use, so that it lies above the controls. */
  get hints(): HintBox {
    this.#hints ??= new HintBox(this.ixo)
    return this.#hints
  }

  /** Gives both seats to the learner. */
  protected beginPlay() {
    const { ixo, appEnv, page } = this
    const photo = page.genPageURL('ixo/Pool/images/ai.png')
    const profile = { userId: 'NewPlayer', userName: ixo.txtLib.新玩家, gender: 'M', photo }
    const learner = appEnv.data.users.regUserInfo(profile)
    ixo.data.gameUsers = [learner, learner]
    appEnv.closePmt()
    ixo.lgcDemo.initDemo()
    ixo.gameEnv.gameRule = { aimAid: 2 }
    this.roundStart()
    this.startLesson()
  }
  protected abstract startLesson(): void

  /** A lesson ends with its shot, whatever the balls have done. */
  override shotJudged() {
    this.nextDemo()
  }
  nextDemo() {
    const { ixo, curDemo } = this
    this.showButtons()
    if (curDemo === 'stDemoAim') {
      this.finish({})
      return
    }
    const next = FURTHER.at(FURTHER.indexOf(curDemo) + 1)
    if (!next) {
      ixo.switchState(ixo.stOverOffline ?? null, 0, { winner: 'WIN' })
      return
    }
    this.curDemo = next
    this.#nextTimer = ixo.ixoForm.setTimeout(PAUSE, () => ixo.switchState(ixo[next], 0, {}), this)
  }

  /** Marks the tutorial's stage as won, and shows the result. */
  protected finish(logFields: Record<string, number>) {
    const { ixo, startVO } = this
    this.appEnv.createUserFBLogVO('EndDemo', logFields)
    startVO.subGame?.winGame(1, 1)
    ixo.switchState(ixo.stOverOffline ?? null, 0, { winner: 'WIN', demo: 1 })
  }
  protected override endPlay() {
    super.endPlay()
    this.ixo.ixoForm.clearTimeout(this.#nextTimer)
    this.hideButtons()
    this.#hints?.hideHintBox()
  }

  override showInfo(text: string) {
    this.#banner.showInfo(text)
  }
  override showButtons() {
    this.uiBox.requireItem('BtnMenu').setDisplay(1)
  }
  override hideButtons() {
    this.uiBox.requireItem('BtnMenu').setDisplay(0)
  }
  /** Asks whether to skip the tutorial. */
  showMenu() {
    askYesNo(this.appEnv, this.ixo.txtLib.跳过教学Info, () => this.closeGame(), this)
  }
  override goBack() {
    if (this.ixo.curState === this.ixo.stOverOffline) this.closeGame()
    else if (!this.isClosing) this.showMenu()
  }
}

export function tutorialOf({ uiGameUI }: Ixo): TutorialScreen {
  if (uiGameUI instanceof TutorialScreen) return uiGameUI
  throw new Error('a lesson needs the screen of a tutorial')
}
