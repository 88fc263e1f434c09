/** Texts in replies, which the game's screens show unchanged. */
const texts = {
  unauthorized: ['请重新登录', '請重新登入', 'Please log in again.'],
  field: ['输入有误', '輸入有誤', 'Something in the request is not valid.'],
  rateLimited: [
    '操作太频繁，请稍后再试',
    '操作太頻繁，請稍後再試',
    'Too many requests. Please try again later.',
  ],
  guests: [
    '您的网络新玩家太多，游戏稍后会自动登录',
    '您的網路新玩家太多，遊戲稍後會自動登入',
    'There are too many new players on your network. The game will log you in later.',
  ],
  serverError: [
    '服务器出错，请稍后再试',
    '伺服器出錯，請稍後再試',
    'The server has a problem. Please try again later.',
  ],
  unknown: ['暂不支持', '暫不支援', 'Not supported.'],
  maintenance: ['服务器维护中', '伺服器維護中', 'The servers are under maintenance.'],
  noUser: ['用户不存在', '使用者不存在', 'There is no such player.'],
  self: ['不能对自己操作', '不能對自己操作', 'This does not work with yourself.'],
  blocked: ['对方已将您屏蔽', '對方已將您封鎖', 'This player has blocked you.'],
  gems: ['钻石不足', '鑽石不足', 'You do not have enough gems.'],
  noGame: ['对局已不存在', '對局已不存在', 'This game is no longer kept.'],
  running: ['对局还在进行', '對局還在進行', 'This game is still running.'],
  answered: ['邀请已失效', '邀請已失效', 'This invitation is no longer open.'],
  noInvite: ['现在不能邀请', '現在不能邀請', 'This invitation is not possible now.'],
  noBotInvite: [
    '这位玩家不接受邀请，只在在线游戏的房间里对战',
    '這位玩家不接受邀請，只在線上遊戲的房間裡對戰',
    'This player takes no invitations, and only plays in the online rooms.',
  ],
  noGift: ['礼包已失效', '禮包已失效', 'This gift is no longer there.'],
  noReward: ['还不能领取', '還不能領取', 'There is nothing to claim yet.'],
  claimed: ['已经领取过了', '已經領取過了', 'You have claimed this already.'],
  noText: ['内容不能为空', '內容不能為空', 'There is nothing to send.'],
  friendsOnly: ['只能发给好友', '只能傳給好友', 'This can only be sent to friends.'],
  tooLong: ['内容太长', '內容太長', 'The text is too long.'],
  greetings: ['今天的招呼次数已用完', '今天的招呼次數已用完', 'You cannot greet more players today.'],
  noMember: ['您不在该群聊中', '您不在該群聊中', 'You are not a member of this group.'],
  notYourTurn: ['还没有轮到您', '還沒有輪到您', 'It is not your turn.'],
  implausible: ['对局数据有误', '對局資料有誤', 'This result cannot be right.'],
  noNote: ['情报已删除', '情報已刪除', 'This note has been deleted.'],
  notYours: ['不能删除别人的内容', '不能刪除別人的內容', 'Only your own can be deleted.'],
  name: ['请输入正确的称呼', '請輸入正確的稱呼', 'Please enter a valid nickname.'],
} as const

/**
 * The names are taken from the keys of `texts`, so a new entry there extends this type by itself,
 * and a misspelt name fails the type check instead of reaching a player as an empty reply.
 */
export type TextName = keyof typeof texts

/**
 * The language picks a position, so each entry must keep the order simplified Chinese, traditional
 * Chinese, English. The match is exact: "CN" gives 0, "TW" gives 1, and everything else, even ""
 * or "tw", falls through to English at 2. For example, `gems` with "TW" gives "鑽石不足", and with
 * "EN" it gives "You do not have enough gems." Since `texts` is `as const`, each entry is a tuple
 * of known length, and one with fewer than three texts would not compile here.
 */
export const textFor = (name: TextName, language: string): string =>
  texts[name][language === 'CN' ? 0 : language === 'TW' ? 1 : 2]
