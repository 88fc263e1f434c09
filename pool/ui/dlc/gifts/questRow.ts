/*
 * Shows the quest of the day in a row of the gift box and claims the reward of its current stage.
 * Building the row starts a request for the quest, with a loading title in the meantime, and the
 * answer decides between the quest, a request to log in and a retry button. The row keeps no copy
 * of the quest but reads it from the shared gift data. A successful claim ends in a new load,
 * which draws the next stage.
 */
import type { ItemDesc, ScrollBox } from '#host/hud/types.ts'
import type { dataDayQuest } from '#pool/data/gifts/dataDayQuest.ts'
import { DAY } from '#pool/data/time.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { MID, slices } from '../../css/layers.ts'
import { GOLD, UIXS } from '../../css/style.ts'
import { NAME, NOTE, TEXT_X, textBlock, textLine } from '../../lists/rowParts.ts'
import { celebrate, GiftRow } from './giftRow.ts'
import { claimButton, countdown, rewardBadges, rowTitle } from './rows.ts'

const ROW_H = 220
const LOWER_Y = 172
const STAGES = 3
const BAR_W = 250
/** A fill narrower than its round ends cannot be drawn. */
const MIN_FILL_W = 28
/**
 * Stars light up in this order: the lower left one, the lower right one, then the one above,
 * halfway between them.
 */
const STARS = [
  [54, 134],
  [118, 134],
  [86, 80],
]

/** The quest of the day: its three stages, the progress in the current one, and its reward. */
export class QuestRow extends GiftRow {
  constructor(appEnv: AppEnv, box: ScrollBox) {
    super(appEnv, box, 'LineQuest', ROW_H)
    this.loadQuest()
  }
  get dataQuest() {
    return this.appEnv.data.gifts.dataQuest
  }

  /**
   * Serves the first load, the retry button and the refresh after a claim alike.
   */
  loadQuest() {
    const { cssLib: css } = this.appEnv
    const { txt } = css
    this.draw([...stars(0), rowTitle(txt.正在加载)])
    this.dataQuest.NT_GetQuest(result => {
      // Read only after the answer has come. An answer of 'Done' without a quest is treated like a
      // failed request.
      const { curQuest } = this.dataQuest
      if (result === 'Done' && curQuest) return this.updateInfo(curQuest)
      // Checked before the network message, so a player who is not logged in gets no retry button.
      if (!this.appEnv.data.main.isLogin()) return this.draw([...stars(0), rowTitle(txt.error.先登录, 500)])
      const retry = claimButton(css, LOWER_Y, 'BtnRetry', txt.uiReg.重试, () => this.loadQuest())
      this.draw([...stars(0), rowTitle(txt.error.网络错误, 500), task(txt.error.检查网络), retry])
    }, this.appEnv)
  }

  updateInfo(quest: dataDayQuest) {
    const { cssLib: css, page } = this.appEnv
    const { gift: txt, quest: texts } = css.txt
    const { def, curStage } = quest
    const isOver = curStage >= STAGES
    // After the last stage curStage is 3, one past the end of the texts, so the text of stage 2
    // stays on show.
    const stage = Math.min(curStage, STAGES - 1)
    // The texts are looked up by a name that comes with the quest. If there is none for it, the
    // title falls back to the name itself and the task stays blank.
    const text: { name: string; info: readonly string[] } | undefined = Reflect.get(texts, def.codeName)
    const left = this.dataQuest.startTime + DAY - page.tqz.now()
    // A reward waiting to be claimed lights the star of its stage early: curStage 1 with
    // canClaemRewards 1 lights two stars.
    this.draw([
      ...stars(curStage + quest.canClaemRewards),
      rowTitle(text?.name ?? def.codeName),
      task(text?.info[stage] ?? ''),
      countdown(isOver ? txt.下次挑战 : txt.挑战倒计时, left),
      ...(isOver
        ? [textLine('Progress', [TEXT_X, LOWER_Y], 400, txt.挑战已完成, { ...NAME, size: 32, color: GOLD })]
        : this.#openStage(quest)),
    ])
  }
  #openStage({ def, curStage, counter, canClaemRewards }: dataDayQuest): ItemDesc[] {
    const { cssLib: css } = this.appEnv
    const { gift: txt } = css.txt
    // The fallback of 1 keeps the division for the progress bar defined when a stage has no goal.
    const goal = def.counterGoal[curStage] ?? 1
    return [
      textLine('', [TEXT_X, LOWER_Y], 120, txt.奖励, { ...NOTE, size: 24, shrink: true }),
      ...rewardBadges(def.rewards[curStage] ?? {}, TEXT_X + (css.lan === 'EN' ? 120 : 70), LOWER_Y),
      canClaemRewards
        ? claimButton(css, LOWER_Y, 'BtnGet', txt.领取, () => this.OnQuestRewardClick())
        : progressBar(counter / goal, `${txt.进度}${counter} / ${goal}`),
    ]
  }

  OnQuestRewardClick() {
    const { appEnv, dataQuest } = this
    const { tips } = appEnv.cssLib.txt
    // Taken before the request, because the log entry must name the stage that was claimed, while
    // the quest may have moved on by the time of the answer.
    const { def, curStage: stage } = dataQuest.curQuest ?? {}
    appEnv.busy(tips.领取礼包中)
    dataQuest.NT_ClaimRewards(result => {
      appEnv.endBusy()
      // After a network error the row stays as it is, so the button can be tapped again. Other
      // failures load the quest anew once the message is dismissed.
      if (result !== 'Done')
        return appEnv.inform(tips.领取失败, () => result === 'NTError' || this.loadQuest())
      appEnv.createUserFBLogVO('GetQuestReward', { Quest: def?.codeName, stage })
      celebrate(appEnv)
      appEnv.sfxFlash.show(null, null, [1, 1, 1, 0.3])
      this.loadQuest()
    }, appEnv)
  }
}

const task = (text: string) =>
  textBlock('Task', [TEXT_X, 80], `FW-${TEXT_X + 26}`, 58, text, { size: 24, shrink: true })

const stars = (lit: number) =>
  STARS.map(
    (pos, i): ItemDesc => ({
      type: 'icon',
      pos,
      w: 62,
      h: 62,
      ...MID,
      alpha: i < lit ? 1 : 0.4,
      obj: {
        type: 'image',
        spl: UIXS,
        image: 'img_gift_star',
        shader: i < lit ? 'shader://Image' : 'shader://ImageGray',
      },
    }),
  )

/**
 * The fill is share times 250 wide: 3 of 10 gives 75. A share of 0.05 would give 12.5 and is
 * raised to 28, while a share of 0 hides the fill altogether.
 */
const progressBar = (share: number, text: string): ItemDesc => ({
  type: 'icon',
  pos: [`FW-${BAR_W + 26}`, LOWER_Y + 2],
  w: BAR_W,
  h: 30,
  obj: slices(UIXS, 'img_giftstage_bar', [14, 0, 14, 0]),
  children: [
    {
      type: 'icon',
      w: Math.max(MIN_FILL_W, BAR_W * share),
      h: 30,
      display: share > 0,
      obj: slices(UIXS, 'img_giftstage_bg', [14, 0, 14, 0]),
    },
    textLine('Progress', [0, -18], BAR_W, text, { size: 24, color: GOLD, align: 1 }),
  ],
})
