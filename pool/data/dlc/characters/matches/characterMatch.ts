import type { Page } from '#host/types.ts'
import type { RuleLogic, ShotLog } from '#pool/ixo/Pool/game/rules/types.ts'
import type { MatchStage, TalkKey } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { GameEnv } from '#pool/ixo/Pool/game/table/gameEnv.ts'
import type { Say } from '#pool/txt/language.ts'
import type { StageInfo } from '../../../story/defs.ts'
import { sayOf } from '../cast.ts'
import { CharacterStage, type StarPlan } from '../characterStage.ts'
import { lightFires } from '../fire.ts'
import { type StarListStyle, starInfo } from '../starInfo.ts'
import { type Opponent, opponentUser } from './opponents.ts'
import { matchRules } from './ruleTexts.ts'
import { type MatchGoal, matchStar, newFacts, potsOf } from './stars.ts'
import { matchTalks } from './talks.ts'

/** Texts that replace those made from a match's rule and goals. */
export interface MatchTexts {
  name?: string
  rules?: string
  /** The condition of the first star. The rule dialog may word it otherwise. */
  win?: string
  winInRules?: string
  /** The condition of the third star. */
  third?: string
  /** Style of the star list. Only the list in the rule dialog shows its `between`. */
  starList?: StarListStyle
}

/** What differs between matches. */
export interface Match extends Pick<MatchStage, 'keep8Ball' | 'hiScore' | 'gameEnvInitVO'> {
  against: Opponent
  balls: 8 | 9
  rule: MatchStage['rule'] & { dizzy: number }
  goals: readonly [second: MatchGoal, third: MatchGoal]
  texts?(t: Say, match: Match): MatchTexts
  fire?: Parameters<typeof lightFires>[1]
}

/** The start record of a match against a character. */
export class CharacterMatch extends CharacterStage<RuleLogic> implements MatchStage, StageInfo {
  readonly mode: string
  readonly rule: MatchStage['rule']
  readonly aiUser
  readonly talks
  readonly keep8Ball
  readonly hiScore
  readonly gameEnvInitVO
  protected readonly stars: StarPlan<RuleLogic>
  readonly #facts = newFacts()
  readonly #fire
  readonly #starList

  constructor(
    page: Page,
    readonly codeName: string,
    match: Match,
  ) {
    super(page)
    const t = sayOf(page)
    const texts = match.texts?.(t, match) ?? {}
    const {
      rules = matchRules(t, match),
      win = t('获得胜利。', 'Win the match.', '獲得勝利。'),
      starList,
    } = texts
    this.name = texts.name ?? this.name
    this.mode = `${match.balls}Ball`
    this.aiUser = opponentUser(page, match.against)
    this.talks = matchTalks(t, codeName)
    this.keep8Ball = match.keep8Ball
    this.hiScore = match.hiScore
    this.gameEnvInitVO = match.gameEnvInitVO
    this.#fire = match.fire
    const [second, third] = match.goals.map(goal => matchStar(t, goal, this.aiUser.userName, this.#facts))
    third.text = texts.third ?? third.text
    this.stars = [win, second, third]
    this.#starList = { ...starList, between: undefined }
    // Whether the rules or a star mention the master view.
    const tellsOfMasterView =
      match.rule.limitGemNum !== undefined || match.goals.some(([kind]) => kind === 'noMasterView')
    const infoEx = starInfo(t, [texts.winInRules ?? win, second.text, third.text], [1, 1], starList)
    this.rule = {
      ai: 2,
      aimAid: 2,
      startShow: 1,
      placeCue: 1,
      showLine: 1,
      masterButton: tellsOfMasterView ? 1 : 0,
      info: rules,
      infoEx,
      ...match.rule,
    }
  }

  /** Lights the stars as the match stands, whatever the caller asks for. */
  override getStarInfo() {
    const [win, second, third] = this.stars
    return starInfo(sayOf(this.page), [win, second.text, third.text], this.getWinStar(), this.#starList)
  }
  resetGame() {
    Object.assign(this.#facts, newFacts())
  }
  override OnGameEnvLoaded(env: GameEnv) {
    lightFires(env, this.#fire)
  }
  OnUseMaster() {
    this.#facts.useMaster = true
  }
  startCheckLog(logic: RuleLogic, logs: readonly ShotLog[]) {
    if (logic.curPlayerIdx) return
    const pots = potsOf(logic, logs)
    this.#facts.multiPocket ||= pots.length > 1
    this.#facts.passedPocket ||= pots.some(pot => pot.isCombination)
  }

  OnUserDrop() {
    const facts = this.#facts
    facts.maxComboNum = Math.max(facts.maxComboNum, ++facts.comboNum)
    this.showTalk('userDrop')
  }
  OnUserFoul() {
    this.#facts.userFoul = true
    this.#endRow('userFoul')
  }
  OnAIDrop() {
    this.#facts.aiPotBall = true
    this.#endRow('aiDrop')
  }
  OnAIFoul() {
    this.#endRow('aiFoul')
  }
  OnUserTurn() {
    this.#endRow('userTurn')
  }
  OnAITurn() {
    this.#endRow('aiTurn')
  }
  #endRow(talk: TalkKey) {
    this.#facts.comboNum = 0
    this.showTalk(talk)
  }
}

/** The scripts of a campaign, from matches by their codes. */
export const matchScripts = (matches: Readonly<Record<string, Match>>) =>
  Object.fromEntries(
    Object.entries(matches).map(([code, match]) => [
      code,
      (page: Page) => new CharacterMatch(page, code, match),
    ]),
  )
