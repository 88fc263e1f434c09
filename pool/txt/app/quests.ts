/*
 * Describes table decals with the badges that unlock them, and daily quests with their stages.
 * Both functions return tables keyed by code, where an entry pairs a `name` with an `info`. For a
 * decal `info` is one sentence; for a quest it is a list of three, with position 0 for the first
 * stage, and the lists of the three languages must keep the same order. A later stage may ask for
 * something else and not just more: the offline quest moves from 8-ball to 9-ball to snooker. The
 * numbers are wording only; nothing in these tables checks progress.
 */
import type { Say } from '../language.ts'

/** Names of the table decals and what unlocks them, by the decal's code. */
export function marks(t: Say) {
  /** A decal that takes `count` of a medal, which has the decal's own name unless another is given. */
  const mark = (
    count: number,
    cn: string,
    en: string,
    tw = cn,
    medal: [cn: string, en: string, tw: string] = [cn, en, tw],
  ) => ({
    name: t(cn, en, tw),
    info: t(
      `解锁: 获得${count}枚以上“${medal[0]}”勋章。`,
      `Unlock: Get ${count} or more "${medal[1]}" badges.`,
      `解鎖: 獲得${count}枚以上“${medal[2]}”勳章。`,
    ),
  })
  // For a decal that needs one particular badge, so the sentence has no count. The badge has the
  // decal's own name, and a number in it is part of that name: '50 Stars' gives `Unlock: Get "50
  // Stars" badge.` The traditional text has no default here and must be passed.
  const stars = (cn: string, en: string, tw: string) => ({
    name: t(cn, en, tw),
    info: t(`解锁: 获得“${cn}”勋章。`, `Unlock: Get "${en}" badge.`, `解鎖: 獲得“${tw}”勳章。`),
  })
  // The badge behind both PowerBall decals, kept in one place so that their unlock texts agree.
  // The tuple type is needed: a bare array literal would be inferred as `string[]`, which `mark`
  // does not accept as a medal. The same name is written out again in the PowerBall and SpeedyBall
  // quests below.
  const speedy: [string, string, string] = ['干脆利落', 'Speedy', '乾脆俐落']
  // Combo shows how name and medal part: the decal is called "Combo Expert", but its text asks for
  // 3 or more "Combo 3" badges. PassPot passes no medal, so its own name is used; PassPot2 has to
  // repeat that name by hand, and renaming one means changing the other. ByOrder leaves out the
  // traditional text, so the simplified one serves for its name and its medal. The last entry is a
  // bare label without `name` and `info`, so code that walks through all the keys must treat it
  // separately.
  return {
    Standard: {
      name: t('新手报到', 'Newbie', '新手報到'),
      info: t('系统默认图案，随时可以使用。', 'Default decal for everyone.', '系統預設圖案，隨時可以使用。'),
    },
    Combo: mark(3, '连击高手', 'Combo Expert', '連擊高手', ['三连击', 'Combo 3', '三連擊']),
    Combo2: mark(20, '连击大师', 'Combo Master', '連擊大師', ['五连击', 'Combo 5', '五連擊']),
    PowerBall: mark(10, '大力出奇迹', 'Speedy Expert', '大力出奇跡', speedy),
    PowerBall2: mark(100, '暴力美学', 'Power is Art', '暴力美學', speedy),
    PassPot: mark(10, '传球进袋', 'Passpot', '傳球進袋'),
    PassPot2: mark(100, '传球高手', 'Pass Expert', '傳球高手', ['传球进袋', 'Passpot', '傳球進袋']),
    OneShootWin: mark(5, '一杆清台', 'All Mine', '一杆清檯'),
    Break2Win: mark(5, '旗开得胜', 'Break 2 Win', '旗開得勝'),
    Score100: mark(1, '单杆破百', '100+', '單杆破百'),
    WinCombo3: mark(5, '三连胜', '3 Wins', '三連勝'),
    WinCombo5: mark(5, '五连胜', '5 Wins', '五連勝'),
    WinCombo10: mark(5, '十连胜', '10 Wins', '十連勝'),
    PveStar3: mark(2, '三星过关', 'Tri-Stars', '三星過關'),
    PveStar50: stars('群星闪耀', '50 Stars', '群星閃耀'),
    PveStar300: stars('繁星满天', '300 stars', '繁星滿天'),
    JustPot: mark(10, '恰到好处', 'Just pot', '恰到好處'),
    DayGold: mark(1, '一日冠军', 'Daily Winner', '一日冠軍'),
    WeekGold: mark(1, '周赛冠军', 'Weekly Winner', '周賽冠軍'),
    MonthGold: mark(1, '月赛冠军', 'Monthly Winner', '月賽冠軍'),
    SnkBlack8: mark(1, '八连黑', 'Black 8', '八連黑'),
    SpeedMaster: mark(1, '暴杆大师', 'Speed Master', '暴杆大師'),
    TimeMaster: mark(1, '限时大师', 'Awesome Attack', '限時大師'),
    FastMaster: mark(1, '高速大师', 'Awesome Timing', '高速大師'),
    GoldMaster: mark(1, '金球滚滚', 'Power 20', '金球滾滾'),
    ByOrder: mark(1, '按部就班', 'By Order'),
    当前图案: t('当前图案', 'Current', '當前圖案'),
  }
}

/** Title of each daily quest and what its three stages ask, by the quest's code. */
export const quest = (t: Say) => ({
  PowerBall: {
    name: t('干脆利落', 'Speedy', '乾脆俐落'),
    info: t(
      ['在游戏中完成1次“干脆利落”。', '在游戏中完成3次“干脆利落”。', '在游戏中完成10次“干脆利落”。'],
      ['Make 1 "Speedy" pot in games.', 'Make 3 "Speedy" pots in games.', 'Make 10 "Speedy" pots in games.'],
      ['在遊戲中完成1次“乾脆俐落”。', '在遊戲中完成3次“乾脆俐落”。', '在遊戲中完成10次“乾脆俐落”。'],
    ),
  },
  SpeedyBall: {
    name: t('爆杆王', 'Speedy King', '爆杆王'),
    info: t(
      [
        '在一局游戏中完成1次“干脆利落”。',
        '在一局游戏中完成2次“干脆利落”。',
        '在一局游戏中完成4次“干脆利落”。',
      ],
      [
        'Make 1 "Speedy" pot in one game.',
        'Make 2 "Speedy" pots in one game.',
        'Make 4 "Speedy" pots in one game.',
      ],
      [
        '在一局遊戲中完成1次“乾脆俐落”。',
        '在一局遊戲中完成2次“乾脆俐落”。',
        '在一局遊戲中完成4次“乾脆俐落”。',
      ],
    ),
  },
  OfflineWin: {
    name: t('离线一样嗨', 'Offline Win', '離線一樣嗨'),
    info: t(
      ['在自选8球游戏中战胜电脑。', '在自选9球游戏中战胜电脑。', '在自选斯诺克游戏中战胜电脑。'],
      [
        'Beat the computer in a custom 8-ball game.',
        'Beat the computer in a custom 9-ball game.',
        'Beat the computer in a custom snooker game.',
      ],
      ['在自選8球遊戲中戰勝電腦。', '在自選9球遊戲中戰勝電腦。', '在自選斯諾克遊戲中戰勝電腦。'],
    ),
  },
  OnlineWin: {
    name: t('赢得在线游戏', 'Online Win', '贏得線上遊戲'),
    info: t(
      ['赢得1局在线游戏。', '赢得2局在线游戏。', '赢得3局在线游戏。'],
      ['Win an online game.', 'Win 2 online games.', 'Win 3 online games.'],
      ['贏得1局線上遊戲。', '贏得2局線上遊戲。', '贏得3局線上遊戲。'],
    ),
  },
  OfflineFun: {
    name: t('离线欢乐多', 'Offline Fun', '離線歡樂多'),
    info: t(
      ['在一局离线游戏中获得2颗星。', '在一局离线游戏中获得3颗星。', '在离线游戏中创造新记录。'],
      [
        'Get 2 stars in an offline game.',
        'Get 3 stars in an offline game.',
        'Set a new record in an offline game.',
      ],
      ['在一局離線遊戲中獲得2顆星。', '在一局離線遊戲中獲得3顆星。', '在離線遊戲中創造新記錄。'],
    ),
  },
  DPAFun: {
    name: t('球技大奖赛', 'Grand Prix', '球技大獎賽'),
    info: t(
      ['参加一次每日大奖赛。', '参加一次每周大奖赛。', '参加一次每月大奖赛。'],
      ['Play in a daily contest.', 'Play in a weekly contest.', 'Play in a monthly contest.'],
      ['參加一次每日大獎賽。', '參加一次每週大獎賽。', '參加一次每月大獎賽。'],
    ),
  },
  DPAScore: {
    name: t('大奖赛得分王', 'Grand Prix Master', '大獎賽得分王'),
    info: t(
      ['在每日大奖赛中得到50分。', '在每日大奖赛中得到100分。', '在每日大奖赛中得到200分。'],
      [
        'Score 50 or more in a daily contest.',
        'Score 100 or more in a daily contest.',
        'Score 200 or more in a daily contest.',
      ],
      ['在每日大獎賽中得到50分。', '在每日大獎賽中得到100分。', '在每日大獎賽中得到200分。'],
    ),
  },
  ComboFun: {
    name: t('连击大师', 'Combo Master', '連擊大師'),
    info: t(
      ['在游戏中完成一次3连击。', '在游戏中完成一次5连击。', '在游戏中完成一次7连击。'],
      ['Make a 3-ball combo in a game.', 'Make a 5-ball combo in a game.', 'Make a 7-ball combo in a game.'],
      ['在遊戲中完成一次3連擊。', '在遊戲中完成一次5連擊。', '在遊戲中完成一次7連擊。'],
    ),
  },
  PotFun: {
    name: t('特殊进球', 'Special Pot', '特殊進球'),
    info: t(
      ['在游戏中完成1次“传球进袋”。', '在游戏中完成1次“翻袋进球”。', '在游戏中完成1次“一杆多球”。'],
      ['Make a "Passpot" in a game.', 'Make a "Reflect" in a game.', 'Make a "Multi Balls" in a game.'],
      ['在遊戲中完成1次“傳球進袋”。', '在遊戲中完成1次“翻袋進球”。', '在遊戲中完成1次“一杆多球”。'],
    ),
  },
  AddFriends: {
    name: t('玩家互动', 'Friends', '玩家互動'),
    info: t(
      ['关注一位新玩家。', '获得一位新粉丝。', '邀请一位新玩家。'],
      ['Like a player.', 'Gain a new fan.', 'Invite a new player.'],
      ['關注一位新玩家。', '獲得一位新粉絲。', '邀請一位新玩家。'],
    ),
  },
  SharePhoto: {
    name: t('分享快乐', 'Share Fun', '分享快樂'),
    info: t(
      ['上传一张图片。', '分享一张截图。', '分享一段视频。'],
      ['Upload a photo.', 'Share a screenshot.', 'Share a video.'],
      ['上傳一張圖片。', '分享一張截圖。', '分享一段視頻。'],
    ),
  },
  BdyFun: {
    name: t('好友对战', 'Buddy Game', '好友對戰'),
    info: t(
      ['和好友玩1局游戏。', '战胜好友1次。', '战胜好友3次。'],
      ['Play 1 game with a friend.', 'Beat a friend once.', 'Beat friends 3 times.'],
      ['和好友玩1局遊戲。', '戰勝好友1次。', '戰勝好友3次。'],
    ),
  },
})
