/*
 * Holds the labels of the main menus, the tips around a story game, and the texts for finding
 * friends, reloading lists and managing other players. Each function turns a `t` into a plain
 * table for one part of the interface and shares no state with the others. The keys are
 * identifiers for the code and may differ from the words on screen, so a label can be reworded
 * without touching its key. The third text is left out where the traditional spelling equals the
 * simplified one.
 */
import type { Say } from '../language.ts'

/**
 * Go by the text and not the key: 推荐 shows 发现, or "Find". 玩家 and 好友 are separate entries although
 * both read "Players" in English.
 */
export const uiMainDock = (t: Say) => ({
  游戏: t('游戏', 'Games', '遊戲'),
  互动: t('互动', 'Sessions', '互動'),
  玩家: t('玩家', 'Players'),
  好友: t('好友', 'Players'),
  情报: t('情报', 'Intel.', '情報'),
  我: t('我', 'Mine'),
  粉丝: t('粉丝', 'Fans', '粉絲'),
  关注: t('关注', 'Favorites', '關注'),
  推荐: t('发现', 'Find', '發現'),
  好友情报: t('好友情报', 'Buddy intel.', '好友情報'),
  附近玩家: t('附近玩家', 'Nearby players'),
  游戏情报: t('游戏情报', 'Game notice', '遊戲情報'),
  个人情报: t('个人情报', 'Your intel.', '個人情報'),
  闯关游戏: t('闯关游戏', 'Arcade', '闖關遊戲'),
  快速练习: t('快速练习', 'Practice', '快速練習'),
  /** Stands beside a picture that says "VS". */
  在线游戏: t('在线游戏', 'Online', '線上遊戲'),
  大奖赛: t('大奖赛', 'Grand Prix', '大獎賽'),
})

/**
 * Keys that begin with a digit must be quoted here and read with brackets, as in
 * `table['147大师模式']`, because an identifier cannot start with a digit.
 */
export const uiMu = (t: Say) => ({
  '147大师模式': t('147训练', '147 Training', '147 大師'),
  '147经典模式': t('名人名局147', 'King Of 147', '147 經典賽'),
  选择模式: t('选择模式', 'Pick a group', '選擇模式'),
  普通模式1: t('新手入门', 'Rookie Games', '新手入門'),
  普通模式2: t('进阶挑战', 'Advance Games', '進階挑戰'),
  普通模式3: t('花式谜题', 'Fancy Games', '花式謎題'),
  快速练习标题: t('快速练习', 'Quick Practice', '快速練習'),
  在线游戏标题: t('在线游戏', 'VS Players', '線上遊戲'),
  大奖赛标题: t('大奖赛', 'Grand Prix', '大獎賽'),
  开始: t('开始', 'PLAY', '開始'),
  挑战赛: t('挑战赛', 'Challengers', '挑戰賽'),
  小莉: t('小莉', 'Lisa'),
  小莹: t('小莹', 'Mandy', '小瑩'),
  阿建: t('阿建', 'Jake'),
  艾玛: t('艾玛', 'Emma', '艾瑪'),
  玛丽: t('玛丽', 'Mary', '瑪麗'),
  戴爵爷: t('戴爵爷', 'Duke', '戴爵爺'),
  群英会: t('群英会', 'All Comers', '群英會'),
  小游戏: t('小游戏', 'Mini-Games', '小遊戲'),
})

/**
 * Numbered keys are variants and not steps: 犯规提示1 says the coins will not count, 犯规提示2 says the
 * score is reduced. The star conditions come in two sets of three, one of them for the 147 games,
 * so a change to one set leaves the other as it was.
 */
export const storyGameTips = (t: Say) => ({
  吃金币提示: t(
    '如果没有打进彩球，您将得不到金币的分数。',
    "If no color balls are potted, you will not get the coins' score.",
    '如果沒有打進彩球，您將得不到金幣的分數。',
  ),
  连击提示1: t(
    '试着连续进球吧，这样可以得到更高的分数！',
    'Try to make some combo-pots so you can get a higher score!',
    '試著連續進球吧，這樣可以得到更高的分數！',
  ),
  大力提示: t(
    '试着调整好击球的力度。连续进球可以得到更高的分数。',
    'Try to adjust the hit strength properly. Combo-pots can get you a higher score.',
    '試著調整好擊球的力度。連續進球可以得到更高的分數。',
  ),
  连击提示2: t(
    '漂亮！连续进球可以得到更高的分数！',
    'Nice! Combo-pots can get you a higher score!',
    '漂亮！連續進球可以得到更高的分數！',
  ),
  犯规提示1: t(
    '白球落袋算犯规，您得到的金币将不会计分。',
    'It will be a foul if the cue ball is potted and the coins you get will not be counted.',
    '白球落袋算犯規，您得到的金幣將不會計分。',
  ),
  犯规提示2: t(
    '白球落袋算犯规，会扣除您的分数。',
    'It will be a foul if the cue ball is potted and your score will be deducted.',
    '白球落袋算犯規，會扣除您的分數。',
  ),
  赢球提示: t('打得好！继续加油！', 'Well done! Keep it up!', '打得好！繼續加油！'),
  输球提示: t(
    '要成为大师，您还需要多多练习。',
    'You need practice more to become a master.',
    '要成為大師，您還需要多多練習。',
  ),
  炸弹提示: t(
    '触发炸弹算犯规，会扣除您的分数。',
    'It will be a foul if the bombs get triggered and your score will be deducted.',
    '觸發炸彈算犯規，會扣除您的分數。',
  ),
  星星条件1: t('打进所有彩球。', 'Pot all color balls.', '打進所有彩球。'),
  星星条件2: t('获得所有金币。', 'Gain all coins.', '獲得所有金幣。'),
  星星条件3: t('连续打进所有球。', 'No missed shoot.', '連續打進所有球。'),
  '147星星条件1': t('连续打进所有球。', 'Pot all balls in a row.', '連續打進所有球。'),
  '147星星条件2': t('获得147分！', 'Score 147!', '獲得147分！'),
  '147星星条件3': t('不使用 "悔杆"。', 'No "Undo" used.', '不使用 "悔桿"。'),
})

/**
 * The labels for suggested players and for inviting friends end in a colon and a space, so content
 * can follow directly.
 */
export const uiAddBdy = (t: Say) => ({
  输入帐号: t('请输入要查找的账号', 'Input user ID', '請輸入要查找的帳號'),
  查找: t('查找', 'Search'),
  通讯录匹配好友: t('通讯录匹配好友', 'Find friends in contacts', '通訊錄匹配好友'),
  查找添加好友: t('查找并添加好友', 'Add friends', '查找並添加好友'),
  正在查找: t('正在查找……', 'Searching...'),
  推荐玩家: t('推荐玩家: ', 'Highlight players: ', '推薦玩家: '),
  邀请好友: t('邀请Facebook好友: ', 'Invite friends: ', '邀請Facebook好友: '),
  发送邀请: t('发送邀请', 'Invite', '發送邀請'),
  选择邀请用户: t('请先选择要邀请的好友！', 'Please choose friends to invite.', '請先選擇要邀請的好友！'),
  邀请更多: t('更多好友', 'More friends'),
})

/**
 * Two gestures of three phases each: pull, release and wait, once for refreshing and once for
 * loading more. The keys are not listed in that order, so pick them by name.
 */
export const boxDragReload = (t: Say) => ({
  下拉刷新: t('下拉刷新', 'Pull to refresh'),
  松开开始加载: t('松开开始加载', 'Release to load', '鬆開開始載入'),
  下拉加载更多: t('下拉加载更多', 'Pull to load', '下拉載入更多'),
  正在加载: t('正在加载……', 'Loading...', '正在載入……'),
  松开开始刷新: t('松开开始刷新', 'Release to refresh', '鬆開開始刷新'),
  正在刷新: t('正在刷新……', 'Refreshing...'),
})

/**
 * The traditional texts say 阻止 where the simplified ones say 屏蔽, so converting the characters
 * would not reproduce them.
 */
export const uiUserInfo = (t: Say) => ({
  取消关注: t('取消关注', 'Remove favorite', '取消關注'),
  移除粉丝: t('移除粉丝', 'Remove fan', '移除粉絲'),
  屏蔽玩家: t('添加屏蔽', 'Block user', '添加阻止'),
  取消屏蔽: t('取消屏蔽', 'Remove block', '取消阻止'),
})

/**
 * Names no player, so the same sentence fits whoever tried to move.
 */
export const gameError = (t: Say) => ({
  没有球权: t('当前用户没有球权。', "It is not this player's turn.", '當前用戶沒有球權。'),
})
