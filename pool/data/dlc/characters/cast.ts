import type { Page } from '#host/types.ts'
import { chs, en, type Say, tw } from '#pool/txt/language.ts'
import { languageOf } from '../../language.ts'

/** Chooses among a stage's texts by the player's language. */
export const sayOf = (page: Page): Say => ({ CN: chs, EN: en, TW: tw })[languageOf(page)]

/** The characters with a story of their own, by the stem of their stages' codes: picture id and key of the name. */
const HOSTS = {
  XiaoLi: ['Ch5', '小莉'],
  XiaoYing: ['Ch7', '小莹'],
  AJian: ['Ch14', '阿建'],
  MaLi: ['Ch15', '玛丽'],
  DaiJueYe: ['Ch16', '戴爵爷'],
  AiMa: ['Ch18', '艾玛'],
} as const
export type Host = keyof typeof HOSTS

export const hostId = (host: Host) => HOSTS[host][0]
export const isHost = (name: string): name is Host => name in HOSTS

/** A character as a stage's `aiUser`. Both his pictures are named after his id, so they show the same face. */
export const storyUser = (page: Page, userId: string, userName: string) => ({
  userId,
  userName,
  photo: page.genPageURL(`ixo/Pool/images/Story/${userId}_64.png`),
})
export function hostUser(page: Page, host: Host) {
  const [userId, name] = HOSTS[host]
  return storyUser(page, userId, page.cssLib.txt.uiMu[name])
}

/** What a character says at the end of a stage for one player. */
export const endTalks = (t: Say) => ({
  userWin: [t('技术不错哦，继续加油！', 'Well done! Keep it up!', '技術不錯哦，繼續加油！')],
  aiWin: [
    t(
      '技术还需要提高哦，继续加油！',
      'You need practice more to become a master.',
      '技術還需要提高哦，繼續加油！',
    ),
  ],
})
