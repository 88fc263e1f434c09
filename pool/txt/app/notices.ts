/*
 * Provides the texts of reminders and the instructions shown around an AR game. The daily reminder
 * is a list of three alternatives per language, and the lists run in parallel, so an entry added
 * to one needs its counterpart at the same position in the others. The AR instructions for one and
 * for two players are assembled from paragraphs before they are passed on, so each language still
 * arrives as a single string.
 */
import type { Say } from '../language.ts'

/** Reminders that the device shows while the game is closed. */
export const timeNotify = (t: Say) => ({
  每日提醒: t(
    ['新的大奖赛已开启，快来挑战吧！', '最棒的3D台球游戏，等你来玩！', '您的附近发现新的台球玩家！'],
    [
      'Come and challenge the new Grand Prix!',
      'Best 3D pool game is waiting for you!',
      'Found new pool players nearby!',
    ],
    ['新的大獎賽已開啟，快來挑戰吧！', '最棒的3D撞球遊戲，等你來玩！', '您的附近發現新的撞球玩家！'],
  ),
  钻石礼包: t('新的礼包已经可以领取了！', 'New gift is ready!', '新的禮包已經可以領取了！'),
  现金礼包: t(
    '闯关大作战的免费现金支援已就绪！',
    'Free cash bonus for Casual Games is ready!',
    '闖關大作戰的免費現金支援已就緒！',
  ),
  现金自增: t('现金已经为您准备就绪了！', 'Free cash is ready!', '現金已經為您準備就緒！'),
})

/**
 * Puts a space, a line break, a space and another line break between texts: 'A' and 'B' become 'A
 * \n \nB', so the line between them holds one space instead of being empty. A single text comes
 * back unchanged.
 */
const paragraphs = (...texts: string[]) => texts.join(' \n \n')

/** Before an AR game. */
export const ARGame = (t: Say) => ({
  准备开始: t('准备开始', 'Get Ready', '準備開始'),
  准备好了: t('准备好了', 'Ready', '準備好了'),
  剩余时间: t('剩余时间: ', 'Time left: ', '剩餘時間: '),
  单人说明: t(
    paragraphs(
      '请您站立并自然手持设备，确保前方有2米x2米的空旷空间。',
      '然后请保持设备静止不动，直到台球桌显示在画面中。',
    ),
    paragraphs(
      'Please hold your device naturally, make sure you are facing 2mx2m available space for the game.',
      'Please hold your device still and stable till the table shows up.',
    ),
    paragraphs(
      '請您站立並自然手持設備，確保前方有2米x2米的空曠空間。',
      '然後請保持設備靜止不動，直到撞球桌顯示在畫面中。',
    ),
  ),
  走动说明: t(
    '设备无法追踪位置时：双指或 W A S D 走动；张开双指或按 F 蹲下，捏拢双指或按 R 站起。',
    'Without tracking, walk with two fingers or W A S D. Spread them or press F to bend down, pinch or press R to stand up.',
    '設備無法追蹤位置時：雙指或 W A S D 走動；張開雙指或按 F 蹲下，捏攏雙指或按 R 站起。',
  ),
  双人说明: t(
    paragraphs(
      '请自然手持设备，如图所示与对手面对面站立，相距约2米。',
      '然后请保持设备静止不动，直到台球桌显示在画面中。',
    ),
    paragraphs(
      'Please hold your device naturally, stand and face your opponent as shown in the figure. Make sure you have 2mx2m available space for the game.',
      'Please hold your device still and stable till the table shows up.',
    ),
    paragraphs(
      '請自然手持設備，如圖所示與對手面對面站立，相距約2米。',
      '然後請保持設備靜止不動，直到撞球桌顯示在畫面中。',
    ),
  ),
})
