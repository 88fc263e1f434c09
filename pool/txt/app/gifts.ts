/*
 * Supplies the wording for gifts, the daily sign-in and the details of a gift in simplified
 * Chinese, English and traditional Chinese, passed in that order. Both exported functions take a
 * `t` and build a fresh table, so nothing is kept between calls. An entry that needs a number or a
 * name passes functions instead of strings, and its three versions must read their arguments in
 * the same order. The activity entries in the details table share the shape type, amount, extra,
 * so they can be called alike; arguments a text does not use start with an underscore.
 */
import { type Say, s } from '../language.ts'
import { count } from './times.ts'

/**
 * The sign-in texts are spread in last, so a key of the same name in `signIn` would replace one
 * listed above it. `signIn` is a `const` declared further down, which works because it is read
 * when `gift` is called; calling `gift` while this module is still loading would throw.
 */
export const gift = (t: Say) => ({
  礼包: t('礼包', 'Gifts', '禮包'),
  发送礼包时间: t('礼包发送时间', 'Time', '禮包發送時間'),
  详情: t('详情', 'Detail', '詳情'),
  领取: t('领取', 'Reclaim', '領取'),
  清除: t('删除', 'Delete', '刪除'),
  礼包详情: t('礼包详情', 'Detail', '禮包詳情'),
  领取礼包: t('领取礼包', 'Reclaim', '領取禮包'),
  没有礼包: t('当前还没有任何礼包哦！', 'No gift available.', '當前還沒有任何禮包哦！'),
  x天后过期: count(t, '天', ' day'),
  x小时后过期: count(t, '小时', ' hour', '小時'),
  x分钟后过期: count(t, '分钟', ' minute', '分鐘'),
  即将过期: t('即将过期', 'Expire soon', '即將過期'),
  已过期: t('已过期', 'Expired', '已過期'),
  好友赠送的礼包: t('好友礼包', 'Friend gift', '好友禮包'),
  每日礼包: t('每日礼包', 'Daily gift', '每日禮包'),
  开心交友: t('开心交友', 'Happy friends', '開心交友'),
  安全帐户: t('安全账户', 'Safe account', '安全帳戶'),
  每日挑战大奖: t('日赛大奖', 'Daily winner', '日賽大獎'),
  周大奖赛挑战大奖: t('周赛大奖', 'Weekly winner', '周賽大獎'),
  月超级大奖赛挑战大奖: t('月赛大奖', 'Monthly winner', '月賽大獎'),
  每日挑战参与奖: t('日赛参与奖', 'Daily nominated', '日賽參與獎'),
  周大奖赛挑战参与奖: t('周赛参与奖', 'Weekly nominated', '周賽參與獎'),
  月超级大奖赛挑战参与奖: t('月赛参与奖', 'Monthly nominated', '月賽參與獎'),
  视频礼包: t('钻石礼包', 'Gem gift', '鑽石禮包'),
  视频倒计时: t('再次领取: ', 'Next time: ', '再次領取: '),
  没有视频: t(
    '暂时没有可供观看的视频，请稍后再来尝试。',
    'No video available. Please try again later.',
    '暫時沒有可供觀看的視頻，請稍後再來嘗試。',
  ),
  双倍奖励: t(
    '观看广告可以获得双倍奖励，是否观看？',
    'Would you like to watch an AD to double your rewards?',
    '觀看廣告可以獲得雙倍獎勵，是否觀看？',
  ),
  今日挑战n: t(
    (n: number) => `每日挑战: ${n}/3`,
    n => `Daily Quest: ${n}/3`,
    n => `每日挑戰: ${n}/3`,
  ),
  奖励: t('奖励: ', 'Rewards: ', '獎勵: '),
  进度: t('进度: ', 'Progress: ', '進度: '),
  // The name comes back unchanged in each language, so no translation is chosen here. The stage is
  // accepted and ignored: a call with stage 2 gives the same text as one without a stage.
  挑战名字n: (name: string, _stage?: number) => name,
  挑战已完成: t('挑战已完成', 'Quest Done', '挑戰已完成'),
  挑战倒计时: t('剩余时间: ', 'Overdue: ', '剩餘時間: '),
  下次挑战: t('下次挑战: ', 'Next Quest: ', '下次挑戰: '),
  现金礼包: t('现金礼包', 'Cash gift', '現金禮包'),
  ...signIn(t),
})

/** Texts of the daily sign-in. */
const signIn = (t: Say) => ({
  每日签到: t('每日签到', 'Daily Sign-in', '每日簽到'),
  签到: t('签到', 'Sign in', '簽到'),
  补签: t('补签', 'Make up', '補簽'),
  已签: t('已签', 'Signed', '已簽'),
  月份: t(
    (month: number, signed: number, days: number) => `${month}月份已签到${signed}/${days}天`,
    (_month, signed, days) => `Signed this month: ${signed}/${days} days`,
    (month, signed, days) => `${month}月份已簽到${signed}/${days}天`,
  ),
})

/**
 * The two optional fields are tested for truthiness and their content is not printed, so 0, null
 * or an empty string counts as not set. With rank 2, gem 50 and some `loc`, the English text reads
 * "Your ranking is local No.2. You won 50 gems. Good luck on next contest!"
 */
interface Prize {
  /**
   * Printed as given, so it has to count from 1; the participation text omits it.
   */
  rank: number
  /**
   * Goes into the sentence unformatted, and 0 is printed too.
   */
  gem: number
  /** Set for the ranking of the player's region. */
  loc?: unknown
  /** Set when there is more to win than gems. */
  extra?: unknown
}

/** A line that tells how many gems an activity has earned. */
const reward = (t: Say, cn: string, en: string, tw = cn) =>
  t(
    (_type: string, n: number, _ex?: unknown) => `${cn}: ${n}个钻石。\n`,
    (_type, n) => `${en}: ${n} gem${s(n)}.\n`,
    (_type, n) => `${tw}: ${n}個鑽石。\n`,
  )

/**
 * Used by the English texts alone, which add the space before it. The Chinese texts carry the same
 * notice as a clause inside their sentence, so a change of wording has to be made there as well.
 */
const LATER = 'Other prize will be delivered manually.'

/** Details of a gift; the keys of rewards and prizes are codes in its record. */
export const giftInfo = (t: Say) => ({
  每日活跃好友: t(
    (_type: string, _n: number, friends: number) =>
      `活跃好友: 昨天您有${friends}个活跃好友，还等什么马上去添加好友吧！\n1-5个活跃好友奖励5个钻石。\n6-15个活跃好友奖励10个钻石。\n16-30个活跃好友奖励15个钻石。\n31个以上活跃好友奖励20个钻石。\n`,
    (_type, _n, friends) =>
      `Active friends: You have ${friends} active friends in last 24 hours. More active friends can get you more daily gems!\n`,
    (_type, _n, friends) =>
      `活躍好友: 昨天您有${friends}個活躍好友，還等什麼馬上去添加好友吧！\n1-5個活躍好友獎勵5個鑽石。\n6-15個活躍好友獎勵10個鑽石。\n16-30個活躍好友獎勵15個鑽石。\n31個以上活躍好友獎勵20個鑽石。\n`,
  ),
  翠柠报到: reward(t, '游戏报到', 'Game login', '遊戲報到'),
  共享位置: reward(t, '共享位置', 'Location'),
  实时信息: reward(t, '实时信息', 'Notification', '即時資訊'),
  社交达人: reward(t, '社交达人', 'Social guru', '社交達人'),
  天天游戏: reward(t, '天天游戏', 'Daily games', '天天遊戲'),
  对战达人: reward(t, '对战达人', 'Battle master', '對戰達人'),
  相册满满: reward(t, '相册满满', 'Heavy album', '相冊滿滿'),
  开心交友: reward(t, '开心交友', 'Happy friends', '開心交友'),
  安全帐户: reward(t, '安全账户', 'Safe account', '安全帳戶'),
  挑战大奖: t(
    ({ rank, gem, loc, extra }: Prize) =>
      `您在本次比赛中获得${loc ? '本地' : '全球'}排名第${rank}名，奖励${gem}个钻石${extra ? '，其它奖励稍后将通过客服发放' : ''}。祝您在今后的比赛中再创佳绩！`,
    ({ rank, gem, loc, extra }) =>
      `Your ranking is ${loc ? 'local' : 'global'} No.${rank}. You won ${gem} gems.${extra ? ` ${LATER}` : ''} Good luck on next contest!`,
    ({ rank, gem, loc, extra }) =>
      `您在本次比賽中獲得${loc ? '本地' : '全球'}排名第${rank}名，獎勵${gem}個鑽石${extra ? '，其它獎勵稍後將通過客服發放' : ''}。祝您在今後的比賽中再創佳績！`,
  ),
  参与奖: t(
    ({ gem, extra }: Omit<Prize, 'rank'>) =>
      `您的最终得分超过本次比赛最高分的50%，获得参与奖${gem}个钻石${extra ? '，其它奖励稍后将通过客服发放' : ''}。祝您再接再厉在今后的比赛中获得大奖！`,
    ({ gem, extra }) =>
      `Your score is higher than 50% of the winner's. You won ${gem} gems.${extra ? ` ${LATER}` : ''} Good luck on next contest!`,
    ({ gem, extra }) =>
      `您的最終得分超過本次比賽最高分的50%，獲得參與獎${gem}個鑽石${extra ? '，其它獎勵稍後將通過客服發放' : ''}。祝您再接再厲在今後的比賽中獲得大獎！`,
  ),
  x送你: t(
    (name: string) => `${name}赠送您`,
    name => `${name} sent you `,
    name => `${name}贈送您`,
  ),
  /** Empty for anything but gems and chips. */
  n个x: (n: number, thing: string) => {
    // `n` is already known here, so plain strings are passed rather than functions.
    const gems = t(`${n}个钻石。`, `${n} gem${s(n)}.`, `${n}個鑽石。`)
    // Built on each call even when the gift is not chips; the choice follows below.
    const chips = t(`${n}个筹码。`, `${n} chip${s(n)}.`, `${n}個籌碼。`)
    // The match is exact and case-sensitive: 'chip' gives the chips text, while 'Chip' or 'gold'
    // gives an empty string that can be joined to other text without harm.
    return thing === 'gem' ? gems : thing === 'chip' ? chips : ''
  },
  累计签到奖励: t(
    (days: number) => `本月累计签到${days}天奖励: `,
    days => `Reward for ${days} day${s(days)} this month: `,
    days => `本月累計簽到${days}天獎勵: `,
  ),
})
