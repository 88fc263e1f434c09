/*
 * Gathers what a running game says on its screens, in one language, and puts it on the game object
 * as `txtLib`. The builders take the language's `t` and pick nearly all wordings while they run,
 * not when a text is shown. Texts that contain numbers or names are functions, which the caller
 * runs with its own values. `gameTexts` joins the results of the builders, and `installGame` lays
 * them over the app's texts, which the page must already hold by then. The third wording is left
 * out where it would be written the same as the first.
 */
import { count } from '#pool/txt/app/times.ts'
import type { AppTexts } from '#pool/txt/app.ts'
import { over, type Say } from '#pool/txt/language.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'
import type { Ixo } from '../game/ixo.ts'
import { lessons } from './lessons.ts'
import { scores } from './scores.ts'

/**
 * Kept apart from `words` because two of its keys, 退出询问 and Ask退出, ask the same question. Both
 * call this, so a change of wording here reaches both and they can't drift apart. It takes `t` as
 * the builders do, since the language is not known when the module loads.
 */
const askToLeave = (t: Say) =>
  t('您确定要离开当前的游戏么？', 'Are you sure to leave the current game?', '您確定要離開當前的遊戲嗎？')

/**
 * What the screens and states of a running game say. Some texts are single characters of the bitmap fonts, which draw
 * a whole phrase for each.
 */
const words = (t: Say) => ({
  分享: t('分享', 'Share'),
  录制: t('录制', 'Record', '錄製'),
  回合: t('回合', 'Round '),
  离线: t('离线', 'OFFLINE', '離線'),
  回放中: t('回放中', 'Replaying'),
  上一回合: t('上一回合', 'Previous'),
  下一回合: t('下一回合', 'Next'),
  最新回合: t('最新回合', 'Latest'),
  离线Info: t(
    '轮到对手击球，但对手当前不在线。您可以继续等待，也可以暂时离开，对手行动后我们会通知您。',
    "It's your opponent's turn, but he (she) is offline. You can wait, or leave now and get a notice after the next move.",
    '輪到對手擊球，但對手當前不在線。您可以繼續等待，也可以暫時離開，對手行動後我們會通知您。',
  ),
  暂时离开: t('暂时离开', 'Leave', '暫時離開'),
  等待同步: t('等待网络同步……', 'Waiting for network syncing...', '等待網路同步……'),
  等同步Info: t(
    '正在同步游戏数据，请不要离开游戏。如果对手超时，您将获胜。',
    'Please stay in the game while the data is syncing. If your opponent times out, you will win.',
    '正在同步遊戲資料，請不要離開遊戲。如果對手超時，您將獲勝。',
  ),
  连接断开: t('网络连接已断开', 'Connection lost', '網路連接已斷開'),
  连接断开Info: t(
    '正在重新连接。请检查您的网络，点击屏幕可以立即重试。如果不能及时恢复，您将输掉比赛。',
    'Reconnecting. Please check your network; a touch tries again at once. If it is not back in time, you will lose.',
    '正在重新連接。請檢查您的網路，點擊螢幕可以立即重試。如果不能及時恢復，您將輸掉比賽。',
  ),
  选择回合: t('选择回合', 'Choose round', '選擇回合'),
  录制ing: t('正在录制……', 'Recording...', '正在錄製……'),
  选白球位: t('请选择白球位置', 'Place the cue ball', '請選擇白球位置'),
  任意球: t('任意球', 'Any ball'),
  全色球: t('全色球', 'Solid'),
  花色球: t('花色球', 'Stripe'),
  黑八: t('黑八', 'Black 8'),
  重置: t('重置', 'Reset'),
  击球: t('击球', 'Hit', '擊球'),
  瞄准: t('瞄准', 'Aim', '瞄準'),
  点屏幕: t('点击屏幕继续', 'Touch the screen to continue', '點擊螢幕繼續'),
  锁定提示: t('瞄准已锁定', 'Aim locked', '瞄準已鎖定'),
  休整: t('休整中', 'Resting'),
  精细瞄准: '\ue002',
  摆球提示: '\ue003',
  大师瞄准: '\ue004',
  跳球瞄准: '\ue005',
  调整视角: '\ue006',
  加塞提示: '\ue007',
  力度调节: '\ue008',
  调整角度: '\ue009',
  大师没宝石: t('钻石不足', 'Not enough gems', '鑽石不足'),
  大师没宝石Info: t(
    '您的钻石不足，不能使用大师模式。',
    "You don't have enough gems to use master aim.",
    '您的鑽石不足，不能使用大師模式。',
  ),
  '得分:': t('得分: ', 'Score: '),
  榜单成绩约: t(
    (rank: number) => `榜单成绩: 约第${rank}名`,
    rank => `Ranking: approx No.${rank}`,
    rank => `榜單成績: 約第${rank}名`,
  ),
  榜单成绩第: t(
    (rank: number) => `榜单成绩: 第${rank}名`,
    rank => `Ranking: No.${rank}`,
    rank => `榜單成績: 第${rank}名`,
  ),
  没排名1: t('得分不足，未能进入榜单。', 'Not enough score for ranking.', '得分不足，未能進入榜單。'),
  没排名2: t('没有创造新记录。', 'No new record made.', '沒有創造新記錄。'),
  没排名3: t(
    '比赛已经结束，成绩不再计入。',
    'Too late: the contest is over.',
    '比賽已經結束，成績不再計入。',
  ),
  排名错1: t('上传成绩失败。', 'Uploading score error.', '上傳成績失敗。'),
  录像播完: t('回放结束。', 'Replay finished.', '回放結束。'),
  本机最高: t(
    (score: number) => `本机最高分记录: ${grouped(score)}`,
    score => `High score: ${grouped(score)}`,
    score => `本機最高分記錄: ${grouped(score)}`,
  ),
  当前连胜: t(
    (n: number) => `${n >= 3 ? '超级' : ''}${n}连胜!`,
    n => `${n >= 3 ? 'SUPERB! ' : ''}${n} WINS IN A ROW!`,
    n => `${n >= 3 ? '超級' : ''}${n}連勝!`,
  ),
  创造记录: t('创造新记录！', 'New high score!', '創造新記錄！'),
  正在提交回合: t('正在提交回合数据……', 'Submitting data...', '正在提交回合資料……'),
  结果胜者: t(
    (name: string) => `${name} 获胜`,
    name => `${name} wins`,
    name => `${name} 獲勝`,
  ),
  数据提交失败: t('数据提交失败', 'Submission failed', '資料提交失敗'),
  提交失败Info: t(
    (reason: string) => `向服务器提交数据失败的具体原因: ${reason}`,
    reason => `Game data sync failed, reason: ${reason}`,
    reason => `向伺服器提交資料失敗的具體原因: ${reason}`,
  ),
  提交未答: t(
    '服务器没有回应。只要您留在游戏中，网络恢复后会立即提交这一杆。现在就离开吗？',
    'The server does not answer. If you stay, your shot is submitted as soon as the connection is back. Leave now?',
    '伺服器沒有回應。只要您留在遊戲中，網路恢復後會立即提交這一桿。現在就離開嗎？',
  ),
  检测平面: t('正在检测平面……', 'Detecting surface...', '正在偵測平面……'),
  进入游戏: t('进入游戏……', 'Loading game...', '進入遊戲……'),
  玩家: t('玩家', 'Player'),
  AI对手: t('电脑对手', 'AI Player', '電腦對手'),
  新玩家: t('新玩家', 'New Player'),
  加载回合: t('正在加载回合……', 'Loading game data...', '正在載入回合……'),
  正在退出: t('正在退出……', 'Exiting...'),
  找不同: t(
    '用手机拍击样子与另外两个不同的球',
    'Touch the one that differs from the other two with your phone',
    '用手機拍擊樣子與另外兩個不同的球',
  ),
  请后退: t('请后退开始新的回合', 'Step back to start a new round', '請後退開始新的回合'),
  放平提示: t('请把设备放平开始游戏', 'Lay your device flat to start', '請把設備放平開始遊戲'),
  退出询问: askToLeave(t),
  退出提示: t('正在退出……', 'Exiting...'),
  回合得分: t(
    (round: number, score: number) => `第${round}回合 得分：${grouped(score)}`,
    (round, score) => `Round:${round} Score:${grouped(score)}`,
  ),
  录像脚本错误: t('无法制作录像。', 'The video cannot be made.', '無法製作錄影。'),
  录像失败: t('录像没能保存。', 'The video could not be saved.', '錄影沒能儲存。'),
  录像已保存: t('录像已保存。', 'The video has been saved.', '錄影已儲存。'),
  录像Info: t(
    '录制的视频已保存至手机相册，是否把视频分享到您的微信朋友圈？',
    'Video record has been saved in your album. Would you like to share it?',
    '錄製的視頻已保存至手機相冊，是否把視頻分享到您的微信朋友圈？',
  ),
  跳过教学Info: t('您确定要跳过教学么？', 'Are you sure to skip the tutorial?', '您確定要跳過教學嗎？'),
  Ask退出: askToLeave(t),
  分享1: t('分享为情报', 'Share as intel.', '分享為情報'),
  分享2: t('制作视频', 'Make video', '製作視頻'),
  分享3: t('制作视频并分享到微信', 'Make & share video', '製作視頻並分享到微信'),
  选分享回合: t('请选择分享的起始回合', 'Please select round to share.', '請選擇分享的起始回合'),
  选录制回合: t('请选择录制的回合', 'Please choose round to record.', '請選擇錄製的回合'),
  播放: t('播放', 'Play'),
  对手回合: t('对手回合', "Opponent's turn", '對手回合'),
  回放回合: t('回放中', 'Replaying'),
  AD反悔: t('是否继续？', 'Continue?', '是否繼續？'),
  AD反悔Info: t(
    '观看一段视频即可继续挑战，是否观看？',
    'Watch a video to continue the challenge?',
    '觀看一段視頻即可繼續挑戰，是否觀看？',
  ),
  资金不足: t('资金不足', 'Not enough cash', '資金不足'),
  下一关: t('下一关', 'Next Stage', '下一關'),
  重置反悔次数: t('重置悔杆次数？', 'Continue?', '重置悔桿次數？'),
  重置反悔次数Info: t(
    '观看一段广告即可重置悔杆次数，是否观看？',
    'Would you like to watch an AD to reset the Undo Count?',
    '觀看一段廣告即可重置悔桿次數，是否觀看？',
  ),
  结算激励1_1: t('剩余', '', '剩餘'),
  结算激励1_2: t('杆完成关卡！', ' balls left!', '桿完成關卡！'),
  结算激励2_1: t('您击败了', 'Beat ', '您擊敗了'),
  结算激励2_2: t('的玩家！', ' players!'),
  结算激励3_1: t('再进一球，将击败', 'Next pot, beat ', '打進下一球，您會擊敗'),
  结算激励3_2: t('的玩家！', ' players!'),
  结算激励4: t('恭喜您成为147之王！', 'You are the king!', '恭喜您成為147之王！'),
  免费钞票: t('免费钞票', 'Free Cash', '免費鈔票'),
})

/** Fouls and ends of games. */
const Logic = (t: Say) => ({
  白球落袋: t('犯规: 白球落袋。', 'Foul: Cue ball potted.', '犯規: 白球落袋。'),
  黑8提前落袋: t(
    '犯规: 黑8提前落袋。',
    'Foul: Ball 8 potted before other color balls.',
    '犯規: 黑8提前落袋。',
  ),
  黑8出台: t('犯规: 黑8出台。', 'Foul: Ball 8 fell out.', '犯規: 黑8出檯。'),
  黑8错袋: t(
    '犯规: 黑8没有落入指定袋口。',
    'Foul: Ball 8 potted into the wrong pocket.',
    '犯規: 黑8沒有落入指定袋口。',
  ),
  '9球错袋': t(
    '犯规: 9号球没有落入指定袋口。',
    'Foul: Ball 9 potted into the wrong pocket.',
    '犯規: 9號球沒有落入指定袋口。',
  ),
  白球打空: t(
    '犯规: 白球没有击中任何目标球。',
    "Foul: Cue ball didn't hit any object balls.",
    '犯規: 白球沒有擊中任何目標球。',
  ),
  力度太轻: t('犯规: 开球力度过轻。', 'Foul: Hit-strength is not strong enough.', '犯規: 開球力度過輕。'),
  白球撞错: t(
    '犯规: 白球第一次击中的目标球非法。',
    'Foul: The first ball which cue ball hit is not valid.',
    '犯規: 白球第一次擊中的目標球非法。',
  ),
  力度太轻2: t(
    '犯规: 白球击中目标球后，至少需要有一个球碰撞库边。',
    'Foul: After cue ball hit the object ball, at least one ball should touch the table side.',
    '犯規: 白球擊中目標球後，至少需要有一個球碰撞庫邊。',
  ),
  白球落袋完: t('白球落袋，游戏结束。', 'Cue ball potted, game over.', '白球落袋，遊戲結束。'),
  白球出台完: t('白球出台，游戏结束。', 'Cue ball fell out, game over.', '白球出檯，遊戲結束。'),
  无球落袋完: t('无目标球落袋，游戏结束。', 'No object ball potted, game over.', '無目標球落袋，遊戲結束。'),
  黑8落袋重置: t(
    '犯规: 黑8提前落袋，在正式游戏中此犯规会导致比赛立刻失利。',
    'Foul: Ball 8 potted before other color balls. If you make this foul in online games, you will lose the game directly.',
    '犯規: 黑8提前落袋，在正式遊戲中此犯規會導致比賽立刻失利。',
  ),
  数据异常: t('数据异常！', 'Data Error!', '數據異常！'),
  彩球落袋: t('犯规: 彩球落袋。', 'Foul: Color ball potted.', '犯規: 彩球落袋。'),
  非指定彩球落袋: t(
    '犯规: 不是指定的彩球落袋。',
    'Foul: Wrong color ball potted.',
    '犯規: 不是指定的彩球落袋。',
  ),
  红球落袋: t('犯规: 红球落袋。', 'Foul: Red ball potted.', '犯規: 紅球落袋。'),
  非红球落袋: t('犯规: 白球或彩球落袋。', 'Foul: Wrong ball potted.', '犯規: 白球或彩球落袋。'),
})

/** AR games. */
const ARGame = (t: Say) => ({
  提示对准: t('白球不在视野内', 'Cue ball is not in sight.', '白球不在視野內'),
  提示靠近: t('白球距离过远，无法击球。', 'Cue ball is too far to shoot.', '白球距離過遠，無法擊球。'),
  下向滑动击球: t('向下滑动击球', 'Drag down to shoot.', '向下滑動擊球'),
  左右滑动瞄准: t(
    '左右滑动可以调整瞄准角度',
    'Slide left/right to adjust aim angle',
    '左右滑動可以調整瞄準角度',
  ),
})

/** Voice chat in matches. */
const voice = (t: Say) => ({
  按住说话: t('按住说话', 'Hold to talk', '按住說話'),
  按下说话: t('按下说话', 'Press to talk', '按下說話'),
  正在发送: t('正在发送...', 'Sending...', '正在發送...'),
  语音已禁用: t('语音已禁用', 'Voice is off', '語音已禁用'),
  正在录制: t('正在录制', 'Recording', '正在錄製'),
  松开发送: t('松开发送\n向上滑动取消', 'Release to send\nSlide up to cancel', '鬆開發送\n向上滑動取消'),
  秒: t(
    (n: number) => `${n}秒`,
    n => `${n}s`,
  ),
  游客不能发送: t(
    '游客帐户不能发送语音，请先完成用户注册。',
    "Guests can't send voice messages. Please register first.",
    '遊客帳戶不能發送語音，請先完成用戶註冊。',
  ),
  离线不能发送: t(
    '玩家处于离线状态，不能发送语音。',
    "A player is offline. Voice messages can't be sent.",
    '玩家處於離線狀態，不能發送語音。',
  ),
  录制太短: t('语音录制时间太短', 'The recording is too short.', '語音錄製時間太短'),
  发送失败: t(
    '发送语音失败, 请检查网络',
    'Sending failed. Please check your network.',
    '發送語音失敗, 請檢查網路',
  ),
})

/** Names of badges, by their codes. */
const medal = (t: Say) => ({
  combo3: t('三连击', 'Combo 3', '三連擊'),
  combo5: t('五连击', 'Combo 5', '五連擊'),
  combo7: t('七连击', 'Combo 7', '七連擊'),
  combo10: t('十连击', 'Combo 10', '十連擊'),
  allCoins: t('金币多多', 'Gold Rush', '金幣多多'),
  powerBall: t('干脆利落', 'Speedy', '乾脆俐落'),
  passPot: t('传球进袋', 'Passpot', '傳球進袋'),
  wallPot: t('翻袋进球', 'Reflect', '翻袋進球'),
  oneShootWin: t('一杆清台', 'All Mine', '一杆清檯'),
  oneShootWinSnk: t('斯诺克大师', 'Snooker Master', '斯諾克大師'),
  oneShotMoreBalls: t('一杆多球', 'Multi Balls', '一杆多球'),
  break2Win: t('旗开得胜', 'Break 2 Win', '旗開得勝'),
  newRecord: t('刷新记录', 'New Record', '刷新記錄'),
  score50: t('单杆半百', '50+', '單杆半百'),
  score100: t('单杆破百', '100+', '單杆破百'),
  score147: t('神迹147', "God's 147", '神跡147'),
  winCombo: count(t, '连胜', ' Win', '連勝'),
  winSolo8Ball: t('八球高手', '8 Ball Expert'),
  winSolo9Ball: t('九球高手', '9 Ball Expert'),
  winSoloSnk: t('斯诺克高手', 'Snooker Expert', '斯諾克高手'),
  stopPot: t('千钧一发', 'Close Call', '千鈞一髮'),
  justPot: t('恰到好处', 'Just pot', '恰到好處'),
  shortCut: t('巧妙捷径', 'Shortcut', '巧妙捷徑'),
  byOrder: t('按部就班', 'By Order'),
  allLegal: t('遵纪守法', 'Good on Rules', '遵紀守法'),
  snkBlack3: t('三连黑', 'Black 3', '三連黑'),
  snkBlack8: t('八连黑', 'Black 8', '八連黑'),
  snkBlack15: t('黑漆漆', 'Black 15'),
  speed3: t('暴杆能手', 'Speeder', '暴杆能手'),
  speed5: t('暴杆高手', 'Speed Expert', '暴杆高手'),
  speed10: t('暴杆大师', 'Speed Master', '暴杆大師'),
  timeMaster1: t('限时能手', 'Good Attack', '限時能手'),
  timeMaster2: t('限时高手', 'Great Attack', '限時高手'),
  timeMaster3: t('限时大师', 'Awesome Attack', '限時大師'),
  fastMaster1: t('高速能手', 'Great Timing'),
  fastMaster2: t('高速高手', 'Great Timing'),
  fastMaster3: t('高速大师', 'Awesome Timing', '高速大師'),
  goldMaster1: t('金球连连', 'Power 5', '金球連連'),
  goldMaster2: t('金球多多', 'Power 10'),
  goldMaster3: t('金球滚滚', 'Power 20', '金球滾滾'),
  pveStar3: t('三星过关', 'Tri-Stars', '三星過關'),
  pveARStar: t('AR达成', 'AR Done', 'AR達成'),
  pvePerfect: t('绝对完美', 'Perfect', '絕對完美'),
  pveStar50: t('群星闪耀', '50 Stars', '群星閃耀'),
  pveStar150: t('星簇灿烂', '150 stars', '星簇燦爛'),
  pveStar300: t('繁星满天', '300 stars', '繁星滿天'),
  oneDay: t('一日大师', 'Master today', '一日大師'),
  quest1: t('执行任务', 'On Duty', '執行任務'),
  quest2: t('任务达成', 'Quests Done', '任務達成'),
  buddyGame8: t('好友八球', 'Buddy 8'),
  buddyGame9: t('好友九球', 'Buddy 9'),
  buddyGameSnk: t('好友斯诺克', 'Buddy Snooker', '好友斯諾克'),
})

/** The score bar of snooker. */
const snooker = (t: Say) => ({
  单杆分数: t(
    (points: number) => `单杆得分: ${points}`,
    points => `Current round points: ${points}`,
    points => `單杆得分: ${points}`,
  ),
  剩余分数: t(
    (points: number, _more?: number) => `台面剩余: ${points}`,
    points => `Max points remain: ${points}`,
    points => `檯面剩餘: ${points}`,
  ),
  /** How a frame has ended, with the scores of both players. */
  电脑认输: t(
    (own: number, other: number) => `电脑认输，比分 ${own} : ${other}。`,
    (own, other) => `The computer gives up the frame at ${own} to ${other}.`,
    (own, other) => `電腦認輸，比分 ${own} : ${other}。`,
  ),
  胜负已定: t(
    (own: number, other: number) => `胜负已定，比分 ${own} : ${other}。`,
    (own, other) => `The frame is decided at ${own} to ${other}.`,
    (own, other) => `勝負已定，比分 ${own} : ${other}。`,
  ),
})

/** Stock phrases of the chat. Players send the index of one, so each reads it in his own language. */
const chatTexts = (t: Say) =>
  t(
    [
      '你好！',
      '很高兴和你一起玩！',
      '点我头像，可以加我好友哦～',
      '这一杆打得真精妙～',
      '运气真好！',
      '差一点，真可惜。',
    ],
    [
      'Hello!',
      'Glad to play with you!',
      'Click on my avatar. We can become friends by "favorite" each other.',
      'Nice shot!',
      'Lucky!',
      'Wow, so close...',
    ],
    [
      '你好！',
      '很高興和你一起玩！',
      '點我頭像，可以加我好友哦～',
      '這一杆打得真精妙～',
      '運氣真好！',
      '差一點，真可惜。',
    ],
  )

const gameTexts = (t: Say) => ({
  ...words(t),
  Demo: lessons(t),
  medal: medal(t),
  Logic: Logic(t),
  ZUVOziv: scores(t),
  snooker: snooker(t),
  voice: voice(t),
  ARGame: ARGame(t),
  chatTexts: chatTexts(t),
})

/**
 * Taken from what `gameTexts` returns, so a text added to a builder is typed at once and a removed
 * one shows up as a compile error where it is still used. The parameters of text functions are
 * carried along too: 结果胜者 wants a name, 回合得分 a round and a score. `keyof` sees only the top level,
 * so `medal` or `voice` replaces an app group of that name as a whole in `GameTexts`; keys found
 * only in the app's group would no longer be known to the compiler.
 */
type OwnTexts = ReturnType<typeof gameTexts>
/** Texts of a running game, falling back to the app's. A group here hides the app's of the same name. */
export type GameTexts = Omit<AppTexts, keyof OwnTexts> & OwnTexts

/**
 * Adds a field to a type that lives in another module, so that module need not import the texts.
 * This exists for the compiler only and does nothing at run time; the value itself comes from
 * `installGame`. The path has to lead to the same module as the import of `Ixo` above, otherwise
 * the field would not be added to the type that `installGame` receives.
 */
declare module '../game/ixo.ts' {
  // Merges with the `Ixo` exported there, so the name must stay the same as in that module. If the
  // type is renamed there, this has to follow, or the assignment in `installGame` no longer
  // compiles.
  interface Ixo {
    /**
     * Declared as required although it is assigned only when the installer runs, so the compiler
     * can't warn about a read that comes too early. Code that needs a text must therefore run
     * after `installGame`. `AdviserKey` is an example: its constructor already reads 休整 from here
     * if the adviser is resting, so the button can't be built before the texts are installed.
     */
    txtLib: GameTexts
  }
}

/**
 * Works in two steps because the language and the game become known at different times. The small
 * language modules make the first call while they load and export the function it returns; that
 * function is then called with the game. Nothing is built in the first step: `gameTexts(t)` runs
 * inside the inner function, so loading a language module does not need a game or a page, and each
 * game gets its own set of text objects. Another language needs only another module that passes a
 * different `t`.
 */
export const installGame = (t: Say) => (ixo: Ixo) => {
  // The order of the arguments matters: the app's texts are the base and the game's own go over
  // them, which is what `GameTexts` promises. For example, `txtLib.medal` is the group built here,
  // while a key that `gameTexts` lacks is looked for among the app's. The page and its
  // `cssLib.txt` must exist at this point. Installing a second language assigns a new `txtLib`,
  // but strings that were already handed to a label, as `setText` does in `AdviserKey`, keep the
  // old wording until they are set again.
  ixo.txtLib = over(ixo.page.cssLib.txt, gameTexts(t))
}
