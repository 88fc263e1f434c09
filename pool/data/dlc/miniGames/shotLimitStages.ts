/*
 * Defines the stages that are played for a fixed number of shots, and exports a factory for each
 * under its stage code. A factory builds a record for the given page, with the texts in that
 * page's language. During play the On... handlers make the character speak, and a foul is also
 * remembered in userFoul. The star conditions read that flag and the coin count when they are
 * called, and resetGame clears the flag for the next attempt.
 */
import type { Page } from '#host/types.ts'
import type { ShotLimit } from '#pool/ixo/Pool/game/shotLimit/lgc_shk.ts'
import type { CoinStage, SoloRules } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { Say } from '#pool/txt/language.ts'
import { type Host, hostUser, sayOf } from '../characters/cast.ts'
import { CharacterStage, type StarPlan } from '../characters/characterStage.ts'
import { soloTalks } from '../characters/soloTalks.ts'

interface Plan extends Required<ShotLimit> {
  host: Host
  aimAid: number
}

/**
 * maxShot also sets the coins needed for the third star and appears in the star texts: CTAiMa_0_2
 * allows 9 shots and asks for 9 coins.
 */
const PLANS: Readonly<Record<string, Plan>> = {
  CTAJian_0_1: { host: 'AJian', ballPosFactor: 0.5, maxShot: 6, aimAid: 2 },
  CTAiMa_0_2: { host: 'AiMa', ballPosFactor: 0.8, maxShot: 9, aimAid: 2 },
  // From a shorter run-up the cue ball would stop just before the first coin.
  CTDaiJueYe_0_1: { host: 'DaiJueYe', ballPosFactor: 0.27, maxShot: 12, aimAid: 1 },
}

/** Shot-limit stages have no spin, so the character gives no advice about it. */
const talksOf = (t: Say) => ({
  ...soloTalks(t),
  userDrop: t(
    ['不错啊，连续进球可以获得高分哦。', '这个球进的漂亮！你真有两下子。'],
    ['Nice! Combo-pots can get you a higher score!', 'This one is goooooood! Well played!'],
    ['不錯啊，連續進球可以獲得高分哦。', '這個球進的漂亮！你真有兩下子。'],
  ),
  userFoulC: [
    t(
      '白球落袋是要罚分的，同时获得的金币也是无效的。',
      'It will be a foul if the cue ball is potted and the coins you get will not be counted.',
      '白球落袋是要罰分的，同時獲得的金幣也是無效的。',
    ),
  ],
  userFoul: t(
    ['看来对白球的控制，你还要多练习练习。', '白球落袋可是要罚分的哦。'],
    [
      'Bad luck! You need more practice.',
      'It will be a foul if the cue ball is potted and your score will be deducted.',
    ],
    ['看來對白球的控制，你還要多練習練習。', '白球落袋可是要罰分的哦。'],
  ),
})

/** The start record of a shot-limit stage. Playing all shots wins it; the two other stars ask for more. */
export class ShotLimitStage extends CharacterStage<SoloRules> implements CoinStage, ShotLimit {
  readonly mode = 'Shk'
  readonly hiScore = 1
  readonly showCoin = 2
  readonly exStarInfo = 1
  readonly aiUser
  readonly infoUser
  readonly ballPosFactor
  readonly maxShot
  readonly rule: CoinStage['rule']
  readonly talks
  protected readonly stars: StarPlan<SoloRules>
  userFoul = false

  constructor(
    page: Page,
    readonly codeName: string,
    { host, ballPosFactor, maxShot, aimAid }: Plan,
  ) {
    super(page)
    const t = sayOf(page)
    this.aiUser = hostUser(page, host)
    this.infoUser = this.aiUser.userId
    this.ballPosFactor = ballPosFactor
    this.maxShot = maxShot
    const info = t(
      '打满限定杆数，连续进球可以获得高分。',
      `Make ${maxShot} shots. Combo-pots can get a higher score.`,
      '打滿限定杆數，連續進球可以獲得高分。',
    )
    this.rule = { aimAid, info, startShow: 1 }
    this.talks = talksOf(t)
    // The first star is a bare text without a condition, as winning the stage earns it; the other
    // two bring their own test.
    this.stars = [
      t('打满限定杆数。', `Make ${maxShot} shots.`, '打滿限定杆數。'),
      {
        text: t('白球没有落袋。', 'Cue ball should not be potted.', '白球沒有落袋。'),
        // An arrow function, so that it reads the flag of this record at the time of the call and
        // not its value at construction.
        isMet: () => !this.userFoul,
      },
      {
        text: t(`玩家获得${maxShot}个金币。`, `Collect ${maxShot} coins.`, `玩家獲得${maxShot}個金幣。`),
        isMet: logic => logic.curCoin >= maxShot,
      },
    ]
  }

  /**
   * Without this, a foul in one attempt would still cost the second star in the next.
   */
  resetGame() {
    this.userFoul = false
  }
  /**
   * Has no condition to check: neither fouls nor a low coin count turn the result into a loss.
   */
  checkWin() {
    return 1 as const
  }
  OnUserDrop() {
    this.showTalk('userDrop')
  }
  OnUserFoul() {
    // Stays set for the rest of the attempt, so later shots without a foul do not win the star
    // back.
    this.userFoul = true
    // The variant with C is for a shot that collected coins, and tells the player that they do not
    // count. Without a logic object the plain line is used.
    this.showTalk(this.logic?.shotCoin ? 'userFoulC' : 'userFoul')
  }
  OnUserTurn() {
    this.showTalk(this.logic?.shotCoin ? 'userTurnC' : 'userTurn')
  }
}

/** The shot-limit stages, for a campaign's `scripts`. */
export const shotLimitStages = Object.fromEntries(
  Object.entries(PLANS).map(([code, plan]) => [code, (page: Page) => new ShotLimitStage(page, code, plan)]),
)
