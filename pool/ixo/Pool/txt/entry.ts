/*
 * Builds the texts of the game's menus in one language and hands them to the entry screen's class.
 * Each builder takes the picker `t`, whose arguments are the simplified Chinese, English and
 * traditional Chinese wording; calls with two arguments are those where both Chinese scripts write
 * the text alike. `entryTexts` joins the builders' results into one record, and `installEntry`
 * lays that record over the app's own texts. The picks happen while the record is built, so a
 * later change of language reaches these texts only through another install. Entries that need
 * values stay functions, and the screens call them with their numbers or names.
 */
import type { Page } from '#host/types.ts'
import type { AppTexts } from '#pool/txt/app.ts'
import { over, type Say, s } from '#pool/txt/language.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'

/** A campaign, and the character hired in it. */
interface Story {
  /**
   * Stands in the label before the colon, as the word for the hired character. With "Guard" here
   * and a bot named "Max", the English `CurBotLabel` gives "Current Guard: Max". `CurNoBotLabel`
   * takes this word itself and not the story, so passing it a story would print an object.
   */
  def: { botCallName: string }
}
/**
 * `CurBotLabel` reads the name without checking for null, so it needs a bot that exists. Where
 * nobody is hired, `CurNoBotLabel` is the one to call, as it needs no bot.
 */
interface Bot {
  def: { name: string }
}

/** Mode titles, rows, buttons and cards of the menus. */
const words = (t: Say) => ({
  medalPath: t('images/medal_cn/', 'images/medal_en/', 'images/medal_tw/'),
  离线游戏: t(' 离 线 游 戏', 'Offline Games', ' 離 線 遊 戲'),
  在线游戏: t(' 在 线 游 戏', 'Online Games', ' 線 上 遊 戲'),
  闯关挑战: t('征 服 大 都 会', 'Metropolis', '征 服 大 都 會'),
  快速练习: t('快 速 练 习', 'Time Attack', '快 速 練 習'),
  自选游戏: t('自 选 游 戏', 'Custom Games', '自 選 遊 戲'),
  列国撞球: t('列 国 撞 球 记', 'Coming Soon', '敬 請 期 待'),
  玩家对战: t('玩 家 对 战', 'VS Players', '玩 家 對 戰'),
  夺宝大奖: t('球 技 大 奖 赛', 'Grand Prix', '球 技 大 獎 賽'),
  好友对战: t('好 友 游 戏', 'Buddy Games', '好 友 遊 戲'),
  难度简单: t('初级电脑', 'EASY', '初級AI'),
  难度中等: t('普通电脑', 'NORMAL', '普通AI'),
  难度高级: t('高级电脑', 'HARD', '高級AI'),
  难度单人: t('单人练习', 'SOLO', '單人練習'),
  难度大师: t('大师电脑', 'MASTER', '大師AI'),
  继续挑战: t('继续挑战', 'Continue', '繼續挑戰'),
  第一课: t('第一课', 'First Lesson', '第一課'),
  进阶教学: t('进阶教学', 'More Lessons', '進階教學'),
  AR教学: t('AR教学', 'AR Lesson', 'AR教學'),
  开始快速: t('开始挑战', 'Challenge', '開始挑戰'),
  快速AR: t('快速AR', 'Quick AR Game'),
  AR面对面: t('AR面对面', 'AR Face2Face', 'AR面對面'),
  最高分: t(
    (score: number) => `当前记录: ${grouped(score)}`,
    score => `High Score: ${grouped(score)}`,
    score => `當前記錄: ${grouped(score)}`,
  ),
  好友: t('好友', 'friend'),
  StoryWin: t(
    (n?: number) => (n ? `(${n}胜)` : '无胜绩'),
    n => (n ? `(${n}Win)` : 'No Win'),
    n => (n ? `(${n}勝)` : '無勝績'),
  ),
  时间奖励: t('时间奖励', 'Time bonus', '時間獎勵'),
  时间奖励时间: t('下次时间奖励:', 'Next time bonus:', '下次時間獎勵:'),
  每天和好友对战1次: t('每天和好友对战1次', 'Play a friend each day', '每天和好友對戰1次'),
  注册并登录: t('注册并登录', 'Register & log in', '註冊並登錄'),
  加1个好友: t('加1个好友', 'Add 1 friend', '加1個好友'),
  加5个好友: t('加5个好友', 'Add 5 friends', '加5個好友'),
  给我打分: t('给游戏打分', 'Rate the game', '給遊戲打分'),
  打分: t('打分', 'Rate'),
  已雇佣: t('已雇佣', 'Hired', '已僱傭'),
  正在寻找对手: t('正在寻找对手……', 'Seeking opponent...', '正在尋找對手……'),
  正在加载: t('正在加载……', 'Loading...', '正在載入……'),
  正在进入游戏: t('正在进入游戏……', 'Loading game...', '正在進入遊戲……'),
  进入指导: t('正在进入指导……', 'Loading tutorial...', '正在進入指導……'),
  无法进入游戏: t('无法进入游戏', 'Can not start the game.', '無法進入遊戲'),
  未知原因: t('未知原因', 'Unknown reason.'),
  本机最高分: t(
    (score: number) => `本机最高分: ${grouped(score)}`,
    score => `High score: ${grouped(score)}`,
    score => `本機最高分: ${grouped(score)}`,
  ),
  查看昨日成绩: t('查看昨日成绩', "Yesterday's rankings", '查看昨日成績'),
  查看本地排名: t('查看本地排名', 'Local rankings'),
  查全球地排名: t('查看全球排名', 'Global rankings'),
  看广告: t('看广告', 'Watch AD', '看廣告'),
  已参与: t('已参与', 'Played', '已參與'),
  未参与: t('未参与', 'Not played', '未參與'),
  // Needs no `t`, since a formatted number is all it shows. The rank is accepted but ignored:
  // ranks 1 and 40 with the same score give the same text. It still has to come first, because the
  // score is read from the second argument, and a call with the score alone would format
  // undefined. `RankNoStore`, for an empty place, takes the rank in the same position and ignores
  // it too.
  RankStore: (_rank: number, score: number) => grouped(score),
  RankNoStore: t(
    (_rank: number) => '暂时空缺',
    () => 'Empty',
    () => '暫時空缺',
  ),
  DPA上一场排名: t(
    '---上一期比赛排名前50成绩表---',
    '---Top 50 of last contest---',
    '---上一期比賽排名前50成績表---',
  ),
  CurBotLabel: t(
    (story: Story, bot: Bot) => `当前${story.def.botCallName}: ${bot.def.name}`,
    (story, bot) => `Current ${story.def.botCallName}: ${bot.def.name}`,
    (story, bot) => `當前${story.def.botCallName}: ${bot.def.name}`,
  ),
  CurNoBotLabel: t(
    (callName: string) => `当前${callName}: 无`,
    callName => `Current ${callName}: None`,
    callName => `當前${callName}: 無`,
  ),
  DPA离线: t('离线练习 提高技艺', 'Offline Practice', '離線練習 提高技藝'),
  DPA每日: t('每日挑战 天天有奖', 'Daily Contest', '每日挑戰 天天有獎'),
  DPA每周: t('每周一赛 豪奖连连', 'Weekly Contest', '每週一賽 豪獎連連'),
  DPA每月: t('连战一月 超级大奖', 'Monthly Contest', '連戰一月 超級大獎'),
  DPA排名Load: t('排名: ------', 'Ranking: ------'),
  DPA挑战Load: t('今日挑战机会: ?/?', 'Tickets today：?/?', '今日挑戰機會: ?/?'),
  DPA时间Load: t('比赛剩余时间: ------', 'Time left：------', '比賽剩餘時間: ------'),
  DPA信息Load: t('正在加载比赛信息……', 'Loading game info...', '正在載入比賽資訊……'),
  DPA比赛规则: t('比赛规则', 'Contest Rules', '比賽規則'),
  新版本询问: t(
    '“AR台球君主”推出了全新的玩法，您想进入新玩法还是继续使用旧玩法？',
    '"AR Cue Regent" has a new way to play. Which one would you like?',
    '“AR撞球君主”推出了全新的玩法，您想進入新玩法還是繼續使用舊玩法？',
  ),
  新版本: t('新玩法', 'New'),
  旧版本: t('旧玩法', 'Classic', '舊玩法'),
  双倍奖励: t('双倍奖励', 'Double rewards', '雙倍獎勵'),
  资金不足: t('资金不足', 'Not enough cash', '資金不足'),
})

/** A prize contest's room. */
const DPAGame = (t: Say) => ({
  未入榜: t('未入榜', 'No ranking.'),
  排名第: t(
    (rank: number) => `排名: 第${rank}名`,
    rank => `Ranking: No.${rank}`,
  ),
  排名约: t(
    (rank: number) => `排名: 约${rank}名`,
    rank => `Ranking: approx No.${rank}`,
    rank => `排名: 約${rank}名`,
  ),
  得分: t('得分: ', 'Score: '),
  未参与比赛: t('您未参与本期比赛', "You haven't participated.", '您未參與本期比賽'),
  剩余时间1: t(
    (d: number, h: number) => `剩余时间${d}天${h}小时`,
    (d, h) => `Time left: ${d} day${s(d)} ${h} hour${s(h)}`,
    (d, h) => `剩餘時間${d}天${h}小時`,
  ),
  剩余时间2: t(
    (d: number) => `剩余时间${d}天`,
    d => `Time left: ${d} day${s(d)}`,
    d => `剩餘時間${d}天`,
  ),
  剩余时间3: t(
    (h: number, m: number) => `剩余时间${h}小时${m}分钟`,
    (h, m) => `Time left: ${h} hour${s(h)} ${m} minute${s(m)}`,
    (h, m) => `剩餘時間${h}小時${m}分鐘`,
  ),
  剩余时间4: t(
    (h: number) => `剩余时间${h}小时`,
    h => `Time left: ${h} hour${s(h)}`,
    h => `剩餘時間${h}小時`,
  ),
  即将结束: t('比赛即将结束，无法进行挑战', 'The contest will end soon.', '比賽即將結束，無法進行挑戰'),
  已结束: t('比赛已结束', 'The contest is over.', '比賽已結束'),
  今日挑战: t('今日挑战机会: ', 'Tickets today: ', '今日挑戰機會: '),
  花钻挑战: t('再次挑战需要: ', 'More ticket: ', '再次挑戰需要: '),
  上一期: t('显示上一期比赛成绩', 'Rankings of last contest', '顯示上一期比賽成績'),
  返回本期: t('返回本期比赛排行榜', 'Rankings of current contest', '返回本期比賽排行榜'),
  挑战: t('挑战', 'Challenge', '挑戰'),
  观看: t('观看', 'View', '觀看'),
})

/** Why no match came about: titles and bodies. */
const Match = (t: Say) => ({
  获得支援: t('获得支援！', 'Free chips!', '獲得支援！'),
  支援Info: t(
    '您的筹码不足，观看一段短视频即可获得免费筹码支援！请注意，每天获得支援的次数是有限的。',
    'Your chips are not enough! Would you like to watch a video AD to get 100 free chips? (Note: Free chips are limited for each day.)',
    '您的籌碼不足，觀看一段短視頻即可獲得免費籌碼支援！請注意，每天獲得支援的次數是有限的。',
  ),
  /** For devices that have no rewarded videos. */
  免费支援Info: t(
    '您的筹码不足，是否领取免费筹码支援？请注意，每天获得支援的次数是有限的。',
    'Your chips are not enough! Would you like to get 100 free chips? (Note: Free chips are limited for each day.)',
    '您的籌碼不足，是否領取免費籌碼支援？請注意，每天獲得支援的次數是有限的。',
  ),
  筹码不足: t('筹码不足！', 'Not enough chips!', '籌碼不足！'),
  不足Info: t(
    '您的筹码不足，今日的免费支援已经用完。',
    "Your chips are not enough and you have run out of today's free chips.",
    '您的籌碼不足，今日的免費支援已經用完。',
  ),
  没对手: t('未找到对手', 'No opponents found!', '未找到對手'),
  没对手Info: t(
    '没有匹配到合适的对手。高级别的房间玩家较少，您可以多添加一些好友，和他们一起游戏。',
    'No opponents found. You could try lower level rooms for more players.',
    '沒有匹配到合適的對手。高級別的房間玩家較少，您可以多添加一些好友，和他們一起遊戲。',
  ),
  网络错: t('网络错误', 'Network error!', '網路錯誤'),
  网错Info: t(
    '您的网络连接可能出现故障或者不够稳定，请检查网络后重试。',
    'You may have a network connection problem or your network connection is not stable.',
    '您的網路連接可能出現故障或者不夠穩定，請檢查網路後重試。',
  ),
  定位失败: t('定位失败', 'Unknown Location', '定位失敗'),
  定位失败Info: t(
    '没有找到您的位置。请在设备的设置中开启定位服务，否则匹配对手将会花费更长的时间。',
    'Locating failed. Please enable location services in your device settings or it will take longer time to find an opponent.',
    '沒有找到您的位置。請在設備的設置中開啟定位服務，否則匹配對手將會花費更長的時間。',
  ),
})

/** Why a contest game can not start. */
const dpaGameError = (t: Say) => ({
  游戏代码错误: t('游戏代码错误！', 'Game ID error!', '遊戲代碼錯誤！'),
  没用户信息: t('用户信息获取失败！', 'User info error!', '使用者資訊獲取失敗！'),
  游戏不存在: t('游戏不存在！', 'Game not existed!', '遊戲不存在！'),
  游戏已结束: t('游戏已结束！', 'Game is over!', '遊戲已結束！'),
  游戏类型错误: t('游戏类型错误！', 'Wrong game type!', '遊戲類型錯誤！'),
  钻石不足: t('钻石不足！', 'Not enough gems!', '鑽石不足！'),
})

/** Choosing an opponent. */
const Seek = (t: Say) => ({
  正在选择对手: t('正在选择对手……', 'Choosing opponent...', '正在選擇對手……'),
  快速开始: t('快速开始', 'Quick start', '快速開始'),
  取消匹配: t('取消匹配', 'Cancel'),
  选择对手: t('选择对手', 'Choose opponent', '選擇對手'),
  面对面: t('面对面', 'Face to face', '面對面'),
  距离优先: t('距离优先', 'Nearby first', '距離優先'),
  正在定位: t('正在定位……', 'Locating...'),
  正在定位Info: t('正在查找您的位置。', 'Finding your location.', '正在查找您的位置。'),
  正在匹配: t('正在匹配对手……', 'Seeking opponent...', '正在匹配對手……'),
  正在匹配AR: t('正在查找您身边的玩家。', 'Seeking players beside you.', '正在查找您身邊的玩家。'),
  正在匹配Info1: t(
    '正在附近查找相同筹码的玩家。',
    'Seeking players nearby with the same stake.',
    '正在附近查找相同籌碼的玩家。',
  ),
  正在匹配Info2: t(
    '正在查找相同筹码的玩家。',
    'Seeking players with the same stake.',
    '正在查找相同籌碼的玩家。',
  ),
})

/** Ways to get free chips. */
const FreeCash = (t: Say) => ({
  将获得: t('您将获得: ', 'You will get: ', '您將獲得: '),
  talks: {
    AD: t(
      '观看一段短视频即可获得免费奖励。',
      'Watch a short video to get free cash.',
      '觀看一段短視頻即可獲得免費獎勵。',
    ),
    DayWar: t(
      '每天和好友对战1次即可获得奖励。',
      'Play a game with a friend each day to get free cash.',
      '每天和好友對戰1次即可獲得獎勵。',
    ),
    Reg: t(
      '注册并登录游戏账号即可获得奖励。',
      'Register and log in to get free cash.',
      '註冊並登錄遊戲帳號即可獲得獎勵。',
    ),
    Friend: t(
      '添加1个好友即可获得免费奖励。',
      'Add a friend to get free cash.',
      '添加1個好友即可獲得免費獎勵。',
    ),
    Friend5: t(
      '添加5个好友即可获得免费奖励。',
      'Add 5 friends to get free cash.',
      '添加5個好友即可獲得免費獎勵。',
    ),
    AppStore: t(
      '给游戏打分即可获得免费奖励。',
      'Rate the game to get free cash.',
      '給遊戲打分即可獲得免費獎勵。',
    ),
  },
})

/** Only in simplified Chinese: the law that protects minors is that of mainland China. */
const minors: { 无法Info3?: string; 无法Info4?: string } = {
  无法Info3: '为保护未成年人的身心健康，游客和未成年人每天在线5小时后不能进行在线游戏。',
  无法Info4: '为保护未成年人的身心健康，游客和未成年人在0点至8点间不能进行在线游戏。',
}

/** Why a room stays closed. */
const OnlineGame = (t: Say) => ({
  无法开始游戏: t('无法开始游戏', 'Can not start the game.', '無法開始遊戲'),
  无法Info1: t(
    '您的游戏筹码不足，高级别的房间需要更多的筹码。',
    'Your chips are not enough. You need more chips to play in higher level rooms.',
    '您的遊戲籌碼不足，高級別的房間需要更多的籌碼。',
  ),
  无法Info2: t(
    '您的游戏筹码过多，这个房间是给比您水平低很多的新手玩家准备的，请参与更高级别的游戏。',
    'You have too many chips to play in this room. This room is for newbies only.',
    '您的遊戲籌碼過多，這個房間是給比您水準低很多的新手玩家準備的，請參與更高級別的遊戲。',
  ),
  ...t(minors, {}, {}),
})

/**
 * Each text here is a complete message, unlike the entries of `Match`, where a title goes with an
 * Info body. The English for too many chips repeats the first sentence of 无法Info2 in `OnlineGame`,
 * but the two strings are separate, so a change of wording has to be made in both.
 */
const StartMatch = (t: Say) => ({
  登录信息错误: t('登录信息错误！', 'Account error!', '登錄資訊錯誤！'),
  没找到房间: t('未找到可以进入的房间！', 'No game room found!', '未找到可以進入的房間！'),
  筹码太多: t(
    '筹码过多，不能进入该房间！',
    'You have too many chips to play in this room.',
    '籌碼過多，不能進入該房間！',
  ),
})

/**
 * 找不到对手 reads the same in English as 没对手 in `Match`. That one is a title with a body that explains
 * it, while this one has to make sense by itself, so they are kept as two entries.
 */
const NextMatch = (t: Say) => ({
  不在等待列表: t('用户不在等待列表中！', 'Player is not in the queue!', '用戶不在等待列表中！'),
  找不到对手: t('未找到对手！', 'No opponents found!', '未找到對手！'),
})

/**
 * The words are spread at the top level and the groups follow as nested records, so a group added
 * under the name of an existing word would silently replace that word. Inside a group, keys are
 * free to repeat those of another group. `OnlineGame` differs by language: 无法Info3 and 无法Info4
 * exist only when `t` picks simplified Chinese, and in the other two languages reading them gives
 * undefined, which their optional types tell the reader to expect.
 */
const entryTexts = (t: Say) => ({
  ...words(t),
  DPAGame: DPAGame(t),
  /** The quick practice. */
  ZUVOziv: {
    游戏规则: t(
      '快速练习: 在60秒内尽可能的打进更多的球。打进的球越多，得分越高！',
      'Quick Practice: Pot balls as many as possible in 60 seconds! The more balls you pot, the higher score you will get!',
      '快速練習: 在60秒內盡可能的打進更多的球。打進的球越多，得分越高！',
    ),
  },
  Match: Match(t),
  Seek: Seek(t),
  FreeCash: FreeCash(t),
  OnlineGame: OnlineGame(t),
  StartMatch: StartMatch(t),
  NextMatch: NextMatch(t),
  dpaGameError: dpaGameError(t),
})

/**
 * Derived from the builder, so a new, renamed or removed entry changes the type by itself, and
 * typed code that reads an old key no longer compiles. `Omit` below is needed because a plain
 * intersection would merge groups of the same name: if the app's group had a member x and this one
 * only y, the type would promise both, although x is hidden when the program runs.
 */
type OwnTexts = ReturnType<typeof entryTexts>
/** Texts of the game's menus, falling back to the app's. A group here hides the app's of the same name. */
export type EntryTexts = Omit<AppTexts, keyof OwnTexts> & OwnTexts

/** The class of the entry screen holds the texts for its screens. */
type WithEntry = Page & { uiPoolStart?: { txtLib: EntryTexts } }

/**
 * Takes the language first and the page second, so that one installer can be made for a language
 * and applied to a page later. The texts are built only in the second call, and anew for each
 * page.
 */
export const installEntry = (t: Say) => (page: WithEntry) => {
  // Does nothing, and reports nothing, while the page has no entry screen class, so the class has
  // to be there before the installer runs. The app's texts must be in `cssLib.txt` by then too,
  // because they are read here once: assigning another record there later leaves `txtLib` on the
  // former one. Installing again starts from the app's texts and not from the previous `txtLib`,
  // so two languages do not pile up.
  if (page.uiPoolStart) page.uiPoolStart.txtLib = over(page.cssLib.txt, entryTexts(t))
}
