/*
 * Builds the app's wording for match news, chat, notes, the kinds of game and running games. Each
 * function calls the `Say` it receives once per translated key, so the language is chosen when the
 * table is built, and the result holds the texts of one language alone. Entries with values become
 * functions; only the first version declares its parameter types, and the other languages take
 * them over through the shared type `T`. A third text is left out only where the traditional
 * characters equal the simplified ones.
 */
import type { Say } from '../language.ts'

/** News of a match in a chat line, by its code. */
export const gameMsg = (t: Say) => ({
  GameEnd: t('游戏已结束，点击这里查看。', 'Game over. Click here to view.', '遊戲已結束，點擊這裡查看。'),
  NewRound: t(
    '游戏已更新，点击这里查看。',
    'Game updated. Click here to view.',
    '遊戲已更新，點擊這裡查看。',
  ),
  AcceptInvite: t(
    '游戏已开始，点击这里查看。',
    'Game has started. Click here to view.',
    '遊戲已開始，點擊這裡查看。',
  ),
  CancelInvite: t('取消了游戏邀请。', 'Game invitation is canceled.', '取消了遊戲邀請。'),
  RejectInvite: t('拒绝了游戏邀请。', 'Game invitation is rejected.', '拒絕了遊戲邀請。'),
  YouTimeout: t('您已超时，游戏结束。', 'Game timed out. You lost.', '您已超時，遊戲結束。'),
  OppTimeout: t('对手超时，您已获胜。', 'Game timed out. You won.', '對手超時，您已獲勝。'),
  YouGiveUp: t('您已认输，游戏结束。', 'You gave up. Game over.', '您已認輸，遊戲結束。'),
  OppGiveUp: t('对手认输，您已获胜。', 'Opponent gave up. You won.', '對手認輸，您已獲勝。'),
})

/**
 * Keys are identifiers and not the wording shown: `照片` reads "图片", while `图片` is the bracketed
 * "[图片]". Keys ending in x take a number, so `当前游戏x(3)` gives "Current(3)" in English, where
 * `当前游戏` is the bare word. The English `暂无` is an empty string, which the test of the tables lists
 * as an expected exception; another empty text here would make that test fail.
 */
export const chat = (t: Say) => ({
  接受: t('接受', 'Accept'),
  拒绝: t('拒绝', 'Reject', '拒絕'),
  赠送: t(
    (n: number) => `赠送:${n}`,
    n => `Gift: ${n}`,
    n => `贈送:${n}`,
  ),
  游戏已更新: t('游戏已更新', 'Game updated.', '遊戲已更新'),
  游戏进展: t('游戏进展', 'Game updated.', '遊戲進展'),
  点击进入: t('点击进入', 'Tap to enter', '點擊進入'),
  按住说话: t('按住 说话', 'Press to talk', '按住 說話'),
  松开结束: t('松开 结束', 'Release to send', '鬆開 結束'),
  隐身: t('隐身', 'Hidden', '隱身'),
  好友: t('好友', 'Friend'),
  删除: t('删除', 'Delete', '刪除'),
  系统公告: t('系统公告', 'Announcements', '系統公告'),
  来自陌生人的消息: t('来自陌生人的消息', 'Stranger accosts', '來自陌生人的消息'),
  关闭: t('关闭', 'Close', '關閉'),
  陌生人的消息: t('陌生人的消息', 'Stranger Accosts'),
  玩家互动: t('玩家互动', 'Games', '玩家互動'),
  游戏邀请: t('游戏邀请', 'Invites', '遊戲邀請'),
  游戏邀请x: t(
    (n: number) => `邀请(${n})`,
    n => `Invites(${n})`,
    n => `邀請(${n})`,
  ),
  已结束游戏: t('已结束', 'Finished', '已結束'),
  当前游戏: t('当前游戏', 'Current', '當前遊戲'),
  当前游戏x: t(
    (n: number) => `游戏(${n})`,
    n => `Current(${n})`,
    n => `遊戲(${n})`,
  ),
  陌生次数用完: t(
    '今日向陌生人打招呼的次数已用完。',
    'No more accosts today.',
    '今日向陌生人打招呼的次數已用完。',
  ),
  送钻石: t('送你一个钻石礼包', 'Send you a gift.', '送你一個鑽石禮包'),
  照片: t('图片', 'Album', '圖片'),
  拍摄: t('拍摄', 'Take photo', '拍攝'),
  赠送钻石: t('赠送钻石', 'Send gems', '贈送鑽石'),
  游戏已开始: t('游戏已开始', 'Game has started', '遊戲已開始'),
  邀请已取消: t('邀请已取消', 'Invitation canceled', '邀請已取消'),
  邀请已拒绝: t('邀请已拒绝', 'Invitation rejected', '邀請已拒絕'),
  录制时间太短: t('录制时间太短！', 'Recording time is too short!', '錄製時間太短！'),
  无法录音: t('无法使用麦克风', 'The microphone is not available.', '無法使用麥克風'),
  没有消息: t('还没有消息。', 'No messages yet.', '還沒有消息。'),
  发起群聊: t('发起群聊', 'New group chat', '發起群聊'),
  隐藏陌生人群聊: t('隐藏陌生人消息', 'Hide accosts', '隱藏陌生人消息'),
  显示陌生人消息: t('显示陌生人消息', 'Show accosts', '顯示陌生人消息'),
  暂无: t('暂无', '', '暫無'),
  与x的互动: t(
    (userId: string) => `与${userId}的互动`,
    userId => `VS ${userId}`,
    userId => `與${userId}的互動`,
  ),
  图片: t('[图片]', '[IMAGE]', '[圖片]'),
  语音: t('[语音]', '[VOICE]', '[語音]'),
  游戏互动: t('[游戏/互动]', '[GAME]', '[遊戲/互動]'),
  钻石礼包: t('[钻石礼包]', '[GIFT]', '[鑽石禮包]'),
  推送开启提醒: t(
    '注意: 您没有开启推送通知，可能会错过好友发给您的聊天消息，以及您和好友正在进行的游戏的最新状态。您可以在手机的"设置" -> "通知"中开启此功能。',
    "Note: Push notification is off. You may miss your friends' messages. You could enable this service in your device settings.",
    '注意: 您沒有開啟推送通知，可能會錯過好友發給您的聊天消息，以及您和好友正在進行的遊戲的最新狀態。您可以在手機的"設置" -> "通知"中開啟此功能。',
  ),
})

export const note = (t: Say) => ({
  观看: t('观看', 'View', '觀看'),
  x回复c: t(
    (from: string, to: string) => `${from}回复${to}`,
    (from, to) => `${from} replied to ${to}`,
    (from, to) => `${from}回復${to}`,
  ),
  删除: t('删除', 'Delete', '刪除'),
  回复: t('回复', 'Reply', '回復'),
  评论: t('评论', 'Comment', '評論'),
  评论_: t('评论:', 'Comment:', '評論: '),
  删除情报: t('删除情报', 'Delete', '刪除情報'),
  回复x: t(
    (name: string) => `回复${name}:`,
    name => `@${name}:`,
    name => `回復${name}: `,
  ),
  还没有情报: t('还没有情报。', 'No posts yet.', '還沒有情報。'),
  发布情报: t('发布情报', 'Post', '發佈情報'),
  发布: t('发布', 'Post', '發佈'),
})

/**
 * `AR` bypasses `t`, as it reads the same in each language. The traditional text may be another
 * word and not just other characters: `教程` becomes "教學", so it can't be derived by converting the
 * first text.
 */
export const games = (t: Say) => ({
  '8球': t('美式八球', '8 Ball'),
  '9球': t('花式九球', '9 Ball'),
  斯诺克: t('斯诺克', 'Snooker', '斯諾克'),
  限时赛: t('限时赛', 'Time Attack', '限時賽'),
  AR: 'AR',
  教程: t('教程', 'Tutorial', '教學'),
})

/**
 * Every entry is a plain string, so `textIn` can read it by a key known at run time, while
 * `formatIn` would give "" for it. `删除` also exists in `chat` and `note`; the tables are separate,
 * so changing one leaves the others alone.
 */
export const gameInfo = (t: Say) => ({
  等待您的行动: t('等待您的行动', 'Waiting for your move', '等待您的行動'),
  等待对方: t('等待对方行动', 'Waiting for opponent', '等待對方行動'),
  进入: t('进入', 'Enter', '進入'),
  删除: t('删除', 'Delete', '刪除'),
  回放: t('回放', 'Replay', '重播'),
  一场游戏: t('一场酣畅淋漓的游戏！', 'What a great game!', '一場酣暢淋漓的遊戲！'),
  这局评价: t('对这局游戏的评价: ', 'Your comment:', '對這局遊戲的評價: '),
  分享游戏: t('分享游戏', 'Share Game', '分享遊戲'),
  分享: t('分享', 'Share'),
  游戏有更新: t('游戏有更新', 'Game updated', '遊戲有更新'),
  暂时退出: t('暂时退出', 'Leave Game', '暫時退出'),
  主动投降: t('主动投降', 'Surrender', '主動投降'),
  其他回合: t('其他回合', 'Other Shots'),
  开始播放: t('开始播放', 'Start Play', '開始播放'),
})
